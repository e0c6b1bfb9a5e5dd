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

// Both hold nothing when the lock is null.
class YReadGuard {
public:
    explicit YReadGuard(YERWLock* lock) : lock_(lock) {
        if (lock_)
            lock_->LockShared();
    }
    ~YReadGuard() {
        if (lock_)
            lock_->UnlockShared();
    }
    YReadGuard(const YReadGuard&) = delete;
    YReadGuard& operator=(const YReadGuard&) = delete;

private:
    YERWLock* lock_;
};

class YWriteGuard {
public:
    explicit YWriteGuard(YERWLock* lock) : lock_(lock) {
        if (lock_)
            lock_->LockExclusive();
    }
    ~YWriteGuard() {
        if (lock_)
            lock_->UnlockExclusive();
    }
    YWriteGuard(const YWriteGuard&) = delete;
    YWriteGuard& operator=(const YWriteGuard&) = delete;

private:
    YERWLock* lock_;
};
