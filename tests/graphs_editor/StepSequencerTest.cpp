/*
 * Checks the window in which steps are drawn by hand, once opened from the menu of a curve and
 * once working directly on an array of steps. The desktops turn shares of the plot into mouse
 * events, press buttons by name and then pump the queue, so that results are in place before they
 * are checked. With a curve, drawing stays in the window until it is accepted; with an array, each
 * stroke changes the caller's steps at once and cancelling puts them back.
 */
#include <stdexcept>

#include "controls/YControlValue.h"
#include "graphs/editor/YEnvelopeEditorControl.h"
#include "graphs/editor/YEnvelopeGraphMenu.h"
#include "graphs/editor/YStepSequencerEditor.h"
#include "gui/TestDesktop.h"

using Kind = YSystemEvent::Kind;

namespace {

// Searches depth first, looking at a child before its descendants, and returns null if the name is
// missing. The callers below dereference the result unchecked, so the names they pass must exist.
YControl* Find(const YControl& parent, const YString& name) {
    for (const auto& child : parent.GetChildren()) {
        if (child->GetName() == name)
            return child.get();
        if (YControl* found = Find(*child, name))
            return found;
    }
    return nullptr;
}

// Steps in their window, and the hand that draws them. Places are shares of the plot, counted from its lower left.
struct StepsDesktop : TestDesktop {
    void Send(YStepSequencerEditor& window, Kind kind, double x, double y) {
        const auto& editor = static_cast<YGraphEditor&>(*Find(window, u"graph"));
        const YRect& plot = editor.GetPlot();
        // Shares below 0 or above 1 are carried on beyond the plot, which lets tests press and
        // move outside it.
        const YPoint place{static_cast<int>(std::lerp(plot.left, plot.right, x)),
                           static_cast<int>(std::lerp(plot.bottom, plot.top, y))};
        window.SendSystemEvent({.kind = kind, .point = editor.GetWindowPosition() + place});
    }
    void DrawStairs(YStepSequencerEditor& window, int count) {
        Send(window, Kind::LeftDown, 0.5 / count, -0.02);
        for (int i = 0; i < count; i++)
            Send(window, Kind::MouseMove, (i + 0.5) / count, 1.04 * i / (count - 1) - 0.02);
        Send(window, Kind::LeftUp, 1 - 0.5 / count, 1);
        Pump();
    }
    void Press(YControl& window, const YString& name) {
        static_cast<YButton&>(*Find(window, name)).Click({});
        Pump();
    }
};

// A curve of which a part is shown, as the threshold is.
struct CurveDesktop : StepsDesktop {
    CurveDesktop() : editor(window.AddChild<YEnvelopeEditorControl>(u"editor", nullptr)) {
        curve.minY = -80;
        curve.maxY = 0;
        curve.SetLine(-50, -30);
        editor.SetEnvelope(&curve, &lock);
        // Only -60 to -20 of the curve's -80 to 0 is shown, and the steps have to span this part.
        editor.GetGraph().shownRanges = YGraphRanges{0, 1, -60, -20};
        editor.GetGraph().fillBase = -60;
        editor.onNotify.AddHandler(&window, [this](const YOnNotifyParams&) { changes++; });
        window.SetClientControl(&editor);
        window.Open();
    }
    // Opens the window as a user would, through the menu, and finds it among the windows owned by
    // the main one. A second call replaces the menu. The exception makes a missing window fail the
    // test instead of returning a bad reference.
    YStepSequencerEditor& OpenSteps() {
        YEnvelopeGraph& graph = editor.GetGraph();
        menu = std::make_unique<YEnvelopeGraphMenu>(*graph.GetEditor(), graph, YPoint{100, 60}, std::vector{0}, true);
        menu->Open();
        Pump();
        Press(*menu, u"StepSequencer");
        for (YControl* owned : window.GetWindowRecord().owned)
            if (auto* steps = dynamic_cast<YStepSequencerEditor*>(owned))
                return *steps;
        throw std::runtime_error("no step sequencer");
    }

    // The lock and the curve come before the window because the editor in it keeps pointers to
    // them and has to go first.
    YLock lock;
    YEnvelope curve;
    TestWindow window;
    YEnvelopeEditorControl& editor;
    std::unique_ptr<YEnvelopeGraphMenu> menu;
    int changes = 0;
};

}  // namespace

TEST(StepSequencer, MakesStairsFromTheBottomToTheTopOfWhatACurveShows) {
    CurveDesktop desktop;
    YStepSequencerEditor& steps = desktop.OpenSteps();
    EXPECT_TRUE(steps.IsWindowVisible());
    EXPECT_FALSE(desktop.menu->IsWindowVisible());
    desktop.DrawStairs(steps, 8);
    EXPECT_EQ(desktop.changes, 0);
    desktop.Press(steps, u"okbutton");
    ASSERT_EQ(desktop.curve.points.size(), 8u);
    for (int i = 0; i < 8; i++) {
        EXPECT_NEAR(desktop.curve.points[i].x, i / 8.0, 1e-6);
        // Eight steps from -60 to -20 rise by 40 / 7 each. Whole pixels cost some precision in
        // between, hence the tolerance of 1, while both ends are checked exactly below.
        EXPECT_NEAR(desktop.curve.points[i].y, -60 + 40 * i / 7.0, 1) << i;
        EXPECT_EQ(desktop.curve.points[i].type, YEnvelopePointType::Stairs);
    }
    EXPECT_EQ(desktop.curve.points.front().y, -60);
    EXPECT_EQ(desktop.curve.points.back().y, -20);
    EXPECT_EQ(desktop.changes, 1);
}

TEST(StepSequencer, LeavesTheCurveAloneUnlessItIsAccepted) {
    CurveDesktop desktop;
    const YEnvelope before = desktop.curve;
    YStepSequencerEditor& steps = desktop.OpenSteps();
    const YStepArray first = steps.GetGraph().CopySteps();
    EXPECT_EQ(first.count, 8);
    desktop.DrawStairs(steps, 8);
    static_cast<YControlValue&>(*Find(steps, u"Count")).SetNormalized(1);
    desktop.Pump();
    EXPECT_EQ(steps.GetGraph().CopySteps().count, 32);
    desktop.Press(steps, u"cancelbutton");
    EXPECT_EQ(desktop.curve, before);
    EXPECT_EQ(desktop.changes, 0);
    // Opening again derives the steps from the unchanged curve, so neither the drawn stairs nor
    // the count of 32 may be left over.
    EXPECT_EQ(desktop.OpenSteps().GetGraph().CopySteps(), first);
    desktop.editor.SetEnvelope(nullptr);  // closes the window
    desktop.Pump();
    EXPECT_EQ(desktop.curve, before);
}

TEST(StepSequencer, GivesStepsTheChosenShapeAndPutsAllBackByCancel) {
    StepsDesktop desktop;
    YStepArray steps{.count = 4};
    steps.Fill(0.25f);
    steps.shapes[31] = 7;
    const YStepArray before = steps;
    // The window works on this very array, so the test reads the strokes from it without accepting
    // them first.
    YStepSequencerEditor window(nullptr, u"steps", u"Steps", steps, true);
    window.ShowModeless();
    desktop.Pump();
    desktop.Press(window, u"Type5");
    desktop.DrawStairs(window, 4);
    EXPECT_EQ(steps.levels[0], -1);
    EXPECT_EQ(steps.levels[3], 1);
    EXPECT_EQ(steps.shapes[3], 5);
    // Pressing the chosen shape again releases it. The right press at 0.9 then hits the last of
    // four steps and sets its level to the base line, whatever the height of the pointer, but
    // leaves its shape.
    desktop.Press(window, u"Type5");
    desktop.Send(window, Kind::RightDown, 0.9, 0.5);
    EXPECT_EQ(steps.levels[3], -1) << "the base line";
    EXPECT_EQ(steps.shapes[3], 5) << "no shape is chosen any more";

    const YStepArray drawn = steps;
    YXMLItem preset(u"preset");
    window.StorePresetSettings(preset);
    desktop.Press(window, u"RandomValues");
    desktop.Press(window, u"RandomShapes");
    EXPECT_NE(steps, drawn);
    window.LoadPresetSettings(preset);
    for (int i = 0; i < 4; i++)
        EXPECT_NEAR(steps.levels[i], drawn.levels[i], 1e-5) << i;  // stored as text
    EXPECT_TRUE(std::equal(steps.shapes.begin(), steps.shapes.begin() + 4, drawn.shapes.begin()));
    // Goes back to the steps the window was opened with, not to the preset loaded last.
    desktop.Press(window, u"cancelbutton");
    EXPECT_EQ(steps, before);
}

TEST(StepSequencer, ChangesOnlyStepsThatAreSeen) {
    StepsDesktop desktop;
    YStepArray steps{.count = 8};
    steps.Fill(0.25f);
    YStepSequencerEditor window(nullptr, u"steps", u"Steps", steps);
    window.ShowModeless();
    desktop.Pump();
    // The middle half of eight steps shows steps 2 to 5.
    static_cast<YGraphEditor&>(*Find(window, u"graph")).SetView({0.25, 0.75, 0, 1});
    for (const Kind press : {Kind::LeftDown, Kind::RightDown})
        for (const double x : {-0.1, 1.0})
            desktop.Send(window, press, x, 0.9);
    // 0.1 of the view is 0.3 of the whole and falls on step 2; 0.9 is 0.7 and falls on step 5. The
    // moves to -0.1 and 1.1 would hit the hidden steps 1 and 6. Steps 3 and 4 keep 0.25, because a
    // jump of the pointer does not fill what lies between.
    desktop.Send(window, Kind::LeftDown, 0.1, 1.02);
    for (const double x : {-0.1, 0.9, 1.1})
        desktop.Send(window, Kind::MouseMove, x, 1.02);
    const float expected[] = {0.25f, 0.25f, 1, 0.25f, 0.25f, 1, 0.25f, 0.25f};
    EXPECT_TRUE(std::ranges::equal(std::span(steps.levels).first(8), expected));
}
