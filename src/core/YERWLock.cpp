#include "core/YERWLock.h"

#include <algorithm>

YERWLock::Holder& YERWLock::GetHolder(std::thread::id thread) {
    const auto found = std::ranges::find(holders_, thread, &Holder::thread);
    return found != holders_.end() ? *found : holders_.emplace_back(Holder{thread});
}

void YERWLock::Forget(std::thread::id thread) {
    const Holder& holder = GetHolder(thread);
    if (holder.shared == 0 && holder.exclusive == 0 && !holder.waitsForExclusive)
        holders_.erase(std::ranges::find(holders_, thread, &Holder::thread));
    changed_.notify_all();
}

void YERWLock::LockShared() {
    const std::thread::id self = std::this_thread::get_id();
    std::unique_lock lock(mutex_);
    changed_.wait(lock, [&] {
        const Holder& holder = GetHolder(self);
        if (holder.shared > 0 || holder.exclusive > 0)
            return true;  // whoever is inside must be able to go on
        return std::ranges::none_of(holders_, [](const Holder& h) { return h.exclusive > 0 || h.waitsForExclusive; });
    });
    GetHolder(self).shared++;
}

void YERWLock::UnlockShared() {
    const std::thread::id self = std::this_thread::get_id();
    const std::lock_guard lock(mutex_);
    GetHolder(self).shared--;
    Forget(self);
}

// Two readers that both want to write would wait for each other for ever: a reader that waits itself doesn't count.
bool YERWLock::MayWrite(const Holder& holder) const {
    return holder.exclusive > 0 || std::ranges::none_of(holders_, [&](const Holder& other) {
               return &other != &holder && (other.exclusive > 0 || (other.shared > 0 && !other.waitsForExclusive));
           });
}

void YERWLock::LockExclusive() {
    const std::thread::id self = std::this_thread::get_id();
    std::unique_lock lock(mutex_);
    GetHolder(self).waitsForExclusive = true;
    changed_.notify_all();
    changed_.wait(lock, [&] { return MayWrite(GetHolder(self)); });
    Holder& holder = GetHolder(self);
    holder.waitsForExclusive = false;
    holder.exclusive++;
}

void YERWLock::UnlockExclusive() {
    const std::thread::id self = std::this_thread::get_id();
    const std::lock_guard lock(mutex_);
    GetHolder(self).exclusive--;
    Forget(self);
}
