#pragma once

#include <condition_variable>
#include <thread>
#include <vector>

#include "core/YLock.h"

// Lets many threads read or one write. Re-entrant both ways; a reader may become the writer, and waits until the
// other readers are gone. New readers let a waiting writer go first.
class YERWLock {
public:
    bool LockShared(int timeoutMs = YLock::kForever);  // false when the time has passed
    void UnlockShared();
    bool LockExclusive(int timeoutMs = YLock::kForever);
    void UnlockExclusive();

    [[noreturn]] static void RaiseTimeout();

private:
    struct Holder {
        std::thread::id thread;
        int shared = 0;
        int exclusive = 0;
        bool waitsForExclusive = false;
    };
    template <class Condition>
    bool WaitFor(std::unique_lock<std::mutex>& lock, int timeoutMs, Condition isFree);
    Holder& GetHolder(std::thread::id thread);
    bool MayWrite(const Holder& holder) const;
    void Forget(std::thread::id thread);

    std::mutex mutex_;
    std::condition_variable changed_;
    std::vector<Holder> holders_;
};

// Holds the lock for its scope, or nothing when the lock is null. Raises when the time limit passes.
template <bool (YERWLock::*Acquire)(int), void (YERWLock::*Release)()>
class YERWLockGuard {
public:
    explicit YERWLockGuard(YERWLock* lock, int timeoutMs = YLock::kForever) : lock_(lock) {
        if (lock_ && !(lock_->*Acquire)(timeoutMs))
            YERWLock::RaiseTimeout();
    }
    ~YERWLockGuard() {
        if (lock_)
            (lock_->*Release)();
    }
    YERWLockGuard(const YERWLockGuard&) = delete;
    YERWLockGuard& operator=(const YERWLockGuard&) = delete;

private:
    YERWLock* lock_;
};
using YReadGuard = YERWLockGuard<&YERWLock::LockShared, &YERWLock::UnlockShared>;
using YWriteGuard = YERWLockGuard<&YERWLock::LockExclusive, &YERWLock::UnlockExclusive>;
