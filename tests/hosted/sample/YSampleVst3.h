/*
 * Declares the VST 3 side of the sample effect. It needs no constructor arguments, so a factory
 * can create it first and Initialize sets it up later. One effect object serves both the
 * processing and the editing calls.
 */
#pragma once

#include "hosted/sample/YSampleEffect.h"
#include "platform/vst3/YPluginBase.h"

class YSampleVst3 final : public Vst3::YPluginBase {
private:
    bool Initialize(Vst3::FUnknown* context) override;
    void SetActive(bool on) override;
    void RequestArrangements(std::span<const Vst3::SpeakerArrangement> inputs,
                             std::span<const Vst3::SpeakerArrangement> outputs) override;

    /* Changes that come this way end in the same setter as the others, so there is just one set of
       values. */
    void ChangeParameter(std::uint32_t id, double value) override { SetParameter(id, value); }
    void Process(const Vst3::ProcessData& data) override;
    /* Holds while bypassed too, as the delay keeps running then. */
    std::uint32_t GetLatencySamples() override { return YSampleEffect::kLatency; }

    std::vector<std::byte> SaveState() override { return effect_.SaveState(); }
    bool LoadState(std::span<const std::byte> state) override { return effect_.LoadState(state); }

    double GetParameter(std::uint32_t id) override;
    void SetParameter(std::uint32_t id, double value) override;
    std::u16string GetParameterText(std::uint32_t id, double value) override;
    std::optional<double> ParseParameterText(std::uint32_t id, std::u16string_view text) override;
    std::optional<std::uint32_t> GetControllerParameter(int controller) override;

    YSampleEffect effect_;
};
