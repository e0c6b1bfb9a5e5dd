#pragma once

#include <atomic>
#include <cstdint>

// Tells an editor that something changed, from any thread and without waiting. The editor's timer compares it with
// what it saw last.
class YChangeCounter {
public:
    void Raise() { count_.fetch_add(1, std::memory_order_release); }
    // True once for all changes since the last call with the same `seen`.
    bool HasChanged(uint32_t& seen) const {
        const uint32_t count = count_.load(std::memory_order_acquire);
        const bool changed = count != seen;
        seen = count;
        return changed;
    }

private:
    std::atomic<uint32_t> count_ = 0;
};
