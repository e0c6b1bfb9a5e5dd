/*
 * Tests how modal dialogs wait inside a host that owns the main loop, with a backend in memory
 * instead of a display. Posted codes open and end dialogs through the desktop's procedure,
 * HostTimer() plays one turn of the host, and each dialog writes its opening and its end into a
 * story that the tests compare. A dialog's RunModal() has to let HostTimer() return while it
 * waits, or the next step of a test would never come.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>

#include "platform/window/Desktop.h"
#include "platform/window/MemoryBackend.h"
#include "platform/window/PlainMessage.h"

namespace native {

namespace {

using testing::ElementsAre;

// A host whose timer pumps. Message code n opens dialog n; a negative one ends it.
class ModalLoopsTest : public testing::Test {
protected:
    // The desktop owns the backend; the reference stays good because both live as long as the
    // fixture.
    ModalLoopsTest() : user(*new MemoryBackend), desktop(std::unique_ptr<Backend>(&user)) {
        desktop.SetProcedure([this](Message& message) {
            if (message.kind == Kind::User && message.code > 0)
                OpenDialog(message.code);
            if (message.kind == Kind::User && message.code < 0)
                ended[static_cast<std::size_t>(-message.code)] = true;
            return 0;
        });
        window = desktop.Create(nullptr, "", {0, 0, 10, 10});
    }

    void OpenDialog(int number) {
        const auto index = static_cast<std::size_t>(number);
        // Numbers are used again in later rounds, so an old end must not finish the new dialog at
        // once.
        ended[index] = false;
        const std::string name = std::to_string(number);
        story.push_back("open " + name);
        try {
            throw number;  // dialogs often tell of an error, and so they open while it is being handled
        } catch (int caught) {
            // The address in owners is what EndLoops() later names to end this dialog. The answer
            // is false when it was ended from outside instead of by its condition.
            const bool answer = desktop.RunModal(
                &owners[index], [=, this] { return ended[index]; }, [] {});
            story.push_back((answer ? "end " : "cancel ") + name);
            // Other dialogs were thrown and caught while this one waited; each must still find its
            // own exception here.
            EXPECT_EQ(caught, number);
        }
        EXPECT_EQ(std::uncaught_exceptions(), 0);
    }

    void Say(int code) { desktop.Post({.window = window, .code = code}); }

    void HostTimer() {
        desktop.RunTurn([this] {
            for (Message message; desktop.Poll(message);)
                desktop.Dispatch(message);
        });
    }

    // Empties the story too, so each comparison sees just what happened since the last one.
    std::vector<std::string> Take() { return std::exchange(story, {}); }

    MemoryBackend& user;
    Desktop desktop;
    WindowId window;
    bool ended[10] = {};
    int owners[10] = {};
    std::vector<std::string> story;
};

}  // namespace

TEST_F(ModalLoopsTest, DialogsOfAHostEndInAnyOrder) {
    // The second and third order end a dialog while others that opened after or before it still
    // wait.
    for (const auto& order : {std::vector{1, 2, 3}, {3, 2, 1}, {2, 3, 1}}) {
        for (int dialog : {1, 2, 3}) {
            Say(dialog);
            HostTimer();
        }
        EXPECT_THAT(Take(), ElementsAre("open 1", "open 2", "open 3"));
        // Turns without a message must neither end a dialog nor get stuck in one.
        for (int i = 0; i < 50; i++)
            HostTimer();
        for (int dialog : order) {
            Say(-dialog);
            HostTimer();
            EXPECT_THAT(Take(), ElementsAre("end " + std::to_string(dialog)));
        }
    }
}

TEST_F(ModalLoopsTest, ClosingAnEditorFinishesItsOwnDialogsOnly) {
    Say(1);
    Say(2);
    HostTimer();
    {
        const HostCall close(desktop);
        // Names the owner of dialog 1, which is therefore cancelled before the call returns, while
        // dialog 2 waits on.
        desktop.EndLoops(&owners[1]);
        EXPECT_THAT(Take(), ElementsAre("open 1", "open 2", "cancel 1"));
    }
    Say(-2);
    HostTimer();
    EXPECT_THAT(Take(), ElementsAre("end 2"));
}

TEST_F(ModalLoopsTest, ADialogThatMustAnswerAtOnceRunsInsideTheCall) {
    Say(1);
    HostTimer();
    Take();
    {
        const HostCall call(desktop);
        // These run while dialog 2 waits. The first ends dialog 1, which was opened in an earlier
        // turn, and the second ends dialog 2 itself.
        user.WhenIdle([this] { Say(-1); });
        user.WhenIdle([this] { Say(-2); });
        OpenDialog(2);
    }
    EXPECT_THAT(Take(), ElementsAre("open 2", "end 1", "end 2")) << "a dialog that stood aside goes on meanwhile";
}

TEST_F(ModalLoopsTest, AHostPumpsAgainFromInsideACallOfOurs) {
    Say(1);
    desktop.RunTurn([this] {
        Message message;
        while (desktop.Poll(message))
            desktop.Dispatch(message);
        // What follows may run just once, while the story holds nothing but "open 1". A turn that
        // gets here with a longer story has no more to do.
        if (story.size() > 1)
            return;
        Say(2);  // the host opens a dialog of its own here, and its loop calls our timer
        HostTimer();
        Say(-2);
        HostTimer();
    });
    Say(-1);
    HostTimer();
    EXPECT_THAT(Take(), ElementsAre("open 1", "open 2", "end 2", "end 1"));
}

TEST_F(ModalLoopsTest, APlainMessageWaitsForAClick) {
    std::vector<std::string> lines;
    // Reads the lines while the message is open, since its window has gone when ShowPlainMessage()
    // returns. It is the next window made, hence the next number.
    user.WhenIdle([&] {
        lines = user.LinesOf(window + 1);
        user.Click({960, 520});
    });
    ShowPlainMessage(desktop, nullptr, "Quellform",
                     "The style is missing.\n" + std::string(60, 'a') + " " + std::string(60, 'b'));
    // The line of 60 letters, a space and 60 more is broken at the space, which disappears.
    EXPECT_THAT(lines, ElementsAre("The style is missing.", std::string(60, 'a'), std::string(60, 'b')));
    EXPECT_FALSE(desktop.Exists(window + 1));
}

TEST_F(ModalLoopsTest, AFailureInATurnReachesTheHostsCall) {
    EXPECT_THROW(desktop.RunTurn([] { throw std::runtime_error("no"); }), std::runtime_error);
    // The next turn must work as usual after the failure.
    HostTimer();
}

TEST_F(ModalLoopsTest, QuitEndsAllNestedLoops) {
    // The first runs inside dialog 1 and opens dialog 2 there; the second then quits from inside
    // both, so the inner one is cancelled first.
    user.WhenIdle([this] { OpenDialog(2); });
    user.WhenIdle([this] { desktop.Quit(); });
    OpenDialog(1);
    EXPECT_THAT(Take(), ElementsAre("open 1", "open 2", "cancel 2", "cancel 1"));
    Message message;
    EXPECT_FALSE(desktop.Next(message));
}

}  // namespace native
