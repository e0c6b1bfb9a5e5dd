#pragma once

#include <atomic>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>

#include "core/YObject.h"

// Turns calls posted on any thread into calls on the one thread that drains it, in the order of posting.
class YEventProcessor : public YObject {
public:
    void Enqueue(std::function<void()> call);

    // Calls what is queued and what the calls themselves post. On the thread that owns the objects: the GUI thread.
    void ProcessPending();

    // Called after every post, on the posting thread and without a lock, so that a sleeping loop can be woken.
    void SetOnPosted(std::function<void()> onPosted);

    // True while a loop of our own runs, even asleep, or when a host drained the queue within the last 500 ms.
    // Whoever posts work for the GUI asks first: otherwise nobody would ever take it out.
    bool IsPumped() const;
    void EndPumping();  // IsPumped is false from now on, until somebody drains the queue again
    // A loop of our own holds one of these for as long as it runs.
    class Loop {
    public:
        explicit Loop(YEventProcessor& processor) : processor_(processor) { processor_.loops_++; }
        ~Loop() { processor_.loops_--; }
        Loop(const Loop&) = delete;
        Loop& operator=(const Loop&) = delete;

    private:
        YEventProcessor& processor_;
    };

private:
    std::function<void()> TakeNext();  // an empty one when nothing is queued

    std::deque<std::function<void()>> queue_;
    std::shared_ptr<const std::function<void()>> onPosted_;
    std::atomic<int> loops_ = 0;
    std::atomic<int64_t> lastDrainMs_ = INT64_MIN / 2;
};

YEventProcessor& YGlobalEventProcessor();
