/*
 * Drives an open plugin editor with a simulated hand and clock, and compares what the host
 * recorded with what the plugin and its controls now hold. A test typically acts through user or
 * the plugin, lets open.Tick() carry the change on, and then reads open.host. There, edits lists
 * an index when a gesture begins and the negated index when it ends, values maps an index to the
 * positions reported, and changes counts what else was announced. Menus and dialogs that wait for
 * an answer get it from a handler queued beforehand with user.WhenIdle().
 */
#include <gmock/gmock.h>

#include <numeric>

#include "adapter/ChangingEffect.h"
#include "adapter/editor/SettingsWindow.h"
#include "adapter/editor/YSelectParameter.h"
#include "adapter_editor/EditorFixture.h"
#include "effect/QuellformParameters.h"
#include "effect/editor/YAdvancedSettingsWindow.h"
#include "graphs/editor/YGraphEditor.h"
#include "io/YClipboard.h"
#include "modulators/editor/YSignalGeneratorEditor.h"
#include "plugin/YUserSettings.h"
#include "presets/editor/YPresetButtons.h"

using testing::DoubleNear;
using testing::ElementsAre;
using testing::IsEmpty;
using P = QuellformParameter;

namespace {

constexpr std::u16string_view kThreshold = u"Processor 1 - Threshold";

}  // namespace

TEST_F(EditorTest, WhatAHandMovesIsOneEditOfTheRightParameter) {
    OpenPlugin open(*this);
    YControl& slider = open.Row(static_cast<int>(P::Threshold1));
    const int index = open.Index(YString(kThreshold));
    const YPoint place = slider.GetScreenOrigin();
    user.MoveTo({place.x + 20, place.y + 5});
    user.Press();
    open.Tick();
    user.MoveTo({place.x + 30, place.y + 5});
    open.Tick();
    EXPECT_THAT(open.host.edits, ElementsAre(index));
    user.Release();
    open.Tick();
    EXPECT_THAT(open.host.edits, ElementsAre(index, -index));
    // The map has one entry per parameter, so a size of 1 means that the drag reported nothing but
    // the threshold.
    EXPECT_EQ(open.host.values.size(), 1u);
    EXPECT_EQ(open.host.values[index].back(), open.plugin.GetParameter(index));
}

TEST_F(EditorTest, AnOpenDialogFollowsWhatTheHostLoads) {
    OpenPlugin open(*this);
    auto& effect = static_cast<QuellformAudioEffectPlugin&>(open.plugin.GetEffect());
    // Saved before the shape becomes Custom, so loading it later takes Custom away while the
    // dialog is open, and the control has to turn grey.
    const YXMLItem state = open.plugin.Save();
    effect.attackShape = YDynamicsProcessorFollower::Shape::Custom;
    QuellformAudioEffectPlugin::YAdvancedSettingsWindow settings(effect, open.Window());
    settings.ShowModeless();
    open.Tick();
    EXPECT_TRUE(OpenPlugin::Find(settings, u"AttackShape")->IsEnabled());
    open.plugin.Load(state);
    open.Tick();
    EXPECT_FALSE(OpenPlugin::Find(settings, u"AttackShape")->IsEnabled());
}

TEST_F(EditorTest, WhatAHandDrawsIsOneEditOfEachParameterThatItMoves) {
    OpenPlugin open(*this);
    auto& effect = static_cast<QuellformAudioEffectPlugin&>(open.plugin.GetEffect());
    effect.customShapeOn = true;
    effect.customShape.envelope.SetLine(0, 1);
    effect.customShape.onChange.CallHandlers();  // as the pencil does
    open.Tick();
    open.host.edits.clear();
    open.host.values.clear();
    const auto& shape = open.Find<YGraphEditor>(u"shapeeditor");
    const YRect& plot = shape.GetPlot();
    // The line runs from 0 to 1, so its second point sits in the top right corner of the plot,
    // where the hand takes hold of it.
    const YPoint end = shape.GetScreenOrigin() + YPoint{plot.right, plot.top};
    user.MoveTo({end.x, end.y});
    user.Press();
    // Four moves, to 10, 20, 30 and 40 pixels below the corner, each with its own tick: hence four
    // values inside a single edit.
    for (int step = 1; step < 5; step++) {
        user.MoveTo({end.x, end.y + 10 * step});
        open.Tick();
    }
    const int y = open.Index(u"Custom shape - Point 2 Y");
    EXPECT_THAT(open.host.edits, ElementsAre(y));
    EXPECT_EQ(open.host.values[y].size(), 4u);
    user.Release();
    open.Tick();
    EXPECT_THAT(open.host.edits, ElementsAre(y, -y));
}

// Its points move with the processors, and some are new to the host.
TEST_F(EditorTest, TheHostHearsOfAPointThatGoesToSilenceInOneStep) {
    OpenPlugin open(*this);
    auto& shape = open.Find<YGraphEditor>(u"shapeeditor");
    auto& effect = static_cast<QuellformAudioEffectPlugin&>(open.plugin.GetEffect());
    const std::vector<YEnvelope::Point>& points = effect.customShape.envelope.points;
    effect.InitProcessing(2, 48000);
    effect.GetParameter(P::Processor2Group).SetValue(1);
    effect.UpdateProcessing();
    shape.GetExtraCaptionButtons().front()->OnStyleButtonClick(shape, true);
    open.Tick();
    const YRect& plot = shape.GetPlot();
    // Turns the height of the last point into a pixel row, where 0 is the bottom and 1 the top.
    // With bottom 200, top 100 and y 0.25 this gives 175.
    const int row = static_cast<int>(std::lround(std::lerp(plot.bottom, plot.top, points.back().y)));
    const YPoint end = shape.GetScreenOrigin() + YPoint{plot.right, row};
    user.MoveTo({end.x, end.y});
    user.Press();
    // A whole plot height down from a row of the plot ends at the bottom or beyond it, so this one
    // move has to bring the point to 0.
    user.MoveTo({end.x, end.y + plot.Height()});
    open.Tick();
    user.Release();
    open.Tick();
    ASSERT_EQ(points.back().y, 0);
    // Parameter names count the points from 1, so the size of the list is also the number of the
    // last point.
    const int y = open.Index(YFormat(u"Custom shape - Point {0} Y", static_cast<int>(points.size())));
    // Checked first, because operator[] creates an empty list for a parameter the host has not
    // heard of, and back() of that is undefined.
    ASSERT_FALSE(open.host.values[y].empty());
    EXPECT_EQ(open.host.values[y].back(), 0);
}

TEST_F(EditorTest, WhatTheHostMovesIsShownAndSaidToNobody) {
    OpenPlugin open(*this);
    auto& slider = dynamic_cast<YControlValue&>(open.Row(static_cast<int>(P::Threshold1)));
    open.host.values.clear();
    open.plugin.SetParameter(open.Index(YString(kThreshold)), 0.25);
    open.Tick();
    EXPECT_EQ(slider.GetContent()->GetText(), u"-74.3 dB");
    EXPECT_THAT(open.host.values, IsEmpty());
}

TEST_F(EditorTest, AnOpenSignalGeneratorShowsWhatTheHostMoves) {
    // Called with a temporary plugin, from which Effect is deduced. The temporary lives until the
    // call has ended, so the local generator window, which points into its effect, is gone before
    // it.
    const auto move = [this]<class Effect>(PluginAround<Effect>&& plugin) {
        RecordingHost host;
        plugin.host = &host;
        YSetEditorMakers(plugin);
        plugin.CreateEditor();
        plugin.GetEditor()->AttachTo(user.MakeHostWindow({100, 20, 1300, 800}));
        YSignalGeneratorEditor generator(nullptr, u"generator", &plugin.GetOwnEffect().generator);
        const auto& smoothness = dynamic_cast<YControlValue&>(*OpenPlugin::Find(generator, u"Smoothness"));
        plugin.SetParameter(plugin.FindParameterIndex(u"Oscillator - Smoothness"), 0.8);
        user.Advance(50);
        plugin.GetEditor()->RunTurn();
        EXPECT_EQ(smoothness.GetContent()->GetText(), u"80.0%");
        EXPECT_TRUE(host.values.empty());
        plugin.DestroyEditor();
    };
    move(PluginAround<ModulatedEffect>());
    move(PluginAround<ChangingEffect>());  // there a multiparameter moves it
}

TEST_F(EditorTest, StatesKeepWhatBelongsToThem) {
    OpenPlugin open(*this);
    const YString threshold(kThreshold);
    const auto select = [&](int state) {
        auto& states = open.Find<YControl>(u"presets");
        const int width = states.GetSize().width / YArvenlabAudioEffectPlugin::kStates;
        // Four pixels inside the cell of that state. With cells 30 pixels wide, state 2 is clicked
        // at x = 64.
        const YPoint place = states.GetScreenOrigin() + YPoint{state * width + 4, 4};
        user.Click({place.x, place.y});
        open.Tick();
    };
    open.plugin.SetParameter(open.Index(threshold), 0.2);
    select(2);
    EXPECT_EQ(open.plugin.GetCurrentState(), 2);
    open.plugin.SetParameter(open.Index(threshold), 0.7);
    // Leads from state 2 back to state 0, which must still have 0.2: the 0.7 was set while state 2
    // was current and belongs to that one.
    open.Click(open.Find(u"AH"));
    EXPECT_EQ(open.plugin.GetCurrentState(), 0);
    EXPECT_NEAR(open.Get(threshold), 0.2, 1e-6);
    open.plugin.ProcessProgramChange(0, 0, 0, 2);
    open.Tick();
    EXPECT_NEAR(open.Get(threshold), 0.7, 1e-6);
}

TEST_F(EditorTest, AStateThatIsLoadedEndsTheOldGesture) {
    OpenPlugin open(*this);
    const YString threshold(kThreshold);
    open.plugin.SetParameter(open.Index(threshold), 0.3);
    const YXMLItem state = open.plugin.Save();
    const YPoint place = open.Row(static_cast<int>(P::Threshold1)).GetScreenOrigin();
    const auto moveTo = [&](int x) {
        user.MoveTo({place.x + x, place.y + 5});
        open.Tick();
    };
    moveTo(20);
    user.Press();
    moveTo(30);
    // Without a real move away from 0.3, the comparisons after the load would hold even if nothing
    // had been loaded.
    ASSERT_NE(open.Get(threshold), 0.3);
    open.plugin.Load(state);
    open.Tick();
    // The button is still down, so a gesture that had survived the load would drag the slider away
    // from 0.3 here.
    moveTo(50);
    EXPECT_NEAR(open.Get(threshold), 0.3, 1e-6);
    user.Release();
    open.Tick();
    EXPECT_NEAR(open.Get(threshold), 0.3, 1e-6);
}

TEST_F(EditorTest, GoesOnWhileTheSettingsAreOpen) {
    OpenPlugin open(*this);
    YShowSettingsWindow(open.Window(), open.plugin);
    open.Tick();
    EXPECT_TRUE(open.Window().GetWindowRecord().owned.back()->IsWindowVisible());
    YControl& slider = open.Row(static_cast<int>(P::Threshold1));
    const double before = open.Get(YString(kThreshold));
    open.Click(slider);
    EXPECT_NE(open.Get(YString(kThreshold)), before);
}

TEST_F(EditorTest, SettingsAreCopiedToAnotherInstance) {
    const YString threshold(kThreshold);
    {
        // This instance is gone at the end of the block, so the second one has to get the settings
        // from the clipboard alone.
        OpenPlugin open(*this);
        open.plugin.SetParameter(open.Index(threshold), 0.3);
        open.plugin.controllers.Attach(threshold);
        open.Click(open.Find(u"copy"));
    }
    OpenPlugin open(*this);
    open.Click(open.Find(u"paste"));
    EXPECT_NEAR(open.Get(threshold), 0.3, 1e-6);
    EXPECT_THAT(open.host.values[open.Index(threshold)], ElementsAre(DoubleNear(0.3, 1e-6)));
    open.plugin.ProcessMIDIController(0, 0, 0, 1, 0.5);
    EXPECT_NEAR(open.Get(threshold), 0.5, 1e-6) << "its controller works here, too";
    // Leaves the 0.5 of the controller, so that a paste of plain text, which holds no settings,
    // can be seen to keep the value as it is.
    open.plugin.SetParameter(open.Index(threshold), 0.3);
    YClipboard::Get().SetText(u"a text");
    open.Click(open.Find(u"paste"));
    EXPECT_NEAR(open.Get(threshold), 0.3, 1e-6);
}

TEST_F(EditorTest, AMultiparameterLearnsByBeingShown) {
    OpenPlugin open(*this);
    const YString threshold(kThreshold);
    open.Click(*open.Find(u"multiparam1").GetParent()->GetChildren().front());  // its menu
    open.ChooseRow(1);                                                          // "Clear & Learn"
    ASSERT_TRUE(open.plugin.multiParameters[1].IsLearning());
    // The two positions shown become the ends of the range: further down, the slider at 0 gives
    // 0.2 and at 1 gives 0.7.
    for (const double position : {0.2, 0.7}) {
        open.plugin.SetParameter(open.Index(threshold), position);
        open.plugin.SendAutomation(open.Index(threshold), position);
    }
    open.Click(open.Find(u"multiparam1"));
    const YMultiParameterSettings learned = open.plugin.multiParameters[1].GetSettings();
    ASSERT_EQ(learned.targets.size(), 1u);
    EXPECT_EQ(learned.targets[0].index, open.Index(threshold));

    auto& cell = open.Find(u"MultiParameter1");
    auto& slider = dynamic_cast<YTracker&>(*cell.GetChildren().back()->GetChildren().front());
    slider.SetNormalized(0);
    open.Tick();
    EXPECT_NEAR(open.Get(threshold), 0.2, 1e-4);
    slider.SetNormalized(1);
    open.Tick();
    EXPECT_NEAR(open.Get(threshold), 0.7, 1e-4);
    // The multiparameter is counted from 0 in the plugin's list and in the control names, but from
    // 1 in this name, so index 1 is number 2.
    EXPECT_EQ(open.host.values[open.Index(u"MultiParameter 2")].back(), 1);
}

TEST_F(EditorTest, TheOutputBecomesAsLoudAsTheInput) {
    OpenPlugin open(*this);
    Player player(open.plugin);
    Compress(open.plugin);
    const double before = open.Get(u"Output gain");
    constexpr int kTicks = 170;
    const auto setGain = [&](bool isPlaying) {
        open.Click(open.Find(u"SetAGC"));
        for (int tick = 0; tick < kTicks; tick++) {
            if (isPlaying)
                player.PlayTone(5);
            open.Tick();
        }
    };
    setGain(false);
    EXPECT_TRUE(open.Window().IsBlocked());  // by the message that nothing plays
    user.Key(native::kEscape);
    open.Tick();
    EXPECT_EQ(open.Get(u"Output gain"), before);
    for (const bool isBypassed : {false, true}) {
        open.plugin.bypass = isBypassed;
        // Back to the starting gain, or the second round would begin with the result of the first
        // and could pass without doing anything.
        open.plugin.SetParameter(open.Index(u"Output gain"), before);
        setGain(true);
        EXPECT_GT(open.Get(u"Output gain"), before + 0.01) << isBypassed;
        EXPECT_FALSE(open.Window().IsBlocked()) << isBypassed;
        EXPECT_FALSE(open.plugin.agc);
    }
}

// What a gate takes from it says nothing of the next word, however long it is. A recording that is never louder gets
// its gain in the end.
TEST_F(EditorTest, SettingTheOutputGainInAPauseWaitsForTheMusic) {
    OpenPlugin open(*this);
    Player player(open.plugin);
    open.plugin.SetParameter(open.Index(u"Gate - Gate"), 1);
    open.plugin.SetParameter(open.Index(u"Gate - Threshold"), 0.6);
    const auto play = [&](float volume, int ticks) {
        for (int tick = 0; tick < ticks; tick++) {
            Sound sound(2400);
            for (size_t i = 0; i < sound.size(); i++)
                sound[i] = volume * static_cast<float>(std::sin(0.05 * i));
            player.Play(sound);
            open.Tick();
        }
    };
    // The noise is 30 times weaker than the music, about 29.5 dB, and the soft signal lies another
    // 20 dB below the noise.
    constexpr float kSoft = 0.001f, kNoise = 0.01f, kMusic = 0.3f;
    open.Click(open.Find(u"SetAGC"));
    play(kMusic, 90);
    const double gainOfMusic = open.Get(u"Output gain");
    for (const bool hasAGC : {true, false}) {
        open.plugin.SetParameter(open.Index(u"Output gain"), 0.4);
        open.plugin.agc = hasAGC;
        open.plugin.InitProcessing();
        // With 60 ticks of noise before the click and 130 after it, the setting must still be
        // waiting behind its message instead of having taken the gated noise for the music. The 40
        // ticks of music then end the message without a key.
        play(kNoise, 60);
        open.Click(open.Find(u"SetAGC"));
        play(kNoise, 130);
        EXPECT_TRUE(open.Window().IsBlocked()) << hasAGC;
        play(kMusic, 40);
        EXPECT_FALSE(open.Window().IsBlocked()) << hasAGC;
        EXPECT_NEAR(open.Get(u"Output gain"), gainOfMusic, 0.003) << hasAGC;
    }
    const double before = open.Get(u"Output gain");
    open.Click(open.Find(u"SetAGC"));
    play(kNoise, 330);
    EXPECT_FALSE(open.Window().IsBlocked());
    EXPECT_EQ(open.Get(u"Output gain"), before);

    // With the gate off, the soft signal must yield a gain after the same 330 ticks, although it
    // is weaker than the noise that has just yielded none.
    open.plugin.SetParameter(open.Index(u"Gate - Gate"), 0);
    open.plugin.SetParameter(open.Index(u"Output gain"), 0.4);
    open.Click(open.Find(u"SetAGC"));
    play(kSoft, 330);
    EXPECT_FALSE(open.Window().IsBlocked());
    EXPECT_NEAR(open.Get(u"Output gain"), 0.5, 0.003);
}

// While it listens, and when it has ended: the output gain and AGC change places.
TEST_F(EditorTest, SettingTheOutputGainHearsAllBeatsAndEndsWithoutABurst) {
    OpenPlugin open(*this);
    Player player(open.plugin);
    Compress(open.plugin);
    Sound beats;
    for (int tick = 0; tick < 140; tick++) {
        // One loud block in ten makes a beat of 10 * 2400 = 24000 samples, which is kBeat below.
        const float volume = tick % 10 == 0 ? 0.5f : 0.02f;
        Sound sound(2400);
        for (size_t i = 0; i < sound.size(); i++)
            sound[i] = volume * static_cast<float>(std::sin(0.05 * i));
        player.Play(sound);
        beats.insert(beats.end(), sound.begin(), sound.end());
        if (tick == 20)
            open.Click(open.Find(u"SetAGC"));
        open.Tick();
    }
    const auto getPower = [](const Sound& sound, size_t start, size_t count) {
        // The sum of squares over the slice. The start value 0.0 makes the sum a double; an int 0
        // would cut off the fraction at each step.
        return std::inner_product(&sound[start], &sound[start] + count, &sound[start], 0.0);
    };
    constexpr int kBeat = 24000;
    // The 140 blocks make 336000 samples, so this is 288000, where block 120 begins, which is a
    // loud one.
    const size_t last = beats.size() - 2 * kBeat;
    // The output lags behind by kLatency, so the input is read that much earlier. The powers of
    // this beat may differ by 0.7 dB.
    EXPECT_NEAR(10 * std::log10(getPower(player.output, last, kBeat) / getPower(beats, last - kLatency, kBeat)), 0,
                0.7);
    // Sixteen windows, a quarter of a beat apart, start from 192000 to 282000. A window as long as
    // a beat covers 2400 loud samples wherever it starts, so the powers can be compared. The
    // factor 1.3 allows about 1.1 dB.
    for (size_t start = last - 4 * kBeat; start < last; start += kBeat / 4)
        EXPECT_LT(getPower(player.output, start, kBeat), 1.3 * getPower(player.output, last, kBeat)) << start;
}

TEST_F(EditorTest, TheCaptionSwitchesWhatTheHostMustKnow) {
    OpenPlugin open(*this);
    open.Press(u"Bypass");
    EXPECT_TRUE(open.plugin.bypass);
    EXPECT_TRUE(open.host.bypass);
    // Queued before the press, because the row must be chosen while the press is still being
    // handled: the mode is expected right after it, without a tick.
    user.WhenIdle([&] { open.ChooseRow(static_cast<int>(YChannelMode::MidSide)); });
    open.Press(u"ChannelMode");
    EXPECT_EQ(open.plugin.channelMode, YChannelMode::MidSide);
    for (const auto& button : open.Window().GetExtraCaptionButtons())
        if (button->name == u"ChannelMode") {
            EXPECT_EQ(button->content->GetText(), u"M+S");
        }
}

TEST_F(EditorTest, ButtonsShowWhatOthersHaveSwitched) {
    OpenPlugin open(*this);
    const auto isRepainted = [&](P group, const std::function<void()>& change) {
        open.Tick();
        // The tick before has painted what was still pending, so from here on the list shows the
        // effect of change() alone.
        style.painted.clear();
        change();
        open.Tick();
        const auto& panel = open.Find<YPluginParameters>(u"MainPluginParameters");
        return std::ranges::count(style.painted, panel.GetGroup(static_cast<int>(group))->GetName()) > 0;
    };
    auto& effect = static_cast<QuellformAudioEffectPlugin&>(open.plugin.GetEffect());
    EXPECT_TRUE(isRepainted(P::SpectrumGroup, [&] { effect.sideChain = true; }));
    EXPECT_TRUE(isRepainted(P::Processor2Group, [&] { effect.expander2 = true; }));
    // The counter-check: if a group were repainted at each tick anyway, the two results above
    // would prove nothing.
    EXPECT_FALSE(isRepainted(P::Processor2Group, [] {}));
}

TEST_F(EditorTest, TheHostHearsOnceOfWhatNoParameterShows) {
    OpenPlugin open(*this);
    auto& effect = static_cast<QuellformAudioEffectPlugin&>(open.plugin.GetEffect());
    effect.showThreshold = true;
    open.Tick();
    EXPECT_EQ(open.host.changes, 0);
    const auto& plot = open.Find<YGraphEditor>(u"analyser");
    const YPoint place = plot.GetScreenOrigin() + plot.GetPlot().TopLeft() + YPoint{50, 50};
    user.MoveTo({place.x, place.y});
    user.Press(native::Button::Middle);  // draws
    for (int i = 0; i < 5; i++) {
        user.MoveTo({place.x + 5 * i, place.y + 5});
        open.Tick();
    }
    EXPECT_EQ(open.host.changes, 0) << "the hand goes on";
    user.Release(native::Button::Middle);
    open.Tick();
    open.Tick();
    EXPECT_EQ(open.host.changes, 1);
    open.plugin.Load(open.plugin.Save());
    open.Tick();
    EXPECT_EQ(open.host.changes, 1) << "the host itself has loaded a state";
    open.Press(u"Bypass");
    open.Tick();
    EXPECT_EQ(open.host.changes, 2);
}

TEST_F(EditorTest, FitsOnALaptopInEveryMode) {
    constexpr int kHighest = 740;
    // Declared outside the loops, because the windows are given a pointer to it and must be gone
    // before it is.
    YTexturedStyle look;
    look.LoadDefinition();
    for (const YEdition* edition : {&kFullEdition, &kReducedEdition})
        for (const YEditorMode mode : {YEditorMode::Sliders, YEditorMode::Knobs, YEditorMode::Buttons}) {
            YUserSettings::SetEditorMode(mode);
            OpenPlugin open(*this, *edition);
            open.Window().SetStyle(&look);
            open.Window().InvalidateMinimalSizes();
            open.Tick();
            const auto size = open.Editor().GetSmallestSize();
            EXPECT_LT(size.height, kHighest) << edition->productName << " " << static_cast<int>(mode);
        }
}

TEST_F(EditorTest, AParameterIsChosenFromItsGroup) {
    const TestPlugin plugin;
    TestWindow window;
    window.Open();
    const int present = plugin.FindParameterIndex(YString(kThreshold));
    // Queued first, because YSelectParameter() returns after it has been answered. Enter without
    // another key confirms the row on which the dialog starts, so the result shows that this row
    // is the present parameter.
    user.WhenIdle([&] { user.Key(native::kEnter); });
    EXPECT_EQ(YSelectParameter(plugin, window, present), present);
    for (const int missing : {-1, 100000}) {
        user.WhenIdle([&] { user.Key(native::kEscape); });
        EXPECT_EQ(YSelectParameter(plugin, window, missing), std::nullopt);
    }
}

TEST_F(EditorTest, NoWindowOutlivesTheEditor) {
    OpenPlugin open(*this);
    YOpenPresetWindow(open.Window(), open.plugin.presetManager);
    ASSERT_GT(windows.GetWindows().size(), 1u);
    open.plugin.DestroyEditor();
    EXPECT_THAT(windows.GetWindows(), IsEmpty());
}
