/*
 * Declares a hosted VST 3 plug-in that keeps three references to one object, as component,
 * processor and controller. Names and counts of channels are asked of the plug-in or its module at
 * each call, while the list of parameters is read once at construction. The queues collect input
 * between blocks for Process.
 */
#pragma once

#include <string>
#include <vector>

#include "platform/vst3/Component.h"
#include "platform/vst3/Controller.h"
#include "platform/vst3/YRef.h"
#include "tools/host/YHostEventList.h"
#include "tools/host/YHostParameterChanges.h"
#include "tools/host/YHostedPlugin.h"
#include "tools/host/YHostedVst3Editor.h"
#include "tools/host/YVst3Module.h"

class YHostedVst3Plugin final : public YHostedPlugin {
public:
    explicit YHostedVst3Plugin(const std::filesystem::path& path);
    ~YHostedVst3Plugin() override;

    std::string GetName() override { return module_.GetClassInfo().name; }
    int GetInputCount() override { return CountChannels(Vst3::BusDirection::Input); }
    int GetOutputCount() override { return CountChannels(Vst3::BusDirection::Output); }
    int GetLatency() override { return static_cast<int>(processor_->getLatencySamples()); }

    int GetParameterCount() override { return static_cast<int>(parameters_.size()); }
    std::string GetParameterName(int index) override;
    std::string GetParameterText(int index) override;
    // Normalised, from 0 to 1. The index isn't checked and must be below GetParameterCount().
    double GetParameter(int index) override { return controller_->getParamNormalized(parameters_[index].id); }
    void SetParameter(int index, double value) override;
    bool SetParameterText(int index, const std::string& text) override;

    std::vector<std::byte> SaveState() override;
    void LoadState(std::span<const std::byte> state) override;

    void Start(double sampleRate, int largestBlock) override;
    void Stop() override;
    void Process(std::span<float* const> inputs, std::span<float* const> outputs, int frames) override;
    bool SendMidi(int offset, std::span<const std::uint8_t> message) override;
    YHostedEditor& GetEditor() override { return *editor_; }

    // Lends the pointer without a new reference; it is valid no longer than this object.
    Vst3::IComponent* Component() { return component_.Get(); }

private:
    void ReadParameters();
    Vst3::BusInfo GetBus(Vst3::BusDirection direction, int index);  // of the audio buses
    int CountChannels(Vst3::BusDirection direction);
    std::vector<Vst3::AudioBusBuffers> MakeBuses(Vst3::BusDirection direction);

    // Declared first, so it is destroyed after the references below, whose objects run code from
    // this module.
    YVst3Module module_;
    Vst3::YRef<Vst3::IComponent> component_;
    Vst3::YRef<Vst3::IAudioProcessor> processor_;
    Vst3::YRef<Vst3::IEditController> controller_;
    std::vector<Vst3::ParameterInfo> parameters_;  // those that a user can automate

    YHostParameterChanges changes_;  // for the next block
    YHostEventList events_;
    // Filled by the plug-in during a block and emptied afterwards without being read.
    YHostEventList answeredEvents_;
    Vst3::ProcessContext context_{};
    // Made by Start; their channel pointers are set anew for each block and mean nothing after it.
    std::vector<Vst3::AudioBusBuffers> inputs_;
    std::vector<Vst3::AudioBusBuffers> outputs_;
    std::unique_ptr<YHostedVst3Editor> editor_;
};
