/*
 * Sets the times, levels and shapes of an envelope, calls Rebuild and then reads the resulting
 * curve at chosen places. The curve does not follow the fields by itself, so each change needs a
 * Rebuild before the next Evaluate. The expected places count on a sustain stretch of 0.05 times
 * timeScale between the end of the decay and the start of the release.
 */
#include "modulators/YADSR.h"

#include <gtest/gtest.h>

#include "support/AllocationCount.h"

TEST(ADSR, FollowsItsSettings) {
    YADSR adsr;
    adsr.delay = 1;
    adsr.attack = 2;
    adsr.hold = 1;
    adsr.decay = 2;
    adsr.release = 1;
    adsr.sustain = 0.5;
    adsr.timeScale = 10;
    const long allocations = AllocationCount();
    adsr.Rebuild();
    EXPECT_EQ(AllocationCount(), allocations);
    // With timeScale 10 the delay ends at 10, the attack at 30, the hold at 40 and the decay at
    // 60. The sustain lasts 0.5, so the release runs from 60.5 to 70.5 and has halved the level of
    // 0.5 at 65.5.
    struct {
        double x;
        double level;
    } cases[] = {{0, 0}, {10, 0}, {20, 0.5}, {30, 1}, {40, 1}, {50, 0.75}, {60.2, 0.5}, {65.5, 0.25}, {71, 0}};
    for (const auto& [x, level] : cases)
        EXPECT_NEAR(adsr.GetCurve().Evaluate(x), level, 1e-9) << x;
    EXPECT_DOUBLE_EQ(adsr.GetEnds().release, 70.5);
}

TEST(ADSR, WithoutTimesItJumps) {
    YADSR adsr;
    adsr.attack = adsr.decay = adsr.release = 0;
    adsr.Rebuild();
    EXPECT_DOUBLE_EQ(adsr.GetCurve().Evaluate(0), 0.5);
    // Without attack, decay and release just the sustain of 0.05 is left, so the level drops
    // between 0.049 and 0.051.
    EXPECT_DOUBLE_EQ(adsr.GetCurve().Evaluate(0.049), 0.5);
    EXPECT_DOUBLE_EQ(adsr.GetCurve().Evaluate(0.051), 0);
}

TEST(ADSR, ShapesBendTheirOwnStretch) {
    YADSR adsr;
    adsr.attack = adsr.decay = adsr.release = 1;
    const auto levelAt = [&](double x) {
        adsr.Rebuild();
        return adsr.GetCurve().Evaluate(x);
    };
    adsr.attackShape = 0.5;
    EXPECT_GT(levelAt(0.5), 0.55);
    // The attack is bent but the decay is still straight: halfway from 1 to 0.5 gives 0.75.
    EXPECT_NEAR(levelAt(1.5), 0.75, 1e-9);
    adsr.decayShape = 0.5;
    EXPECT_GT(std::abs(levelAt(1.5) - 0.75), 0.05);
    EXPECT_NEAR(levelAt(2.55), 0.25, 1e-9);
    adsr.releaseShape = 0.5;
    EXPECT_GT(std::abs(levelAt(2.55) - 0.25), 0.05);
}

TEST(ADSR, RoundedCornersStayInRange) {
    const struct {
        double attack, decay, sustain;
    } cases[] = {{1, 1, 0.5}, {1.2, 1e-7, 0.3}, {0.4, 0.0003, 0.1}, {1e-6, 5, 0.9}};
    for (const auto& [attack, decay, sustain] : cases) {
        YADSR adsr;
        adsr.attack = attack;
        adsr.decay = decay;
        adsr.sustain = sustain;
        adsr.smoothing = 1;
        adsr.attackShape = -0.7;
        adsr.Rebuild();
        for (double x = 0; x < adsr.GetEnds().release; x += adsr.GetEnds().release / 1000) {
            const double level = adsr.GetCurve().Evaluate(x);
            ASSERT_TRUE(level >= 0 && level <= 1.01) << level << " at " << x << ", attack " << attack;
        }
    }
}

TEST(ADSR, DrawnCurvesJoinAtTheLevelOfTheAttack) {
    YADSR adsr;
    adsr.isCustom = true;
    adsr.attack = 2;
    adsr.release = 1;
    adsr.customAttack.SetLine(0, 0.6);
    adsr.customRelease.SetLine(1, 0);
    adsr.Rebuild();
    EXPECT_NEAR(adsr.GetCurve().Evaluate(1), 0.3, 1e-6);
    EXPECT_NEAR(adsr.GetCurve().Evaluate(2.02), 0.6, 1e-6);
    // The drawn release starts at 2 + 0.05 and takes 1, so 2.55 is its middle: half of the 0.6
    // where the attack ended.
    EXPECT_NEAR(adsr.GetCurve().Evaluate(2.55), 0.3, 1e-6);
    EXPECT_NEAR(adsr.GetCurve().Evaluate(4), 0, 1e-6);
}
