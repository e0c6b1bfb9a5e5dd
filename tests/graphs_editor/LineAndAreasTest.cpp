/*
 * Checks two kinds of graph in a small editor: a vertical line that the mouse drags and that
 * writes into a variable of the caller, and coloured areas laid out in rows. GraphTree shows a
 * single graph in a plot of known size, so tests can name pixels relative to its corner and read
 * back colours. The graph is declared before the tree and outlives it. Both graphs work with
 * logarithms of base 10.
 */
#include <cmath>

#include "graphs/editor/YAreasGraphT.h"
#include "graphs/editor/YGraphEditor.h"
#include "graphs/editor/YLineGraphVertical.h"
#include "gui/TestTree.h"
#include "io/YUnitValues.h"

using Kind = YSystemEvent::Kind;

namespace {

// About 1.301 and 4.301, three decades apart, so 200 lies at one third of the width and 2000 at
// two thirds.
const double kLowest = std::log10(20.0), kHighest = std::log10(20000.0);

// One graph in an editor without labels and zoomers; the plot is 101 x 101 pixels large and begins at (10, 10).
struct GraphTree : TestTree {
    explicit GraphTree(YGraph& graph) : TestTree({121, 121}), editor(root.AddChild<YGraphEditor>(u"editor")) {
        editor.xAxis.hasLabels = editor.yAxis.hasLabels = false;
        editor.SetZoomable({});
        root.SetClientControl(&editor);
        editor.AddGraph(graph);
        Show();
    }
    // The plot is relative to the editor, while events and pixels are relative to the window,
    // hence the sum.
    YPoint Corner() const { return editor.GetWindowPosition() + editor.GetPlot().TopLeft(); }

    YGraphEditor& editor;
};

YColor GetColorAt(const GraphTree& tree, int x, int y) {
    const YPoint place = tree.Corner() + YPoint{x, y};
    return tree.At(place.x, place.y);
}

}  // namespace

TEST(LineGraph, IsGrabbedNearbyAndDraggedSideways) {
    double value = std::log10(2000.0);
    YLineGraphVerticalLogFrequency line;
    GraphTree tree(line);
    const int width = tree.editor.GetPlot().Width() - 1;
    // Two thirds of 100 is cut to pixel 66, where the line stands at first.
    const int column = static_cast<int>(2.0 / 3 * width);
    // The height changes along the way from 40 to 90, which must not matter to a vertical line.
    // Pending events are processed at the end so that notifications have arrived before they are
    // counted.
    const auto drag = [&](int from, int to) {
        tree.Send(Kind::LeftDown, tree.Corner() + YPoint{from, 40});
        tree.Send(Kind::MouseMove, tree.Corner() + YPoint{to, 90});
        tree.Send(Kind::LeftUp, tree.Corner() + YPoint{to, 90});
        YGlobalEventProcessor().ProcessPending();
    };
    drag(column, 0);  // there is no line yet
    int changes = 0;
    // The line holds a pointer and writes the dragged value straight into this variable.
    line.value = &value;
    line.onChange.AddHandler(&tree.root, [&](const YOnNotifyParams&) { changes++; });
    // A press 4 pixels beside the line misses it, and one 3 pixels beside it takes hold.
    drag(column + 4, 0);
    EXPECT_EQ(changes, 0);
    drag(column + 3, width + 30);
    EXPECT_EQ(value, kHighest);
    // The line now stands at the right edge and is grabbed there. Pixel 33 means 1.301 + 3 * 0.33
    // = 2.291, close to log10(200) = 2.301.
    drag(width, width / 3);
    EXPECT_NEAR(value, std::log10(200.0), 0.05);
    EXPECT_EQ(changes, 2);
}

TEST(AreasGraph, FillsThePlotWithTheRowsInUse) {
    YAreasGraphT<YValueFrequencyLog> graph(kLowest, kHighest);
    const YColor low(200, 0, 0, 255), high(0, 0, 200, 255);
    graph.areaOpacity = 1;
    graph.areas = {{.name = {}, .color = low, .row = 2, .min = kLowest, .max = std::log10(200.0)},
                   {.name = {}, .color = high, .row = 3, .min = std::log10(2000.0), .max = kHighest},
                   {.name = {}, .shown = 0, .color = {255, 255, 255}, .row = 0, .min = kLowest, .max = kHighest}};
    GraphTree tree(graph);
    const int size = tree.editor.GetPlot().Height(), near = size / 8, far = size - near;
    // Repaints first, since the tests set fields directly. It compares only brightness and whether
    // red exceeds blue, not exact colours.
    const auto isAt = [&](YColor color, int x, int y) {
        tree.editor.Invalidate();
        tree.Repaint();
        const YColor found = GetColorAt(tree, x, y);
        return found.Largest() > 100 && (found.red > found.blue) == (color.red > color.blue);
    };
    EXPECT_TRUE(isAt(low, near, far) && isAt(high, far, near)) << "rows count from the bottom";
    EXPECT_FALSE(isAt(low, near, near) || isAt(high, far, far));
    graph.rowsFromTop = true;
    EXPECT_TRUE(isAt(low, near, near) && isAt(high, far, far));
    graph.invertsRows = true;
    EXPECT_TRUE(isAt(low, near, far) && isAt(high, far, near));
    graph.fillsHeight = false;
    graph.areas[0].height = INT32_MAX;  // from a document
    graph.areas[1].row = INT32_MIN;
    // No pixel is compared here; painting only has to get through a row and a height at the limits
    // of their type.
    tree.editor.Invalidate();
    tree.Repaint();
}

TEST(AreasGraph, ReadsWhatDocumentsLeaveOut) {
    YAreasGraphT<YValueFrequencyLog> graph(kLowest, kHighest);
    YXMLItem item(u"Areas");
    item.SetAttribute(u"Alpha", u"0.25");
    // An item without content, which has to come out with a default in each field checked below.
    item.AddSubItem(u"Item");
    YXMLItem& full = item.AddSubItem(u"Item");
    full.SetAttribute(u"Name", u"Bass");
    full.SetAttribute(u"Color", u"10203040");
    full.SetAttribute(u"Enabled", u"0");
    full.SetAttribute(u"Row", u"3");
    full.AddSubItem(u"Max").SetAttribute(u"value", u"2");
    // A const item gives an archive that loads; the one for saving further down takes a mutable
    // item and names its mode.
    YXMLArchive archive(std::as_const(item));
    graph.Serialize(archive);
    EXPECT_EQ(graph.areaOpacity, 0.25);
    EXPECT_FALSE(graph.fillsHeight);
    ASSERT_EQ(graph.areas.size(), 2u);
    const auto& [missing, bass] = std::tie(graph.areas[0], graph.areas[1]);
    EXPECT_EQ(missing.name, u"Undefined");
    EXPECT_EQ(missing.color, YColor(0, 0, 0, 255));
    EXPECT_EQ(missing.shown, 1);
    EXPECT_EQ(missing.max, kHighest);
    // Two hexadecimal digits for each part, opacity last: 10, 20, 30 and 40 are 16, 32, 48 and 64.
    EXPECT_EQ(bass.color, YColor(16, 32, 48, 64));
    EXPECT_EQ(bass.shown, 0);
    EXPECT_EQ(bass.row, 3);
    EXPECT_NEAR(bass.max, 2, 1e-9);

    YXMLItem saved(u"Areas");
    YXMLArchive save(saved, YXMLArchive::Mode::Save);
    graph.Serialize(save);
    YAreasGraphT<YValueFrequencyLog> copy(kLowest, kHighest);
    YXMLArchive load(std::as_const(saved));
    copy.Serialize(load);
    ASSERT_EQ(copy.areas.size(), 2u);
    EXPECT_EQ(copy.areas[1].name, u"Bass");
    EXPECT_EQ(copy.areas[1].color, bass.color);
    // The lower limit was left out of the first document, so the default has to survive saving and
    // loading.
    EXPECT_NEAR(copy.areas[1].min, kLowest, 1e-9);
}
