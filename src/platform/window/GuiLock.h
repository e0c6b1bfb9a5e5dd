#pragma once

#include <condition_variable>
#include <mutex>
#include <thread>

namespace native {

// Lets one thread at a time into the windows, as often as it likes. A loop that sleeps steps out of it entirely.
class GuiLock {
public:
    void Enter();
    void Leave();
    int StepOut();  // answers how often this thread was inside
    void StepIn(int depth);
    bool IsHeldByThisThread() const;
    bool IsHeldByOtherThread() const;

private:
    mutable std::mutex mutex_;
    std::condition_variable free_;
    std::thread::id owner_;
    int depth_ = 0;
};

}  // namespace native
