/*
 * Renders the same material in different ways and compares the samples exactly. The first test
 * varies only the block lengths. The second changes presets or states in the middle of a tone and
 * holds back the plug-in's update, so a change that waited for the update would be heard too late.
 */
#include <gtest/gtest.h>

#include "adapter/Player.h"
#include "core/YEventProcessor.h"

// Noise whose level jumps by 34 dB, through a new plug-in in blocks of these lengths by turns.
static std::vector<float> PlayInBlocks(const std::vector<int>& lengths) {
    constexpr int kSamples = 12 * 4096;
    TestPlugin plugin;
    QuellformAudioEffectPlugin& effect = static_cast<QuellformAudioEffectPlugin&>(plugin.GetEffect());
    effect.GetParameter(QuellformParameter::Ratio1).value = 5;
    plugin.SetSampleRate(48000);
    plugin.SetChannelCounts(2, 2);
    std::vector<float> input(kSamples);
    uint32_t noise = 1;
    for (int i = 0; i < kSamples; i++) {
        // Unsigned overflow wraps, so the noise is the same in each run. Read as signed and
        // divided by 2^31 it lies from -1 to just below 1; samples 0 to 4999 are scaled by 0.018,
        // the next 5000 by 0.9, and so on.
        noise = noise * 1664525u + 1013904223u;
        input[i] = static_cast<float>(static_cast<int32_t>(noise) / 2147483648.0) * (i / 5000 % 2 ? 0.9f : 0.018f);
    }
    std::vector<float> output(kSamples);
    for (int start = 0, block = 0, length; start < kSamples; start += length) {
        // The lengths repeat in turn and the last block is cut to fit: with 7, 1000, 333 and 5000,
        // the final block starts at 45720 and has 3432 samples instead of 5000.
        length = std::min(lengths[block++ % lengths.size()], kSamples - start);
        const std::array<const float*, 16> in{input.data() + start, input.data() + start};
        // Only the first channel gets an output buffer, and only that one is compared.
        const std::array<float*, 16> out{output.data() + start};
        plugin.ProcessBlock(in.data(), out.data(), length, true);
    }
    return output;
}

TEST(Bounce, SoundsLikeThePlayback) {
    TestLibrary library;
    const std::vector<float> playback = PlayInBlocks({64});
    for (const std::vector<int>& lengths : {{1}, {441}, {512}, {3 * 4096}, std::vector{7, 1000, 333, 5000}})
        EXPECT_TRUE(PlayInBlocks(lengths) == playback) << lengths[0];
}

// A host that bounces on its window thread, too: whatever is posted there comes too late, as the editor's updates do.
TEST(Bounce, ChangesPresetsAndStatesWhereTheSongAsksForIt) {
    // The change comes after 100 blocks and the update after 150, which leaves 50 blocks in which
    // a late change shows.
    constexpr int kNextTrigger = 366, kBlocks = 200, kChange = 100, kUpdate = 150;
    TestLibrary library;
    {
        TestPlugin plugin;
        for (const double gain : {0.5, 0.7}) {
            plugin.SetParameter(7, gain);
            plugin.presetManager.StoreNewPreset(YString::FromDouble(gain, 1));
        }
    }
    // Every run starts from a new plug-in with preset 0 loaded in state 0 and a gain of 0.3 in
    // state 1, so two runs differ only by the change passed in.
    const auto bounce = [](const auto& change) {
        TestPlugin plugin;
        plugin.isOffline = true;
        plugin.SetEditorOpen(true);
        plugin.SelectState(1);
        plugin.SetParameter(7, 0.3);
        plugin.SelectState(0);
        plugin.presetManager.LoadPresetByIndex(0);
        Player player(plugin);
        player.PlayTone(kChange);
        change(plugin);
        player.PlayTone(kUpdate - kChange);
        plugin.ProcessUpdate();
        player.PlayTone(kBlocks - kUpdate);
        return player.output;
    };
    const YEventProcessor::Loop window(YGlobalEventProcessor());
    const Sound expected = bounce([](TestPlugin& plugin) { plugin.presetManager.LoadPresetByIndex(1); });
    // Without a change the output must differ, or the equalities below would prove nothing.
    EXPECT_NE(bounce([](TestPlugin&) {}), expected);
    // Each pass has its own plug-in, so a trigger that is in time only now and then has four
    // chances to fail.
    for (int i = 0; i < 4; i++)
        EXPECT_EQ(bounce([](TestPlugin& plugin) { plugin.SetParameter(kNextTrigger, 1); }), expected) << i;
    // The reference here is state 1, not preset 1: the program change must select the state at the
    // same block as the direct call.
    EXPECT_EQ(bounce([](TestPlugin& plugin) { plugin.ProcessProgramChange(0, 0, 0, 1); }),
              bounce([](TestPlugin& plugin) { plugin.SelectState(1); }));
}
