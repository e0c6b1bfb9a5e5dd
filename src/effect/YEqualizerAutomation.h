#pragma once

#include <array>

#include "core/YLock.h"
#include "effect/YEqualizerBase.h"
#include "plugin/YAudioPluginAutomation.h"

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

    // The user has changed the band: the host hears of what isn't as it was told
    // last.
    void SendBandAutomation(int band, int first = 0, int last = kProperties - 1);

private:
    YEqualizerBase& equalizer_;
    YLock& lock_;
    std::array<double, YEqualizerBase::kBands * kProperties> sent_;
};
