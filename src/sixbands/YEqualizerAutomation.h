#pragma once

#include <array>

#include "core/YLock.h"
#include "plugin/YAudioPluginAutomation.h"
#include "sixbands/YEqualizerBase.h"

// Offers a host the bands of an equalizer, each with seven parameters.
class YEqualizerAutomation : public YAudioPluginAutomation {
public:
    enum Property { Enabled, Frequency, Gain, Width, FilterType, Harmonics, HarmonicSemitones, kProperties };

    // The lock guards the equalizer.
    YEqualizerAutomation(YAudioPlugin& plugin, YEqualizerBase& equalizer, YLock& lock, int orderKey = 0);

    void SetParameter(int place, double position) override;
    double GetParameter(int place) const override;
    YString GetParameterName(int place) const override;
    YString GetParameterValueNameFrom01(int place, double position) const override;
    std::optional<double> ParseParameterValueName(int place, const YString& text) const override;
    bool IsInterpolated(int place) const override;
    void SetRampPosition(int place, double position) override;
    void EndRamp(int place) override;
    void OnStateLoaded() override;
    void UpdateEditor() override { equalizer_.onMoved.Post(YGlobalEventProcessor()); }

    // To be called after the user has changed a band: tells the host the values that it doesn't know yet.
    void SendBandAutomation(int band, int first = 0, int last = kProperties - 1);

private:
    YEqualizerBase& equalizer_;
    YLock& lock_;
    std::array<YRelaxed<double>, YEqualizerBase::kBands * kProperties> known_;  // positions as the host knows them
};
