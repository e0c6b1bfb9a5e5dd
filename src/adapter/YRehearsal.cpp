#include "adapter/YRehearsal.h"

#include <cmath>

YRehearsal::YRehearsal(YAudioEffectPluginToAudioPluginAdapter& plugin, double measuredSeconds)
    : measuredSeconds_(measuredSeconds) {
    constexpr double kSecondsToSettle = 0.45;
    sound_ = plugin.CopyLastSound(kSecondsToSettle + measuredSeconds);
    Initialize(plugin.GetEdition(), plugin.GetEffectInterface());
    SetUpLike(plugin);
    BeginAnew();  // then curves follow the parameters that are loaded
    YXMLItem settings;
    plugin.GetEffect().StoreSettings(settings);
    GetEffect().LoadSettings(settings);
}

// Some of the sound may pass by the output gain x. So the power that goes out is a quadratic function of it,
// a x² + b x + c, and three of its values tell which.
double YRehearsal::FindGain(bool waitsForMusic) {
    constexpr double kSilence = 1e-10, kPause = 3.2e-5, kClosedGate = 1e-7;  // powers: -100, -45 and -70 dB
    constexpr double kLeastShare = 1e-6, kLowestGain = 0.001;
    YParameterInfo* const outputGain = FindOutputGain();
    if (!outputGain || !HasSound())
        return 0;
    const double before = std::pow(10, outputGain->value / 20);
    const auto play = [&](double x) {
        outputGain->SetValue(20 * std::log10(x));
        return Play();
    };
    const Loudness first = play(1);
    if (first.input < (waitsForMusic ? kPause : kSilence) || sound_[0].size() < sampleRate / oversampling)
        return 0;
    if (first.output < kClosedGate)
        return waitsForMusic ? 0 : 1;
    const double second = play(2).output, third = play(4).output;
    const double a = (third - 3 * second + 2 * first.output) / 6;
    const double b = second - first.output - 3 * a;
    const double c = first.output - a - b;
    if (a < kLeastShare * first.output)  // all passes by
        return 1;
    const double root = std::sqrt(std::max(b * b - 4 * a * (c - first.input), 0.0));
    return std::max((root - b) / (2 * a), kLowestGain) / before;
}
