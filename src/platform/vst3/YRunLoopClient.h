#pragma once

#include <functional>
#include <utility>

#include "platform/vst3/View.h"
#include "platform/vst3/YObjectWith.h"
#include "platform/vst3/YRef.h"

namespace Vst3 {

// Lets a host's event loop serve a display connection. The callback comes on the host's GUI thread when the
// connection has something to read, and from a timer. Neither means that an event waits: Qtractor and Carla call for
// nothing, Audacity 3 only once, and a connection may hold events that it has read already. So it serves what there is,
// flushes, and never blocks.
class YRunLoopClient {
public:
    YRunLoopClient() = default;
    YRunLoopClient(const YRunLoopClient&) = delete;
    YRunLoopClient& operator=(const YRunLoopClient&) = delete;
    ~YRunLoopClient() { Stop(); }

    // A descriptor below 0 means that there is none: the timer serves alone. Answers false, and calls nothing, when
    // the host's loop takes no timer.
    bool Start(IRunLoop* loop, int descriptor, int milliseconds, std::function<void()> serve);
    void Stop();  // before the display connection closes

private:
    class YHandler final : public YObjectWith<IEventHandler, ITimerHandler> {
    public:
        explicit YHandler(std::function<void()> serve) : serve_(std::move(serve)) {}
        void onFDIsSet(int) override;
        void onTimer() override;
        void Silence() { serve_ = nullptr; }

    private:
        std::function<void()> serve_;
    };

    YRef<IRunLoop> loop_;
    YRef<YHandler> handler_;
};

}  // namespace Vst3
