/*
 * Puts modal message boxes on a simulated desktop and checks what they answer, how large they get
 * and what happens when the window below them goes away. Showing a box normally blocks until it is
 * closed, so the tests queue their input with WhenIdle beforehand, and it runs inside the loop of
 * the box. The callbacks find the box as the last window of the desktop and store what they see in
 * captured variables, which are checked after the call has returned. The question of a hosted
 * editor is the exception: there the test goes on while the box is open.
 */
#include <stdexcept>

#include "controls/YStatic.h"
#include "gui/TestDesktop.h"
#include "windows/YMessageBox.h"

namespace {

// The test window is the first entry, so a box exists only from the second entry on, and the
// newest window is last. With the test window alone the result is null.
YControl* FindBox(const YWindows& windows) {
    return windows.GetWindows().size() > 1 ? windows.GetWindows().back() : nullptr;
}

YControl& FindButton(const YControl& box, int index) {
    // The index is lowered only for buttons, because && stops at the other children. With index 1
    // the first button makes it 0 and the second one is returned.
    for (const auto& child : box.GetChildren())
        if (dynamic_cast<YButton*>(child.get()) && index-- == 0)
            return *child;
    YRaise(u"No such button.");
}

void ClickOn(TestDesktop& desktop, const YControl& control) {  // while a loop runs
    const YPoint place = control.GetScreenOrigin();
    // Five pixels in from the corner, so that the click lands inside the control and not on its
    // edge.
    desktop.user.Click({place.x + 5, place.y + 5});
}

YString LongText() {
    YString text;
    // 60 times 11 characters makes 660, with spaces at which lines can break.
    for (int i = 0; i < 60; i++)
        text.Append(u"some words ");
    return text;
}

}  // namespace

TEST(MessageBoxes, OnlyYesAnswersAQuestion) {
    TestDesktop desktop;
    TestWindow window;
    window.Open();
    enum class Answer { ClickYes, ClickNo, Enter, Escape, Close };
    // The default is set against the expected answer wherever it should not matter: a click on Yes
    // comes with No as default, and Escape and closing come with Yes. Only Enter follows the
    // default.
    const struct {
        Answer answer;
        bool yesIsDefault, expected;
    } cases[] = {{Answer::ClickYes, false, true}, {Answer::ClickNo, true, false}, {Answer::Enter, true, true},
                 {Answer::Enter, false, false},   {Answer::Escape, true, false},  {Answer::Close, true, false}};
    for (const auto& [answer, yesIsDefault, expected] : cases) {
        bool stayedOpen = false;
        // Queued ahead of the answer, so that the box has been open for a while when the input
        // arrives.
        desktop.user.WhenIdle([&] { desktop.user.Advance(120); });
        // The init capture makes an ordinary variable of the structured binding, which a lambda
        // cannot capture before C++20.
        desktop.user.WhenIdle([&, answer = answer] {
            YControl& box = *FindBox(desktop.windows);
            if (answer == Answer::Enter)
                desktop.user.Key(native::kEnter);
            else if (answer == Answer::Close)
                box.CloseAll();
            else if (answer == Answer::Escape)
                desktop.user.Key(native::kEscape);
            else
                ClickOn(desktop, FindButton(box, answer == Answer::ClickYes ? 0 : 1));
        });
        // Escape leaves a question open, so another callback has to look at the box and then close
        // it. Without that the call below would not return.
        if (answer == Answer::Escape)
            desktop.user.WhenIdle([&] {
                stayedOpen = FindBox(desktop.windows) && FindBox(desktop.windows)->IsWindowVisible();
                FindBox(desktop.windows)->CloseAll();
            });
        EXPECT_EQ(YMessageBoxQuestion(YContentDataRef::FromText(u"Really?"), &window, yesIsDefault), expected)
            << static_cast<int>(answer);
        // In the other cases nothing sets the flag, so it must still be false.
        EXPECT_EQ(stayedOpen, answer == Answer::Escape);
        // The box has to be gone and the focus back before the next round, where FindBox counts
        // the windows again.
        EXPECT_EQ(desktop.windows.GetWindows().size(), 1u);
        EXPECT_EQ(desktop.system.GetActiveWindow(), &window);
    }
}

TEST(MessageBoxes, InformAndShowNormalPointersMeanwhile) {
    TestDesktop desktop;
    TestWindow window;
    window.Open();
    // A box must lift the forced pointer while it is open and put it back when it closes.
    desktop.windows.SetForcedPointer(YStdCursor::Wait);
    for (const bool isError : {false, true}) {
        YString caption;
        desktop.user.WhenIdle([&] {
            // Read while the loop runs, as the box no longer exists after the call.
            caption = FindBox(desktop.windows)->GetCaption();
            EXPECT_FALSE(desktop.windows.GetForcedPointer());
            // Unlike a question, these boxes are closed by Escape.
            desktop.user.Key(native::kEscape);
        });
        (isError ? YMessageBoxError : YMessageBoxInformation)(YContentDataRef::FromText(u"It is done."), &window, {});
        EXPECT_EQ(caption, isError ? u"Error" : u"Information");
        EXPECT_EQ(desktop.windows.GetForcedPointer(), YStdCursor::Wait);
    }
}

// The song would start by it, as in other dialogs.
TEST(MessageBoxes, KeepSpaceFromTheHost) {
    TestDesktop desktop;
    TestWindow window;
    window.Open();
    const YContentDataRef text = YContentDataRef::FromText(u"Really?");
    // No is the default of the question, so the Enter at the end of the callback answers false.
    const std::function<void()> boxes[] = {[&] { EXPECT_FALSE(YMessageBoxQuestion(text, &window, false)); },
                                           [&] { YMessageBoxInformation(text, &window); },
                                           [&] { YMessageBoxError(text, &window); }};
    for (const auto& show : boxes) {
        desktop.user.WhenIdle([&] {
            YControl& box = *FindBox(desktop.windows);
            // The box reports the press as handled but not the release, and neither may push a
            // button: the box is still visible until Enter closes it.
            EXPECT_TRUE(box.SendSystemEvent({.kind = YSystemEvent::Kind::KeyDown, .key = native::kSpace}));
            EXPECT_FALSE(box.SendSystemEvent({.kind = YSystemEvent::Kind::KeyUp, .key = native::kSpace}))
                << "the host may have heard the press";
            EXPECT_TRUE(box.IsWindowVisible());
            desktop.user.Key(native::kEnter);
        });
        show();
    }
}

TEST(MessageBoxes, HoldTextsOfAnyLength) {
    TestDesktop desktop;
    TestWindow window;
    window.Open();
    // 100 times 660 characters, far more than fits on the screen, so the height has to be limited.
    YString endless;
    for (int i = 0; i < 100; i++)
        endless.Append(LongText());
    // 780 characters without a space: the width stays within its limit only if the word itself is
    // broken.
    YString path;  // a word without end
    for (int i = 0; i < 60; i++)
        path.Append(u"/some/folders");
    int lastHeight = 0;
    for (const YString& text : {YString(u"Short."), path, LongText() + LongText(), endless}) {
        desktop.user.WhenIdle([&] {
            const YRect box = desktop.system.GetRect(*FindBox(desktop.windows));
            EXPECT_GE(box.Width(), 1920 / 4);
            EXPECT_LE(box.Width(), 1100);
            // The height of the round before is kept outside the loop, so the texts must stay
            // ordered from short to long.
            EXPECT_GT(box.Height(), lastHeight);
            EXPECT_LE(box.Height(), 700) << "the buttons can be reached";
            EXPECT_GE(box.top, 0);
            lastHeight = box.Height();
            desktop.user.Key(native::kEnter);
        });
        YMessageBoxInformation(YContentDataRef::FromText(text), &window);
    }
}

TEST(MessageBoxes, TellWhyAnActionFailed) {
    TestDesktop desktop;
    TestWindow window;
    window.Open();
    // The three kinds of failure: an exception of the program, a standard one whose what() is
    // shown, and a lack of memory, which gets a text of its own because what() of bad_alloc
    // differs between libraries.
    const struct {
        std::function<void()> action;
        YString text;
    } cases[] = {{[] { YRaise(u"The disk is full."); }, u"The disk is full."},
                 {[] { throw std::runtime_error("No such folder."); }, u"No such folder."},
                 {[] { throw std::bad_alloc(); }, u"There is not enough memory."}};
    for (const auto& [action, text] : cases) {
        YString shown;
        desktop.user.WhenIdle([&] {
            // The cast relies on the child named Info being a YStatic. The text is copied out
            // before Enter ends the box.
            for (const auto& child : FindBox(desktop.windows)->GetChildren())
                if (child->GetName() == u"Info")
                    shown = static_cast<YStatic&>(*child).GetContent()->GetText();
            desktop.user.Key(native::kEnter);
        });
        YShowFailure(window, action);
        EXPECT_EQ(shown, text);
    }
}

// It would stand over another window, perhaps of another plug-in.
TEST(MessageBoxes, TellNothingOfAWindowThatHasBeenClosed) {
    TestDesktop desktop;
    TestWindow window;
    window.Open();
    bool isShown = false;
    desktop.user.WhenIdle([&] {
        isShown = true;
        // Ends a box that should not have come, so that the test fails instead of hanging.
        desktop.user.Key(native::kEnter);
    });
    // The action closes the window first and fails afterwards, so the failure is reported for a
    // window that is already shut.
    YShowFailure(window, [&] {
        window.CloseAll();
        YRaise(u"There is no text.");
    });
    EXPECT_FALSE(isShown);
}

TEST(MessageBoxes, SurviveTheEndOfTheirWindow) {
    TestDesktop desktop;
    auto window = std::make_unique<TestWindow>();
    window->Open();
    // The window is destroyed inside the loop of its own question. The call took the plain pointer
    // before that, so it must not use it on its way out.
    desktop.user.WhenIdle([&] {
        window->CloseAll();
        window.reset();
    });
    // Yes is the default, yet a question that loses its window counts as refused.
    EXPECT_FALSE(YMessageBoxQuestion(YContentDataRef::FromText(u"Really?"), window.get(), true));
    EXPECT_TRUE(desktop.windows.GetWindows().empty());
}

TEST(MessageBoxes, LetAHostGoOnAndCloseItsEditor) {
    TestDesktop desktop;
    auto editor = std::make_unique<TestWindow>();
    YButton& button = editor->AddButton(u"Delete", YRect::At({0, 0}, 50, 20));
    // Empty means that the handler still waits, which is different from an answer of false.
    std::optional<bool> answer;
    button.onClick.AddHandler(editor.get(), [&](const YOnClickParams&) {
        answer = YMessageBoxQuestion(YContentDataRef::FromText(u"Really?"), editor.get(), true);
    });
    editor->SetNativeParent(desktop.user.MakeHostWindow({600, 300, 1000, 700}));
    editor->ShowWindow();
    desktop.system.RunTurn();
    // The host window starts at 600, 300 and the button at its corner, so this point is 5 across
    // and 15 down in a button of 50 by 20.
    desktop.user.Click({605, 315});
    desktop.system.RunTurn();  // comes back although the question is open
    ASSERT_TRUE(FindBox(desktop.windows));
    EXPECT_FALSE(answer);

    const native::HostCall call(desktop.system.GetDesktop());
    // Ending the dialogs lets the waiting click handler run to its end, so the answer is there on
    // the next line and the editor can be destroyed after it.
    desktop.system.EndDialogs(*editor);
    EXPECT_EQ(answer, false);
    editor.reset();
    EXPECT_TRUE(desktop.windows.GetWindows().empty());
}

TEST(MessageBoxes, MayAskWhetherToCloseAWindowThatEndsMeanwhile) {
    TestDesktop desktop;
    auto window = std::make_unique<TestWindow>();
    window->GetWindowOptions().closesOnEscape = window->GetWindowOptions().asksBeforeClosing = true;
    window->AddButton(u"Button", YRect::At({0, 0}, 50, 20)).SetFocus();
    window->Open();
    // Escape asks whether to close, and the window is destroyed while that question waits.
    desktop.user.WhenIdle([&] { window.reset(); });
    desktop.user.Key(native::kEscape);
    desktop.Pump();
    EXPECT_FALSE(window);
    EXPECT_TRUE(desktop.windows.GetWindows().empty());
}
