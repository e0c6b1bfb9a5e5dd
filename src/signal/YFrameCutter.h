#pragma once

#include <span>
#include <vector>

// Collects a stream of samples, in blocks of any length, into overlapping frames. NaNs and infinities become 0.
class YFrameCutter {
public:
    explicit YFrameCutter(int longestDelay = 0) : longestDelay_(longestDelay) {}

    void Reserve(int largestSize);  // SetSize up to here does not allocate
    void SetSize(int size);         // of a frame; keeps the oldest samples that fit
    void Clear();

    int GetMissingCount() const { return size_ - count_; }  // samples until the frame is full
    void Append(std::span<const float> samples);            // at most as many as are missing
    void AppendSilence(int samples);
    // The frame, or one that begins so many samples earlier. Before the stream there was silence.
    std::span<const float> GetFrame(int delay = 0) const {
        return {samples_.data() + start_ - delay, static_cast<size_t>(size_)};
    }
    void Advance(int hop);  // the next frame begins so many samples later

private:
    void MoveToFront();

    const int longestDelay_;
    std::vector<float> samples_;  // room for two frames, so that samples move only once in a while
    int size_ = 0;
    int start_ = longestDelay_;  // of the frame; what is delayed stands before it
    int count_ = 0;
};
