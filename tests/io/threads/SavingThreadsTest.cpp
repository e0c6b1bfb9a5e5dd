/*
 * Saves two values to XML again and again in one thread while the test's own thread changes them,
 * and counts the changes that do not hold.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "io/YXMLArchive.h"

TEST(SavingThreads, ClicksStayWhileAProjectIsSaved) {
    YRelaxed<bool> bypass = false;
    YRelaxed<int> index = 0;
    std::atomic<bool> done = false;
    std::thread host([&] {
        while (!done) {
            YXMLItem item(u"settings");
            YXMLArchive archive(item, YXMLArchive::Mode::Save);
            archive.Value(u"Bypass", bypass, false);
            archive.ValueAlways(u"Index", index, 0);
        }
    });
    int undone = 0;
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::seconds(10);  // a busy machine leaves each click waiting
    for (int click = 0; click < 20000 && Clock::now() < end; click++) {
        bypass = click % 2 == 0;
        index = click;
        std::this_thread::yield();
        // Saving may only read the two values. If it put back what it had read before the click,
        // the comparison after the yield would find the older value.
        undone += bypass != (click % 2 == 0) || index != click;
    }
    done = true;
    host.join();
    EXPECT_EQ(undone, 0);
}
