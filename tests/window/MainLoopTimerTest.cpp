#include "platform/window/MainLoopTimer.h"

#include <gtest/gtest.h>

#include "window/MainLoop.h"

// An editor may take longer to draw than the time between two calls.
TEST(MainLoopTimer, LeavesTimeForTheRestOfTheHostsWork) {
    MainLoop loop;
    loop.KeepBusy(200);
    int calls = 0;
    native::MainLoopTimer timer([&] {
        calls++;
        std::this_thread::sleep_for(std::chrono::milliseconds(30));
    });
    timer.Start(20);
    ASSERT_TRUE(loop.RunUntil([&] { return calls > 0; }));
    loop.turnsOfHost = 0;
    EXPECT_TRUE(loop.RunUntil([&] { return calls > 3 && loop.turnsOfHost > 3; }));
}
