#include "effect/editor/GraphType.h"

#include <cmath>

void QuellformAudioEffectPlugin::GraphType::SetLevels(const Bands& amplitudes) {
    constexpr float kLowest = 1e-4f, kRange = -kLowestLevel;
    for (int i = 0; i < kBands; i++)
        values_[i] = amplitudes[i] < kLowest ? 0 : (20 * std::log10(amplitudes[i]) + kRange) / kRange;
}

void QuellformAudioEffectPlugin::GraphType::Prepare(double widthOfPixel) {
    const double bands = widthOfPixel * kBands;
    if (bands <= 1)
        reach_ = kInterpolate;
    else
        reach_ = bands <= 3 ? 0 : static_cast<int>(bands) / 2;
}

double QuellformAudioEffectPlugin::GraphType::GetValue(double x) const {
    const double place = x * (kBands - 1);
    const int band = std::clamp(static_cast<int>(place), 0, kBands - 2);
    if (reach_ == kInterpolate)
        return std::lerp(values_[band], values_[band + 1], static_cast<float>(place - band));
    const int first = std::max(band - reach_, 0), last = std::min(band + std::max(reach_, 1), kBands - 1);
    return *std::max_element(values_.begin() + first, values_.begin() + last + 1);
}
