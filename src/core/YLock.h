#pragma once

#include <pthread.h>

// A re-entrant lock with a time limit. While an audio thread waits for it, the holder runs with the priority of that
// thread; otherwise whatever else is busy would keep it from going on, and the sound would stop.
class YLock {
public:
    static constexpr int kForever = -1;

    YLock();
    ~YLock() { pthread_mutex_destroy(&mutex_); }
    YLock(const YLock&) = delete;
    YLock& operator=(const YLock&) = delete;

    bool Lock(int timeoutMs = kForever);
    void Unlock() { pthread_mutex_unlock(&mutex_); }

private:
    pthread_mutex_t mutex_;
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
