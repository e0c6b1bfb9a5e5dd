/*
 * Keeps one Holder for each thread that is inside or waiting, with its counts of shared and
 * exclusive entries. mutex_ guards this list only briefly and is not held while a caller reads or
 * writes. A thread waits on changed_ until the list lets it in, so a change that could let another
 * thread in must notify.
 */
#include "core/YERWLock.h"

#include <algorithm>

#include "core/YException.h"

void YERWLock::RaiseTimeout() { throw YException(u"Could not acquire emulated synchronization object."); }

template <class Condition>
bool YERWLock::WaitFor(std::unique_lock<std::mutex>& lock, int timeoutMs, Condition isFree) {
    // Answers what the condition says at the end, so a lock that comes free just at the limit is
    // still granted.
    if (timeoutMs != YLock::kForever)
        return changed_.wait_for(lock, std::chrono::milliseconds(timeoutMs), isFree);
    changed_.wait(lock, isFree);
    return true;
}

// May add an entry, which can move the others: fetch the holder again after a wait and don't keep
// the reference.
YERWLock::Holder& YERWLock::GetHolder(std::thread::id thread) {
    const auto found = std::ranges::find(holders_, thread, &Holder::thread);
    return found != holders_.end() ? *found : holders_.emplace_back(Holder{thread});
}

void YERWLock::Forget(std::thread::id thread) {
    const Holder& holder = GetHolder(thread);
    if (holder.shared == 0 && holder.exclusive == 0 && !holder.waitsForExclusive)
        holders_.erase(std::ranges::find(holders_, thread, &Holder::thread));
    // Notifies even if the entry stays, since a count or the waiting flag may have changed.
    changed_.notify_all();
}

bool YERWLock::LockShared(int timeoutMs) {
    const std::thread::id self = std::this_thread::get_id();
    std::unique_lock lock(mutex_);
    const bool isGranted = WaitFor(lock, timeoutMs, [&] {
        const Holder& holder = GetHolder(self);
        if (holder.shared > 0 || holder.exclusive > 0)
            return true;  // whoever is inside must be able to go on
        return std::ranges::none_of(holders_, [](const Holder& h) { return h.exclusive > 0 || h.waitsForExclusive; });
    });
    if (isGranted)
        GetHolder(self).shared++;
    else
        Forget(self);
    return isGranted;
}

// Must run on the thread that locked, because the count is found by thread.
void YERWLock::UnlockShared() {
    const std::thread::id self = std::this_thread::get_id();
    const std::lock_guard lock(mutex_);
    GetHolder(self).shared--;
    Forget(self);
}

// Two readers that both want to write would wait for each other for ever: a reader that waits itself doesn't count.
bool YERWLock::MayWrite(const Holder& holder) const {
    // Compares addresses, so holder must be the entry in holders_, not a copy.
    return holder.exclusive > 0 || std::ranges::none_of(holders_, [&](const Holder& other) {
               return &other != &holder && (other.exclusive > 0 || (other.shared > 0 && !other.waitsForExclusive));
           });
}

bool YERWLock::LockExclusive(int timeoutMs) {
    const std::thread::id self = std::this_thread::get_id();
    std::unique_lock lock(mutex_);
    // Keeps new readers out and lets another waiting reader pass this one. If A and B both read
    // and A waits here, B may write first, so what A read before may have changed once it is
    // granted.
    GetHolder(self).waitsForExclusive = true;
    changed_.notify_all();
    const bool isGranted = WaitFor(lock, timeoutMs, [&] { return MayWrite(GetHolder(self)); });
    // After a timeout this makes a reader count again, so no further writer enters while it waits
    // below, which may take longer than timeoutMs.
    GetHolder(self).waitsForExclusive = false;
    if (isGranted) {
        GetHolder(self).exclusive++;
        return true;
    }
    // Another writer may have come in while this reader waited, and must have left before it reads again.
    if (GetHolder(self).shared > 0)
        changed_.wait(lock, [&] { return std::ranges::none_of(holders_, &Holder::exclusive); });
    Forget(self);  // readers that came later go on
    return false;
}

void YERWLock::UnlockExclusive() {
    const std::thread::id self = std::this_thread::get_id();
    const std::lock_guard lock(mutex_);
    GetHolder(self).exclusive--;
    Forget(self);
}
