#pragma once

#include <atomic>

#include "platform/vst3/Factory.h"

namespace Vst3 {

// What a factory says about the maker of the library. All texts are ASCII.
struct YFactoryDescription {
    const char* vendor = "";
    const char* url = "";
    const char* email = "";
};

struct YClassDescription {
    YUid id;
    const char* name = "";
    const char* subCategories = "";  // joined by vertical bars
    const char* version = "";
    const char* sdkVersion = "";
    // Makes an object that carries one reference, or answers null. What it throws is a failed creation.
    FUnknown* (*create)() = nullptr;
};

// The factory of a library with one class, an audio effect that is its own controller. It is a static object of the
// library: references are counted for the host's eyes only.
class YPluginFactory final : public IPluginFactory3 {
public:
    YPluginFactory(const YFactoryDescription& factory, const YClassDescription& effect)
        : factory_(factory), effect_(effect) {}

    tresult queryInterface(const char* iid, void** object) override;
    std::uint32_t addRef() override { return ++references_; }
    std::uint32_t release() override { return --references_; }

    tresult getFactoryInfo(PFactoryInfo* info) override;
    std::int32_t countClasses() override { return 1; }
    tresult getClassInfo(std::int32_t index, PClassInfo* info) override;
    tresult getClassInfo2(std::int32_t index, PClassInfo2* info) override;
    tresult getClassInfoUnicode(std::int32_t index, PClassInfoW* info) override;
    tresult createInstance(const char* cid, const char* iid, void** object) override;
    tresult setHostContext(FUnknown*) override { return kResultOk; }

private:
    YFactoryDescription factory_;
    YClassDescription effect_;
    std::atomic<std::uint32_t> references_{0};
};

}  // namespace Vst3
