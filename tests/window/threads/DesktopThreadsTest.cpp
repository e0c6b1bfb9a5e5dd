#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "platform/window/Desktop.h"
#include "platform/window/MemoryBackend.h"

namespace native {

// Each instance of a host has its own GUI thread; while one of them waits in a dialog, the others go on.
TEST(DesktopThreads, InstancesOfAHostShareTheWindows) {
    Desktop desktop(std::make_unique<MemoryBackend>());
    std::atomic<int> answers = 0;
    desktop.SetProcedure([&](Message& message) {
        if (message.kind == Kind::User && message.code == 1) {
            bool* ended = static_cast<bool*>(message.tag);
            desktop.RunModal(
                ended, [ended] { return *ended; }, [] {});
            answers++;
        }
        return 0;
    });
    WindowId window = 0;
    {
        const HostCall call(desktop);
        window = desktop.Create(nullptr, "", {0, 0, 10, 10});
    }

    std::atomic<bool> done = false;
    std::thread waiting([&] {  // a dialog that must answer at once
        const HostCall call(desktop);
        desktop.RunModal(
            nullptr, [&] { return done.load(); }, [] {});
    });
    const auto instance = [&] {
        bool ended[20] = {};
        for (bool& dialog : ended) {
            bool opened = false;
            desktop.RunTurn([&] {
                if (std::exchange(opened, true))
                    return;
                Message open{.window = window, .tag = &dialog, .code = 1};
                desktop.Dispatch(open);
            });
            {
                const HostCall call(desktop);
                const WindowId other = desktop.Create(nullptr, "", {0, 0, 10, 10});
                desktop.Show(other, ShowAs::Normal);
                desktop.Destroy(other);
                dialog = true;
            }
            desktop.Wake();
            desktop.RunTurn([] {});
        }
    };
    std::thread first(instance), second(instance);
    first.join();
    second.join();
    EXPECT_EQ(answers, 40);
    done = true;
    desktop.Wake();
    waiting.join();
}

// Hosts may serve each instance by a thread of its own, and a turn serves the windows of all: so a question of one
// instance can open on the thread of another.
TEST(DesktopThreads, ADialogOnAnotherThreadEndsWithItsOwner) {
    for (const bool isServed : {true, false}) {
        Desktop desktop(std::make_unique<MemoryBackend>());
        const int owner = 0;
        std::atomic<bool> isOpen = false, hasGoneOn = false, isClosed = false;
        std::thread other([&] {
            do {
                desktop.RunTurn([&] {
                    if (isOpen.exchange(true))
                        return;
                    desktop.RunModal(
                        &owner, [] { return false; }, [] {});
                    hasGoneOn = true;
                });
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            } while (isServed && !isClosed);
        });
        if (!isServed)
            other.join();
        while (!isOpen)
            std::this_thread::yield();
        {
            const HostCall call(desktop);
            desktop.EndLoops(&owner);
            EXPECT_EQ(hasGoneOn, isServed);
        }
        isClosed = true;
        if (isServed)
            other.join();
        desktop.RunTurn([] {});
        EXPECT_EQ(hasGoneOn, isServed);
    }
}

}  // namespace native
