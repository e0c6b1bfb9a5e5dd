#pragma once

#include <stdexcept>

#include "platform/window/OptionalCalls.h"
#include "support/WaitUntil.h"

// The main loop of GLib on this thread, as in hosts made with Qt or GTK. The tests' window manager brings the library.
class MainLoop : native::OptionalCalls {
public:
    MainLoop() {
        void* library = dlopen("libglib-2.0.so.0", RTLD_NOW);
        Find(library, "g_main_context_acquire", acquire_);
        Find(library, "g_main_context_release", release_);
        Find(library, "g_main_context_iteration", iterate_);
        Find(library, "g_idle_add_full", addWork_);
        Find(library, "g_source_remove", removeSource_);
        if (!isThere || !acquire_(nullptr))
            throw std::runtime_error("This test needs GLib (libglib2.0-0).");
    }
    ~MainLoop() {
        if (work_)
            removeSource_(work_);
        release_(nullptr);
    }
    MainLoop(const MainLoop&) = delete;
    MainLoop& operator=(const MainLoop&) = delete;

    // From now on the host always has something to do. Its timers have the priority 0, less urgent things a higher one.
    void KeepBusy(int priority) {
        const auto work = [](void* loop) {
            static_cast<MainLoop*>(loop)->turnsOfHost++;
            return 1;  // again
        };
        work_ = addWork_(priority, work, this, nullptr);
    }
    int turnsOfHost = 0;  // in which it did some of that

    template <class Condition>
    bool RunUntil(Condition isTrue) {
        return test::WaitUntil(isTrue, [this] { iterate_(nullptr, false); });
    }

    // Longer than an editor waits before it takes the place of its host.
    void RunForAWhile() {
        const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(400);
        RunUntil([end] { return std::chrono::steady_clock::now() > end; });
    }

private:
    int (*acquire_)(void* context) = nullptr;
    void (*release_)(void* context) = nullptr;
    int (*iterate_)(void* context, int mayWait) = nullptr;
    unsigned (*addWork_)(int priority, int (*call)(void*), void* data, void (*end)(void*)) = nullptr;
    int (*removeSource_)(unsigned source) = nullptr;
    unsigned work_ = 0;
};
