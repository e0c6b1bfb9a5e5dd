#include "core/YGlobalLockGuard.h"

#include <atomic>
#include <mutex>
#include <utility>

namespace {

constinit std::recursive_mutex ownMutex;  // needs no destruction: events may end after everything else

constexpr YLibraryLock kOwnLock{nullptr, [](void*) { ownMutex.lock(); }, [](void*) { ownMutex.unlock(); }};
constinit std::atomic<const YLibraryLock*> installed = &kOwnLock;

}  // namespace

// Changed under the old lock, so whoever holds that one keeps everybody else out until it is done.
void YSetLibraryLock(const YLibraryLock* lock) {
    const YGlobalLockGuard guard;
    installed = lock ? lock : &kOwnLock;
}

const YLibraryLock& YGetLibraryLock() { return *installed; }

void YGlobalLockGuard::Acquire() {
    while (!held_) {
        const YLibraryLock* lock = installed;
        lock->acquire(lock->context);
        if (lock == installed)
            held_ = lock;
        else
            lock->release(lock->context);  // it was replaced while we waited for it
    }
}

void YGlobalLockGuard::Release() {
    if (const YLibraryLock* lock = std::exchange(held_, nullptr))
        lock->release(lock->context);
}
