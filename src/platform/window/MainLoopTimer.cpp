#include "platform/window/MainLoopTimer.h"

#include <utility>

#include "platform/window/OptionalCalls.h"

namespace native {

namespace {

// Only where the host has loaded it: nobody else runs its loop.
struct GLib : OptionalCalls {
    GLib() {
        void* library = dlopen("libglib-2.0.so.0", RTLD_LAZY | RTLD_NOLOAD);
        Find(library, "g_main_context_is_owner", ownsContext);
        Find(library, "g_timeout_add_full", addTimeout);
        Find(library, "g_source_remove", removeSource);
    }

    int (*ownsContext)(void* context) = nullptr;  // without one the main loop's
    unsigned (*addTimeout)(int priority, unsigned milliseconds, int (*call)(void*), void* data, void (*end)(void*));
    int (*removeSource)(unsigned source) = nullptr;
};

constexpr int kLikeTheHost = 0;  // as its own timers; while one of those is late, less urgent calls never come

}  // namespace

void MainLoopTimer::Start(unsigned milliseconds) {
    Stop();
    milliseconds_ = milliseconds;
    if (const GLib glib; glib.isThere && glib.ownsContext(nullptr))
        source_ = glib.addTimeout(kLikeTheHost, milliseconds, &MainLoopTimer::Call, this, nullptr);
}

// Each call starts the next one, or the host would have no time for less urgent work where they take long.
int MainLoopTimer::Call(void* data) {
    static const GLib glib;  // found once, as that has to wait while another thread loads a library
    auto& timer = *static_cast<MainLoopTimer*>(data);
    const unsigned source = timer.source_;
    timer.call_();
    if (timer.source_ == source)  // not stopped
        timer.source_ = glib.addTimeout(kLikeTheHost, timer.milliseconds_, &MainLoopTimer::Call, data, nullptr);
    return 0;  // this one is over
}

void MainLoopTimer::Stop() {
    if (const unsigned source = std::exchange(source_, 0))
        GLib().removeSource(source);
}

}  // namespace native
