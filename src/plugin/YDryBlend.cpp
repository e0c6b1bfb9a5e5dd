#include "plugin/YDryBlend.h"

#include <algorithm>

void YDryBlend::Prepare(double sampleRate) {
    constexpr double kSeconds = 0.01;
    step_ = static_cast<float>(1 / (kSeconds * sampleRate));
}

void YDryBlend::Begin(bool withEffect) {
    share_ = withEffect ? 1 : 0;
    dryCount_ = 0;
}

void YDryBlend::StandIn(int samples) {
    share_ = 0;
    dryCount_ = samples;
}

float YDryBlend::GetShareAfter(int samples, bool isWanted) const {
    return std::clamp(share_ + (isWanted ? step_ : -step_) * static_cast<float>(samples), 0.0f, 1.0f);
}

void YDryBlend::Mix(std::span<float> effect, std::span<const float> dry, bool isWanted) const {
    if (share_ == 1 && isWanted)
        return;
    const int count = static_cast<int>(effect.size());
    const int first = std::min(dryCount_, count);
    std::copy_n(dry.begin(), first, effect.begin());
    for (int i = first; i < count; i++)
        effect[i] = dry[i] + GetShareAfter(i - first, isWanted) * (effect[i] - dry[i]);
}

void YDryBlend::Advance(int samples, bool isWanted) {
    const int dry = std::min(dryCount_, samples);
    dryCount_ -= dry;
    share_ = GetShareAfter(samples - dry, isWanted);
}
