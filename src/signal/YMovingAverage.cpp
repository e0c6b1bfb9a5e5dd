/*
 * Sets the length of a running mean and takes in blocks, value by value if they are shorter than
 * the ring.
 */
#include "signal/YMovingAverage.h"

#include <algorithm>
#include <numeric>

void YMovingAverage::SetLength(double count) {
    ring_.assign(std::max(1, static_cast<int>(count)), 0.0f);
    position_ = 0;
    sum_ = freshSum_ = 0;
    reciprocalLength_ = 1.0 / ring_.size();
}

void YMovingAverage::Push(std::span<const float> values) {
    if (values.size() < ring_.size()) {
        for (float value : values)
            Push(value);
        return;
    }
    // A longer block replaces the whole ring, oldest value at index 0; BeginRing then makes the
    // fresh sum the current one.
    std::ranges::copy(values.last(ring_.size()), ring_.begin());
    freshSum_ = std::accumulate(ring_.begin(), ring_.end(), 0.0);
    BeginRing();
}
