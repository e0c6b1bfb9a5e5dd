#pragma once

#include "core/YLock.h"

// The lock that all libraries of the same maker in one process share. A host program may hand its own in: a re-entrant
// one that stays for as long as this library is loaded.
struct YLibraryLock {
    void* context;
    void (*acquire)(void* context);
    void (*release)(void* context);
};
void YSetLibraryLock(const YLibraryLock* lock);  // null brings back the library's own
const YLibraryLock& YGetLibraryLock();

// The innermost lock of all: nothing that may take another lock, and no handler, is called under it.
class YGlobalLockGuard {
public:
    YGlobalLockGuard() { Acquire(); }
    ~YGlobalLockGuard() { Release(); }
    YGlobalLockGuard(const YGlobalLockGuard&) = delete;
    YGlobalLockGuard& operator=(const YGlobalLockGuard&) = delete;

    void Release();  // before the end of the scope; Acquire takes it again
    void Acquire();

private:
    const YLibraryLock* held_ = nullptr;  // what was locked is unlocked, whatever is installed by then
};
