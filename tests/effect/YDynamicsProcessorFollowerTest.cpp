/*
 * Feeds single levels to a one-band follower and compares the envelope that comes back with
 * expected values. Most tests share a small wrapper that configures the band with an empty
 * transfer curve and squares a level into the power that the follower takes. A step lasts 10 ms,
 * so a time of 0.02 is two steps. Configure may run again between steps, and several tests rely on
 * the band keeping its level when it does.
 */
#include "effect/YDynamicsProcessorFollower.h"

#include <gtest/gtest.h>

#include <cmath>

#include "effect/YTransferCurve.h"
#include "io/YValueChoice.h"

namespace {

using Shape = YDynamicsProcessorFollower::Shape;
using ReleaseMode = YDynamicsProcessorFollower::ReleaseMode;

// One band; levels are amplitudes.
class Follower {
public:
    void Configure(const YDynamicsProcessorFollower::Settings& settings) {
        YEnvelope curve;
        YBuildTransferCurve({}, nullptr, curve);
        follower.Configure(settings, curve);
    }
    // Takes an amplitude and answers one: 0.3 goes in as a power of 0.09, and a settled band
    // returns 0.3.
    float Step(double level, int times = 1) {
        const auto power = static_cast<float>(level * level);
        float gain = 0;
        for (int i = 0; i < times; i++)
            follower.Step({&power, 1}, {&gain, 1});
        return follower.GetEnvelopes()[0];
    }

    YDynamicsProcessorFollower follower{1};
};

}  // namespace

TEST(Follower, ApproachesANewLevelInEachShape) {
    struct {
        Shape shape;
        // Both custom shapes cover 0.5666 of the way in this step: 0.1 + 0.2 * 0.5666 = 0.21332 on
        // amplitudes, 0.1 * 3^0.5666 = 0.18635 on logarithms.
        double risen;   // one step from 0.1 towards 0.3, in a time of two steps
        double fallen;  // and back
    } cases[] = {
        {Shape::Slowest, 0.15408, 0.24191}, {Shape::Slow, 0.16590, 0.22131},
        {Shape::Medium, 0.16088, 0.20852},  {Shape::Fast, 0.17869, 0.19471},
        {Shape::Fastest, 0.20366, 0.18647}, {Shape::Extreme, 0.20852, 0.17443},
        {Shape::Custom, 0.21332, 0.18668},  {Shape::CustomLogarithmic, 0.18635, 0.16099},
    };
    for (auto [shape, risen, fallen] : cases) {
        Follower band;
        band.follower.customAttack.SetLine(1, 2);
        band.follower.customRelease.SetLine(1, 2);
        // Without attack and release one step lands on the level. Only then come the times and the
        // shape under test, which start from there.
        const auto goTo = [&](double level) {
            band.Configure({.attack = 0, .release = 0});
            band.Step(level);
            band.Configure({.attack = 0.02, .release = 0.02, .attackShape = shape, .releaseShape = shape});
        };
        goTo(0.1);
        EXPECT_NEAR(band.Step(0.3), risen, 1e-5) << YEnumName(shape).ToUtf8();
        goTo(0.3);
        EXPECT_NEAR(band.Step(0.1), fallen, 1e-5) << YEnumName(shape).ToUtf8();
    }
}

TEST(Follower, AdaptsItsReleaseToTheLevel) {
    struct {
        ReleaseMode mode;
        double threshold;
        double level;
        // The modes mix the two times: 0.1 + 19.9 * 0.5 = 10.05 for Linear1, with 0.25 it is 5.075
        // for Linear2, with 0.75 it is 15.025 for Opto.
        double steps;  // release time after 16 steps at this level; from 0.1 (attack) to 20 (release)
    } cases[] = {
        {ReleaseMode::Manual, 0.3, 0.475, 20},     {ReleaseMode::Automatic, 0.3, 0.475, 1.4},
        {ReleaseMode::Automatic, 0.3, 0.2, 0.1},   {ReleaseMode::AutomaticFast, 0.3, 0.475, 8},
        {ReleaseMode::Linear1, 0.3, 0.475, 10.05}, {ReleaseMode::Linear2, 0.3, 0.475, 5.075},
        {ReleaseMode::Opto, 0.3, 0.475, 15.025},   {ReleaseMode::Opto, 0.3, 0.2, 20},
        {ReleaseMode::Linear1, 1, 1.5, 20},        {ReleaseMode::Linear2, 1, 1.5, 20},
    };
    for (auto [mode, threshold, level, steps] : cases) {
        Follower band;
        for (ReleaseMode present : {ReleaseMode::Linear1, mode}) {  // nothing of the mode before is left
            band.Configure({.attack = 0,
                            .release = 0.2,
                            .autoSpeed = 0.5,
                            .threshold = threshold,
                            .releaseMode = present,
                            .releaseShape = Shape::Slow});
            band.Step(level, 16);
        }
        // The band stands at the level, and a Slow release towards 0 multiplies it by e^(-1 /
        // steps), 0.951 for 20 steps.
        EXPECT_NEAR(band.Step(0) / level, std::exp(-1 / steps), 1e-5) << static_cast<int>(mode) << " at " << level;
    }
}

TEST(Follower, AveragesAndHoldsLevels) {
    // The float lies just under 0.04; cut down to whole steps it would give three instead of four,
    // and an envelope of 0.577.
    for (const double length : {0.04, static_cast<double>(0.04f)}) {  // typed, and as hosts keep it
        Follower band;
        band.Configure({.attack = 0, .release = 0, .rmsLength = length});
        band.Step(1);
        EXPECT_NEAR(band.Step(0), 0.5, 1e-6) << length;  // a quarter of the power
        // Once the huge powers have left the window of four steps, no rounding error of theirs may
        // remain beside a power of 0.01.
        band.Step(1e10, 4);
        band.Step(0.1, 8);
        EXPECT_NEAR(band.Step(0.1), 0.1, 1e-6) << length;
    }

    Follower band;
    band.Configure({.attack = 0, .release = 0, .rmsLength = 0.01, .peakHold = 0.1});
    band.Step(1);
    // Over the ten steps of the hold time the power falls by e^-1, hence the amplitude by e^-0.5.
    EXPECT_NEAR(band.Step(0, 10), std::exp(-0.5), 1e-5);
}

TEST(Follower, GoesOnAtItsLevelWhenTheRMSLengthChanges) {
    Follower band;
    for (double length : {0.02, 0.1, 0.05, 0.0, 0.03}) {
        band.Configure({.attack = 0, .release = 0, .rmsLength = length});
        band.Step(0.5, length == 0.02 ? 20 : 1);
        // Fifteen steps outlast the longest window, which is ten, so whatever the change put into
        // it is also seen leaving.
        for (int step = 0; step < 15; step++)
            EXPECT_NEAR(band.Step(0.5), 0.5, 1e-6) << length;
    }
}

TEST(Follower, HasASecondCurve) {
    const YTransferProcessor limiter{0.1, YTransferProcessor::kInfiniteRatio, 0, 96};
    YEnvelope open, limited;
    YBuildTransferCurve({}, nullptr, open);
    YBuildTransferCurve({&limiter, 1}, nullptr, limited);
    const auto getSecondGain = [](const YEnvelope& first, const YEnvelope& second) {
        YDynamicsProcessorFollower follower(1);
        follower.Configure({}, first, &second);
        const float level = 0.5;
        float gain = 0;
        follower.GetSecondTransfer().Compute({&gain, 1}, {&level, 1});
        return gain;
    };
    EXPECT_NEAR(getSecondGain(open, limited), 0.2, 1e-5);
    EXPECT_NEAR(getSecondGain(limited, open), 1, 1e-5);
    EXPECT_NEAR(getSecondGain(limited, {}), 0.2, 1e-5) << "as the first";
}

TEST(Follower, KnowsItsShapesByName) {
    Shape shape = Shape::Fast;
    YValueEnum<Shape> value(&shape);
    // Case does not matter. "Faster" is no shape and gives 3, Fast, although 7 was there before:
    // an unknown name does not keep the last value.
    for (auto [text, parsed] :
         {std::pair(YString(u"custom (LOGARITHMIC)"), 7), {u"Faster", 3}, {u"Slowest", 0}, {u"", 3}}) {
        value.ParseText(text);
        EXPECT_EQ(static_cast<int>(shape), parsed);
    }
}
