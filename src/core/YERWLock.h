#pragma once

#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

// Lets many threads read or one write. Re-entrant both ways; a reader may become the writer, and waits until the
// other readers are gone. New readers let a waiting writer go first.
class YERWLock {
public:
    void LockShared();
    void UnlockShared();
    void LockExclusive();
    void UnlockExclusive();

private:
    struct Holder {
        std::thread::id thread;
        int shared = 0;
        int exclusive = 0;
        bool waitsForExclusive = false;
    };
    Holder& GetHolder(std::thread::id thread);
    bool MayWrite(const Holder& holder) const;
    void Forget(std::thread::id thread);

    std::mutex mutex_;
    std::condition_variable changed_;
    std::vector<Holder> holders_;
};

// Holds the lock for its scope, or nothing when the lock is null.
template <void (YERWLock::*Acquire)(), void (YERWLock::*Release)()>
class YERWLockGuard {
public:
    explicit YERWLockGuard(YERWLock* lock) : lock_(lock) {
        if (lock_)
            (lock_->*Acquire)();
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
