/*
 * Drives a graph editor through synthetic system events and checks painting order, mouse routing,
 * mapping, zooming, snapping, readouts and saved state. The window holds three graphs that append
 * their letter to one shared log whenever they paint or are asked about the mouse, so the order of
 * letters shows the order of calls. Tests therefore clear the log right before the event they
 * examine. Views are given as shares of the full range in the order fromX, toX, fromY, toY, with 0
 * to 1 meaning everything.
 */
#include <cmath>

#include "graphs/editor/YAxisRendererList.h"
#include "graphs/editor/YGraphEditor.h"
#include "graphs/editor/YGraphWithRanges.h"
#include "gui/TestTree.h"
#include "platform/window/Keys.h"

using Kind = YSystemEvent::Kind;

namespace {

// Tells when it was painted and asked, and answers as it is told.
struct TestGraph : YGraphWithRanges<YGraphWithRangesBase<0, 10, -80, 0>> {
    TestGraph(std::string name, std::string& log) : name(std::move(name)), log(log) {}
    void Paint(YGraphEditor& editor, YDrawer&) override {
        log += name;
        if (!readout.IsEmpty())
            editor.ShowReadout(readout);
    }
    // The log records that the graph was asked, even when it declines; returning true keeps the
    // event from the graphs after it and from the editor's own zooming.
    bool HandleMouse(YGraphEditor&, const YSystemEvent&) override {
        log += name;
        return handles;
    }
    bool SaveState(YXMLItem& item) const override {
        item.SetAttributeInt(u"state", state);
        return true;
    }
    void LoadState(const YXMLItem& item) override { state = item.GetAttributeInt(u"state"); }

    std::string name;
    // A reference, so that the graphs of one window write into the same string and their order can
    // be read from it.
    std::string& log;
    YString readout;
    bool handles = false;
    int state = 0;
};

// The base class comes first and supplies the root that the editor is added to. The log is
// declared before the graphs because they bind to it. Being members, the graphs are destroyed
// before the base with its controls.
struct EditorWindow : TestTree {
    explicit EditorWindow(YSize size = {500, 300}) : TestTree(size), editor(root.AddChild<YGraphEditor>(u"editor")) {
        root.SetClientControl(&editor);
        for (TestGraph* graph : {&a, &b, &c})
            editor.AddGraph(*graph, true);
        Show();
        // Drops what the graphs logged while they were added and shown.
        log.clear();
    }
    // Returns the letters of one full repaint, the bottommost graph first. The editor is
    // invalidated by hand because tests change the fields of graphs directly.
    std::string Painted() {
        log.clear();
        editor.Invalidate();
        Repaint();
        return log;
    }
    void Drag(YPoint from, YPoint to, uint8_t modifiers) {
        // The first element names std::pair, which fixes the type of the list; the bare braces
        // after it could not be deduced. The release happens at the same point as the move.
        for (auto [kind, point] : {std::pair{Kind::LeftDown, from}, {Kind::MouseMove, to}, {Kind::LeftUp, to}})
            root.SendSystemEvent({.kind = kind, .point = point, .modifiers = {modifiers}});
    }
    void Type(char16_t character) { root.SendSystemEvent({.kind = Kind::Character, .character = character}); }

    std::string log;
    TestGraph a{"A", log}, b{"B", log}, c{"C", log};
    YGraphEditor& editor;
};

}  // namespace

TEST(GraphEditor, HasRoomForItsPlot) {
    YControl window(nullptr);
    PlainStyle style;
    window.SetStyle(&style);
    YGraphEditor& editor = window.AddChild<YGraphEditor>(u"editor");
    // The adapted size is larger than the content by 96 pixels in both directions.
    EXPECT_EQ(editor.MeasureContent(), (YSize{106, 52}));
    EXPECT_EQ(editor.GetAdaptedSize(), (YSize{202, 148}));
}

TEST(GraphEditor, PaintsTheFirstGraphAboveTheOthers) {
    EditorWindow window;
    // Painting runs from the last graph to the first, so A, added first, ends up on top. As a
    // foreground graph B moves to the end of that order, which gives CAB.
    EXPECT_EQ(window.Painted(), "CBA");
    window.b.isForeground = true;
    EXPECT_EQ(window.Painted(), "CAB");
    window.a.isVisible = false;
    EXPECT_EQ(window.Painted(), "CB");
    window.editor.RemoveAllGraphs();
    // The second call meets an editor that is already empty and must do no harm.
    window.editor.RemoveAllGraphs();
    EXPECT_EQ(window.Painted(), "");
}

TEST(GraphEditor, GivesTheMouseToTheFirstGraphThatWantsIt) {
    EditorWindow window;
    // A graph that is not editable is skipped without being asked, so A is missing from both logs
    // below.
    window.a.isEditable = false;
    window.b.handles = true;
    window.Send(Kind::MouseMove, {200, 100});
    window.log.clear();
    window.Send(Kind::MouseWheel, {200, 100});
    EXPECT_EQ(window.log, "B");
    EXPECT_EQ(window.editor.GetView(), YGraphView());
    window.b.handles = false;
    window.log.clear();
    // B declines now, C is asked next and declines too, and only then the editor zooms: the width
    // of the view goes from 1 to 0.8.
    window.root.SendSystemEvent({.kind = Kind::MouseWheel, .point = {200, 100}, .wheel = 120});
    EXPECT_EQ(window.log, "BC");
    EXPECT_NEAR(window.editor.GetView().toX - window.editor.GetView().fromX, 0.8, 1e-9);
}

TEST(GraphEditor, LeadsFromValuesToPixelsAndBack) {
    EditorWindow window;
    const YRect& plot = window.editor.GetPlot();
    // Taken once and read again after the view has changed; the later checks hold only if it
    // follows the editor.
    const YGraphMapping& mapping = window.a.GetMapping();
    EXPECT_EQ(mapping.ToPixelX(0), plot.left);
    EXPECT_EQ(mapping.ToPixelX(10), plot.right);
    EXPECT_EQ(mapping.ToPixelY(-80), plot.bottom);
    EXPECT_EQ(mapping.ToPixelY(0), plot.top);
    // A quarter to a half of 0 to 10 is 2.5 to 5, and the lower edge at half of -80 to 0 is -40.
    window.editor.SetView({0.25, 0.5, 0.5, 1});
    EXPECT_NEAR(mapping.ToX(plot.left), 2.5, 1e-9);
    EXPECT_NEAR(mapping.ToX(plot.right), 5, 1e-9);
    EXPECT_NEAR(mapping.ToY(plot.bottom), -40, 1e-9);
    EXPECT_NEAR(mapping.ToPixelY(mapping.ToY(123)), 123, 1e-9);
}

TEST(GraphEditor, ZoomsByGesturesAndKeys) {
    EditorWindow window;
    YGraphEditor& editor = window.editor;
    const YRect& plot = editor.GetPlot();
    const YPoint middle{(plot.left + plot.right) / 2, (plot.top + plot.bottom) / 2};
    window.Drag(plot.TopLeft(), middle, native::kAlt);
    // Up to the middle the rectangle covers the left half and the upper half. The edges at the
    // plot's border are exact, while the middle is rounded to a whole pixel and needs the wider
    // tolerance.
    EXPECT_NEAR(editor.GetView().fromX, 0, 1e-9);
    EXPECT_NEAR(editor.GetView().toX, 0.5, 0.01);
    EXPECT_NEAR(editor.GetView().fromY, 0.5, 0.01);
    EXPECT_NEAR(editor.GetView().toY, 1, 1e-9);

    window.Drag(middle, {middle.x - 50, middle.y - 20}, native::kAlt | native::kControl);
    // Half of the range fills the plot, so a pixel is worth half of 1 / width. Pulling 50 pixels
    // to the left moves the view to the right by 50 / width / 2, and pulling upwards lowers it.
    EXPECT_NEAR(editor.GetView().fromX, 50.0 / (plot.right - plot.left) / 2, 0.01) << "the view follows the hand";
    EXPECT_NEAR(editor.GetView().toX - editor.GetView().fromX, 0.5, 0.01);
    EXPECT_LT(editor.GetView().toY, 0.99);

    const YGraphView before = editor.GetView();
    window.Drag(middle, {middle.x, middle.y + 30}, native::kAlt);
    EXPECT_EQ(editor.GetView(), before) << "a rectangle without width";

    window.Type(u'1');
    EXPECT_EQ(editor.GetView(), YGraphView());
    window.Type(u'0');
    EXPECT_NEAR(editor.GetView().toX - editor.GetView().fromX, 0.0751, 1e-4);
    // The sum of both edges is twice the centre: 1 while centred, less after the left key, more
    // after the up key.
    EXPECT_NEAR(editor.GetView().toX + editor.GetView().fromX, 1, 1e-9);
    window.SendKey(Kind::KeyDown, native::kLeft);
    EXPECT_LT(editor.GetView().toX + editor.GetView().fromX, 1);
    window.SendKey(Kind::KeyDown, native::kUp);
    EXPECT_GT(editor.GetView().toY + editor.GetView().fromY, 1);
}

TEST(GraphEditor, ZoomsToWhatIsDrawnOfARectangle) {
    const YGraphView views[] = {{}, {0.25, 0.5, 0.5, 1}};
    // Each distance leads out of the plot, one for each diagonal direction, so the far edges of
    // the rectangle have to be cut at the plot.
    for (const YGraphView& view : views)
        for (const YPoint by : {YPoint{900, 700}, {-900, 700}, {900, -700}, {-900, -700}}) {
            EditorWindow window;
            window.editor.SetView(view);
            const YRect& plot = window.editor.GetPlot();
            const YPoint start{plot.left + 100, plot.top + 100};
            // Read before the drag, because the zoom changes what the pixels mean.
            const double x = window.editor.PixelToViewX(start.x), y = window.editor.PixelToViewY(start.y);
            window.Drag(start, start + by, native::kAlt);
            const YGraphView& shown = window.editor.GetView();
            // The edge where the drag began becomes one limit and the old view supplies the other.
            // Dragging right and down in the second view gives x to 0.5 and 0.5 to y, since pixels
            // grow downwards and values upwards.
            EXPECT_NEAR(shown.fromX, by.x > 0 ? x : view.fromX, 1e-9) << view.fromX << " " << by.x << " " << by.y;
            EXPECT_NEAR(shown.toX, by.x > 0 ? view.toX : x, 1e-9) << view.fromX << " " << by.x << " " << by.y;
            EXPECT_NEAR(shown.fromY, by.y > 0 ? view.fromY : y, 1e-9) << view.fromX << " " << by.x << " " << by.y;
            EXPECT_NEAR(shown.toY, by.y > 0 ? y : view.toY, 1e-9) << view.fromX << " " << by.x << " " << by.y;
        }
}

// Whatever comes under the pointer meanwhile.
TEST(GraphEditor, ZoomsOnByTheWheelUntilThePointerLeavesOrPresses) {
    constexpr YPoint kPlace{200, 100};
    using Steps = std::vector<std::pair<Kind, YPoint>>;
    const struct {
        const char* name;
        // Sent between two turns of the wheel. The trembling pointer ends 6 pixels from the first
        // turn on both axes but only 3 from the latest one, so distance counts from the latest
        // turn; a single move by 5 pixels already ends the zooming, and coming back does not
        // resume it.
        Steps between;
        bool zoomsOn;
    } cases[] = {
        {"at once", {}, true},
        {"trembling",
         {{Kind::MouseMove, {203, 97}}, {Kind::MouseWheel, {203, 97}}, {Kind::MouseMove, {206, 94}}},
         true},
        {"elsewhere", {{Kind::MouseMove, {205, 100}}}, false},
        {"back again", {{Kind::MouseMove, {200, 120}}, {Kind::MouseMove, kPlace}}, false},
        {"back from outside", {{Kind::MouseMove, {600, 100}}, {Kind::MouseMove, kPlace}}, false},
        {"clicked", {{Kind::LeftDown, kPlace}, {Kind::LeftUp, kPlace}}, false},
        {"clicked right", {{Kind::RightDown, kPlace}, {Kind::RightUp, kPlace}}, false},
    };
    for (const auto& [name, between, zoomsOn] : cases) {
        EditorWindow window;
        window.Send(Kind::MouseWheel, kPlace);
        // Set only after the first turn, which no graph wanted and which therefore began to zoom.
        // From here on A would take the wheel if it were asked.
        window.a.handles = true;
        for (const auto& [kind, point] : between)
            window.Send(kind, point);
        const YGraphView before = window.editor.GetView();
        window.log.clear();
        window.Send(Kind::MouseWheel, between.empty() ? kPlace : between.back().second);
        EXPECT_EQ(window.log, zoomsOn ? "" : "A") << name;
        EXPECT_EQ(window.editor.GetView() != before, zoomsOn) << name;
    }
}

TEST(GraphEditor, SnapsToTheGridOfItsRenderer) {
    // The editor keeps only a pointer to it, so it is declared before the window and outlives it.
    const YAxisRendererPercents percents(0, 100, 25);
    EditorWindow window;
    EXPECT_EQ(window.editor.SnapX(0.3), 0.3) << "no renderer, nothing to snap to";
    window.editor.xAxis.renderer = &percents;
    // Steps of 25 percent in 5 parts give a grid of 0.05: 0.02 goes down to 0, 0.03 up to 0.05,
    // and values outside the range end at 0 or 1.
    window.editor.xAxis.subdivisions = 5;
    window.editor.RequestLayout();
    window.Painted();
    const struct { double from, to; } cases[] = {{-1, 0}, {0.02, 0}, {0.03, 0.05}, {0.26, 0.25}, {0.99, 1}, {2, 1}};
    for (auto [from, to] : cases)
        EXPECT_NEAR(window.editor.SnapX(from), to, 1e-9) << from;
    window.editor.SetView({0.5, 0.55, 0, 1});
    window.Painted();
    EXPECT_EQ(window.editor.SnapX(0.512), 0.512) << "zoomed in to where texts take over";
}

TEST(GraphEditor, PlacesReadoutsBesideThePointer) {
    const YRect plot{0, 0, 400, 300};
    const struct {
        YPoint pointer;
        YRect box;
    } cases[] = {{{100, 50}, {120, 40, 179, 59}}, {{390, 50}, {309, 40, 370, 59}}, {{100, 295}, {120, 278, 179, 299}}};
    for (const auto& [pointer, box] : cases)
        EXPECT_EQ(YGraphEditor::PlaceReadout(plot, pointer, {60, 20}), box) << pointer.x;
}

TEST(GraphEditor, KeepsTheStateOfItsGraphsAndItsView) {
    YXMLItem state(u"state");
    {
        EditorWindow window;
        window.a.state = 5;
        window.c.state = 7;
        window.editor.SetView({0.2, 0.4, 0.6, 0.9});
        EXPECT_TRUE(window.editor.SaveState(state));
    }
    // Graphs are saved under their index from 0, so this takes away the entry of B, which then has
    // to keep the state it has.
    state.FindSubItem(u"graph1")->Delete();
    EditorWindow window;
    window.b.state = 3;
    window.editor.RestoreState(state);
    EXPECT_EQ(window.a.state, 5);
    EXPECT_EQ(window.b.state, 3) << "nothing was saved for it";
    EXPECT_EQ(window.c.state, 7);
    EXPECT_NEAR(window.editor.GetView().fromY, 0.6, 1e-9);
    EXPECT_NEAR(window.editor.GetView().toX, 0.4, 1e-9);
}

TEST(GraphEditor, PaintsAnOverlayWhereItsGraphStands) {
    struct Mark : YGraph {
        Mark() { isOverlay = true; }
        void Paint(YGraphEditor& editor, YDrawer& drawer) override {
            drawer.FillRectangle(YRect::At(editor.GetPlot().TopLeft(), 4, 4), YColor(255, 0, 0));
        }
    } mark;
    EditorWindow window;
    window.editor.AddGraph(mark);
    window.Show();
    const YRect& plot = window.editor.GetPlot();
    EXPECT_EQ(window.At(plot.left + 2, plot.top + 2), YColor(255, 0, 0));
    // Whatever child lies over the plot must not accept input, or the graphs below would no longer
    // get the mouse.
    EXPECT_FALSE(window.editor.ChildAt(plot.TopLeft()) && window.editor.ChildAt(plot.TopLeft())->options.acceptsInput);
    window.editor.RemoveAllGraphs();
    // The mark outlives the window, so removing it has to clear its pointer to the painter.
    EXPECT_EQ(mark.overlayPainter, nullptr);
}
