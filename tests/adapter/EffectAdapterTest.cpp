/*
 * Drives the plugin through its adapter with a recording host and checks sound, automation,
 * presets, meters and the refusal to start without an effect. Play sends a sine through a single
 * ProcessBlock call and returns the peak of the tail, so tests compare the result of one call with
 * that of another. The plugin keeps its state between calls, which is why a test plays once to let
 * a change settle and measures on the next call. Tests that need the effect itself cast what
 * GetEffect returns.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "adapter/TestPlugin.h"

using testing::ElementsAre;

namespace {

// A host that writes down what it is told.
class Host : public YAudioPluginAdapter {
public:
    void SendAutomation(int index, double position) override { automation.emplace_back(index, position); }
    void SendBypassAutomation(bool) override {}
    void GenerateMIDIEvent(int, std::span<const uint8_t>) override {}
    void ReportLatency() override { latencyReports++; }
    void BeginEdit(int) override {}
    void EndEdit(int) override {}
    void ChangeEditorSize(int, int) override {}

    std::vector<std::pair<int, double>> automation;
    int latencyReports = 0;
};

class EffectAdapter : public testing::Test {
protected:
    EffectAdapter() { plugin.host = &host; }

    // Plays a tone of that amplitude for half a second; answers the amplitude that comes out at last.
    float Play(float left, float sideChain = 0) {
        constexpr int kSamples = 22050;
        std::vector<float> tones[2];
        for (int i = 0; i < kSamples; i++) {
            tones[0].push_back(left * std::sin(0.1f * i));
            tones[1].push_back(sideChain * std::sin(0.1f * i));
        }
        std::vector<float> output(kSamples);
        std::array<const float*, 16> in{};
        in[0] = in[1] = tones[0].data();
        // The second input bus starts at pointer 8, so these two are the side chain; the pointers
        // between the buses stay null.
        in[8] = in[9] = tones[1].data();
        // Only the left output gets a buffer, the other pointers are null.
        std::array<float*, 16> out{output.data()};
        plugin.ProcessBlock(in.data(), out.data(), kSamples, true);
        // A period is about 63 samples, so the last 1000 hold some 16 of them and their maximum
        // comes close to the amplitude. By then the start of the block no longer counts.
        return *std::max_element(output.end() - 1000, output.end());
    }

    static constexpr int kQuality = 0;
    static constexpr int kOutputGain = 7;

    // Members are destroyed in reverse order, so the library and the host both outlive the plugin,
    // which holds a pointer to the host.
    TestLibrary library;
    Host host;
    TestPlugin plugin;
};

}  // namespace

TEST_F(EffectAdapter, HasAStereoInputASideChainAndAStereoOutput) {
    EXPECT_THAT(plugin.inputNames, ElementsAre(u"In L", u"In R", u"Sidechain L", u"Sidechain R"));
    EXPECT_THAT(plugin.outputNames, ElementsAre(u"Out L", u"Out R"));
}

TEST_F(EffectAdapter, ParametersMoveTheSound) {
    plugin.SetChannelCounts(2, 2);
    // The result is dropped: this call only lets the level settle before the next one is measured.
    // The same goes for the first call after each change below.
    Play(0.1f);
    const float before = Play(0.1f);
    plugin.SetParameter(kOutputGain, 0.75);  // +12 dB
    Play(0.1f);
    EXPECT_NEAR(20 * std::log10(Play(0.1f) / before), 12, 0.1);
    EXPECT_TRUE(plugin.ApplyOutputGain(0.5));
    // Halving is -6.02 dB. With 0.75 at +12 dB and 48 dB over the whole range, the position falls
    // by 6.02 / 48 = 0.1254 to 0.6246. The list has one entry, so the SetParameter call above was
    // not sent back to the host.
    EXPECT_THAT(host.automation, ElementsAre(testing::Pair(kOutputGain, testing::DoubleNear(0.6246, 1e-4))));
    // A factor of zero has no value in decibels and is refused; the measurement below shows that
    // the gain stays at half.
    EXPECT_FALSE(plugin.ApplyOutputGain(0));
    Play(0.1f);
    EXPECT_NEAR(20 * std::log10(Play(0.1f) / before), 12 - 6.02, 0.1);
}

TEST_F(EffectAdapter, TheEditorSeesNewSettingsAlsoWhileTheHostIsStopped) {
    plugin.InitProcessing();
    auto& effect = static_cast<QuellformAudioEffectPlugin&>(plugin.GetEffect());
    const auto getLoudest = [&] { return effect.customShape.envelope.points.back().y; };
    const double before = getLoudest();
    plugin.SetParameter(plugin.FindParameterIndex(u"Processor 1 - Threshold"), 0.5);
    plugin.SetParameter(plugin.FindParameterIndex(u"Processor 1 - Ratio"), 1);
    // No block is played in this test, so this call alone has to bring the new parameters into the
    // curve.
    plugin.ProcessUpdate();
    EXPECT_LT(getLoudest(), before / 2);
}

TEST_F(EffectAdapter, ListensToTheSideChain) {
    static_cast<QuellformAudioEffectPlugin&>(plugin.GetEffect()).sideChain = true;
    plugin.SetChannelCounts(2, 2);
    Play(0.1f);
    const float alone = Play(0.1f);
    Play(0.1f, 0.9f);
    // A factor of 0.8 asks for at least 1.9 dB of reduction from the side chain, as the main input
    // is the same in both measurements.
    EXPECT_LT(Play(0.1f, 0.9f), 0.8f * alone) << "a loud side chain turns nothing down";
}

TEST_F(EffectAdapter, APresetReachesTheHostAndLeavesTheRestAlone) {
    plugin.InitProcessing();
    plugin.SetParameter(kOutputGain, 0.9);
    YXMLItem preset(u"preset");
    plugin.StorePresetSettings(preset);
    plugin.SetParameter(kOutputGain, 0.1);
    plugin.bypass = true;
    plugin.channelMode = YChannelMode::Side;
    plugin.LoadPresetSettings(preset);
    EXPECT_EQ(plugin.channelMode, YChannelMode::Side);
    EXPECT_TRUE(plugin.bypass);
    // One entry only: the gain goes from 0.1 back to the stored 0.9, and parameters that already
    // have their stored value are not reported.
    EXPECT_THAT(host.automation, ElementsAre(testing::Pair(kOutputGain, testing::DoubleNear(0.9, 1e-9))));
    plugin.SelectState(1);
    // State 1 now holds the same preset as state 0, so going back changes no parameter and the
    // host must hear nothing.
    plugin.LoadPresetSettings(preset);
    host.automation.clear();
    plugin.SelectState(0);
    EXPECT_THAT(host.automation, testing::IsEmpty()) << "from B to an equal A";
}

TEST_F(EffectAdapter, MetersHearTheSoundWhileTheEditorIsOpen) {
    plugin.SetChannelCounts(2, 2);
    Play(0.5f);
    // With the editor closed the meters collect nothing, although sound has been played.
    EXPECT_EQ(plugin.inputLevels.Take(0).samples, 0);
    plugin.SetEditorOpen(true);
    Play(0.5f);
    const YLevelTap::Level level = plugin.inputLevels.Take(0);
    EXPECT_EQ(level.samples, 22050);
    EXPECT_NEAR(level.peak, 0.5f, 0.001f);
    // Take empties the meter, so a second call without new sound finds a peak of zero.
    EXPECT_EQ(plugin.inputLevels.Take(0).peak, 0);
    EXPECT_GT(plugin.outputLevels.Take(1).peak, 0);
    QuellformAudioEffectPlugin::Display display;
    static_cast<QuellformAudioEffectPlugin&>(plugin.GetEffect()).CopyDisplay(display);
    EXPECT_GT(std::ranges::max(display.input), 0.01f) << "the spectrum";
}

TEST_F(EffectAdapter, WithoutAnEffectThereIsNoPlugin) {
    YArvenlabAudioEffectPlugin empty;
    EXPECT_THROW(empty.Initialize(kFullEdition, nullptr), YException);
    EXPECT_THROW(empty.Initialize(kFullEdition, [](void*, int32_t, YPluginNotifyParams*) { return intptr_t{0}; }),
                 YException);
}
