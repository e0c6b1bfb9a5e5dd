/*
 * Runs a virtual body on a system thread and tracks its phase under one mutex. Start launches
 * Body, which calls Run, stores the result, posts onFinished and sets Ended last. One condition
 * variable serves both the body that sleeps and those who wait for its end, so it is always
 * notified with notify_all and each waiter tests its own condition.
 */
#include "core/YThread.h"

#include <sys/resource.h>
#include <unistd.h>

#include <system_error>

// Destroying a std::thread that is still joinable would terminate the process.
YThread::~YThread() { Stop(); }

void YThread::Start() {
    {
        const std::lock_guard lock(mutex_);
        // A thread that was asked to stop doesn't count as running: its end is awaited below, and
        // a new one starts.
        if (phase_ == Phase::Running && !stopRequested_)
            return;
    }
    // Without the lock, which the body needs in order to end. A finished thread has to be joined
    // as well before thread_ can take another.
    Stop();
    // Body begins by taking this mutex, so it can't set Ended before Running is written here.
    const std::lock_guard lock(mutex_);
    stopRequested_ = false;
    woken_ = false;
    result_ = -2;
    try {
        thread_ = std::thread([this] { Body(); });
        phase_ = Phase::Running;
    } catch (const std::system_error&) {
        YRaise(u"Could not create system thread.");
    }
}

void YThread::RequestStop() {
    const std::lock_guard lock(mutex_);
    stopRequested_ = true;
    changed_.notify_all();
}

void YThread::Stop() {
    RequestStop();
    if (thread_.joinable())
        thread_.join();
}

void YThread::Wake() {
    const std::lock_guard lock(mutex_);
    woken_ = true;
    changed_.notify_all();
}

// True at once for a thread that was never started, as the phase begins with Ended.
bool YThread::Wait(int timeoutMs) {
    std::unique_lock lock(mutex_);
    const auto ended = [this] { return phase_ == Phase::Ended; };
    if (timeoutMs >= 0)
        return changed_.wait_for(lock, std::chrono::milliseconds(timeoutMs), ended);
    changed_.wait(lock, ended);
    return true;
}

void YThread::SetPriority(Priority priority) {
    const std::lock_guard lock(mutex_);
    // Without a thread the priority is only noted, and Body applies it. A refusal leaves the old
    // one noted.
    if (threadId_ && !ApplyPriority(priority))
        YRaise(u"Could not set thread priority.");
    priority_ = priority;
}

bool YThread::ApplyPriority(Priority priority) const {
    // In the order of Priority; a lower niceness gets more processor time. Linux applies it to the
    // single thread whose number is given.
    constexpr int kNiceness[] = {19, 10, 5, 0, -5, -10, -20};
    return setpriority(PRIO_PROCESS, static_cast<id_t>(threadId_), kNiceness[static_cast<int>(priority)]) == 0;
}

bool YThread::IsRunning() const {
    const std::lock_guard lock(mutex_);
    return phase_ == Phase::Running;
}

int YThread::GetResult() const {
    const std::lock_guard lock(mutex_);
    return result_;
}

// Also true after a timeout. A Wake that comes before the sleep isn't lost, but several of them
// count as one.
bool YThread::WaitForWake(int timeoutMs) {
    std::unique_lock lock(mutex_);
    const auto called = [this] { return woken_ || stopRequested_; };
    if (timeoutMs < 0)
        changed_.wait(lock, called);
    else
        changed_.wait_for(lock, std::chrono::milliseconds(timeoutMs), called);
    woken_ = false;
    return !stopRequested_;
}

bool YThread::IsStopRequested() const {
    const std::lock_guard lock(mutex_);
    return stopRequested_;
}

void YThread::Body() {
    std::unique_lock lock(mutex_);
    threadId_ = gettid();
    if (priority_ != Priority::Normal)
        ApplyPriority(priority_);

    // A stop that comes this early skips Run: the result stays -2, and nothing is posted.
    if (!stopRequested_) {
        lock.unlock();
        const int result = YGuard("YThread::Run", -2, [this] { return Run(); });
        lock.lock();
        result_ = result;
        phase_ = Phase::Finishing;  // whoever hears of the end finds the result and a thread that no longer runs
        lock.unlock();
        if (finishProcessor_)
            YGuard("YThread::Run", [this] { onFinished.Post(*finishProcessor_, {nullptr, this}); });
        lock.lock();
    }
    // The system may give the number to another thread, which SetPriority must not reach.
    threadId_ = 0;
    phase_ = Phase::Ended;
    changed_.notify_all();
}
