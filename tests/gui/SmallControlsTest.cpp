/*
 * Tests small controls by mouse, keys, saved states and the pixels they paint: check boxes alone,
 * in groups and bound to a setting, a progress bar, splitters, a vector editor and coloured
 * surfaces. Several tests use a tree with one control that fills it, so event points can be read
 * as the control's own coordinates. Results are read from the control, from the variable it is
 * bound to or from the image of the window.
 */
#include <gmock/gmock.h>

#include "controls/YCheckBox.h"
#include "controls/YCheckBoxGroup.h"
#include "controls/YColorBox.h"
#include "controls/YPanelGradient.h"
#include "controls/YProgressBar.h"
#include "controls/YSplitter.h"
#include "controls/YVector2DEditor.h"
#include "gui/TestTree.h"
#include "platform/window/Keys.h"

using Kind = YSystemEvent::Kind;

namespace {

// A tree with one control that fills it.
template <class Control>
struct Filled : TestTree {
    template <class... Arguments>
    explicit Filled(YSize size, Arguments&&... arguments)
        : TestTree(size), control(root.AddChild<Control>(u"control", std::forward<Arguments>(arguments)...)) {
        control.placing.ratio = {100, 100};
        root.SetClientControl(&control);
        control.onNotify.AddHandler(&root, [this](const YOnNotifyParams&) { notified++; });
    }
    Control& control;
    int notified = 0;
};

const YContentDataRef kText = YContentDataRef::FromText(u"Text");

}  // namespace

// A press toggles at once and its release changes nothing. Of three KeyDown events for Enter
// without a KeyUp the first alone toggles, as the others are a held key repeating; so two changes
// are notified in total.
TEST(CheckBoxes, ChangeOnThePressAndOnceForAHeldEnter) {
    bool isOn = false;
    Filled<YCheckBox> tree({100, 20}, kText, YCheckedWhen(&isOn));
    tree.Show();
    tree.Send(Kind::LeftDown, {50, 10});
    EXPECT_TRUE(isOn);
    tree.Send(Kind::LeftUp, {50, 10});
    EXPECT_TRUE(isOn);
    for (int i = 0; i < 3; i++)
        tree.SendKey(Kind::KeyDown, native::kEnter);
    EXPECT_FALSE(isOn);
    tree.SendKey(Kind::KeyUp, native::kEnter);
    EXPECT_FALSE(tree.SendKey(Kind::KeyDown, native::kSpace)) << "it is the host's";
    YGlobalEventProcessor().ProcessPending();
    EXPECT_EQ(tree.notified, 2);
}

// A state out of range is cut to the last one, Grayed, both from the constructor with 5 and from a
// saved 7. An item without the attribute gives defaultState instead.
TEST(CheckBoxes, HaveAThirdStateWhenWanted) {
    TestTree tree;
    YCheckBox& box = tree.root.AddChild<YCheckBox>(u"box", kText, static_cast<YCheckBoxState>(5));
    EXPECT_EQ(box.GetState(), YCheckBoxState::Grayed);
    box.hasThreeStates = true;
    for (const auto state : {YCheckBoxState::Off, YCheckBoxState::On, YCheckBoxState::Grayed}) {
        box.Toggle();
        EXPECT_EQ(box.GetState(), state);
    }
    YXMLItem state;
    state.SetAttributeInt(u"check", 7);
    box.SetState(YCheckBoxState::Off);
    box.RestoreState(state);
    EXPECT_EQ(box.GetState(), YCheckBoxState::Grayed) << "the nearest one";
    box.defaultState = YCheckBoxState::On;
    box.RestoreState(YXMLItem());
    EXPECT_EQ(box.GetState(), YCheckBoxState::On);
}

TEST(CheckBoxes, OfAGroupAreRadioButtons) {
    TestTree tree;
    std::vector<YCheckBox*> boxes;
    // The boxes added after the first are on, too, and are switched off. A chosen box stays on
    // when it is toggled again, and once it is deleted the group has none and must not return the
    // old pointer.
    YCheckBoxGroup group;
    for (int i = 0; i < 3; i++) {
        boxes.push_back(&tree.root.AddChild<YCheckBox>(YString::FromInteger(i), kText, YCheckBoxState::On));
        group.Add(*boxes.back());
    }
    EXPECT_EQ(group.GetSelected(), boxes[0]) << "the first stays on";
    boxes[2]->Toggle();
    boxes[2]->Toggle();
    EXPECT_EQ(group.GetSelected(), boxes[2]);
    EXPECT_FALSE(boxes[0]->IsOn());
    YXMLItem state;
    tree.root.SaveState(state);
    boxes[1]->Toggle();
    tree.root.RestoreState(state);
    EXPECT_EQ(group.GetSelected(), boxes[2]);
    tree.root.DeleteChild(*boxes[2]);
    EXPECT_EQ(group.GetSelected(), nullptr);
    boxes[0]->Toggle();
    EXPECT_TRUE(boxes[0]->IsOn());
}

TEST(CheckBoxes, OfOneSettingNeverShowTwoAsChosen) {
    TestTree tree;
    YCheckBoxGroup group;
    std::vector<YCheckBox*> boxes;
    int setting = 0;
    for (int i = 0; i < 3; i++) {
        // Box i is on while the setting is i. Switching off leaves the setting alone; otherwise
        // the box that loses its turn could undo the new choice.
        const YValueRef<bool> isChosen([&setting, i] { return setting == i; },
                                       [&setting, i](bool on) { setting = on ? i : setting; });
        boxes.push_back(&tree.root.AddChild<YCheckBox>(YString::FromInteger(i), kText, YCheckedWhen(isChosen)));
        group.Add(*boxes.back());
    }
    tree.Show();
    boxes[1]->Toggle();
    EXPECT_EQ(setting, 1);
    // Box 0 goes off because the setting moved, without being toggled itself, so it has to be
    // repainted along with box 1.
    EXPECT_THAT(tree.Repaint(), testing::IsSupersetOf({YString(u"0"), YString(u"1")}));
}

TEST(Progress, RepaintsOnlyWhatChanges) {
    Filled<YProgressBar> tree({101, 20}, 0, 100);
    tree.control.SetValue(41.2);
    tree.Show();
    YBitmap& image = tree.root.GetWindowRecord().image;
    const YColor untouched(1, 2, 3);
    // Covers the image with a colour first, so that the columns of the top row that differ
    // afterwards are those painted for this value.
    const auto getPainted = [&](double value) {
        image.Fill(untouched);
        tree.control.SetValue(value);
        tree.root.PaintWindow(false);
        int count = 0;
        for (int x = 0; x < 101; x++)
            count += tree.At(x, 0) != untouched;
        return count;
    };
    EXPECT_EQ(getPainted(41.2), 0);
    EXPECT_EQ(getPainted(41.4), 1);
    EXPECT_EQ(getPainted(41.6), 101) << "the text changes from 41 to 42";
    // An empty range, here 5 to 5, counts as full, with no division by 0.
    EXPECT_EQ(tree.root.AddChild<YProgressBar>(u"full", 5, 5).GetProgress(), 1);
}

namespace {

// Columns of 1 and 3 parts with a bar of 3 pixels between them.
struct SplitTree : Filled<YSplitter> {
    // 403 less the bar of 3 leaves 400, shared 1 to 3: 100 and 300.
    SplitTree() : Filled({403, 100}, false) {
        control.SetDimensions(2, 1);
        for (int i = 0; i < 2; i++) {
            YControl& cell = control.AddChild<YControl>(YString::FromInteger(i));
            cell.placing.ratio = {i ? 300 : 100, 100};
            cell.placing.minimalClientSize = {50, 10};
        }
        control.FillCells();
        Show();
    }
    std::string GetWidths() const {
        std::string widths;
        for (const auto& child : control.GetChildren())
            widths += std::to_string(child->GetSize().width) + " ";
        return widths;
    }
};

}  // namespace

TEST(Splitters, ShareTheirRoomAndLetTheUserMoveTheBars) {
    SplitTree tree;
    EXPECT_EQ(tree.GetWidths(), "100 300 ");
    // The bar covers pixels 100 to 102 and is held at 101, so a move to 201 adds 100. A column
    // stops at 51 for a minimal client width of 50. Going back to 101 after -50 and 900 gives the
    // first widths, as the move counts from the press and not from the last step.
    const struct {
        int to;
        std::string widths;
    } drags[] = {{201, "200 200 "}, {-50, "51 349 "}, {900, "349 51 "}, {101, "100 300 "}};
    tree.Send(Kind::LeftDown, {101, 50});
    for (const auto& [to, widths] : drags) {
        tree.Send(Kind::MouseMove, {to, 50});
        EXPECT_EQ(tree.GetWidths(), widths) << to;
    }
    tree.Send(Kind::LeftUp, {101, 50});
    tree.Send(Kind::MouseMove, {201, 50});
    EXPECT_EQ(tree.GetWidths(), "100 300 ");
}

TEST(Splitters, CutNoColumnWhileAllOfThemHaveRoom) {
    constexpr int kBar = 3;
    // The room is just the least length for these columns, so no weight may take a pixel from one
    // of them. Many thirds have no exact binary value, which brings out errors in rounding.
    for (int weight = 1; weight < 1000; weight++) {
        YSplitterTracks tracks;
        tracks.SetCount(3);
        const int widths[] = {300, 100, 70};
        for (int i = 0; i < 3; i++) {
            tracks[i].minimal = widths[i];
            tracks[i].weight = i ? 100.0 / i : weight / 3.0;
        }
        tracks.Fit(tracks.GetMinimalLength(kBar), kBar);
        for (int i = 0; i < 3; i++)
            EXPECT_EQ(tracks.GetSpan(i, kBar).Length(), widths[i]) << weight;
    }
}

TEST(Splitters, KeepTheirShares) {
    SplitTree tree;
    YXMLItem state;
    EXPECT_TRUE(tree.control.SaveState(state));
    // The saved numbers are weights, not pixels: 300 against 300 gives halves of 400.
    state.SetAttributeDouble(u"columns0", 300);
    tree.control.RestoreState(state);
    tree.root.RequestLayout();
    EXPECT_EQ(tree.GetWidths(), "200 200 ");
    // Too large for a double and negative as well; the column must still get its least width of
    // 51.
    state.SetAttribute(u"columns1", u"-5e999");
    tree.control.RestoreState(state);
    tree.root.RequestLayout();
    EXPECT_EQ(tree.GetWidths(), "349 51 ");
    tree.control.DeleteChild(*tree.control.GetChildren()[0]);
    tree.root.RequestLayout();
    EXPECT_EQ(tree.GetWidths(), "51 ");
}

// The vector is brought to length 1: 3 and 4 become 0.6 and 0.8. A move without a press changes
// nothing. A press at {50, 10} is straight above the centre at {50, 50}, so it gives {0, -1}, with
// y growing downwards. The centre itself has no direction and gives {0, 0}.
TEST(Vectors, PointWhereTheUserClicks) {
    Filled<YVector2DEditor> tree({101, 101});
    tree.Show();
    tree.control.SetVector(YVector2DEditor::Vector{3, 4});
    EXPECT_DOUBLE_EQ(tree.control.GetVector().x, 0.6);
    EXPECT_DOUBLE_EQ(tree.control.GetVector().y, 0.8);
    tree.Send(Kind::MouseMove, {90, 50});
    EXPECT_EQ(tree.control.GetVector(), (YVector2DEditor::Vector{0.6, 0.8}));
    tree.Send(Kind::LeftDown, {50, 10});
    EXPECT_EQ(tree.control.GetVector(), (YVector2DEditor::Vector{0, -1}));
    tree.Send(Kind::MouseMove, {50, 50});
    EXPECT_EQ(tree.control.GetVector(), (YVector2DEditor::Vector{0, 0}));
}

MATCHER_P(IsNearly, color, "") {
    return std::abs(arg.red - color.red) <= 2 && std::abs(arg.green - color.green) <= 2 &&
           std::abs(arg.blue - color.blue) <= 2;
}

TEST(Surfaces, ShowTheirColours) {
    Filled<YColorBox> box({10, 10});
    box.control.SetOwnColor({255, 0, 0});
    box.control.SetShape(0, 2);
    box.Show();
    EXPECT_EQ(box.At(2, 2), YColor(255, 0, 0));
    EXPECT_NE(box.At(1, 2), YColor(255, 0, 0));
    EXPECT_EQ(box.control.MeasureContent(), (YSize{1, 1}));

    Filled<YPanelGradientRed> panel({10, 10}, YContentDataRef());
    panel.control.SetLines({.left = YPanelGradient::Tint{.own = YColor(0, 0, 255)}});
    panel.Show();
    EXPECT_THAT(panel.At(0, 5), IsNearly(YColor(0, 0, 255)));
    // Pixel 5 is clear of the blue line at the left, and rows 0 and 9 are the two ends of the
    // gradient.
    EXPECT_THAT(panel.At(5, 0), IsNearly(YColor(0x80, 0x20, 0x20)));
    EXPECT_THAT(panel.At(5, 9), IsNearly(YColor(0x40, 0, 0)));
}
