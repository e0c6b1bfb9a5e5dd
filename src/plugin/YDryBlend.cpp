/*
 * Blends an effect with the dry sound by two values that move in steps: the share of the effect,
 * common to all channels, and a gain of the dry sound for each channel. Mix only reads them, so
 * that every channel of a block starts alike, and Advance then moves them on once. While the
 * effect alone is heard, Mix measures both powers, from which StandIn later takes the dry gain.
 */
#include "plugin/YDryBlend.h"

#include <algorithm>
#include <cmath>

#include "signal/YVectorFloats.h"

void YDryBlend::Prepare(double sampleRate, int channels) {
    constexpr double kSeconds = 0.01;
    sampleRate_ = sampleRate;
    step_ = static_cast<float>(1 / (kSeconds * sampleRate));
    channels_.resize(channels);
}

void YDryBlend::Begin(bool withEffect) {
    std::ranges::fill(channels_, Channel{});
    share_ = withEffect ? 1 : 0;
    dryCount_ = 0;
}

void YDryBlend::StandIn(int samples) {
    // The gain matches the dry level to the effect's: powers of 1 and 4 give 0.5. Silence on both
    // sides gives 1 without a division by zero. If no effect was heard, the gain in use stays.
    if (IsEffectHeard())
        for (Channel& channel : channels_)
            channel.dryGain = channel.effectPower < channel.dryPower
                                  ? static_cast<float>(std::sqrt(channel.effectPower / channel.dryPower))
                                  : 1;
    share_ = 0;
    dryCount_ = samples;
}

void YDryBlend::Pause() {
    for (Channel& channel : channels_)
        channel.dryGain = 0;
    share_ = 0;
}

bool YDryBlend::IsBypass() const {
    return share_ == 0 && std::ranges::all_of(channels_, [](const Channel& channel) { return channel.dryGain == 1; });
}

float YDryBlend::GetShareAfter(int samples, bool isWanted) const {
    return std::clamp(share_ + (isWanted ? step_ : -step_) * static_cast<float>(samples), 0.0f, 1.0f);
}

float YDryBlend::GetDryGainAfter(const Channel& channel, int samples, bool isWanted) const {
    return isWanted ? channel.dryGain : std::min(channel.dryGain + step_ * static_cast<float>(samples), 1.0f);
}

void YDryBlend::Measure(Channel& channel, std::span<const float> effect, std::span<const float> dry) const {
    constexpr double kSeconds = 0.1;
    const double retention = std::exp(-static_cast<double>(effect.size()) / (kSeconds * sampleRate_));
    const double power = YVectorSumOfSquares(effect);
    // One infinite or NaN value would stay in the running sum for good. Both sums skip the block,
    // so they go on covering the same moments.
    if (!std::isfinite(power))
        return;
    channel.effectPower = channel.effectPower * retention + power;
    channel.dryPower = channel.dryPower * retention + YVectorSumOfSquares(dry);
}

void YDryBlend::Mix(int channel, std::span<float> effect, std::span<const float> dry, bool isWanted) {
    Channel& state = channels_[channel];
    if (share_ == 1 && isWanted)
        return Measure(state, effect, dry);
    const int count = static_cast<int>(effect.size());
    for (int i = 0; i < count; i++) {
        const float standIn = dry[i] * GetDryGainAfter(state, i, isWanted);
        effect[i] = i < dryCount_ ? standIn : standIn + GetShareAfter(i - dryCount_, isWanted) * (effect[i] - standIn);
    }
}

void YDryBlend::Advance(int samples, bool isWanted) {
    const int dry = std::min(dryCount_, samples);
    dryCount_ -= dry;
    // The share starts to move only after the dry samples: with 100 of them and a block of 256, it
    // moves by 156 steps.
    share_ = GetShareAfter(samples - dry, isWanted);
    for (Channel& channel : channels_)
        channel.dryGain = share_ == 1 ? 1 : GetDryGainAfter(channel, samples, isWanted);
}
