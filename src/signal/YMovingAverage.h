#pragma once

#include <span>
#include <utility>
#include <vector>

// The mean of the latest values of a stream. Rounding may leave a tiny remainder of much louder values, of either sign;
// it ends one length after them.
class YMovingAverage {
public:
    void SetLength(double count);  // whole values, at least 1; clears
    int GetLength() const { return static_cast<int>(ring_.size()); }

    void Push(float value) {
        sum_ += static_cast<double>(value) - ring_[position_];
        freshSum_ += value;
        ring_[position_] = value;
        if (++position_ == ring_.size())
            BeginRing();
    }
    void Push(std::span<const float> values);

    double GetMean() const { return sum_ * reciprocalLength_; }

private:
    void BeginRing() {
        position_ = 0;
        sum_ = std::exchange(freshSum_, 0);
    }

    std::vector<float> ring_ = {0};
    size_t position_ = 0;  // of the oldest value
    double sum_ = 0;
    double freshSum_ = 0;  // of this turn of the ring; becomes sum_ at its end, so that rounding errors don't add up
    double reciprocalLength_ = 1;
};
