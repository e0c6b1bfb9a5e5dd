#include "core/YLock.h"

#include "core/YException.h"

YLockGuard::YLockGuard(YLock* lock, int timeoutMs) : lock_(lock) {
    if (lock_ && !lock_->Lock(timeoutMs))
        throw YException(u"Could not acquire mutex.");
}
