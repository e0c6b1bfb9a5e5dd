#include "core/YLock.h"

#include "core/YException.h"

namespace {

// An audio thread that renders faster than real time gives its lock back only for a moment between two blocks. Who
// sleeps misses that moment for seconds, so waiting goes on awake again and again.
bool WaitFor(YLock& lock, int timeoutMs) {
    using namespace std::chrono;
    constexpr milliseconds kAwake(2);
    constexpr int kNapMs = 20;
    if (timeoutMs == 0)
        return false;
    const auto start = steady_clock::now();
    for (;;) {
        const auto awake = steady_clock::now();
        while (steady_clock::now() - awake < kAwake)
            if (lock.Lock(0))
                return true;
        if (lock.Lock(kNapMs))
            return true;
        if (timeoutMs != YLock::kForever && steady_clock::now() - start >= milliseconds(timeoutMs))
            return false;
    }
}

}  // namespace

YLockGuard::YLockGuard(YLock* lock, int timeoutMs) : lock_(lock) {
    if (lock_ && !lock_->Lock(0) && !WaitFor(*lock_, timeoutMs))
        throw YException(u"Could not acquire mutex.");
}
