#pragma once

#include <functional>
#include <future>
#include <memory>
#include <thread>

// Calls the host on a thread of its own, soon after each Wake.
//
// Some hosts hold a lock while they end a plug-in, and need the same one to answer the call. So Stop waits two seconds
// at most and then leaves the thread alone, which ends when its call returns. By then the owner may have gone, so the
// function must not touch it once the host has answered.
class YCallThread {
public:
    explicit YCallThread(std::function<void()> call);
    ~YCallThread() { Stop(); }
    YCallThread(const YCallThread&) = delete;
    YCallThread& operator=(const YCallThread&) = delete;

    void Start();
    void Stop();
    void Wake();
    bool Call();  // Wake; answers whether the host has needed only a moment for it

private:
    struct YBell;

    const std::function<void()> call_;
    const std::shared_ptr<YBell> bell_;
    std::future<void> end_;
    std::thread thread_;
};
