/*
 * Runs the given function on a worker that sleeps until it is woken. Owner and worker share only
 * the bell, whose mutex guards its three values. Several Wakes before the worker gets to Wait lead
 * to one call.
 */
#include "host/YCallThread.h"

#include <chrono>
#include <condition_variable>
#include <mutex>

#include "core/YException.h"
#include "core/YKeepLibrary.h"

struct YCallThread::YBell {
    // Waits for the next Wake. Answers false when this thread is to end instead.
    bool Wait(int thread) {
        std::unique_lock lock(mutex);
        isCalling = false;
        changed.notify_all();
        changed.wait(lock, [&] { return hasRung || thread != wanted; });
        // The end goes before a ring that still waits; that ring stays for the next thread.
        if (thread != wanted)
            return false;
        hasRung = false;
        isCalling = true;
        changed.notify_all();
        return true;
    }

    std::mutex mutex;
    std::condition_variable changed;
    int wanted = 0;  // the thread that may call; each has a number of its own
    bool hasRung = false;
    bool isCalling = false;
};

YCallThread::YCallThread(std::function<void()> call) : call_(std::move(call)), bell_(std::make_shared<YBell>()) {}

void YCallThread::Start() {
    Stop();
    // Copies the bell and the function instead of `this`, since a detached thread can outlive the
    // owner.
    std::packaged_task<void()> task([bell = bell_, call = call_, number = bell_->wanted] {
        while (bell->Wait(number))
            YGuard("YCallThread::Start", call);
    });
    end_ = task.get_future();
    thread_ = std::thread(std::move(task));
}

void YCallThread::Stop() {
    constexpr std::chrono::seconds kPatience{2};
    if (!thread_.joinable())
        return;
    {
        const std::lock_guard lock(bell_->mutex);
        // Worker 0 ends once 1 is wanted, and the next Start gives its worker number 1.
        bell_->wanted++;
    }
    bell_->changed.notify_all();
    if (end_.wait_for(kPatience) == std::future_status::ready)
        return thread_.join();
    YKeepLibraryLoaded();
    thread_.detach();
}

void YCallThread::Wake() {
    {
        const std::lock_guard lock(bell_->mutex);
        bell_->hasRung = true;
    }
    bell_->changed.notify_all();
}

// On a busy computer it takes a while until the thread begins.
bool YCallThread::Call() {
    constexpr std::chrono::seconds kLongestWay{2};
    constexpr std::chrono::milliseconds kMoment{20};
    if (!thread_.joinable())
        return false;
    Wake();
    std::unique_lock lock(bell_->mutex);
    // First the worker gets two seconds to take up the ring, then the call gets 20 ms to return.
    // If either runs out, the answer is false.
    return bell_->changed.wait_for(lock, kLongestWay, [this] { return bell_->isCalling || !bell_->hasRung; }) &&
           bell_->changed.wait_for(lock, kMoment, [this] { return !bell_->isCalling && !bell_->hasRung; });
}
