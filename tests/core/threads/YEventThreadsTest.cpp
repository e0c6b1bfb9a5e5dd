/*
 * Tests two things that threads share: an event queue that one thread fills and another drains,
 * and the library's global lock, which is swapped while three threads use it. Posted calls run in
 * ProcessPending on the draining thread, so the listener's list needs no lock. Calls still waiting
 * for a destroyed event may be lost, but those on the other events must arrive complete and in
 * order.
 */
#include <gtest/gtest.h>

#include <thread>

#include "core/YEvent.h"

namespace {

struct Listener : YEventTarget {
    std::vector<int> heard;
    void Hear(const YOnItemParams<int>& params) { heard.push_back(params.item); }
};

}  // namespace

// A worker posts numbered calls on three events in turn while this thread drains them and, half-way, destroys one
// event and one target.
TEST(EventThreads, WhatIsLeftArrivesInOrder) {
    constexpr int kCalls = 10000;
    using Event = YEvent<YOnItemParams<int>>;
    YEventProcessor processor;
    Event stays;
    Event alsoStays;
    auto ends = std::make_unique<Event>();
    Listener listener;
    auto leaver = std::make_unique<Listener>();
    for (Event* event : {&stays, &alsoStays, ends.get()}) {
        event->AddHandler(leaver.get(), &Listener::Hear);
        event->AddHandler(&listener, &Listener::Hear);
    }

    std::atomic<bool> endsIsThere = true;
    std::atomic<bool> endsMayGo = false;
    std::thread worker([&] {
        for (int i = 0; i < kCalls; i++) {
            // From here on the worker uses alsoStays in place of ends, so the flag goes up only
            // after its last call on ends.
            if (i == kCalls / 2)
                endsMayGo = true;
            Event& other = i < kCalls / 2 ? *ends : alsoStays;  // the owner of an event sees to it that nobody uses it
            (i % 2 ? stays : other).Post(processor, {{}, i});
        }
        endsIsThere = false;
    });
    while (endsIsThere) {
        if (endsMayGo) {
            ends.reset();
            leaver.reset();
        }
        processor.ProcessPending();
    }
    worker.join();
    // Fetches what was posted after the loop's last drain.
    processor.ProcessPending();

    EXPECT_TRUE(std::ranges::is_sorted(listener.heard));
    const auto fromStays = std::ranges::count_if(listener.heard, [](int item) { return item % 2 == 1; });
    // The odd numbers all go to stays, 5000 of them. Even ones below 5000 went to ends and may
    // vanish with it, so their count isn't checked.
    EXPECT_EQ(fromStays, kCalls / 2);
    const auto secondHalf = std::ranges::count_if(listener.heard, [](int item) { return item >= kCalls / 2; });
    EXPECT_EQ(secondHalf, kCalls / 2);
}

TEST(EventThreads, TheSharedLockCanBeReplacedWhileItIsUsed) {
    // Static, so that the lambdas reach it without a capture, and recursive, since each thread
    // takes two guards.
    static std::recursive_mutex hostMutex;
    static const YLibraryLock hostLock{nullptr, [](void*) { hostMutex.lock(); }, [](void*) { hostMutex.unlock(); }};
    std::atomic<bool> done = false;
    int64_t shared = 0;  // not atomic: the thread sanitizer sees whether two are in at once
    int64_t counts[3] = {};
    std::vector<std::thread> threads;
    for (int64_t& count : counts)
        threads.emplace_back([&] {
            while (!done) {
                const YGlobalLockGuard guard;
                // The lock may be swapped between the two guards, which must still pair up and
                // keep the other threads out.
                const YGlobalLockGuard again;
                shared++;
                count++;
            }
        });
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(500);
    while (std::chrono::steady_clock::now() < end) {
        YSetLibraryLock(&hostLock);
        YSetLibraryLock(nullptr);
    }
    done = true;
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_EQ(shared, counts[0] + counts[1] + counts[2]);
}
