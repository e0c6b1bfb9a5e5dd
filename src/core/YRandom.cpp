/*
 * Draws numbers from two states that are seeded from the clock at first use: one for Draw and
 * Draw01, one for NewSeed, which SetSeed doesn't touch.
 */
#include "core/YRandom.h"

#include <atomic>

#include "core/YDateTime.h"

namespace {

template <class T>
T Advance(std::atomic<T>& state) {
    const T next = state.load(std::memory_order_relaxed) * 214013 + 2531011;
    state.store(next, std::memory_order_relaxed);
    return next;
}

std::atomic<uint32_t>& DrawState() {
    static std::atomic<uint32_t> state = static_cast<uint32_t>(YDateTime::Now().ToMicroseconds() / 1000);
    return state;
}

std::atomic<uint64_t>& SeedState() {
    static std::atomic<uint64_t> state = [] {
        const auto now = static_cast<uint64_t>(YDateTime::Now().ToMicroseconds());
        return (now + 1) * (now * 0xABCDEF12);
    }();
    return state;
}

}  // namespace

// The upper bits are used because the low ones repeat after short periods. After SetSeed(0) the
// state becomes 2531011, which gives 38.
int YRandom::Draw() { return static_cast<int>(Advance(DrawState()) >> 16); }

double YRandom::Draw01() { return (Draw() & 0x7FFF) / 32767.0; }

uint64_t YRandom::NewSeed() { return Advance(SeedState()); }

void YRandom::SetSeed(uint32_t seed) { DrawState().store(seed, std::memory_order_relaxed); }
