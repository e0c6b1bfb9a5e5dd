/*
 * Keeps one ring for each channel and a single count of samples, end_, that places both writing
 * and reading. Write leaves the count alone, so all channels land at the same place before Advance
 * moves it.
 */
#include "plugin/YSoundHistory.h"

#include <algorithm>

YSoundHistory::YSoundHistory(int channels, double sampleRate)
    : sampleRate_(sampleRate),
      length_(static_cast<size_t>(kSeconds * sampleRate * 1.25) + 4 * kMostAtOnce),  // room to write during a copy
      rings_(channels) {
    for (auto& ring : rings_)
        ring = std::make_unique_for_overwrite<float[]>(length_);
}

void YSoundHistory::Write(int channel, std::span<const float> samples) {
    float* const ring = rings_[channel].get();
    const size_t place = end_ % length_;
    const size_t beforeWrap = std::min(samples.size(), length_ - place);
    std::copy_n(samples.begin(), beforeWrap, ring + place);
    std::copy(samples.begin() + beforeWrap, samples.end(), ring);
}

YSoundHistory::Sound YSoundHistory::Copy(double seconds) const {
    const size_t end = end_;
    const size_t count = std::min(end, static_cast<size_t>(std::min(seconds, kSeconds) * sampleRate_));
    const size_t place = (end - count) % length_;
    const size_t beforeWrap = std::min(count, length_ - place);
    Sound sound;
    for (const auto& ring : rings_) {
        std::vector<float>& copy = sound.emplace_back(ring.get() + place, ring.get() + place + beforeWrap);
        copy.insert(copy.end(), ring.get(), ring.get() + count - beforeWrap);
    }
    const size_t written = end_.fetch_add(0) - end;  // a plain load could come before the copy's last reads
    // Half of the spare room is the limit, because samples may be written before Advance counts
    // them. At 48000 Hz, 2.6 seconds leave 172384 - 124800 = 47584 spare, so 23792 new samples
    // spoil the copy.
    return written < (length_ - count) / 2 ? sound : Sound();
}
