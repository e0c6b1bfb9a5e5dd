#pragma once

#include <functional>
#include <utility>

namespace native {

// Calls at regular intervals from the main loop of GLib, which drives the windows of Qt and GTK: on the host's own GUI
// thread, whenever the host has nothing else to do there.
class MainLoopTimer {
public:
    explicit MainLoopTimer(std::function<void()> call) : call_(std::move(call)) {}  // it throws nothing and may Stop
    ~MainLoopTimer() { Stop(); }
    MainLoopTimer(const MainLoopTimer&) = delete;
    MainLoopTimer& operator=(const MainLoopTimer&) = delete;

    void Start(unsigned milliseconds);  // does nothing unless that loop runs on this thread
    void Stop();

private:
    const std::function<void()> call_;
    unsigned source_ = 0;  // as GLib numbers it; 0 while there is none
};

}  // namespace native
