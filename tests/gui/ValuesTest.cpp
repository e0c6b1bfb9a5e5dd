/*
 * Drives the value controls with simulated mouse, wheel and keyboard input, then compares the
 * bound numbers, the shown texts, the notifications and the repaints with worked-out results. Most
 * cases build a ValueDesk, add one control to it and move a pointer whose coordinates are relative
 * to that control. The control and the test share the plain variables behind the value objects, so
 * a test can also write a value behind the control's back. Input is queued and takes effect with
 * Pump, which the helpers of ValueDesk call themselves; direct calls on user need one afterwards.
 * Cases about layout and repainting use a TestTree and send events straight to it.
 */
#include "controls/YCheckBox.h"
#include "controls/YKnob.h"
#include "controls/YPanel.h"
#include "controls/YSelector.h"
#include "controls/YSwitcher.h"
#include "controls/YTracker.h"
#include "controls/YValueButton.h"
#include "gui/TestDesktop.h"
#include "gui/TestTree.h"
#include "io/YValueChoice.h"
#include "io/YValueNumber.h"
#include "lists/YMenu.h"

using Kind = YSystemEvent::Kind;

namespace {

// A window with one control for a number of 0..1000, which moves in steps of 1.
struct ValueDesk : TestDesktop {
    // Without decimals a slider at 99.0099 reads "99". The text comparisons below count on this.
    ValueDesk() {
        value.SetTemplate(u"{0;.0}");
        maximum.SetTemplate(u"{0;.0}");
    }
    // Places the control, counts its notifications and opens the window before it reads the
    // origin, because that is a position on the screen. The origin is read just once, so a control
    // that is moved later would no longer match the coordinates of MoveTo and Press. The width of
    // 101 is the divisor in the slider numbers below: x = 30 gives 30 / 101 * 1000, about 297.
    template <class Control, class... Arguments>
    Control& Add(Arguments&&... arguments) {
        Control& control = window.AddChild<Control>(u"value", std::forward<Arguments>(arguments)...);
        control.SetPosition({0, 50});
        control.SetSize({101, 20});
        control.onNotify.AddHandler(&window, [this](const YOnNotifyParams&) { notified++; });
        window.Open();
        origin = {control.GetScreenOrigin().x, control.GetScreenOrigin().y};
        return control;
    }
    // One jump, however far it goes: the control sees no positions in between. Use Pull where
    // single pixels matter.
    void MoveTo(int x, int y) {
        user.MoveTo({origin.x + x, origin.y + y});
        Pump();
    }
    void Press(int x, int y, native::Button button = native::Button::Left) {
        MoveTo(x, y);
        user.Press(button);
        Pump();
    }
    void Release(native::Button button = native::Button::Left) {
        user.Release(button);
        Pump();
    }
    // The pointer is asked for again at each pixel, because a control in a drag may have put it
    // back where it was pressed. A target counted from the first position would then add up to a
    // different way. Each pixel is pumped alone, so the moves cannot merge. Zero or a negative
    // count does nothing.
    void Pull(int pixels) {  // upwards, as a hand does
        for (int i = 0; i < pixels; i++) {
            const native::Point at = user.Pointer();
            user.MoveTo({at.x, at.y - 1});
            Pump();
        }
    }

    TestWindow window;
    // The start values: 500 is what most results below are counted from, and upper matters just to
    // a tracker with two ends.
    double lower = 500, upper = 800;
    int notified = 0;
    YValueNumber<double> value{&lower, 0, 1000}, maximum{&upper, 0, 1000};
    native::Point origin;
};

enum class Which { Knob, Rotator, ValueButton, Tracker };

// Returns the common base, so one test body can run over several kinds. The tracker is the default
// branch, which gives every path a return value; a new kind without its own case would silently
// become a tracker.
YControlValue& AddControl(ValueDesk& desk, Which which) {
    switch (which) {
        case Which::Knob:
            return desk.Add<YKnob>(desk.value);
        case Which::Rotator:
            return desk.Add<YRotator>(desk.value);
        case Which::ValueButton:
            return desk.Add<YValueButton>(desk.value);
        default:
            return desk.Add<YTracker>(desk.value);
    }
}

}  // namespace

// The pointer goes back to where it was pressed, so the next press comes there, too.
TEST(Values, FollowTwoPullsInAMoment) {
    // The tracker is left out, as a plain left press on it sets the value from the place of the
    // pointer instead of dragging from the present value.
    for (const Which which : {Which::Knob, Which::Rotator, Which::ValueButton}) {
        ValueDesk desk;
        AddControl(desk, which);
        for (int i = 0; i < 2; i++) {
            desk.Press(10, 10);
            desk.Pull(5);
            desk.Release();
        }
        // A plain drag moves 4 a pixel here: 500 + 2 * 5 * 4 = 540. The second pull has to start
        // from the 520 that the first one left.
        EXPECT_EQ(desk.lower, 540) << static_cast<int>(which);
        // The two presses come at one spot without any time between them, and still must not be
        // taken as a wish to type the number in.
        EXPECT_EQ(desk.windows.GetWindows().size(), 1u) << "no text window";
    }
}

TEST(Values, FollowAHandThatPullsUpAndDown) {
    using native::Button;
    // A drag moves 4 a pixel, or 1 a pixel with Ctrl or the middle button. The tracker is listed
    // just with those and with Ctrl and the right button, where it drags relative to its value,
    // too.
    const struct {
        Which which;
        Button button;
        bool withControl;
        int steps;  // for 10 pixels
    } cases[] = {
        {Which::Knob, Button::Left, false, 40},        {Which::Knob, Button::Left, true, 10},
        {Which::Rotator, Button::Left, false, 40},     {Which::Rotator, Button::Left, true, 10},
        {Which::ValueButton, Button::Left, false, 40}, {Which::ValueButton, Button::Middle, false, 10},
        {Which::Tracker, Button::Left, true, 10},      {Which::Tracker, Button::Middle, false, 10},
        {Which::Tracker, Button::Right, true, 10},
    };
    // Unscoped, so that the trace below can print a place as a number without a cast, unlike the
    // two scoped enumerations beside it.
    enum Place { OrdinaryDesktop, Tablet, DesktopThatKeepsThePointer };
    for (const Place place : {OrdinaryDesktop, Tablet, DesktopThatKeepsThePointer})
        for (const auto& [which, button, withControl, steps] : cases) {
            SCOPED_TRACE(testing::Message() << static_cast<int>(which) << " by button " << static_cast<int>(button)
                                            << (withControl ? " with Ctrl" : "") << ", place " << place);
            ValueDesk desk;
            desk.windows.tabletMode = place == Tablet;
            // The setup has to be complete before the press: the place, the control and the Ctrl
            // key are all in force when the drag begins.
            if (place == DesktopThatKeepsThePointer)
                desk.user.ForbidPointerControl();
            YControlValue& control = AddControl(desk, which);
            if (withControl)
                desk.user.KeyDown(native::kControlKey);
            desk.Press(10, 15, button);
            EXPECT_TRUE(control.IsPressed());
            const native::Point start = desk.user.Pointer();
            desk.Pull(10);
            EXPECT_EQ(desk.lower, 500 + steps);
            // On an ordinary desktop the program puts the pointer back after each move, so it is
            // still at the start. In the other two places it has really gone 10 pixels up, yet the
            // value must have changed by the same amount.
            EXPECT_EQ(desk.user.Pointer() == start, place == OrdinaryDesktop);
            desk.Release(button);
            EXPECT_FALSE(control.IsPressed());
            // With the button up the same movement changes nothing.
            desk.Pull(10);
            EXPECT_EQ(desk.lower, 500 + steps);
        }
}

// Also when the value was at the end of its range meanwhile, or the hand was faster than the program.
TEST(Values, ComeBackWithAHandThatKeepsThePointer) {
    for (const Which which : {Which::Knob, Which::Rotator, Which::ValueButton})
        for (const int pixels : {10, 300, -300})
            for (const bool isFast : {false, true}) {
                ValueDesk desk;
                desk.user.ForbidPointerControl();
                AddControl(desk, which);
                desk.Press(10, 15);
                const native::Point start = desk.user.Pointer();
                desk.user.MoveTo({start.x, start.y - pixels});
                desk.user.Turn(0);  // moves on both sides of it are two messages
                // The fast hand leaves both moves in the queue until the one Pump after the way
                // back; the slow one has its far position handled first.
                if (!isFast)
                    desk.Pump();
                desk.user.MoveTo(start);
                desk.Pump();
                // The sum of the steps may leave a rounding error, so the comparison allows a tiny
                // difference.
                EXPECT_NEAR(desk.lower, 500, 1e-9)
                    << static_cast<int>(which) << ", " << pixels << (isFast ? ", fast" : "");
            }
}

// Where almost nothing would read "-754 dB".
TEST(Values, AreSilentAgainAfterAPullBelowSilence) {
    // The knob starts at its lower end, is pulled 30 pixels below it and comes back by the same
    // 30. The comparison is exact on purpose: a rounding rest that is harmless in the middle of a
    // range would be read as a very low level instead of silence.
    ValueDesk desk;
    desk.user.ForbidPointerControl();
    desk.lower = 0;
    AddControl(desk, Which::Knob);
    desk.Press(10, 15);
    desk.MoveTo(10, 45);
    desk.Pull(30);
    EXPECT_EQ(desk.lower, 0);
}

// A program that writes the value, a wheel or a key: the drag goes on from there, wherever the hand was.
TEST(Values, GoOnFromWhereSomebodyHasMovedThemInADrag) {
    // 10 pixels stay in range at 540, while 300 run 700 beyond the upper end. In both cases the
    // next pixel counts from the written 200, so 200 + 4 = 204: neither the old value nor the part
    // beyond the end may come back.
    for (const int pixels : {10, 300}) {
        ValueDesk desk;
        desk.user.ForbidPointerControl();
        AddControl(desk, Which::Knob);
        desk.Press(10, 15);
        desk.Pull(pixels);
        desk.lower = 200;
        desk.Pull(1);
        EXPECT_EQ(desk.lower, 204) << pixels;
    }
}

// Nobody shows them anew while a hand holds them.
TEST(Values, ShowWhereAPedalHasMovedThemWhenTheHandLetsGo) {
    for (const Which which : {Which::Knob, Which::Rotator, Which::ValueButton, Which::Tracker}) {
        ValueDesk desk;
        const YControlValue& control = AddControl(desk, which);
        desk.Press(10, 15);
        // Written without Actualise, so the release alone has to bring the new text. The tracker
        // had set 99 at the press, and this must win over it.
        desk.lower = 200;
        desk.Release();
        EXPECT_EQ(control.GetContent()->GetText(), u"200") << static_cast<int>(which);
    }
}

// The cancelling key has to do three things: restore the value from before the press, end the
// pressed state although the button is still down, and make the control deaf to the rest of this
// press. Backspace stands in for Escape in one case.
TEST(Values, AreAsBeforeTheDragAfterEscape) {
    using native::Button;
    const struct {
        Which which;
        Button button;
        int key;
    } cases[] = {{Which::Knob, Button::Left, native::kEscape},
                 {Which::Rotator, Button::Left, native::kBackspace},
                 {Which::Tracker, Button::Left, native::kEscape},
                 {Which::ValueButton, Button::Left, native::kEscape},
                 {Which::Tracker, Button::Middle, native::kEscape}};
    for (const auto& [which, button, key] : cases) {
        SCOPED_TRACE(testing::Message() << static_cast<int>(which) << " by button " << static_cast<int>(button));
        ValueDesk desk;
        YControlValue& control = AddControl(desk, which);
        desk.Press(10, 15, button);
        desk.Pull(10);
        // A tracker under the left button follows x and not y, so the pull upwards alone would not
        // drag it.
        desk.MoveTo(40, 10);
        EXPECT_NE(desk.lower, 500);
        desk.user.Key(key);
        desk.Pump();
        EXPECT_FALSE(control.IsPressed()) << "the host hears that the hand is off";
        EXPECT_EQ(desk.lower, 500);
        desk.Pull(10);
        desk.MoveTo(60, 10);
        EXPECT_EQ(desk.lower, 500) << "the rest of the press moves nothing";
        // There is no drag left to cancel now, but the key must not fall through to the window and
        // close it.
        desk.user.Key(key);
        desk.Pump();
        EXPECT_TRUE(desk.window.IsWindowVisible()) << "a second time while the button is down";
        desk.Release(button);
        EXPECT_EQ(desk.lower, 500);
        // The block on the rest of the press ends with its release, so this press starts a drag
        // from 500 as usual.
        desk.Press(10, 5, button);
        desk.Pull(1);
        EXPECT_NE(desk.lower, 500) << "the next press drags again";
        desk.Release(button);
    }
}

TEST(Values, TurnByTheWheelAndKeys) {
    const struct {
        Which which;
        // What one notch of the wheel adds. A turn of 240 is two notches of 120, so the tracker
        // goes to 508 and the others to 502.
        int notch;
    } cases[] = {{Which::Knob, 1}, {Which::Rotator, 1}, {Which::ValueButton, 1}, {Which::Tracker, 4}};
    for (const auto& [which, notch] : cases) {
        ValueDesk desk;
        // Keys go to the control with the focus, while the wheel needs the pointer over the
        // control; so both are set up.
        AddControl(desk, which).SetFocus();
        desk.MoveTo(10, 10);
        desk.user.Turn(240);
        desk.Pump();
        EXPECT_EQ(desk.lower, 500 + 2 * notch);
        // Each key goes on from the result of the one before it. The second Left comes at 0 and
        // has to stay there. Arrow keys move the tracker by 1 as well, although its wheel moves by
        // 4.
        const struct {
            int key, value;
        } keys[] = {{native::kHome, 0}, {native::kRight, 1}, {native::kUp, 2},    {native::kLeft, 1},
                    {native::kDown, 0}, {native::kLeft, 0},  {native::kEnd, 1000}};
        for (const auto& [key, value] : keys) {
            desk.user.Key(key);
            desk.Pump();
            EXPECT_EQ(desk.lower, value) << key;
        }
    }
}

// Who has moved a slider goes back to the start of the song, to hear it.
TEST(Values, LeaveTheKeysOfSongsToTheHostAfterAClick) {
    // Each control is tried twice with the same keys: reached by the keyboard it uses them itself,
    // and after a click it leaves them to the host. The window therefore sits in a host window,
    // which records the keys that reach it.
    TestDesktop desk;
    TestWindow window;
    double number = 500;
    int choice = 0;
    YValueNumber<double> value{&number, 0, 1000};
    YValueList choices(&choice, YStringList{u"Low", u"High"});
    const struct {
        YControl& control;
        std::vector<int> keys;
    } cases[] = {{window.AddChild<YKnob>(u"", value), {native::kHome, native::kEnd}},
                 {window.AddChild<YRotator>(u"", value), {native::kHome, native::kEnd}},
                 {window.AddChild<YValueButton>(u"", value), {native::kHome, native::kEnd}},
                 {window.AddChild<YTracker>(u"", value), {native::kHome, native::kEnd}},
                 {window.AddChild<YSwitcher>(u"", choices), {native::kEnter}},
                 {window.AddChild<YButton>(u"", YContentDataRef()), {native::kEnter}},
                 {window.AddChild<YCheckBox>(u"", YContentDataRef()), {native::kEnter}}};
    // The controls are stacked 20 pixels apart at their full height, so a click 5 pixels inside of
    // one cannot hit its neighbour.
    for (int y = 0; const auto& [control, keys] : cases) {
        control.SetPosition({0, y});
        control.SetSize({100, 20});
        y += 20;
    }
    window.SetNativeParent(desk.user.MakeHostWindow({600, 300, 1000, 700}));
    window.Open();
    const auto press = [&](int key) {
        desk.user.Key(key);
        desk.Pump();
        // A key may have opened a menu, which would catch the keys that follow, so it is closed
        // first.
        if (YControl* menu = window.FindShownDialog())
            menu->CloseAll();
        desk.user.Advance(150);  // a click right behind a menu that has closed would be the menu's
        desk.Pump();
    };
    // Grows over all the controls, because the host's record is never emptied. After the knob it
    // holds Home, Home, End, End, and the rotator's keys come behind them.
    std::vector<int> expected;
    for (const auto& [control, keys] : cases) {
        // Each round begins with the keyboard in use again, after the click of the round before.
        // The keys pressed next must not lengthen the host's record, and neither may Tab.
        press(native::kTab);
        control.SetFocus();
        std::ranges::for_each(keys, press);
        EXPECT_EQ(desk.user.KeysOfHost(), expected) << typeid(control).name();
        const YPoint place = control.GetScreenOrigin();
        desk.user.Click({place.x + 5, place.y + 5}, native::Button::Middle);
        std::ranges::for_each(keys, press);
        for (const int key : keys)
            expected.insert(expected.end(), {key, key});  // its release, too
        EXPECT_EQ(desk.user.KeysOfHost(), expected) << typeid(control).name();
    }
}

// A left press sets the value from the pointer: x / 101 of the range. So 30 gives 297.03 and 60
// gives 594.06, whatever y is, and an x beyond the control stops at 1000. The press and the two
// moves make three notifications.
TEST(Values, ASliderGoesWhereThePointerIs) {
    ValueDesk desk;
    YTracker& tracker = desk.Add<YTracker>(desk.value);
    desk.Press(30, 10);
    EXPECT_NEAR(desk.lower, 297, 0.1);  // 30 of 101 pixels
    desk.MoveTo(60, 300);
    EXPECT_NEAR(desk.lower, 594, 0.1) << "also outside of the control";
    desk.MoveTo(1000, 10);
    EXPECT_EQ(desk.lower, 1000);
    EXPECT_EQ(desk.notified, 3);
    desk.Release();
    desk.MoveTo(60, 10);
    EXPECT_EQ(desk.lower, 1000);
    EXPECT_FALSE(tracker.IsPressed());
    // With a single value the right button has no second end to hold, so it sets a fixed value
    // instead.
    desk.Press(60, 10, native::Button::Right);
    EXPECT_EQ(desk.lower, 500) << "the default";
}

TEST(Values, BothEndsOfARangeChangePlacesWhenTheyCross) {
    ValueDesk desk;
    YTracker& tracker = desk.Add<YTracker>(desk.value, desk.maximum);
    EXPECT_EQ(tracker.GetContent()->GetText(), u"500 .. 800");
    // The right button holds the upper end. At x = 10 it would be 99, below the lower 500, so the
    // two change places and the range stays in order. At x = 90 the held end is 891 and they
    // change back.
    desk.Press(10, 10, native::Button::Right);
    EXPECT_EQ(tracker.GetContent()->GetText(), u"99 .. 500");
    desk.MoveTo(90, 10);
    EXPECT_EQ(tracker.GetContent()->GetText(), u"500 .. 891") << "the hand holds the same end";
    // Both ends come back, as the crossing has written to both of them.
    desk.user.Key(native::kEscape);
    desk.Pump();
    EXPECT_EQ(tracker.GetContent()->GetText(), u"500 .. 800");
    desk.Release(native::Button::Right);

    // With Alt the wheel turns the upper end: one notch of 4, so 800 becomes 804.
    desk.user.KeyDown(native::kAltKey);
    desk.user.Turn(120);
    desk.Pump();
    EXPECT_EQ(desk.upper, 804);
}

TEST(Values, ALoadedStateEndsADrag) {
    ValueDesk desk;
    YKnob& knob = desk.Add<YKnob>(desk.value);
    desk.Press(10, 15);
    desk.Pull(5);
    // The order matters: the new value is written first, then the drag is ended and the control
    // shows the value. The count is taken after that, so the notifications of the pull before do
    // not disturb the comparison.
    desk.lower = 100;
    knob.EndDrag();
    knob.Actualise();
    const int notified = desk.notified;
    EXPECT_FALSE(knob.IsPressed());
    // The button is still down here, but the ended drag must not overwrite the loaded value or
    // notify anybody. The next press drags from it: 100 + 4 = 104.
    desk.Pull(5);
    desk.Release();
    EXPECT_EQ(desk.lower, 100);
    EXPECT_EQ(desk.notified, notified);
    desk.Press(10, 15);
    desk.Pull(1);
    EXPECT_EQ(desk.lower, 104);
}

TEST(Values, EndADragWhoseReleaseIsLost) {
    ValueDesk desk;
    YKnob& knob = desk.Add<YKnob>(desk.value);
    desk.Press(10, 15);
    // A hidden control may never hear the button come up, so hiding it has to end the drag at
    // once. The release that follows finds nothing to end.
    knob.SetVisible(false);
    EXPECT_FALSE(knob.IsPressed());
    knob.SetVisible(true);
    desk.Release();

    // Two buttons are down together, and the right one comes up first. The pointer then goes far
    // outside of the control, and the drag still lasts until its own button is released.
    desk.Press(10, 15);
    desk.Press(10, 15, native::Button::Right);
    desk.Release(native::Button::Right);
    desk.MoveTo(400, 400);
    EXPECT_TRUE(knob.IsPressed()) << "only the other button came up";
    desk.Release();
    EXPECT_FALSE(knob.IsPressed());
}

// A right click steps back and a left click steps on, and both wrap round: from 0 back to 3, then
// on to 0 and 1. Each step notifies once.
TEST(Values, StepThroughChoicesInARing) {
    ValueDesk desk;
    int choice = 0;
    YValueList list(&choice, YStringList{u"Low", u"Mid", u"High", u"All"});
    YValueButton& button = desk.Add<YValueButton>(list);
    button.stepsByClick = true;
    const struct {
        native::Button button;
        int choice;
    } clicks[] = {{native::Button::Right, 3}, {native::Button::Left, 0}, {native::Button::Left, 1}};
    for (const auto& [mouse, expected] : clicks) {
        desk.Press(10, 10, mouse);
        desk.Release(mouse);
        EXPECT_EQ(choice, expected);
        EXPECT_EQ(button.GetContent()->GetText(), list.GetText());
    }
    EXPECT_EQ(desk.notified, 3);
}

// Long lists whose names share their first word open as a table with a column for each word; other
// lists open as a menu. Both long lists have 30 names, so it is the names and not their number
// that decide: "Hall 0" to "Plate 9" make three columns, while "0 Hall" to "29 Hall" begin
// differently and make none.
TEST(Values, OfferTheirChoicesInAMenuOrInATable) {
    const auto name = [](const char16_t* word, int number) { return YFormat(u"{0} {1}", YString(word), number); };
    YStringList alike, different;
    for (const char16_t* word : {u"Hall", u"Room", u"Plate"})
        for (int i = 0; i < 10; i++)
            alike.Add(name(word, i));
    for (int i = 0; i < 30; i++)
        different.Add(YFormat(u"{0} Hall", i));
    const struct {
        YStringList names;
        int columns;  // of a table; 0: it is a menu
    } cases[] = {{alike, 3}, {different, 0}, {YStringList{u"Peak", u"RMS"}, 0}};
    for (const auto& [names, columns] : cases) {
        ValueDesk desk;
        // Starts at the second choice, so that the first one can be reached by one Up in the menu
        // and is a real change in the table.
        int choice = 1;
        YValueList list(&choice, names);
        YSwitcher& switcher = desk.Add<YSwitcher>(list);
        desk.Press(10, 10);
        desk.Release();
        YControl* window = switcher.FindShownDialog();
        ASSERT_NE(window, nullptr);
        EXPECT_EQ(dynamic_cast<YMenu*>(window) == nullptr, columns > 0);
        desk.user.Advance(120);
        if (columns) {
            EXPECT_EQ(window->GetLayouts().size(), static_cast<size_t>(columns));
            EXPECT_TRUE(window->GetChildren()[1]->HasFocus()) << "the present one";
            desk.Click(*window->GetChildren()[0]);
        } else {
            desk.user.Key(native::kUp);
            desk.Pump();
            desk.user.Key(native::kEnter);
            desk.Pump();
        }
        EXPECT_EQ(choice, 0);
        // Opening the list must not notify; just the choice does, once, and then the window has to
        // be gone.
        EXPECT_EQ(desk.notified, 1);
        EXPECT_EQ(switcher.GetContent()->GetText(), names[0]);
        EXPECT_EQ(switcher.FindShownDialog(), nullptr);
    }
}

TEST(Values, AreTypedIn) {
    ValueDesk desk;
    YTracker& tracker = desk.Add<YTracker>(desk.value, desk.maximum);
    // The cases build on each other in one desk. A press with Shift opens a text window and leaves
    // the value alone; the button tells which end is typed. 50 for the upper end is below the
    // lower 120, so the ends change places. Escape drops the typed 300.
    const struct {
        native::Button button;
        int leave;
        std::u16string text;
        YString expected;
    } cases[] = {{native::Button::Left, native::kEnter, u"120", u"120 .. 800"},
                 {native::Button::Right, native::kEnter, u"700", u"120 .. 700"},
                 {native::Button::Right, native::kEnter, u"50", u"50 .. 120"},
                 {native::Button::Left, native::kEscape, u"300", u"50 .. 120"}};
    for (const auto& [button, leave, text, expected] : cases) {
        desk.user.KeyDown(native::kShiftKey);
        desk.Press(10, 10, button);
        desk.Release(button);
        desk.user.KeyUp(native::kShiftKey);
        ASSERT_NE(tracker.FindShownDialog(), nullptr);
        desk.user.Type(text);
        desk.user.Key(leave);
        desk.Pump();
        EXPECT_EQ(tracker.GetContent()->GetText(), expected);
        desk.user.Advance(120);
    }
}

TEST(Values, MayEndUnderTheirMenuOrQuestion) {
    for (const bool isMenu : {false, true}) {
        ValueDesk desk;
        // The switcher is given ownership of its value here, so deleting it takes the value away
        // while a menu or a text window for it is still open.
        YSwitcher& switcher = desk.Add<YSwitcher>(std::make_unique<YValueNumber<int>>(5, 0, 9));
        isMenu ? switcher.ShowChoiceMenu() : switcher.TypeIn();
        desk.Pump();
        ASSERT_NE(desk.window.FindShownDialog(), nullptr);
        // The reference is dead from here on, so the window is asked about open dialogs instead of
        // the switcher. The dialog has to go along with its control.
        desk.window.DeleteChild(switcher);
        desk.Pump();
        EXPECT_EQ(desk.window.FindShownDialog(), nullptr);
    }
}

TEST(Values, KeepBothEndsOfARange) {
    ValueDesk desk;
    YTracker& tracker = desk.Add<YTracker>(desk.value, desk.maximum);
    YXMLItem state;
    EXPECT_TRUE(tracker.SaveState(state));
    // Both ends are changed after saving, so the later 500 and 800 can come from nowhere but the
    // state.
    desk.lower = 1;
    desk.upper = 2;
    bool heard = false;
    tracker.onRestored.AddHandler(&desk.window, [&](const YOnNotifyParams&) { heard = true; });
    tracker.RestoreState(state);
    EXPECT_EQ(desk.lower, 500);
    EXPECT_EQ(desk.upper, 800);
    EXPECT_TRUE(heard);
    // Restoring is reported by onRestored alone. Pumping first makes sure that no notification is
    // still waiting when the count is read.
    desk.Pump();
    EXPECT_EQ(desk.notified, 0);

    state.FindSubItem(u"UpperValue")->Delete();  // as earlier versions wrote it
    desk.upper = 900;
    // A state without an upper end is accepted and leaves the present one as it is, here 900,
    // instead of resetting it.
    tracker.RestoreState(state);
    EXPECT_EQ(desk.upper, 900);
}

TEST(Values, ASwitcherStepsByItsButtons) {
    ValueDesk desk;
    YSwitcher& switcher = desk.Add<YSwitcher>(desk.value);
    // The first child steps up and the second one down, by 1 each. The lambda returns the value
    // after the click, so both can be checked in one line.
    const auto click = [&](int child) {
        desk.Click(*switcher.GetChildren()[child]);
        return desk.lower;
    };
    EXPECT_EQ(click(0), 501);
    EXPECT_EQ(click(1), 500);
    EXPECT_EQ(desk.notified, 2);
}

// A busy host lets the pointer go far between two moves.
TEST(Selectors, ForgetThePointerThatLeavesRightAfterAClick) {
    ValueDesk desk;
    int choice = 0;
    YValueList list(&choice, YStringList{u"A", u"B", u"C"});
    // The selector lies in a plain control of the same size, so the coordinates of the desk fit
    // it, too. At x = 90 of 101 the press hits the last of three items.
    YSelector& selector = desk.Add<YControl>().AddChild<YSelector>(u"selector", list);
    selector.SetSize({101, 20});
    desk.Press(90, 10);
    desk.Release();
    EXPECT_EQ(choice, 2);
    desk.MoveTo(90, 80);
    // Now the last item is neither selected nor under the pointer, so it must look like the middle
    // one. If the selector still believed the pointer to be there, the colours would differ.
    choice = 0;
    selector.Actualise();
    desk.Pump();
    const auto getColor = [&](int item) {
        const YPoint place = selector.GetWindowPosition() + selector.GetItemRect(item).TopLeft() + YPoint{3, 5};
        return std::as_const(desk.window.GetWindowRecord().image).GetRow(place.y)[place.x];
    };
    EXPECT_EQ(getColor(2), getColor(1));
    EXPECT_NE(getColor(0), getColor(1)) << "it is selected";
}

TEST(Selectors, ShareTheirLengthAndFollowTheirValue) {
    TestTree tree({10, 4});
    int choice = 1;
    YValueList list(&choice, YStringList{u"A", u"B", u"C"});
    YSelector& selector = tree.root.AddChild<YSelector>(u"selector", list);
    int notified = 0;
    selector.onNotify.AddHandler(&tree.root, [&](const YOnNotifyParams&) { notified++; });
    tree.root.SetClientControl(&selector);
    tree.Show();
    // The rectangles include their last pixel. Ten pixels for three items start at 0, 3 and 6,
    // which is 10 * i / 3 rounded down, and each item ends just before the next. So the widths are
    // 3, 3 and 4, and no pixel is left over.
    EXPECT_EQ(selector.GetItemRect(0), (YRect{0, 0, 2, 3}));
    EXPECT_EQ(selector.GetItemRect(1), (YRect{3, 0, 5, 3}));
    EXPECT_EQ(selector.GetItemRect(2), (YRect{6, 0, 9, 3}));

    // Pending events are processed before the result is returned, so the notification count is up
    // to date when it is compared afterwards.
    const auto press = [&](int key) {
        tree.SendKey(Kind::KeyDown, key);
        YGlobalEventProcessor().ProcessPending();
        return choice;
    };
    tree.Click({9, 2});
    EXPECT_EQ(choice, 2);
    EXPECT_EQ(press(native::kRight), 2);
    EXPECT_EQ(notified, 1) << "there is nothing behind the last";
    EXPECT_EQ(press(native::kLeft), 1);
    EXPECT_EQ(notified, 2);

    choice = 0;
    selector.Actualise();
    EXPECT_EQ(selector.GetSelected(), 0);
    // A number beyond the list is cut to the last item, 2.
    selector.SetSelectedValue(7);
    EXPECT_EQ(choice, 2);
    // Without a value there are no items, but the selected number stays. None of these changes by
    // the program notifies, so the count is still 2.
    selector.SetValue({});
    EXPECT_EQ(selector.GetItemCount(), 0);
    EXPECT_EQ(selector.GetSelected(), 2);
    YGlobalEventProcessor().ProcessPending();
    EXPECT_EQ(notified, 2);
}

TEST(Values, RepaintOnlyWhatLooksNew) {
    TestTree tree;
    double position = 0.25;
    YValueNumber<double> value(&position, 0, 1);
    value.SetTemplate(u"{0;.0}");
    YTracker& tracker = tree.root.AddChild<YTracker>(u"tracker", value);
    tracker.SetSize({50, 20});
    tree.Show();
    // Nothing has changed since the window was shown, so this must not cause a repaint.
    tracker.Actualise();
    EXPECT_TRUE(tree.Repaint().empty());
    // 0.25 and 0.3 both read "0" without decimals, but on 50 pixels the position moves from 12.5
    // to 15. Later the position stays and just the text changes, to "0.3". Either one alone has to
    // repaint the tracker.
    position = 0.3;  // reads the same
    tracker.Actualise();
    EXPECT_EQ(tree.Repaint(), std::vector<YString>{u"tracker"});
    value.SetTemplate(u"{0;.1}");
    tracker.Actualise();
    EXPECT_EQ(tree.Repaint(), std::vector<YString>{u"tracker"});
}

TEST(Values, LookAtRestAgainWhenTheHandIsOff) {
    // The type comes in through an empty tag, so the same checks run for each class without an
    // object being passed in.
    const auto check = []<class Control>(std::type_identity<Control>) {
        TestTree tree({100, 100});
        double position = 0.25;
        YValueNumber<double> value(&position, 0, 1);
        auto& control = tree.root.AddChild<Control>(u"value", value);
        control.SetSize({60, 20});
        tree.Show();
        const YPoint inside{10, 10}, outside{90, 90};
        // Tells whether one event led to a repaint. Coming in, pressing, releasing and leaving
        // each have to change the look; the release happens at the place of the press, so it is
        // the pressed look that goes away.
        const auto getRepainted = [&](Kind kind, YPoint point) {
            tree.Send(kind, point);
            return !tree.Repaint().empty();
        };
        EXPECT_TRUE(getRepainted(Kind::MouseMove, inside));
        EXPECT_TRUE(getRepainted(Kind::LeftDown, inside));
        EXPECT_TRUE(getRepainted(Kind::LeftUp, inside));
        EXPECT_TRUE(getRepainted(Kind::MouseMove, outside));
    };
    check(std::type_identity<YKnob>());
    check(std::type_identity<YRotator>());
    check(std::type_identity<YTracker>());
    check(std::type_identity<YValueButton>());
}

TEST(Values, StandInRowsWithTheirLabels) {
    TestTree tree({200, 100});
    YPanel& panel = tree.root.AddChild<YPanel>(u"panel");
    tree.root.SetClientControl(&panel);
    double value = 0.5;
    // The name serves as the label, too. Both controls get value objects of their own on the same
    // number.
    const auto add = [&](YLabeledValueKind kind, const YString& name) -> YControl& {
        return YAddLabeledValue(panel, kind, YContentDataRef::FromText(name), name,
                                std::make_unique<YValueNumber<double>>(&value, 0.0, 1.0));
    };
    YControl& knob = add(YLabeledValueKind::Knob, u"Attack");
    YControl& tracker = add(YLabeledValueKind::Tracker, u"Ratio");
    for (YControl* control : {&knob, &tracker})
        control->placing.minimalClientSize = {40, 20};
    tree.Show();
    // The knob begins right at the border, with no label to its left, while the tracker is pushed
    // to the right by its label and stands in a lower row.
    EXPECT_EQ(knob.GetPosition().x, PlainStyle::kBorder);
    EXPECT_GT(tracker.GetPosition().x, knob.GetPosition().x) << "behind its label";
    EXPECT_GT(tracker.GetPosition().y, knob.GetPosition().y);
}

// The width is taken at the lowest position, where the texts are short, "No" for the list, and has
// to be the same at the longest ones. Positions 0.5 and 1.0 give "Automatic fast" and "Yes" there.
// So a button need not change its size while its value moves.
TEST(Values, AreAsWideAsTheirLongestText) {
    TestTree tree;
    YValueNumber<double> number(0, 0, 100000);
    YValueList choice(0, {u"No", u"Automatic fast", u"Yes"});
    // The element type is spelled out because the two pointers have different types, and a plain
    // braced list could not deduce a common one.
    for (YValue* value : std::initializer_list<YValue*>{&number, &choice}) {
        YControl& button = tree.root.AddChild<YValueButton>(u"button", value);
        value->SetNormalized(0);
        const int width = button.MeasureContent().width;
        for (const double position : {0.5, 1.0}) {
            value->SetNormalized(position);
            button.Actualise();
            EXPECT_EQ(button.MeasureContent().width, width) << value->GetText();
        }
    }
}
