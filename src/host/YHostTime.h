#pragma once

#include <chrono>
#include <cmath>
#include <cstdint>

// How long a host takes, and what it makes of a position.
namespace YHostTime {

constexpr int kLongestWay = 500;  // ms until it has handed a value back, or updated its windows

inline std::int64_t GetTime() {  // ms
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

inline bool IsSame(double a, double b) {
    constexpr double kSmallestStep = 1e-6;  // hosts keep positions as floats
    return std::abs(a - b) < kSmallestStep;
}

}  // namespace YHostTime
