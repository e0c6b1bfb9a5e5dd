/*
 * Tests the thread class and the lock. Worker's Run loops on WaitForWake until a stop is requested
 * and then returns 7; while it runs, or after it threw, the result reads -2. The end of a thread
 * is posted to an event processor and reaches the handler when the test drains that. The lock
 * tests cover nesting, time limits, inherited priority and a thread that takes the lock again and
 * again.
 */
#include "core/YThread.h"

#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <fstream>

#include "support/WaitUntil.h"

using namespace std::chrono_literals;

namespace {

// Counts how often it is woken until it is asked to end.
struct Worker : YThread {
    // Stopped here and not left to the base class, because Run still uses wakes and runs, which
    // are gone by then.
    ~Worker() override { Stop(); }
    std::atomic<int> wakes = 0;
    std::atomic<int> runs = 0;
    bool fails = false;

private:
    int Run() override {
        runs++;
        if (fails)
            throw YException(u"no");
        while (WaitForWake())
            wakes++;
        return 7;
    }
};

}  // namespace

TEST(Thread, RunsUntilItIsAskedToEndAndCanStartAgain) {
    Worker worker;
    EXPECT_TRUE(worker.Wait(0));
    worker.SetPriority(YThread::Priority::Critical);  // refused without privileges, and that doesn't matter
    for (int run = 1; run <= 2; run++) {
        worker.Start();
        // A second start while it runs must do nothing, or runs would exceed run.
        worker.Start();
        EXPECT_EQ(worker.GetResult(), -2);
        EXPECT_FALSE(worker.Wait(20));
        worker.Wake();
        EXPECT_TRUE(test::WaitUntil([&] { return worker.wakes == run; }));
        worker.RequestStop();
        EXPECT_TRUE(worker.Wait());
        EXPECT_EQ(worker.GetResult(), 7);
        EXPECT_EQ(worker.runs, run);
    }
}

TEST(Thread, TellsThatItsPriorityIsRefused) {
    Worker worker;
    worker.Start();
    EXPECT_TRUE(test::WaitUntil([&] { return worker.runs == 1; }));
    // The raw system call changes the calling thread only, whereas the C library's function would
    // change the whole process. On a thread that already runs, the refusal is thrown.
    std::thread([&] {
        syscall(SYS_setresuid, 65534, 65534, 65534);  // this thread alone loses its privileges
        EXPECT_THROW(worker.SetPriority(YThread::Priority::Critical), YException);
    }).join();
}

TEST(Thread, ItsEndIsPostedWithTheResultAtHand) {
    YEventProcessor processor;
    YEventTarget target;
    for (const bool fails : {false, true}) {
        Worker worker;
        worker.fails = fails;
        worker.SetFinishProcessor(&processor);
        int finished = 0;
        worker.onFinished.AddHandler(&target, [&](const YOnThreadNotifyParams& params) {
            finished++;
            EXPECT_EQ(params.sender, &worker);
            EXPECT_FALSE(worker.IsRunning());
            EXPECT_EQ(worker.GetResult(), fails ? -2 : 7);
        });
        worker.Start();
        EXPECT_TRUE(test::WaitUntil([&] { return worker.runs == 1; }));
        worker.RequestStop();
        // The comma drains the queue first and then tests, as the handler runs inside
        // ProcessPending.
        EXPECT_TRUE(test::WaitUntil([&] { return processor.ProcessPending(), finished == 1; }));
    }
}

TEST(Thread, EndingTheObjectInAnyPhaseEndsTheThread) {
    YEventProcessor processor;
    YEventTarget target;
    for (int i = 0; i < 200; i++) {
        Worker worker;
        worker.SetFinishProcessor(&processor);
        // Notices pile up undrained while the workers are destroyed, so the drain at the end must
        // skip those whose event is gone.
        worker.onFinished.AddHandler(&target, [](const auto&) { FAIL() << "its event is gone"; });
        worker.Start();
        if (i % 3 == 0)
            worker.Wake();
        // Pauses of up to 199 microseconds let the destructor meet the thread at different points
        // of its start.
        if (i % 2)
            std::this_thread::sleep_for(std::chrono::microseconds(i));
    }
    processor.ProcessPending();
}

TEST(Lock, IsReentrantAndGivesUpInTime) {
    YLock lock;
    const YLockGuard guard(lock);
    const YLockGuard again(lock, 0);
    std::thread([&] {
        EXPECT_FALSE(lock.Lock(0));
        EXPECT_THROW(YLockGuard(lock, 5), YException);
        const YLockGuard nothing(nullptr, 0);
    }).join();
}

// Otherwise whatever else is busy keeps it from going on, and the sound stops.
TEST(Lock, ItsHolderRunsWithThePriorityOfTheSoundThatWaits) {
    const auto getPriority = [] {  // of this thread; below 0 in real time
        std::ifstream file("/proc/thread-self/stat");
        // The name in brackets may contain blanks, so fields are counted from its closing bracket.
        // The priority is field 18, the 16th after the name.
        std::string field;
        while (file >> field && !field.ends_with(')'))
            continue;
        for (int i = 0; i < 16; i++)
            file >> field;
        return std::stoi(field);
    };
    YLock lock;
    std::atomic<bool> isRefused = false;
    lock.Lock();
    std::thread sound([&] {
        const sched_param realTime{.sched_priority = 10};
        isRefused = pthread_setschedparam(pthread_self(), SCHED_FIFO, &realTime) != 0;
        lock.Lock();
        lock.Unlock();
    });
    // Passes once the waiting thread has lent its priority to this one, or at once when real time
    // was refused.
    EXPECT_TRUE(test::WaitUntil([&] { return isRefused || getPriority() < 0; }));
    lock.Unlock();
    sound.join();
    // The borrowed priority must end with the unlock.
    EXPECT_GE(getPriority(), 0);
    if (isRefused)
        GTEST_SKIP() << "The system allows no real time here.";
}

// As when a project is saved while the host renders it faster than real time.
TEST(Lock, LetsOthersInWhenOneTakesItAgainAndAgain) {
    YLock lock;
    std::atomic<bool> plays = true;
    std::atomic<int> blocks = 0;
    std::thread player([&] {
        // Between two blocks the lock is free only for a moment; if the player could always retake
        // it first, the others would starve.
        for (; plays; blocks++) {
            lock.Lock();
            const auto end = std::chrono::steady_clock::now() + 100us;
            while (std::chrono::steady_clock::now() < end)
                continue;
            lock.Unlock();
        }
    });
    for (int i = 0; i < 5; i++) {
        const int before = blocks;
        EXPECT_TRUE(test::WaitUntil([&] { return blocks > before; }));
        EXPECT_NO_THROW(YLockGuard(lock, 1000));
    }
    plays = false;
    player.join();
}
