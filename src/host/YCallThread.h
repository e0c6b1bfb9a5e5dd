#pragma once

#include <functional>
#include <utility>

#include "core/YThread.h"

// Calls a function on a thread of its own, soon after each Wake.
class YCallThread final : private YThread {
public:
    explicit YCallThread(std::function<void()> call) : call_(std::move(call)) {}
    ~YCallThread() override { Stop(); }

    using YThread::Start;
    using YThread::Stop;
    using YThread::Wake;

private:
    int Run() override {
        while (WaitForWake())
            call_();
        return 0;
    }

    std::function<void()> call_;
};
