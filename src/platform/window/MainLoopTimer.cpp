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

constexpr int kAfterTheHost = 200;  // its own timers have priority 0, and come first also when all are late

}  // namespace

void MainLoopTimer::Start(unsigned milliseconds) {
    Stop();
    const auto call = [](void* timer) {
        static_cast<MainLoopTimer*>(timer)->call_();
        return 1;  // again
    };
    if (const GLib glib; glib.isThere && glib.ownsContext(nullptr))
        source_ = glib.addTimeout(kAfterTheHost, milliseconds, call, this, nullptr);
}

void MainLoopTimer::Stop() {
    if (const unsigned source = std::exchange(source_, 0))
        GLib().removeSource(source);
}

}  // namespace native
