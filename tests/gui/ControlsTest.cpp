/*
 * Tests what controls have in common: painting after a change, clicks, focus, shortcuts, deletion
 * and loading from attributes. A test builds a small tree, shows it, then changes it or sends
 * events. Repaint returns the names of the controls it painted, parents before children, and
 * leaves nothing pending, so each call tells only what changed since the one before. Handlers of
 * clicks and shortcuts run when the global event processor is drained, not within the event.
 */
#include "controls/YButton.h"
#include "controls/YPanel.h"
#include "controls/YStatic.h"
#include "gui/TestTree.h"
#include "platform/window/Keys.h"

using Kind = YSystemEvent::Kind;

namespace {

// The rectangle is relative to the parent and includes its right and bottom edges: {0, 0, 39, 39}
// gives a size of 40 by 40.
YControl& AddFree(YControl& parent, const YString& name, const YRect& rect) {
    YControl& control = parent.AddChild<YControl>(name);
    control.SetPosition(rect.TopLeft());
    control.SetSize(YSizeOf(rect));
    return control;
}

struct FailingControl : YControl {
    using YControl::YControl;
    void Paint(YDrawer&) override { YRaise(u"It can't be painted."); }
};

}  // namespace

TEST(Controls, OnlyWhatChangedIsPainted) {
    TestTree tree({100, 100});
    YControl& left = AddFree(tree.root, u"left", {0, 0, 39, 39});
    YControl& inner = AddFree(left, u"inner", {10, 10, 19, 19});
    AddFree(tree.root, u"right", {50, 0, 89, 39});
    tree.Show();
    // Show has painted everything, so nothing is pending at the start.
    EXPECT_TRUE(tree.Repaint().empty());

    inner.Invalidate();
    // A control that was invalidated twice is still painted once.
    inner.Invalidate();
    EXPECT_EQ(tree.Repaint(), std::vector<YString>{u"inner"});
    // The rectangle is in the control's own coordinates; it ends at 5 and the child begins at 10.
    // Invalidating the whole control paints the child again too, as it lies on top.
    left.InvalidateRect({0, 0, 5, 5});
    EXPECT_EQ(tree.Repaint(), std::vector<YString>{u"left"}) << "the child lies elsewhere";
    left.Invalidate();
    EXPECT_EQ(tree.Repaint(), (std::vector<YString>{u"left", u"inner"}));
    left.InvalidateRect({40, 0, 60, 10});
    EXPECT_TRUE(tree.Repaint().empty()) << "outside of the control";
}

TEST(Controls, WhatOnlyHoldsOthersShowsWhatLiesBelow) {
    TestTree tree({100, 100});
    YControl& panel = AddFree(tree.root, u"panel", {10, 10, 89, 89});
    panel.SetControlType(YControlType::Panel);
    YControl& group = AddFree(panel, u"group", {8, 8, 47, 47});
    group.SetControlType(YControlType::Empty);
    AddFree(group, u"child", {10, 10, 19, 19});
    tree.Show();
    // The group begins at 10 + 8 = 18 and the child at 28. So (21, 21) is in the group but beside
    // the child and shows the panel, while (31, 31) is in the child.
    EXPECT_EQ(tree.At(21, 21), PlainStyle::ColorOf(YControlType::Panel));
    EXPECT_EQ(tree.At(31, 31), PlainStyle::ColorOf(YControlType::Control));

    // A group of this type paints nothing itself, so its place is filled by the panel below and
    // then the child on top; the group is not in the list.
    group.Invalidate();
    EXPECT_EQ(tree.Repaint(), (std::vector<YString>{u"panel", u"child"}));
}

TEST(Controls, AControlThatCanNotBePaintedLeavesTheOthers) {
    TestTree tree({100, 100});
    // Added first, so that an exception that got out of its Paint would also keep the next control
    // from being painted.
    YControl& failing = tree.root.AddChild<FailingControl>(u"failing");
    failing.SetSize({10, 10});
    AddFree(tree.root, u"next", {20, 20, 29, 29});
    tree.Show();
    EXPECT_EQ(tree.At(25, 25), PlainStyle::ColorOf(YControlType::Control));
}

TEST(Controls, HiddenAndDisabledGroupsTakeTheirChildrenAlong) {
    TestTree tree({100, 100});
    YControl& group = AddFree(tree.root, u"group", {0, 0, 49, 49});
    YControl& child = AddFree(group, u"child", {0, 0, 9, 9});
    tree.Show();
    // Switches off the children only; the group itself stays enabled.
    group.SetChildrenEnabled(false);
    EXPECT_FALSE(child.IsEnabled());
    EXPECT_TRUE(group.IsEnabled());
    // Frees the child from the switch for children, but not from a group that is disabled itself,
    // as the next step shows.
    child.options.ignoresParentEnabled = true;
    EXPECT_TRUE(child.IsEnabled());
    group.SetEnabled(false);
    EXPECT_FALSE(child.IsEnabled());

    group.SetVisible(false);
    EXPECT_FALSE(child.IsShowing());
    tree.Repaint();
    EXPECT_EQ(tree.At(5, 5), PlainStyle::ColorOf(YControlType::Window));
    // A control inside a hidden group has nothing to paint, even though it is not hidden itself.
    child.Invalidate();
    EXPECT_TRUE(tree.Repaint().empty());
}

TEST(Controls, AClickNeedsPressAndReleaseInside) {
    TestTree tree({100, 100});
    YControl& control = AddFree(tree.root, u"control", {10, 10, 29, 29});
    YControl& other = AddFree(tree.root, u"other", {50, 10, 69, 29});
    int clicks = 0, strayClicks = 0;
    control.OnMouseClick(YMouseClick::Left).AddHandler(&tree.root, [&](const YOnClickParams&) { clicks++; });
    other.OnMouseClick(YMouseClick::Left).AddHandler(&tree.root, [&](const YOnClickParams&) { strayClicks++; });
    tree.Show();

    tree.Send(Kind::LeftDown, {15, 15});
    // The capture keeps the mouse with the control until the release, wherever that happens.
    EXPECT_TRUE(control.HasCapture());
    EXPECT_TRUE(control.GetDrawState().clicked);
    tree.Send(Kind::LeftUp, {16, 16});
    EXPECT_EQ(clicks, 0) << "handlers run when the loop drains the events";
    YGlobalEventProcessor().ProcessPending();
    EXPECT_EQ(clicks, 1);

    tree.Send(Kind::LeftDown, {15, 15});
    // Released over the other control: the first gets no click as the release was outside, the
    // other none as it never had the press.
    tree.Send(Kind::LeftUp, {55, 15});
    YGlobalEventProcessor().ProcessPending();
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(strayClicks, 0);
    EXPECT_FALSE(control.HasCapture());
}

TEST(Controls, TabAndArrowsWalkTheRing) {
    TestTree tree({100, 100});
    YControl& first = AddFree(tree.root, u"first", {0, 0, 9, 9});
    YControl& second = AddFree(tree.root, u"second", {10, 0, 19, 9});
    // A child comes after its parent in the ring, which makes the order first, second, inner.
    YControl& inner = AddFree(second, u"inner", {0, 0, 4, 4});
    YControl& disabled = AddFree(tree.root, u"disabled", {20, 0, 29, 9});
    disabled.SetEnabled(false);
    tree.Show();
    first.SetFocus();

    // Each step starts from the focus that the one before left, so their order matters. Tab from
    // the inner control passes the disabled one and begins again at the first; Shift and Tab go
    // back the same way. The arrows move the focus too: Right leads from the second to the inner
    // control and Up leads back.
    const struct {
        int key;
        uint8_t modifiers;
        YControl& focused;
    } steps[] = {{native::kTab, 0, second},
                 {native::kRight, 0, inner},
                 {native::kTab, 0, first},
                 {native::kTab, native::kShift, inner},
                 {native::kUp, 0, second}};
    for (const auto& [key, modifiers, focused] : steps) {
        EXPECT_TRUE(tree.SendKey(Kind::KeyDown, key, modifiers));
        EXPECT_TRUE(tree.SendKey(Kind::KeyUp, key, modifiers));
        EXPECT_EQ(tree.root.GetWindowRecord().focused->GetName(), focused.GetName());
    }
    // The focus was on this control, and its child is hidden along with it. With the last one
    // disabled, only the first can take the focus.
    second.SetVisible(false);
    EXPECT_TRUE(first.HasFocus()) << "it leaves what is hidden";
}

// Also where no other control can take the focus.
TEST(Controls, NoKeyReachesWhatWasHiddenOrDisabled) {
    struct Listener : YControl {
        using YControl::YControl;
        bool ProcessSystemEvent(const YSystemEvent& event) override {
            if (event.IsKey())
                heard.push_back(event.kind);
            // Takes each key, so the result of SendKey tells whether the listener was reached.
            return event.IsKey();
        }
        std::vector<Kind> heard;
    };
    TestTree tree({100, 100});
    YControl& group = AddFree(tree.root, u"group", {0, 0, 49, 49});
    // Keeps the group from taking the focus in place of its child, so there is nowhere else for it
    // to go.
    group.options.tabStop = false;
    auto& listener = group.AddChild<Listener>(u"listener");
    listener.SetSize({10, 10});
    tree.Show();
    listener.SetFocus();
    // Four ways to cut the listener off: it or its group is disabled or hidden.
    const std::function<void(bool)> switches[] = {
        [&](bool isOn) { listener.SetEnabled(isOn); }, [&](bool isOn) { group.SetChildrenEnabled(isOn); },
        [&](bool isOn) { listener.SetVisible(isOn); }, [&](bool isOn) { group.SetVisible(isOn); }};
    for (const auto& setOn : switches) {
        // Drops the KeyDown that ended the round before.
        listener.heard.clear();
        EXPECT_TRUE(tree.SendKey(Kind::KeyDown, native::kEnter));
        // The listener has heard a KeyDown and is sent the matching KeyUp when it is switched off.
        // The real release that follows reaches nobody, so the list holds a single KeyUp.
        setOn(false);
        EXPECT_FALSE(tree.SendKey(Kind::KeyUp, native::kEnter));
        EXPECT_FALSE(tree.SendKey(Kind::KeyDown, native::kEnter));
        EXPECT_FALSE(tree.SendKey(Kind::Character, native::kEnter));
        EXPECT_EQ(listener.heard, (std::vector{Kind::KeyDown, Kind::KeyUp})) << "what it began ends";
        setOn(true);
        // The keys come back to the listener without another call of SetFocus.
        EXPECT_TRUE(tree.SendKey(Kind::KeyDown, native::kEnter));
    }
}

TEST(Controls, AncestorsHearThatTheFocusEntersThem) {
    struct Scroller : YControl {
        using YControl::YControl;
        // The control passed in may lie deeper than a direct child; here a holder stands between
        // the two.
        void OnFocusEntered(YControl& focused) override { shown.push_back(focused.GetName()); }
        std::vector<YString> shown;
    };
    TestTree tree({100, 100});
    auto& scroller = tree.root.AddChild<Scroller>(u"scroller");
    scroller.SetSize({50, 50});
    scroller.options.tabStop = false;
    YControl& holder = AddFree(scroller, u"holder", {0, 0, 49, 49});
    holder.options.tabStop = false;
    for (const auto& name : {YString(u"first"), YString(u"second")})
        AddFree(holder, name, {0, 0, 9, 9});
    AddFree(tree.root, u"outside", {60, 0, 69, 9});
    tree.Show();
    holder.GetChildren()[0]->SetFocus();
    // The first Tab moves to the second control and adds its name. The next one leaves for the
    // control outside the scroller and adds nothing.
    for (int i = 0; i < 2; i++)
        tree.SendKey(Kind::KeyDown, native::kTab);
    EXPECT_EQ(scroller.shown, (std::vector<YString>{u"first", u"second"}));
}

TEST(Controls, NothingPointsAtAControlThatWasDeleted) {
    TestTree tree({100, 100});
    YControl& group = AddFree(tree.root, u"group", {0, 0, 49, 49});
    YControl& child = AddFree(group, u"child", {0, 0, 19, 19});
    YControl& other = AddFree(tree.root, u"other", {50, 50, 59, 59});
    // From here on the child is tied to as much as possible: a twin, a partner in collapsing and
    // handlers, then focus, capture and hover.
    child.AddFallbackHandler();
    child.SetTwin(&other);
    child.CollapseTogether(other);
    child.OnMouseClick(YMouseClick::Left).AddHandler(&tree.root, [](const YOnClickParams&) {});
    tree.Show();
    tree.Send(Kind::LeftDown, {5, 5});
    // Completes a click whose handler has not run yet; the press after it takes the capture again.
    // Both are still open when the child is deleted.
    tree.Send(Kind::LeftUp, {5, 5});
    tree.Send(Kind::LeftDown, {5, 5});
    ASSERT_TRUE(child.HasFocus() && child.HasCapture() && child.IsHovered());

    EXPECT_TRUE(group.DeleteChildren());
    // The waiting click belongs to a control that is gone, and draining it must not reach for that
    // control.
    YGlobalEventProcessor().ProcessPending();
    tree.Send(Kind::LeftUp, {5, 5});
    tree.Click({55, 55});
    tree.SendKey(Kind::KeyDown, native::kTab);
    // The other control was linked to the deleted one for collapsing and as its twin, so its own
    // changes must no longer lead there.
    other.SetCollapsed(true);
    other.SetVisible(false);
    tree.Repaint();
    // The other control is hidden by now, which leaves the group to take the focus.
    EXPECT_TRUE(group.HasFocus());
}

TEST(Controls, SomeChildrenStayWhenTheOthersAreDeleted) {
    TestTree tree({100, 100});
    AddFree(tree.root, u"first", {0, 0, 9, 9});
    AddFree(tree.root, u"second", {0, 0, 9, 9}).options.staysWithParent = true;
    AddFree(tree.root, u"third", {0, 0, 9, 9});
    // Deletes from index 1 on: the first stays because it comes before, the second because of its
    // option, and only the third goes.
    tree.root.DeleteChildren(1);
    ASSERT_EQ(tree.root.GetChildren().size(), 2u);
    EXPECT_EQ(tree.root.GetChildren()[1]->GetName(), u"second");
    // Without an index all children go, also the one with the option.
    tree.root.DeleteChildren();
    EXPECT_TRUE(tree.root.GetChildren().empty());
}

TEST(Controls, AShortcutIsTakenWithWhateverButtonsAreDown) {
    TestTree tree({100, 100});
    YControl& control = AddFree(tree.root, u"control", {0, 0, 9, 9});
    int calls = 0;
    tree.root.onKeyboardShortcut.AddHandler(&tree.root, [&](const YOnKeyboardShortcutParams&) { calls++; },
                                            {.key = 'S', .modifiers = native::kControl});
    tree.Show();
    control.SetFocus();
    // A mouse button among the modifiers doesn't disturb the shortcut, but a Shift that it doesn't
    // ask for does. The release of the key is taken as well.
    EXPECT_TRUE(tree.SendKey(Kind::KeyDown, 'S', native::kControl | native::kLeftButton));
    EXPECT_TRUE(tree.SendKey(Kind::KeyUp, 'S', native::kControl));
    EXPECT_FALSE(tree.SendKey(Kind::KeyDown, 'S', native::kControl | native::kShift));
    YGlobalEventProcessor().ProcessPending();
    EXPECT_EQ(calls, 1);
}

TEST(Controls, ReadTheAttributesOfTheirElement) {
    TestTree tree({100, 100});
    YControl& control = tree.root.AddChild<YControl>(u"control");
    // Only one half of some pairs is given, to show that the other keeps its default: the ratio
    // becomes {100, 7} and the minimal client size {44, 0}.
    const struct {
        YString name;
        YString value;
    } attributes[] = {{u"id", u"Gain"},      {u"controltype", u"PANEL"},   {u"font", u"large2"},
                      {u"tabstop", u"0"},    {u"layoutratioy", u"7"},      {u"layoutplacement", u"right,top"},
                      {u"caption", u"Gain"}, {u"minclientsizex", u"44"},   {u"clientlayout", u"1"},
                      {u"enabled", u"0"},    {u"help", u"How loud it is."}};
    YXMLItem item;
    for (const auto& [name, value] : attributes)
        item.SetAttribute(name, value);
    control.LoadFromXml(item);
    EXPECT_EQ(control.GetName(), u"Gain");
    EXPECT_EQ(control.GetControlType(), YControlType::Panel);
    EXPECT_EQ(control.GetFont(), YStdFont::Large2);
    EXPECT_FALSE(control.options.tabStop);
    EXPECT_EQ(control.placing.ratio, (YSize{100, 7}));
    EXPECT_EQ(control.placing.alignment, (YAlignment{YAlign::End, YAlign::Start}));
    EXPECT_EQ(control.placing.minimalClientSize, (YSize{44, 0}));
    EXPECT_EQ(control.GetCaptionType(), YCaptionType::Normal);
    // The attribute clientlayout acts on the parent, which takes this control as its client.
    EXPECT_EQ(tree.root.GetClientControl(), &control);
    EXPECT_FALSE(control.IsEnabled());
    EXPECT_EQ(control.GetHelp(), u"How loud it is.");

    EXPECT_EQ(YParseAlignment(u"xxx"), YParseAlignment(u"left,top")) << "names that stand in for nothing";
    EXPECT_EQ(YParseAlignment(u"yyy"), YParseAlignment(u"left,center"));

    // Loading an empty element changes nothing, so a control can be loaded a second time with just
    // what differs.
    control.LoadFromXml(YXMLItem());
    EXPECT_EQ(control.GetName(), u"Gain") << "what is not mentioned stays";
    EXPECT_FALSE(control.IsEnabled());
}
