/*
 * Fades from the last output sample of each channel, held still, into the new sound. Process also
 * runs when no click is due, since it keeps the sample that ExpectClick starts from.
 */
#include "plugin/YDeclicker.h"

#include <algorithm>

void YDeclicker::Prepare(double sampleRate, int channels) {
    constexpr double kSeconds = 0.01;
    length_ = std::max(static_cast<int>(kSeconds * sampleRate), 1);
    channels_.resize(channels);
}

void YDeclicker::Forget() { std::ranges::fill(channels_, Channel{}); }

void YDeclicker::ExpectClick() {
    for (Channel& channel : channels_) {
        channel.held = channel.last;
        channel.left = length_;
    }
}

void YDeclicker::Process(int channel, std::span<float> sound) {
    Channel& state = channels_[channel];
    // The first sample equals the held one, so nothing jumps: a length of 4 gives it the weights
    // 1, 0.75, 0.5 and 0.25.
    for (size_t i = 0; i < sound.size() && state.left > 0; i++, state.left--)
        sound[i] += (state.held - sound[i]) * static_cast<float>(state.left) / static_cast<float>(length_);
    state.last = sound.back();
}
