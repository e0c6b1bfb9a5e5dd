#pragma once

#include <cmath>
#include <cstdint>
#include <span>
#include <vector>

// One cycle of a wave. Its last sample repeats the first one, so that every position lies between two samples.
class YSignalCycle {
public:
    static constexpr int kLength = 8192;

    std::span<float> GetSamples() { return std::span(samples_).first(kLength); }
    std::span<const float> GetSamples() const { return std::span(samples_).first(kLength); }
    void Close() { samples_[kLength] = samples_[0]; }  // after the samples have changed

    // In samples, before the start and behind the end, too.
    float Read(double position) const {
        const double whole = std::floor(position);
        const auto share = static_cast<float>(position - whole);
        const float* at = &samples_[static_cast<int64_t>(whole) & (kLength - 1)];
        return at[0] * (1 - share) + at[1] * share;
    }

private:
    std::vector<float> samples_ = std::vector<float>(kLength + 1);
};
