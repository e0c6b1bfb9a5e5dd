#pragma once

#include <algorithm>
#include <chrono>
#include <utility>

// Recognises a bounce, for hosts that never say that they work offline, as Ardour with VST 2.4: it runs faster than
// real time. Audio thread.
class YHostPace {
public:
    using Clock = std::chrono::steady_clock;

    // Before each block; 0 for events before it. Hosts that play ask for a few large blocks in advance at most.
    bool IsBouncing(double blockSeconds, Clock::time_point now = Clock::now()) {
        constexpr double kMostInAdvance = 0.5;
        constexpr double kFastest = 1.25;  // more sound in the same time is a bounce

        const double passed = std::chrono::duration<double>(now - last_).count();
        last_ = now;
        advance_ = std::clamp(advance_ - kFastest * passed, 0.0, 2 * kMostInAdvance) + blockSeconds;
        const bool isBouncing = advance_ > kMostInAdvance;
        if (Plays(passed, blockSeconds))
            advance_ = 0;
        return isBouncing;
    }

private:
    // Whether the last quarter of a second came in real time, block by block. A bounce may wait once, too.
    bool Plays(double passed, double blockSeconds) {
        waited_ += passed;
        if (blockSeconds <= 0)
            return false;
        paced_ += std::min(std::exchange(waited_, 0), blockSeconds);
        asked_ += blockSeconds;
        return asked_ >= 0.25 && std::exchange(paced_, 0) > 0.8 * std::exchange(asked_, 0);
    }

    Clock::time_point last_;
    double advance_ = 0;  // seconds of sound
    double waited_ = 0;   // since the last block
    double paced_ = 0, asked_ = 0;
};
