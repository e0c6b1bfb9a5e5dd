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
        if (!isThere || !acquire_(nullptr))
            throw std::runtime_error("This test needs GLib (libglib2.0-0).");
    }
    ~MainLoop() { release_(nullptr); }
    MainLoop(const MainLoop&) = delete;
    MainLoop& operator=(const MainLoop&) = delete;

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
};
