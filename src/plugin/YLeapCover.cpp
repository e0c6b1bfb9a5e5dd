#include "plugin/YLeapCover.h"

#include <algorithm>

void YLeapCover::Prepare(double sampleRate, int channels) {
    constexpr double kSeconds = 0.01;
    length_ = std::max(static_cast<int>(kSeconds * sampleRate), 1);
    channels_.resize(channels);
}

void YLeapCover::Forget() {
    std::ranges::fill(channels_, Channel{});
    leaps_.fill(kNone);
}

void YLeapCover::Cover(int channel, std::span<float> sound) {
    Channel& state = channels_[channel];
    const auto fade = [&](size_t start, size_t end) {
        for (size_t i = start; i < end && state.left > 0; i++, state.left--)
            sound[i] += (state.held - sound[i]) * static_cast<float>(state.left) / static_cast<float>(length_);
        if (end > start)
            state.last = sound[end - 1];
    };
    size_t start = 0;
    for (const int leap : leaps_) {
        if (leap == kNone || leap >= static_cast<int>(sound.size()))
            continue;
        fade(start, leap);
        start = leap;
        state.held = state.last;
        state.left = length_;
    }
    fade(start, sound.size());
}

void YLeapCover::Advance(int samples) {
    for (int& leap : leaps_)
        if (leap != kNone)
            leap = leap < samples ? kNone : leap - samples;
}
