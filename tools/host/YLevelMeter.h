#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <span>

// The highest and the mean level of everything it has heard.
class YLevelMeter {
public:
    void Hear(std::span<const float> samples) {
        for (float sample : samples) {
            peak_ = std::max(peak_, std::abs(sample));
            energy_ += static_cast<double>(sample) * sample;
        }
        count_ += samples.size();
    }

    // In dB below full scale; minus infinity for silence.
    double GetPeak() const { return 20 * std::log10(peak_); }
    double GetMean() const { return 10 * std::log10(energy_ / std::max<std::int64_t>(count_, 1)); }

private:
    float peak_ = 0;
    double energy_ = 0;
    std::int64_t count_ = 0;
};
