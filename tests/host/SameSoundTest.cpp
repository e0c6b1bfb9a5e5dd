/*
 * Sends one reproducible noise through the effect by several routes and compares what comes out: a
 * plugin object in this process, the built library loaded as VST2 and as VST3, and the bare effect
 * object. Play makes the noise and gathers two output channels, while its callback hides how a
 * route takes its buffers. The hosted routes must equal the object exactly, the bare effect within
 * a tiny tolerance.
 */
#include <gtest/gtest.h>

#include <random>

#include "host/TestCreation.h"
#include "tools/host/YHostedPlugin.h"

namespace {

constexpr int kRate = 48000, kBlock = 256, kBlocks = 150;
using Sound = std::array<std::vector<float>, 2>;

// Plays the same noise, never exactly zero, through process(inputs, outputs).
template <class Process>
Sound Play(Process process) {
    // The fixed seed gives each call the same samples, without which the recordings couldn't be
    // compared.
    std::mt19937 random(11);
    std::uniform_real_distribution<float> noise(0.001f, 0.5f);
    std::array<std::array<float, kBlock>, 4> inputs;
    std::array<std::array<float, kBlock>, 2> outputs{};
    Sound sound;
    for (int block = 0; block < kBlocks; block++) {
        for (auto& channel : inputs)
            for (float& sample : channel)
                sample = random() % 2 ? noise(random) : -noise(random);
        process(std::array{inputs[0].data(), inputs[1].data(), inputs[2].data(), inputs[3].data()},
                std::array{outputs[0].data(), outputs[1].data()});
        for (int i = 0; i < 2; i++)
            sound[i].insert(sound[i].end(), outputs[i].begin(), outputs[i].end());
    }
    return sound;
}

Sound PlayHosted(YPluginFormat format) {
    const auto plugin = YHostedPlugin::Load(QUELLFORM_LIBRARY, format);
    plugin->Start(kRate, kBlock);
    const Sound sound = Play([&](auto inputs, auto outputs) { plugin->Process(inputs, outputs, kBlock); });
    plugin->Stop();
    return sound;
}

}  // namespace

TEST(SameSound, ComesFromTheObjectAndFromBothFormats) {
    const TestLibrary library;
    TestPlugin plugin;
    plugin.SetChannelCounts(2, 2);
    plugin.SetSampleRate(kRate);
    plugin.InitProcessing();
    const Sound sound = Play([&](auto inputs, auto outputs) {
        constexpr int kStride = YAudioPlugin::kBusStride;
        // A bus takes kStride entries, so the side chain starts at kStride and the unused entries
        // between stay null.
        std::array<const float*, 2 * kStride> inputTable{inputs[0], inputs[1]};
        inputTable[kStride] = inputs[2];
        inputTable[kStride + 1] = inputs[3];
        const std::array<float*, kStride> outputTable{outputs[0], outputs[1]};
        plugin.ProcessBlock(inputTable.data(), outputTable.data(), kBlock, true);
    });
    // Silence on all routes would also be equal, so something must be heard first.
    EXPECT_GT(*std::ranges::max_element(sound[0]), 0.1f);
    EXPECT_TRUE(PlayHosted(YPluginFormat::Vst2) == sound);
    EXPECT_TRUE(PlayHosted(YPluginFormat::Vst3) == sound);

    QuellformAudioEffectPlugin effect(kFullEdition);
    effect.InitProcessing(2, kRate);
    effect.UpdateProcessing();
    const Sound alone = Play([&](auto inputs, auto outputs) {
        const std::array<const float*, 16> inputTable{inputs[0], inputs[1]};
        effect.Process(inputTable.data(), outputs.data(), kBlock);
    });
    // Floats near 0.1 lie about 7e-9 apart, so 1e-13 forgives differences only between values very
    // close to zero.
    for (int channel = 0; channel < 2; channel++)
        for (std::size_t i = 0; i < alone[channel].size(); i++)
            ASSERT_NEAR(alone[channel][i], sound[channel][i], 1e-13) << "sample " << i << " of channel " << channel;
}
