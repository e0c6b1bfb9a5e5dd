/*
 * Tests the window that ties MIDI controllers, notes and the preset stepper to parameters, and
 * above all how they learn. The fixture opens the window from the settings menu; a test then
 * presses a Learn button, passes a message to the plugin and lets a tick pass, after which the
 * records must hold the message's number. Other tests move controls, to see what reaches the
 * record and what the host hears. The last ones load presets and projects and open the window
 * through a multiparameter's menu.
 */
#include <gmock/gmock.h>

#include "adapter/editor/ControllerEditor.h"
#include "adapter/editor/YEditorWindows.h"
#include "adapter_editor/EditorWindowsFixture.h"
#include "controls/YControlValue.h"
#include "lists/YListBox.h"

using testing::Contains;
using testing::DoubleEq;
using testing::ElementsAre;
using testing::Pair;

namespace {

constexpr int kAttachRow = 3;  // behind "Learn", "Clear & Learn" and a line

struct MIDISettings : EditorWindowsFixture {
    MIDISettings() {
        midi.controllersEnabled = true;
        // The choice is queued before the press, because it is made in the menu that the press
        // opens.
        user.WhenIdle([this] { open.ChooseRow(1); });
        open.Press(u"settings");
    }
    YListBoxBase& GetList() { return Find<YListBoxBase>(u"Controllers"); }
    void Select(int controller) {
        GetList().SetSelected(controller, true);
        open.Tick();
    }
    // Translates a record into the index under which the host hears of it. Records are told apart
    // by address, since many hold equal values; one that no adapter holds gives -1.
    int GetIndex(const YParameterInfo& record) {
        for (const auto& automation : plugin.GetAutomationAdapters())
            if (const auto* parameter = dynamic_cast<ParameterMainBase*>(automation.get()))
                if (&parameter->GetRecord() == &record)
                    return parameter->GetFirstIndex();
        return -1;
    }

    YMIDIControllers& midi = plugin.controllers;
};

}  // namespace

TEST(ControllerEditor, TeachesAllControllersThatLearnByOneMessage) {
    MIDISettings window;
    YMIDIControllers& midi = window.midi;
    // No message comes between the two presses, so the first controller goes on learning beside
    // the second.
    for (const int learning : {2, 5}) {
        window.Select(learning);
        window.Press(window.Find(u"MIDI"), u"Learn");
    }
    window.Press(window.Find(u"PresetSwitchTrigger"), u"Learn");
    // Channel 2 counts from zero here and is recorded as 3; controller 3, which isn't learning,
    // keeps channel 0.
    window.plugin.ProcessMIDIController(0, 0, 2, 7, 0.5);
    window.open.Tick();
    for (const int learned : {2, 5}) {
        EXPECT_EQ(midi.controllers[learned].channel, 3) << learned;
        EXPECT_EQ(midi.controllers[learned].source, 7) << learned;
    }
    EXPECT_EQ(midi.controllers[3].channel, 0);
    EXPECT_EQ(window.plugin.presetStepper.source, 7);
    // The stepper goes on learning after its message and stops when the window closes.
    EXPECT_TRUE(window.plugin.presetStepper.isLearning);
    EXPECT_EQ(window.Find<YControlValue>(u"Controller").GetValue()->GetText(), u"7 - Main volume");
    window.GetWindow().CloseWindow(0);
    window.open.Tick();
    EXPECT_FALSE(window.plugin.presetStepper.isLearning);
}

TEST(ControllerEditor, TeachesEachRowItsOwnKnob) {
    MIDISettings window;
    const auto press = [&] { window.Press(window.Find(u"MIDI"), u"Learn"); };
    const auto play = [&](int number) {
        window.plugin.ProcessMIDIController(0, 0, 0, number, 0.5);
        window.open.Tick();
    };
    press();
    // A row keeps learning after its first message, so 71 takes the place of 70 until another row
    // is pressed.
    play(70);
    play(71);  // the hand has reached for the wrong one before
    window.Select(1);
    press();
    play(72);
    window.Select(0);
    // Row 1 has had its 72, so this press starts anew; the press for row 1 that follows, with no
    // message between, joins it, and 73 goes to both.
    press();  // once more
    window.Select(1);
    press();
    play(73);
    EXPECT_EQ(window.midi.controllers[0].source, 73) << "both learn at once";
    EXPECT_EQ(window.midi.controllers[1].source, 73);
    window.Select(2);
    // This press comes after a message, so rows 0 and 1 stop learning and keep 73 while row 2 gets
    // 74.
    press();
    play(74);
    EXPECT_EQ(window.midi.controllers[0].source, 73);
    EXPECT_EQ(window.midi.controllers[1].source, 73);
    EXPECT_EQ(window.midi.controllers[2].source, 74);
}

TEST(ControllerEditor, ARightClickBringsTheDefault) {
    MIDISettings window;
    // None of these is the default, so the window opens with values that a reset has to change.
    window.midi.controllers[0].value.SetValue(0.3);
    window.midi.controllers[0].maxValue.SetValue(0.4);
    window.midi.controllers[0].range.SetValue(0.5);
    window.midi.noteControllers[0].note = 7;
    YShowControllerEditor(window.open.Window(), window.plugin);
    const struct {
        YString name;
        double expected;
    } cases[] = {{u"Value", 0}, {u"MaxValue", 1}, {u"Depth", 1}, {u"Note", 48 / 127.0}};
    for (const auto& [name, expected] : cases) {
        auto& control = window.Find<YControlValue>(name);
        // Moving the control away first makes sure that the reset is what brings the default; the
        // note's is 48 on a scale of 127.
        control.SetNormalized(0.2);
        control.ResetToDefault();
        window.open.Tick();
        EXPECT_NEAR(control.GetValue()->GetNormalized(), expected, 1e-9) << name.ToUtf8();
    }
}

// The pedal plays at once, and what else is played takes nobody's place, also when the window comes back.
TEST(ControllerEditor, TeachesNothingWhileNobodySeesIt) {
    // The editor is taken out of the host's window in one round and hidden with it in the other;
    // both must end the learning.
    for (const bool isOnlyHidden : {false, true}) {
        MIDISettings window;
        YAudioPluginEditor& editor = window.open.Editor();
        const uintptr_t host = window.user.MakeHostWindow({100, 20, 1300, 800});
        editor.AttachTo(host);
        window.open.Tick();
        const auto play = [&](int number) {
            window.plugin.ProcessMIDIController(0, 0, 0, number, 0.5);
            window.plugin.ProcessNote({.channel = 0, .note = number, .velocity = 1, .isOn = true});
            window.plugin.ProcessMIDIController(0, 0, 0, number, 0.5);
        };
        for (const char16_t* panel : {u"Controllers", u"Notes", u"PresetSwitchTrigger"}) {
            YControl& area = window.Find<YPanel>(YString(std::u16string_view(panel)));
            // The stepper's panel is pressed itself, the other two through the control named MIDI
            // inside each, so the search has to stay within the panel.
            window.Press(panel[0] == u'P' ? area : window.Find(u"MIDI", &area), u"Learn");
        }
        play(7);
        window.open.Tick();
        if (isOnlyHidden) {
            window.user.ShowHost(host, false);
            window.open.Tick();
        } else {
            editor.Detach();
        }
        EXPECT_FALSE(window.plugin.presetStepper.isLearning);
        // 9 is played while nobody sees the window and 10 after it is back; neither may replace
        // the 7.
        play(9);
        if (isOnlyHidden)
            window.user.ShowHost(host, true);
        else
            editor.AttachTo(host);
        window.open.Tick();
        play(10);
        window.open.Tick();
        EXPECT_TRUE(window.GetWindow().IsWindowVisible());
        EXPECT_EQ(window.midi.controllers[0].source, 7) << isOnlyHidden;
        EXPECT_EQ(window.midi.noteControllers[0].note, 7) << isOnlyHidden;
        EXPECT_EQ(window.plugin.presetStepper.source, 7) << isOnlyHidden;
    }
}

TEST(ControllerEditor, TheRowThatOneTicksIsTheOneThatOneTeaches) {
    MIDISettings window;
    // Ticking the box also selects the row, so Learn goes to controller 6 without a selection of
    // its own.
    window.GetList().SetItemCheck(6, YCheckBoxState::On, true);
    window.open.Tick();
    EXPECT_EQ(window.GetList().GetSelected(), 6);
    window.Press(window.Find(u"MIDI"), u"Learn");
    window.plugin.ProcessMIDIController(0, 0, 2, 7, 0.5);
    window.open.Tick();
    EXPECT_EQ(window.midi.controllers[6].source, 7);
}

TEST(ControllerEditor, OnlyWhatCountsInTheRangeCanBeMoved) {
    MIDISettings window;
    for (const YRangeMode mode : {YRangeMode::UpAndDown, YRangeMode::Interval}) {
        window.midi.controllers[window.GetList().GetSelected()].rangeMode = mode;
        window.open.Tick();
        EXPECT_EQ(window.Find(u"Depth").IsEnabled(), mode != YRangeMode::Interval);
        EXPECT_EQ(window.Find(u"MaxValue").IsEnabled(), mode == YRangeMode::Interval);
    }
}

TEST(ControllerEditor, WritesWhatIsMovedIntoTheSelectedControllerAndTellsTheHost) {
    MIDISettings window;
    window.Select(4);
    YMIDIControllerRecord& record = window.midi.controllers[4];
    window.GetList().SetItemCheck(4, YCheckBoxState::On, true);
    window.Find<YControlValue>(u"MaxValue").SetNormalized(0.25);
    window.Find<YControlValue>(u"Depth").SetNormalized(0.75);
    window.open.Tick();
    EXPECT_TRUE(record.enabled.IsOn());
    // One value for each move, in the order of the moves, under the indexes of controller 4's own
    // records.
    EXPECT_THAT(window.TakeHeard(),
                ElementsAre(Pair(window.GetIndex(record.enabled), 1), Pair(window.GetIndex(record.maxValue), 0.25),
                            Pair(window.GetIndex(record.range), 0.75)));
}

TEST(ControllerEditor, AChosenParameterIsMovedAtOnce) {
    MIDISettings window;
    window.Select(4);
    YMIDIControllerRecord& record = window.midi.controllers[4];
    // Nothing but the target is chosen, yet the controller must come on, and the host hears of
    // that one value.
    window.Find<YButton>(u"Parameter").Click({});
    window.user.Key(native::kEnter);
    window.open.Tick();
    EXPECT_TRUE(record.enabled.IsOn());
    EXPECT_THAT(window.TakeHeard(), ElementsAre(Pair(window.GetIndex(record.enabled), 1)));
}

TEST(ControllerEditor, KeepsAllControllersAsAPreset) {
    MIDISettings window;
    auto& editor = dynamic_cast<YAudioEffectPluginToAudioPluginAdapter::ControllerEditor&>(window.GetWindow());
    window.midi.controllers[3].enabled.SetValue(1);
    window.midi.controllers[3].source = 12;
    YXMLItem preset(u"preset");
    editor.StorePresetSettings(preset);
    // Both changes come after the preset was taken: loading must bring back 12 and switch
    // controller 5 off.
    window.midi.controllers[3].source = 1;
    window.midi.controllers[5].enabled.SetValue(1);
    editor.LoadPresetSettings(preset);
    EXPECT_EQ(window.midi.controllers[3].source, 12);
    EXPECT_FALSE(window.midi.controllers[5].enabled.IsOn());

    // With controller 5 on beforehand, loading leaves the main switch off; with none on, loading
    // turns it on.
    for (const bool hasOthers : {true, false}) {
        window.midi.controllersEnabled = false;
        window.midi.controllers[3].enabled.SetValue(0);
        window.midi.controllers[5].enabled.SetValue(hasOthers ? 1 : 0);
        editor.LoadPresetSettings(preset);
        EXPECT_EQ(window.midi.controllersEnabled, !hasOthers) << "the first ones work at once";
    }
    EXPECT_FALSE(window.midi.noteControllersEnabled);
}

TEST(ControllerEditor, ShowsTheControllersOfTheProjectThatIsLoaded) {
    TestLibrary library;
    YXMLItem project;
    {
        TestPlugin other;
        other.controllers.controllersEnabled = true;
        other.controllers.Attach(u"MultiParameter 2");
        project = other.Save();
    }
    for (const bool isOpenMeanwhile : {false, true}) {
        MIDISettings window;
        // The project has one controller, in slot 0, so this one must be off after loading.
        window.midi.controllers[1].enabled.SetValue(1);
        if (!isOpenMeanwhile)
            window.GetWindow().CloseWindow(0);
        window.plugin.Load(project);
        if (!isOpenMeanwhile)
            YShowControllerEditor(window.open.Window(), window.plugin);
        window.open.Tick();
        EXPECT_EQ(window.GetList().GetItemCount(), 32);
        EXPECT_EQ(window.Find<YButton>(u"Parameter").GetContent()->GetText(), u"MultiParameter 2");
        EXPECT_TRUE(window.midi.controllers[0].enabled.IsOn());
        EXPECT_FALSE(window.midi.controllers[1].enabled.IsOn());
    }
}

TEST(ControllerEditor, IsOpenedByTheMenuOfAMultiParameterThatLearnsAtOnce) {
    MIDISettings window;
    // Slot 0 is taken here, so what the menu attaches falls to slot 1.
    window.midi.Attach(u"MultiParameter 1");
    // The button shows this name, while the record keeps the parameter's own, MultiParameter 2.
    window.plugin.multiParameters[1].Edit([](YMultiParameterSettings& settings) { settings.name = u"Air"; });
    // Drops what the preparation has sent, so that the list below holds just what the menu caused.
    window.TakeHeard();
    const YPoint pencil =
        window.Find(u"Menu", &window.Find(u"MultiParameter1", &window.open.Window())).GetScreenOrigin();
    window.user.Advance(150);  // since the last menu has closed
    window.user.Click({pencil.x + 3, pencil.y + 3}, native::Button::Right);
    window.open.Tick();
    window.open.ChooseRow(kAttachRow);
    EXPECT_EQ(window.GetList().GetSelected(), 1);
    EXPECT_EQ(window.midi.controllers[1].targetName, u"MultiParameter 2");
    EXPECT_EQ(window.Find<YButton>(u"Parameter").GetContent()->GetText(), u"Air");
    EXPECT_THAT(window.TakeHeard(), ElementsAre(Pair(window.GetIndex(window.midi.controllers[1].enabled), 1)));
    // No Learn button was pressed: a controller attached by the menu learns from the start.
    window.plugin.ProcessMIDIController(0, 0, 0, 74, 0.5);
    window.open.Tick();
    EXPECT_EQ(window.midi.controllers[1].source, 74);
}
