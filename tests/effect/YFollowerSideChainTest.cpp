/*
 * Measures the filters of the follower's side chain in decibels and checks when its high pass and
 * low pass exist at all. SetRate or SetFilters has to run before the filters are read, because
 * their gains depend on the sample rate.
 */
#include "effect/YFollowerSideChain.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

// The filters run in series, so their magnitudes multiply before the logarithm.
double GainAt(std::span<const YFollowerSideChain::Filter> filters, double hertz, double rate) {
    double gain = 1;
    for (const YFollowerSideChain::Filter& filter : filters)
        gain *= filter.GetMagnitude(hertz, rate);
    return 20 * std::log10(gain);
}

}  // namespace

TEST(FollowerSideChain, WeighsFrequenciesAndMovesPhases) {
    YFollowerSideChain sideChain;
    const struct {
        double rate, hertz, gain;
    } cases[] = {{48000, 20, -38.20}, {48000, 1371.3, -2.24}, {48000, 15000, 11.31}, {8000, 3000, -0.05}};
    for (const auto& [rate, hertz, gain] : cases) {
        sideChain.SetRate(rate);
        EXPECT_NEAR(GainAt(sideChain.bandFilters, hertz, rate), gain, 0.01) << hertz << " at " << rate;
        for (const auto& chain : sideChain.allPasses) {
            EXPECT_NEAR(GainAt(chain, hertz, rate), 0, 1e-6) << hertz << " at " << rate;
            // An unstable all-pass has the same flat magnitude, so only a2, the product of its two
            // poles, tells that it dies away.
            for (const YFollowerSideChain::Filter& filter : chain)
                EXPECT_LT(std::abs(filter.GetCoefficients().a2), 1) << "rings for ever at " << rate;
        }
    }
}

TEST(FollowerSideChain, CutsOnlyWhereItIsNarrowed) {
    YFollowerSideChain sideChain;
    const auto isCut = [&] {
        sideChain.SetFilters(48000);
        return std::pair(sideChain.highPass.has_value(), sideChain.lowPass.has_value());
    };
    sideChain.minFrequency = 100;
    sideChain.maxFrequency = 5000;
    EXPECT_EQ(isCut(), std::pair(false, false)) << "switched off";
    sideChain.enabled = true;
    EXPECT_EQ(isCut(), std::pair(true, true));
    // At its corner the low pass leaves 1 / sqrt(2) of the amplitude, the high pass a half.
    EXPECT_NEAR(GainAt({&*sideChain.lowPass, 1}, 5000, 48000), -3.01, 0.01);
    EXPECT_NEAR(GainAt({&*sideChain.highPass, 1}, 100, 48000), -6.02, 0.01);
    // Half a hertz inside 20 and 20000 still counts as fully open.
    sideChain.minFrequency = 20.5;
    sideChain.maxFrequency = 19999.5;
    EXPECT_EQ(isCut(), std::pair(false, false));
}
