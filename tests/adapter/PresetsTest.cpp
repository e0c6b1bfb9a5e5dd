/*
 * Checks how presets get loaded and what they may change: stepping through them by host triggers,
 * controllers and notes, loading settings over those that the user has made, and choosing among
 * the presets of a file in the user's data folder. In the stepping tests a request comes with a
 * sound block or a MIDI event and the load may follow later, so results are waited for through the
 * output gain, which tells the presets apart. The other tests store settings from one plugin or
 * state and load them over different ones. The file has to be written before the plugin that
 * should find it is made.
 */
#include <gmock/gmock.h>

#include "adapter/TestPlugin.h"
#include "io/YFile.h"
#include "io/YMemoryStream.h"
#include "io/YPath.h"
#include "support/WaitUntil.h"

namespace {

constexpr int kOutputGain = 7;
// The trigger for the step back has the index right before this one. Both constants are places in
// the plugin's parameter list and have to follow when that list changes.
constexpr int kNextTrigger = 366;

// Three presets; each has its number in its output gain.
class PresetStepping : public testing::Test {
protected:
    PresetStepping() {
        plugin.SetChannelCounts(2, 2);
        plugin.InitProcessing();
        for (int i = 0; i < 3; i++) {
            // Preset i gets the gain i * 0.25, thus 0, 0.25 and 0.5, which IsAt compares with.
            plugin.SetParameter(kOutputGain, i * 0.25);
            plugin.presetManager.StoreNewPreset(YString::FromInteger(i));
        }
        // Storing the last preset has left the gain at 0.5, but the tests count from preset 0.
        plugin.presetManager.LoadPresetByIndex(0);
    }
    void PlayBlock() {
        std::vector<float> sound(64);
        // Input and output share one silent buffer for the first channel; the remaining pointers
        // are null.
        std::array<const float*, 16> in{sound.data()};
        std::array<float*, 16> out{sound.data()};
        plugin.ProcessBlock(in.data(), out.data(), 64, true);
    }
    // The low half of the status byte is the channel counted from 0: 0xB0 is a controller message
    // on channel 1, 0xB1 one on channel 2.
    void Send(uint8_t status, uint8_t first, uint8_t second) {
        const uint8_t message[] = {status, first, second};
        plugin.ProcessMIDIEvent(0, message);
    }
    bool IsAt(int preset) const { return std::abs(plugin.GetParameter(kOutputGain) - preset * 0.25) < 1e-6; }
    // Waits for a preset; then for any further step, which would be one too many.
    testing::AssertionResult Reaches(int preset) {
        // A preset that is already there passes the wait at once. Reaches with the current number
        // therefore checks that no step comes within the next 50 ms.
        if (test::WaitUntil([&] { return IsAt(preset); })) {
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
            if (IsAt(preset))
                return testing::AssertionSuccess();
        }
        return testing::AssertionFailure() << "preset " << plugin.GetParameter(kOutputGain) / 0.25;
    }

    TestLibrary library;
    TestPlugin plugin;
};

}  // namespace

TEST_F(PresetStepping, FollowsTheHostsTriggers) {
    const struct { bool isBypassed, isOffline; } cases[] = {{false, false}, {true, false}, {true, true}};
    for (const auto& [isBypassed, isOffline] : cases) {
        SCOPED_TRACE(isBypassed + isOffline);
        plugin.bypass = isBypassed;
        plugin.isOffline = isOffline;
        plugin.Start();
        // The last step goes from preset 2 to 0, as the list wraps around.
        for (const int preset : {1, 2, 0}) {
            plugin.SetParameter(kNextTrigger, 1);
            PlayBlock();
            // The trigger is still on in this second block, which must not count as another press.
            PlayBlock();
            EXPECT_TRUE(Reaches(preset));
            plugin.SetParameter(kNextTrigger, 0);
            // Lets the plugin see the trigger off, so that the next 1 is a rise again.
            PlayBlock();
        }
        // The step back from preset 0 wraps around to 2. Loading preset 0 afterwards gives the
        // next case the same start.
        plugin.SetParameter(kNextTrigger - 1, 1);
        PlayBlock();
        EXPECT_TRUE(Reaches(2));
        plugin.SetParameter(kNextTrigger - 1, 0);
        plugin.presetManager.LoadPresetByIndex(0);
    }
}

// Hosts that copy an instance by its values set the trigger, too.
TEST_F(PresetStepping, ATriggerThatIsOnWhenPlayingStartsIsNoPress) {
    plugin.SetParameter(kNextTrigger, 1);
    plugin.Start();
    PlayBlock();
    EXPECT_TRUE(Reaches(0));
    // Only after a block with the trigger off does turning it on count as a press.
    plugin.SetParameter(kNextTrigger, 0);
    PlayBlock();
    plugin.SetParameter(kNextTrigger, 1);
    PlayBlock();
    EXPECT_TRUE(Reaches(1));
}

TEST_F(PresetStepping, FollowsAController) {
    plugin.presetStepper.enabled = true;
    plugin.presetStepper.source = 3;
    plugin.presetStepper.channel = 2;
    // 0xB0 is the wrong channel and does nothing. On channel 2 a rise to the high end steps on, as
    // 127 does and, after 60, also 120. The low end steps back when the controller comes there by
    // way of the middle: 120, 64, 10 leads from preset 2 to 1, and the 0 after that changes
    // nothing more.
    const struct {
        uint8_t status;
        uint8_t value;
        int preset;
    } cases[] = {{0xB0, 127, 0}, {0xB1, 127, 1}, {0xB1, 100, 1}, {0xB1, 60, 1}, {0xB1, 120, 2},
                 {0xB1, 64, 2},  {0xB1, 10, 1},  {0xB1, 0, 1},   {0xB1, 127, 2}};
    for (const auto& [status, value, preset] : cases) {
        Send(status, 3, value);
        EXPECT_TRUE(Reaches(preset)) << "after " << int{value};
    }
}

TEST_F(PresetStepping, AFootSwitchStepsOn) {
    plugin.presetStepper.enabled = true;
    for (const int preset : {1, 2, 0}) {
        Send(0xB0, 0, 127);
        // Straight from 127 to 0 is the release of a switch and not a pedal drawn back, so no step
        // back may follow.
        Send(0xB0, 0, 0);
        EXPECT_TRUE(Reaches(preset));
    }
}

// Hosts reset pedals that nobody has pressed, and nobody knows where one stands that the project before didn't have.
TEST_F(PresetStepping, TheFirstMessageAfterAProjectWasOpenedCanOnlyLeadOn) {
    // A lone 0 or 64 does nothing, while 127 steps on even as the first value. With 30, 60, 30 the
    // first 30 is ignored, but after the 60 the controller is known to come from the middle, so
    // the second one steps back from preset 0 to 2.
    const struct {
        std::vector<uint8_t> values;
        int preset;
    } cases[] = {{{0}, 0},      {{0, 127, 0}, 1},     {{64}, 0},        {{64, 127, 0}, 1},
                 {{127, 0}, 1}, {{1, 30, 60, 90}, 1}, {{30, 60, 30}, 2}};
    YPresetStepper& stepper = plugin.presetStepper;
    stepper.enabled = true;
    for (const auto& [values, preset] : cases) {
        stepper.source = 64;
        const YXMLItem project = plugin.Save();
        stepper.source = 11;
        // Leaves another controller in the middle. After the load the source is 64 again, and this
        // value must not be taken for its position.
        Send(0xB0, 11, 64);
        plugin.Load(project);
        for (const uint8_t value : values)
            Send(0xB0, 64, value);
        EXPECT_TRUE(Reaches(preset)) << "after " << testing::PrintToString(values);
        plugin.presetManager.LoadPresetByIndex(0);
    }
}

TEST_F(PresetStepping, AFootSwitchThatIsTaughtLoadsNothingYet) {
    YPresetStepper& stepper = plugin.presetStepper;
    stepper.enabled = true;
    for (const bool isHeld : {false, true}) {  // while the hand ends the learning
        stepper.source = 0;
        stepper.isLearning = true;
        Send(0xB0, 64, 127);
        stepper.Learn(1, 64);
        // Either the switch is moved on during the learning, or it stays held and the release
        // comes only after the learning has ended. Neither may load a preset.
        for (const uint8_t value : {0, 40, 127, 0})
            if (!isHeld)
                Send(0xB0, 64, value);
        stepper.isLearning = false;
        Send(0xB0, 64, 0);
        EXPECT_TRUE(Reaches(0)) << isHeld;
    }
    // The stepper must not stay deaf after the learning: the next full press counts.
    Send(0xB0, 64, 127);
    EXPECT_TRUE(Reaches(1));
}

TEST_F(PresetStepping, APedalThatWasTaughtAndTremblesStepsNothing) {
    YPresetStepper& stepper = plugin.presetStepper;
    stepper.enabled = true;
    stepper.isLearning = true;
    for (const uint8_t value : {20, 60, 100, 110}) {
        Send(0xB0, 11, value);
        stepper.Learn(1, 11);
    }
    stepper.isLearning = false;
    // The taught values ended at 110, so the pedal is at the high end already and 111 is no new
    // arrival there.
    Send(0xB0, 11, 111);
    EXPECT_TRUE(Reaches(0));
    // Going straight down must not step either. If it did, preset 0 would become 2, and the 120
    // after it would lead to 0 instead of 1.
    Send(0xB0, 11, 20);
    Send(0xB0, 11, 120);
    EXPECT_TRUE(Reaches(1));
}

TEST_F(PresetStepping, FollowsNotes) {
    plugin.presetStepper.enabled = true;
    plugin.presetStepper.source = YMIDIControllers::kVelocityOn;
    Send(0x90, 60, 100);
    EXPECT_TRUE(Reaches(1));
    // A note off carries a velocity too, here 100, but only the note on may step.
    Send(0x80, 60, 100);
    EXPECT_TRUE(Reaches(1));
}

// Hosts want to hear of changes on the GUI thread.
TEST_F(PresetStepping, LoadsOnTheGUIThreadWhileThereIsOne) {
    YEventProcessor& gui = YGlobalEventProcessor();
    // While this object lives, loads are left to the event loop, and nothing runs that until
    // ProcessPending is called.
    YEventProcessor::Loop loop(gui);
    plugin.SetParameter(kNextTrigger, 1);
    PlayBlock();
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    EXPECT_TRUE(Reaches(0));
    // Here the waiting load is carried out, by the thread of the test, which stands in for the GUI
    // thread.
    EXPECT_TRUE(test::WaitUntil([&] { return IsAt(1); }, [&] { gui.ProcessPending(); }));
}

// Most presets were stored by people who use neither.
TEST(Presets, LeaveControllersAndMultiParametersThatTheyDontHave) {
    TestLibrary library;
    TestPlugin plugin;
    YXMLItem preset(u"preset");
    // Stored before anything is taught, so this preset has no controllers or multiparameters to
    // bring.
    plugin.StorePresetSettings(preset);
    const auto teach = [&](const YString& name) {
        plugin.controllers.Attach(u"Ratio");
        plugin.controllers.noteControllers[2].enabled.value = 1;
        plugin.multiParameters[1].Edit([&](YMultiParameterSettings& settings) {
            settings.name = name;
            settings.targets[0].enabled = true;
        });
    };
    const auto isTaught = [&](const YString& name) {
        return plugin.controllers.controllers[0].enabled.IsOn() &&
               plugin.controllers.noteControllers[2].enabled.IsOn() &&
               plugin.multiParameters[1].GetSettings().name == name;
    };
    teach(u"Size");
    plugin.LoadPresetSettings(preset);
    EXPECT_TRUE(isTaught(u"Size"));

    // Holds what was taught as Size, so loading it has to replace the Other that is taught
    // afterwards.
    YXMLItem own(u"preset");
    plugin.StorePresetSettings(own);
    teach(u"Other");
    plugin.LoadPresetSettings(own);
    EXPECT_TRUE(isTaught(u"Size"));

    plugin.SelectState(1);  // as it was at the start
    EXPECT_FALSE(plugin.controllers.controllers[0].enabled.IsOn());
    EXPECT_EQ(plugin.multiParameters[1].GetSettings().name, u"");
}

TEST(Presets, BringControllersThatWorkAtOnce) {
    TestLibrary library;
    YXMLItem preset(u"preset");
    {
        // Gone before the preset is loaded, so the assignment can reach the second plugin through
        // the preset alone.
        TestPlugin plugin;
        YMIDIControllers& controllers = plugin.controllers;
        // Attach returns the index of the controller that got the parameter; its source 1 is the
        // controller number in the message below.
        controllers.controllers[controllers.Attach(plugin.GetParameterID(kOutputGain))].source = 1;
        plugin.StorePresetSettings(preset);
    }
    TestPlugin plugin;
    const std::array<uint8_t, 3> message = {0xB0, 1, 127};
    plugin.LoadPresetSettings(preset);
    plugin.ProcessMIDIEvent(0, message);
    EXPECT_EQ(plugin.GetParameter(kOutputGain), 1);
    plugin.controllers.controllersEnabled = false;  // by the user
    plugin.LoadPresetSettings(preset);
    EXPECT_FALSE(plugin.controllers.controllersEnabled);
}

// Somebody listens how it sounds without one.
TEST(Presets, LeaveMultiParametersThatAreOff) {
    TestLibrary library;
    TestPlugin plugin;
    YXMLItem preset(u"preset");
    plugin.multiParameters[0].Edit([](YMultiParameterSettings& settings) { settings.targets[0].enabled = true; });
    plugin.StorePresetSettings(preset);
    // Saved while the second multiparameter is still untouched, so loading it at the end has to
    // clear the name.
    const YXMLItem project = plugin.Save();
    // Has a name, a range and a bank value but no enabled target, which makes it one that is off.
    plugin.multiParameters[1].Edit([](YMultiParameterSettings& settings) {
        settings.name = u"Size";
        settings.targets[0].range.width = 0.25;
        settings.targets[0].banks[2] = 0.9f;
    });
    const auto isThere = [&] {
        const YMultiParameterSettings settings = plugin.multiParameters[1].GetSettings();
        return settings.name == u"Size" && settings.targets[0].range.width == 0.25 &&
               settings.targets[0].banks[2] == 0.9f;
    };
    plugin.LoadPresetSettings(preset);
    EXPECT_TRUE(isThere());
    // State 1 gets a second multiparameter of its own, first off and then on. In both cases each
    // state has to give back its own one.
    for (const bool isOtherOn : {false, true}) {
        plugin.SelectState(1);
        plugin.multiParameters[1].Edit([=](YMultiParameterSettings& settings) {
            settings.name = u"Other";
            settings.targets[0].enabled = isOtherOn;
        });
        plugin.SelectState(0);
        EXPECT_TRUE(isThere()) << isOtherOn;
        plugin.SelectState(1);
        EXPECT_EQ(plugin.multiParameters[1].GetSettings().name, u"Other") << isOtherOn;
        plugin.SelectState(0);
    }
    plugin.Load(project);
    EXPECT_EQ(plugin.multiParameters[1].GetSettings().name, u"") << "a project has only its own";
}

namespace {

// Packs the plugin's current settings as the file holds them: compressed into a stream that
// becomes the binary content of a named item.
void AddActivePreset(YXMLItem& document, TestPlugin& plugin, const YString& name) {
    YXMLItem settings(u"preset");
    plugin.StorePresetSettings(settings);
    YMemoryStream stream;
    settings.SaveCompressed(stream);
    YXMLItem& preset = document.AddSubItem(u"preset");
    preset.SetAttribute(u"Name", name);
    preset.WriteBinaryStream(stream, false);
}

void SaveActivePresets(YXMLItem& document) {
    const YString folder = YFile::GetSystemPath(YSystemFolder::UserData);
    // The folder may not exist yet, and the file is to be saved in it.
    YFile::CreatePath(folder);
    document.SaveFile(YCombinePath(folder, u"Quellformpresets.active"), YXMLLayout::Indented);
}

}  // namespace

TEST(ActivePresets, ComeFromTheirFile) {
    TestLibrary library;
    YXMLItem document(u"presets");
    document.SetAttribute(u"NamePrefix", u"My ");
    YXMLItem theirs;  // of somebody without such a file
    {
        TestPlugin plugin;
        theirs = plugin.presetManager.MakePreset(u"Theirs");
        EXPECT_EQ(plugin.activePresets.GetCount(), 0);
        plugin.multiParameters[2].Edit([](YMultiParameterSettings& settings) {
            settings.name = u"Size";
            settings.targets[0].enabled = true;
        });
        for (const double gain : {0.25, 0.75}) {
            plugin.SetParameter(kOutputGain, gain);
            AddActivePreset(document, plugin, YString::FromDouble(gain, 2));
        }
        // Has no name and no readable settings but still takes a place in the list: it shows as
        // the bare prefix, and choosing it leaves the gain at 0.75.
        document.AddSubItem(u"preset").SetText(u"damaged");
    }
    SaveActivePresets(document);

    TestPlugin plugin;
    YActivePresets& presets = plugin.activePresets;
    ASSERT_EQ(presets.GetCount(), 3);
    EXPECT_EQ(presets.GetName(1), u"My 0.75");
    EXPECT_EQ(presets.GetName(2), u"My ");
    EXPECT_NEAR(plugin.GetParameter(kOutputGain), 0.25, 1e-9) << "a new instance starts with the first one";
    // The presets were stored with the multiparameter at index 2 switched on, whose parameter name
    // counts from 1. Its knob has to have a controller from the start.
    EXPECT_EQ(plugin.controllers.controllers[1].targetName, u"MultiParameter 3");
    EXPECT_EQ(plugin.controllers.controllers[1].source, 21);

    presets.isEdited = true;
    // Choosing a preset also leaves the editor, so isEdited has to be cleared by it.
    presets.Choose(1);
    EXPECT_NEAR(plugin.GetParameter(kOutputGain), 0.75, 1e-9);
    EXPECT_EQ(presets.current, 1);
    EXPECT_FALSE(presets.isEdited);
    presets.Choose(2);
    EXPECT_NEAR(plugin.GetParameter(kOutputGain), 0.75, 1e-9);

    presets.isEdited = true;
    // Made by an instance without active presets, so it carries nothing about the view and may not
    // change it.
    plugin.presetManager.LoadPreset(theirs);
    EXPECT_TRUE(presets.isEdited);
    presets.isEdited = false;

    YXMLItem state(u"settings");
    plugin.StorePresetSettings(state);
    // Changes the stored view alone; the chosen preset in the same item is still 2, the damaged
    // one.
    state.GetRequiredSubItem(u"ActivePreset").SetAttribute(u"Edit", u"1");
    plugin.LoadPresetSettings(state);
    EXPECT_TRUE(presets.isEdited);
    EXPECT_EQ(presets.current, 2);
    presets.isEdited = false;
    state.RemoveSubItemsNamed(u"ActivePreset");
    plugin.LoadPresetSettings(state);
    EXPECT_FALSE(presets.isEdited) << "a preset that tells nothing of it leaves the view alone";
    presets.Choose(0);
    // The choice belongs to the state: preset 1 is chosen in state 1, and back in state 0 it has
    // to be 0 again.
    plugin.SelectState(1);
    presets.Choose(1);
    plugin.SelectState(0);
    EXPECT_EQ(presets.current, 0);
    // The same settings as before, but restored as a document and not loaded as a preset: here the
    // missing item does decide the view.
    plugin.RestoreSettings(state);
    EXPECT_TRUE(presets.isEdited) << "documents from before there were any were made in the whole editor";
}

TEST(ActivePresets, BringTheirOwnKnobsAndKeepTheView) {
    TestLibrary library;
    YXMLItem document(u"presets");
    {
        TestPlugin plugin;
        AddActivePreset(document, plugin, u"without knobs");
        plugin.multiParameters[0].Edit([&](YMultiParameterSettings& settings) {
            settings.name = u"Volume";
            settings.targets[0].Init(plugin, kOutputGain);
            settings.targets[0].enabled = true;
        });
        AddActivePreset(document, plugin, u"with one");
    }
    SaveActivePresets(document);

    TestPlugin plugin;
    const int knob = plugin.FindParameterIndex(u"MultiParameter 1");
    // Preset 0 comes between the two passes with preset 1, so it has to take away the knob that
    // preset 1 brought.
    for (const int preset : {1, 0, 1}) {
        plugin.activePresets.Choose(preset);
        const double before = plugin.GetParameter(kOutputGain);
        plugin.SetParameter(knob, 0.1);
        // With preset 0 the knob has no target, so turning it must leave the gain exactly as it
        // was.
        EXPECT_EQ(plugin.GetParameter(kOutputGain) != before, preset == 1) << preset;
    }
    for (const bool isEdited : {true, false, true}) {
        // Differs from the pass before, so a state that remembered its own view would bring back
        // the wrong one.
        plugin.activePresets.isEdited = isEdited;
        plugin.SelectPreviousState();
        EXPECT_EQ(plugin.activePresets.isEdited, isEdited) << "who compares sounds wants no other window";
    }
}
