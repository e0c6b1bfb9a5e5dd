/*
 * Measures how YAGCProcessor evens out the loudness of an effect against its input. The tests play
 * the part of the effect: they make a signal, scale a copy by a known gain, and hand both over to
 * have the copy changed in place. The result is judged by its level in dB or by GetGain. Prepare
 * and Begin come before the first Process, and blocks must follow in time, as the gain develops
 * from one to the next.
 */
#include "plugin/YAGCProcessor.h"

#include <cmath>
#include <functional>

#include "signal/Signals.h"

namespace {

constexpr int kRate = 44100;

// Takes the mean square in dB, so a gain of 0.25 shows as 20 * log10(0.25) = -12.04. Pure zeros
// give minus infinity.
double GetLevel(std::span<const float> samples) {
    double power = 0;
    for (float sample : samples)
        power += sample * sample;
    return 10 * std::log10(power / samples.size());
}

// Plays noise through an effect that only has a gain, which may change with each tenth of a second, and answers the
// levels of output against input in dB, one for each tenth.
std::vector<double> PlayThrough(YAGCProcessor& agc, const std::function<double(int tenth)>& getEffectGain,
                                double seconds) {
    agc.Prepare(kRate, 2);
    agc.Begin(true);
    const std::vector<float> input = MakeNoise(static_cast<int>(kRate * seconds));
    std::vector<double> levels;
    ForEachBlock(static_cast<int>(input.size()), kRate / 10, [&](int start, int count) {
        const std::span<const float> dry = std::span(input).subspan(start, count);
        // The number of levels collected so far is the number of the tenth about to play.
        const double effectGain = getEffectGain(static_cast<int>(levels.size()));
        std::vector<float> left(dry.begin(), dry.end());
        for (float& sample : left)
            sample *= static_cast<float>(effectGain);
        std::vector<float> right = left;
        const float* const inputs[] = {dry.data(), dry.data()};
        float* const outputs[] = {left.data(), right.data()};
        agc.Process(inputs, outputs, count, true);
        EXPECT_EQ(left, right);
        levels.push_back(GetLevel(left) - GetLevel(dry));
    });
    return levels;
}

std::vector<double> PlayThrough(const std::function<double(int tenth)>& getEffectGain, double seconds) {
    YAGCProcessor agc;
    return PlayThrough(agc, getEffectGain, seconds);
}

std::vector<double> PlayThrough(double effectGain, double seconds) {
    return PlayThrough([=](int) { return effectGain; }, seconds);
}

}  // namespace

TEST(AGCProcessor, RaisesAQuietEffectByAndByAfterTwoSeconds) {
    const std::vector<double> levels = PlayThrough(0.25, 3);
    // For two seconds the effect keeps its own -12.04 dB; after that the gain climbs by less than
    // 2.5 dB a tenth.
    for (int i = 0; i < 20; i++)
        EXPECT_NEAR(levels[i], -12.04, 0.01) << i;
    for (int i = 20; i < 30; i++)
        EXPECT_LT(levels[i] - levels[i - 1], 2.5) << i;
    EXPECT_NEAR(levels.back(), 0, 0.2);
}

TEST(AGCProcessor, LowersALoudEffectAtOnce) {
    const std::vector<double> levels = PlayThrough(8, 1);
    // A gain of 8 is 18 dB too loud. The first tenth is left out, as it may still hold the way
    // down.
    for (int i = 1; i < 10; i++)
        EXPECT_NEAR(levels[i], 0, 0.2) << i;
}

// A gate leaves a trace of the pauses, which is raised as far as it goes.
TEST(AGCProcessor, AHitAfterAPauseIsAsLoudAsItCame) {
    YAGCProcessor agc;
    agc.Prepare(kRate, 1);
    agc.Begin(true);
    const std::vector<float> noise = MakeNoise(4 * kRate);
    double loudest = 0;
    ForEachBlock(static_cast<int>(noise.size()), 512, [&](int start, int count) {
        // The start decides for the whole block: the last quarter of each second is a hit. In a
        // pause the output lies 40 dB below the input, in a hit both are equal, so gain gathered
        // in the pause would show as a hit louder than its input.
        const bool isHit = start % kRate > 3 * kRate / 4;
        std::vector<float> dry(count), output(count);
        for (int i = 0; i < count; i++) {
            dry[i] = noise[start + i] * (isHit ? 1.0f : 0.01f);
            output[i] = dry[i] * (isHit ? 1.0f : 0.01f);
        }
        const float* const inputs[] = {dry.data()};
        float* const outputs[] = {output.data()};
        agc.Process(inputs, outputs, count, true);
        if (isHit)
            loudest = std::max(loudest, GetLevel(output) - GetLevel(dry));
    });
    EXPECT_LT(loudest, 0.5);
}

// A trace comes before it, as spectra smear it.
TEST(AGCProcessor, EachClickIsAsLoudWhereverItFalls) {
    // A beat is 23 samples longer than half a second, so the clicks drift against any even grid of
    // time.
    constexpr int kBeat = 22073, kTrace = 400;
    YAGCProcessor agc;
    agc.Prepare(kRate, 1);
    agc.Begin(true);
    std::vector<double> levels;
    for (int click = 0; click < 40; click++) {
        std::vector<float> dry(kBeat), output(kBeat);
        std::fill_n(output.begin(), kTrace, 0.002f);
        for (int i = kTrace; i < kBeat; i++) {
            dry[i] = static_cast<float>(std::exp((kTrace - i) / 100.0) * std::cos(0.3 * (i - kTrace)));
            output[i] = dry[i] / 2;
        }
        const float* const inputs[] = {dry.data()};
        float* const outputs[] = {output.data()};
        agc.Process(inputs, outputs, kBeat, true);
        levels.push_back(GetLevel(output));
    }
    // The first ten clicks are left out while the gain settles.
    const auto [quietest, loudest] = std::minmax_element(levels.begin() + 10, levels.end());
    EXPECT_LT(*loudest - *quietest, 1.5);
}

TEST(AGCProcessor, WhatAClosedGateHoldsBackIsNotMadeUpFor) {
    // The effect is silent in the fourth and the ninth second (tenths 30 to 39 and 80 to 89) and
    // passes its input unchanged otherwise.
    const std::vector<double> levels = PlayThrough([](int tenth) { return tenth / 10 % 5 == 3 ? 0 : 1; }, 10);
    for (int i = 0; i < 100; i++)
        EXPECT_LT(levels[i], 0.5) << i;
}

TEST(AGCProcessor, TakesOverNothingThatAClosedGateHeldBack) {
    YAGCProcessor heard, measured;
    // The gate closes after 0.6 seconds, so both runs end in silence, one long and one short. The
    // gain must still be 4, which makes up for 0.25, and not more.
    const auto closeLate = [](int tenth) { return tenth < 6 ? 0.25 : 0; };
    PlayThrough(heard, closeLate, 5);
    PlayThrough(measured, closeLate, 0.9);
    EXPECT_TRUE(heard.TakeOver(measured, true));
    EXPECT_NEAR(heard.GetGain(), 4, 0.1);
}

TEST(AGCProcessor, HitsBehindAGateAreAsLoudAsTheyCame) {
    const std::vector<double> levels = PlayThrough([](int tenth) { return tenth % 10 == 5 ? 0.25 : 0; }, 10);
    for (int i = 45; i < 100; i += 10)  // from the fifth one on
        EXPECT_NEAR(levels[i], 0, 1) << i;
}

// 0.001 is -60 dB, so with 40 dB of gain the level stops at -20.
TEST(AGCProcessor, RaisesNothingByMoreThanFortyDecibels) { EXPECT_NEAR(PlayThrough(0.001, 5).back(), -20, 0.2); }

TEST(AGCProcessor, OneBrokenSampleDoesNotSpoilTheRest) {
    // Besides NaN and infinity, a finite value can do harm too: the square of 3e38 doesn't fit a
    // float. Only the first second has the broken sample, and after four the gain must be the 2
    // that makes up for 0.5.
    for (const float broken : {NAN, INFINITY, 3e38f, -1e12f}) {
        YAGCProcessor agc;
        agc.Prepare(kRate, 1);
        agc.Begin(true);
        for (int second = 0; second < 4; second++) {
            const std::vector<float> input = MakeNoise(kRate);
            std::vector<float> output = input;
            for (float& sample : output)
                sample *= 0.5f;
            if (second == 0)
                output[7] = broken;
            const float* const dry[] = {input.data()};
            float* const outputs[] = {output.data()};
            agc.Process(dry, outputs, kRate, true);
            EXPECT_TRUE(std::isfinite(output.back())) << broken;
        }
        EXPECT_NEAR(agc.GetGain(), 2, 0.01) << broken;
    }
}

TEST(AGCProcessor, LeavesSilenceAlone) {
    YAGCProcessor agc;
    agc.Prepare(kRate, 1);
    agc.Begin(true);
    std::vector<float> block(3 * kRate);  // nothing is raised in the first two seconds
    float* const channels[] = {block.data()};
    agc.Process(channels, channels, 3 * kRate, true);
    EXPECT_EQ(agc.GetGain(), 1);
}
