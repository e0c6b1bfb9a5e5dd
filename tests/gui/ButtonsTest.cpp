/*
 * Tests what makes a button click and what must not, and how buttons keep their switched state,
 * alone or in a radio group. A ButtonRow puts numbered buttons side by side and lists the number
 * of each one clicked; other tests lay a button over a control or open a dialog with it. Click
 * handlers wait in the global event processor, so after raw events a test drains it before it
 * counts.
 */
#include "controls/YButton.h"
#include "controls/YLayoutClient.h"
#include "gui/TestDesktop.h"
#include "gui/TestTree.h"
#include "platform/window/Keys.h"

using Kind = YSystemEvent::Kind;

namespace {

// The negative extra space takes away the gap between the buttons. Two of them share the width of
// 100, so x = 10 meets the first and x = 60 the second; with three, x = 90 meets the last.
struct ButtonRow : TestTree {
    explicit ButtonRow(int count) : TestTree({100, 20}) {
        auto& row = root.AddLayout<YLayoutHorizontal>();
        row.extraSpace = -PlainStyle::kSpace;
        for (int i = 0; i < count; i++) {
            YButton& button = root.AddChild<YButton>(YString::FromInteger(i), YContentDataRef());
            button.onClick.AddHandler(&root, [this, i](const YOnClickParams&) { clicked.push_back(i); });
            row.Add(button);
            buttons.push_back(&button);
        }
        Show();
    }
    // Gives one click in spite of the repeated KeyDown, and drains the handlers so that the list
    // is complete on return.
    void Press(int key) {
        SendKey(Kind::KeyDown, key);
        SendKey(Kind::KeyDown, key);  // it repeats
        SendKey(Kind::KeyUp, key);
        YGlobalEventProcessor().ProcessPending();
    }

    std::vector<YButton*> buttons;
    std::vector<int> clicked;
};

}  // namespace

TEST(Buttons, ClickByMouseAndByEnter) {
    ButtonRow row(2);
    row.Click({10, 10});
    row.Click({60, 10});
    row.buttons[0]->SetFocus();
    row.Press(native::kEnter);
    EXPECT_EQ(row.clicked, (std::vector{0, 1, 0}));

    row.Send(Kind::LeftDown, {10, 10});
    EXPECT_TRUE(row.buttons[0]->GetDrawState().clicked);
    // The release falls on the second button, yet neither of them is clicked and the list keeps
    // its three entries.
    row.Send(Kind::LeftUp, {60, 10});
    YGlobalEventProcessor().ProcessPending();
    EXPECT_FALSE(row.buttons[0]->GetDrawState().clicked);
    EXPECT_EQ(row.clicked.size(), 3u) << "released elsewhere";
}

TEST(Buttons, InAHostEndAnEnterThatWasDownBeforeAClick) {
    ButtonRow row(1);
    row.root.GetWindowRecord().isEmbedded = true;
    row.buttons[0]->SetFocus();
    // The button takes this press, so it must take the release too, although a mouse click comes
    // between and ends the pressed look. The press after that is left to the host.
    row.SendKey(Kind::KeyDown, native::kEnter);
    row.Click({10, 10});
    EXPECT_TRUE(row.SendKey(Kind::KeyUp, native::kEnter));
    EXPECT_FALSE(row.buttons[0]->GetDrawState().clicked);
    EXPECT_FALSE(row.SendKey(Kind::KeyDown, native::kEnter)) << "the next one is the host's";
}

TEST(Buttons, QuickClicksDoNotReachWhatIsBehindThem) {
    struct Graph : YControl {
        using YControl::YControl;
        bool ProcessSystemEvent(const YSystemEvent& event) override {
            // Counts the presses that get past the button; the test expects none.
            presses += event.IsPress() || event.IsDoubleClick();
            return true;
        }
        int presses = 0;
    };
    TestTree tree({100, 20});
    Graph& graph = tree.root.AddChild<Graph>(u"graph");
    YButton& button = graph.AddChild<YButton>(u"zoom in", YContentDataRef());
    int clicks = 0;
    button.onClick.AddHandler(&tree.root, [&](const YOnClickParams&) { clicks++; });
    tree.root.SetClientControl(&graph);
    graph.SetClientControl(&button);
    tree.Show();
    tree.Click({10, 10});
    // A quick second press arrives as a double click in place of LeftDown. The button has to treat
    // it as a press, which makes two clicks in all.
    tree.Send(Kind::LeftDoubleClick, {10, 10});
    tree.Send(Kind::LeftUp, {10, 10});
    YGlobalEventProcessor().ProcessPending();
    EXPECT_EQ(clicks, 2);
    EXPECT_EQ(graph.presses, 0);
    EXPECT_FALSE(graph.IsPressed(native::Button::Left));
}

// The second click of a double click meets the dialog, or the window behind it.
TEST(Buttons, ADoubleClickOpensADialogAndNoMore) {
    TestDesktop desk;
    TestWindow window;
    YButton& opens = window.AddButton(u"opens", YRect::At({10, 10}, 80, 20));
    TestWindow dialog(&window, u"dialog");
    // It is large enough to cover the place of the first button, so later clicks at that place
    // meet the dialog.
    YButton& inDialog = dialog.AddButton(u"in", YRect::At({0, 0}, 300, 200));
    int clicks = 0;
    inDialog.onClick.AddHandler(&window, [&](const YOnClickParams&) { clicks++; });
    opens.onClick.AddHandler(&window, [&](const YOnClickParams&) { dialog.ShowModeless(); });
    window.Open();
    desk.Click(opens);
    ASSERT_TRUE(dialog.IsVisible());
    // After 80 the click still belongs to a double click and is dropped; after 600 more the same
    // click counts.
    desk.user.Advance(80);
    desk.Click(opens);
    EXPECT_EQ(clicks, 0);
    desk.user.Advance(600);
    desk.Click(opens);
    EXPECT_EQ(clicks, 1);

    // With the dialog moved away, the click meets the first button again. Its handler shows a
    // dialog that is already open, which must become the active window once more.
    dialog.SetWindowRect(YRect::At({500, 300}, 100, 60));
    desk.user.FocusElsewhere();
    desk.Click(opens);
    EXPECT_EQ(YWindows::Get()->GetSystem().GetActiveWindow(), &dialog) << "the host has given the keys elsewhere";
}

TEST(Buttons, TheDefaultButtonTakesTheEnterThatNobodyWants) {
    ButtonRow row(2);
    YControl& other = row.root.AddChild<YControl>(u"other");
    other.SetSize({1, 1});
    row.buttons[1]->MakeDefault();
    other.SetFocus();
    row.Press(native::kEnter);
    EXPECT_EQ(row.clicked, std::vector{1});
    // A button with the focus takes the Enter itself, before the default button gets it.
    row.buttons[0]->SetFocus();
    row.Press(native::kEnter);
    EXPECT_EQ(row.clicked, (std::vector{1, 0}));
    other.SetFocus();
    // A disabled default button doesn't click, so the count stays at two.
    row.buttons[1]->SetEnabled(false);
    row.Press(native::kEnter);
    EXPECT_EQ(row.clicked.size(), 2u);
}

TEST(Buttons, OneOfARadioGroupIsOn) {
    ButtonRow row(3);
    int chosen = 1;
    // The group works on the variable itself: its 1 switches the second button on, and later
    // clicks write the new index there.
    const auto group = std::make_shared<YRadioGroup>(&chosen);
    for (int i = 0; i < 3; i++) {
        row.buttons[i]->switchable = true;
        row.buttons[i]->SetRadioGroup(group, i);
    }
    EXPECT_TRUE(row.buttons[1]->IsSwitched());
    // Empties the list of what is to be painted, so the next Repaint names just the button that
    // went off and the one that came on.
    row.Repaint();
    row.Click({90, 10});
    EXPECT_EQ(chosen, 2);
    EXPECT_EQ(row.Repaint(), (std::vector<YString>{u"1", u"2"}));
    row.Click({90, 10});
    EXPECT_EQ(chosen, 2) << "it can't be switched off";
    // Only now may a click on the chosen button leave the group with none, which is written as -1.
    row.buttons[2]->unswitchable = true;
    row.Click({90, 10});
    EXPECT_EQ(chosen, -1);
    row.buttons[0]->SetSwitched(true);
    // This button is not the chosen one, so switching it off must not clear the choice of button
    // 0.
    row.buttons[2]->SetSwitched(false);
    EXPECT_EQ(chosen, 0);
}

TEST(Buttons, KeepAndRestoreWhetherTheyAreSwitched) {
    ButtonRow row(2);
    YButton &button = *row.buttons[0], &plain = *row.buttons[1];
    bool isOn = false;
    button.switchable = true;
    button.SetSwitchedValue(&isOn);
    int notified = 0;
    button.onNotify.AddHandler(&row.root, [&](const YOnNotifyParams&) { notified++; });
    row.Click({10, 10});
    EXPECT_TRUE(isOn);
    EXPECT_EQ(notified, 1);

    YXMLItem state;
    EXPECT_TRUE(button.SaveState(state));
    // Changes the bound variable behind the button, so the value can only come back through
    // RestoreState.
    isOn = false;
    button.RestoreState(state);
    EXPECT_TRUE(isOn);
    button.RestoreState(YXMLItem());
    EXPECT_TRUE(isOn) << "nothing was saved";
    YXMLItem nothing;
    // This button can't be switched, so it has no state to save.
    EXPECT_FALSE(plain.SaveState(nothing));
}
