#include "signal/YFrameCutter.h"

#include <algorithm>

#include "signal/YVectorFloats.h"

void YFrameCutter::Reserve(int largestSize) {
    if (samples_.size() < 2 * static_cast<size_t>(largestSize))
        samples_.resize(2 * static_cast<size_t>(largestSize));
}

void YFrameCutter::SetSize(int size) {
    Reserve(size);
    size_ = size;
    count_ = std::min(count_, size);
    MoveToFront();
}

void YFrameCutter::Clear() { start_ = count_ = 0; }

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
    if (start_ + size_ > static_cast<int>(samples_.size()))
        MoveToFront();
}

void YFrameCutter::MoveToFront() {
    std::copy_n(samples_.begin() + start_, count_, samples_.begin());
    start_ = 0;
}
