/*
 * Writes each sample into a ring and reads it back at a fractional distance that moves toward the
 * wanted delay by at most 1/16 per sample, so 0 to 100 takes 1600 samples.
 */
#include "signal/YGlidingDelay.h"

#include <algorithm>

void YGlidingDelay::Process(std::span<float> sound, int delay) {
    constexpr double kStep = 1.0 / 16;
    double present = delay_.value_or(delay);
    for (float& sample : sound) {
        ring_[++last_ % ring_.size()] = sample;
        present += std::clamp(delay - present, -kStep, kStep);
        if (present > 0)
            sample = Read(present);
    }
    delay_ = present;
}

// On the cubic curve through four samples; none of them is still to come.
float YGlidingDelay::Read(double delay) const {
    // At least 1, because get(-1) reads one sample later than place: a delay of 0.5 gives place 1
    // and t -0.5.
    const int place = std::max(static_cast<int>(delay), 1);
    const auto get = [&](int later) { return ring_[(last_ - place - later) % ring_.size()]; };
    const float a = get(-1), b = get(0), c = get(1), d = get(2);
    const auto t = static_cast<float>(delay - place);
    return b + t * (c - a / 3 - b / 2 - d / 6 + t * ((a + c) / 2 - b + t * ((d - a) / 6 + (b - c) / 2)));
}
