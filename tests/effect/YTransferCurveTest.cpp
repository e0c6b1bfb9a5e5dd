/*
 * Builds transfer curves from compressors, expanders and gates, and checks the gain in decibels
 * that they give to single levels. The helpers chain the steps: YBuildTransferCurve draws the
 * envelope, YTransferGain turns it into gains for one of the scales, and Compute looks up one
 * level. Expected gains are output minus input, so a limiter at -20 dB gives -15 for a level of
 * -5. Curves end at 0 dB unless a test asks for more.
 */
#include "effect/YTransferCurve.h"

#include <gtest/gtest.h>

#include <cmath>

#include "effect/YTransferGain.h"

namespace {

double ToLevel(double dB) { return std::pow(10, dB / 20); }

// A gain of 0 comes back as minus infinity, which fits a "less than" check but no EXPECT_NEAR.
double GainAt(const YEnvelope& curve, double dB, YTransferMode mode = YTransferMode::Logarithmic) {
    YTransferGain transfer;
    transfer.Build(curve, mode);
    const auto level = static_cast<float>(ToLevel(dB));
    float gain = 0;
    transfer.Compute({&gain, 1}, {&level, 1});
    return 20 * std::log10(gain);
}

double GainAt(const std::vector<YTransferProcessor>& processors, double dB,
              YTransferMode mode = YTransferMode::Logarithmic, const YTransferGate* gate = nullptr) {
    YEnvelope curve;
    YBuildTransferCurve(processors, gate, curve);
    return GainAt(curve, dB, mode);
}

}  // namespace

TEST(TransferCurve, FollowsTheRatio) {
    constexpr double kInfinite = YTransferProcessor::kInfiniteRatio;
    // A 2 : 1 compressor from -20 dB turns -10 into -15, a gain of -5. The range counts input
    // decibels beyond the threshold: after 10 of them the loss stays at 5. The knee of 0.25 spans
    // 10 dB around the threshold; in its middle the loss is (1 - 1 / 1.5) * 5 * 5 / (2 * 10) =
    // 0.4167, a quarter of that at its end.
    struct {
        const char* name;
        std::vector<YTransferProcessor> processors;
        double level;
        double gain;
    } cases[] = {
        {"nothing", {}, -50, 0},
        {"nothing, above the top", {}, 6, -6},
        {"compressor", {{ToLevel(-20), 2, 0, 96}}, -10, -5},
        {"round knee, at its start", {{ToLevel(-40), 1.5, 0.25, 96}}, -45, 0},
        {"round knee, in its middle", {{ToLevel(-40), 1.5, 0.25, 96}}, -40, -0.4167},
        {"round knee, at its end", {{ToLevel(-40), 1.5, 0.25, 96}}, -35, -1.6667},
        {"compressor below its threshold", {{ToLevel(-20), 2, 0, 96}}, -30, 0},
        {"limiter", {{ToLevel(-20), kInfinite, 0, 96}}, -5, -15},
        {"compressor past its range", {{ToLevel(-20), 2, 0, 10}}, -4, -5},
        {"past ranges that adjoin", {{ToLevel(-40.3), 4, 0, 20.3}, {ToLevel(-20), 2, 0, 10}}, -5, -20.225},
        {"past ranges that overlap", {{ToLevel(-40), 4, 0, 21}, {ToLevel(-20), 2, 0, 10}}, -5, -23.75},
        {"expander where a range ends", {{ToLevel(-40), 4, 0, 20}, {ToLevel(-20), 2, 0, 10, true}}, -5, -15},
        {"two compressors", {{ToLevel(-40), 2, 0, 96}, {ToLevel(-20), 4, 0, 96}}, -10, -17.5},
        {"expander", {{ToLevel(-20), 2, 0, 96, true}}, -30, -10},
        {"gentle expander", {{ToLevel(-20), 1.5, 0, 96, true}}, -30, -5},
        {"expander above its threshold", {{ToLevel(-20), 2, 0, 96, true}}, -10, 0},
        {"expander past its range", {{ToLevel(-20), 2, 0, 10, true}}, -80, -10},
    };
    // Ratios replace each other instead of multiplying: the two compressors lose 20 * 1/2 + 10 *
    // 3/4 = 17.5 dB. With overlapping ranges the sum is 20 * 3/4 + 10 * 1/2 + 5 * 3/4 = 23.75, as
    // the lower one goes on above the range of the upper one.
    for (const auto& [name, processors, level, gain] : cases)
        EXPECT_NEAR(GainAt(processors, level), gain, 1e-3) << name;
}

TEST(TransferCurve, NeverHangsOnTheLastDigitsOfANumber) {
    constexpr double kInfinite = YTransferProcessor::kInfiniteRatio;
    constexpr YTransferMode kLogarithmic = YTransferMode::Logarithmic, kSquared = YTransferMode::Squared;
    struct {
        const char* name;
        // The threshold of 1 in the upper one is overwritten for each run, and that of the lower
        // one is an offset, not an amplitude.
        YTransferProcessor upper, lower;  // this far below the other one, in dB
        double level;                     // above the upper threshold, in dB
        YTransferMode mode;
        double gate = 0;  // this far below the upper threshold, in dB; 0 for none
    } cases[] = {
        {"silence below both", {1, kInfinite, 0, 96, true}, {-18, 2, 0, 13, true}, 1, kLogarithmic},
        {"a range that ends at the other", {1, 4, 0, 96, true}, {-43, 0.5, 0, 43}, -41, kLogarithmic},
        {"a range that begins there", {1, 3, 0.5, 31, true}, {-31, 1, 0, 96, true}, -16, kSquared},
        {"silence halfway down", {1, 2, 0.65, 91, true}, {-60, 1, 0, 96}, -66, kSquared},
        {"both at one threshold", {1, 2.5, 0, 96}, {0, 4, 0.25, 71, true}, -15, kLogarithmic},
        {"an expander above 1 : 1", {1, 2.5, 0.25, 72, true}, {-44, 1, 0, 60}, -40, kLogarithmic},
        {"a gate where a range ends", {1, 1.5, 0.25, 24, true}, {-49, 2, 0.25, 96, true}, -24, kLogarithmic, 24},
    };
    for (const auto& [name, upper, lower, level, mode, gateBelow] : cases)
        for (double threshold = -1; threshold >= -30; threshold--) {
            const auto getGain = [&](double digits) {
                YTransferProcessor first = upper, second = lower;
                // Scaling only this threshold and the other one's ratio pushes points that should
                // coincide apart, to either side. A factor of 1 + 1e-7 is less than 0.000001 dB,
                // so a jump in the gain can only come from a different order of the points.
                first.threshold = ToLevel(threshold) * digits;
                second.threshold = ToLevel(threshold + lower.threshold);
                second.ratio *= digits;
                const YTransferGate gate{ToLevel(threshold - gateBelow), 0.25, 6, 0};
                return GainAt({first, second}, threshold + level, mode, gateBelow > 0 ? &gate : nullptr);
            };
            const double gain = getGain(1);
            for (const double rounding : {1e-14, -1e-14, 1e-7, -1e-7})  // of documents, and of hosts
                EXPECT_NEAR(getGain(1 + rounding), gain, 0.1) << name << " at " << threshold;
        }
}

TEST(TransferCurve, CompressesMoreOnTheOtherScales) {
    const std::vector<YTransferProcessor> processors{{ToLevel(-20), 2, 0, 96}};
    // The straight line from (0.1, 0.1) to (1, 0.3162), over levels and over their roots.
    const double x = ToLevel(-10);
    const double linear = 0.1 + (x - 0.1) * (std::sqrt(0.1) - 0.1) / 0.9;
    // Both axes are roots here, so the result is squared to be a level again. The gains are about
    // -6.37 dB on the linear scale and -5.71 on this one, against -5 on the logarithmic one.
    const double root = std::sqrt(0.1) +
                        (std::sqrt(x) - std::sqrt(0.1)) * (std::pow(0.1, 0.25) - std::sqrt(0.1)) / (1 - std::sqrt(0.1));
    EXPECT_NEAR(GainAt(processors, -10, YTransferMode::Linear), 20 * std::log10(linear / x), 1e-3);
    EXPECT_NEAR(GainAt(processors, -10, YTransferMode::Squared), 20 * std::log10(root * root / x), 1e-3);
}

TEST(TransferCurve, ClosesTheGate) {
    const YTransferGate silent{ToLevel(-40), 0, 6, 0};
    // The gate closes over the 6 dB below its threshold: at -46 it has come down to its closed
    // level of -80, a gain of -34.
    const YTransferGate quiet{ToLevel(-40), 0, 6, ToLevel(-80)};
    const std::vector<YTransferProcessor> none;
    EXPECT_NEAR(GainAt(none, -39, YTransferMode::Logarithmic, &silent), 0, 1e-3);
    EXPECT_LT(GainAt(none, -47, YTransferMode::Logarithmic, &silent), -140);
    EXPECT_NEAR(GainAt(none, -46, YTransferMode::Logarithmic, &quiet), -34, 1e-2);
}

TEST(TransferCurve, EndsOrGoesOnAsItIsAskedTo) {
    const std::vector<YTransferProcessor> processors{{ToLevel(-20), 2, 0, 96}};
    // Past the end the output stands still: the curve that ends at 12 dB puts out -4 there, so a
    // level of 20 gets -24. One that goes on keeps its ratio: 60 is 80 above the threshold and
    // loses 40.
    struct {
        double highest;
        bool goesOn;
        double level;
        double gain;
    } cases[] = {
        {0, false, 10, -20}, {12, false, 10, -15}, {12, false, 20, -24}, {0, true, 10, -15}, {0, true, 60, -40}};
    for (const auto& [highest, goesOn, level, gain] : cases) {
        YEnvelope curve;
        YBuildTransferCurve(processors, nullptr, curve, highest, goesOn);
        EXPECT_NEAR(GainAt(curve, level), gain, 1e-3) << highest << ", " << goesOn << ", " << level;
    }
}

TEST(TransferCurve, AnswersTheLowestThreshold) {
    YEnvelope curve;
    const std::vector<YTransferProcessor> processors{{0.5, 2, 0, 96}, {0.1, 2, 0, 96}};
    EXPECT_EQ(YBuildTransferCurve(processors, nullptr, curve), 0.1);
    // Without processors the answer lies above full scale, so it cannot be taken for a low
    // threshold.
    EXPECT_GT(YBuildTransferCurve({}, nullptr, curve), 1);
}
