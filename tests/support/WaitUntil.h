#pragma once

#include <chrono>
#include <thread>

namespace test {

// Answers whether it has come true; a turn of whatever must go on meanwhile comes before each look. Busy machines take
// their time: the limit only ends tests that have failed.
template <class Condition, class Turn>
bool WaitUntil(Condition isTrue, Turn takeTurn) {
    using Clock = std::chrono::steady_clock;
    for (const auto end = Clock::now() + std::chrono::seconds(60); Clock::now() < end;) {
        takeTurn();
        if (isTrue())
            return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
}

template <class Condition>
bool WaitUntil(Condition isTrue) {
    return WaitUntil(isTrue, [] {});
}

}  // namespace test
