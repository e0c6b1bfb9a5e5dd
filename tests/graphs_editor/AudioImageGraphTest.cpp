/*
 * Paints the image of a sound into a small editor and reads the pixels back. AudioTree puts graph
 * and editor together, and GetLoudPart repaints and turns ten columns of the plot into a string,
 * so that a test can compare what is seen after a change of sound or view.
 */
#include "graphs/editor/YAudioImageGraph.h"

#include "graphs/editor/YGraphEditor.h"
#include "gui/TestTree.h"
#include "io/YAudioSample.h"

namespace {

// A sound in an editor without labels and zoomers.
struct AudioTree : TestTree {
    AudioTree() : TestTree({221, 121}), editor(root.AddChild<YGraphEditor>(u"editor")) {
        editor.xAxis.hasLabels = editor.yAxis.hasLabels = false;
        editor.SetZoomable({});
        root.SetClientControl(&editor);
        editor.AddGraph(graph);
        Show();
    }
    // '#' for each tenth of the plot in which the sound reaches far up.
    std::string GetLoudPart() {
        editor.Invalidate();
        Repaint();
        const YRect& plot = editor.GetPlot();
        const YPoint corner = editor.GetWindowPosition() + plot.TopLeft();
        std::string part;
        for (int tenth = 0; tenth < 10; tenth++) {
            // The middle of a tenth, so 10, 30, 50 and so on at a width of 200. This keeps clear
            // of the borders where loud and silent parts meet.
            const int column = corner.x + (2 * tenth + 1) * plot.Width() / 20;
            part += At(column, corner.y + plot.Height() / 4).red > 150 ? '#' : '.';
        }
        return part;
    }

    YGraphEditor& editor;
    YAudioImageGraph graph;
};

}  // namespace

TEST(AudioImageGraph, ShowsThePartThatTheEditorHasZoomedTo) {
    YAudioSample sample;
    sample.SetUp(1, 44100, {});
    sample.Resize(4000);
    for (int i = 1200; i < 2000; i++)
        sample.GetChannel(0)[i] = i % 2 ? 0.9f : -0.9f;
    AudioTree tree;
    EXPECT_EQ(tree.GetLoudPart(), "..........");
    tree.graph.SetImage(&sample);
    // Samples 1200 to 1999 of 4000 are loud, that is 0.3 to 0.5 of the length, hence tenths 3 and
    // 4.
    EXPECT_EQ(tree.GetLoudPart(), "...##.....");
    tree.editor.SetView({.fromX = 0.3, .toX = 0.5});
    EXPECT_EQ(tree.GetLoudPart(), "##########");
    tree.editor.SetView({.fromX = 0, .toX = 0.5, .fromY = 0, .toY = 0.5});
    // Half of the length is shown, so 0.3 to 0.5 now reach from 0.6 to the right edge.
    EXPECT_EQ(tree.GetLoudPart(), "......####");

    YAudioSample silence;
    silence.Resize(4000);
    tree.editor.SetView({});
    tree.graph.SetImage(&silence);
    EXPECT_EQ(tree.GetLoudPart(), "..........");
    tree.graph.SetImage(nullptr);
    EXPECT_EQ(tree.GetLoudPart(), "..........");
}
