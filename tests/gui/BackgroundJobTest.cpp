/*
 * Checks that a job works on a thread of its own and reports its end to the one who asked. Run
 * blocks and returns whether the work was finished, or throws what the work raised; RunBeside
 * returns at once and calls a handler later. Real threads and the clock of the test desktop go
 * side by side, so the tests sleep or poll for the former and advance and pump the latter.
 */
#include <atomic>
#include <thread>

#include "core/YException.h"
#include "gui/TestDesktop.h"
#include "support/WaitUntil.h"
#include "windows/YBackgroundJob.h"

namespace {

using namespace std::chrono_literals;

// Work that never ends by itself, as a request to a server that is silent.
struct Silence {
    // Copies share this flag, so the test sees the end of the work in its own object even if a
    // copy of it was run.
    std::shared_ptr<std::atomic<bool>> wasCancelled = std::make_shared<std::atomic<bool>>(false);
    void operator()(const std::stop_token& cancel) const {
        while (!cancel.stop_requested())
            std::this_thread::sleep_for(1ms);
        *wasCancelled = true;
    }
    bool Ends() const {
        return test::WaitUntil([this] { return wasCancelled->load(); });
    }
};

// The desktop is a base and the owner window a member, so the window is made after the desktop and
// destroyed before it.
struct BackgroundJobs : testing::Test, TestDesktop {
    BackgroundJobs() { owner->Open(); }
    // The clock of the desktop runs ahead of the threads.
    void WaitWhile(const std::atomic<bool>& isWorking) {
        // Run blocks the test, so this has to happen while it waits: each idle moment gives the
        // worker a real millisecond, moves the clock by 60 and queues the next one while the flag
        // is set. The flag is kept by reference and must outlive the last of them.
        user.WhenIdle([&] {
            std::this_thread::sleep_for(1ms);
            user.Advance(60);
            if (isWorking)
                WaitWhile(isWorking);
        });
    }
    std::unique_ptr<TestWindow> owner = std::make_unique<TestWindow>();
};

}  // namespace

TEST_F(BackgroundJobs, BringBackWhatTheWorkRaises) {
    const auto caller = std::this_thread::get_id();
    std::thread::id worker;
    std::atomic<bool> isWorking = true;
    WaitWhile(isWorking);
    EXPECT_TRUE(YBackgroundJob::Run(*owner, {u"Work", [&](const auto&) {
                                                 worker = std::this_thread::get_id();
                                                 isWorking = false;
                                             }}));
    EXPECT_NE(worker, caller);
    // Set again before the wait begins, or that would stop after a single step.
    isWorking = true;
    WaitWhile(isWorking);
    try {
        YBackgroundJob::Run(*owner, {u"Work", [&](const auto&) {
                                         isWorking = false;
                                         YRaise(u"No server.");
                                     }});
        ADD_FAILURE() << "the failure was lost";
    } catch (const YException& failure) {
        EXPECT_EQ(failure.GetMessage(), u"No server.");
    }
}

TEST_F(BackgroundJobs, EndWithTheWindowThatWaits) {
    const Silence dialog, beside;
    // Queued first, because Run comes back only after the dialog has ended; it then returns false
    // and the work is asked to stop.
    user.WhenIdle([&] { system.EndDialogs(*owner); });
    EXPECT_FALSE(YBackgroundJob::Run(*owner, {u"Work", dialog}));
    EXPECT_TRUE(dialog.Ends());

    YBackgroundJob::RunBeside(*owner, {u"Work", beside}, [] { ADD_FAILURE() << "it was never done"; });
    EXPECT_FALSE(owner->IsBlocked());
    owner.reset();
    EXPECT_TRUE(beside.Ends());
    // A call to the handler that was still waiting would come now and fail the test.
    Pump();
}

TEST_F(BackgroundJobs, ShowWhatTheyAreDoing) {
    std::atomic<int> step = 0;
    const Silence silence;
    YBackgroundJob::RunBeside(
        *owner,
        {.text = u"First", .run = silence, .steps = 2, .getStep = [&] { return step.load(); }, .nextText = u"Next"},
        [] {});
    // The job has just opened its progress window, which is therefore the last in the list.
    YControl& window = *windows.GetWindows().back();
    const auto info =
        std::ranges::find(window.GetChildren(), u"info", [](const auto& child) { return child->GetName(); });
    ASSERT_NE(info, window.GetChildren().end());
    // The step is 0, 1 and 2 in turn: only step 0 shows the first text, and the next text stays
    // even when the step has reached the number of steps.
    for (const auto* text : {u"First", u"Next", u"Next"}) {
        user.Advance(60);
        Pump();
        EXPECT_EQ(dynamic_cast<YControlContent&>(**info).GetContent()->GetText(), text);
        step++;
    }
    owner.reset();
    EXPECT_TRUE(silence.Ends());
}

TEST_F(BackgroundJobs, TellTheirWindowWhenTheyAreDone) {
    int calls = 0;
    YBackgroundJob::RunBeside(*owner, {u"Work", [](const auto&) {}}, [&] {
        calls++;
        owner.reset();  // with the progress window
    });
    // The handler destroys the owner, so what runs between two looks at the counter must not touch
    // that window.
    EXPECT_TRUE(test::WaitUntil([&] { return calls == 1; },
                                [this] {
                                    user.Advance(60);
                                    Pump();
                                }));
    EXPECT_TRUE(windows.GetWindows().empty());
}
