/*
 * Scales band levels in decibels to heights for drawing and reads them back per pixel. Prepare
 * must set the reach of a pixel before GetValue.
 */
#include "effect/editor/GraphType.h"

#include <cmath>

void QuellformAudioEffectPlugin::GraphType::SetLevels(const Bands& amplitudes) {
    // Amplitude 0.1 is -20 dB and becomes 0.75 of the 80 dB; 0 never gets to the logarithm.
    constexpr float kLowest = 1e-4f, kRange = -kLowestLevel;
    for (int i = 0; i < kBands; i++)
        values_[i] = amplitudes[i] < kLowest ? 0 : (20 * std::log10(double{amplitudes[i]}) + kRange) / kRange;
}

void QuellformAudioEffectPlugin::GraphType::Prepare(double widthOfPixel) { reach_ = widthOfPixel * kBands / 2; }

double QuellformAudioEffectPlugin::GraphType::GetValue(double x) const {
    const double place = x * (kBands - 1);
    const int band = std::clamp(static_cast<int>(place), 0, kBands - 2);
    float value = std::lerp(values_[band], values_[band + 1], static_cast<float>(place - band));
    // If no band lies within half a pixel, first exceeds last and the interpolated value stays.
    const int first = std::max(static_cast<int>(std::ceil(place - reach_)), 0),
              last = std::min(static_cast<int>(place + reach_), kBands - 1);
    for (int i = first; i <= last; i++)
        value = showsLowest ? std::min(value, values_[i]) : std::max(value, values_[i]);
    return value;
}
