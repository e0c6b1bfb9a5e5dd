/*
 * Moves a pad position across a plugin with four states and compares the parameters, curves and
 * sound that come out with those of the states themselves. The fixture fills the states, leaves
 * the last one current and keeps a list of parameter values for each as the yardstick. A test then
 * makes a morph, which takes the states as they are at that moment, and calls MoveTo. Some tests
 * also change the plugin behind its back before they ask HasMoved or call Restore. Settings that
 * should take part in the blend therefore have to be in place before the morph is made.
 */
#include "adapter/YPresetMorph.h"

#include <gtest/gtest.h>

#include "adapter/Player.h"

namespace {

using Positions = std::vector<double>;

// The place in the list is the parameter's index, so two lists can be compared entry by entry.
Positions GetPositions(const YAudioPlugin& plugin) {
    Positions positions;
    for (int i = 0; i < plugin.GetParameterCount(); i++)
        positions.push_back(plugin.GetParameter(i));
    return positions;
}

// Four states that sound differently. In the last one, which is current, a multiparameter moves the output gain.
struct PresetMorph : testing::Test {
    // Thresholds become 0.2, 0.3, 0.4 and 0.5; output gains become 0.5, 0.55, 0.6 and, since
    // MoveOutputGain replaces the 0.65 of the last state, 0.6 again.
    PresetMorph() {
        for (int state = 0; state < 4; state++) {
            plugin.SelectState(state);
            plugin.SetParameter(threshold, 0.2 + 0.1 * state);
            plugin.SetParameter(outputGain, 0.5 + 0.05 * state);
            if (state == 3)
                MoveOutputGain();
            plugin.ProcessUpdate();  // the effect's curves follow its parameters
            states.push_back(GetPositions(plugin));
        }
    }
    void MoveOutputGain() {
        plugin.multiParameters[0].Edit([this](YMultiParameterSettings& settings) {
            settings.targets[0].Init(plugin, outputGain);
            settings.targets[0].enabled = true;
            settings.targets[0].range = {0, 1, 1, YRangeMode::Interval};
        });
        plugin.SetParameter(plugin.FindParameterIndex(u"MultiParameter 1"), 0.9);
        // Set after the multiparameter, so the last state holds 0.6 whatever the knob at 0.9 has
        // made of the gain.
        plugin.SetParameter(outputGain, 0.6);
    }
    // The thresholds of two states differ by at least 0.1, so the tolerance of 2e-5 can't hide a
    // wrong corner.
    void ExpectPositions(const Positions& expected, const std::string& where) {
        plugin.ProcessUpdate();
        for (int i = 0; i < plugin.GetParameterCount(); i++)
            EXPECT_NEAR(plugin.GetParameter(i), expected[i], 2e-5) << where << " " << plugin.GetParameterID(i).ToUtf8();
    }

    TestLibrary library;
    TestPlugin plugin;
    Player player{plugin};
    // Members are initialised in the order of their declaration, so the indices have to stay below
    // the plugin that they are looked up in.
    const int threshold = plugin.FindParameterIndex(u"Processor 1 - Threshold");
    const int outputGain = plugin.FindParameterIndex(u"Output gain");
    std::vector<Positions> states;
};

}  // namespace

TEST_F(PresetMorph, EachCornerIsItsStateAndTheMiddleTheirMean) {
    YPresetMorph morph(plugin);
    // Jumps across both diagonals, 0 to 3 and 1 to 2, so a corner can't depend on being reached
    // from its neighbour.
    for (const int state : {0, 3, 1, 2, 3}) {
        // The remainder gives x and the integer quotient y: 0 is (0, 0), 1 is (1, 0), 2 is (0, 1)
        // and 3 is (1, 1).
        morph.MoveTo(state % 2, state / 2);
        ExpectPositions(states[state], std::string(1, static_cast<char>('A' + state)));
    }
    morph.MoveTo(0.5, 0.5);
    // (0.2 + 0.3 + 0.4 + 0.5) / 4 = 0.35; the gain below comes to 2.25 / 4 = 0.5625.
    EXPECT_NEAR(plugin.GetParameter(threshold), 0.35, 2e-5);
    EXPECT_NEAR(plugin.GetParameter(outputGain), (0.5 + 0.55 + 0.6 + 0.6) / 4, 2e-5);
    morph.Restore();
    ExpectPositions(states[3], "restored");
}

TEST_F(PresetMorph, LeavesAloneWhatWasLoadedMeanwhile) {
    YPresetMorph morph(plugin);
    morph.MoveTo(0, 0);
    plugin.SelectState(1);
    // The blend was replaced when state 1 was selected, so Restore must not put the last state
    // over it.
    morph.Restore();
    ExpectPositions(states[1], "B");
}

TEST_F(PresetMorph, ProgramChangesSelectAStateBeforeAndAfterIt) {
    const auto select = [this](int program) { plugin.ProcessProgramChange(0, 0, 0, program); };
    plugin.SetEditorOpen(true);
    // Still waiting when the morph is made, which has to carry it out first: the state is 1
    // without an update in between.
    select(1);
    {
        YPresetMorph morph(plugin);
        EXPECT_EQ(plugin.GetCurrentState(), 1) << "the last update was before";
        ExpectPositions(states[1], "B");
        // Has to be dropped, not put off, or the update after the block would still go to state 2.
        select(2);
    }
    plugin.ProcessUpdate();
    EXPECT_EQ(plugin.GetCurrentState(), 1) << "that came while the states were blended";
    select(2);
    plugin.ProcessUpdate();
    ExpectPositions(states[2], "C");
}

TEST_F(PresetMorph, EachCornerHasTheCurvesOfItsState) {
    auto& effect = static_cast<QuellformAudioEffectPlugin&>(plugin.GetEffect());
    for (int state = 0; state < 4; state++) {
        plugin.SelectState(state);
        // Only state 1 has the expander on, and the curves begin at 0, -10, -20 and -30, so each
        // corner can be told by its curves.
        effect.expander1 = state == 1;
        effect.equalizer.envelope.SetLine(-10 * state, -20);
        effect.equalizer.onChange.CallHandlers({});
        plugin.ProcessUpdate();
    }
    YPresetMorph morph(plugin);
    const auto expectState = [&](int state) {
        EXPECT_EQ(effect.expander1, state == 1) << state;
        EXPECT_EQ(effect.equalizer.envelope.points[0].y, -10 * state);
        ExpectPositions(states[state], std::string(1, static_cast<char>('A' + state)));
    };
    for (const int state : {0, 3, 1, 2, 0}) {
        // Gives 0.4 or 0.6 on each axis, for state 1 (0.6, 0.4). A switch has no value in between,
        // so it has to be that of the nearest state here already, before the corner is reached.
        morph.MoveTo(state % 2 * 0.2 + 0.4, state / 2 * 0.2 + 0.4);
        EXPECT_EQ(effect.expander1, state == 1) << "nearer to " << state;
        morph.MoveTo(state % 2, state / 2);
        expectState(state);
    }
    morph.Restore();
    expectState(3);
}

// In a bounce the states change on the thread of the sound.
TEST_F(PresetMorph, NoProgramChangeComesWhileItReadsTheStates) {
    plugin.SetEditorOpen(true);
    plugin.isOffline = true;
    const auto select = [this](int program) {
        plugin.ProcessProgramChange(0, 0, 0, program);
        player.PlayTone(1);
    };
    {
        // Sends a program change and plays on while the morph is being made; state 3 has to stay
        // current all the same.
        duringRehearsal = [&] { select(1); };
        const YPresetMorph morph(plugin);
        EXPECT_EQ(plugin.GetCurrentState(), 3);
    }
    duringRehearsal = [] { YRaise(u"Memory is short."); };
    // The exception may come from the constructor or from HasMoved. Either way program changes
    // must work again afterwards, which the step to state 1 shows.
    EXPECT_THROW(YPresetMorph(plugin).HasMoved(), YException);
    select(1);
    EXPECT_EQ(plugin.GetCurrentState(), 1) << "the blend has ended";
}

TEST_F(PresetMorph, KeepsPointsThatOnlyTheDrawnShapeOfOneStateHas) {
    auto& effect = static_cast<QuellformAudioEffectPlugin&>(plugin.GetEffect());
    effect.customShapeOn = true;
    effect.customShape.envelope.points = {{.x = 0, .y = 0},     {.x = 0.2, .y = 0.2},  {.x = 0.4, .y = 0.3},
                                          {.x = 0.6, .y = 0.4}, {.x = 0.8, .y = 0.45}, {.x = 1, .y = 0.5}};
    effect.customShape.onChange.CallHandlers({});
    YPresetMorph morph(plugin);
    // Just past the middle towards the last state, the only one with the six points; the end of
    // the shape still has to be at 0.5.
    morph.MoveTo(0.55, 0.55);
    EXPECT_NEAR(effect.customShape.envelope.points.back().y, 0.5, 1e-6) << "loud sounds stay loud";
}

TEST_F(PresetMorph, ADrawnShapeBecomesTheCurveOfAStateWithoutOne) {
    auto& effect = static_cast<QuellformAudioEffectPlugin&>(plugin.GetEffect());
    std::vector<YEnvelope::Point>& points = effect.customShape.envelope.points;
    plugin.SelectState(0);
    // A copy, since points refers to the live shape, which the edits below and the morph change.
    const std::vector<YEnvelope::Point> expected = points;
    plugin.SelectState(3);
    effect.customShapeOn = true;
    for (YEnvelope::Point& point : points)
        point.y /= 2;
    effect.customShape.onChange.CallHandlers({});
    // The morph is gone at the end of this statement without a call of Restore, and the checks
    // below count on the shape of state 0 staying.
    YPresetMorph(plugin).MoveTo(0, 0);
    plugin.ProcessUpdate();
    // Stops the test on a mismatch, because the loop uses one index for both lists.
    ASSERT_EQ(points.size(), expected.size());
    for (size_t i = 0; i < points.size(); i++) {
        EXPECT_NEAR(points[i].x, expected[i].x, 2e-5) << i;
        EXPECT_NEAR(points[i].y, expected[i].y, 2e-5) << i;
    }
}

TEST_F(PresetMorph, ASwitchStaysWhereThePadIs) {
    plugin.multiParameters[0].Edit([](YMultiParameterSettings& settings) {
        settings.mode = YMultiParameterMode::Switch;
        settings.switchTime = 0.1;
    });
    plugin.KeepCurrentState();
    YPresetMorph morph(plugin);
    for (const double place : {0.9, 0.5, 0.6}) {
        morph.MoveTo(place, place);
        // Read after the move and compared exactly: while the tone plays, the multiparameter in
        // switch mode must not carry the gain on.
        const double gain = plugin.GetParameter(outputGain);
        player.PlayTone(20);
        EXPECT_EQ(plugin.GetParameter(outputGain), gain) << place;
    }
}

TEST_F(PresetMorph, TheSoundGoesOn) {
    player.PlayTone(64);
    // Leaves the beginning of the tone out of the measurement, where a low level would say nothing
    // about the morph.
    const size_t start = player.output.size();
    YPresetMorph morph(plugin);
    for (int step = 0; step <= 20; step++) {
        // Runs along the diagonal from state 2 at (0, 1) through the middle to state 1 at (1, 0),
        // in steps of 0.05.
        morph.MoveTo(step / 20.0, 1 - step / 20.0);
        player.PlayTone(4);
    }
    morph.Restore();
    player.PlayTone(32);
    EXPECT_GT(Look(player.output, start).quietest, 0.01f);
}

// Slowly from A to B, and back so quickly that what suits the middle is heard in the corner.
TEST_F(PresetMorph, IsNoLouderWithAGCWhenTheNextCurvesCome) {
    auto& effect = static_cast<QuellformAudioEffectPlugin&>(plugin.GetEffect());
    plugin.SelectState(0);
    effect.equalizer.envelope.SetLine(-12, -12);
    effect.equalizer.onChange.CallHandlers({});
    plugin.SetParameter(outputGain, 0.75);  // 12 dB
    plugin.agc = true;
    plugin.InitProcessing();
    player.PlayTone(400);
    const size_t start = player.output.size();
    YPresetMorph morph(plugin);
    for (int step = 0; step <= 40; step++) {
        // y stays 0, so the pad moves on the edge between states 0 and 1 alone, in 40 steps of
        // 0.025. The way back below has a single stop, at 0.4.
        morph.MoveTo(step / 40.0, 0);
        player.PlayTone(8);
    }
    for (const double place : {0.4, 0.0}) {
        morph.MoveTo(place, 0);
        player.PlayTone(2);
    }
    player.PlayTone(50);
    EXPECT_LT(Look(player.output, start).loudest, 0.58);
}

// Else a gate of one state could meet the threshold of the other.
TEST_F(PresetMorph, InTheMiddleASwitchIsThatOfTheStateWhoseCurvesPlay) {
    const int gate = plugin.FindParameterIndex(u"Gate - Gate");
    // Tried both ways round, so the value itself can't decide: halfway between states 0 and 1 the
    // gate is that of state 1, which is 1 in the first pass and 0 in the second.
    for (const int isOn : {0, 1}) {
        plugin.SelectState(0);
        plugin.SetParameter(gate, isOn);
        plugin.SelectState(1);
        plugin.SetParameter(gate, 1 - isOn);
        YPresetMorph(plugin).MoveTo(0.5, 0);
        EXPECT_EQ(plugin.GetParameter(gate), 1 - isOn);
    }
}

TEST_F(PresetMorph, KnowsItsBlendWhenTheHostLoadsItOnceMore) {
    YPresetMorph morph(plugin);
    morph.MoveTo(0.5, 0.5);
    // What is loaded here is the blend itself, so the morph must still take it for its own, even
    // with the gain at 0.1.
    plugin.Load(plugin.Save());
    plugin.SetParameter(outputGain, 0.1);  // as a multiparameter or automation may
    EXPECT_TRUE(morph.HasMoved());
    morph.MoveTo(0.6, 0.5);
    morph.Restore();
    ExpectPositions(states[3], "brought back");
}

// Audacity 3 loads an older document with each "Play", then the sliders.
TEST_F(PresetMorph, BlendsTheStatesThatItFoundWhenTheHostBringsBackOlderOnes) {
    // Holds 0.2 as the threshold of state 0; the morph is made after that has become 0.9.
    const YXMLItem old = plugin.Save();
    plugin.SelectState(0);
    plugin.SetParameter(threshold, 0.9);
    plugin.SelectState(3);
    YPresetMorph morph(plugin);
    const Positions now = GetPositions(plugin);
    plugin.Load(old);
    // With the sliders back, the parameters are as they were when the morph was made. MoveTo then
    // has to use the 0.9 from that time, not the 0.2 of the loaded document.
    for (int i = 0; i < plugin.GetParameterCount(); i++)
        plugin.SetParameter(i, now[i]);
    morph.MoveTo(0, 0);
    EXPECT_NEAR(plugin.GetParameter(threshold), 0.9, 2e-5);
}

// Where the states differ by curves alone, nobody can tell that. Then the user is asked, and nothing is brought back.
TEST_F(PresetMorph, LeavesOtherSettingsAlone) {
    for (const bool hasSlider : {true, false}) {
        TestPlugin fresh, other;
        if (hasSlider)
            fresh.SetParameter(threshold, 0.3);
        YPresetMorph morph(fresh);
        morph.MoveTo(0.5, 0.5);
        static_cast<QuellformAudioEffectPlugin&>(other.GetEffect()).customShapeOn = true;
        fresh.Load(other.Save());
        // True only in the second pass, where both plugins have the same slider values and just
        // customShapeOn tells them apart.
        EXPECT_EQ(morph.HasMoved(), !hasSlider);
        morph.Restore();
        EXPECT_TRUE(static_cast<QuellformAudioEffectPlugin&>(fresh.GetEffect()).customShapeOn);
    }
}

TEST_F(PresetMorph, BeginsAnewWithTheStatesThatAreLoadedMeanwhile) {
    // Keeps the thresholds from 0.2 to 0.5, so the loaded states can be told from those with 0.9
    // that the morph is made with.
    const YXMLItem project = plugin.Save();
    for (int state = 0; state < 4; state++) {
        plugin.SelectState(state);
        plugin.SetParameter(threshold, 0.9);
    }
    YPresetMorph morph(plugin);
    morph.MoveTo(0.5, 0.5);
    plugin.Load(project);
    EXPECT_FALSE(morph.HasMoved());
    morph.Restore();
    ExpectPositions(states[3], "nothing is brought back");
    // The first move after the load has to take up the four states again, and Restore then leads
    // to the loaded last state, not to the one with 0.9.
    morph.MoveTo(0, 0);
    EXPECT_TRUE(morph.HasMoved());
    ExpectPositions(states[0], "A of the project");
    morph.Restore();
    ExpectPositions(states[3], "as it was loaded");
}
