/*
 * Runs loops, dialogs and menus against threads that post events, repaint or replace contents at
 * the same time. Each test ends by an event of its own, such as the last count or a finished
 * dialog, so a lost wake-up or a deadlock shows as a test that hangs.
 */
#include <thread>

#include "controls/YComboEdit.h"
#include "controls/YTabSet.h"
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
        // The last of 3 * 200 = 600 events ends the loop. If one were lost the loop would never
        // quit. A plain int is enough because the handler runs in the loop.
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
                // A short rest every 20 rounds lets the loop run dry and fall asleep, so that the
                // next post has to wake it.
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

// Hosts may serve each instance by a thread of its own, and a turn of one serves the windows of all.
TEST(WindowsThreads, AWindowEndsWhileAnotherThreadPaintsItAndAsksOverIt) {
    TestDesktop desktop;
    auto window = std::make_unique<TestWindow>();
    TestWindow& shown = *window;
    shown.Open();
    std::atomic<bool> isOpen = false, isClosed = false;
    std::thread other([&] {
        while (!isClosed)
            desktop.system.GetDesktop().RunTurn([&] {
                // exchange() lets only the first call through to open the question. Later calls
                // find the flag set and repaint the owner, unless the dialog has ended and the
                // window may be gone.
                if (isOpen.exchange(true)) {
                    if (!isClosed)
                        shown.RepaintNow();
                    return;
                }
                TestWindow question(&shown);
                question.ShowModal();
                // Set only after ShowModal() has returned, so it vouches that nobody waits in the
                // dialog any more.
                isClosed = true;
            });
    });
    while (!isOpen)
        std::this_thread::yield();
    {
        const native::HostCall call(desktop.system.GetDesktop());
        // Destroying the owner has to end the question in the other thread and wait for it, which
        // is why isClosed is checked right afterwards without any waiting.
        window.reset();
        EXPECT_TRUE(isClosed);
    }
    other.join();
}

TEST(WindowsThreads, OthersReplaceWhatAMenuIsMadeOf) {
    TestDesktop desktop;
    TestWindow window;
    auto& combo = window.AddChild<YComboEdit>(u"combo");
    auto& tabs = window.AddChild<YTabSet>(u"tabs");
    tabs.AddTab(YContentDataRef::FromText(u"0"));
    window.Open();
    std::atomic<bool> isOver = false;
    std::thread other([&] {
        for (int i = 0; !isOver; i++) {
            combo.SetItems({YString::FromInteger(i)});
            // The content is assigned directly to a field of the tab, so the writer has to hold
            // the lock itself. It lasts until the end of the round, and without it ShowMenu()
            // could read a half-replaced reference.
            const YWindowWriter lock(tabs);
            tabs.GetTab(0).content = YContentDataRef::FromText(YString::FromInteger(i));
        }
    });
    for (int i = 0; i < 30; i++) {
        combo.ShowMenu();
        tabs.ShowMenu();
    }
    isOver = true;
    other.join();
}
