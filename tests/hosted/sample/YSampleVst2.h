/*
 * Declares the VST 2 side of the sample effect. The overrides are private, since calls arrive
 * through the base class, and most of them go straight to the one effect object, which holds the
 * parameters, the state and the delayed sound.
 */
#pragma once

#include "hosted/sample/YSampleEffect.h"
#include "platform/vst2/YPluginBase.h"

class YSampleVst2 final : public Vst2::YPluginBase {
public:
    explicit YSampleVst2(Vst2::Dispatcher host);

private:
    void Process(const float* const* inputs, float* const* outputs, int frames, bool replacing) override;
    void ProcessEvents(std::span<const Vst2::VstEvent* const> events) override;
    void Resume() override;

    /* VST 2 passes parameters as float while the effect keeps doubles, so a value read back is
       rounded. */
    void SetParameter(int index, float value) override { effect_.SetParameter(index, value); }
    float GetParameter(int index) override { return static_cast<float>(effect_.GetParameter(index)); }
    std::string GetParameterName(int index) override { return YSampleEffect::GetParameterName(index).ToUtf8(); }
    std::string GetParameterDisplay(int index) override;
    bool SetParameterText(int index, const char* text) override;

    std::vector<std::byte> SaveState() override { return effect_.SaveState(); }
    bool LoadState(std::span<const std::byte> state) override { return effect_.LoadState(state); }

    std::string GetEffectName() override { return "Sample"; }
    std::string GetVendorName() override { return "Tests"; }
    /* True becomes 1 for the two MIDI abilities, and any other question gets 0. */
    int CanDo(std::string_view what) override { return what == "receiveVstMidiEvent" || what == "receiveVstEvents"; }

    YSampleEffect effect_;
};
