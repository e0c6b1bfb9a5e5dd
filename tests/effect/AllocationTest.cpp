/*
 * Counts allocations around single calls of the effect. The first test moves a random parameter
 * before each block and processes it; the second adds points to each drawn curve and moves a
 * parameter, once before and once after the curve's handlers are called. Both play 512 samples
 * first, so that what the effect allocates on starting isn't counted.
 */
#include <gtest/gtest.h>

#include <random>

#include "effect/EffectFixture.h"
#include "support/AllocationCount.h"

// Hosts automate parameters on the audio thread.
TEST(Effect, AllocatesNothingWhileItPlaysAndParametersMove) {
    EffectFixture host;
    host.Play(EffectFixture::Noise(), 512);
    constexpr int kBlock = 64;
    std::vector<float> input(kBlock);
    std::vector<float> output(kBlock);
    const float* inputs[] = {input.data(), input.data()};
    float* outputs[] = {output.data(), output.data()};
    std::minstd_rand random(1);
    std::uniform_real_distribution<double> positions;

    for (int block = 0; block < 2000; block++) {
        auto& parameters = host.effect.GetDescription().parameters;
        YParameterInfo& parameter = parameters[random() % parameters.size()];
        const double value = parameter.GetValueAt(positions(random));
        // Read after the value has been picked, so that only the update and the block are counted.
        const long before = AllocationCount();
        parameter.value = value;
        host.effect.UpdateProcessing();
        host.effect.Process(inputs, outputs, kBlock);
        ASSERT_EQ(AllocationCount(), before) << parameter.name.ToUtf8() << " at " << value << ", block " << block;
    }
}

// A graph changes the points first, and tells it a moment later.
TEST(Effect, AllocatesNothingWhileCurvesGrow) {
    EffectFixture host;
    QuellformAudioEffectPlugin& effect = host.effect;
    host.Play(EffectFixture::Noise(), 512);
    effect.customShapeOn = true;
    const auto automate = [&] {
        const long before = AllocationCount();
        // Swaps between two values, v and 0.5 - v, so that each update has a change to deal with.
        effect.GetParameter(QuellformParameter::Threshold1).value =
            0.5 - effect.GetParameter(QuellformParameter::Threshold1).value;
        effect.UpdateProcessing();
        return AllocationCount() - before;
    };
    for (auto* curve : {&effect.equalizer, &effect.threshold, &effect.customShape}) {
        YEnvelope& envelope = curve->envelope;
        // Inserts 99 points before the last one, with x rising by a hundredth of the range, so the
        // ends stay in place and the order holds.
        for (int i = 1; i < 100; i++)
            envelope.points.insert(
                envelope.points.end() - 1,
                {.x = std::lerp(envelope.minX, envelope.maxX, i / 100.0), .y = envelope.minY, .smoothX1 = 0.5});
        EXPECT_EQ(automate(), 0);
        curve->onChange.CallHandlers({});
        EXPECT_EQ(automate(), 0);
    }
}
