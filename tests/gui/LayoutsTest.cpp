/*
 * Checks to the pixel where layouts put their controls. A test adds controls of known size to the
 * root of a TestTree, hands them to layouts, calls Show and compares PlaceOf, which gives left,
 * top, right and bottom; the last two are the last pixels inside, so 10 pixels from 0 read as 0 to
 * 9. Bands and grids leave 4 pixels between neighbours in these cases. The order in which layouts
 * are added counts, since a band takes its part from what earlier ones have left.
 */
#include "controls/YLayoutClient.h"
#include "controls/YLayoutCorner.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutOccupyBorder.h"
#include "controls/YLayoutSwitch.h"
#include "controls/YPanel.h"
#include "gui/TestTree.h"

namespace {

// Like a text of 1000 square pixels.
struct PlasticControl : YControl {
    explicit PlasticControl(YControl* parent, YString name = {}) : YControl(parent, std::move(name)) {
        placing.isPlastic = true;
    }
    // Gives the same area for both axes, so the axis is not needed: 100 wide asks for 10 high, 50
    // wide for 20. The max keeps a length of 0 from dividing by zero.
    int ComputePlasticSize(YAxis, int otherLength) override { return 1000 / std::max(1, otherLength); }
};

}  // namespace

TEST(Layouts, WeightsShareWhatFixedControlsLeave) {
    // Gaps and fixed controls come off first, then the weights share the rest. For 1, 1, 1 two
    // gaps leave 92 pixels, given out as 30, 31 and 31, so none is lost. For 1 and 3 there are 96,
    // hence 24 and 72. For 100, 0, 0 it is 100 - 8 - 40 = 52.
    const struct {
        std::vector<int> weights;  // 0: 20 pixels
        std::vector<std::string> places;
    } cases[] = {
        {{0, 100}, {"0 0 99 19", "0 24 99 99"}},
        {{1, 1, 1}, {"0 0 99 29", "0 34 99 64", "0 69 99 99"}},
        {{1, 3}, {"0 0 99 23", "0 28 99 99"}},
        {{100, 0, 0}, {"0 0 99 51", "0 56 99 75", "0 80 99 99"}},
    };
    for (const auto& [weights, places] : cases) {
        TestTree tree({100, 100});
        auto& column = tree.root.AddLayout<YLayoutVertical>();
        for (const int weight : weights) {
            YControl& control = AddFixed(tree.root, {}, {10, 20});
            column.Add(control);
            // The width has weight 100 throughout, which is why all places reach from 0 to 99
            // across.
            control.placing.ratio = {100, weight};
        }
        tree.Show();
        for (size_t i = 0; i < places.size(); i++)
            EXPECT_EQ(PlaceOf(*tree.root.GetChildren()[i]), places[i]);
    }
}

TEST(Layouts, BandsAreTakenFromTheOutermostInwards) {
    TestTree tree({100, 100});
    YControl& top = AddFixed(tree.root, u"top", {30, 10});
    YControl& left = AddFixed(tree.root, u"left", {20, 10});
    YControl& right = AddFixed(tree.root, u"right", {15, 10});
    YControl& bottom = AddFixed(tree.root, u"bottom", {30, 12});
    YControl& hidden = AddFixed(tree.root, u"hidden", {30, 30});
    YControl& client = AddFixed(tree.root, u"client", {5, 5});
    tree.root.AddLayout<YLayoutTop>().Add(top);
    // A hidden control takes neither room nor a gap. If it did, left would start at 14 + 30 + 4 =
    // 48 instead of 14.
    tree.root.AddLayout<YLayoutTop>().Add(hidden);
    tree.root.AddLayout<YLayoutLeft>().Add(left);
    tree.root.AddLayout<YLayoutRight>().Add(right);
    tree.root.AddLayout<YLayoutBottom>().Add(bottom);
    tree.root.SetClientControl(&client);
    // Lets the client grow beyond its 5 by 5 into what the bands leave: from 19 + 5 = 24 on the
    // left to 85 - 5 = 80 on the right.
    client.placing.ratio = {100, 100};
    hidden.SetVisible(false);
    tree.Show();
    EXPECT_EQ(PlaceOf(top), "0 0 29 9");
    EXPECT_EQ(PlaceOf(left), "0 14 19 23");
    EXPECT_EQ(PlaceOf(right), "85 14 99 23");
    EXPECT_EQ(PlaceOf(bottom), "24 88 53 99");
    EXPECT_EQ(PlaceOf(client), "24 14 80 83");
}

TEST(Layouts, AWindowIsAsLargeAsItsContentNeeds) {
    // No size is given, so Show has to find it from the content.
    TestTree tree;
    YControl& panel = tree.root.AddChild<YPanel>(u"panel");
    tree.root.SetClientControl(&panel);
    auto& grid = panel.AddLayout<YLayoutGrid>(2);
    grid.Add(AddFixed(panel, {}, {30, 10}));
    grid.Add(AddFixed(panel, {}, {20, 12}));
    grid.Add(AddFixed(panel, {}, {10, 10}));
    grid.Add(AddFixed(panel, {}, {40, 10}));
    tree.Show();
    const int border = 2 * PlainStyle::kBorder;
    // A column is as wide as its widest cell, here 30 and 40, and a row as high as its highest,
    // here 12 and 10.
    EXPECT_EQ(tree.root.GetSize(), (YSize{30 + 4 + 40 + border, 12 + 4 + 10 + border}));
    EXPECT_FALSE(tree.root.GetWindowRecord().resizable.Any());
    // The fourth cell starts at 30 + 4 across and 12 + 4 down, both moved by 2 pixels of the
    // panel's border.
    EXPECT_EQ(PlaceOf(*panel.GetChildren()[3]), "36 18 75 27");
}

TEST(Layouts, GridColumnsFollowWidthsWeightsAndSpans) {
    const struct {
        const char* what;
        int columns;
        // Columns this far apart get the same width; 0 means no groups. In the last case columns 1
        // and 3 both become 30 and columns 2 and 4 both 20. With three gaps that makes 112, more
        // than the 104 of the root, and the grid runs over its edge.
        int group;
        struct Cell {
            int width;
            int weight = 0;
            int span = 1;
        };
        std::vector<Cell> cells;
        std::vector<std::string> places;
    } cases[] = {
        {"weights 1 and 3", 2, 0, {{0, 1}, {0, 3}}, {"0 0 24 9", "29 0 103 9"}},
        {"the second one after a spanning one stands in column 3",
         3,
         0,
         {{30, 0, 2}, {10}},
         {"0 0 29 9", "94 0 103 9"}},
        {"columns grow for what spans them", 2, 0, {{20}, {10}, {60, 0, 2}}, {"0 0 19 9", "39 0 48 9"}},
        {"a fixed column keeps its width", 2, 0, {{20}, {0, 1}}, {"0 0 19 9", "24 0 103 9"}},
        {"groups of two columns are alike",
         4,
         2,
         {{0, 1}, {20}, {30}, {20}},
         {"0 0 29 9", "34 0 53 9", "58 0 87 9", "92 0 111 9"}},
    };
    for (const auto& test : cases) {
        // 104 is 100 and one gap, so weights 1 and 3 come out as 25 and 75.
        TestTree tree({104, 100});
        auto& grid = tree.root.AddLayout<YLayoutGrid>(test.columns);
        grid.columnGroup = test.group;
        for (const auto& cell : test.cells) {
            YControl& control = AddFixed(tree.root, {}, {cell.width, 10});
            grid.Add(control, cell.span);
            control.placing.ratio.width = cell.weight;
        }
        tree.Show();
        for (size_t i = 0; i < test.places.size(); i++)
            EXPECT_EQ(PlaceOf(*tree.root.GetChildren()[i]), test.places[i]) << test.what;
    }
}

TEST(Layouts, AGridGrowsAndShrinksWithItsControls) {
    TestTree tree({100, 100});
    auto& grid = tree.root.AddLayout<YLayoutGrid>(2);
    for (int i = 0; i < 5; i++)
        grid.Add(AddFixed(tree.root, {}, {10, 10}));
    EXPECT_EQ(grid.GetRowCount(), 3);
    // The fifth control was alone in row 3, so the row goes with it.
    tree.root.DeleteChild(*tree.root.GetChildren()[4]);
    EXPECT_EQ(grid.GetRowCount(), 2);
    grid.SetColumnCount(40);
    // Four controls stand in two rows of two. With one column left, the second of each row loses
    // its place: it stays a child of the root but has no layout, so Remove throws for it, and Show
    // must cope with it.
    grid.SetColumnCount(1);
    EXPECT_EQ(tree.root.GetChildren()[1]->GetLayout(), nullptr);
    EXPECT_THROW(grid.Remove(*tree.root.GetChildren()[1]), YException);
    tree.Show();
}

TEST(Layouts, AGridHasRoomForANewControlAfterOneWasDeleted) {
    for (const bool isWide : {false, true}) {
        TestTree tree({100, 100});
        auto& grid = tree.root.AddLayout<YLayoutGrid>(2);
        const auto add = [&](int columns) -> YControl& {
            YControl& control = AddFixed(tree.root, {}, {10, 10});
            grid.Add(control, columns);
            return control;
        };
        // Either way the first row is full, with one control across both columns or with two
        // beside each other.
        isWide ? add(2) : (add(1), add(1));
        tree.root.DeleteChild(add(1));  // alone in its row
        YControl& added = add(1);
        tree.Show();
        // The new control takes over the emptied row and does not start a third one.
        EXPECT_EQ(grid.GetRowCount(), 2);
        EXPECT_EQ(PlaceOf(added), "0 14 9 23") << isWide;
        for (const auto& child : tree.root.GetChildren())
            EXPECT_TRUE(child->GetLayout());
    }
}

TEST(Layouts, AGridLeavesCellsAndRowsEmptyWhereItIsTold) {
    TestTree tree({100, 100});
    auto& grid = tree.root.AddLayout<YLayoutGrid>(2);
    grid.Add(AddFixed(tree.root, {}, {10, 10}));
    // NextCell returns the column, counted from 1, of the cell it leaves empty: column 2 of row 1,
    // then column 1 of row 2. So second lands in column 2 of row 2.
    EXPECT_EQ(grid.NextCell(), 2);
    EXPECT_EQ(grid.NextCell(), 1);
    YControl& second = AddFixed(tree.root, {}, {10, 10});
    grid.Add(second);
    grid.Add(AddFixed(tree.root, {}, {10, 10}));
    grid.AddRow();  // in place of the cell beside
    YControl& last = AddFixed(tree.root, {}, {10, 10});
    grid.Add(last);
    // Rows are 14 pixels apart, 10 and the gap, so row 4 starts at 42.
    EXPECT_EQ(grid.GetRowCount(), 4);
    tree.Show();
    EXPECT_EQ(PlaceOf(second), "14 14 23 23");
    EXPECT_EQ(PlaceOf(last), "0 42 9 51");
}

TEST(Layouts, BandsThatMeetKeepTheirDistance) {
    TestTree tree;
    YControl& row = AddFixed(tree.root, {}, {20, 10});
    YControl& last = AddFixed(tree.root, {}, {20, 10});
    // The bottom band is added before the grid, yet a window fitted to both keeps the gap: 10 + 4
    // + 10 = 24 pixels high.
    tree.root.AddLayout<YLayoutBottom>().Add(last);
    tree.root.AddLayout<YLayoutGrid>(1).Add(row);
    tree.Show();
    EXPECT_EQ(PlaceOf(row), "0 0 19 9");
    EXPECT_EQ(PlaceOf(last), "0 14 19 23");
}

TEST(Layouts, AControlMovesWithinItsGrid) {
    TestTree tree({100, 100});
    auto& grid = tree.root.AddLayout<YLayoutGrid>(2);
    grid.Add(AddFixed(tree.root, {}, {10, 10}));
    grid.SkipCells(1);
    YControl& moving = AddFixed(tree.root, {}, {10, 10});
    grid.Add(moving);
    // Cells are counted from 0 here, so this is the second column of the second row. The control
    // leaves its old cell in the first column, and the number of rows stays 2.
    grid.SetCell(1, 1, moving);
    tree.Show();
    EXPECT_EQ(grid.GetRowCount(), 2);
    EXPECT_EQ(PlaceOf(moving), "14 14 23 23");
}

TEST(Layouts, RowsOfDifferentNeedsShareTheHeight) {
    TestTree tree;
    auto& grid = tree.root.AddLayout<YLayoutGrid>(1);
    grid.fillsHeight = true;
    for (const int height : {10, 40, 10}) {
        YControl& row = AddFixed(tree.root, {}, {10, height});
        grid.Add(row);
        row.placing.ratio = {100, 100};
    }
    tree.Show();
    EXPECT_EQ(PlaceOf(*tree.root.GetChildren()[1]), "0 14 9 53");
    // Two gaps leave 96, which would be 32 for each row. The middle one needs 40 and keeps it, and
    // the others share the remaining 56 as 28 and 28.
    tree.root.SetSize({10, 104});
    EXPECT_EQ(PlaceOf(*tree.root.GetChildren()[0]), "0 0 9 27");
    EXPECT_EQ(PlaceOf(*tree.root.GetChildren()[1]), "0 32 9 71") << "it has enough";
}

TEST(Layouts, AMenuGetsSmallerAgain) {
    for (const bool isExact : {false, true}) {
        TestTree tree;
        // Its content can change after it has been shown, as a menu's does.
        struct Rows : YControl {
            using YControl::YControl;
            YSize MeasureContent() override { return {50, 10 * count}; }
            YAxes GetAdaptFlags() const override { return {true, true}; }
            int count = 10;
        };
        Rows& rows = tree.root.AddChild<Rows>();
        tree.root.SetClientControl(&rows);
        tree.root.placing.exactSize = isExact;
        tree.Show();
        rows.count = 3;
        tree.root.InvalidateMinimalSizes();
        // After the change 3 rows need 30 pixels. The root goes down to that if exactSize is set,
        // and otherwise keeps the 100 it has.
        EXPECT_EQ(tree.root.GetSize().height, isExact ? 30 : 100);
    }
}

TEST(Layouts, WrappedTextIsAsHighAsItsWidthAsks) {
    TestTree tree({100, 200});
    YControl& top = tree.root.AddChild<PlasticControl>(u"top");
    tree.root.AddLayout<YLayoutTop>().Add(top);
    YControl& cell = tree.root.AddChild<PlasticControl>(u"cell");
    auto& grid = tree.root.AddLayout<YLayoutGrid>(2);
    grid.Add(cell);
    YControl& below = AddFixed(tree.root, u"below", {50, 10});
    // Puts below under cell, in the same column. Its fixed width of 50 makes the column 50 wide,
    // and that width decides how high cell becomes.
    grid.SkipCells(1);
    grid.Add(below);
    tree.Show();
    EXPECT_EQ(PlaceOf(top), "0 0 99 9");
    EXPECT_EQ(PlaceOf(cell), "0 14 49 33") << "1000 / 50";
    EXPECT_EQ(PlaceOf(below), "0 38 49 47");
}

TEST(Layouts, ASwitchShowsOneOfItsControls) {
    TestTree tree({100, 100});
    auto& pages = tree.root.AddLayout<YLayoutSwitch>();
    YControl& first = tree.root.AddChild<YControl>(u"first");
    YControl& second = tree.root.AddChild<YControl>(u"second");
    pages.Add(first);
    pages.Add(second);
    tree.Show();
    pages.ShowOnly(&second);
    EXPECT_FALSE(first.IsVisible());
    EXPECT_EQ(PlaceOf(second), "0 0 99 99");
    EXPECT_EQ(tree.Repaint().back(), u"second");
    // With nullptr no control of the switch stays visible.
    pages.ShowOnly(nullptr);
    EXPECT_FALSE(second.IsVisible());
}

TEST(Layouts, ScrollBarsStandAroundWhatTheyScroll) {
    TestTree tree({100, 100});
    auto& frame = tree.root.AddLayout<YLayoutCorner>();
    YControl& vertical = AddFixed(tree.root, u"vertical", {10, 10});
    YControl& horizontal = AddFixed(tree.root, u"horizontal", {10, 12});
    YControl& content = tree.root.AddChild<YControl>(u"content");
    frame.AddToEdge(YSide::Right, vertical);
    frame.AddToEdge(YSide::Bottom, horizontal);
    // Each bar grows along its own direction and keeps its 10 or 12 pixels across.
    vertical.placing.ratio.height = horizontal.placing.ratio.width = 100;
    tree.root.SetClientControl(&content);
    tree.Show();
    EXPECT_EQ(PlaceOf(vertical), "86 0 95 83");
    // Ends at 85, right before the vertical bar at 86, so the two don't cover each other in the
    // corner.
    EXPECT_EQ(PlaceOf(horizontal), "0 86 85 97");
    EXPECT_EQ(PlaceOf(content), "0 0 81 79");
}

TEST(Layouts, AMarginStaysFree) {
    TestTree tree({100, 100});
    // The numbers are left, top, right and bottom: the client ends at 100 - 3 - 1 = 96 across and
    // 100 - 4 - 1 = 95 down. This layout just takes room, so adding a control to it throws.
    auto& margin = tree.root.AddLayout<YLayoutOccupyBorder>(1, 2, 3, 4);
    YControl& client = tree.root.AddChild<YControl>(u"client");
    tree.root.SetClientControl(&client);
    EXPECT_THROW(margin.Add(client), YException);
    tree.Show();
    EXPECT_EQ(PlaceOf(client), "1 2 96 95");
}

TEST(Layouts, ACollapsedPanelShowsItsCaptionOnly) {
    TestTree tree({100, 100});
    auto& vertical = tree.root.AddLayout<YLayoutVertical>();
    YControl& panel = tree.root.AddChild<YPanel>(u"panel");
    YControl& rest = tree.root.AddChild<YPanel>(u"rest");
    panel.SetCaption(u"Panel", YCaptionType::Normal);
    vertical.Add(panel);
    vertical.Add(rest);
    tree.Show();
    EXPECT_EQ(PlaceOf(panel), "0 0 99 47");
    // The places are compared without another Show, so collapsing has to lay out again at once.
    // Open, the two panels share 96 pixels as 48 each; collapsed, the first keeps 10 and the rest
    // gets 86.
    panel.SetCollapsed(true);
    EXPECT_EQ(PlaceOf(panel), "0 0 99 9");
    EXPECT_EQ(PlaceOf(rest), "0 14 99 99");
    panel.SetCollapsed(false);
    EXPECT_EQ(PlaceOf(panel), "0 0 99 47");
}
