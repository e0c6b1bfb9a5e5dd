/*
 * Fades each channel from the sample heard last into the sound that follows, over about 10 ms. A
 * fade may span several blocks, as its rest is kept in the channel.
 */
#include "plugin/YLeapCover.h"

#include <algorithm>

void YLeapCover::Prepare(double sampleRate, int channels) {
    constexpr double kSeconds = 0.01;
    // At least 1, because Cover divides by it.
    length_ = std::max(static_cast<int>(kSeconds * sampleRate), 1);
    channels_.resize(channels);
}

void YLeapCover::Forget() { std::ranges::fill(channels_, Channel{}); }

void YLeapCover::ExpectLeap() {
    for (Channel& channel : channels_) {
        channel.held = channel.last;
        channel.left = length_;
    }
}

void YLeapCover::Cover(int channel, std::span<float> sound) {
    Channel& state = channels_[channel];
    for (size_t i = 0; i < sound.size() && state.left > 0; i++, state.left--)
        sound[i] += (state.held - sound[i]) * static_cast<float>(state.left) / static_cast<float>(length_);
    state.last = sound.back();
}
