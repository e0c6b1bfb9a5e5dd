#pragma once

#include <atomic>
#include <cstdint>
#include <utility>

// Tells an editor that something changed, from any thread and without waiting. The editor's timer compares it with
// what it saw last.
class YChangeCounter {
public:
    void Raise() { count_.fetch_add(1, std::memory_order_release); }
    // As the first `seen` it skips what has happened.
    uint32_t Get() const { return count_.load(std::memory_order_acquire); }
    // True once for all changes since the last call with the same `seen`.
    [[nodiscard]] bool HasChanged(uint32_t& seen) const {
        const uint32_t before = std::exchange(seen, Get());
        return seen != before;
    }

private:
    std::atomic<uint32_t> count_ = 0;
};
