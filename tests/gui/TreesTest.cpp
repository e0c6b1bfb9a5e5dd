/*
 * Tests the tree control: which items have rows, how the view and the selection follow changes,
 * keys and clicks, stored state, and items that are listed late. Trees are built from indented
 * lines, or from items that make their children when opened, and the outcome is read as texts of
 * rows, of the selected item and of the top row. Selection changes are counted as notifications,
 * which arrive when pending events are processed.
 */
#include "controls/YScrollBar.h"
#include "gui/TestTree.h"
#include "io/YMemoryStream.h"
#include "lists/YTreeControl.h"
#include "platform/window/Keys.h"

using Kind = YSystemEvent::Kind;

namespace {

// Items by their texts, with one blank for each level: {"a", " b", "  c", " d"}.
std::unique_ptr<YTreeControlItem> MakeItems(const std::vector<std::string>& lines) {
    const auto make = [](const std::string& text) {
        return std::make_unique<YTreeControlItem>(YContentDataRef::FromText(YString(text)));
    };
    auto root = make(lines.front());
    // Holds the last item of each level, so the parent of a line at level n is path[n - 1]. In the
    // example, "  c" finds a and b in it, and " d" cuts it back to a. A line must have at least
    // one blank and be at most one level deeper than the line before, or its parent would be
    // missing.
    std::vector<YTreeItem*> path{root.get()};
    for (size_t i = 1; i < lines.size(); i++) {
        const size_t level = lines[i].find_first_not_of(' ');
        path.resize(level);
        path.push_back(&path.back()->AddItem(make(lines[i].substr(level))));
    }
    return root;
}

// Gives 1 + branches * (1 + leaves) lines, thus 13 for three branches with three leaves. The name
// of a leaf contains that of its branch, as in "1.2".
std::vector<std::string> Branches(int branches, int leaves) {
    std::vector<std::string> lines = {"root"};
    for (int i = 0; i < branches; i++) {
        lines.push_back(" " + std::to_string(i));
        for (int j = 0; j < leaves; j++)
            lines.push_back("  " + std::to_string(i) + "." + std::to_string(j));
    }
    return lines;
}

// A tree that fills a window.
struct TreeWindow : TestTree {
    // At the default height of 100 five rows are in view, on which the expected top rows in the
    // tests depend.
    explicit TreeWindow(const std::vector<std::string>& lines, int height = 100) : TestTree({200, height}) {
        root.SetClientControl(&tree);
        tree.SetRoot(MakeItems(lines));
        tree.onSelectionChanged.AddHandler(&root, [this](const YOnNotifyParams&) { selections++; });
    }
    // The path begins below the root, whose own text is not part of it. The item must exist.
    YTreeItem& Find(std::initializer_list<YString> path) {
        return *tree.GetRoot()->FindItem(std::vector<YString>(path));
    }
    // Processes the pending events too, so that selections is up to date afterwards.
    void Key(int key) {
        SendKey(Kind::KeyDown, key);
        SendKey(Kind::KeyUp, key);
        YGlobalEventProcessor().ProcessPending();
    }
    YString Selected() const { return tree.GetSelected() ? tree.GetSelected()->GetText() : YString(); }
    YString Top() const { return tree.GetFirstVisible() ? tree.GetFirstVisible()->GetText() : YString(); }
    YString Rows() const {
        YString rows;
        for (int i = 0; i < tree.GetRowCount(); i++)
            rows.Append(i ? u" " : u"").Append(tree.GetItemAtRow(i)->GetText());
        return rows;
    }

    YTreeControl& tree = root.AddChild<YTreeControl>(u"tree");
    int selections = 0;
};

// A folder whose content changes on the disk.
struct LateItem : YTreeItem {
    explicit LateItem(YString name, int* lists) : YTreeItem(true), name(std::move(name)), lists(lists) {
        isOpen = false;
    }
    YString GetText() const override { return name; }
    YContentDataRef GetContent(const YControl&) const override { return YContentDataRef::FromText(name); }
    // Claims children until it has been listed, since nothing is known before; otherwise there
    // would be no way to open it.
    bool HasChildren() const override { return !IsListed() || YTreeItem::HasChildren(); }
    // Adds three children named after their parent and a digit, down to level 3: x, x2, x20, x200.
    // An item at level 3 is listed as well but stays empty. The counter is shared by the whole
    // tree.
    void List() override {
        ++*lists;
        for (int i = 0; i < 3 && GetLevel() < 3; i++)
            AddItem(std::make_unique<LateItem>(name + YString::FromInteger(i), lists));
    }
    YString name;
    int* lists;
};

}  // namespace

TEST(Trees, GiveARowToEachItemBelowOpenOnes) {
    TreeWindow window({"r", " a", "  b", "   c", "  d", " e"});
    window.Show();
    EXPECT_EQ(window.Rows(), u"r a b c d e");
    // Closing b takes away the row of c, but not that of d, which is a child of a.
    window.tree.SetOpen(window.Find({u"a", u"b"}), false);
    EXPECT_EQ(window.Rows(), u"r a b d e");
    window.tree.SetOpen(window.Find({u"a"}), false);
    EXPECT_EQ(window.Rows(), u"r a e");
    // A plain flag, so the rows are the old ones until Actualise.
    window.tree.showsRoot = false;
    window.tree.Actualise();
    EXPECT_EQ(window.Rows(), u"a e");
    // With the root hidden, rows count from its first child. An item in a closed branch has no
    // row, which -1 tells.
    EXPECT_EQ(window.tree.GetRowOf(&window.Find({u"e"})), 1);
    EXPECT_EQ(window.tree.GetRowOf(&window.Find({u"a", u"d"})), -1);
    // Opens the closed items above c, here a and b, to give it a row.
    window.tree.EnsureVisible(window.Find({u"a", u"b", u"c"}));
    EXPECT_EQ(window.Rows(), u"a b c d e");
}

TEST(Trees, OpeningShowsAsManyChildrenAsFit) {
    TreeWindow window(Branches(6, 3));
    window.Show();
    for (const auto& branch : window.tree.GetRoot()->GetChildren())
        window.tree.SetOpen(*branch, false);
    window.tree.SetFirstVisible(*window.tree.GetRoot());
    // In view were root, 0, 1, 2 and 3. Branch 3 and its three children need four of the five
    // rows, so the view moves down just far enough to leave 2 on top.
    window.tree.SetOpen(window.Find({u"3"}), true);  // was in the last row
    EXPECT_EQ(window.Top(), u"2");
    // Makes 23 children, more than fit. The view then stops at the opened item instead of
    // scrolling it out.
    window.tree.ChangeItems(window.Find({u"4"}), [&] {
        for (int i = 0; i < 20; i++)
            window.Find({u"4"}).AddItem(MakeItems({"new"}));
    });
    window.tree.SetOpen(window.Find({u"4"}), true);
    EXPECT_EQ(window.Top(), u"4");  // stays in view itself
}

TEST(Trees, ClosingKeepsSelectionAndViewOutsideTheBranch) {
    TreeWindow window(Branches(2, 20));
    window.Show();
    window.tree.SetSelected(&window.Find({u"1", u"1.15"}));
    window.tree.EnsureVisible(window.Find({u"1", u"1.15"}));
    // Leaves 23 rows, with the closed branch as the last. The five at the end are 0.16 to 0.19 and
    // 1, and the selection moves up to the branch itself.
    window.tree.SetOpen(window.Find({u"1"}), false);
    EXPECT_EQ(window.Selected(), u"1");
    EXPECT_EQ(window.Top(), u"0.16");  // the last page is full
    EXPECT_EQ(window.selections, 0);

    // The selection of a removed item passes to the sibling before it, then to the parent, and
    // after the root there is none.
    window.tree.RemoveItem(window.Find({u"1"}), true);
    YGlobalEventProcessor().ProcessPending();
    EXPECT_EQ(window.Selected(), u"0");
    EXPECT_EQ(window.selections, 1);
    window.tree.RemoveItem(window.Find({u"0"}));
    EXPECT_EQ(window.Selected(), u"root");
    window.tree.RemoveItem(*window.tree.GetRoot());
    EXPECT_EQ(window.Rows(), u"");
    // Keys and painting must also work when the tree has no items left.
    window.Key(native::kDown);
    window.Repaint();
}

TEST(Trees, KeysMoveTheSelection) {
    TreeWindow window(Branches(3, 3));  // 13 rows, 5 in view
    window.Show();
    window.tree.SetFocus();
    // The cases build on each other. A page is five rows: from 0 in row 1 the selection goes to
    // 1.0 in row 6, and the view moves until that is its last row, with 0.0 on top. Moves past
    // either end stop there, and Left on the root does not close it.
    struct {
        int key;
        const char16_t *selected, *top;
    } cases[] = {
        {native::kDown, u"0", u"root"},      {native::kPageDown, u"1.0", u"0.0"}, {native::kPageDown, u"2.1", u"1.1"},
        {native::kPageDown, u"2.2", u"1.2"}, {native::kUp, u"2.1", u"1.2"},       {native::kPageUp, u"1.0", u"1.0"},
        {native::kEnd, u"2.2", u"1.2"},      {native::kHome, u"root", u"root"},   {native::kUp, u"root", u"root"},
        {native::kLeft, u"root", u"root"},
    };
    for (const auto& [key, selected, top] : cases) {
        window.Key(key);
        EXPECT_EQ(window.Selected(), selected) << key;
        EXPECT_EQ(window.Top(), top) << key;
    }
    // Enter closes the open root, and Space opens it again, as there are no check boxes to switch
    // here.
    window.Key(native::kEnter);
    EXPECT_EQ(window.Rows(), u"root");
    window.Key(native::kSpace);
    EXPECT_EQ(window.tree.GetRowCount(), 13);
}

TEST(Trees, ClicksActOnBoxesAndRows) {
    TreeWindow window({"r", " a", "  b", " c"});
    window.tree.itemChecks = true;
    window.Show();
    // Takes x within the tree and a row counted from the top of the view, and adds the place of
    // the tree in the window.
    const auto press = [&](Kind kind, int x, int row) {
        window.Send(kind, YPoint{x, row * PlainStyle::kRow + 10} + window.tree.GetWindowPosition());
        YGlobalEventProcessor().ProcessPending();
    };
    const int left = window.tree.GetClientRect().left;
    // Each level indents by 14 after a margin of 2. The box of "a" lies in the first step and its
    // check mark in the second, and neither changes the selection.
    press(Kind::LeftDown, left + 2 + 14 + 5, 1);  // the box on the line beside "a"
    EXPECT_EQ(window.Rows(), u"r a c");
    EXPECT_EQ(window.Selected(), u"r");
    press(Kind::LeftDown, left + 2 + 28 + 3, 1);  // its mark
    EXPECT_EQ(window.Find({u"a"}).check, YCheckBoxState::On);
    EXPECT_EQ(window.Selected(), u"r");
    press(Kind::LeftDown, left + 80, 1);
    EXPECT_EQ(window.Selected(), u"a");
    press(Kind::LeftDoubleClick, left + 80, 1);
    EXPECT_EQ(window.Rows(), u"r a b c");
    press(Kind::LeftDown, left + 80, 4);  // below the last row
    EXPECT_EQ(window.Selected(), u"a");
    press(Kind::LeftDown, left + 80, 2);
    window.selections = 0;
    // Closing by a click moves the selection from b to a and notifies, unlike the closing by code
    // in the test above. The counter was reset after b was selected, so it counts this change
    // alone.
    press(Kind::LeftDown, left + 2 + 14 + 5, 1);  // hides what is selected
    EXPECT_EQ(window.Selected(), u"a");
    EXPECT_EQ(window.selections, 1) << "what stands beside the tree follows";
    // Space would switch the mark of the selected item, but a disabled one keeps it.
    window.Find({u"a"}).isEnabled = false;
    window.Key(native::kSpace);
    EXPECT_EQ(window.Find({u"a"}).check, YCheckBoxState::On);
}

TEST(Trees, StateFindsItsItemsAgain) {
    const std::vector<std::string> lines = {"r", " a", "  b", "  B", " c", "  d", "   e", " f"};
    YXMLItem state;
    TreeWindow before(lines);
    before.tree.itemChecks = true;
    before.Show();
    before.tree.SetOpen(before.Find({u"a"}), false);
    before.tree.ToggleCheck(before.Find({u"a", u"B"}));
    before.tree.SetSelected(&before.Find({u"c", u"d"}));
    before.tree.SaveState(state);

    // The same items in another order, with a new one among them. State is matched by the texts
    // along the path and not by place, and "b" and "B" are different items.
    TreeWindow after({"r", " f", " c", "  x", "  d", "   e", " a", "  b", "  B"});
    after.tree.itemChecks = true;
    after.tree.RestoreState(state);
    after.Show();
    EXPECT_EQ(after.Rows(), u"r f c x d e a");
    EXPECT_EQ(after.Selected(), u"d");
    EXPECT_EQ(after.Find({u"a", u"B"}).check, YCheckBoxState::On);
    EXPECT_EQ(after.Find({u"a", u"b"}).check, YCheckBoxState::Off);

    // With d gone, the selection falls to the nearest item of its path that still exists.
    TreeWindow smaller({"r", " c", "  x"});  // what was selected is gone
    smaller.tree.RestoreState(state);
    smaller.Show();
    EXPECT_EQ(smaller.Selected(), u"c");
}

TEST(Trees, ListWhatIsOpenOnly) {
    int lists = 0;
    TestTree window({200, 400});
    auto& tree = window.root.AddChild<YTreeControlT<LateItem>>(u"tree");
    window.root.SetClientControl(&tree);
    LateItem& root = tree.SetRoot(std::make_unique<LateItem>(u"x", &lists));
    window.Show();
    // Showing the closed root asks for no children.
    EXPECT_EQ(lists, 0);
    tree.SetOpen(root, true);
    YTreeItem& last = *root.GetChildren().back();
    tree.SetOpen(last, true);
    tree.SetSelected(static_cast<LateItem*>(last.GetChildren().front().get()));
    EXPECT_EQ(lists, 2);
    // The root, its three children, and the three of x2, which is the last of them.
    EXPECT_EQ(tree.GetRowCount(), 7);

    YXMLItem state;
    tree.SaveState(state);
    // Saving must not list further items, as this could mean reading the whole tree.
    EXPECT_EQ(lists, 2);
    // Closing discards the children, so the reference last is not valid from here on. The
    // selection moves up to the root in time.
    tree.SetOpen(root, false);  // all of it goes
    EXPECT_EQ(tree.GetSelected(), &root);
    EXPECT_FALSE(root.IsListed());
    window.Repaint();
    // Lists the opened items again and finds the selection by its texts, though all items below
    // the root are new objects.
    tree.RestoreState(state);
    EXPECT_EQ(tree.GetRowCount(), 7);
    EXPECT_EQ(tree.GetSelected()->GetText(), u"x20");

    // FindItem lists x20 on its way, which was not open. x200 turns out empty when it is opened,
    // so it stays closed and no longer claims children.
    YTreeItem& empty = *root.FindItem(std::vector<YString>{u"x2", u"x20", u"x200"});
    tree.SetOpen(empty, true);
    EXPECT_FALSE(empty.isOpen);
    EXPECT_FALSE(empty.HasChildren());
}

TEST(Trees, TellNothingOfItemsThatHaveGoneMeanwhile) {
    int lists = 0;
    TestTree window({200, 400});
    auto& tree = window.root.AddChild<YTreeControlT<LateItem>>(u"tree");
    window.root.SetClientControl(&tree);
    LateItem& root = tree.SetRoot(std::make_unique<LateItem>(u"x", &lists));
    window.Show();
    std::vector<YString> told;
    // Events are delivered later than the change. That of x0 is still waiting when closing the
    // root discards the item, so it must be dropped; x is told once for its opening and closing
    // together.
    tree.onItemOpenChanged.AddHandler(
        &window.root, [&](const YOnItemParams<YTreeItem*>& changed) { told.push_back(changed.item->GetText()); });
    tree.SetOpen(root, true);
    tree.SetOpen(*root.GetChildren().front(), true);
    tree.SetOpen(root, false);  // all of it goes
    YGlobalEventProcessor().ProcessPending();
    EXPECT_EQ(told, std::vector<YString>{u"x"});
}

TEST(Trees, DocumentsHoldTheirItems) {
    YXMLItem element;
    // The root is hidden and marked as closed, yet its children have rows, since nobody could open
    // it. Two items are marked as selected, and the later one, b, wins.
    const std::string_view text =
        R"(<treecontrol showroot="0" itemchecks="1"><item text="r" open="0"><item text="a" check="2" selected="1"/>)"
        R"(<item text="b" hascheckbox="0" enabled="0" selected="1"><item text="c"/></item></item></treecontrol>)";
    YMemoryStream stream(std::as_bytes(std::span(text)));
    element.Load(stream);
    TreeWindow window({"old"});
    // Replaces the item that the tree had before.
    window.tree.LoadFromXml(element);
    window.Show();
    EXPECT_EQ(window.Rows(), u"a b c");
    EXPECT_EQ(window.Selected(), u"b");
    EXPECT_EQ(window.Find({u"a"}).check, YCheckBoxState::Grayed);
    EXPECT_FALSE(window.Find({u"b"}).hasCheckBox);
    EXPECT_FALSE(window.Find({u"b"}).isEnabled);
}
