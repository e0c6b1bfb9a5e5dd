/*
 * Drives the curve graph, its menu, the fill routine and the presets the way a user would, and
 * compares the curve afterwards. CurveWindow sends system events straight into a tree of controls,
 * with places given in curve values and turned into pixels by the graph's mapping. MenuDesktop
 * runs a desktop with a simulated mouse, keyboard and clock, for tests in which time, owned
 * windows or questions matter. In both the graph works on a curve that the fixture owns, so a test
 * can read it directly or change it behind the graph's back. Notifications wait for Changes() or
 * Pump().
 */
#include <cmath>
#include <random>

#include "controls/YCaptionButton.h"
#include "controls/YCheckBox.h"
#include "controls/YSelector.h"
#include "controls/YStatic.h"
#include "graphics/YDrawerToYBitmap.h"
#include "graphs/editor/YEnvelopeEditorControl.h"
#include "graphs/editor/YEnvelopeGraph.h"
#include "graphs/editor/YEnvelopeGraphMenu.h"
#include "graphs/editor/YFillCurve.h"
#include "gui/TestDesktop.h"
#include "gui/TestTree.h"
#include "lists/YListBox.h"
#include "platform/window/Keys.h"
#include "support/TestHome.h"

using Kind = YSystemEvent::Kind;
using Point = YEnvelope::Point;

namespace {

// A curve of straight lines in an editor, and its user. Places are given as values of the curve.
struct CurveWindow : TestTree {
    // With FixedX the two ends keep their x in a drag and outlast deleting. An empty list is left
    // alone, because front() and back() of an empty vector are undefined.
    explicit CurveWindow(std::vector<YPointF> places = {{0, 0.2}, {0.25, 0.8}, {0.5, 0.4}, {0.75, 0.8}, {1, 0.2}})
        : TestTree({1041 + 5, 522}), editor(root.AddChild<YGraphEditor>(u"editor")) {
        for (const YPointF& place : places)
            curve.points.push_back({.x = place.x, .y = place.y});
        if (!curve.points.empty()) {
            curve.points.front().flags |= Point::FixedX;
            curve.points.back().flags |= Point::FixedX;
        }
        editor.SetZoomable({});
        root.SetClientControl(&editor);
        graph.SetEnvelope(&curve, &lock);
        editor.AddGraph(graph, true);
        graph.onChange.AddHandler(&root, [this](const YOnNotifyParams&) { changes++; });
        Show();
    }
    // Rounded to whole pixels, as a mouse delivers them. A drag to some value can therefore end up
    // to half a pixel beside it, which is why tests compare with kPixel.
    YPoint At(double x, double y) const {
        return {static_cast<int>(std::lround(graph.GetMapping().ToPixelX(x))),
                static_cast<int>(std::lround(graph.GetMapping().ToPixelY(y)))};
    }
    void Send(Kind kind, YPoint point, uint8_t modifiers = 0, int wheel = 0) {
        root.SendSystemEvent({.kind = kind, .point = point, .modifiers = {modifiers}, .wheel = wheel});
    }
    void Drag(YPoint from, YPoint to, uint8_t modifiers = 0) {
        Send(Kind::LeftDown, from, modifiers);
        Send(Kind::MouseMove, to, modifiers);
        Send(Kind::LeftUp, to, modifiers);
    }
    // The second press arrives as LeftDoubleClick in place of another LeftDown, as Windows sends
    // it, and has a release of its own.
    void DoubleClick(YPoint point) {
        Send(Kind::LeftDown, point);
        Send(Kind::LeftUp, point);
        Send(Kind::LeftDoubleClick, point);
        Send(Kind::LeftUp, point);
    }
    // Pending events have to run first, since the notifications are among them. The count goes
    // back to 0, so a call tells what has changed since the previous one.
    int Changes() {
        YGlobalEventProcessor().ProcessPending();
        return std::exchange(changes, 0);
    }
    // Indexes are written without a gap, so "13" means points 1 and 3. That is unambiguous up to
    // ten points.
    std::string Selected() const {
        std::string selected;
        for (size_t i = 0; i < curve.points.size(); i++)
            if (curve.points[i].Has(Point::Selected))
                selected += std::to_string(i);
        return selected;
    }

    YLock lock;
    YEnvelope curve;
    YEnvelopeGraph graph;
    YGraphEditor& editor;
    int changes = 0;
};

constexpr double kPixel = 0.003;  // of the curve's ranges, and a bit more

}  // namespace

TEST(EnvelopeGraph, MovesWhatIsDragged) {
    CurveWindow window;
    window.Drag(window.At(0.25, 0.8), window.At(0.3, 0.6));
    EXPECT_NEAR(window.curve.points[1].x, 0.3, kPixel);
    EXPECT_NEAR(window.curve.points[1].y, 0.6, kPixel);
    EXPECT_EQ(window.Changes(), 1);

    window.Drag(window.At(0, 0.2), window.At(0.1, 0.5));
    EXPECT_EQ(window.curve.points[0].x, 0) << "its place is fixed";
    EXPECT_NEAR(window.curve.points[0].y, 0.5, kPixel);

    window.Drag(window.At(0.3, 0.6), window.At(0.9, 0.6));
    EXPECT_LT(window.curve.points[1].x, 0.5) << "it can't pass the next one";
    EXPECT_EQ(window.curve.points.size(), 5u);
}

TEST(EnvelopeGraph, MovesFinelyWithShift) {
    CurveWindow window;
    const YPoint from = window.At(0.25, 0.8);
    // Shift slows the hand down: 100 pixels to the right are 0.01 and 50 down are 0.005, that is
    // 1e-4 per pixel in both directions. The distance counts and not the pixel where the point
    // ends, hence the tolerance of 1e-9.
    window.Drag(from, {from.x + 100, from.y + 50}, native::kShift);
    EXPECT_NEAR(window.curve.points[1].x, 0.26, 1e-9);
    EXPECT_NEAR(window.curve.points[1].y, 0.795, 1e-9);
}

TEST(EnvelopeGraph, MovesAsFinelyWhenZoomedIn) {
    CurveWindow window;
    window.editor.SetView({0.2, 0.3, 0.75, 0.85});
    window.Repaint();
    for (const YPoint by : {YPoint{100, 50}, {-400, 900}}) {
        const Point before = window.curve.points[1];
        const YPoint from = window.At(before.x, before.y);
        window.Drag(from, {from.x + by.x, from.y + by.y}, native::kShift);
        // The view is a tenth of the range both ways, and so is the step: 1e-5 per pixel instead
        // of 1e-4. The second pull, by -400 and 900, gives -0.004 and -0.009, counted from where
        // the first one has left the point.
        EXPECT_NEAR(window.curve.points[1].x, before.x + 1e-5 * by.x, 1e-9);
        EXPECT_NEAR(window.curve.points[1].y, before.y - 1e-5 * by.y, 1e-9);
    }
}

TEST(EnvelopeGraph, InsertsAndDeletesByDoubleClick) {
    CurveWindow window;
    const YPoint place = window.At(0.4, 0.2);
    // The press that inserts is the double click itself, so no LeftDown is needed before it. The
    // button stays down afterwards, and the moves that follow drag the new point.
    window.Send(Kind::LeftDoubleClick, place);
    ASSERT_EQ(window.curve.points.size(), 6u);
    window.Send(Kind::MouseMove, window.At(0.42, 0.3));
    window.Send(Kind::LeftUp, window.At(0.42, 0.3));
    EXPECT_NEAR(window.curve.points[2].x, 0.42, kPixel) << "the same drag moves it";
    EXPECT_NEAR(window.curve.points[2].y, 0.3, kPixel);
    window.DoubleClick(window.At(0.42, 0.3));
    EXPECT_EQ(window.curve.points.size(), 5u);

    window.DoubleClick(window.At(0, 0.2));
    EXPECT_EQ(window.curve.points.size(), 5u) << "a fixed point stays";
    // Five points are there. As a minimum this forbids the deletion that follows, and as a maximum
    // the insertion after it.
    window.graph.minimumPoints = 5;
    window.DoubleClick(window.At(0.25, 0.8));
    EXPECT_EQ(window.curve.points.size(), 5u);
    window.graph.maximumPoints = 5;
    window.DoubleClick(window.At(0.4, 0.2));
    EXPECT_EQ(window.curve.points.size(), 5u);
}

TEST(EnvelopeGraph, DrawsAStepByPointsAboveOneAnother) {
    // Three views and 25 columns give x values with many different fractions. Wherever the step
    // stands, its points must come out in the order of the clicks.
    const YGraphView views[] = {{}, {0.05, 0.95, 0, 1}, {0, 0.7, 0, 1}};
    for (const YGraphView& view : views)
        for (int column = 100; column < 600; column += 20) {
            CurveWindow window({{0, 0.5}, {1, 0.5}});
            // A reference to the living vector, so it also shows the points that later clicks add.
            const std::vector<Point>& points = window.curve.points;
            window.editor.SetView(view);
            window.Repaint();
            window.DoubleClick({column, window.At(0, 0.9).y});
            // The place that the graph chose for the first new point. The next clicks aim at the
            // pixel of this one, so that they fall above and below it.
            const double x = points[1].x;
            for (const double y : {0.1, 0.7})
                window.DoubleClick(window.At(x, y));
            ASSERT_EQ(points.size(), 5u);
            const double heights[] = {0.9, 0.1, 0.7};  // in the order of the clicks
            for (int i = 0; i < 3; i++)
                EXPECT_NEAR(points[i + 1].y, heights[i], kPixel) << column << ", " << i;

            const YPoint place = window.At(x, 0.3);
            // The fourth click's point gets index 4, the last one before the end. The button is
            // still down, and nothing to its right may hold it back when it is pulled there.
            window.Send(Kind::LeftDoubleClick, place);
            window.Send(Kind::MouseMove, {place.x + 20, place.y});
            EXPECT_EQ(window.At(points[4].x, 0).x, place.x + 20) << "it can be pulled to the right at once";
        }
}

// Also where the line is dense, as after a stroke: there a neighbour stands in nearly every column of pixels.
TEST(EnvelopeGraph, DrawsTheLineUpToEachPointThatIsAdded) {
    for (const YGraphView& view : {YGraphView{}, YGraphView{0.2, 0.7, 0, 1}, YGraphView{0.41, 0.43, 0, 1}}) {
        CurveWindow window({{0, 0.5}, {1, 0.5}});
        const YRect& plot = window.editor.GetPlot();
        const YPoint start = window.At(0, 0.1);
        window.Send(Kind::LeftDown, start, native::kControl);
        // x * x % 11 makes the rows jump from column to column. On a straight stroke the points in
        // between would be dropped again, and the line wouldn't be dense. The pointer goes one
        // pixel at a time so that hardly a column is left without a point.
        for (int x = start.x; x <= plot.right; x++)
            window.Send(Kind::MouseMove, {x, start.y + x * x % 11}, native::kControl);
        window.Send(Kind::LeftUp, {plot.right, start.y}, native::kControl);
        ASSERT_GT(std::ssize(window.curve.points), plot.Width() - 10);

        window.editor.SetView(view);
        window.Repaint();
        std::vector<float> rows(plot.Width());
        // 7 columns from one click to the next change x % 3 by one, so the height goes round
        // between 0.6, 0.7 and 0.8, and the spike of the previous click can't pass for the new
        // point.
        for (int x = plot.left + 10; x < plot.right - 10; x += 7) {
            const int y = window.At(0, 0.6 + x % 3 * 0.1).y;
            window.DoubleClick({x, y});
            YEnvelopeView(window.curve, window.graph.GetMapping(), 1).GetRows(rows, plot.left);
            ASSERT_NEAR(rows[x - plot.left], y, 1) << view.fromX << ", " << x;
        }
    }
}

TEST(EnvelopeGraph, DrawsAPointAtTheLeftEdgeAlsoWhereAnotherOneIsClose) {
    for (double toX : {1.0, 0.5, 0.35}) {
        // The plot is less than 1046 pixels wide, so 0.0003 is less than a third of a pixel in the
        // full view and still less than one at 0.35. The click falls into the same column as this
        // neighbour.
        CurveWindow window({{0, 0}, {0.0003, 0}, {0.1, 0.1}, {1, 0.5}});
        window.editor.SetView({0, toX, 0, 1});
        window.Repaint();
        const YRect& plot = window.editor.GetPlot();
        std::vector<float> rows(plot.Width());
        for (double height : {0.5, 0.8}) {
            const int y = window.At(0, height).y;
            window.DoubleClick({plot.left, y});
            YEnvelopeView(window.curve, window.graph.GetMapping(), 1).GetRows(rows, plot.left);
            EXPECT_NEAR(rows[1], y, 5) << toX;
        }
    }
}

TEST(EnvelopeGraph, ShowsEachPointHoweverNarrowACutIs) {
    // The first two cuts are less than two pixels wide at the top in the full view, so a line that
    // is sampled once per column could miss their tips.
    const std::vector<YPointF> curves[] = {
        {{0, 0.8}, {0.4993, 0.8}, {0.5, 0.1}, {0.5007, 0.8}, {1, 0.8}},
        {{0, 0.8}, {0.4994, 0.8}, {0.4997, 0.1}, {0.5, 0.9}, {0.5003, 0.2}, {0.5006, 0.8}, {1, 0.8}},
        {{0, 0.5}, {0.5, 0.5}, {0.5, 0.9}, {0.5, 0.1}, {0.5, 0.3}, {1, 0.3}},  // above one another
        {{0, 0.5}, {0, 0.1}, {0.0003, 0.5}, {0.9997, 0.5}, {1, 0.9}, {1, 0.5}}};
    for (const std::vector<YPointF>& places : curves)
        for (const YGraphView& view : {YGraphView{}, YGraphView{0, 0.7, 0, 1}, YGraphView{0.37, 1, 0, 1}}) {
            CurveWindow window(places);
            window.curve.NormalizeForDocument();
            window.editor.SetView(view);
            // Paints the graph in one state and answers a copy of the picture, as a lambda without
            // a declared return type returns by value. The fill is made transparent, or it would
            // make pixels differ where the line is missing.
            const auto paint = [&](bool isVisible, bool isEditable) {
                window.graph.isVisible = isVisible;
                window.graph.isEditable = isEditable;
                window.graph.fillOpacity = 0;
                window.editor.Invalidate();
                window.Repaint();
                return window.root.GetWindowRecord().image;
            };
            // The three states build up: nothing of the curve, its line, its line with dots. So a
            // failure tells whether the line or the dot is missing at a point.
            const YBitmap empty = paint(false, false), line = paint(true, false), dots = paint(true, true);
            for (const Point& point : window.curve.points) {
                const YPoint place = window.At(point.x, point.y);
                if (!window.editor.GetPlot().Contains(place))
                    continue;
                // The columns on both sides count as well, since place is rounded to a pixel.
                const auto differ = [&](const YBitmap& a, const YBitmap& b) {
                    const auto isSame = [&](int x) { return a.GetRow(place.y)[x] == b.GetRow(place.y)[x]; };
                    return !isSame(place.x - 1) || !isSame(place.x) || !isSame(place.x + 1);
                };
                EXPECT_TRUE(differ(line, empty)) << point.x << ", " << point.y << " from " << view.fromX;
                EXPECT_TRUE(differ(dots, line)) << point.x << ", " << point.y << " from " << view.fromX;
            }
        }
}

// Documents round the places of points, and so the last one of a project stood a little before the edge.
TEST(EnvelopeGraph, AddsPointsAtTheEdgesOfAReopenedCurve) {
    CurveWindow window;
    YEnvelope& curve = window.curve;
    // Decimals of log10(20) don't end, so the text of a document can't hold the edge exactly. This
    // is how a point at the end can come to stand a little beside it.
    curve.minX = std::log10(20);
    curve.maxX = std::log10(20000);
    curve.SetLine(0.5, 0.5);
    // The ranges have just changed, and At() goes by the mapping that is laid out from them.
    window.editor.RequestLayout();
    const auto reopen = [&] {
        YXMLItem item(u"Curve");
        YXMLArchive saving(item, YXMLArchive::Mode::Save);
        curve.Serialize(saving);
        YXMLArchive loading(item);
        curve.Serialize(loading);
    };
    // Reopening is the step of the loop, so the curve is written and read again after two new
    // points, one at either edge. The count at the start of a round is 2, 4, 6 and 8, and the loop
    // ends with 10.
    for (size_t count = 2; count < 10; reopen()) {
        EXPECT_TRUE(curve.points.back().Has(Point::FixedX));
        for (double x : {curve.minX, curve.maxX}) {
            window.DoubleClick(window.At(x, count / 10.0));
            EXPECT_EQ(curve.points.size(), ++count) << x;
        }
    }
    EXPECT_EQ(curve.points.size(), 10u);
}

TEST(EnvelopeGraph, AddsPointsAboveLockedOnes) {
    for (double x : {0.0, 0.5, 1.0}) {
        CurveWindow window;
        std::vector<Point>& points = window.curve.points;
        for (size_t count = points.size(); count < 10;) {
            // The flags are replaced and not added to, so the ends lose FixedX and the point of
            // the previous click is locked too. Nothing can give way to the next one.
            for (Point& point : points)
                point.flags = Point::Locked;
            window.DoubleClick(window.At(x, count / 10.0));
            ASSERT_EQ(points.size(), ++count) << x;
        }
        // With its neighbours locked, a new point has to find a free x of its own. Two equal ones
        // side by side would show that it hasn't.
        EXPECT_EQ(std::ranges::adjacent_find(points, {}, &Point::x), points.end()) << x;
    }
}

TEST(EnvelopeGraph, DrawsCurvesThatAreTheSameWhenTheyAreOpenedAgain) {
    // The seed decides the whole round and is named on failure, so one bad drawing can be run
    // again alone. Odd seeds take ranges with crooked ends, even ones keep those of a new curve.
    for (unsigned seed = 1; seed <= 100; seed++) {
        std::minstd_rand random(seed);
        const auto draw = [&](double from, double to) {
            return std::uniform_real_distribution<double>(from, to)(random);
        };
        CurveWindow window;
        YEnvelope& curve = window.curve;
        if (seed % 2) {  // ends that a document can't hold
            curve.minX = std::log10(20);
            curve.maxX = std::log10(22000);
            curve.minY = -80;
            curve.maxY = 0;
        }
        curve.SetLine(draw(curve.minY, curve.maxY), draw(curve.minY, curve.maxY));
        // Up to four points go in before the end, at random x and in no order. NormalizePoints
        // below has to put them right before the gestures begin.
        for (int i = random() % 5; i > 0; i--)
            curve.points.insert(curve.points.end() - 1, Point{.x = draw(curve.minX, curve.maxX), .y = curve.minY});
        for (Point& point : curve.points)
            point.type = static_cast<YEnvelopePointType>(random() % YEnumCount<YEnvelopePointType>);
        curve.NormalizePoints();
        curve.snapToGridX = random() % 4 == 0;
        window.editor.RequestLayout();
        const auto anywhere = [&] { return window.At(draw(curve.minX, curve.maxX), draw(curve.minY, curve.maxY)); };
        for (int gesture = 0; gesture < 10; gesture++) {
            // The reference is dead as soon as a gesture inserts or removes a point, so the place
            // is taken from it right away.
            const Point& point = curve.points[random() % curve.points.size()];
            const YPoint held = window.At(point.x, point.y);
            // The default takes two of the five numbers, so drags of a held place come twice as
            // often as the other gestures, about half of them slowed down by Shift.
            switch (random() % 5) {
                case 0:
                    window.DoubleClick(anywhere());
                    break;
                case 1:
                    window.Send(Kind::MouseWheel, held, 0, 120);
                    break;
                case 2:
                    window.Drag(anywhere(), anywhere(), native::kControl);
                    break;
                default:
                    window.Drag(held, anywhere(), random() % 2 ? native::kShift : 0);
            }
        }
        for (double height : {0.0, 0.5, 1.0})  // a step at an edge
            window.DoubleClick(
                window.At(seed % 4 < 2 ? curve.minX : curve.maxX, std::lerp(curve.minY, curve.maxY, height)));
        YXMLItem item(u"Curve");
        YXMLArchive saving(item, YXMLArchive::Mode::Save);
        // The curve is loaded back into itself. What the gestures have left must already stand at
        // places that a document can hold, otherwise reading it again would move points a little.
        const std::vector<Point> drawn = curve.points;
        curve.Serialize(saving);
        YXMLArchive loading(item);
        curve.Serialize(loading);
        ASSERT_TRUE(curve.points == drawn) << seed;
    }
}

TEST(EnvelopeGraph, SelectsByRectangleAndMovesTheSelection) {
    CurveWindow window;
    // Points 1 and 3 at height 0.8 lie between 0.95 and 0.6, point 2 at 0.4 lies beneath. The next
    // rectangle takes point 2 alone, and Shift adds it to the others.
    window.Drag(window.At(0.2, 0.95), window.At(0.8, 0.6));
    EXPECT_EQ(window.Selected(), "13");
    EXPECT_EQ(window.Changes(), 0) << "the curve is the same";
    window.Drag(window.At(0.45, 0.6), window.At(0.55, 0.3), native::kShift);
    EXPECT_EQ(window.Selected(), "123");

    // Point 1 is pulled by -0.05 and -0.1. Points 2 and 3 go the same way, to x 0.45 and height
    // 0.7, while point 4 isn't selected and stays at 0.2.
    window.Drag(window.At(0.25, 0.8), window.At(0.2, 0.7));
    EXPECT_NEAR(window.curve.points[2].x, 0.45, kPixel);
    EXPECT_NEAR(window.curve.points[3].y, 0.7, kPixel);
    EXPECT_NEAR(window.curve.points[4].y, 0.2, kPixel);

    window.SendKey(Kind::KeyDown, native::kDelete);
    EXPECT_EQ(window.curve.points.size(), 2u);
    window.SendKey(Kind::KeyDown, 'A', native::kControl);
    EXPECT_EQ(window.Selected(), "01");
    window.SendKey(Kind::KeyDown, native::kDelete);
    EXPECT_EQ(window.curve.points.size(), 2u) << "the ends stay";
}

TEST(EnvelopeGraph, SelectsOnlyWhatIsSeen) {
    // The rectangle starts at (0.45, 0.95) and ends outside the plot. In the full view it takes
    // points 2, 3 and 4. In a cut only those within its edges count: from height 0.3 up, point 4
    // at 0.2 is missing, while 0.75 as the right edge still includes point 3.
    const struct {
        YGraphView view;
        YPointF to;
        const char* selected;
    } cases[] = {{{}, {1.1, -0.1}, "234"},
                 {{0.4, 0.8, 0, 1}, {1.1, -0.1}, "23"},
                 {{0.4, 0.8, 0, 1}, {-0.1, -0.1}, ""},
                 {{0.4, 1, 0.3, 1}, {1.1, -0.1}, "23"},
                 {{0.4, 0.75, 0, 1}, {1.1, -0.1}, "23"}};  // one on the edge
    for (const auto& [view, to, selected] : cases) {
        CurveWindow window;
        window.editor.SetView(view);
        window.Drag(window.At(0.45, 0.95), window.At(to.x, to.y));
        EXPECT_EQ(window.Selected(), selected) << view.fromX << " " << view.toX << " " << to.x;
        // Point 1 was selected in none of the cases, so after Shift its "1" has to stand in front
        // of the old list.
        window.editor.SetView({});
        window.Drag(window.At(0.2, 0.9), window.At(0.3, 0.7), native::kShift);
        EXPECT_EQ(window.Selected(), std::string("1") + selected) << "what was selected stays";
    }
}

TEST(EnvelopeGraph, LeavesTheNeighboursOfADraggedPointAlone) {
    CurveWindow window({{0, 0.2}, {0.2, 0.3}, {0.4, 0.4}, {0.6, 0.5}, {0.8, 0.6}, {1, 0.7}});
    const std::vector<Point> before = window.curve.points;
    window.Send(Kind::LeftDown, window.At(0.8, 0.6));
    // A single point stops at its neighbour at 0.6 however often the hand goes past, while its
    // height goes on following to 0.9. The other five must be equal to the last bit, also those
    // that the pointer has crossed.
    for (double x : {0.7, 0.1, 0.3, 0.1})
        window.Send(Kind::MouseMove, window.At(x, 0.9));
    window.Send(Kind::LeftUp, window.At(0.1, 0.9));
    ASSERT_EQ(window.curve.points.size(), 6u);
    EXPECT_NEAR(window.curve.points[4].x, 0.6, kPixel);
    EXPECT_NEAR(window.curve.points[4].y, 0.9, kPixel);
    for (int i : {0, 1, 2, 3, 5})
        EXPECT_EQ(window.curve.points[i], before[i]) << i;

    window.curve.points = before;
    // Two points this time, pulled by -0.5: 0.6 goes to 0.1 and 0.8 to 0.3, past those at 0.2 and
    // 0.4. Erasing the selected ones leaves the rest, which must be unchanged and in the old
    // order.
    for (int i : {3, 4})
        window.curve.points[i].flags |= Point::Selected;
    window.Send(Kind::LeftDown, window.At(0.8, 0.6));
    for (double x : {0.7, 0.5, 0.3})
        window.Send(Kind::MouseMove, window.At(x, 0.6));
    window.Send(Kind::LeftUp, window.At(0.3, 0.6));
    std::erase_if(window.curve.points, [](const Point& point) { return point.Has(Point::Selected); });
    EXPECT_EQ(window.curve.points, (std::vector{before[0], before[1], before[2], before[5]})) << "a selection passes";
}

// However far a hand pulls it, in whatever steps and past other points.
TEST(EnvelopeGraph, BringsASelectionBackFromTheEdges) {
    for (int round = 0; round < 30; round++) {
        std::minstd_rand random(round + 1);
        const auto draw = [&](int from, int to) { return std::uniform_int_distribution(from, to)(random); };
        CurveWindow window;
        std::vector<Point>& points = window.curve.points;
        for (Point& point : points)
            point.y = draw(0, 20) / 20.0;
        // Where i is divisible by 3, the new point repeats the x of the one behind it, which makes
        // a step; otherwise it goes to 0.8 of that x. Heights are whole twentieths.
        for (int i = draw(0, 6); i > 0; i--)
            points.insert(points.begin() + 1, {.x = points[1].x * (i % 3 ? 0.8 : 1), .y = draw(0, 20) / 20.0});
        for (size_t i = 0; i < points.size(); i++)  // the two points of a step stand beside each other
            window.curve.NormalizePoints();
        // other can come out as -1 or as the number of points. Then it matches no index, and held
        // has no chosen companion beside it.
        const int held = draw(0, static_cast<int>(points.size()) - 1), other = draw(0, 1) ? held - 1 : held + 1;
        for (int i = 0; i < std::ssize(points); i++)
            if (round % 3 == 0 || i == held || i == other || draw(0, 1))
                points[i].flags |= Point::Selected;
        const std::vector<Point> before = points;
        const YPoint middle = window.At(points[held].x, points[held].y);
        // The point is taken up to two pixels beside its middle. Coming back to start has to bring
        // it back to its own place and not to that of the pointer.
        const YPoint start{middle.x + draw(-2, 2), middle.y + draw(-2, 2)};
        const uint8_t keys = round % 4 == 3 ? native::kShift : 0;
        window.Send(Kind::LeftDown, start);
        // These places lie far outside the window as well as in it, so the selection is pressed
        // against the edges and past other points. None may get lost on the way, which is why the
        // points are counted while the button is still down.
        for (int i = 0; i < 12; i++)
            window.Send(Kind::MouseMove, {draw(-600, 1600), draw(-400, 900)}, keys);
        EXPECT_EQ(points.size(), before.size()) << round;
        window.Send(Kind::MouseMove, start, keys);
        window.Send(Kind::LeftUp, start);
        ASSERT_EQ(points.size(), before.size()) << round;
        for (size_t i = 0; i < points.size(); i++) {
            EXPECT_NEAR(points[i].x, before[i].x, kPixel / 2) << round << " " << i;
            EXPECT_NEAR(points[i].y, before[i].y, kPixel / 2) << round << " " << i;
        }
    }
}

TEST(EnvelopeGraph, BelongsToItsPlot) {
    CurveWindow window;
    const YRect& plot = window.editor.GetPlot();
    // Three pixels outside the plot, at the left and below. This is beyond the area for new
    // points, and no drag may begin there either.
    for (YPoint place : {YPoint{plot.left - 3, plot.top + 50}, YPoint{plot.left + 50, plot.bottom + 3}}) {
        window.DoubleClick(place);
        EXPECT_EQ(window.curve.points.size(), 5u) << place.x << " " << place.y;
        EXPECT_FALSE(window.graph.IsDragging());
    }
}

TEST(EnvelopeGraph, LetsTakeWhatReachesOverTheEdgeOfItsPlot) {
    CurveWindow window({{0, 0}, {0.5, 1}, {1, 0}});
    const YRect& plot = window.editor.GetPlot();
    const struct {
        YPoint place;
        int point;
    } cases[] = {{{plot.left - 4, plot.bottom + 4}, 0}, {{plot.right + 4, plot.bottom}, 2}, {window.At(0.5, 1), 1}};
    // Copied, since place is changed. The middle point touches the top edge and is taken 4 pixels
    // above it, just as the two in the corners are taken from outside.
    for (auto [place, point] : cases) {
        place.y -= point == 1 ? 4 : 0;
        EXPECT_EQ(window.editor.GetCursorAt(place).shape, YStdCursor::Move) << point;
        window.Drag(place, window.At(window.curve.points[point].x, 0.3));
        EXPECT_NEAR(window.curve.points[point].y, 0.3, kPixel) << point;
    }
    const size_t count = window.curve.points.size();
    // After the drags above, point 0 stands at height 0.3. The hand could still take it here, but
    // a double click or a stroke with Ctrl must not add a point outside the plot.
    const YPoint end{plot.left - 4, window.At(0, 0.3).y};
    window.DoubleClick(end);
    window.Drag(end, end, native::kControl);
    EXPECT_EQ(window.curve.points.size(), count) << "nothing is inserted there";
}

// Zoomed in, the points go on where the scales stand.
TEST(EnvelopeGraph, LeavesAloneWhatNobodySees) {
    CurveWindow window;
    // The cut just leaves out points 1 and 3, at 0.25 and 0.75 and height 0.8. Point 2 stays
    // inside, and both ends are far off.
    window.editor.SetView({0.26, 0.74, 0.3, 0.79});
    window.Repaint();
    const YEnvelope before = window.curve;
    const YRect& plot = window.editor.GetPlot();
    // A frame of 50 pixels around the plot is tried at every second pixel, without the 2 next to
    // the plot. A drag, a double click and the wheel go to one place before the curve is compared,
    // so a failure names the place but not the gesture.
    const YRect around = plot.GrownBy(50);
    for (int x = around.left; x <= around.right; x += 2)
        for (int y = around.top; y <= around.bottom; y += 2) {
            const YPoint place{x, y};
            if (plot.GrownBy(2).Contains(place))
                continue;
            window.Drag(place, {x + 20, y + 20});
            window.DoubleClick(place);
            window.Send(Kind::MouseWheel, place, 0, 120);
            ASSERT_EQ(window.curve, before) << x << " " << y;
        }
    // Point 1 hides a little beyond this corner. The double click has to add a point here and
    // mustn't delete that one.
    const YPoint inside{window.At(0.26, 0).x + 1, window.At(0, 0.79).y + 1};  // beside a hidden point
    window.DoubleClick(inside);
    EXPECT_EQ(window.curve.points.size(), 6u);
}

TEST(EnvelopeGraph, BendsASegmentByItsHandle) {
    const struct {
        YEnvelopePointType type;
        int index;  // the first segment rises, the second one falls
        YPointF by;
        double c, cx;
    } cases[] = {
        {YEnvelopePointType::Quadratic, 0, {0, -40}, -0.2, 0}, {YEnvelopePointType::Quartic, 1, {0, -40}, 0.2, 0},
        {YEnvelopePointType::Power, 1, {0, 1000}, -1, 0},      {YEnvelopePointType::Bezier, 0, {50, -30}, 0.2, 0.4},
        {YEnvelopePointType::Stairs, 0, {50, -30}, 0.2, 0},
    };
    for (const auto& [type, index, by, c, cx] : cases) {
        CurveWindow window;
        window.curve.points[index].type = type;
        const auto handle = YEnvelopeView(window.curve, window.graph.GetMapping(), 1).GetCurvatureHandle(index);
        ASSERT_TRUE(handle);
        const YPoint from{static_cast<int>(std::lround(handle->x)), static_cast<int>(std::lround(handle->y))};
        window.Drag(from, {from.x + static_cast<int>(by.x), from.y + static_cast<int>(by.y)});
        // 40 pixels up give 0.2, so 200 stand for a curvature of 1. Up means negative on the
        // rising segment and positive on the falling one. 1000 pixels down would be -5 by this
        // measure and stop at -1. The same pull of 50 and -30 changes cx for a Bezier segment but
        // not for stairs.
        EXPECT_NEAR(window.curve.points[index].c, c, 0.02) << static_cast<int>(type);
        EXPECT_NEAR(window.curve.points[index].cx, cx, 0.02) << static_cast<int>(type);
    }
}

TEST(EnvelopeGraph, KeepsFlatSegmentsAndPointsAboveEachOtherNumbers) {
    CurveWindow window({{0, 0.5}, {0.5, 0.5}, {0.5, 0.9}, {1, 0.5}});
    window.curve.points[0].type = YEnvelopePointType::Bezier;
    // FixedX keeps the two points at 0.5 exactly above each other. So one segment has no width and
    // the first one no height, and whoever divides by these gets an infinity or NAN.
    for (Point& point : window.curve.points)
        point.flags |= Point::FixedX;
    window.Drag(window.At(0.25, 0.5), window.At(0.3, 0.7));
    for (YPointF place : {YPointF{0.5, 0.5}, {0.5, 0.9}})
        for (int side : {-7, 7}) {
            const YPoint at = window.At(place.x, place.y);
            window.Drag({at.x + side, at.y}, {at.x + 3 * side, at.y});
        }
    // One sum is enough for six numbers: a NAN or an infinity among them can't end in a finite
    // sum.
    for (const Point& point : window.curve.points)
        EXPECT_TRUE(std::isfinite(point.c + point.cx + point.smoothX1 + point.smoothX2 + point.x + point.y));
}

TEST(EnvelopeGraph, SmoothsByTheBarAndTheWheel) {
    CurveWindow window;
    const YPoint point = window.At(0.5, 0.4);
    // The bar for smoothing reaches 7 pixels beside the point. The segment is 0.25 long, and half
    // of that stands for full smoothing, so a pull to 0.0625 from the point means 0.0625 / 0.125 =
    // 0.5.
    window.Drag({point.x + 7, point.y}, window.At(0.5625, 0.4));
    EXPECT_NEAR(window.curve.points[2].smoothX2, 0.5, 0.02);
    EXPECT_EQ(window.curve.points[2].smoothX1, window.curve.points[2].smoothX2) << "both sides are locked together";
    // 240 are two notches of 120, worth 0.05 each, so 0.5 becomes 0.6.
    window.Send(Kind::MouseWheel, point, 0, 240);
    EXPECT_NEAR(window.curve.points[2].smoothX1, 0.6, 0.02);
    EXPECT_EQ(window.curve.points[1].smoothX1, 0);
    window.DoubleClick({point.x + 7, point.y});
    EXPECT_EQ(window.curve.points[2].smoothX1, 0);
}

// Its points crowd, so bars for smoothing only appear on the way.
TEST(EnvelopeGraph, IsntSmoothedWhileTheWheelZoomsInOnANarrowCut) {
    CurveWindow window({{0, 0.8}, {0.498, 0.8}, {0.5, 0.1}, {0.502, 0.8}, {1, 0.8}});
    window.editor.SetZoomable({true, true});
    window.editor.RequestLayout();
    window.Repaint();
    const YEnvelope before = window.curve;
    YPoint hand = window.At(0.5, 0.1);
    // The pointer wanders by up to two pixels between the notches. This must not count as a new
    // start, or the bars that appear under it would catch the wheel in the middle of zooming.
    const auto turn = [&](int notches) {
        for (int i = 0; i < std::abs(notches); i++)  // while it trembles
            window.Send(Kind::MouseWheel, {hand.x + i % 3, hand.y - i % 2}, 0, notches < 0 ? -120 : 120);
    };
    // A notch leaves 0.8 of the width, so 15 of them leave 0.8^15, about 0.035. The way out takes
    // 20, more than needed, and has to stop at the full range.
    turn(15);
    EXPECT_NEAR(window.editor.GetView().toX - window.editor.GetView().fromX, std::pow(0.8, 15), 1e-9);
    turn(-20);
    EXPECT_EQ(window.editor.GetView(), YGraphView());
    EXPECT_EQ(window.curve, before);

    turn(15);
    // Going 30 pixels away ends the run of zooming. The point's pixel is asked for again, as the
    // view has changed since. Now the wheel starts over the bar, and four notches give 4 * 0.05 =
    // 0.2.
    window.Send(Kind::MouseMove, {hand.x + 30, hand.y});
    hand = window.At(0.5, 0.1);
    const YGraphView view = window.editor.GetView();
    turn(4);
    EXPECT_NEAR(window.curve.points[2].smoothX1, 0.2, 1e-9) << "who begins over a bar means it";
    EXPECT_EQ(window.editor.GetView(), view);
}

TEST(EnvelopeGraph, DragsASegmentUpAndDown) {
    CurveWindow window;
    // A quarter of the way from (0.25, 0.8) to (0.5, 0.4) is (0.3125, 0.7), away from the
    // curvature handle in the middle. Both ends of the segment follow by -0.1.
    window.Drag(window.At(0.3125, 0.7), window.At(0.3125, 0.6));
    EXPECT_NEAR(window.curve.points[1].y, 0.7, 2 * kPixel);
    EXPECT_NEAR(window.curve.points[2].y, 0.3, 2 * kPixel);
    EXPECT_EQ(window.curve.points[3].y, 0.8);
}

TEST(EnvelopeGraph, DragsALevelSegmentByItsMiddle) {
    // In its middle a sloping segment has the handle for curvature. A level one is moved as a
    // whole there, with c left at 0, and a slope of two pixels still counts as level.
    const double nearly = 0.004;  // two pixels
    for (const double smoothing : {0, 1}) {
        CurveWindow window({{0, 0.5}, {0.5, 0.5 + nearly}, {1, 0.5}});
        for (Point& point : window.curve.points)
            point.smoothX1 = smoothing;
        window.Drag(window.At(0.25, 0.5), window.At(0.25, 0.7));
        EXPECT_NEAR(window.curve.points[0].y, 0.7, 2 * kPixel);
        EXPECT_NEAR(window.curve.points[1].y, 0.7, 2 * kPixel);
        EXPECT_EQ(window.curve.points[0].c, 0);
        EXPECT_EQ(window.curve.points[0].smoothX1, smoothing);
    }
}

// Each type, smoothed or not, with few points before it or many.
TEST(EnvelopeGraph, LetsALineFollowThePointer) {
    int steps = 0, misses = 0;
    // round / 4 is the type, odd rounds are smoothed, and two rounds of four put eight points at
    // 0.02 to 0.16 before the segment that is dragged.
    for (int round = 0; round < 4 * YEnumCount<YEnvelopePointType>; round++) {
        std::minstd_rand random(round + 1);
        const auto draw = [&](int from, int to) { return std::uniform_int_distribution(from, to)(random); };
        CurveWindow window;
        for (int i = 1; i < 9 && round % 4 > 1; i++)
            window.curve.points.insert(window.curve.points.begin() + i, {.x = i * 0.02});
        for (Point& point : window.curve.points) {
            point.type = static_cast<YEnvelopePointType>(round / 4);
            point.y = draw(6, 14) / 20.0;
            point.c = draw(-6, 6) / 10.0;
            point.smoothX1 = round % 2 ? draw(0, 10) / 10.0 : 0;
        }
        // The row of the curve in column x, computed from its present value and not read from a
        // picture.
        const auto getRow = [&](int x) {
            return window.graph.GetMapping().ToPixelY(window.curve.GetValueAt(window.graph.GetMapping().ToX(x)));
        };
        const std::vector<Point> before = window.curve.points;
        const int x = window.At(0.25 + draw(4, 21) / 100.0, 0).x;
        const YPoint start{x, static_cast<int>(std::lround(getRow(x)))};
        // By chance a handle or a bar may lie where the line would be taken. Such a round is left
        // out, and the check for more than 500 steps at the end makes sure that enough rounds
        // remain.
        if (window.editor.GetCursorAt(start).shape != YStdCursor::ArrowUD)
            continue;  // something else lies there
        window.Send(Kind::LeftDown, start);
        YPoint place = start;
        for (int i = 0; i < 20; i++) {
            // The pointer moves by up to 30 pixels and stays within 120 of the start. More than
            // 1.5 pixels between line and pointer is a miss, and one in a hundred is tolerated.
            place.y = std::clamp(place.y + draw(-30, 30), start.y - 120, start.y + 120);
            window.Send(Kind::MouseMove, place);
            steps++;
            misses += std::abs(getRow(x) - place.y) > 1.5;
        }
        // Far out above and below, where the line can't follow, and then back. The points must be
        // equal to the last bit, so errors of single steps mustn't add up during the drag.
        for (int y : {-300, 900})
            window.Send(Kind::MouseMove, {start.x, y});
        window.Send(Kind::MouseMove, start);
        window.Send(Kind::LeftUp, start);
        EXPECT_EQ(window.curve.points, before) << round;
    }
    EXPECT_GT(steps, 500);
    EXPECT_LE(misses, steps / 100);
}

// A hand that comes back finds the same curve, whichever way it goes.
TEST(EnvelopeGraph, KeepsWhatAHandDrawsInBothDirections) {
    for (const double zoom : {1.0, 0.37}) {
        for (const bool isToTheLeft : {false, true}) {
            CurveWindow window;
            // This shows 0.2 to 1 and then 0.2 to 0.496, so that a pixel stands for different
            // distances.
            window.editor.SetView({0.2, 0.2 + 0.8 * zoom, 0, 1});
            window.Repaint();
            const YRect& plot = window.editor.GetPlot();
            std::minstd_rand random(1);
            std::vector<YPoint> way;
            // A random row at every seventh column. Turned round, the same places are drawn to the
            // left, where the stroke meets its own points from the other side.
            for (int x = plot.left + 100; x < plot.right - 100; x += 7)
                way.push_back({x, std::uniform_int_distribution(plot.top + 9, plot.bottom - 9)(random)});
            if (isToTheLeft)
                std::ranges::reverse(way);
            window.Send(Kind::LeftDown, way[0], native::kControl);
            for (const YPoint& place : way)
                window.Send(Kind::MouseMove, place, native::kControl);
            window.Send(Kind::LeftUp, way.back(), native::kControl);
            // Checked after the release, so a later part of the stroke that spoils an earlier one
            // is noticed too.
            for (const YPoint& place : way)
                EXPECT_NEAR(window.curve.GetValueAt(window.graph.GetMapping().ToX(place.x)),
                            window.graph.GetMapping().ToY(place.y), kPixel)
                    << place.x << " " << isToTheLeft;
        }
    }
}

TEST(EnvelopeGraph, DrawsAndDeletesOnlyWhatIsSeen) {
    for (const Kind press : {Kind::MiddleDown, Kind::RightDown}) {
        // 0.299 and 0.701 stand just outside the view of 0.3 to 0.7, so the point at 0.5 is the
        // one that can be seen.
        CurveWindow window(
            {{0, 0.2}, {0.1, 0.3}, {0.28, 0.3}, {0.299, 0.4}, {0.5, 0.5}, {0.701, 0.4}, {0.9, 0.1}, {1, 0}});
        window.editor.SetView({0.3, 0.7, 0, 1});
        window.Repaint();
        const std::vector<Point> before = window.curve.points;
        window.Send(press, window.At(0.5, 0.5), native::kControl);
        // The pointer leaves the plot on both sides, stays there for two moves and returns.
        // Outside, the stroke must not reach the hidden points.
        for (double x : {0.6, 0.8, 1.2, 1.2, 0.5, 0.2, 0.2, -0.4, 0.4})
            window.Send(Kind::MouseMove, window.At(x, 0.9), native::kControl);
        // The comparison counts as 0 or 1: the point at 0.5 has to be gone, and the others have to
        // be there exactly once.
        for (const Point& point : before)
            EXPECT_EQ(std::ranges::count(window.curve.points, point), point.x != 0.5) << point.x;
        EXPECT_LE(window.curve.points.size(), before.size() + 6);
    }
}

TEST(EnvelopeGraph, DrawsByHand) {
    CurveWindow window;
    window.Send(Kind::LeftDown, window.At(0.1, 0.5), native::kControl);
    // Some forty moves at one height. A point within a straight piece adds nothing to the line and
    // is dropped, which is why five are enough in the end.
    for (double x = 0.1; x < 0.9; x += 0.02)
        window.Send(Kind::MouseMove, window.At(x, 0.5), native::kControl);
    window.Send(Kind::LeftUp, window.At(0.9, 0.5), native::kControl);
    for (double x : {0.2, 0.5, 0.8})
        EXPECT_NEAR(window.curve.GetValueAt(x), 0.5, 2 * kPixel) << x;
    EXPECT_LE(window.curve.points.size(), 5u) << "no points remain on a straight line";

    // Ctrl with the right button sweeps away the points it passes, here from 0.05 to 0.95.
    window.Send(Kind::RightDown, window.At(0.05, 0.5), native::kControl);
    for (double x = 0.05; x < 0.95; x += 0.02)
        window.Send(Kind::MouseMove, window.At(x, 0.5), native::kControl);
    window.Send(Kind::RightUp, window.At(0.95, 0.5), native::kControl);
    EXPECT_EQ(window.curve.points.size(), 2u) << "the ends are fixed";
}

TEST(EnvelopeGraph, LeavesLockedPointsAlone) {
    CurveWindow window;
    window.curve.points[2].flags |= Point::Locked;
    const Point before = window.curve.points[2];
    window.Drag(window.At(0.5, 0.4), window.At(0.45, 0.6));
    window.DoubleClick(window.At(0.5, 0.4));
    window.Drag(window.At(0.4, 0.1), window.At(0.6, 0.1), native::kControl);
    // Searched by x, as the stroke may have changed the index. x has to match exactly, so a point
    // that was moved or deleted isn't found.
    const auto found = std::ranges::find(window.curve.points, before.x, &Point::x);
    ASSERT_NE(found, window.curve.points.end());
    EXPECT_EQ(found->y, before.y);
}

TEST(EnvelopeGraph, EndsADragWhenOthersChangeTheCurve) {
    CurveWindow window;
    window.Send(Kind::LeftDown, window.At(0.75, 0.8));
    window.Send(Kind::MouseMove, window.At(0.75, 0.7));
    // This happens behind the graph's back in the middle of a drag. The graph has to notice at the
    // next move, leave the new curve as it is and give up the drag, so that later moves and the
    // release have nothing to hold.
    window.curve.SetLine(0.1, 0.9);
    const YEnvelope loaded = window.curve;
    window.Send(Kind::MouseMove, window.At(0.7, 0.3));
    EXPECT_EQ(window.curve, loaded);
    EXPECT_FALSE(window.graph.IsDragging());
    window.Send(Kind::MouseMove, window.At(0.6, 0.3));
    window.Send(Kind::LeftUp, window.At(0.6, 0.3));
    EXPECT_EQ(window.curve, loaded);
}

TEST(EnvelopeGraph, EndsAStrokeWithTheDrag) {
    for (const Kind press : {Kind::LeftDown, Kind::MiddleDown, Kind::RightDown}) {
        CurveWindow window;
        window.Send(press, window.At(0.1, 0.5), native::kControl);
        // The button is still down for the user, and Ctrl too, but after EndDrag the moves must
        // neither draw nor delete.
        window.graph.EndDrag();
        const YEnvelope loaded = window.curve;
        for (double x = 0.1; x < 0.9; x += 0.1)
            window.Send(Kind::MouseMove, window.At(x, 0.5), native::kControl);
        EXPECT_EQ(window.curve, loaded);
    }
}

TEST(EnvelopeGraph, SnapsToTheUnitsOfTheCurve) {
    CurveWindow window;
    window.curve.overrideUnitsX = 5;  // labels at every quarter, lines at every sixteenth
    window.curve.snapToGridX = true;
    window.editor.RequestLayout();
    window.Repaint();
    // 0.32 is nearest to 5/16 = 0.3125; the next line would be 6/16 = 0.375.
    window.Drag(window.At(0.25, 0.8), window.At(0.32, 0.6));
    EXPECT_NEAR(window.curve.points[1].x, 0.3125, 1e-9);
    // Paints with these settings and answers whether the x axis is divided by units of the curve.
    // The calls below switch back and forth, so a renderer left over from the previous painting
    // would be noticed.
    const auto hasUnits = [&](bool isVisible, int units) {
        window.graph.isVisible = isVisible;
        window.curve.overrideUnitsX = units;
        window.editor.Invalidate();
        window.Repaint();
        return window.editor.xAxis.graphRenderer != nullptr;
    };
    EXPECT_TRUE(hasUnits(true, 5));
    EXPECT_FALSE(hasUnits(false, 5)) << "the axis belongs to the curves that are seen";
    EXPECT_TRUE(hasUnits(true, 5));
    EXPECT_FALSE(hasUnits(true, 2));
}

TEST(EnvelopeGraph, ShowsAPartOfACurveAndKeepsTheMouseInIt) {
    CurveWindow window;
    window.graph.shownRanges = YGraphRanges{0, 1, 0.5, 1};
    window.editor.RequestLayout();
    const YRect& plot = window.editor.GetPlot();
    EXPECT_EQ(window.At(0, 0.5).y, plot.bottom);
    // The plot ends at 0.5, so a pull to 10 pixels below it has to stop at exactly 0.5 and not a
    // little under it.
    window.Drag(window.At(0.25, 0.8), {window.At(0.25, 0).x, plot.bottom + 10});
    EXPECT_EQ(window.curve.points[1].y, 0.5);
    EXPECT_EQ(window.curve.points[2].y, 0.4) << "what is out of sight stays as it is";
}

TEST(EnvelopeGraph, ShowsByThePointerWhatADragWouldDo) {
    CurveWindow window;
    const YPoint point = window.At(0.25, 0.8);
    // In this order: on the point, beside it on the bar for smoothing, on the curvature handle in
    // the middle of the segment, on the line a quarter of the way along it, and where nothing
    // lies. In drawing mode the pen wins even on a point.
    const struct {
        YPoint place;
        YStdCursor shape;
    } cases[] = {{point, YStdCursor::Move},
                 {{point.x + 7, point.y}, YStdCursor::ArrowLR},
                 {window.At(0.375, 0.6), YStdCursor::Link},
                 {window.At(0.3125, 0.7), YStdCursor::ArrowUD},
                 {window.At(0.5, 0.9), YStdCursor::Arrow}};
    for (const auto& [place, shape] : cases)
        EXPECT_EQ(window.editor.GetCursorAt(place).shape, shape) << static_cast<int>(shape);
    window.curve.drawingMode = true;
    EXPECT_EQ(window.editor.GetCursorAt(point).shape, YStdCursor::Pen);
}

TEST(EnvelopeGraph, KeepsPresetsWithTheirSettings) {
    CurveWindow window;
    window.curve.snapToGridY = true;
    window.curve.points[1].c = 0.5;
    const YEnvelope before = window.curve;
    YXMLItem preset(u"preset");
    window.graph.StorePresetSettings(preset);
    // This throws the drawn points away, so the curvature 0.5 of point 1 can come back by the
    // preset alone.
    window.curve.SetLine(0, 0);
    window.graph.LoadPresetSettings(preset);
    EXPECT_EQ(window.curve, before);
    EXPECT_EQ(window.Changes(), 1);
}

TEST(FillCurve, PaintsEachPixelBetweenCurveAndRowOnce) {
    YBitmap picture(8, 10);
    picture.Fill(YColor(0, 0, 0));
    YDrawerToYBitmap drawer(picture);
    // Row 5 is the base. 2.4 goes to row 2 and 2.6 to row 3, 8 fills downwards, and a value on the
    // base still gives one pixel. NAN fills from the base to the bottom, and -1e30 is cut off at
    // the top like 0.
    const float rows[] = {5, 2.4f, 2.6f, 8, NAN, 5, 0, -1e30f};
    YFillCurve(drawer, rows, 0, 5, YColor(255, 255, 255, 100));
    const std::string expected[] = {"......##", "......##", ".#....##", ".##...##", ".##...##",
                                    "########", "...##...", "...##...", "...##...", "....#..."};
    for (int y = 0; y < 10; y++) {
        std::string row;
        for (int x = 0; x < 8; x++) {
            // White with an opacity of 100 out of 255 gives about 100 on black. A pixel painted
            // twice would come to about 160 and show as X.
            const int red = picture.GetRow(y)[x].red;
            row += red == 0 ? '.' : red < 110 ? '#' : 'X';
        }
        EXPECT_EQ(row, expected[y]) << y;
    }
}

namespace {

struct MenuDesktop : TestDesktop {
    // The curve is declared before the window, so it is there when the editor gets its address,
    // and it is destroyed after the window.
    MenuDesktop() : editor(window.AddChild<YEnvelopeEditorControl>(u"editor", &curve)) {
        // Gives 0, 0.125, 0.5, 0.75 and 1. Point 1 isn't in the middle between its neighbours, so
        // that distributing has something to do.
        for (int i = 0; i <= 4; i++)
            curve.points.push_back({.x = i / 4.0 * (i == 1 ? 0.5 : 1), .y = 0.5});
        window.SetClientControl(&editor);
        window.Open();
    }
    YGraphEditor& GetGraphEditor() { return static_cast<YGraphEditor&>(*editor.GetChildren().front()); }
    // points are the indexes that the menu works on. The caller has to keep the result for as long
    // as it uses controls found in the menu.
    std::unique_ptr<YEnvelopeGraphMenu> Open(std::vector<int> points, bool offersInsertion = true) {
        auto menu = std::make_unique<YEnvelopeGraphMenu>(GetGraphEditor(), editor.GetGraph(), YPoint{100, 60},
                                                         std::move(points), offersInsertion);
        menu->Open();
        Pump();
        return menu;
    }
    // Goes down into a child before it looks at the next one, and answers null when the name isn't
    // there. Some tests ask for just that; Press needs a hit, and one that is a button, since its
    // cast isn't checked.
    static YControl* Find(const YControl& parent, const YString& name) {
        for (const auto& child : parent.GetChildren()) {
            if (child->GetName() == name)
                return child.get();
            if (YControl* found = Find(*child, name))
                return found;
        }
        return nullptr;
    }
    void Press(const YControl& menu, const YString& name) {
        static_cast<YButton*>(Find(menu, name))->Click({});
        Pump();
    }

    YEnvelope curve;
    TestWindow window;
    YEnvelopeEditorControl& editor;
};

}  // namespace

TEST(EnvelopeGraphMenu, TellsWhichPointsItChanges) {
    MenuDesktop desktop;
    EXPECT_EQ(desktop.Open({1})->GetCaption(), u"Point properties");
    EXPECT_EQ(desktop.Open({1, 2})->GetCaption(), u"Properties of 2 points");
    EXPECT_EQ(desktop.Open({0, 1, 2, 3, 4})->GetCaption(), u"Properties of all points");
    // Two neighbours have nothing between them to spread, so the button isn't offered.
    EXPECT_EQ(desktop.Find(*desktop.Open({1, 2}), u"Distribute"), nullptr);
    EXPECT_EQ(desktop.Find(*desktop.Open({1}, false), u"Insert"), nullptr);
}

TEST(EnvelopeGraphMenu, ChangesItsPointsAtOnce) {
    MenuDesktop desktop;
    int changes = 0;
    desktop.editor.onNotify.AddHandler(&desktop.window, [&](const YOnNotifyParams&) { changes++; });
    auto menu = desktop.Open({0, 1, 2});
    // Point 1 goes from 0.125 to the middle between 0 and 0.5. The one press has to be one
    // notification, not one per point.
    desktop.Press(*menu, u"Distribute");
    EXPECT_EQ(desktop.curve.points[1].x, 0.25);
    EXPECT_EQ(changes, 1);
    static_cast<YCheckBox*>(desktop.Find(*menu, u"Locked"))->Toggle();
    desktop.Pump();
    EXPECT_TRUE(desktop.curve.points[2].Has(Point::Locked));
    EXPECT_FALSE(desktop.curve.points[3].Has(Point::Locked));
    // The rows of the selector are numbered like YEnvelopePointType, so the value of the enum
    // serves as the index.
    dynamic_cast<YSelector*>(desktop.Find(*menu, u"Value"))->Select(static_cast<int>(YEnvelopePointType::Saw));
    desktop.Pump();
    EXPECT_EQ(desktop.curve.points[2].type, YEnvelopePointType::Saw);
    EXPECT_EQ(dynamic_cast<YStatic*>(desktop.Find(*menu, u"Description"))->GetContent()->GetText(),
              u"Saw, curvature controls number of saw teeth.");

    // SetLine replaces the points that the menu was opened for. Its indexes would now mean others,
    // so the button has to do nothing.
    desktop.curve.SetLine(0, 1);
    const YEnvelope loaded = desktop.curve;
    desktop.Press(*menu, u"Randomize");
    EXPECT_EQ(desktop.curve, loaded) << "others have changed the curve meanwhile";
}

TEST(EnvelopeGraphMenu, DistributesPointsPastOthers) {
    MenuDesktop desktop;
    std::vector<Point>& points = desktop.curve.points;
    points.clear();
    for (double x : {0.0, 0.1, 0.2, 0.3, 0.4, 1.0})
        points.push_back({.x = x, .y = x});
    // x and y are equal at the start and heights don't change, so y tells which point it was.
    // Points 0, 1, 3 and 5 spread to 0, 1/3, 2/3 and 1; on the way 0.1 passes 0.2, and 0.3 passes
    // 0.4.
    auto menu = desktop.Open({0, 1, 3, 5});
    for (int click = 0; click < 2; click++) {  // the second one finds them where they are now
        desktop.Press(*menu, u"Distribute");
        const YPointF expected[] = {{0, 0}, {0.2, 0.2}, {1 / 3.0, 0.1}, {0.4, 0.4}, {2 / 3.0, 0.3}, {1, 1}};
        ASSERT_EQ(points.size(), std::size(expected));
        for (size_t i = 0; i < points.size(); i++) {
            EXPECT_NEAR(points[i].x, expected[i].x, 1e-9) << i;
            EXPECT_EQ(points[i].y, expected[i].y) << i;
        }
    }
    // The menu has to follow its points and not their old indexes. Those at 0.2 and 0.4 now have
    // the indexes 1 and 3 and must stay unlocked.
    static_cast<YCheckBox*>(desktop.Find(*menu, u"Locked"))->Toggle();
    desktop.Pump();
    for (const Point& point : points)
        EXPECT_EQ(point.Has(Point::Locked), point.y != 0.2 && point.y != 0.4) << point.y;
}

TEST(EnvelopeGraphMenu, HasRoomForWhatEachTypeDoes) {
    MenuDesktop desktop;
    auto menu = desktop.Open({1});
    for (int type = 0; type < YEnumCount<YEnvelopePointType>; type++) {
        dynamic_cast<YSelector*>(desktop.Find(*menu, u"Value"))->Select(type);
        desktop.Pump();
        YControl* description = desktop.Find(*menu, u"Description");
        // Measured while the menu is open with its final size, so a description too long for its
        // place is noticed for whichever type has it.
        const YSize needed = description->MeasureContent();
        EXPECT_GE(description->GetSize().width, needed.width) << type;
        EXPECT_GE(description->GetSize().height, needed.height) << type;
    }
}

TEST(EnvelopeGraphMenu, InsertsAndClearsAndCloses) {
    MenuDesktop desktop;
    auto menu = desktop.Open({0, 1, 2, 3, 4});
    desktop.Press(*menu, u"Insert");
    EXPECT_EQ(desktop.curve.points.size(), 6u);
    EXPECT_FALSE(menu->IsWindowVisible());
    // A fixed point outlasts clearing, so one point is left in the end and not none.
    desktop.curve.points[0].flags |= Point::FixedX;
    menu = desktop.Open({2, 3});
    desktop.Press(*menu, u"Clear");
    EXPECT_EQ(desktop.curve.points.size(), 4u);
    for (const bool isSure : {false, true}) {  // of the whole curve
        menu = desktop.Open({0, 1, 2, 3});
        // Clearing the whole curve asks first, and Press doesn't return before the answer. So the
        // keys are prepared here: Enter alone says yes, Tab and Enter say no. Heights that change
        // meanwhile must not make the yes invalid.
        desktop.user.WhenIdle([&] {
            for (Point& point : desktop.curve.points)  // by a slider that is automated
                point.y += 0.01;
            if (!isSure)
                desktop.user.Key(native::kTab);
            desktop.user.Key(native::kEnter);
        });
        desktop.Press(*menu, u"Clear");
        EXPECT_EQ(desktop.curve.points.size(), isSure ? 1u : 4u);
    }
}

// While it asks, a project may be loaded.
TEST(EnvelopeGraphMenu, ClearsNothingWhenItsGraphGetsAnotherCurveMeanwhile) {
    MenuDesktop desktop;
    YEnvelope other = desktop.curve;
    const YPoint place = desktop.GetGraphEditor().GetScreenOrigin();
    desktop.user.Click({place.x + 100, place.y + 40}, native::Button::Right);
    desktop.Pump();
    // Prepared before the press, since Clear waits for its answer. When the yes comes, the graph
    // already has the other curve, and the question was about the first one.
    desktop.user.WhenIdle([&] {
        desktop.editor.SetEnvelope(&other);
        desktop.user.Key(native::kEnter);
    });
    // The mouse has opened this menu, so it is reached as the first window that the main one owns.
    desktop.Press(*desktop.window.GetWindowRecord().owned[0], u"Clear");
    EXPECT_EQ(other.points.size(), 5u);
}

TEST(EnvelopeGraphMenu, DividesTheAxes) {
    MenuDesktop desktop;
    auto menu = desktop.Open({1});
    auto* box = desktop.Find(*menu, u"SnaptogridX");
    ASSERT_TRUE(box);
    // The choices open in a window that the menu owns. The menu has to stay open beside it.
    desktop.Click(*desktop.Find(*box, u"Menu"));
    ASSERT_EQ(menu->GetWindowRecord().owned.size(), 1u);
    YControl& choices = *menu->GetWindowRecord().owned[0];
    EXPECT_TRUE(choices.IsWindowVisible());
    EXPECT_TRUE(menu->IsWindowVisible());
    desktop.user.Advance(200);
    // End goes to the last choice and Enter takes it, which sets the units to 16 and closes the
    // choices.
    for (int key : {native::kEnd, native::kEnter}) {
        desktop.user.Key(key);
        desktop.Pump();
    }
    EXPECT_EQ(desktop.curve.overrideUnitsX, 16);
    EXPECT_FALSE(choices.IsWindowVisible());
    desktop.Pump();
    EXPECT_NE(desktop.GetGraphEditor().xAxis.graphRenderer, nullptr);
}

TEST(EnvelopeGraphMenu, OpensByTheRightButton) {
    MenuDesktop desktop;
    const YPoint place = desktop.GetGraphEditor().GetScreenOrigin();
    desktop.user.Click({place.x + 100, place.y + 40}, native::Button::Right);
    desktop.Pump();
    ASSERT_EQ(desktop.window.GetWindowRecord().owned.size(), 1u);
    EXPECT_TRUE(desktop.window.GetWindowRecord().owned[0]->IsWindowVisible());
}

TEST(EnvelopeGraphMenu, StaysAwayFromADoubleClickThatZooms) {
    MenuDesktop desktop;
    const YPoint place = desktop.GetGraphEditor().GetScreenOrigin();
    // With Alt the two clicks are a double click that zooms by one step, to 0.8 of the width. No
    // window may be owned afterwards, so neither of them has opened the menu.
    desktop.user.KeyDown(native::kAltKey);
    for (int i = 0; i < 2; i++) {
        desktop.user.Click({place.x + 100, place.y + 40}, native::Button::Right);
        desktop.Pump();
    }
    EXPECT_TRUE(desktop.window.GetWindowRecord().owned.empty());
    const YGraphView& view = desktop.GetGraphEditor().GetView();
    EXPECT_NEAR(view.toX - view.fromX, 0.8, 1e-9);
}

// Whoever has pulled something doesn't mean a double click by the next press.
TEST(EnvelopeGraph, TakesASecondCorrectionInAMomentForOne) {
    const struct {
        YPointF place;  // a point, a line and an empty place
        int key, way;   // in pixels
    } cases[] = {{{0.5, 0.5}, 0, 1},
                 {{0.5, 0.5}, 0, 2},
                 {{0.5, 0.5}, native::kShiftKey, 1},
                 {{0.5, 0.5}, native::kShiftKey, 2},
                 {{0.6, 0.8}, native::kControlKey, 1},
                 {{0.6, 0.5}, 0, 2},
                 {{0.6, 0.8}, native::kControlKey, 2},
                 {{0.6, 0.8}, 0, 40}};
    for (const auto& [place, key, way] : cases) {
        MenuDesktop desktop;
        const YGraphMapping& mapping = desktop.editor.GetGraph().GetMapping();
        const YPoint origin = desktop.GetGraphEditor().GetScreenOrigin();
        const native::Point hand{origin.x + static_cast<int>(std::lround(mapping.ToPixelX(place.x))),
                                 origin.y + static_cast<int>(std::lround(mapping.ToPixelY(place.y)))};
        // Presses at the same place, pulls by distance, lets go and answers the number of points.
        // The clock moves on so little that two such presses are near enough in time for a double
        // click.
        const auto press = [&](int distance) {
            desktop.user.MoveTo(hand);
            desktop.user.Press();
            desktop.Pump();
            desktop.user.MoveTo({hand.x, hand.y + distance});
            desktop.Pump();
            desktop.user.Release();
            desktop.Pump();
            desktop.user.Advance(100);
            return desktop.curve.points.size();
        };
        if (key)
            desktop.user.KeyDown(key);
        // The first press may add a point, as drawing with Ctrl does. After it the pulls up and
        // down must leave the number alone, though a pair of them, taken as a double click, would
        // delete or insert a point.
        const size_t count = press(way);
        for (int i = 0; i < 4; i++)
            EXPECT_EQ(press(i % 2 ? way : -way), count) << place.x << " " << place.y << " " << key;
        if (key)
            desktop.user.KeyUp(key);

        // With Ctrl the first press has drawn a point at (0.6, 0.8), so a double click there
        // deletes one as well. On the line and in the empty place it inserts one.
        const bool isPoint = place.x == 0.5 || key;
        press(0);
        EXPECT_EQ(press(0), isPoint ? count - 1 : count + 1) << "a double click is still one";
    }
}

// The click before it changes nothing. Without a pull both are a double click, also where the hand trembles in one.
TEST(EnvelopeGraph, PullsWhatWasJustClicked) {
    const struct {
        YPointF place;
        int aside;  // pixels
        uint8_t key;
        int index;
        double Point::*setBack;  // none: the point is deleted
    } cases[] = {{{0.5, 0.4}, 0, 0, 2, nullptr},
                 {{0.5, 0.4}, 0, native::kShift, 2, nullptr},
                 {{0.5, 0.4}, 0, native::kControl, 2, nullptr},
                 {{0.5, 0.4}, 7, 0, 2, &Point::smoothX1},
                 {{1, 0.2}, 0, 0, 4, &Point::smoothX1},
                 {{0.375, 0.6}, 0, 0, 1, &Point::c}};
    for (const auto& [place, aside, key, index, setBack] : cases)
        for (const bool isSelected : {false, true}) {
            // Plays the presses in a new window and answers a copy of the curve, so that two ways
            // can be compared. {0, 40} is a click and then a pull, {1, 1} two pulls by a pixel.
            // Presses after the first arrive as double clicks.
            const auto press = [&](const std::vector<int>& ways) {  // one press for each, after the other
                CurveWindow window;
                for (Point& point : window.curve.points)
                    point.smoothX1 = point.smoothX2 = 0.3;
                window.curve.points[1].c = 0.1;
                if (isSelected)
                    window.curve.SelectAll();
                // Smoothing and curvature bend the line away from 0.6, so its handle is looked for
                // on the curve itself.
                const double y = setBack == &Point::c ? window.curve.GetValueAt(place.x) : place.y;
                const YPoint hand = window.At(place.x, y) + YPoint{aside, 0};
                for (size_t i = 0; i < ways.size(); i++) {
                    const YPoint to = hand + YPoint{ways[i] / 2, ways[i]};
                    window.Send(i == 0 ? Kind::LeftDown : Kind::LeftDoubleClick, hand, key);
                    window.Send(Kind::MouseMove, to, key);
                    window.Send(Kind::LeftUp, to, key);
                }
                return window.curve;
            };
            // A double click on a point deletes it, so that five become four. On a bar or a handle
            // it sets the number back to 0.
            const auto isDoubleClick = [&](const YEnvelope& curve) {
                return setBack ? curve.points[index].*setBack == 0 : curve.points.size() == 4;
            };
            const testing::Message message = testing::Message() << place.x << " " << aside << " " << int{key};
            // In turn: a click before a pull makes no difference, and a pixel of trembling in the
            // second press still leaves a double click, as does a pixel in the first. Two presses
            // that both pull are corrections, even by one pixel.
            EXPECT_EQ(press({0, 40}), press({40})) << message;
            EXPECT_EQ(press({0, 1}), press({0, 0})) << message;
            EXPECT_TRUE(isDoubleClick(press({0, 0}))) << message;
            EXPECT_TRUE(isDoubleClick(press({1, 0}))) << message;
            EXPECT_FALSE(isDoubleClick(press({1, 1}))) << message << ": two corrections";
        }
}

TEST(EnvelopeGraph, TakesAGestureBackByEscape) {
    using native::Button;
    const struct {
        YPointF place;
        int aside = 0;  // pixels
        Button button = Button::Left;
        int key = 0;
        bool isDoubleClick = false;
    } cases[] = {{{0.75, 0.5}},                                       // a point
                 {{0.5, 0.5}},                                        // and a selected one
                 {{0.75, 0.5}, 7},                                    // its smoothing
                 {{0.625, 0.5}},                                      // a curvature
                 {{0.68, 0.5}},                                       // a line
                 {{0.6, 0.8}},                                        // selects others
                 {{0.6, 0.8}, 0, Button::Left, 0, true},              // a new point
                 {{0.75, 0.5}, 0, Button::Left, 0, true},             // would delete it
                 {{0.6, 0.8}, 0, Button::Left, native::kControlKey},  // draws
                 {{0.6, 0.8}, 0, Button::Middle},
                 {{0.73, 0.8}, 0, Button::Right, native::kControlKey}};  // sweeps away
    for (const auto& [place, aside, button, key, isDoubleClick] : cases) {
        MenuDesktop desktop;
        native::MemoryBackend& user = desktop.user;
        const testing::Message message = testing::Message() << place.x << " " << place.y << " " << aside << " " << key;
        const YGraphMapping& mapping = desktop.editor.GetGraph().GetMapping();
        const YPoint origin = desktop.GetGraphEditor().GetScreenOrigin();
        const native::Point hand{origin.x + aside + static_cast<int>(std::lround(mapping.ToPixelX(place.x))),
                                 origin.y + static_cast<int>(std::lround(mapping.ToPixelY(place.y)))};
        const auto moveBy = [&](int way) {
            user.MoveTo({hand.x + way, hand.y + way});
            desktop.Pump();
        };
        // This is the first click of the two; the press of the gesture below then makes it a
        // double click.
        if (isDoubleClick)
            user.Click(hand);
        desktop.Pump();
        for (int i : {0, 2})
            desktop.curve.points[i].flags |= Point::Selected;
        const YEnvelope before = desktop.curve;
        // The curve as its owner saw it at the last notification. Taking the gesture back without
        // saying so would leave the owner with a state that no longer exists.
        YEnvelope told = before;
        desktop.editor.onNotify.AddHandler(&desktop.window, [&](const YOnNotifyParams&) { told = desktop.curve; });

        if (key)
            user.KeyDown(key);
        user.MoveTo(hand);
        user.Press(button);
        for (int way : {10, 20})
            moveBy(way);
        // Makes sure that the gesture has done something, or the rest would prove nothing. A
        // changed selection counts as a difference too.
        EXPECT_NE(desktop.curve, before) << message;
        for (int i = 0; i < 3; i++)  // the key repeats itself
            user.KeyDown(native::kEscape);
        desktop.Pump();
        EXPECT_EQ(desktop.curve, before) << message;
        // The button is still down. Neither this move nor the release may take the gesture up
        // again, and the release of the right button may not open the menu.
        moveBy(30);
        user.KeyUp(native::kEscape);
        if (key)
            user.KeyUp(key);
        user.Release(button);
        desktop.Pump();
        EXPECT_EQ(desktop.curve, before) << message;
        EXPECT_EQ(told, before) << message;
        EXPECT_TRUE(desktop.window.GetWindowRecord().owned.empty()) << message << ": no menu";
        EXPECT_TRUE(desktop.window.IsWindowVisible()) << message;
        // Without a gesture Escape closes the window. The repeated presses above came while the
        // button was held and weren't allowed to do that.
        user.Key(native::kEscape);
        desktop.Pump();
        EXPECT_FALSE(desktop.window.IsWindowVisible()) << message;
    }
}

TEST(EnvelopeGraph, KeepsACurveThatComesDuringAGestureInSpiteOfEscape) {
    for (const uint8_t key : std::initializer_list<uint8_t>{0, native::kControl})
        for (const bool isPreset : {false, true}) {
            CurveWindow window;
            YXMLItem preset(u"preset");
            const YEnvelope before = window.curve;
            window.curve.Offset(0, 0.1, false);
            window.graph.StorePresetSettings(preset);
            // Loaded once in advance, to have the curve in exactly the form that loading gives it.
            // Then the old one is put back for the gesture.
            window.graph.LoadPresetSettings(preset);
            const YEnvelope loaded = window.curve;
            window.curve = before;
            window.Send(Kind::LeftDown, window.At(0.25, 0.8), key);
            window.Send(Kind::MouseMove, window.At(0.3, 0.6), key);
            if (isPreset)
                window.graph.LoadPresetSettings(preset);
            else
                window.curve = loaded;
            // Escape still belongs to the gesture, so it is used up, but it must not put the curve
            // from before the press over the one that has just come.
            EXPECT_TRUE(window.SendKey(Kind::KeyDown, native::kEscape)) << "the hand still holds it";
            window.Send(Kind::MouseMove, window.At(0.4, 0.6), key);
            window.Send(Kind::LeftUp, window.At(0.4, 0.6), key);
            EXPECT_EQ(window.curve, loaded) << int{key} << isPreset;
        }
}

// It made room for the audio thread, and plays what it was told last.
TEST(EnvelopeGraph, TellsItsOwnerWhatEscapeTakesBackAndLeavesItTheRoom) {
    constexpr size_t kRoom = 16;
    CurveWindow window;
    // The capacity is checked again at the end. Putting a vector with less room in place of this
    // one would pass the comparison of the curves and fail there.
    window.curve.points.reserve(kRoom);
    const YEnvelope before = window.curve;
    window.Send(Kind::LeftDown, window.At(0.4, 0.2));  // selects
    // The wheel turns over point 1 while the left button holds a rectangle for selecting. So the
    // curve changes within the gesture, and Escape has to send a second notification when it takes
    // that back.
    window.Send(Kind::MouseWheel, window.At(0.25, 0.8), 0, 120);
    EXPECT_EQ(window.Changes(), 1);
    window.SendKey(Kind::KeyDown, native::kEscape);
    EXPECT_EQ(window.Changes(), 1);
    EXPECT_EQ(window.curve, before);
    EXPECT_GE(window.curve.points.capacity(), kRoom);
}

// A threshold that the host moves takes the drawn one along, and a preset brings other points.
TEST(EnvelopeGraph, DeletesByADoubleClickOnlyWhatItHolds) {
    CurveWindow window;
    std::vector<Point>& points = window.curve.points;
    // change runs between the second press and its release. The deletion has to cope with what
    // happened to the curve in that moment.
    const auto doubleClick = [&](const std::function<void()>& change) {
        const YPoint place = window.At(points[2].x, points[2].y);
        for (const Kind kind : {Kind::LeftDown, Kind::LeftUp, Kind::LeftDoubleClick})
            window.Send(kind, place);
        change();
        window.Send(Kind::LeftUp, place);
    };
    // Offset leaves the points the same ones, so the held one at 0.5 is still deleted. The
    // insertion further down shifts the indexes: four points become five, and none may be deleted
    // in place of the held one.
    doubleClick([&] { window.curve.Offset(0, 0.1, false); });
    ASSERT_EQ(points.size(), 4u);
    EXPECT_EQ(points[1].x, 0.25);
    EXPECT_EQ(points[2].x, 0.75);
    doubleClick([&] { points.insert(points.begin() + 1, {.x = 0.1}); });
    EXPECT_EQ(points.size(), 5u);
}

TEST(EnvelopeGraph, AddsNothingBehindAPointThatHidesAtItsLeftEnd) {
    for (const double hidden : {0.0003, 0.002}) {
        CurveWindow window({{0, 0}, {hidden, 0.0003}, {0.5, 0.5}, {1, 1}});
        const YPoint end = window.At(0, 0);
        // The hidden point is about two pixels or less from the end, and the click falls 3 pixels
        // beside the end, still on it for the eye. Neither may a point be added behind the hidden
        // one, nor the hidden one be deleted.
        window.DoubleClick({end.x + 3, end.y - 1});
        EXPECT_EQ(window.curve.points.size(), 4u) << hidden;
    }
}

TEST(EnvelopeGraph, KnowsADoubleClickAlsoWhereTheHandTrembles) {
    for (const bool zooms : {false, true}) {  // with Alt
        MenuDesktop desktop;
        YGraphEditor& editor = desktop.GetGraphEditor();
        if (zooms) {
            // The view is 0.2 wide. With Alt the double click widens it to 0.2 / 0.8 = 0.25 and
            // adds no point. Without Alt the view stays as it is and a sixth point appears, though
            // the hand slips by 3 pixels in both presses.
            editor.SetView({0.4, 0.6, 0.4, 0.6});
            desktop.user.KeyDown(native::kAltKey);
        }
        const YPoint origin = editor.GetScreenOrigin();
        for (int i = 0; i < 2; i++) {
            desktop.user.MoveTo({origin.x + 150, origin.y + 20});
            desktop.user.Press();
            desktop.Pump();
            desktop.user.MoveTo({origin.x + 153, origin.y + 17});
            desktop.Pump();
            desktop.user.Release();
            desktop.Pump();
        }
        EXPECT_EQ(desktop.curve.points.size(), zooms ? 5u : 6u);
        EXPECT_NEAR(editor.GetView().toX - editor.GetView().fromX, zooms ? 0.25 : 1, 1e-9);
    }
}

TEST(EnvelopeEditorControl, HasAxesForTheRangesOfItsCurve) {
    MenuDesktop desktop;
    desktop.curve.minX = -0.5;
    // Giving the editor the same curve again makes its axes follow the new minimum.
    desktop.editor.SetEnvelope(&desktop.curve);
    const auto& labels = static_cast<const YAxisRendererList*>(desktop.GetGraphEditor().xAxis.renderer)->GetLabels();
    EXPECT_EQ(labels.front().content->GetText(), u"-50%");
    EXPECT_TRUE(desktop.editor.IsEnabled());
    desktop.editor.SetEnvelope(nullptr);
    EXPECT_FALSE(desktop.editor.IsEnabled());
}

TEST(EnvelopePresets, KeepCurvesOfTheSameRanges) {
    const TestHome home;
    TestDesktop desktop;
    TestWindow window;
    YEnvelope curve;
    curve.SetLine(0, 1);
    auto& editor = window.AddChild<YEnvelopeEditorControl>(u"editor", &curve);
    editor.AddPresetButtons(window);
    window.Open();
    int changes = 0;
    editor.onNotify.AddHandler(&window, [&](const YOnNotifyParams&) { changes++; });
    const auto press = [&](const YString& name) {
        for (const auto& button : window.GetExtraCaptionButtons())
            if (button->name == name)
                button->OnStyleButtonClick(window, false);
        desktop.user.Advance(200);
        desktop.Pump();
    };
    // The list is looked for in the window that stands last, the one just opened. A cast to a
    // reference throws when the control is of another type.
    const auto getList = [&]() -> YListBoxBase& {
        return dynamic_cast<YListBoxBase&>(*MenuDesktop::Find(*desktop.windows.GetWindows().back(), u"listbox"));
    };
    const auto open = [&] {  // answers how many presets there are to choose from
        press(u"presetbutton");
        return getList().GetItemCount();
    };
    EXPECT_EQ(open(), 0);
    // Stores the line from 0 to 1. After SetLine(1, 0) the next preset brings it back, seen by the
    // height 0 in front and by a single notification.
    desktop.Click(*MenuDesktop::Find(getList(), u"add"));
    curve.SetLine(1, 0);
    press(u"presetnext");
    EXPECT_EQ(curve.points.front().y, 0);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(open(), 1);
    desktop.user.Key(native::kEscape);
    desktop.Pump();
    // The stored preset belongs to the former range, so with 2 as the upper end the list is empty
    // again.
    curve.maxY = 2;
    EXPECT_EQ(open(), 0);
}
