/*
 * Tests the dialog that asks for a text, both as a call that waits for the answer and as a window
 * that reports it to a callback. What the user does is queued beforehand for the waiting call and
 * done step by step for the window. The layout tests compare the dialog's children on screens and
 * in windows of different size.
 */
#include "controls/YEdit.h"
#include "gui/TestDesktop.h"
#include "windows/YEditTextDialog.h"

TEST(TextDialogs, AnswerWhatWasWrittenOnlyAfterOk) {
    // Escape gives no answer at all, while confirming an empty field answers the old text.
    const struct {
        std::u16string typed;
        int leave;
        std::optional<YString> answer;
    } cases[] = {{u"New", native::kEnter, u"New"}, {u"New", native::kEscape, {}}, {u"", native::kEnter, u"Old"}};
    for (const bool isMasked : {false, true})
        for (const auto& [typed, leave, answer] : cases) {
            TestDesktop desk;
            TestWindow window;
            window.Open();
            // Both callbacks are queued first because YShowEditText returns when the dialog has
            // closed. They run in this order, so the text is there before the key that leaves the
            // dialog.
            desk.user.WhenIdle([&] { desk.user.Type(typed); });  // over the old text, which is selected
            desk.user.WhenIdle([&] { desk.user.Key(leave); });
            const YTextRequest request{
                .caption = u"Rename", .info = YContentDataRef::FromText(u"Name"), .text = u"Old", .isMasked = isMasked};
            EXPECT_EQ(YShowEditText(&window, request), answer);
        }
}

TEST(TextDialogs, TellWhoAskedWithoutWaiting) {
    TestDesktop desk;
    TestWindow window;
    window.Open();
    std::vector<YString> heard;
    // The caller holds the dialog; asking again replaces the first dialog and destroys it.
    std::unique_ptr<YEditTextDialog> dialog;
    const auto ask = [&](bool isMultiLine) {
        dialog = YShowEditTextWindow(window, {.text = u"a", .isMultiLine = isMultiLine},
                                     [&](const YString& text) { heard.push_back(text); });
        desk.Pump();
    };
    // With several lines the typed text goes behind the old one, and Enter starts a new line
    // instead of closing the dialog: "a" becomes "ab", a line break and "c".
    ask(true);
    desk.user.Type(u"b");
    desk.user.Key(native::kEnter);
    desk.user.Type(u"c");
    desk.Pump();
    EXPECT_EQ(dialog->GetCaptionType(), YCaptionType::None);
    dialog->CloseWindow(static_cast<int>(YModalValue::Ok));
    desk.Pump();
    ask(false);
    // Closed without Ok, the second dialog reports nothing, and the one text heard stays that of
    // the first.
    dialog->CloseAll();
    desk.Pump();
    EXPECT_EQ(heard, std::vector<YString>{u"ab\nc"});
}

TEST(TextDialogs, LeaveOutTheKeysThatTheScreenHasNoRoomFor) {
    for (const native::Rect screen : {native::Rect{0, 0, 1920, 1080}, {0, 0, 400, 300}}) {
        TestDesktop desk(std::make_unique<native::MemoryBackend>(std::vector<native::Screen>{{screen, screen}}));
        TestWindow window;
        window.Open();
        YEditTextDialog dialog(&window, {.caption = u"Rename"});
        dialog.ShowModeless();
        const auto keys = std::ranges::find(dialog.GetChildren(), u"Keyboard",
                                            [](const auto& child) { return child->GetName().View(); });
        // True on the large screen alone. On the small one the keys are still a child of the
        // dialog, but a hidden one.
        EXPECT_EQ((*keys)->IsVisible(), screen.right > 400);
        const YRect place = desk.system.GetRect(dialog);
        EXPECT_GE(place.left, 0);
        EXPECT_LE(place.right, screen.right);
    }
}

TEST(TextDialogs, GiveSeveralLinesTheRoomOfALargerWindow) {
    // The child named last takes up the further height: the editor if it has several lines, with
    // or without an info text, and otherwise the info.
    const struct {
        bool isMultiLine;
        YString info;
        std::string grows;
    } cases[] = {{true, u"", "Editor"}, {true, u"Name", "Editor"}, {false, u"Name", "Info"}};
    for (const auto& [isMultiLine, info, grows] : cases) {
        TestDesktop desk;
        TestWindow window;
        window.Open();
        YEditTextDialog dialog(
            &window, {.caption = u"Edit", .info = YContentDataRef::FromText(info), .isMultiLine = isMultiLine});
        dialog.ShowModeless();
        desk.Pump();
        // Keyed by name, so that a failure prints which child has which height.
        const auto getHeights = [&] {
            std::map<std::string, int> heights;
            for (const auto& child : dialog.GetChildren())
                heights[child->GetName().ToUtf8()] = child->GetSize().height;
            return heights;
        };
        constexpr int kFurther = 150;
        std::map<std::string, int> expected = getHeights();
        // The whole 150 must go to this one child, and the heights of the others must stay as they
        // are.
        expected[grows] += kFurther;
        dialog.SetSize({dialog.GetSize().width, dialog.GetSize().height + kFurther});
        desk.Pump();
        EXPECT_EQ(getHeights(), expected) << isMultiLine;
    }
}
