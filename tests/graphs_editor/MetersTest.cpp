#include "graphs/editor/YBarMeter.h"
#include "gui/TestTree.h"

namespace {

// The cells of a vertical meter that fills a window, from the bottom.
std::string LitCells(const TestTree& tree) {
    std::string cells;
    for (int y = tree.size.height - 1; y >= 0; y -= 2)
        cells += tree.At(2, y).Largest() > 200 ? 'x' : '.';
    return cells;
}

}  // namespace

TEST(BarMeter, LightsTheCellsOfItsRanges) {
    const struct {
        double from, to;
        int first, count;
    } cases[] = {{0, 0.5, 0, 26}, {0.5, 0.5, 25, 1}, {0, 1, 0, 50}, {1.1, 2, 0, 0}, {-2, -1, 0, 0}, {0.9, 9, 44, 6}};
    for (const auto& test : cases) {
        TestTree tree({10, 100});
        auto& meter = tree.root.AddChild<YBarMeter>(u"meter");
        tree.root.SetClientControl(&meter);
        tree.Show();
        meter.AddRange({});
        meter.SetRange(0, test.from, test.to);
        tree.Repaint();
        std::string expected(50, '.');
        expected.replace(test.first, test.count, std::string(test.count, 'x'));
        EXPECT_EQ(LitCells(tree), expected) << test.from << " to " << test.to;
    }
}
