/*
 * Hands calls from posting threads to the draining one through a queue under the library-wide
 * lock. The lock covers only the access to the queue and the hook; both the calls and the hook run
 * without it, so they may post again. The time of the last drain tells posters whether somebody
 * still takes calls out.
 */
#include "core/YEventProcessor.h"

#include <chrono>

#include "core/YGlobalLockGuard.h"

namespace {

constexpr int64_t kPumpedForMs = 500;

int64_t NowMs() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

}  // namespace

void YEventProcessor::Enqueue(std::function<void()> call) {
    YGlobalLockGuard guard;
    queue_.push_back(std::move(call));
    // This shared copy keeps the hook alive while it runs, even if SetOnPosted replaces it
    // meanwhile.
    const auto onPosted = onPosted_;
    guard.Release();
    if (onPosted)
        (*onPosted)();
}

std::function<void()> YEventProcessor::TakeNext() {
    YGlobalLockGuard guard;
    if (queue_.empty())
        return nullptr;
    std::function<void()> call = std::move(queue_.front());
    queue_.pop_front();
    return call;
}

void YEventProcessor::ProcessPending() {
    const Loop draining(*this);  // a long call must not look like a host that went away
    lastDrainMs_ = NowMs();
    while (const std::function<void()> call = TakeNext()) {
        call();
        lastDrainMs_ = NowMs();
    }
}

void YEventProcessor::SetOnPosted(std::function<void()> onPosted) {
    auto shared = onPosted ? std::make_shared<const std::function<void()>>(std::move(onPosted)) : nullptr;
    YGlobalLockGuard guard;
    // The old hook ends with shared, after the lock is released.
    onPosted_.swap(shared);
    guard.Release();
}

bool YEventProcessor::IsPumped() const { return loops_ > 0 || NowMs() - lastDrainMs_ < kPumpedForMs; }

// At 10000 ms this stores 9500, and 10000 - 9500 is no longer below 500. A running Loop still
// counts as pumping.
void YEventProcessor::EndPumping() { lastDrainMs_ = NowMs() - kPumpedForMs; }

YEventProcessor& YGlobalEventProcessor() {
    static YEventProcessor processor;
    return processor;
}
