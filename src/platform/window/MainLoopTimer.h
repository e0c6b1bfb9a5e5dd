#pragma once

#include <functional>
#include <utility>

namespace native {

// Calls again and again from the main loop of GLib, which drives the windows of Qt and GTK: on the host's own GUI
// thread, in turn with the host's timers. Between two calls the loop is free for the given time.
class MainLoopTimer {
public:
    explicit MainLoopTimer(std::function<void()> call) : call_(std::move(call)) {}  // `call` throws nothing, may Stop
    ~MainLoopTimer() { Stop(); }
    MainLoopTimer(const MainLoopTimer&) = delete;
    MainLoopTimer& operator=(const MainLoopTimer&) = delete;

    void Start(unsigned milliseconds);  // does nothing unless that loop runs on this thread
    void Stop();

private:
    static int Call(void* timer);

    const std::function<void()> call_;
    unsigned milliseconds_ = 0;  // between two calls
    unsigned source_ = 0;        // as GLib numbers it; 0 while there is none
};

}  // namespace native
