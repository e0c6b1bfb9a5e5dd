#pragma once

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "tools/host/YHostedEditor.h"

enum class YPluginFormat { Vst2, Vst3 };

// A plug-in in the hands of its host, the same for both formats. Texts are UTF-8. Operations throw with a sentence for
// the user when the plug-in refuses something that any host asks.
class YHostedPlugin {
public:
    // Without a format, a bundle is loaded as VST 3 and a plain library as VST 2.4.
    static std::unique_ptr<YHostedPlugin> Load(const std::filesystem::path& path,
                                               std::optional<YPluginFormat> format = {});
    virtual ~YHostedPlugin() = default;

    virtual std::string GetName() = 0;
    virtual int GetInputCount() = 0;  // channels of all buses; a side chain comes last
    virtual int GetOutputCount() = 0;
    virtual int GetLatency() = 0;  // samples; known after Start

    // The parameters that a user can automate. Values lie between 0 and 1.
    virtual int GetParameterCount() = 0;
    virtual std::string GetParameterName(int index) = 0;
    virtual std::string GetParameterText(int index) = 0;  // the value with its unit
    virtual double GetParameter(int index) = 0;
    virtual void SetParameter(int index, double value) = 0;
    virtual bool SetParameterText(int index, const std::string& text) = 0;  // false when the plug-in can't read it

    virtual std::vector<std::byte> SaveState() = 0;
    virtual void LoadState(std::span<const std::byte> state) = 0;

    // Sound: Start, any number of blocks up to the given size, Stop.
    virtual void Start(double sampleRate, int largestBlock) = 0;
    virtual void Stop() = 0;
    // One pointer for each channel of the plug-in.
    virtual void Process(std::span<float* const> inputs, std::span<float* const> outputs, int frames) = 0;
    // A message of up to three bytes, for the next block. Answers false when the plug-in has no way to take it.
    virtual bool SendMidi(int offset, std::span<const std::uint8_t> message) = 0;

    virtual YHostedEditor& GetEditor() = 0;
};
