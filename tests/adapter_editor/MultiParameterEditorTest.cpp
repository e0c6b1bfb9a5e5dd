/*
 * Drives the window in which a multiparameter, one control that moves several effect parameters,
 * is set up, and checks what comes of it in the settings, the effect and the host. Clicks, keys
 * and drags are simulated through the fixture, and a tick then lets the windows take them up, so a
 * check made before the tick may still see the old state. Where a test changes the settings of an
 * open window directly, it mostly raises stateLoads before the tick, as the signal to read them
 * anew. Tests that need a multiparameter without targets use the plain fixture and open the window
 * themselves.
 */
#include <gmock/gmock.h>

#include "adapter/editor/YEditorWindows.h"
#include "adapter_editor/EditorWindowsFixture.h"
#include "controls/YControlValue.h"
#include "controls/YEdit.h"
#include "controls/YSelector.h"
#include "effect/QuellformParameters.h"
#include "lists/YListBox.h"

using testing::ElementsAre;

namespace {

// The window of the first multiparameter, which moves two parameters of the effect.
struct MultiParameterWindow : EditorWindowsFixture {
    // The settings are filled in before the click that opens the window, so the window starts out
    // with both targets. What the host heard up to then is taken and dropped, which leaves a test
    // only the messages of its own actions.
    explicit MultiParameterWindow(YMultiParameterMode mode = YMultiParameterMode::Normal) {
        multiParameter.Edit([&](YMultiParameterSettings& settings) {
            settings.mode = mode;
            settings.targets.resize(2);
            settings.targets[0].Init(plugin, plugin.FindParameterIndex(u"Processor 1 - Threshold"));
            settings.targets[1].Init(plugin, plugin.FindParameterIndex(u"Processor 1 - Ratio"));
            settings.targets[0].enabled = true;
            // The first row is out of order while the second one rises, so a test can see whether
            // the second is carried along when the first is sorted: 0.9 has to stay with 0.1, and
            // 0.1 with 0.3.
            const float first[] = {0.2f, 0.9f, 0.5f, 0.1f}, second[] = {0.0f, 0.1f, 0.2f, 0.3f};
            std::ranges::copy(first, settings.targets[0].banks.begin());
            std::ranges::copy(second, settings.targets[1].banks.begin());
        });
        open.Click(Find(u"multiparam0", &open.Window()));
        TakeHeard();
    }
    // Copies the first four banks, the ones the constructor fills, since there is room for more.
    // The target must exist, as the index is not checked.
    std::vector<float> GetBanks(int target) {
        const auto banks = multiParameter.GetSettings().targets[target].banks;
        return {banks.begin(), banks.begin() + 4};
    }
    // Where the effect's parameter stands now. GetBanks tells what is stored for it, and the two
    // differ until a bank is loaded or saved.
    double GetPosition(int target) { return plugin.GetParameter(multiParameter.GetSettings().targets[target].index); }
    // Buttons such as Load and Save are looked up inside the control of one bank, so the bank's
    // name goes into the second argument. Without it the button is searched for with no parent
    // given.
    void Click(const YString& button, const YString& in = {}) {
        Find<YButton>(button, in.IsEmpty() ? nullptr : &Find(in)).Click({});
        open.Tick();
    }

    // The plugin belongs to the base class, so it is there before this reference is bound, and the
    // reference is bound before the constructor's body uses it.
    YMultiParameter& multiParameter = plugin.multiParameters[0];
};

}  // namespace

TEST(MultiParameterEditor, PutsBanksInOrderTogether) {
    MultiParameterWindow window(YMultiParameterMode::Banks);
    window.Click(u"SortDown");
    // The first target alone decides the order: 0.9, 0.5, 0.2, 0.1 come from banks 1, 2, 0 and 3.
    // The second target follows with its numbers from the same banks, 0.1, 0.2, 0.0 and 0.3, and
    // so is not sorted itself.
    EXPECT_THAT(window.GetBanks(0), ElementsAre(0.9f, 0.5f, 0.2f, 0.1f));
    EXPECT_THAT(window.GetBanks(1), ElementsAre(0.1f, 0.2f, 0.0f, 0.3f));
    window.Click(u"Reverse");
    EXPECT_THAT(window.GetBanks(0), ElementsAre(0.1f, 0.2f, 0.5f, 0.9f));
    window.Click(u"Process", u"Bank0");
    window.open.ChooseRow(2);  // "Move to bank 3"
    // Moving shifts the banks between and swaps nothing: 0.1 leaves place 0, 0.2 and 0.5 step
    // forward, and 0.1 lands at index 2. The value goes along with it, as index 2 of 0 to 3 is 2 /
    // 3.
    EXPECT_THAT(window.GetBanks(0), ElementsAre(0.2f, 0.5f, 0.1f, 0.9f));
    EXPECT_DOUBLE_EQ(window.multiParameter.GetSettings().value, 2.0 / 3);
}

TEST(MultiParameterEditor, LoadsAndSavesBanks) {
    MultiParameterWindow window(YMultiParameterMode::Banks);
    window.Click(u"Load", u"Bank3");
    // Four banks are spread evenly from 0 to 1, so the last one, index 3, stands at 3 / 3.
    EXPECT_EQ(window.multiParameter.GetSettings().value, 1);
    EXPECT_NEAR(window.GetPosition(0), 0.1, 1e-6);
    EXPECT_NEAR(window.GetPosition(1), 0.3, 1e-6);
    EXPECT_EQ(window.TakeHeard()[window.multiParameter.GetValueParameter().GetFirstIndex()], 1);
    // Moves the effect's parameter past the multiparameter, so bank 1 still holds 0.9 until Save
    // writes the current 0.75 over it.
    window.plugin.SetParameter(window.multiParameter.GetSettings().targets[0].index, 0.75);
    window.Click(u"Save", u"Bank1");
    EXPECT_THAT(window.GetBanks(0), ElementsAre(0.2f, 0.75f, 0.5f, 0.1f));
}

// Everything else is as before, also for the host.
TEST(MultiParameterEditor, DrawsOnlyTheBankAtRandom) {
    MultiParameterWindow window(YMultiParameterMode::Banks);
    // A parameter that is no target serves as the witness that the draw leaves the rest of the
    // effect alone.
    const int untouched = window.plugin.FindParameterIndex(u"Dynamic detection - Attack");
    const double before = window.plugin.GetParameter(untouched);
    window.Click(u"Random", u"Bank2");
    EXPECT_NE(window.GetBanks(0)[2], 0.5f);
    EXPECT_EQ(window.GetBanks(0)[1], 0.9f);
    // The drawn bank is loaded at once: the parameter already stands where the new number says.
    EXPECT_NEAR(window.GetPosition(0), window.GetBanks(0)[2], 1e-6);
    EXPECT_EQ(window.plugin.GetParameter(untouched), before);
    // Bank 2 of 0 to 3 gives the value 2 / 3. The targets have moved as well, but a message for
    // one of them would add a second pair and fail here.
    EXPECT_THAT(window.TakeHeard(), ElementsAre(testing::Pair(testing::_, testing::DoubleNear(2.0 / 3, 1e-6))))
        << "the host hears of the multiparameter alone";
}

TEST(MultiParameterEditor, EnablesWhatCountsInTheRange) {
    // Each row sets the range of one target and tells which controls may then be used. An interval
    // needs MaxValue, a movement up and down needs Depth. Only a target behind the first can
    // borrow the first one's range, and while it does, its own range is locked.
    const struct {
        int target;
        YRangeMode mode;
        bool usesFirstRange;
        std::vector<bool> enabled;  // RangeMode, Value, MaxValue, Depth, UseFirstRange
    } cases[] = {
        {0, YRangeMode::UpAndDown, false, {true, true, false, true, false}},
        {0, YRangeMode::Interval, false, {true, true, true, false, false}},
        {1, YRangeMode::Interval, false, {true, true, true, false, true}},
        {1, YRangeMode::Interval, true, {false, false, false, false, true}},
    };
    // One window serves all rows, so each row has to set both the mode and the borrowing, or it
    // would inherit them from the row before.
    MultiParameterWindow window;
    for (const auto& [target, mode, usesFirstRange, expected] : cases) {
        window.multiParameter.Edit([&](YMultiParameterSettings& settings) {
            settings.targets[target].range.mode = mode;
            settings.targets[target].usesFirstRange = usesFirstRange;
        });
        // The settings were changed past the window, which takes them up on the tick after this
        // signal.
        window.plugin.stateLoads.Raise();
        window.open.Tick();
        // The range controls belong to the selected row of the list, so the row is chosen before
        // they are asked.
        window.Find<YListBoxBase>(u"List").SetSelected(target, true);
        window.open.Tick();
        std::vector<bool> enabled;
        for (const char16_t* name : {u"RangeMode", u"Value", u"MaxValue", u"Depth", u"UseFirstRange"})
            enabled.push_back(window.Find(YString(std::u16string_view(name))).IsEnabled());
        EXPECT_EQ(enabled, expected) << target << YEnumName(mode) << usesFirstRange;
    }
}

TEST(MultiParameterEditor, TellsTheHostOfARangeAndHoldsItWhileItIsDragged) {
    MultiParameterWindow window;
    auto& value = window.Find<YControlValue>(u"Value");
    // The points of the drag are counted from the control's corner on the screen, so they hold
    // wherever the layout puts it.
    const YPoint corner = value.GetScreenOrigin();
    window.user.MoveTo({corner.x + 10, corner.y + 5});
    window.user.Press();
    window.user.MoveTo({corner.x + 30, corner.y + 5});
    window.open.Tick();
    const std::vector<int> held = YGetHeldInEditorWindows(window.open.Window());
    // Stops the test here if nothing is held, since held[0] would then read past the end.
    ASSERT_EQ(held.size(), 1u);
    EXPECT_EQ(window.plugin.GetParameterName(held[0]), u"Value");
    // The host must have heard the very number that the drag left in the settings.
    EXPECT_NEAR(window.TakeHeard()[held[0]], window.multiParameter.GetSettings().targets[0].range.value, 1e-9);

    // Another state comes under the hand: nothing of the old drag is written into it.
    window.multiParameter.Edit([](YMultiParameterSettings& settings) { settings.targets[0].range.value = 0.875; });
    window.plugin.stateLoads.Raise();
    window.open.Tick();
    // The button is still down, so this movement would go on with the drag if the new state had
    // not ended it.
    window.user.MoveTo({corner.x + 20, corner.y + 5});
    window.open.Tick();
    // Binary fractions hold 0.875 exactly, so the number can be compared without a tolerance.
    EXPECT_EQ(window.multiParameter.GetSettings().targets[0].range.value, 0.875);
    // The parameter must be let go too, though the mouse button was never released.
    EXPECT_THAT(YGetHeldInEditorWindows(window.open.Window()), ElementsAre());
}

TEST(MultiParameterEditor, ARightClickBringsTheDefault) {
    // The two modes show different controls: with banks each bank has a value for each target,
    // otherwise the target has a range.
    for (const YMultiParameterMode mode : {YMultiParameterMode::Normal, YMultiParameterMode::Banks}) {
        MultiParameterWindow window(mode);
        window.multiParameter.Edit([](YMultiParameterSettings& settings) {
            // The first target gets numbers unlike the expected 0.5, 0.5 and 1, while the second
            // one is reset. A default taken from the wrong target would be noticed.
            settings.targets[0].range = {0.1, 0.2, 0.3, YRangeMode::Interval};
        });
        window.plugin.stateLoads.Raise();
        window.open.Tick();
        YShowMultiParameterEditor(window.open.Window(), window.plugin, 0);
        window.Find<YListBoxBase>(u"List").SetSelected(1, true);
        window.open.Tick();
        // The control is first moved to 0.9, so that the reset has something to undo. The default
        // is asked of the control itself, without a mouse.
        const auto reset = [&](YControlValue& control) {
            control.SetNormalized(0.9);
            control.ResetToDefault();
            window.open.Tick();
        };
        if (mode == YMultiParameterMode::Banks) {
            const auto& values = window.Find(u"values", &window.Find(u"Bank2")).GetChildren();
            // The values of a bank stand in the order of the targets, so child 1 belongs to the
            // second one. The cast to a reference throws if the child is another kind of control.
            reset(dynamic_cast<YControlValue&>(*values[1]));
            const int ratio = window.multiParameter.GetSettings().targets[1].index;
            // A bank's value has no default of its own and falls back to that of the parameter it
            // is for.
            EXPECT_NEAR(window.GetBanks(1)[2], window.plugin.GetParameterDefaultValue(ratio), 1e-6);
            continue;
        }
        for (const YString& name : {YString(u"Value"), YString(u"MaxValue"), YString(u"Depth")})
            reset(window.Find<YControlValue>(name));
        // The range is copied out once, after all three resets, so a reset that disturbed one of
        // the others would show as well.
        const YParameterRange range = window.multiParameter.GetSettings().targets[1].range;
        EXPECT_EQ(range.value, 0.5);
        EXPECT_EQ(range.maxValue, 0.5);
        EXPECT_EQ(range.width, 1);
    }
}

TEST(MultiParameterEditor, ADragOfTheSwitchTimeIsOneEdit) {
    MultiParameterWindow window(YMultiParameterMode::Switch);
    auto& time = window.Find<YControlValue>(u"SwitchTime");
    const YPoint corner = time.GetScreenOrigin();
    const int index = window.plugin.FindParameterIndex(u"MultiParameter 1 - Switch time");
    // Drops the edits made so far, so that only those of the drag are counted.
    window.open.host.edits.clear();
    window.user.MoveTo({corner.x + 10, corner.y + 5});
    window.user.Press();
    for (const int x : {20, 30, 40}) {
        window.user.MoveTo({corner.x + x, corner.y + 5});
        window.open.Tick();
    }
    window.user.Release();
    window.open.Tick();
    // The log holds the index for the start of an edit and the negated index for its end. An edit
    // for each of the three movements would give six entries instead of two.
    EXPECT_THAT(window.open.host.edits, ElementsAre(index, -index));
    // The single edit still has to carry more than one value, so the host hears the movement and
    // not just its end.
    EXPECT_GT(window.open.host.values[index].size(), 1u);
}

TEST(MultiParameterEditor, WhatItSetsUpMovesAtOnceInEachState) {
    EditorWindowsFixture window;
    // This is the control in the main window. It is looked up once and must stay the same object
    // while the states change below.
    auto& value = window.Find<YTracker>(u"value", &window.Find(u"MultiParameter0", &window.open.Window()));
    window.open.Click(window.Find(u"multiparam0", &window.open.Window()));
    for (const int state : {0, 1}) {
        window.plugin.SelectState(state);
        window.open.Tick();
        // Each state has a multiparameter of its own. What was set up in state 0 must not show in
        // state 1, which starts with a disabled value again.
        EXPECT_FALSE(value.IsEnabled());
        window.Find<YButton>(u"Parameter").Click({});
        // The button offers the parameters to choose from, and the key accepts the entry that is
        // marked.
        window.user.Key(native::kEnter);
        window.open.Tick();
        window.open.Tick();
        EXPECT_TRUE(value.IsEnabled()) << state;
    }
}

TEST(MultiParameterEditor, TellsInTheHelpWhatOneWritesAboutIt) {
    MultiParameterWindow window;
    window.Click(u"Info");
    window.user.Type(u"More air");
    window.open.Tick();
    // The dialog is the window that the editor came to own last, and its Ok is searched for in
    // there.
    YControl& dialog = *window.GetWindow().GetWindowRecord().owned.back();
    window.Find<YButton>(u"Ok", &dialog).Click({});
    window.open.Tick();
    window.open.Tick();
    // The text is typed in one window and comes out as the help of a control in the main one.
    EXPECT_EQ(window.Find(u"Editors", &window.Find(u"MultiParameter0", &window.open.Window())).GetHelp(), u"More air");
}

TEST(MultiParameterEditor, ReadsWhatItsFirstParameterShows) {
    MultiParameterWindow window;
    window.multiParameter.Edit(
        [](YMultiParameterSettings& settings) { settings.valueMode = YMultiParameterValueMode::ByFirstParameter; });
    const int target = window.multiParameter.GetSettings().targets[0].index;
    for (const double position : {0.3, 0.6}) {
        window.plugin.SetParameter(target, position);
        window.open.Tick();
        // The multiparameter itself is not moved here. Its readout has to follow the first
        // target's parameter even if that is changed alone.
        EXPECT_EQ(window.open.Find<YTracker>(u"value").GetContent()->GetText(),
                  window.plugin.GetParameterValueName(target));
    }
    // The third change comes from the parameter's own row in the main window, not from a call to
    // the plugin.
    dynamic_cast<YControlValue&>(window.open.Row(static_cast<int>(QuellformParameter::Threshold1))).SetNormalized(0.9);
    window.open.Tick();
    EXPECT_EQ(window.open.Find<YTracker>(u"value").GetContent()->GetText(),
              window.plugin.GetParameterValueName(target));
}

TEST(MultiParameterEditor, ReadsAsItsNextParameterWhenTheFirstOneIsTakenAway) {
    MultiParameterWindow window;
    const int first = window.plugin.FindParameterIndex(u"Spectrum - Smoothness");
    const int second = window.plugin.FindParameterIndex(u"Spectrum - Naturality");
    window.multiParameter.Edit([&](YMultiParameterSettings& settings) {
        settings.valueMode = YMultiParameterValueMode::ByFirstParameter;
        settings.targets[0].Init(window.plugin, first);
        settings.targets[1].Init(window.plugin, second);
    });
    window.plugin.stateLoads.Raise();
    window.open.Tick();
    // Both parameters must start with the same text. Only the first is moved after this, so once
    // it is deleted the readout has to come back from the text for 0.8 to the one both had.
    ASSERT_EQ(window.plugin.GetParameterValueName(first), window.plugin.GetParameterValueName(second));
    window.plugin.SetParameter(first, 0.8);
    window.open.Tick();
    // The first row is the selected one, so this removes the first target and the second takes its
    // place.
    window.Click(u"delete");
    window.open.Tick();
    EXPECT_EQ(window.open.Find<YTracker>(u"value").GetContent()->GetText(),
              window.plugin.GetParameterValueName(second));
}

TEST(MultiParameterEditor, ShowsTheRangeOfTheChosenParameter) {
    MultiParameterWindow window;
    window.multiParameter.Edit([](YMultiParameterSettings& settings) {
        settings.valueMode = YMultiParameterValueMode::ByFirstParameter;
        settings.targets[0].range.value = 0.25;
        settings.targets[1].range.value = 0.75;
        settings.targets[1].range.mode = YRangeMode::Interval;
    });
    window.plugin.stateLoads.Raise();
    window.open.Tick();
    auto& value = window.Find<YControlValue>(u"Value");
    // Looks at what the control draws, not at the settings, so it also notices a window that was
    // not brought up to date.
    EXPECT_NEAR(value.GetLook().to, 0.25, 1e-6);
    EXPECT_EQ(window.Find<YSelector>(u"ValueMode").GetSelected(), 1);
    const YString before = window.open.Find<YTracker>(u"value").GetContent()->GetText();
    // Moves the multiparameter, whose readout must change because its first parameter moves with
    // it.
    window.plugin.SetParameter(window.plugin.FindParameterIndex(u"MultiParameter 1"), 1);
    window.open.Tick();
    EXPECT_NE(window.open.Find<YTracker>(u"value").GetContent()->GetText(), before);

    window.Find<YListBoxBase>(u"List").SetSelected(1, true);
    window.open.Tick();
    // The same control now shows the other target's range, 0.75 instead of 0.25, with nothing
    // edited in between.
    EXPECT_NEAR(value.GetLook().to, 0.75, 1e-6);
    EXPECT_EQ(window.Find<YSelector>(u"RangeMode").GetSelected(), static_cast<int>(YRangeMode::Interval));
}

TEST(MultiParameterEditor, KeepsAtLeastOneParameter) {
    MultiParameterWindow window;
    // The name is copied before the deletion, after which this place in the list no longer exists.
    const YString second = window.multiParameter.GetSettings().targets[1].name;
    window.Click(u"delete");
    ASSERT_EQ(window.multiParameter.GetSettings().targets.size(), 1u);
    EXPECT_EQ(window.multiParameter.GetSettings().targets[0].name, second);
    window.Click(u"delete");
    // The last target is not deleted. A message comes instead and blocks the window until the key
    // closes it.
    EXPECT_TRUE(window.GetWindow().IsBlocked());  // by the message
    window.user.Key(native::kEnter);
    window.open.Tick();
    EXPECT_EQ(window.multiParameter.GetSettings().targets.size(), 1u);
}

TEST(MultiParameterEditor, AddsTheChosenParameterBehindTheSelectedOne) {
    MultiParameterWindow window;
    window.Click(u"add");
    window.user.Key(native::kEnter);
    window.open.Tick();
    const auto& targets = window.multiParameter.GetSettings().targets;
    ASSERT_EQ(targets.size(), 3u);
    // The marked entry is the plugin's parameter 0. It goes to place 1, between the two old
    // targets, because the first row was selected, and the selection then moves on to it.
    EXPECT_EQ(targets[1].index, 0);
    EXPECT_EQ(window.Find<YListBoxBase>(u"List").GetSelected(), 1);
}

TEST(MultiParameterEditor, TheFirstParameterThatOneAddsIsItsFirst) {
    // The plain fixture is used because the multiparameter must still be without targets.
    EditorWindowsFixture window;
    window.open.Click(window.Find(u"multiparam0", &window.open.Window()));
    for (const size_t count : {1, 2}) {
        window.Find<YButton>(u"add").Click({});
        window.open.Tick();
        window.user.Key(native::kDown);
        window.user.Key(native::kEnter);
        window.open.Tick();
        const auto& targets = window.plugin.multiParameters[0].GetSettings().targets;
        ASSERT_EQ(targets.size(), count);
        // The first target has to be enabled without a further click, and the second round checks
        // that adding another one behind it changes nothing about that.
        EXPECT_TRUE(targets[0].enabled);
    }
}

TEST(MultiParameterEditor, AClickOnABanksValueShowsWhoseItIs) {
    MultiParameterWindow window(YMultiParameterMode::Banks);
    const auto& values = window.Find(u"values", &window.Find(u"Bank2")).GetChildren();
    // Row 0 is selected at first, so the test begins with 1 to see a change, and then goes back.
    // Focus alone must be enough, as no value is altered.
    for (const int target : {1, 0}) {
        values[target]->SetFocus();
        window.open.Tick();
        EXPECT_EQ(window.Find<YListBoxBase>(u"List").GetSelected(), target);
    }
}

TEST(MultiParameterEditor, NamesTheMultiParameterWhileOneTypes) {
    MultiParameterWindow window;
    window.Find<YEdit>(u"Name").SetFocus();
    window.user.Type(u"Air");
    window.open.Tick();
    // No key confirms the name, so it has to be taken over with the typing.
    EXPECT_EQ(window.multiParameter.GetSettings().name, u"Air");
}

TEST(MultiParameterEditor, MakesAllBanksAsLoudAsTheInput) {
    // Allows 80 ticks for each bank and 10 to spare, 170 in all.
    constexpr int kBanks = 2, kTicks = 80 * kBanks + 10;
    MultiParameterWindow window(YMultiParameterMode::Banks);
    Player player(window.plugin);
    Compress(window.plugin);
    const int gain = window.plugin.FindParameterIndex(u"Output gain");
    const auto before = static_cast<float>(window.plugin.GetParameter(gain));
    window.multiParameter.Edit([&](YMultiParameterSettings& settings) {
        settings.bankCount = kBanks;
        settings.targets[0].Init(window.plugin, gain);
        settings.targets[0].banks.fill(before);
        // The banks differ in the ratio, 0.5 against 0, while their gains start out equal. What
        // the gains differ by in the end therefore comes from the measurement: the first bank
        // needs more than before, the second one less.
        settings.targets[1].banks = {0.5f, 0};
        settings.targets.emplace_back().Init(window.plugin, window.plugin.FindParameterIndex(u"Mode"));
        settings.targets[2].enabled = true;
        settings.targets[2].banks.fill(0.1f);  // a choice stands at one of its steps
    });
    // Neither bank holds 0.1 for this target, so it shows whether the run puts back what was set
    // by hand.
    constexpr double kTuned = 0.1;
    window.plugin.SetParameter(window.multiParameter.GetSettings().targets[1].index, kTuned);
    // Starts the run and gives it its full time, with or without a tone before each tick.
    const auto setGains = [&](bool isPlaying) {
        window.Click(u"AutoGain");
        for (int tick = 0; tick < kTicks; tick++) {
            if (isPlaying)
                player.PlayTone(5);
            window.open.Tick();
        }
    };
    setGains(false);
    EXPECT_TRUE(window.GetWindow().IsBlocked());  // by the message that nothing plays
    window.user.Key(native::kEscape);
    window.open.Tick();
    // A run that heard nothing must leave the stored gains as they were.
    EXPECT_EQ(window.GetBanks(0)[0], before);
    EXPECT_NEAR(window.GetPosition(1), kTuned, 1e-6);
    setGains(true);
    EXPECT_NEAR(window.GetPosition(1), kTuned, 1e-6) << "what was tuned by hand stays";
    EXPECT_GT(window.GetBanks(0)[0], before + 0.1);
    EXPECT_LT(window.GetBanks(0)[1], before - 0.1);
    // Looks at the second half of the output, where the change of banks falls, for a burst caused
    // by a gain that does not fit yet.
    EXPECT_LT(Look(player.output, player.output.size() / 2).loudest, 2) << "from the first bank to the second one";
    player.PlayTone(20);
    // Only the last tenth of a second counts, when the gain has settled. The tone peaks at 0.5,
    // and the output has to match it within 0.02.
    EXPECT_NEAR(Look(player.output, player.output.size() - kRate / 10).loudest, 0.5, 0.02) << "as the input";

    // Selects the first bank, so it can be told afterwards whether the run returns to it.
    window.multiParameter.GetValueParameter().SetParameter(0, 0);
    window.Click(u"AutoGain");
    Sound soft(2400);
    for (size_t i = 0; i < soft.size(); i++)
        soft[i] = 0.05f * static_cast<float>(std::sin(0.05 * i));
    for (int tick = 0; tick < kTicks; tick++) {
        // With about 80 ticks for a bank, tick 100 lies in the second one's share. The soft sound
        // has a tenth of the tone's height, 0.05 against 0.5.
        tick < 100 ? player.PlayTone(5) : player.Play(soft);  // the second bank gets another gain from it
        window.open.Tick();
    }
    // The run ends with the second bank, whose gain is now different, yet the first one was
    // playing before and has to play again.
    EXPECT_NEAR(window.plugin.GetParameter(gain), window.GetBanks(0)[0], 1e-6) << "the bank plays";
    EXPECT_FALSE(window.plugin.agc);

    const YXMLItem project = window.plugin.Save();
    window.multiParameter.GetValueParameter().SetParameter(0, 1);
    window.Click(u"AutoGain");
    // The project is loaded with no tick since the click, so the run is still under way and has to
    // be given up.
    window.plugin.Load(project);
    window.open.Tick();
    EXPECT_FALSE(window.GetWindow().IsBlocked());
    // The plugin must save just what was loaded. A gain written late by the old run would show up
    // in the text.
    EXPECT_EQ(ToText(window.plugin.Save()), ToText(project));
}
