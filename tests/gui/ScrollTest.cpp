/*
 * Drives scroll bars, a scroller, a text viewer and a repeating button by simulated events and
 * compares the outcome with worked-out numbers. The bar tests share a small tree with a single
 * bar, which they press, drag and turn at fixed pixels. A pressed mouse button stays down between
 * calls until LeftUp or ClearHover, so the order of the events matters. Pending events are
 * processed before a test counts notifications or reads where a scroller stands after the wheel.
 */
#include "controls/YRepeaterButton.h"
#include "controls/YScroller.h"
#include "controls/YViewer.h"
#include "gui/TestDesktop.h"
#include "gui/TestTree.h"

using Kind = YSystemEvent::Kind;

namespace {

// Lying across, the bar is 220 pixels long with an arrow of 10 at each end, and the thumb runs
// from 10 to 210; the numbers below rest on that.
struct OneBar : TestTree {
    explicit OneBar(YAxis axis = YAxis::X)
        : TestTree(axis == YAxis::X ? YSize{220, 10} : YSize{10, 220}), bar(root.AddChild<YScrollBar>(u"bar", axis)) {
        bar.SetSize(size);
        bar.onNotify.AddHandler(&root, [this](const YOnNotifyParams&) { notified++; });
        Show();
    }
    // Leaves the button down, so that later moves go on with the same drag; the caller sends
    // LeftUp.
    void Drag(int from, int to) {
        Send(Kind::LeftDown, {from, 5});
        Send(Kind::MouseMove, {to, 5});
    }
    // Handles the queued events first, as a notification may still wait there, and restarts the
    // count at 0.
    int Notified() {
        YGlobalEventProcessor().ProcessPending();
        return std::exchange(notified, 0);
    }

    YScrollBar& bar;
    int notified = 0;
};

}  // namespace

// The last position is maximum + 1 - page, or the maximum for a page of 0: with 0 to 100 and a
// page of 10 it is 91, so 95 becomes 91. A page is cut to the range: 0 to 5 holds 6 positions, so
// 10 becomes 6, nothing is left to scroll and the bar is disabled. A negative page counts as 0,
// and INT32_MAX must not overflow.
TEST(ScrollBar, KeepsAWholePageInView) {
    const struct {
        YScrollBar::Range range;
        int position, expected, page;
        bool enabled;
    } cases[] = {
        {{0, 100, 10}, 95, 91, 10, true}, {{0, 100, 10}, -5, 0, 10, true},
        {{0, 5, 10}, 0, 0, 6, false},     {{50, 149, 20}, 0, 50, 20, true},
        {{0, 9, 10}, 3, 0, 10, false},    {{10, 0, 5}, 3, 10, 0, false},
        {{0, 99, -3}, 200, 99, 0, true},  {{0, INT32_MAX, 0}, INT32_MAX, INT32_MAX, 0, true},
    };
    OneBar tree;
    for (const auto& [range, position, expected, page, enabled] : cases) {
        tree.bar.SetRange(range, position);
        EXPECT_EQ(tree.bar.GetPosition(), expected) << range.minimum << " " << range.maximum;
        EXPECT_EQ(tree.bar.GetRange().page, page) << range.minimum << " " << range.maximum;
        EXPECT_EQ(tree.bar.IsEnabled(), enabled) << range.minimum << " " << range.maximum;
    }
}

// With a minimal thumb of 40 the start of the thumb has 161 pixels, 10 to 171, for 90 positions:
// position 45 gives 10 + 161 * 45 / 90 = 90.5, shown as 91, and position 3 gives 15.4, shown as
// 15. A minimum of 400 is cut to half the track, or nothing could move.
TEST(ScrollBar, ShowsWhatIsInViewByAThumbThatCanBeGrabbed) {
    const struct {
        int position, minimalThumb;
        YSpan thumb;
    } cases[] = {{0, 4, {10, 30}},    {0, 40, {10, 49}},    {90, 4, {190, 210}},  {90, 40, {171, 210}},
                 {45, 40, {91, 130}}, {3, 40, {15, 54}},    {87, 40, {166, 205}},  // each position moves it
                 {0, 400, {10, 110}}, {90, 400, {110, 210}}};  // a short track leaves it room to move
    OneBar tree;
    for (const auto& [position, minimalThumb, thumb] : cases) {
        tree.style.scrollBarSizes.minimalThumb = minimalThumb;
        tree.bar.SetRange({0, 99, 10}, position);
        const YSpan shown = tree.bar.GetLook().thumb;
        EXPECT_EQ(shown.first, thumb.first) << position << " " << minimalThumb;
        EXPECT_EQ(shown.last, thumb.last) << position << " " << minimalThumb;
    }
}

TEST(ScrollBar, ScrollsByArrowsTrackThumbWheelAndKeys) {
    OneBar tree;
    YScrollBar& bar = tree.bar;
    const auto begin = [&] { bar.SetRange({50, 149, 10}, 80); };
    const auto by = [&](auto act) {
        begin();
        act();
        return bar.GetPosition() - 80;
    };
    bar.step = 2;
    const auto press = [&](int x) { return by([&] { tree.Send(Kind::LeftDown, {x, 5}); }); };
    EXPECT_EQ(press(3), -2);
    EXPECT_EQ(press(215), 2);
    // The range has 100 positions on 200 pixels, so at 80, 30 positions in, the thumb starts at 10
    // + 60 = 70. A press at 20 lies before it and one at 150 behind it, a page of 10 either way.
    EXPECT_EQ(press(20), -10);
    EXPECT_EQ(press(150), 10);
    tree.Send(Kind::LeftUp, {0, 0});

    // 75 is on the thumb, and 20 pixels make 10 positions. The button stays down, so the moves
    // below still drag, up to 149 + 1 - 10 = 140.
    EXPECT_EQ(by([&] { tree.Drag(75, 95); }), 10);
    EXPECT_EQ(tree.Notified() > 0, true);
    EXPECT_EQ(bar.GetCursorAt({0, 0}).shape, YStdCursor::Move);
    tree.Send(Kind::MouseMove, {5000, -300});
    EXPECT_EQ(bar.GetPosition(), 140) << "it goes on outside";
    tree.Send(Kind::MouseMove, {-5000, 5});
    EXPECT_EQ(bar.GetPosition(), 50);
    tree.Send(Kind::LeftUp, {-5000, 5});
    tree.Send(Kind::MouseMove, {100, 5});
    EXPECT_EQ(bar.GetPosition(), 50) << "it has been let go";

    // A notch of 120 is one step, here 2. Half a notch still moves a whole step: -60 gives -2, not
    // -1.
    const auto wheel = [&](int turned) {
        return by([&] { tree.root.SendSystemEvent({.kind = Kind::MouseWheel, .point = {9, 5}, .wheel = turned}); });
    };
    EXPECT_EQ(wheel(240), 4);
    EXPECT_EQ(wheel(-60), -2);
    EXPECT_EQ(wheel(0), 0);

    const std::pair<int, int> keys[] = {{native::kPageUp, -10}, {native::kPageDown, 10}, {native::kHome, -30},
                                        {native::kEnd, 60},     {native::kLeft, 2},      {native::kRight, -2},
                                        {native::kUp, -2},      {native::kDown, 2}};
    for (const auto& [key, expected] : keys)
        EXPECT_EQ(by([&] { bar.ProcessSystemEvent({.kind = Kind::KeyDown, .key = key}); }), expected) << key;
    EXPECT_FALSE(bar.ProcessSystemEvent({.kind = Kind::KeyDown, .key = native::kSpace}));

    // The range has to come back with the position, as 5 lies outside 50 to 149.
    YXMLItem state;
    bar.SetRange({0, 9, 2}, 5);
    bar.SaveState(state);
    begin();
    bar.RestoreState(state);
    EXPECT_EQ(bar.GetPosition(), 5);
}

// Also where the thumb is longer than what it shows, as in long lists and graphs that are zoomed in.
TEST(ScrollBar, KeepsTheThumbUnderTheHand) {
    const struct {
        int length, last, page;
    } cases[] = {{220, (1 << 30) - 1, 1 << 20},
                 {220, 99999, 10},
                 {44, 99999, 10},
                 {44, 99999, 60000},
                 {44, 999, 990},
                 {220, 29, 20},
                 {220, 99, 0}};
    for (const auto& [length, last, page] : cases)
        for (const double share : {0.0, 0.37, 0.5, 1.0}) {
            OneBar tree;
            YScrollBar& bar = tree.bar;
            tree.style.scrollBarSizes.minimalThumb = 24;
            bar.SetSize({length, 10});
            const int end = last + 1 - std::max(page, 1), start = static_cast<int>(share * end);
            bar.SetRange({0, last, page}, start);
            const YSpan thumb = bar.GetLook().thumb;
            for (const int held : {thumb.first, thumb.first + 5, thumb.last}) {
                bar.SetPosition(start);
                tree.Drag(held, held);
                EXPECT_EQ(bar.GetPosition(), start) << "the hand rests, " << last << " " << held;
                for (int by = -length; by <= length; by += 3) {
                    tree.Send(Kind::MouseMove, {held + by, 5});
                    const int expected = std::clamp(thumb.first + by, 10, length - 10 - (thumb.last - thumb.first));
                    // One position may be several pixels.
                    const double reach = 1 + 0.5 * (length - 20) / last;
                    // With 0 to 29 on 200 pixels a position is about 7 pixels wide, so the thumb
                    // may stand half of that plus 1 from the hand.
                    EXPECT_NEAR(bar.GetLook().thumb.first, expected, reach) << last << " " << start << " " << by;
                }
                EXPECT_EQ(bar.GetPosition(), end) << last << " " << start;
                tree.Send(Kind::MouseMove, {held, 5});
                EXPECT_EQ(bar.GetPosition(), start) << "back again, " << last << " " << held;
                tree.Send(Kind::MouseMove, {-length, 5});
                EXPECT_EQ(bar.GetPosition(), 0) << last << " " << start;
                tree.Send(Kind::LeftUp, {held, 5});
            }
        }
}

TEST(ScrollBar, MovesOncePerClick) {
    OneBar tree;
    // 215 is on the arrow and 190 on the track behind the thumb. The second press adds one more
    // step, but the pixel of travel after it must not, which gives 2 and 20.
    for (const auto& [place, step] : {std::pair(215, 1), std::pair(190, 10)}) {
        tree.bar.SetRange({0, 99, 10}, 0);
        tree.Click({place, 5});
        EXPECT_EQ(tree.bar.GetPosition(), step);
        tree.Drag(place, place + 1);
        EXPECT_EQ(tree.bar.GetPosition(), 2 * step) << "a trembling hand";
        tree.Send(Kind::LeftUp, {place, 5});
    }
}

TEST(ScrollBar, LetsGoWhenTheMouseIsTakenAway) {
    OneBar tree;
    tree.bar.SetRange({0, 99, 10}, 0);
    tree.Drag(20, 40);
    EXPECT_EQ(tree.bar.GetPosition(), 10);
    tree.root.ClearHover();
    tree.Send(Kind::MouseMove, {80, 5});
    EXPECT_EQ(tree.bar.GetPosition(), 10);
    tree.Send(Kind::LeftDown, {80, 5});
    EXPECT_EQ(tree.bar.GetPosition(), 20) << "a page, as the press is beside the thumb";
}

// Ten buttons of 20 pixels make 200 in a view of 60, so the bar ends at 140.
TEST(Scroller, MovesWhatIsLargerThanItsView) {
    TestTree tree({110, 60});
    auto& scroller = tree.root.AddChild<YScroller>(u"scroller", YAxes{false, true}, YControlType::Control);
    tree.root.SetClientControl(&scroller);
    std::vector<YButton*> buttons;
    int clicked = -1;
    for (int i = 0; i < 10; i++) {
        auto& button = scroller.GetContainer().AddChild<YButton>(YString::FromInteger(i), YContentDataRef(),
                                                                 [&clicked, i](const YOnClickParams&) { clicked = i; });
        button.SetPosition({0, 20 * i});
        button.SetSize({80, 20});
        buttons.push_back(&button);
    }
    tree.Show();
    YScrollBar& bar = scroller.GetBar(YAxis::Y);
    EXPECT_EQ(PlaceOf(bar), "100 0 109 59");
    EXPECT_EQ(scroller.GetClientRect().Width(), 100);
    EXPECT_FALSE(scroller.GetBar(YAxis::X).IsVisible());

    tree.Click({20, 30});
    EXPECT_EQ(clicked, 1);
    tree.root.SendSystemEvent({.kind = Kind::MouseWheel, .point = {20, 30}, .wheel = -120 * 5});
    YGlobalEventProcessor().ProcessPending();
    EXPECT_EQ(bar.GetPosition(), 80);
    tree.Click({20, 30});
    EXPECT_EQ(clicked, 5) << "at 110 of the content";
    bar.SetPosition(1000);
    EXPECT_EQ(bar.GetPosition(), 140) << "the end of the content is the end of the view";

    // Focus scrolls no farther than it must. Button 2 starts at 40, so the view goes up from 140
    // to 40; three tabs later button 5 ends at 120, and 120 - 60 = 60 brings in its lower edge.
    buttons[2]->SetFocus();
    EXPECT_EQ(bar.GetPosition(), 40);
    for (int i = 0; i < 3; i++)
        tree.SendKey(Kind::KeyDown, native::kTab);
    EXPECT_EQ(bar.GetPosition(), 60) << "the focus comes into view";

    tree.root.SetSize({110, 300});
    EXPECT_FALSE(bar.IsEnabled());
    EXPECT_EQ(bar.GetPosition(), 0);
    EXPECT_EQ(buttons[0]->GetWindowPosition(), (YPoint{0, 0}));
}

// Whatever comes under the pointer meanwhile, and also when there is nothing more to scroll.
TEST(Scroller, ScrollsOnByTheWheelUntilThePointerLeavesOrPresses) {
    struct Knob : YControl {
        using YControl::YControl;
        bool ProcessSystemEvent(const YSystemEvent& event) override {
            turned += event.GetWheelSteps();
            return event.kind == Kind::MouseWheel || YControl::ProcessSystemEvent(event);
        }
        int turned = 0;
    };
    // The first notch scrolls by 16, which puts the pointer at 58 + 16 = 74 of the content, over
    // the knob that starts at 70. The wheel must go on scrolling although the knob would take it.
    constexpr YPoint kPlace{20, 58};
    // The trembling pointer ends 6 pixels off on both axes, but 3 from the wheel event in between,
    // so the distance counts from the latest one; 5 pixels at once are too far. The scroller is 60
    // high, so {20, 61} is outside.
    const struct {
        const char* name;
        std::vector<std::pair<Kind, YPoint>> between;
        bool scrollsOn;
    } cases[] = {
        {"at once", {}, true},
        {"trembling", {{Kind::MouseMove, {23, 55}}, {Kind::MouseWheel, {23, 55}}, {Kind::MouseMove, {26, 52}}}, true},
        {"elsewhere", {{Kind::MouseMove, {25, 58}}}, false},
        {"back from outside", {{Kind::MouseMove, {20, 61}}, {Kind::MouseMove, kPlace}}, false},
        {"clicked", {{Kind::LeftDown, kPlace}, {Kind::LeftUp, kPlace}}, false},
        {"clicked right", {{Kind::RightDown, kPlace}, {Kind::RightUp, kPlace}}, false},
    };
    for (const auto& [name, between, scrollsOn] : cases) {
        TestTree tree({110, 100});
        auto& scroller = tree.root.AddChild<YScroller>(u"scroller", YAxes{false, true}, YControlType::Control);
        scroller.SetSize({110, 60});
        auto& knob = scroller.GetContainer().AddChild<Knob>(u"knob");
        knob.SetPosition({0, 70});
        knob.SetSize({80, 130});
        knob.options.showsHover = true;
        knob.options.tabStop = false;  // the focus scrolls, too
        tree.Show();
        const YScrollBar& bar = scroller.GetBar(YAxis::Y);
        const auto turn = [&](YPoint place, int notches) {
            for (int i = 0; i < std::abs(notches); i++) {
                tree.root.SendSystemEvent(
                    {.kind = Kind::MouseWheel, .point = place, .wheel = notches < 0 ? -120 : 120});
                YGlobalEventProcessor().ProcessPending();
            }
        };
        turn(kPlace, -1);
        ASSERT_EQ(bar.GetPosition(), 16);
        for (const auto& [kind, point] : between)
            tree.Send(kind, point);
        // 20 notches would scroll 320 pixels where 124 are left, so some turns come after the end
        // and must still not reach the knob.
        turn(between.empty() ? kPlace : between.back().second, -20);
        EXPECT_EQ(bar.GetPosition(), scrollsOn ? 140 : 16) << name;
        EXPECT_EQ(knob.turned, scrollsOn ? 0 : -20) << name;
        EXPECT_TRUE(knob.GetDrawState().highlighted) << name;
    }
}

TEST(Viewer, HasAPleasantShapeForItsText) {
    TestDesktop desktop;
    const int letter = desktop.style.font.GetTextWidth(u"n");
    // Puts a space after seven letters, where a line can wrap, and ends a line with a break if
    // there are several. With 0 letters the loop does not run, so nothing is divided by 0.
    const auto text = [&](int letters, int lines) {
        std::u16string words;
        for (int i = 0; i < letters * lines; i++)
            words += i % letters == letters - 1 && lines > 1 ? u'\n' : i % 8 == 7 ? u' ' : u'n';
        return YString(std::u16string_view(words));
    };
    const struct {
        int letters, lines;
        YSize least, most;
    } cases[] = {{300 / letter, 1, {240, 10}, {240, 60}},  // never narrower than an eighth of the screen
                 {3000, 1, {500, 200}, {960, 520}},        // wraps
                 {300000, 1, {960, 520}, {960, 520}},      // half the screen, and scrolls
                 {10, 500, {240, 520}, {960, 520}},
                 {0, 0, {0, 0}, {240, 60}}};
    for (const auto& [letters, lines, least, most] : cases) {
        YWindow window(nullptr, {}, u"Text");
        YViewer viewer(&window, u"viewer", YContentDataRef::FromText(text(letters, lines), YTextFlags::LeftTop), true);
        const YSize size = viewer.MeasureContent();
        EXPECT_EQ(size.Raised(least).Limited(most), size)
            << letters << " " << lines << ": " << size.width << " x " << size.height;
    }
}

// The wait starts at 200 ms and shrinks to nine tenths after a click: 200, 180, 162 and so on.
// After 934 the next click would be due at about 1040, past the release at 1000, so seven come.
TEST(RepeaterButton, ClicksFasterAndFasterWhileItIsHeld) {
    TestDesktop desktop;
    TestWindow window;
    auto& button = window.AddChild<YRepeaterButton>(u"more", YContentDataRef());
    button.SetSize({50, 20});
    std::vector<int64_t> clicks;
    int64_t start = 0;
    button.onClick.AddHandler(&window, [&](const YOnClickParams&) { clicks.push_back(desktop.user.NowMs() - start); });
    window.Open();
    const YPoint place = button.GetScreenOrigin();
    desktop.user.MoveTo({place.x + 5, place.y + 5});
    // Pumps before it advances the clock, so that a press is handled at the time it was made.
    const auto hold = [&](int milliseconds) {
        for (int i = 0; i < milliseconds; i++) {
            desktop.Pump();
            desktop.user.Advance(1);
        }
    };
    hold(120);
    start = desktop.user.NowMs();
    desktop.user.Press();
    hold(1000);
    desktop.user.Release();
    hold(500);
    const int64_t expected[] = {0, 200, 380, 542, 687, 817, 934};
    ASSERT_EQ(clicks.size(), std::size(expected));
    for (size_t i = 0; i < clicks.size(); i++)
        EXPECT_NEAR(clicks[i], expected[i], 12) << i;

    clicks.clear();
    desktop.user.Press();
    hold(50);
    window.ClearHover();
    hold(1000);
    EXPECT_EQ(clicks.size(), 1u) << "the mouse was taken away, and no release came";
}
