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

void YEventProcessor::Enqueue(std::weak_ptr<YEventState> event, std::function<void()> call) {
    YGlobalLockGuard guard;
    queue_.push_back({std::move(event), std::move(call)});
    const auto onPosted = onPosted_;
    guard.Release();
    if (onPosted)
        (*onPosted)();
}

void YEventProcessor::RemoveEvent(const YEventState* event) {
    std::deque<Call> removed;  // ends after the lock: calls may hold objects
    YGlobalLockGuard guard;
    for (Call& call : queue_)
        if (call.event.lock().get() == event)
            removed.push_back(std::move(call));
    std::erase_if(queue_, [](const Call& call) { return !call.call; });
    guard.Release();
}

void YEventProcessor::ProcessPending() {
    lastDrainMs_ = NowMs();
    YGlobalLockGuard guard;
    while (!queue_.empty()) {
        const Call next = std::move(queue_.front());
        queue_.pop_front();
        guard.Release();
        next.call();
        guard.Acquire();
    }
}

void YEventProcessor::SetOnPosted(std::function<void()> onPosted) {
    auto shared = onPosted ? std::make_shared<const std::function<void()>>(std::move(onPosted)) : nullptr;
    YGlobalLockGuard guard;
    onPosted_.swap(shared);
    guard.Release();
}

bool YEventProcessor::IsPumped() const { return loops_ > 0 || NowMs() - lastDrainMs_ < kPumpedForMs; }

YEventProcessor& YGlobalEventProcessor() {
    static YEventProcessor processor;
    return processor;
}
