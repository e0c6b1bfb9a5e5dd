/*
 * Follows the loudness of one channel in blocks: Process keeps a decaying power and a held
 * maximum, GetLevel turns the power back into an amplitude.
 */
#include "graphs/editor/YLevelFollower.h"

#include <algorithm>
#include <cmath>

void YLevelFollower::SetSampleRate(double sampleRate) {
    constexpr double kFallSeconds = 0.3, kHoldSeconds = 2;
    // Process divides by this, so it must not be zero.
    fallSamples_ = std::max(sampleRate * kFallSeconds, 1.0);
    holdSamples_ = std::floor(sampleRate * kHoldSeconds);
}

void YLevelFollower::Process(double value, int samples) {
    // After 0.3 seconds of silence the power is at 37 percent, so the level is at about 61.
    power_ = std::max(value * value, power_ * std::exp(-samples / fallSamples_));
    elapsed_ += samples;
    // When the hold time is over, the current value takes its place even if it is lower.
    if (value > held_ || elapsed_ >= holdSamples_) {
        held_ = value;
        elapsed_ = 0;
    }
}

double YLevelFollower::GetLevel() const { return std::sqrt(power_); }
