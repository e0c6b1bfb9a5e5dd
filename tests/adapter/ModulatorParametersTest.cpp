/*
 * Checks how the settings of a signal generator and an envelope appear to a host as parameters:
 * IDs, texts, automation, saved state and random changes. Tests either set parameters through the
 * plugin and look into the effect's objects, or raise edit events on those objects and look at the
 * names that the plugin would have reported. A setting changes at once, but the waveform and the
 * curve follow only when the pending update runs.
 */
#include <gmock/gmock.h>

#include <set>

#include "adapter/ModulatedPlugin.h"
#include "support/AllocationCount.h"

using testing::ElementsAre;

namespace {

struct Plugin : ModulatedPlugin {
    void SendAutomation(int index, double) override { sent.push_back(GetParameterName(index).ToUtf8()); }
    std::vector<std::string> sent;
};

struct ModulatorParameters : testing::Test {
    // EXPECT and not ASSERT, which can't be used in a function that returns a value; a wrong name
    // therefore goes on as a negative index.
    int Find(const char* name) const {
        const int index = plugin.FindParameterIndexExact(YString(name));
        EXPECT_GE(index, 0) << name;
        return index;
    }

    TestLibrary library;
    Plugin plugin;
    // Refers into the plugin, so it has to be declared after it.
    ModulatedEffect& effect = plugin.GetModulated();
};

}  // namespace

TEST_F(ModulatorParameters, StandBehindTheOthersUnderTheirOwnNames) {
    const TestPlugin plain;
    // The generator adds 224 parameters and the envelope 11, as many as one edit of the envelope
    // reports further below.
    ASSERT_EQ(plugin.GetParameterCount(), plain.GetParameterCount() + 224 + 11);
    std::set<std::string> ids;
    for (int i = 0; i < plugin.GetParameterCount(); i++)
        EXPECT_TRUE(ids.insert(plugin.GetParameterID(i).ToUtf8()).second) << plugin.GetParameterID(i).ToUtf8();
}

TEST_F(ModulatorParameters, ReadAndSetTheirSettings) {
    const struct {
        const char* name;
        double position;
        const char* text;
    } cases[] = {{"Oscillator - Shape", 1 / 3.0, "Sine"},
                 {"Oscillator - Shape", 0.5, "50% More harmonics, 50% Disharmonics"},
                 {"Oscillator - Step sequencer - Value 32", 0.25, "-50.0%"},
                 {"Oscillator - Step sequencer - Shape 1", 1, "Wobble 4 mirror"},
                 {"Oscillator - Transformations - Full skew", 0.75, "50.0%"},
                 {"Oscillator - Shape harmonics - Level 7", 0, "-100.0%"},
                 {"Oscillator - Shape harmonics - Phase 7", 0.25, "25.0%"},
                 {"Oscillator - Post-processor - Sharpen", 0.25, "-50.0%"},
                 {"Oscillator - Harmonics - Phase 64", 0.75, "75.0%"},
                 {"Note - Attack", 0.5, "625 ms"},
                 {"Note - Sustain", 0.25, "25.0%"},
                 {"Note - Release shape", 0, "-100.0%"},
                 {"Note - Reserved", 0.25, "0.250000"}};
    for (const auto& [name, position, text] : cases) {
        const int index = Find(name);
        plugin.SetParameter(index, position);
        EXPECT_EQ(plugin.GetParameterValueName(index).ToUtf8(), text) << name;
        // Texts are compared instead of positions, as they are rounded: whatever is parsed from
        // one only has to show the same text again.
        const double parsed = plugin.ParseParameterValueName(index, YString(text)).value_or(-1);
        EXPECT_EQ(plugin.GetParameterValueNameFrom01(index, parsed).ToUtf8(), text) << name;
    }
    // Names count from 1 and arrays from 0, so "Value 32" is levels[31]. A level runs from -1 to
    // 1, and position 0.25 gives 2 * 0.25 - 1 = -0.5, while a phase equals its position. The
    // attack is kept in seconds: 0.625 is shown as 625 ms.
    const YSignalSettings& settings = effect.generator.settings;
    EXPECT_EQ(settings.steps.levels[31], -0.5f);
    EXPECT_EQ(settings.steps.shapes[0], 36);
    EXPECT_EQ(settings.operations.harmonicPhases[6], 0.25);
    EXPECT_EQ(settings.harmonics.phases[63], 0.75f);
    EXPECT_EQ(effect.adsr.attack, 0.625);
}

TEST_F(ModulatorParameters, TakeEffectBeforeTheNextBlockWithoutAllocating) {
    effect.UpdateProcessing();
    const float before = effect.generator.GetValue(0.25);
    plugin.SetParameter(Find("Oscillator - Shape"), 1);
    plugin.SetParameter(Find("Oscillator - Step sequencer"), 0.5);
    plugin.SetParameter(Find("Note - Sustain"), 0.125);
    EXPECT_EQ(effect.generator.GetValue(0.25), before);
    // Counted only from here, since finding parameters by name may allocate; just the update
    // itself must not.
    const long allocations = AllocationCount();
    effect.RunPendingUpdate();
    EXPECT_EQ(AllocationCount(), allocations);
    EXPECT_NE(effect.generator.GetValue(0.25), before);
    // Shortly before the sustain ends, the curve must have come down to the level that was set.
    EXPECT_FLOAT_EQ(effect.adsr.GetCurve().Evaluate(effect.adsr.GetEnds().sustain - 0.01), 0.125f);
}

TEST_F(ModulatorParameters, TellTheHostWhatTheUserEdits) {
    // Raises the event as an editor would and returns the names sent for this one edit, in their
    // order.
    const auto edit = [&](YSignalEdit kind, int index = 0) {
        plugin.sent.clear();
        effect.generator.onEdited.CallHandlers({{}, kind, index});
        return plugin.sent;
    };
    EXPECT_THAT(edit(YSignalEdit::Shape), ElementsAre("Shape", "Custom morph", "Step sequencer", "Smoothness"));
    EXPECT_THAT(edit(YSignalEdit::Phase), ElementsAre("Phase"));
    EXPECT_THAT(edit(YSignalEdit::Transformation), ElementsAre("Phase", "Skew", "Full skew", "Halve"));
    EXPECT_THAT(edit(YSignalEdit::StepLevel, 31), ElementsAre("Value 32"));
    EXPECT_THAT(edit(YSignalEdit::StepShape, 2), ElementsAre("Shape 3", "Shape 3"));
    EXPECT_THAT(edit(YSignalEdit::ShapeHarmonicPhase, 6), ElementsAre("Phase 7"));
    EXPECT_EQ(edit(YSignalEdit::HarmonicsGenerator).size(), 10u);
    EXPECT_THAT(edit(YSignalEdit::HarmonicMagnitude, 63), ElementsAre("Harmonics - Level 64"));
    EXPECT_THAT(edit(YSignalEdit::HarmonicPhase, 64), ElementsAre());  // the host knows 64 of them
    plugin.sent.clear();
    // This event doesn't tell which part of the envelope was edited, so all of its parameters are
    // sent.
    effect.onEnvelopeEdited.CallHandlers();
    EXPECT_EQ(plugin.sent.size(), 11u);
}

TEST_F(ModulatorParameters, TheStateKeepsTheEnvelopeOfANote) {
    const int attack = Find("Note - Attack"), reserved = Find("Note - Reserved");
    plugin.SetParameter(attack, 0.3);
    plugin.SetParameter(reserved, 0.75);
    YMemoryStream state;
    plugin.SaveState(state);
    // Moves both away from what was saved, or the checks would pass even if loading did nothing.
    plugin.SetParameter(attack, 0.9);
    plugin.SetParameter(reserved, 0);
    state.Seek(0);
    plugin.LoadState(state);
    EXPECT_DOUBLE_EQ(plugin.GetParameter(attack), 0.3);
    EXPECT_EQ(plugin.GetParameter(reserved), 0.75);
}

TEST_F(ModulatorParameters, DrawingEverythingAnewMixesTheGeneratorsPresets) {
    YSignalGenerator& generator = effect.generator;
    // None of these presets has a smoothness of 0, which lets `changes` set it to 0 and take
    // anything else as proof that the generator was drawn anew.
    for (double smoothness : {0.25, 0.5, 0.75}) {
        generator.settings.smoothness = smoothness;
        generator.presets.StoreNewPreset(YString::FromDouble(smoothness, 2));
    }
    const auto changes = [&](const std::function<void()>& randomize) {
        generator.settings.smoothness = 0;
        randomize();
        return generator.settings.smoothness != 0;
    };
    EXPECT_TRUE(changes([&] { effect.Morph(1); }));
    // Anything short of a full morph leaves the generator alone.
    EXPECT_FALSE(changes([&] { effect.Morph(0.9); }));
    plugin.presetManager.StoreNewPreset(u"One");
    plugin.presetManager.StoreNewPreset(u"Two");
    EXPECT_TRUE(changes([&] { EXPECT_GT(plugin.GenerateRandomSettingsSmart(), 0); }));
    // A divisor of 0 excludes the generator from random changes, even from a full morph.
    effect.GetDescription().specialParameters[1].randomDivisor = 0;
    EXPECT_FALSE(changes([&] { effect.Morph(1); }));
}
