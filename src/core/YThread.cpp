#include "core/YThread.h"

#include <sys/resource.h>
#include <unistd.h>

#include <system_error>

YThread::~YThread() { Stop(); }

void YThread::Start() {
    Stop();
    const std::lock_guard lock(mutex_);
    stopRequested_ = false;
    woken_ = false;
    result_ = -2;
    try {
        running_ = true;
        thread_ = std::thread([this] { Body(); });
    } catch (const std::system_error&) {
        running_ = false;
        YRaise(u"Could not create system thread.");
    }
}

void YThread::Stop() {
    {
        const std::lock_guard lock(mutex_);
        stopRequested_ = true;
        changed_.notify_all();
    }
    if (thread_.joinable())
        thread_.join();
}

bool YThread::Wait(int timeoutMs) {
    std::unique_lock lock(mutex_);
    const auto ended = [this] { return !running_; };
    if (timeoutMs < 0)
        changed_.wait(lock, ended);
    return changed_.wait_for(lock, std::chrono::milliseconds(std::max(timeoutMs, 0)), ended);
}

void YThread::Wake() {
    const std::lock_guard lock(mutex_);
    woken_ = true;
    changed_.notify_all();
}

void YThread::SetPriority(Priority priority) {
    constexpr int kNiceness[] = {19, 10, 5, 0, -5, -10, -20};
    const std::lock_guard lock(mutex_);
    priority_ = priority;
    if (threadId_)
        setpriority(PRIO_PROCESS, static_cast<id_t>(threadId_), kNiceness[static_cast<int>(priority)]);
}

bool YThread::IsRunning() const {
    const std::lock_guard lock(mutex_);
    return running_;
}

int YThread::GetResult() const {
    const std::lock_guard lock(mutex_);
    return result_;
}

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
    Priority priority;
    {
        const std::lock_guard lock(mutex_);
        threadId_ = gettid();
        priority = priority_;
    }
    if (priority != Priority::Normal)
        SetPriority(priority);
    const int result = YGuard("YThread::Run", -2, [this] { return Run(); });

    if (finishProcessor_)
        onFinished.Post(*finishProcessor_, {nullptr, this});
    const std::lock_guard lock(mutex_);
    threadId_ = 0;
    result_ = result;
    running_ = false;
    changed_.notify_all();
}
