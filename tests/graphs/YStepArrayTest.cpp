/*
 * Checks the table of step shapes by three samples of a shape, and then the step array: how it
 * fills a cycle, draws stairs into a curve and stores itself. The test of the stairs runs the
 * whole way from levels through Draw, NormalizePoints and YEnvelopeComputer to sampled values.
 */
#include "graphs/YStepArray.h"

#include <gmock/gmock.h>

#include "graphs/YEnvelopeComputer.h"

using testing::ElementsAre;
using testing::FloatNear;

TEST(StepShapes, RunAsTheirNamesSay) {
    constexpr int kQuarter = 256;
    struct {
        int shape;
        std::u16string_view name;
        double start, quarter, end;
    } cases[] = {
        {0, u"Default", 1, 1, 1},
        {2, u"Linear down", 1, 0.75, 0},
        {5, u"4th up", 0, 0.0039, 1},
        {11, u"Sine up", 0, 0.1467, 1},
        {13, u"Step left smooth", 0.0039, 0.2824, 0.0039},
        {16, u"Step right", 1, 1, 0},
        {18, u"Saw down", 1, 0.5, 1},
        {20, u"Sine saw down", 1, 0.5, 1},
        {21, u"Wobble 1", 0, 0.1092, 1},
        {22, u"Wobble 2", 0, 0.2812, 0},
        {26, u"Wobble 2", 0, 0.5521, 0},
        {36, u"Wobble 4 mirror", 0, 0.9494, 0},
    };
    for (const auto& [shape, name, start, quarter, end] : cases) {
        const auto values = YStepShapeTable::Get(shape);
        EXPECT_EQ(YStepShapeTable::GetName(shape), name);
        EXPECT_NEAR(values.front(), start, 1e-3) << shape;
        // At a quarter of the way "4th up" has reached 0.25 to the fourth, about 0.0039, and "Sine
        // up" half of 1 - cos(45 degrees), about 0.146.
        EXPECT_NEAR(values[kQuarter], quarter, 3e-3) << shape;
        EXPECT_NEAR(values.back(), end, 1e-3) << shape;
    }
}

TEST(StepArray, FillsACycleWithItsSteps) {
    YStepArray steps;
    steps.count = 3;
    steps.levels = {0.5f, 1, -1};
    std::vector<float> cycle(8);
    steps.Fill(cycle, 0.5);
    // The steps begin at 0, 8/3 and 16/3, cut down to 0, 2 and 5, so they get 2, 3 and 3 samples.
    // The 0.5 scales the levels.
    EXPECT_THAT(cycle, ElementsAre(0.25f, 0.25f, 0.5f, 0.5f, 0.5f, -0.5f, -0.5f, -0.5f));

    steps.count = 2;
    steps.shapes = {1, 1};  // "Linear up"
    steps.Fill(cycle, 1);
    // The first step now climbs from -1 to its level 0.5, by 1.5 / 4 = 0.375 per sample. Without
    // risesFromLowest it starts at 0 and gains 0.125 per sample.
    EXPECT_THAT(std::vector(cycle.begin(), cycle.begin() + 4),
                ElementsAre(-1, FloatNear(-0.625f, 1e-3f), FloatNear(-0.25f, 1e-3f), FloatNear(0.125f, 2e-3f)));
    steps.risesFromLowest = false;
    steps.Fill(cycle, 1);
    EXPECT_THAT(std::vector(cycle.begin(), cycle.begin() + 4),
                ElementsAre(0, FloatNear(0.125f, 1e-3f), FloatNear(0.25f, 1e-3f), FloatNear(0.375f, 1e-3f)));
}

TEST(StepArray, BecomesStairsOfACurve) {
    YEnvelope curve;
    curve.minX = 1;
    curve.maxX = 5;
    curve.minY = -160;
    curve.maxY = 80;
    YStepArray steps;
    steps.count = 4;
    steps.levels = {-1, 0, 1, -0.5f};
    steps.Draw(curve, -80, 0);
    curve.NormalizePoints();
    YEnvelopeComputer computer(curve);
    std::vector<double> values(8);
    computer.FillDouble(values, 1.25, 0.5);
    // Level -0.5 lies a quarter of the way from -1 to 1, so between -80 and 0 it becomes -60; the
    // curve's own -160 to 80 has no part in that. Samples from 1.25 on, 0.5 apart, hit a step of
    // width 1 twice.
    EXPECT_THAT(values, ElementsAre(-80, -80, -40, -40, 0, 0, -60, -60));
}

TEST(StepArray, LoadsWhatItStoredAndNothingOutsideItsTables) {
    YStepArray steps;
    steps.count = 3;
    steps.levels = {0.25f, 0, -1};
    steps.shapes = {36, 0, 4};
    YXMLItem item;
    YXMLArchive save(item, YXMLArchive::Mode::Save);
    steps.Serialize(save, u"Count", true);
    YXMLArchive load(item, YXMLArchive::Mode::Load);
    YStepArray loaded;
    loaded.Serialize(load, u"Count", true);
    EXPECT_EQ(loaded, steps);

    item.SetAttribute(u"Count", u"1000000");
    item.SetAttribute(u"Item0", u"1e30");
    item.SetAttribute(u"Types1", u"-7");
    item.SetAttribute(u"Types2", u"37");
    loaded.Serialize(load, u"Count", true);
    EXPECT_EQ(loaded.count, 32);
    EXPECT_EQ(loaded.levels[0], 1);
    EXPECT_THAT(std::vector(loaded.shapes.begin(), loaded.shapes.begin() + 3), ElementsAre(36, 0, 36));
}
