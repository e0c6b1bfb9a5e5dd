#include "core/YEventTarget.h"

#include <algorithm>

#include "core/YGlobalLockGuard.h"

YEventTarget::~YEventTarget() {
    YGlobalLockGuard guard;
    const auto events = std::move(events_);
    guard.Release();
    for (const std::weak_ptr<YEventState>& event : events)
        if (const auto state = event.lock())
            state->RemoveHandlersOf(this);
}

void YEventTarget::AttachEvent(const std::shared_ptr<YEventState>& event) {
    YGlobalLockGuard guard;
    std::erase_if(events_, [](const auto& old) { return old.expired(); });
    const auto isEvent = [&](const auto& old) { return !old.owner_before(event) && !event.owner_before(old); };
    if (std::ranges::none_of(events_, isEvent))
        events_.push_back(event);
}
