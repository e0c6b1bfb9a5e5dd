/*
 * Keeps weak references to the events that a target is connected to, so that its destructor can
 * take its handlers out of those that still exist.
 */
#include "core/YEventTarget.h"

#include <algorithm>

#include "core/YGlobalLockGuard.h"

YEventTarget::~YEventTarget() {
    YGlobalLockGuard guard;
    // Taken out under the lock but used after its release, because RemoveHandlersOf may take other
    // locks.
    const auto events = std::move(events_);
    guard.Release();
    for (const std::weak_ptr<YEventState>& event : events)
        if (const auto state = event.lock())
            state->RemoveHandlersOf(this);
}

void YEventTarget::AttachEvent(const std::shared_ptr<YEventState>& event) {
    YGlobalLockGuard guard;
    // A full vector first drops ended and repeated events; 8 that remain get room for at least 18.
    if (events_.size() == events_.capacity()) {  // seldom enough that thousands of events connect quickly
        std::erase_if(events_, [](const auto& old) { return old.expired(); });
        // unique compares neighbours only, so references to the same event must stand side by
        // side.
        std::ranges::sort(events_, std::owner_less());
        const auto isSame = [](const auto& a, const auto& b) { return !a.owner_before(b) && !b.owner_before(a); };
        const auto repeated = std::ranges::unique(events_, isSame);
        events_.erase(repeated.begin(), repeated.end());
        events_.reserve(2 * events_.size() + 2);
    }
    events_.push_back(event);
}
