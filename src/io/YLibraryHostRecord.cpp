/*
 * Takes over the host's memory functions, then its lock, and only then creates the module, so that
 * the module's creation already runs with both of them.
 */
#include "io/YLibraryHostRecord.h"

YModule* YInitializeFromHost(const YLibraryHostRecord& record, const YCreateModule& create) noexcept {
    const auto createWithHostLock = [&] {
        static const YLibraryLock lock = *record.lock;
        YSetLibraryLock(&lock);
        return create();
    };
    return YGuard("YLibraryDLLInitialize", nullptr, [&]() -> YModule* {
        YSetAllocationFunctions(*record.allocation);
        static YModule& module = YEnsureModuleInstance(createWithHostLock);  // one user that never leaves
        return &module;
    });
}
