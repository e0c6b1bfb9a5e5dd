/*
 * Checks list boxes, from the arithmetic of rows up to mouse, keys, saved states and layout
 * documents. YListGeometry is tested alone, without a window. The other tests mostly use ListTree,
 * whose rows carry their own numbers as texts: Mouse and Key send events and let the queued ones
 * run before they return, and Selected and Order then read the outcome from the list. Rows have no
 * places before Show, so tests that aim at them call it first.
 */
#include "controls/YScrollBar.h"
#include "gui/TestTree.h"
#include "lists/YListBox.h"
#include "lists/YStringListBoxItem.h"
#include "platform/window/Keys.h"

using Kind = YSystemEvent::Kind;

namespace {

using StringList = YListBoxT<YStringListBoxItem>;

// A list that fills a window of 110 pixels, of which the scroll bar takes some.
struct ListTree : TestTree {
    explicit ListTree(int rows, int height = 100) : TestTree({110, height}) {
        for (int i = 0; i < rows; i++)
            list.Add(YString::FromInteger(i));
        root.SetClientControl(&list);
        list.onSelectionChanged.AddHandler(&root, [this](const YOnNotifyParams&) { selections++; });
    }
    // The row counts from the top of the view, not of the list: scrolled down by two, row 1 is
    // item 3.
    YPoint InRow(int row) const { return {list.GetClientRect().left + 50, row * PlainStyle::kRow + 5}; }
    void Mouse(Kind kind, int row, uint8_t modifiers = 0) {
        root.SendSystemEvent({.kind = kind, .point = InRow(row), .modifiers = {modifiers}});
        YGlobalEventProcessor().ProcessPending();
    }
    void ClickRow(int row, uint8_t modifiers = 0) {
        Mouse(Kind::LeftDown, row, modifiers);
        Mouse(Kind::LeftUp, row, modifiers);
    }
    // Drops the result of SendKey; a test that asks whether the list has used a key calls SendKey
    // itself.
    void Key(int key, uint8_t modifiers = 0) {
        SendKey(Kind::KeyDown, key, modifiers);
        SendKey(Kind::KeyUp, key, modifiers);
        YGlobalEventProcessor().ProcessPending();
    }
    std::vector<int> Selected() const {
        std::vector<int> rows;
        for (int i = 0; i < list.GetItemCount(); i++)
            if (list.GetItemAt(i).isSelected)
                rows.push_back(i);
        return rows;
    }
    // Joins the texts in their present order. This reads as one digit per row as long as there are
    // no more than ten.
    YString Order() const {
        YString order;
        for (const auto& row : *list.GetRows())
            order.Append(row->GetText());
        return order;
    }

    StringList& list = root.AddChild<StringList>(u"list");
    int selections = 0;
};

}  // namespace

TEST(Lists, ShowAsManyRowsAsFit) {
    struct {
        int height, rows, columns, scrollTo;
        // What is expected: rows that fit wholly, rows at least partly in view, and the first one
        // after scrolling. With rows of 20 pixels, 105 hold 5 whole ones and a part of a sixth.
        // Asked for row 100 of 10, the list stops at 5, where the last five fill the view. A view
        // of 10 pixels holds no whole row, yet shows one and can scroll to the last.
        int whole, visible, first, last;
    } cases[] = {
        {100, 10, 1, 0, 5, 5, 0, 9}, {105, 10, 1, 0, 5, 6, 0, 9}, {100, 10, 1, 100, 5, 5, 5, 9},
        {40, 7, 3, 4, 6, 6, 3, 9},   {40, 10, 2, 5, 4, 4, 4, 10}, {40, 9, 3, 8, 6, 6, 3, 9},
        {100, 0, 1, 3, 0, 0, 0, 0},  {10, 5, 1, 9, 0, 1, 4, 4},   {0, 5, 1, 0, 0, 0, 0, 4},
        {100, 10, 0, 0, 0, 0, 0, 9},
    };
    for (const auto& c : cases) {
        YListGeometry list;
        list.area = YRect::OfSize(300, c.height);
        list.rowCount = c.rows;
        list.columnCount = c.columns;
        list.columnWidth = 100;
        list.rowHeight = 20;
        list.ScrollTo(c.scrollTo);
        const std::string which = std::to_string(c.height) + " high, " + std::to_string(c.rows) + " rows in " +
                                  std::to_string(c.columns) + ", from " + std::to_string(c.scrollTo);
        EXPECT_EQ(list.GetWholeCount(), c.whole) << which;
        EXPECT_EQ(list.GetVisibleCount(), c.visible) << which;
        EXPECT_EQ(list.GetFirst(), c.first) << which;
        EXPECT_EQ(list.GetLastPosition(), c.last) << which;
    }
}

TEST(Lists, RowsMayHaveDifferentHeights) {
    const std::vector<int> heights = {10, 30, 20, 40, 10, 10, 50, 20};
    YListGeometry list;
    list.area = YRect::OfSize(200, 60);
    list.rowCount = 8;
    list.columnWidth = 100;
    // With 0 the geometry asks heightOf for each row. The function refers to heights, which is
    // declared first and so outlives it.
    list.rowHeight = 0;
    list.heightOf = [&](int row) { return heights[row]; };

    list.Update();
    // 10 + 30 + 20 fill the 60 pixels exactly, so row 2 starts at 40.
    EXPECT_EQ(list.GetWholeCount(), 3);
    EXPECT_EQ(list.GetRowRect(2), YRect::At({0, 40}, 100, 20));
    EXPECT_EQ(list.GetRowAt({5, 45}), 2);
    EXPECT_EQ(list.GetRowAt({5, 75}), 4) << "below the view it goes on counting";
    list.ScrollToShow(4);
    EXPECT_EQ(list.GetFirst(), 3) << "40 and 10 fit, 20 more don't";
    list.ScrollTo(7);
    EXPECT_EQ(list.GetFirst(), 7) << "50 and 20 don't fit together";
    // Rows 5 to 7 take 10 + 50 + 20 = 80 of the 85 pixels, and row 4 would make it 90. So Update
    // moves the first row back from 7 to 5.
    list.area = YRect::OfSize(200, 85);
    list.Update();
    EXPECT_EQ(list.GetFirst(), 5) << "the end of the list stays at the end of the view";

    // Rows run down the first column and go on in the second: 0 to 2 fill the first 60 pixels, 3
    // to 5 with 40 + 10 + 10 the next. Row 4 therefore covers 40 to 49 in the second column.
    list.columnCount = 2;
    list.area = YRect::OfSize(200, 60);
    list.ScrollTo(0);
    EXPECT_EQ(list.GetRowRect(3), YRect::At({100, 0}, 100, 40));
    EXPECT_EQ(list.GetWholeCount(), 6);
    EXPECT_EQ(list.GetRowAt({150, 45}), 4);
}

TEST(Lists, AColumnWiderThanTheListIsCutOff) {
    ListTree tree(5);
    tree.list.SetComputeColumnCount(true);
    for (const int width : {40, 400}) {
        tree.list.SetColumnWidth(width);
        tree.Show();
        // For 400 the division gives 0, but one column remains and is cut to the width of the
        // list.
        const int columns = std::max(1, tree.list.GetClientRect().Width() / width);
        EXPECT_EQ(tree.list.GetGeometry().GetVisibleCount(), 5 * columns) << width;
        EXPECT_LE(tree.list.GetItemRect(0).right, tree.list.GetClientRect().right) << width;
    }
}

TEST(Lists, TheCurrentRowFollowsKeysAndWheel) {
    ListTree tree(10);
    tree.Show();
    tree.list.SetFocus();
    struct {
        int key, row, first;
    } cases[] = {{native::kDown, 1, 0},   {native::kEnd, 9, 5}, {native::kDown, 9, 5}, {native::kPageUp, 4, 4},
                 {native::kPageUp, 4, 4}, {native::kUp, 3, 3},  {native::kHome, 0, 0}, {native::kRight, 0, 0}};
    // The steps build on each other: each starts at the row and view that the one before has left.
    for (const auto& [key, row, first] : cases) {
        tree.Key(key);
        EXPECT_EQ(tree.list.GetSelected(), row) << key;
        EXPECT_EQ(tree.list.GetFirstVisible(), first) << key;
    }
    // Two steps of 120 move the view by two rows, and the current row stays where it is, even out
    // of view.
    tree.root.SendSystemEvent({.kind = Kind::MouseWheel, .point = tree.InRow(1), .wheel = -240});
    YGlobalEventProcessor().ProcessPending();
    EXPECT_EQ(tree.list.GetFirstVisible(), 2);
    EXPECT_EQ(tree.list.GetSelected(), 0);
    tree.ClickRow(1);
    EXPECT_EQ(tree.list.GetSelected(), 3);
}

TEST(Lists, ManyRowsMayBeSelected) {
    ListTree tree(8, 160);
    tree.list.multiSelection = true;
    tree.Show();
    EXPECT_EQ(tree.Selected(), std::vector{0});
    struct {
        int row;
        uint8_t modifiers;
        std::vector<int> selected;
    } cases[] = {{2, 0, {2}},
                 {5, native::kShift, {2, 3, 4, 5}},
                 {0, native::kShift, {0, 1, 2}},
                 {4, native::kControl, {0, 1, 2, 4}},
                 {1, 0, {1}}};
    // These clicks build on each other too. Shift selects from the last row clicked without it, so
    // after 2 and 5 a Shift click on 0 gives 0 to 2 and drops 3 to 5. Control adds a single row,
    // and a plain click leaves just its own.
    for (const auto& [row, modifiers, selected] : cases) {
        tree.ClickRow(row, modifiers);
        EXPECT_EQ(tree.Selected(), selected) << row;
    }
    // One notification for each click; the selection of row 0 that Show brought is not counted.
    EXPECT_EQ(tree.selections, 5);
    tree.Key('A', native::kControl);
    EXPECT_EQ(tree.Selected().size(), 8u);
}

TEST(Lists, RowsAreMovedByDragging) {
    // A dragged row ends at the index to. Selected rows go together and keep their order: 1 and 3,
    // dragged by 3 to 0, give 13024567, and rows that stood apart then stand side by side.
    struct {
        bool multiSelection;
        std::vector<int> selected;
        int from, to;
        const char16_t* order;
    } cases[] = {
        {false, {}, 1, 4, u"02341567"},    {false, {}, 6, 0, u"60123457"},    {true, {1, 3}, 3, 0, u"13024567"},
        {true, {1, 3}, 1, 7, u"02456713"}, {true, {2, 3}, 2, 4, u"01452367"},
    };
    for (const auto& [multiSelection, selected, from, to, order] : cases) {
        ListTree tree(8, 160);
        tree.list.itemsMovable = true;
        tree.list.multiSelection = multiSelection;
        tree.Show();
        // A plain click first clears what Show has selected, so that the loop below adds to a
        // known start.
        tree.ClickRow(selected.empty() ? from : selected[0]);
        for (int row : selected)
            tree.list.SetItemSelected(row, true);
        tree.list.SetSelected(from);
        int ended = 0;
        tree.list.onItemsMoveEnded.AddHandler(&tree.root, [&](const YOnNotifyParams&) { ended++; });
        tree.Mouse(Kind::LeftDown, from);
        tree.Mouse(Kind::MouseMove, to);
        tree.Mouse(Kind::LeftUp, to);
        // A move after the button is released must drag nothing; otherwise order and count below
        // would differ.
        tree.Mouse(Kind::MouseMove, from);
        EXPECT_EQ(tree.Order(), order);
        EXPECT_EQ(tree.list.GetSelected(), to);
        EXPECT_EQ(ended, 1);
    }
}

TEST(Lists, ChecksAreToggledTogether) {
    ListTree tree(4);
    tree.list.itemChecks = tree.list.itemsMovable = true;
    tree.list.GetItemAt(1).SetCheck(YCheckBoxState::Grayed);
    tree.list.GetItemAt(2).isEnabled = false;
    tree.Show();
    const auto press = [&](int row) {
        const YRect box = tree.list.GetCheckBoxRect(row);
        tree.Click({box.left, box.top});
    };
    const auto checks = [&] {
        std::vector<int> states;
        for (int i = 0; i < 4; i++)
            states.push_back(static_cast<int>(tree.list.GetItemAt(i).GetCheck()));
        return states;
    };
    for (int row : {0, 1, 2})
        press(row);
    // Pressing the box already changes the mark. Moving away drags no row, and the press(3) that
    // follows changes it back, which is why row 3 ends with 0.
    tree.Send(Kind::LeftDown, tree.list.GetCheckBoxRect(3).TopLeft());
    tree.Mouse(Kind::MouseMove, 1);
    EXPECT_EQ(tree.Order(), u"0123") << "a mark drags no row";
    tree.Mouse(Kind::LeftUp, 1);
    press(3);
    // Row 0 goes on, the grayed row 1 goes off, and the disabled row 2 stays as it was.
    EXPECT_EQ(checks(), (std::vector{1, 0, 0, 0}));
    EXPECT_EQ(tree.list.GetSelected(), 0) << "a mark leaves the current row alone";
    EXPECT_EQ(tree.list.GetCursorAt(tree.list.GetCheckBoxRect(2).TopLeft()).shape, YStdCursor::No);

    tree.list.multiSelection = true;
    tree.list.SelectAllItems(true);
    // All selected rows take the new state of the pressed one and are not turned over one by one:
    // row 0 was on and stays on. The disabled row 2 is left out again.
    press(3);
    EXPECT_EQ(checks(), (std::vector{1, 1, 0, 1}));
    tree.list.SetFocus();
    tree.list.multiSelection = false;
    // Enter changes the current row, still 0, because presses on marks did not move it.
    tree.Key(native::kEnter);
    EXPECT_EQ(checks(), (std::vector{0, 1, 0, 1}));
}

TEST(Lists, EnterBelongsToWhoeverWantsIt) {
    ListTree tree(2);
    tree.Show();
    tree.list.SetFocus();
    // False means that the list has not used the key. It uses Enter once somebody listens for it.
    EXPECT_FALSE(tree.SendKey(Kind::KeyDown, native::kEnter));
    int pressed = 0;
    tree.list.onEnterPressed.AddHandler(&tree.root, [&](const YOnNotifyParams&) { pressed++; });
    EXPECT_TRUE(tree.SendKey(Kind::KeyDown, native::kEnter));
    YGlobalEventProcessor().ProcessPending();
    EXPECT_EQ(pressed, 1);
    EXPECT_FALSE(tree.SendKey(Kind::KeyDown, native::kSpace)) << "hosts start and stop by it";
}

TEST(Lists, SavedRowsAreFoundByTheirText) {
    const auto fill = [](StringList& list, std::initializer_list<const char16_t*> names) {
        list.RemoveAllItems();
        for (const char16_t* name : names)
            list.Add(YString(std::u16string_view(name)));
    };
    ListTree tree(0);
    StringList& list = tree.list;
    list.multiSelection = list.itemChecks = true;
    fill(list, {u"A", u"b", u"B", u"C"});
    tree.Show();
    list.SetItemCheck(0, YCheckBoxState::On);
    list.ClearItemStates();
    list.SetItemCheck(0, YCheckBoxState::On);
    list.SetSelected(2);
    list.SetItemSelected(2, true);
    YXMLItem state;
    EXPECT_TRUE(list.SaveState(state));
    // A and B are saved, one for its mark and one for its selection; b and C have neither.
    ASSERT_EQ(state.GetSubItems().size(), 2u);

    // B finds its exact name at 3 and passes over b at 1. A has no exact match and falls back to a
    // at 2. x was not saved, so its mark goes.
    fill(list, {u"x", u"b", u"a", u"B"});
    list.GetItemAt(0).SetCheck(YCheckBoxState::On);
    list.RestoreState(state);
    EXPECT_EQ(list.GetSelected(), 3) << "the exact name comes first";
    EXPECT_EQ(tree.Selected(), std::vector{3});
    EXPECT_EQ(list.GetItemAt(2).GetCheck(), YCheckBoxState::On) << "else the case does not matter";
    EXPECT_EQ(list.GetItemAt(0).GetCheck(), YCheckBoxState::Off);

    // A number that is no state comes out as Grayed here, and a selected name that no row has must
    // do no harm.
    state.FindSubItem(u"item")->SetAttribute(u"check", u"77");
    state.SetAttribute(u"selected", u"gone");
    list.RestoreState(state);
    EXPECT_EQ(list.GetItemAt(2).GetCheck(), YCheckBoxState::Grayed);
}

TEST(Lists, OpenAtTheCurrentRow) {
    for (const bool hasOwnHeights : {false, true}) {
        ListTree tree(50);
        if (hasOwnHeights)
            tree.list.SetItemHeight(0);
        // Chosen before Show, when the list has no places yet, so opening has to scroll to it.
        tree.list.SetSelected(30);
        tree.Show();
        EXPECT_FALSE(tree.list.GetItemRect(30).IsEmpty());
        // The last pixel of a view 100 high is 99, so the row is wholly visible.
        EXPECT_LE(tree.list.GetItemRect(30).bottom, 99);
    }
}

TEST(Lists, ComeFromLayoutDocuments) {
    YXMLItem element(u"listbox");
    element.SetAttribute(u"selected", u"2");
    element.SetAttribute(u"itemchecks", u"1");
    element.SetAttribute(u"columncount", u"0");
    // A height of -5, like a column count of 0, must still give rows that can be seen, as the last
    // line checks.
    element.SetAttribute(u"itemheight", u"-5");
    for (const char16_t* text : {u"one", u"two", u"three"})
        element.AddSubItem(u"item").SetAttribute(u"text", YString(std::u16string_view(text)));
    // 5 is 101 in binary and its lowest two bits are 01, which is On; 2 is 10, which is Grayed. A
    // row without a box keeps its state all the same.
    element.GetSubItems()[0]->SetAttribute(u"check", u"5");
    element.GetSubItems()[1]->SetAttribute(u"check", u"2");
    element.GetSubItems()[1]->SetAttribute(u"hascheckbox", u"0");
    TestTree tree({100, 100});
    YListBox& list = tree.root.AddChild<YListBox>();
    list.LoadFromXml(element);
    tree.root.SetClientControl(&list);
    tree.Show();
    EXPECT_EQ(list.GetCurrentItemText(), u"three");
    EXPECT_EQ(list.GetItemAt(0).GetCheck(), YCheckBoxState::On) << "the lowest two bits";
    EXPECT_EQ(list.GetItemAt(1).GetCheck(), YCheckBoxState::Grayed);
    EXPECT_FALSE(list.GetItemAt(1).hasCheckBox);
    EXPECT_FALSE(list.GetItemRect(2).IsEmpty());
}
