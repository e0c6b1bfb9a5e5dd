/*
 * Tests a tab set and a zoomer in a control tree without a window system. The tab tests click at
 * places computed from the tab widths and read which pages are visible, while the zoomer test
 * follows one view through a chain of steps, each starting from where the last one ended.
 * Notifications are counted after the pending events have been processed, which Click does by
 * itself.
 */
#include "controls/YTabSet.h"
#include "controls/YZoomer.h"
#include "gui/TestTree.h"
#include "platform/window/Keys.h"

using Kind = YSystemEvent::Kind;

namespace {

// Tabs 40, 50, 60 wide without their sides, and a page for each.
struct Tabs : TestTree {
    // Tabs stand in the upper 20 of the window and the pages share the place below, so that
    // showing a page means hiding the others.
    Tabs(int width, bool fitsAll = false) : TestTree({width, 60}), tabs(root.AddChild<YTabSet>(u"tabs", fitsAll)) {
        tabs.SetSize({width, 20});
        tabs.onNotify.AddHandler(&root, [this](const YOnNotifyParams&) { notified++; });
        for (int i = 0; i < 3; i++) {
            pages.push_back(&root.AddChild<YControl>(YString::FromInteger(i)));
            pages.back()->SetPosition({0, 20});
            pages.back()->SetSize({width, 40});
            tabs.AddTab({}, pages.back(), 40 + 10 * i);
        }
        Show();
    }
    // One digit for each page in the order of the tabs: "010" means that just the second is
    // visible.
    std::string Shown() const {
        std::string shown;
        for (const YControl* page : pages)
            shown += page->IsVisible() ? '1' : '0';
        return shown;
    }
    // Puts a blank after each tab, also the last, so expected texts end with one.
    std::string Places() const {
        std::string places;
        for (int i = 0; i < 3; i++)
            places += std::to_string(tabs.GetTabRect(i).left) + ".." + std::to_string(tabs.GetTabRect(i).right) + " ";
        return places;
    }

    YTabSet& tabs;
    std::vector<YControl*> pages;
    int notified = 0;
};

}  // namespace

TEST(TabSet, ShowsThePageOfTheSelectedTab) {
    Tabs tree(220);
    EXPECT_EQ(tree.Shown(), "100");
    // With its sides the first tab is 48 wide, the second 58, and neighbours overlap by 2. The
    // second thus begins 46 after the first, and 100 falls into it.
    tree.Click({100, 10});
    EXPECT_EQ(tree.Shown(), "010");
    tree.Click({100, 10});
    EXPECT_EQ(tree.notified, 1) << "it was selected already";
    tree.SendKey(Kind::KeyDown, native::kRight);
    EXPECT_EQ(tree.Shown(), "001");
    EXPECT_TRUE(tree.SendKey(Kind::KeyDown, native::kRight)) << "also at the end";
    tree.SendKey(Kind::KeyDown, native::kLeft);
    EXPECT_EQ(tree.tabs.GetSelected(), 1);

    YXMLItem state;
    tree.tabs.SaveState(state);
    tree.tabs.Select(0);
    tree.tabs.RestoreState(state);
    EXPECT_EQ(tree.Shown(), "010");
    // An index past the end selects the last tab instead of being refused.
    state.SetAttributeInt(u"selected", 100);
    tree.tabs.RestoreState(state);
    EXPECT_EQ(tree.Shown(), "001");

    int kept = 1;
    // Ties the selection to the variable in both directions: its 1 is shown at once, and selecting
    // writes back into it.
    tree.tabs.SetSelectedValue(&kept);
    EXPECT_EQ(tree.Shown(), "010");
    tree.tabs.Select(0);
    EXPECT_EQ(kept, 0);
    kept = 77;
    tree.tabs.Actualise();
    EXPECT_EQ(tree.Shown(), "001");
    EXPECT_EQ(kept, 77) << "showing it changes nothing";
}

TEST(TabSet, ScrollsTabsThatDoNotFit) {
    Tabs tree(120);
    const YRect view = tree.tabs.GetClientRect();
    // The tabs need 48 + 58 + 68 - 2 * 2 = 170, more than the 120 there are.
    ASSERT_EQ(view, (YRect{8, 0, 111, 19})) << "two arrows stand beside the tabs";
    const auto [first, second] = std::pair{tree.tabs.GetTabRect(0), tree.tabs.GetTabRect(1)};
    EXPECT_EQ(first.left, view.left);
    EXPECT_EQ(first.Width(), 48);
    EXPECT_EQ(second.left, view.left + 46) << "tabs overlap";
    tree.tabs.Select(2);
    EXPECT_EQ(tree.tabs.GetTabRect(2).right, view.right);
    tree.tabs.Select(0);
    EXPECT_EQ(tree.tabs.GetTabRect(0).left, view.left);

    // A place just right of the view is on the arrow there. It scrolls the tabs and leaves the
    // selection alone.
    tree.Click({view.right + 3, 10});
    EXPECT_EQ(tree.tabs.GetTabRect(2).right, view.right);
    EXPECT_EQ(tree.tabs.GetSelected(), 0);
    tree.tabs.Select(2);
    tree.tabs.SetSize({400, 20});
    EXPECT_EQ(tree.tabs.GetTabRect(0).left, tree.tabs.GetClientRect().left) << "no room stays free at the end";
}

TEST(TabSet, SharesItsWidthWhenAllTabsFit) {
    Tabs tree(208, true);
    // Counting both ends, the tabs are 70, 71 and 71 wide; less the two overlaps of 2 this makes
    // exactly 208.
    EXPECT_EQ(tree.Places(), "0..69 68..138 137..207 ");
}

TEST(TabSet, SwitchesByTheMarkOfATab) {
    Tabs tree(220);
    bool isOn = false;
    tree.tabs.GetTab(1).isOn = YValueRef<bool>(&isOn);
    int switched = -1;
    tree.tabs.onSwitched.AddHandler(&tree.root, [&](const YOnItemParams<int>& tab) { switched = tab.item; });
    const YRect tab = tree.tabs.GetTabRect(1);
    // Stepping back over the side of the tab, and 2 more, hits the mark. It switches the value and
    // tells onSwitched, but does not select the tab.
    tree.Click({tab.right - PlainStyle::kSide - 2, 10});
    EXPECT_TRUE(isOn);
    EXPECT_EQ(switched, 1);
    EXPECT_EQ(tree.tabs.GetSelected(), 0);
    tree.Click({tab.left + 10, 10});
    EXPECT_EQ(tree.tabs.GetSelected(), 1);
}

TEST(Zoomer, KeepsItsViewInsideTheRange) {
    TestTree tree({20, 200});
    auto& zoomer = tree.root.AddChild<YZoomer>(u"zoomer");
    tree.root.SetClientControl(&zoomer);
    tree.Show();
    // No view within the range can give -1, so equal values later prove that the zoomer has
    // written them.
    double start = -1, end = -1;
    zoomer.shownStart = YValueRef<double>(&start);
    zoomer.shownEnd = YValueRef<double>(&end);
    int notified = 0;
    zoomer.onNotify.AddHandler(&tree.root, [&](const YOnNotifyParams&) { notified++; });
    // The view is computed and compared with a tolerance, but the bound values are copies of it
    // and must match exactly.
    const auto at = [&](double expectedStart, double expectedPage, const char* what) {
        EXPECT_NEAR(zoomer.GetStart(), expectedStart, 1e-8) << what;
        EXPECT_NEAR(zoomer.GetPage(), expectedPage, 1e-8) << what;
        EXPECT_EQ(start, zoomer.GetStart()) << what;
        EXPECT_EQ(end, zoomer.GetEnd()) << what;
    };
    // A step makes the page 0.8 of what it was, around the middle: 0.5 - 0.8 / 2 = 0.1.
    zoomer.ZoomIn();
    at(0.1, 0.8, "one step in");
    // The place keeps its relative position in the view. Here it is the very start, so the start
    // stays and the page becomes 0.8 * 0.8 = 0.64.
    zoomer.ZoomInAt(0.1);
    at(0.1, 0.64, "around a place");
    zoomer.ZoomOutAt(0.1);
    zoomer.ZoomOut();
    at(0, 1, "and out");
    zoomer.ShowFraction(0.5);
    at(0.25, 0.5, "half of it");
    // Twenty steps would give a page of about 0.006, but it stops at 0.1. The place 0.3 was a
    // tenth into the view 0.25 to 0.75 and stays so: 0.3 - 0.01 = 0.29.
    for (int i = 0; i < 20; i++)
        zoomer.ZoomInAt(0.3);
    at(0.3 - 0.05 / 5, 0.1, "not nearer than that");
    // 95 + 10 would pass the end at 100, so the start moves back to 90 and the page keeps its
    // size.
    zoomer.SetRange(0, 100, 95, 10);
    at(90, 10, "at the end");

    zoomer.SetRange(20, 120, 70, 10);
    auto& bar = static_cast<YScrollBar&>(*zoomer.GetClientControl());
    // The start 70 is half way through the range 20 to 120, and the bar counts the whole range as
    // 1 << 30.
    EXPECT_NEAR(bar.GetPosition(), 1 << 29, 2) << "in the middle";
    // None of the calls so far has notified, since they came from code; moving the bar does.
    EXPECT_EQ(notified, 0);
    bar.SetPosition(0, true);
    YGlobalEventProcessor().ProcessPending();
    at(20, 10, "scrolled");
    EXPECT_EQ(notified, 1);
    zoomer.ShowAll();
    EXPECT_FALSE(bar.IsEnabled());

    YXMLItem state;
    zoomer.SetView(50, 25);
    zoomer.SaveState(state);
    zoomer.ShowAll();
    zoomer.RestoreState(state);
    at(50, 25, "restored");
    // Neither value can be a view, so the state is ignored and the view stays where it was.
    state.SetAttribute(u"mmin", u"nan");
    state.SetAttribute(u"mmax", u"-1e300");
    zoomer.RestoreState(state);
    at(50, 25, "a senseless state");
}
