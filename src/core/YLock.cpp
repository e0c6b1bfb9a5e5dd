#include "core/YLock.h"

#include <sched.h>

#include <chrono>
#include <ctime>
#include <thread>

#include "core/YException.h"

namespace {

// A thread that queues gets the lock next, even before it runs again: on a busy machine the audio thread would wait for
// that. So this one stays out of the queue and tries again and again, to find the lock free between two blocks.
// Rendering faster than real time leaves hardly a gap, but nobody listens then: after a while it queues. A real-time
// thread queues at once: by trying, it might keep the holder from the very core that it needs.
bool WaitFor(YLock& lock, int timeoutMs) {
    using namespace std::chrono;
    constexpr milliseconds kAwake(2), kNap(1), kPatience(500);
    constexpr int kInQueueMs = 20;
    if (timeoutMs == 0)
        return false;
    sched_param own;
    if (sched_getparam(0, &own) == 0 && own.sched_priority > 0)
        return lock.Lock(timeoutMs);
    const auto start = steady_clock::now();
    for (;;) {
        const auto awake = steady_clock::now();
        while (steady_clock::now() - awake < kAwake)
            if (lock.Lock(0))
                return true;
        const auto waited = steady_clock::now() - start;
        if (waited < kPatience)
            std::this_thread::sleep_for(kNap);
        else if (lock.Lock(kInQueueMs))
            return true;
        if (timeoutMs != YLock::kForever && waited >= milliseconds(timeoutMs))
            return false;
    }
}

}  // namespace

YLock::YLock() {
    pthread_mutexattr_t kind;
    pthread_mutexattr_init(&kind);
    pthread_mutexattr_settype(&kind, PTHREAD_MUTEX_RECURSIVE);
    pthread_mutexattr_setprotocol(&kind, PTHREAD_PRIO_INHERIT);
    if (pthread_mutex_init(&mutex_, &kind) != 0) {  // some containers don't offer it
        pthread_mutexattr_setprotocol(&kind, PTHREAD_PRIO_NONE);
        pthread_mutex_init(&mutex_, &kind);
    }
    pthread_mutexattr_destroy(&kind);
}

bool YLock::Lock(int timeoutMs) {
    if (timeoutMs == kForever)
        return pthread_mutex_lock(&mutex_) == 0;
    if (timeoutMs == 0)
        return pthread_mutex_trylock(&mutex_) == 0;
    timespec end{};
    clock_gettime(CLOCK_REALTIME, &end);  // the thread sanitizer doesn't see waiting by another clock
    const long nanoseconds = end.tv_nsec + timeoutMs % 1000 * 1'000'000L;
    end.tv_sec += timeoutMs / 1000 + nanoseconds / 1'000'000'000;
    end.tv_nsec = nanoseconds % 1'000'000'000;
    return pthread_mutex_timedlock(&mutex_, &end) == 0;
}

YLockGuard::YLockGuard(YLock* lock, int timeoutMs) : lock_(lock) {
    if (lock_ && !lock_->Lock(0) && !WaitFor(*lock_, timeoutMs))
        throw YException(u"Could not acquire mutex.");
}
