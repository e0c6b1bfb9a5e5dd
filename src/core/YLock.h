#pragma once

#include <chrono>
#include <mutex>

// A re-entrant lock with a time limit.
class YLock {
public:
    static constexpr int kForever = -1;

    bool Lock(int timeoutMs = kForever) {
        if (timeoutMs == kForever) {
            mutex_.lock();
            return true;
        }
        if (timeoutMs == 0)
            return mutex_.try_lock();
        // By this clock, because the thread sanitizer doesn't see waiting by another one.
        return mutex_.try_lock_until(std::chrono::system_clock::now() + std::chrono::milliseconds(timeoutMs));
    }
    void Unlock() { mutex_.unlock(); }

private:
    std::recursive_timed_mutex mutex_;
};

// Holds a lock for its scope; a null lock holds nothing. Raises when the time limit passes.
// Locks are taken in this order: window, settings, editor, state, library-wide.
class YLockGuard {
public:
    explicit YLockGuard(YLock* lock, int timeoutMs = YLock::kForever);
    explicit YLockGuard(YLock& lock, int timeoutMs = YLock::kForever) : YLockGuard(&lock, timeoutMs) {}
    ~YLockGuard() {
        if (lock_)
            lock_->Unlock();
    }
    YLockGuard(const YLockGuard&) = delete;
    YLockGuard& operator=(const YLockGuard&) = delete;

private:
    YLock* lock_;
};
