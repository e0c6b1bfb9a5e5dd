/*
 * Checks which labels an axis gets and where they go. Describe looks at the labels as the renderer
 * lists them, by their value between 0 and 1; Placed has them laid out in a rectangle with a real
 * drawer, where the width of the texts decides which ones have room. So the first two tests need
 * no window, and the later ones do.
 */
#include <cmath>

#include "graphs/editor/YAxisRendererList.h"
#include "graphs/editor/YStaticAxis.h"
#include "gui/TestTree.h"

namespace {

// Each text with its place on the axis in thousandths.
std::string Describe(const YAxisRendererList& axis) {
    std::string text;
    for (const YAxisLabel& label : axis.GetLabels())
        text += label.content->GetText().ToUtf8() + "=" + std::to_string(std::lround(label.value * 1000)) + " ";
    return text;
}

struct Placed : TestTree {
    YAxisPlacement Place(const YAxisRenderer& axis, YAxis direction, const YRect& rect, double from = 0,
                         double to = 1) {
        return axis.PlaceLabels(*style.renderer.LendDrawer(root), rect, direction, {}, from, to);
    }
    static std::string Texts(const YAxisPlacement& placement) {
        std::string texts;
        for (const auto& label : placement.labels)
            texts += label.label->content->GetText().ToUtf8() + " ";
        return texts;
    }
};

}  // namespace

TEST(Axes, HaveReadableLabels) {
    const struct {
        YAxisRendererList axis;
        std::string labels;
    } cases[] = {
        {YAxisRendererVolumedBValues(-20, 0, 5), "-20 dB=0 -15 dB=250 -10 dB=500 -5 dB=750 0 dB=1000 "},
        {YAxisRendererVolumedBValues(-23, 7, 10), "-20 dB=100 -10 dB=433 0 dB=767 "},
        {YAxisRendererPercents(0, 100, 25), "0%=0 25%=250 50%=500 75%=750 100%=1000 "},
        {YAxisRendererIntegers(1, 3, 1), "1=0 2=500 3=1000 "},
        {YAxisRendererFrequencyLog(std::log10(20), std::log10(20000)),
         "20=0 50=133 100=233 200=333 500=466 1k=566 2k=667 5k=799 10k=900 20k=1000 "},
    };
    for (const auto& [axis, labels] : cases)
        EXPECT_EQ(Describe(axis), labels);

    const YAxisRendererVolumedB levels(0);
    EXPECT_EQ(levels.GetLabels().size(), 22u);
    EXPECT_EQ(levels.GetLabels().back().value, 1);
    // The scale is the square root of the amplitude. With 3 dB on top, 0 dB is 10^(-3/20) = 0.708
    // of the full amplitude and stands at 0.841.
    EXPECT_NEAR(YAxisRendererVolumedB(3).GetLabels().back().value, std::sqrt(std::pow(10, -0.15)), 1e-9);
}

TEST(Axes, SurviveStepsAndRangesThatMakeNoSense) {
    // A step of 0 works like 1 here, and huge ranges or a negative step must not flood the list:
    // 502 labels is the limit.
    EXPECT_EQ(YAxisRendererIntegers(0, 4, 0).GetLabels().size(), 5u);
    EXPECT_LE(YAxisRendererIntegers(INT32_MIN, INT32_MAX, 1).GetLabels().size(), 502u);
    EXPECT_LE(YAxisRendererVolumedBValues(-1e9, 1e9, -3).GetLabels().size(), 502u);
    EXPECT_EQ(YAxisRendererPercents(5, 5, 1).GetLabels().size(), 1u);
}

TEST(Axes, KeepTheirEndsWhereItGetsNarrow) {
    Placed tree;
    const YAxisRendererPercents percents(0, 100, 50);
    EXPECT_EQ(tree.Texts(tree.Place(percents, YAxis::X, {0, 0, 199, 20})), "0% 50% 100% ");
    EXPECT_EQ(tree.Texts(tree.Place(percents, YAxis::X, {0, 0, 70, 20})), "0% 100% ");

    const YAxisRendererFrequencyLog hertz(std::log10(20), std::log10(20000));
    const auto wide = tree.Place(hertz, YAxis::X, {0, 0, 1000, 20});
    EXPECT_EQ(wide.labels.size(), 10u);
    // These are 30, 40, 60, 70, 80 and 90 Hz and the same again for hundreds and thousands, so 3 *
    // 6 = 18. The first one is 30 Hz.
    ASSERT_EQ(wide.marks.size(), 18u) << "the finer grid";
    EXPECT_NEAR(wide.marks[0].value, std::log10(30.0 / 20) / 3, 1e-9);
    const auto narrow = tree.Place(hertz, YAxis::X, {0, 0, 80, 20});
    EXPECT_EQ(narrow.labels.size() + narrow.marks.size(), 10u) << "lines stand for the labels that gave way";
}

TEST(Axes, StandInsideTheirRectangleAndUpright) {
    Placed tree;
    const YAxisRendererPercents percents(0, 100, 50);
    const YRect rect{10, 20, 60, 219};
    const auto vertical = tree.Place(percents, YAxis::Y, rect).labels;
    ASSERT_EQ(vertical.size(), 3u);
    EXPECT_EQ(vertical[0].rect.bottom, rect.bottom);
    EXPECT_EQ(vertical[0].pixel, rect.bottom);
    EXPECT_EQ(vertical[2].rect.top, rect.top);
    EXPECT_EQ(vertical[2].pixel, rect.top);

    const auto zoomed = tree.Place(percents, YAxis::Y, rect, 0.25, 0.75).labels;
    // 50% is the middle of the cut from 0.25 to 0.75 as well, so it stands at (20 + 219) / 2 =
    // 119.5.
    EXPECT_NEAR(zoomed[1].pixel, (rect.top + rect.bottom) / 2.0, 1e-9);
}
