#pragma once

#include <filesystem>

#include "platform/vst3/Component.h"
#include "platform/vst3/Factory.h"
#include "platform/vst3/YRef.h"
#include "tools/host/YPluginLibrary.h"

// A loaded VST 3 library between its entry and its exit.
class YVst3Module {
public:
    explicit YVst3Module(const std::filesystem::path& path);
    YVst3Module(const YVst3Module&) = delete;
    YVst3Module& operator=(const YVst3Module&) = delete;
    ~YVst3Module();

    Vst3::IPluginFactory* Factory() const { return factory_.Get(); }
    // The first audio effect, not initialised. Throws when there is none.
    Vst3::YRef<Vst3::IComponent> CreateEffect() const;
    // As the first class has it, in 8-bit characters.
    Vst3::PClassInfo GetClassInfo() const;

private:
    YPluginLibrary library_;
    Vst3::YRef<Vst3::IPluginFactory> factory_;
};
