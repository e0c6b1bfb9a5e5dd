/*
 * Lets one thread play the user of a graph editor while two others work on the same curve: the
 * host replaces it over and over, the sound builds its computer from it. The curve and the lock go
 * to the graph together, and both threads hold that lock whenever they touch the curve. The test
 * passes if a hundred rounds of presses, drags, wheel turns, keys and repaints come to an end and
 * the curve has stayed small.
 */
#include <atomic>
#include <thread>

#include "graphs/editor/YEnvelopeGraph.h"
#include "gui/TestTree.h"
#include "platform/window/Keys.h"

using Kind = YSystemEvent::Kind;

// The user draws while a host loads other curves and the sound reads the present one.
TEST(EnvelopeThreads, TheCurveChangesUnderTheHand) {
    YLock lock;
    YEnvelope curve;
    curve.SetLine(0, 1);
    YEnvelopeGraph graph;
    TestTree tree({500, 300});
    YGraphEditor& editor = tree.root.AddChild<YGraphEditor>(u"editor");
    tree.root.SetClientControl(&editor);
    graph.SetEnvelope(&curve, &lock);
    editor.AddGraph(graph);
    tree.Show();

    std::atomic<bool> isOver = false;
    std::thread host([&] {
        for (int round = 0; !isOver; round++) {
            YEnvelope loaded;
            // Round 0 loads one point, round 6 loads seven, then it starts over, so the number of
            // points shrinks as well as grows under the hand.
            for (int i = 0; i <= round % 7; i++)
                loaded.points.push_back({.x = i / 7.0, .y = 0.5, .c = 0.3});
            loaded.snapToGridX = round % 2;
            // Held only for the copy; the new curve is complete before anyone else can see it.
            const YLockGuard guard(lock);
            curve = loaded;
        }
    });
    std::thread sound([&] {
        YEnvelopeComputer computer;
        while (!isOver) {
            const YLockGuard guard(lock);
            computer.Build(curve);
        }
    });
    const YRect& plot = editor.GetPlot();
    const int middle = (plot.top + plot.bottom) / 2;
    const auto send = [&](Kind kind, int x, int y, uint8_t modifiers) {
        tree.root.SendSystemEvent({.kind = kind, .point = {x, y}, .modifiers = {modifiers}, .wheel = 120});
    };
    for (int round = 0; round < 100; round++) {
        // The product is taken first and then wrapped, so x stays inside the plot.
        const int x = plot.left + round * 37 % plot.Width();
        const uint8_t modifiers[] = {native::kControl, native::kShift, 0, 0, 0};
        const uint8_t held = modifiers[round % 5];
        const Kind presses[] = {Kind::LeftDown, Kind::LeftDoubleClick, Kind::MiddleDown, Kind::RightDown};
        const Kind releases[] = {Kind::LeftUp, Kind::LeftUp, Kind::MiddleUp, Kind::RightUp};
        const int button = round % 4;
        send(presses[button], x, middle, button == 3 ? uint8_t{native::kControl} : held);
        for (int i = 0; i < 4; i++)
            send(Kind::MouseMove, x + 5 * i, middle - 3 * i, held);
        send(releases[button], x, middle, native::kControl);
        send(Kind::MouseWheel, x, middle, 0);
        tree.SendKey(Kind::KeyDown, round % 3 ? int{'A'} : int{native::kDelete}, native::kControl);
        tree.Repaint();
    }
    // Both loops run until this is set, so it has to come before the joins.
    isOver = true;
    host.join();
    sound.join();
    // No lock is needed once both threads have been joined.
    EXPECT_LE(curve.points.size(), 10u);
}
