#pragma once

#include "core/YAllocation.h"
#include "core/YGlobalLockGuard.h"
#include "io/YModule.h"

// What a host program of the same maker hands to a library before it creates plug-ins. Plain C: both sides may come
// from different compilers. It is read during the call only.
struct YLibraryHostRecord {
    const YAllocationFunctions* allocation;
    const YLibraryLock* lock;  // shared by all libraries of the maker in the process
    const char16_t* path;      // of the library as the host knows it; the library finds its file by itself
    size_t pathLength;
};

// Takes over what the record offers and answers the module; null on failure. The host's lock counts only when there
// is no module yet: later, events may already use the library's own. The module then stays until the process ends.
YModule* YInitializeFromHost(const YLibraryHostRecord& record, const YCreateModule& create) noexcept;
