/*
 * Keeps each channel's highest peak and its number of samples until Take fetches both and sets
 * them to zero; a gain scales the peak before it is compared.
 */
#include "adapter/YLevelTap.h"

#include <algorithm>

#include "signal/YVectorFloats.h"

void YLevelTap::Measure(int channel, float peak, int samples) {
    Channel& level = channels_[channel];
    level.peak = std::max(level.peak.Get(), peak);
    level.samples = level.samples + samples;
}

void YLevelTap::Measure(int channel, std::span<const float> samples, float gain) {
    Measure(channel, YGetAbsolutePeak(samples) * gain, static_cast<int>(samples.size()));
}

YLevelTap::Level YLevelTap::Take(int channel) {
    return {channels_[channel].peak.Exchange(0), channels_[channel].samples.Exchange(0)};
}
