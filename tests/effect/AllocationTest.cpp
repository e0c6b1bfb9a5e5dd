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
        const long before = AllocationCount();
        parameter.value = value;
        host.effect.UpdateProcessing();
        host.effect.Process(inputs, outputs, kBlock);
        ASSERT_EQ(AllocationCount(), before) << parameter.name.ToUtf8() << " at " << value << ", block " << block;
    }
}
