#include "adapter/YLevelTap.h"

#include <algorithm>

#include "signal/YVectorFloats.h"

void YLevelTap::Measure(int channel, std::span<const float> samples, float gain) {
    Channel& level = channels_[channel];
    level.peak = std::max(level.peak.Get(), YGetAbsolutePeak(samples) * gain);
    level.samples = level.samples + static_cast<int>(samples.size());
}

YLevelTap::Level YLevelTap::Take(int channel) {
    return {channels_[channel].peak.Exchange(0), channels_[channel].samples.Exchange(0)};
}
