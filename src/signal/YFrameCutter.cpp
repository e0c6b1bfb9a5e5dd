/*
 * Keeps the stream in one buffer: delayed history first, then the frame being filled. Append
 * writes behind what is there, Advance slides the frame along, and MoveToFront copies history and
 * remaining samples back when the end comes near.
 */
#include "signal/YFrameCutter.h"

#include <algorithm>

#include "signal/YVectorFloats.h"

void YFrameCutter::Reserve(int largestSize) {
    const auto room = static_cast<size_t>(longestDelay_ + 2 * largestSize);
    if (samples_.size() < room)
        samples_.resize(room);
}

void YFrameCutter::SetSize(int size) {
    Reserve(size);
    size_ = size;
    count_ = std::min(count_, size);
    MoveToFront();
}

void YFrameCutter::Clear() {
    start_ = longestDelay_;
    count_ = 0;
    std::fill_n(samples_.begin(), longestDelay_, 0.0f);
}

void YFrameCutter::Append(std::span<const float> samples) {
    YCopyFiniteFloats({samples_.data() + start_ + count_, samples.size()}, samples);
    count_ += static_cast<int>(samples.size());
}

void YFrameCutter::AppendSilence(int samples) {
    std::fill_n(samples_.begin() + start_ + count_, samples, 0.0f);
    count_ += samples;
}

void YFrameCutter::Advance(int hop) {
    start_ += hop;
    count_ -= hop;
    // With no delay, a buffer of 2048, size 1024 and hop 512, start_ passes 512 and 1024; at 1536
    // a full frame no longer fits.
    if (start_ + size_ > static_cast<int>(samples_.size()))
        MoveToFront();
}

void YFrameCutter::MoveToFront() {
    std::copy_n(samples_.begin() + start_ - longestDelay_, longestDelay_ + count_, samples_.begin());
    start_ = longestDelay_;
}
