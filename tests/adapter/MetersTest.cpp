/*
 * Plays a tone through a compressing effect, plain, with automatic gain and in bypass, and
 * compares the meters and the display with the samples that came out. One plugin and one player
 * serve all cases, and the display must show the same share of the heard level in each.
 */
#include <gtest/gtest.h>

#include "adapter/Player.h"

TEST(Meters, ShowWhatIsHeard) {
    const struct {
        const char* what;
        bool agc, bypass;
    } cases[] = {{"plain", false, false}, {"with automatic gain", true, false}, {"in bypass", true, true}};
    TestLibrary library;
    TestPlugin plugin;
    auto& effect = static_cast<QuellformAudioEffectPlugin&>(plugin.GetEffect());
    Compress(plugin);
    plugin.SetEditorOpen(true);
    Player player(plugin);
    std::optional<float> shownShare;  // of the level, in one band
    for (const auto& [what, agc, bypass] : cases) {
        plugin.agc = agc;
        plugin.bypass = bypass;
        plugin.InitProcessing();
        player.PlayTone(400);
        // Throws away the peak of the 400 settling blocks, so that the reading below covers only
        // the last 20, as `heard` does.
        plugin.outputLevels.Take(0);
        player.PlayTone(20);
        const float heard = *std::max_element(player.output.end() - 20 * kBlock, player.output.end());
        EXPECT_NEAR(plugin.outputLevels.Take(0).peak, heard, 0.01f * heard) << what;
        EXPECT_NEAR(std::sqrt(effect.GetPeak(1).fast), heard, 0.01f * heard) << what;
        EXPECT_NEAR(plugin.inputLevels.Take(1).peak, 0.5, 1e-3) << what;
        QuellformAudioEffectPlugin::Display display;
        effect.CopyDisplay(display);
        const float share = std::ranges::max(display.output) / heard;
        // The first case has no share to compare with and so compares with itself.
        EXPECT_NEAR(share, shownShare.value_or(share), 0.01f * share) << what;
        shownShare = share;
        EXPECT_EQ(display.input == display.output, bypass) << what;
        EXPECT_EQ(display.gain == YBandGains::MakeAllPassing(), bypass) << what;
    }
}
