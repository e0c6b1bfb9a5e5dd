/*
 * Exercises parameters that come and go while the plug-in runs, and those an effect provides
 * through its own equalizer. The tests find them by name, move them directly, by multiparameter or
 * by MIDI, and read the result from the effect itself. Each test gets a new library and plug-in
 * from the fixture.
 */
#include <gmock/gmock.h>

#include "adapter/ChangingEffect.h"
#include "adapter/Player.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct ChangingParameters : testing::Test {
    TestLibrary library;
    PluginAround<ChangingEffect> plugin;
    // Must stay below plugin: members are initialized in the order of their declaration, and this
    // one reads it.
    ChangingEffect& effect = plugin.GetOwnEffect();
};

}  // namespace

TEST_F(ChangingParameters, StandBehindThoseOfTheHost) {
    struct Host : YAudioPluginAdapter {
        // Records the index only, which is enough to show whether anything got through to the
        // host.
        void SendAutomation(int index, double) override { heard.push_back(index); }
        void SendBypassAutomation(bool) override {}
        void GenerateMIDIEvent(int, std::span<const uint8_t>) override {}
        void ReportLatency() override {}
        void BeginEdit(int) override {}
        void EndEdit(int) override {}
        void ChangeEditorSize(int, int) override {}
        std::vector<int> heard;
    } host;
    plugin.host = &host;
    // Taken before the controls exist, so the checks below show that neither the count nor the
    // last ID of the host's parameters moves.
    const int count = plugin.GetParameterCount();
    const YString last = plugin.GetParameterID(count - 1);
    effect.MakeControls({u"Drive", u"Width"});
    EXPECT_EQ(plugin.GetParameterCount(), count);
    EXPECT_EQ(plugin.GetParameterID(count - 1), last);
    const int width = plugin.FindParameterIndexExact(u"Width");
    // Stops the test here, as a failed search would make all later uses of the index meaningless.
    ASSERT_GE(width, count);
    plugin.SetParameter(width, 0.75);
    plugin.SendAutomation(width, 0.75);
    EXPECT_EQ(effect.GetControl(1), 0.75);
    EXPECT_THAT(host.heard, IsEmpty());
    effect.EndControls();
    // The index is stale now. Setting it must change nothing, and reading it gives 0.
    plugin.SetParameter(width, 0.5);
    EXPECT_EQ(plugin.GetParameter(width), 0);
    EXPECT_EQ(plugin.GetTotalParameterCount(), count);
    // The host is local to this test while the plug-in belongs to the fixture and outlives it, so
    // the pointer must not stay.
    plugin.host = nullptr;
}

TEST_F(ChangingParameters, AreFoundAgainByWhatMovesThem) {
    effect.MakeControls({u"Drive", u"Width"});
    plugin.multiParameters[0].Edit([this](YMultiParameterSettings& settings) {
        settings.targets.resize(2);
        settings.targets[0].Init(plugin, plugin.FindParameterIndex(u"Drive"));
        settings.targets[1].Init(plugin, plugin.FindParameterIndex(u"Width"));
        for (YMultiParameterParameter& target : settings.targets) {
            target.enabled = true;
            // With this range the target follows the multiparameter one to one: 0.25 arrives as
            // 0.25.
            target.range = {0, 1, 1, YRangeMode::Interval};
        }
    });
    plugin.controllers.Attach(u"Width");
    effect.EndControls();
    // Moves the multiparameter while neither target exists; the one for Width must survive that.
    plugin.SetParameter(plugin.FindParameterIndex(u"MultiParameter 1"), 0.5);
    // Width moves from place 1 to 2 and Echo takes the place of Drive, so a target kept by
    // position would move the wrong control.
    effect.MakeControls({u"Echo", u"Tremolo", u"Width"});
    plugin.SetParameter(plugin.FindParameterIndex(u"MultiParameter 1"), 0.25);
    EXPECT_EQ(effect.GetControl(2), 0.25);
    EXPECT_EQ(plugin.multiParameters[0].GetSettings().targets.size(), 1u) << "the other one is gone";
    plugin.ProcessMIDIController(0, 0, 0, 1, 0.75);
    EXPECT_EQ(effect.GetControl(2), 0.75);
    EXPECT_EQ(effect.GetControl(0), 0);
}

TEST_F(ChangingParameters, AnEffectMayShowThemByItself) {
    // Band 2 is points[1], and the normalized value 1 is the top of its range, +24 dB.
    const int gain = plugin.FindParameterIndexExact(u"Equalizer band 2 - Gain 2");
    ASSERT_GE(gain, 0);
    plugin.SetParameter(gain, 1);
    EXPECT_EQ(effect.equalizer.bands.points[1].y, 24);
    EXPECT_EQ(plugin.GetParameterValueName(gain), u"+24.00 dB");
}

TEST_F(ChangingParameters, GlideThroughALongBlock) {
    Player player(plugin);
    player.Play(Sound(128), 128);
    // Drops the gains of the first block, which only gets the plug-in going.
    effect.heardGains.clear();
    plugin.SetParameter(plugin.FindParameterIndexExact(u"Equalizer band 4 - Gain 4"), 1);
    player.Play(Sound(256), 128);
    // The jump to +24 dB is spread over the calls of Process, 6 dB more in each, instead of coming
    // at once.
    EXPECT_THAT(effect.heardGains, ElementsAre(0, 6, 12, 18, 24));
}

TEST_F(ChangingParameters, KeepTheEnvelopeOfANoteInProjects) {
    const int attack = plugin.FindParameterIndexExact(u"Note - Attack");
    ASSERT_GE(attack, 0);
    plugin.SetParameter(attack, 0.75);
    YMemoryStream project;
    plugin.SaveState(project);
    // Another value in between, so that only the loaded state can bring 0.75 back.
    plugin.SetParameter(attack, 0.25);
    project.Seek(0);
    plugin.LoadState(project);
    EXPECT_NEAR(plugin.GetParameter(attack), 0.75, 1e-9);
}
