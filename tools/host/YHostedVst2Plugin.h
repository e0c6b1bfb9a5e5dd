/*
 * Hosts one VST 2 plug-in behind the interface that YHostedPlugin sets. Channel counts, latency
 * and parameter values come straight from the effect record, which these getters read without a
 * check, so effect_ must be set before one of them is called. Opcodes go to the plug-in through
 * Call, and the editor works on the same object.
 */
#pragma once

#include <atomic>

#include "platform/vst2/Interface.h"
#include "platform/vst2/YEventBlock.h"
#include "tools/host/YHostedPlugin.h"
#include "tools/host/YHostedVst2Editor.h"
#include "tools/host/YPluginLibrary.h"

class YHostedVst2Plugin final : public YHostedPlugin {
public:
    explicit YHostedVst2Plugin(const std::filesystem::path& path);
    ~YHostedVst2Plugin() override;

    std::string GetName() override;
    int GetInputCount() override { return effect_->numInputs; }
    int GetOutputCount() override { return effect_->numOutputs; }
    /* The field belongs to the plug-in, which may change it while the host reads it; hence an
       atomic load. Relaxed is enough, as no other data depends on its order. */
    int GetLatency() override { return std::atomic_ref(effect_->initialDelay).load(std::memory_order_relaxed); }

    int GetParameterCount() override { return effect_->numParams; }
    std::string GetParameterName(int index) override;
    std::string GetParameterText(int index) override;
    double GetParameter(int index) override { return effect_->getParameter(effect_, index); }
    void SetParameter(int index, double value) override;
    bool SetParameterText(int index, const std::string& text) override;

    std::vector<std::byte> SaveState() override;
    void LoadState(std::span<const std::byte> state) override;

    void Start(double sampleRate, int largestBlock) override;
    void Stop() override;
    void Process(std::span<float* const> inputs, std::span<float* const> outputs, int frames) override;
    bool SendMidi(int offset, std::span<const std::uint8_t> message) override;
    YHostedEditor& GetEditor() override { return editor_; }

    Vst2::AEffect* Record() { return effect_; }
    std::intptr_t Call(Vst2::EffectOpcode opcode, int index = 0, std::intptr_t value = 0, void* pointer = nullptr,
                       float option = 0);

private:
    static std::intptr_t Answer(Vst2::AEffect* effect, std::int32_t opcode, std::int32_t index, std::intptr_t value,
                                void* pointer, float option);
    std::string ReadText(Vst2::EffectOpcode opcode, int index = 0);

    /* Declared first and so destroyed last: the library has to stay loaded until the members below
       are gone. */
    YPluginLibrary library_;
    Vst2::AEffect* effect_ = nullptr;
    Vst2::YEventBlock midi_{1024};
    Vst2::VstTimeInfo time_{};
    int largestBlock_ = 0;
    /* Declared last, so the members above exist before it receives this object, and it is
       destroyed before them. */
    YHostedVst2Editor editor_{*this};
};
