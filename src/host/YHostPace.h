#pragma once

#include <algorithm>
#include <chrono>

// Tells a bounce by its pace, for hosts that never say that they work offline: it asks for more sound than time passes.
// Audio thread.
class YHostPace {
public:
    using Clock = std::chrono::steady_clock;

    // Before each block. Hosts that play ask for a few large blocks in advance at most.
    bool IsBouncing(double blockSeconds, Clock::time_point now = Clock::now()) {
        constexpr double kMostInAdvance = 0.5;
        constexpr double kFastest = 1.25;  // more sound in the same time is a bounce

        const double passed = std::chrono::duration<double>(now - last_).count();
        last_ = now;
        advance_ = std::clamp(advance_ - kFastest * passed, 0.0, 2 * kMostInAdvance) + blockSeconds;
        return advance_ > kMostInAdvance;
    }

private:
    Clock::time_point last_;
    double advance_ = 0;  // seconds of sound
};
