#include "core/YGlobalLockGuard.h"

#include <atomic>

namespace {

constinit std::recursive_mutex ownMutex;  // needs no destruction: events may end after everything else

constexpr YLibraryLock kOwnLock{nullptr, [](void*) { ownMutex.lock(); }, [](void*) { ownMutex.unlock(); }};
std::atomic<const YLibraryLock*> currentLock = &kOwnLock;

}  // namespace

void YSetLibraryLock(const YLibraryLock* lock) { currentLock = lock ? lock : &kOwnLock; }

YGlobalLockGuard::YGlobalLockGuard() : lock_(*currentLock) { Acquire(); }

void YGlobalLockGuard::Acquire() {
    if (!held_)
        lock_.acquire(lock_.context);
    held_ = true;
}

void YGlobalLockGuard::Release() {
    if (held_)
        lock_.release(lock_.context);
    held_ = false;
}
