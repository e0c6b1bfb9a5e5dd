#pragma once

#include <span>
#include <vector>

// The mean of the latest values of a stream. After much louder values, rounding may leave a tiny remainder of either
// sign.
class YMovingAverage {
public:
    void SetLength(double count);  // whole values, at least 1; clears
    int GetLength() const { return static_cast<int>(ring_.size()); }

    void Push(float value) {
        sum_ += static_cast<double>(value) - ring_[position_];
        ring_[position_] = value;
        position_ = position_ + 1 < ring_.size() ? position_ + 1 : 0;
    }
    void Push(std::span<const float> values);

    double GetMean() const { return sum_ * reciprocalLength_; }

private:
    std::vector<float> ring_ = {0};
    size_t position_ = 0;  // of the oldest value
    double sum_ = 0;
    double reciprocalLength_ = 1;
};
