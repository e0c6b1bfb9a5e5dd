#include <thread>

#include "gui/TestDesktop.h"
#include "windows/YControlInvalidator.h"

// Sound, automation and workers ask for repaints and post events while the loop of a program runs and sleeps.
TEST(WindowsThreads, OthersWakeTheLoop) {
    constexpr int kThreads = 3, kRounds = 200;
    TestDesktop desktop;
    TestWindow window;
    YButton& meter = window.AddButton(u"Meter", YRect::At({0, 0}, 50, 20));
    YControlInvalidator invalidator(&meter);
    int heard = 0;
    YEvent<YOnNotifyParams> event;
    event.AddHandler(&window, [&](const YOnNotifyParams&) {
        if (++heard == kThreads * kRounds)
            desktop.system.Quit();
    });
    window.Open();

    std::vector<std::thread> others;
    for (int thread = 0; thread < kThreads; thread++)
        others.emplace_back([&, thread] {
            for (int i = 0; i < kRounds; i++) {
                invalidator.InvalidateAll();
                meter.SetEnabled((i + thread) % 2 == 0);
                if (i % 20 == 0)
                    std::this_thread::sleep_for(std::chrono::milliseconds(1));
                event.Post(YGlobalEventProcessor());
            }
        });
    desktop.system.RunMessageLoop();
    for (std::thread& other : others)
        other.join();
    EXPECT_EQ(heard, kThreads * kRounds);
}
