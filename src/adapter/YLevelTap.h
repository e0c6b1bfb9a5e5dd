#pragma once

#include <array>
#include <span>

#include "core/YRelaxed.h"

// Carries the levels of a bus from the audio thread to the editor's meters.
class YLevelTap {
public:
    static constexpr int kChannels = 8;
    struct Level {
        float peak = 0;
        int samples = 0;  // how many it stands for
    };

    void Measure(int channel, float peak, int samples);  // audio thread
    void Measure(int channel, std::span<const float> samples, float gain = 1);
    Level Take(int channel);  // the highest since the last call

private:
    struct Channel {
        YRelaxed<float> peak = 0;
        YRelaxed<int> samples = 0;
    };
    std::array<Channel, kChannels> channels_;
};
