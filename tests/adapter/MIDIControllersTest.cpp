/*
 * Sends raw MIDI messages into the plugin and checks how controllers and notes move parameters,
 * how their records are saved and loaded, and which source a window would learn. Tests read the
 * effect back from the output gain, or from the gate where a switch is needed. The helpers rewrite
 * one controller record and one note record rather than adding more, so a test can go through many
 * settings in a loop. Held notes, the pedal and the last controller live on in the plugin between
 * messages, so the order of the Send calls is part of each test.
 */
#include <gmock/gmock.h>

#include "adapter/Player.h"

namespace {

constexpr int kOutputGain = 7;
constexpr int kGate = 18;  // a switch

class MIDIControllers : public testing::Test {
protected:
    MIDIControllers() {
        // Both groups have a switch of their own, and a record does nothing while its group is
        // off.
        controllers.controllersEnabled = controllers.noteControllersEnabled = true;
        plugin.SetParameter(kOutputGain, kBefore);
    }
    // The low four bits of the status carry the channel counted from 0, so 0xBF is a controller
    // message on channel 16.
    void Send(uint8_t status, uint8_t first, uint8_t second) {
        const uint8_t message[] = {status, first, second};
        plugin.ProcessMIDIEvent(0, message);
    }
    // Attach returns the record that the parameter already has, so a second call in a test gives
    // the same record a new source. Channel 0 listens to all channels, while 1 to 16 name a single
    // one.
    YMIDIControllerRecord& AddController(int source, int channel = 0) {
        YMIDIControllerRecord& record = controllers.controllers[controllers.Attach(plugin.GetParameterID(kOutputGain))];
        record.source = source;
        record.channel = channel;
        return record;
    }
    YNoteControllerRecord& AddNoteController(YNoteControllerMode mode, int target = kOutputGain) {
        // Always the first record, so each call replaces the mode and target of the one before.
        // Fields not set here keep what an earlier call left in them.
        YNoteControllerRecord& record = controllers.noteControllers[0];
        record.enabled.value = 1;
        record.mode = mode;
        record.note = 60;
        // Index and name are both set by hand and have to mean the same parameter, as no Attach
        // does it for notes here.
        record.target = target;
        record.targetName = plugin.GetParameterID(target);
        return record;
    }
    double GetGain() const { return plugin.GetParameter(kOutputGain); }

    // None of the moved positions expected below equals this value, so finding it again means that
    // nothing has moved.
    static constexpr double kBefore = 0.375;
    TestLibrary library;
    TestPlugin plugin;
    // Refers into the plugin and therefore has to be declared after it.
    YMIDIControllers& controllers = plugin.controllers;
};

}  // namespace

TEST_F(MIDIControllers, SourcesMoveParameters) {
    // A controller at 127 reaches 1, but a velocity of 127 gives 126/127. Pressure has one data
    // byte, so its third byte means nothing, and a pitch bend of two zeros is the lowest bend.
    const struct {
        const char* name;
        int source;
        int channel;
        std::array<uint8_t, 3> message;
        double position;
    } cases[] = {
        {"controller at its end", 1, 0, {0xB0, 1, 127}, 1},
        {"controller on any channel", 1, 0, {0xBF, 1, 0}, 0},
        {"controller on its channel", 1, 16, {0xBF, 1, 127}, 1},
        {"controller on another channel", 1, 16, {0xB0, 1, 127}, kBefore},
        {"another controller", 2, 0, {0xB0, 1, 127}, kBefore},
        {"pressure", YMIDIControllers::kAftertouch, 0, {0xD0, 127, 0}, 1},
        {"pitch bend", YMIDIControllers::kPitchBend, 0, {0xE0, 0, 0}, 0},
        {"velocity", YMIDIControllers::kVelocity, 0, {0x90, 60, 127}, 126 / 127.0},
        {"velocity of note on", YMIDIControllers::kVelocityOn, 0, {0x90, 60, 127}, 126 / 127.0},
    };
    for (const auto& [name, source, channel, message, position] : cases) {
        // Without this a message that is ignored would leave the position of the case before, and
        // the check for kBefore would fail.
        plugin.SetParameter(kOutputGain, kBefore);
        AddController(source, channel);
        plugin.ProcessMIDIEvent(0, message);
        EXPECT_NEAR(GetGain(), position, 1e-9) << name;
    }
    controllers.controllersEnabled = false;
    plugin.SetParameter(kOutputGain, kBefore);
    // The record still listens to the velocity of note on from the last case, so this note would
    // move the gain if the group were not switched off.
    Send(0x90, 61, 1);
    EXPECT_EQ(GetGain(), kBefore);
}

TEST_F(MIDIControllers, OnlyOneOfTheVelocitiesHearsTheEndOfANote) {
    AddController(YMIDIControllers::kVelocityOn);
    Send(0x90, 60, 127);
    const double on = GetGain();
    // A release also carries a velocity, here 0. A source that hears only note on must keep the
    // value of the press.
    Send(0x80, 60, 0);
    EXPECT_EQ(GetGain(), on);
    // The same record now listens to both ends of a note, so the release takes the gain down.
    AddController(YMIDIControllers::kVelocity);
    Send(0x90, 60, 127);
    Send(0x80, 60, 0);
    EXPECT_LT(GetGain(), 0.01);
}

TEST_F(MIDIControllers, InvertedOnesGoTheOtherWay) {
    AddController(1).invert.value = 1;
    Send(0xB0, 1, 127);
    EXPECT_EQ(GetGain(), 0);
}

TEST_F(MIDIControllers, NotesSetFrequencies) {
    // Note 60 is 261.63 Hz. In a range from 10 Hz to 10 kHz that is ln(26.163) / ln(1000) =
    // 0.47256 on a logarithmic scale and 251.63 / 9990 = 0.025188 on a linear one.
    const struct {
        YNoteControllerMode mode;
        double position;
    } cases[] = {{YNoteControllerMode::Logarithmic, 0.47256}, {YNoteControllerMode::Linear, 0.025188}};
    for (const auto& [mode, position] : cases) {
        AddNoteController(mode);
        // Bending up first makes the return to the centre below a real change, which still must
        // not move anything while no note is held. It also leaves the wheel centred for the note.
        Send(0xE0, 0x7F, 0x7F);
        plugin.SetParameter(kOutputGain, kBefore);
        Send(0xE0, 0, 0x40);
        EXPECT_EQ(GetGain(), kBefore) << "bent without a note";
        Send(0x90, 60, 100);
        EXPECT_NEAR(GetGain(), position, 1e-5);
        Send(0xE0, 0x7F, 0x7F);
        EXPECT_GT(GetGain(), position + 1e-4) << "a semitone higher";
        Send(0x80, 60, 0);
        // This release has no note to end. If it took the number of held notes below zero, the
        // note of the next round would not count as held and its bend would do nothing.
        Send(0x80, 60, 0);
    }
    AddNoteController(YNoteControllerMode::Linear);
    // Note 0 is about 8.2 Hz, below the 10 Hz at which the range starts, so the position stops at
    // 0 instead of going negative.
    Send(0x90, 0, 100);
    EXPECT_EQ(GetGain(), 0) << "below the range";
}

TEST_F(MIDIControllers, BendsNotesThatThePedalHolds) {
    AddNoteController(YNoteControllerMode::Linear);
    // Tells whether a note is still held: a full bend moves the gain away from kBefore only then.
    const auto bends = [this] {
        plugin.SetParameter(kOutputGain, kBefore);
        Send(0xE0, 0x7F, 0x7F);
        return GetGain() != kBefore;
    };
    constexpr uint8_t kPedal = 64;
    Send(0x90, 60, 100);
    Send(0x90, 61, 100);
    // The pedal goes down before the keys are released, so it takes over both notes and they can
    // still be bent.
    Send(0xB0, kPedal, 127);
    Send(0x80, 60, 0);
    Send(0x80, 61, 0);
    EXPECT_TRUE(bends());
    Send(0x90, 62, 100);
    // Lifting the pedal ends notes 60 and 61, whose keys are up, but not 62, whose key is still
    // down.
    Send(0xB0, kPedal, 0);
    EXPECT_TRUE(bends()) << "one is still held by its key";
    Send(0x80, 62, 0);
    EXPECT_FALSE(bends());
}

TEST_F(MIDIControllers, NotesSwitch) {
    using enum YNoteControllerMode;
    // OnOff follows the key, while Switch changes state at each press and ignores the release. The
    // record's note is 60: 72 and 0 are whole octaves away from it and count only in the modes for
    // all octaves, and 61 is another note in any octave.
    const struct {
        YNoteControllerMode mode;
        uint8_t note;
        std::array<bool, 4> states;  // after on, off, on, off
    } cases[] = {
        {OnOff, 60, {true, false, true, false}},           {OnOff, 72, {false, false, false, false}},
        {OnOffAllOctaves, 72, {true, false, true, false}}, {Switch, 60, {true, true, false, false}},
        {Switch, 61, {false, false, false, false}},        {SwitchAllOctaves, 0, {true, true, false, false}},
    };
    for (const auto& [mode, note, states] : cases) {
        AddNoteController(mode, kGate);
        // The gate starts off in each case, since Switch builds on the state it finds.
        plugin.SetParameter(kGate, 0);
        for (int i = 0; i < 4; i++) {
            Send(i % 2 == 0 ? 0x90 : 0x80, note, 100);
            EXPECT_EQ(plugin.GetParameter(kGate) > 0.5, states[i]) << YEnumName(mode) << " " << int{note} << " " << i;
        }
    }
}

TEST_F(MIDIControllers, ANoteSwitchesBetweenAnyTwoValues) {
    // The pairs lie both below the middle, both above it, and in falling order, so the switch has
    // to tell its two values apart by themselves and not by a threshold at one half or by which is
    // larger.
    for (const auto& [value, maxValue] : {std::pair(0.1, 0.4), {0.6, 0.9}, {0.9, 0.6}, {1.0, 0.0}}) {
        YNoteControllerRecord& record = AddNoteController(YNoteControllerMode::Switch);
        record.value.value = value;
        record.maxValue.value = maxValue;
        plugin.SetParameter(kOutputGain, value);
        // Three presses go there, back and there again. No release comes between them, so each
        // note on counts by itself.
        for (const double expected : {maxValue, value, maxValue}) {
            Send(0x90, 60, 100);
            EXPECT_NEAR(GetGain(), expected, 1e-9) << value << " to " << maxValue;
        }
    }
}

// Some keyboards end a note twice while the pedal is down.
TEST_F(MIDIControllers, WhatAKeySwitchesEndsWithIt) {
    AddNoteController(YNoteControllerMode::OnOff, kGate);
    plugin.SetParameter(kGate, 0);
    Send(0xB0, 64, 127);
    Send(0x90, 60, 100);
    Send(0x80, 60, 0);
    // The extra end must not be kept for later: once the pedal is up the note is over, and the
    // next press has to switch the gate on and its own release has to switch it off.
    Send(0x80, 60, 0);
    Send(0xB0, 64, 0);
    Send(0x90, 60, 100);
    EXPECT_EQ(plugin.GetParameter(kGate), 1);
    Send(0x80, 60, 0);
    EXPECT_EQ(plugin.GetParameter(kGate), 0);
}

TEST_F(MIDIControllers, ComeBackFromTheState) {
    AddController(7, 3).rangeMode = YRangeMode::DownOnly;
    AddNoteController(YNoteControllerMode::SwitchAllOctaves).note = 49;
    const YXMLItem state = plugin.Save();
    const YXMLItem& item = state.GetRequiredSubItem(u"Controllers").GetRequiredSubItem(u"Controller0");
    EXPECT_EQ(item.GetAttribute(u"Enabled"), u"1");
    EXPECT_EQ(item.GetAttribute(u"FullRange"), u"3");
    EXPECT_FALSE(item.HasAttribute(u"Value"));
    EXPECT_TRUE(item.HasAttribute(u"MaxValue"));

    // Everything that the state should restore is changed first, so that values left over from
    // before the save cannot pass for loaded ones. The second controller is switched on for the
    // same reason: loading has to switch it off again.
    controllers.controllers[0].targetName.Clear();
    controllers.controllers[0].source = 1;
    controllers.controllers[1].enabled.value = 1;
    controllers.noteControllers[0].note = 1;
    controllers.controllersEnabled = false;
    plugin.Load(state);
    EXPECT_TRUE(controllers.controllersEnabled);
    EXPECT_EQ(controllers.controllers[0].target, kOutputGain);
    EXPECT_EQ(controllers.controllers[0].source, 7);
    EXPECT_EQ(controllers.controllers[0].rangeMode, YRangeMode::DownOnly);
    EXPECT_FALSE(controllers.controllers[1].enabled.IsOn());
    EXPECT_EQ(controllers.noteControllers[0].note, 49);
    EXPECT_EQ(controllers.noteControllers[0].mode, YNoteControllerMode::SwitchAllOctaves);
}

TEST_F(MIDIControllers, OldAndOddDocuments) {
    AddController(1);
    AddNoteController(YNoteControllerMode::Logarithmic);
    YXMLItem state = plugin.Save();
    YXMLItem& item = state.GetRequiredSubItem(u"Controllers").GetRequiredSubItem(u"Controller0");
    // A name that no parameter has leaves the record without a target. The name itself is kept, as
    // the last check shows, and messages for this record move nothing.
    item.SetAttribute(u"ParameterName", u"nothing like it");
    // Without this attribute the range mode falls back to UpOnly.
    item.RemoveAttribute(u"FullRange");
    // An attribute Logarithmic of 0 decides for Linear, although the record was saved in
    // logarithmic mode.
    state.GetRequiredSubItem(u"NoteControllers")
        .GetRequiredSubItem(u"NoteController0")
        .SetAttribute(u"Logarithmic", u"0");
    plugin.Load(state);
    EXPECT_EQ(controllers.controllers[0].rangeMode, YRangeMode::UpOnly);
    EXPECT_EQ(controllers.noteControllers[0].mode, YNoteControllerMode::Linear);
    YXMLItem& note = state.GetRequiredSubItem(u"NoteControllers").GetRequiredSubItem(u"NoteController0");
    note.RemoveAttribute(u"Logarithmic");
    note.SetAttribute(u"Mode", u"nothing like it");
    // The previous load has already set Linear, so another mode is put in here to show that an
    // unknown name really leads back to Linear.
    controllers.noteControllers[0].mode = YNoteControllerMode::OnOff;
    plugin.Load(state);
    EXPECT_EQ(controllers.noteControllers[0].mode, YNoteControllerMode::Linear);
    const double quality = plugin.GetParameter(0);
    Send(0xB0, 1, 0);
    EXPECT_EQ(plugin.GetParameter(0), quality) << "a controller without a target moves the first parameter";
    EXPECT_EQ(controllers.controllers[0].targetName, u"nothing like it");
}

TEST_F(MIDIControllers, EachParameterGetsAController) {
    // Records are handed out from the first on, and after 32 parameters all of them are taken.
    for (int i = 0; i < 32; i++)
        EXPECT_EQ(controllers.Attach(plugin.GetParameterID(i)), i);
    EXPECT_TRUE(controllers.controllersEnabled);
    controllers.controllers[9].enabled.value = 0;
    controllers.controllers[9].source = 74;
    // Names are compared without regard to case. The record found is switched on again and keeps
    // its source, so nothing the user taught is lost.
    EXPECT_EQ(controllers.Attach(plugin.GetParameterID(9).ToUpper()), 9) << "it has one already";
    EXPECT_TRUE(controllers.controllers[9].enabled.IsOn());
    EXPECT_EQ(controllers.controllers[9].source, 74);
    controllers.controllersEnabled = false;
    // All 32 records are on, so there is no place for another parameter. The failed call must not
    // switch the group on as a side effect.
    EXPECT_THROW(controllers.Attach(plugin.GetParameterID(32)), YException);
    EXPECT_FALSE(controllers.controllersEnabled) << "the user has switched them off";
}

TEST_F(MIDIControllers, OthersStayAsTheyWereTaught) {
    // Run with the group on and off, as Attach has to switch it on in either case and still must
    // not wake the record that is off.
    for (const bool isPanelOn : {true, false}) {
        controllers.Attach(plugin.GetParameterID(0));
        const int off = controllers.Attach(plugin.GetParameterID(1));
        controllers.controllers[off].enabled.value = 0;
        controllers.controllersEnabled = isPanelOn;
        // These 30 parameters fill the free records and pass over the one that is switched off but
        // has a target. Only the next parameter, when no free record is left, may take it.
        for (int i = 2; i < 32; i++)
            EXPECT_NE(controllers.Attach(plugin.GetParameterID(i)), off);
        EXPECT_TRUE(controllers.controllersEnabled);
        EXPECT_TRUE(controllers.controllers[0].enabled.IsOn());
        EXPECT_EQ(controllers.Attach(plugin.GetParameterID(32)), off) << "nothing else is free";
        // Empties all records for the second round.
        controllers.controllers = {};
    }
}

TEST_F(MIDIControllers, WindowsLearnWhatWasPlayed) {
    // Taking the count first makes HasChanged answer for messages that come after this point only.
    uint32_t seen = controllers.lastController.count.Get();
    // Status 0xB2 carries 2 in its low bits, which is reported as channel 3.
    Send(0xB2, 7, 5);
    EXPECT_TRUE(controllers.lastController.count.HasChanged(seen));
    EXPECT_EQ(controllers.lastController.Get().channel, 3);
    EXPECT_EQ(controllers.lastController.Get().number, 7);
    // No note has been played, so even an observer that starts at 0 must see no change.
    EXPECT_FALSE(controllers.lastNote.count.HasChanged(seen = 0));
    Send(0x91, 61, 5);
    EXPECT_EQ(controllers.lastNote.Get().channel, 2);
    EXPECT_EQ(controllers.lastNote.Get().number, 61);
    // A note also counts as a controller, with its velocity as the source, so it replaces
    // controller 7 here.
    EXPECT_EQ(controllers.lastController.Get().number, YMIDIControllers::kVelocityOn);
}

TEST_F(MIDIControllers, WindowsLearnFadersByTheirCoarsePartsAndButtonsByThemselves) {
    struct YPlayed {
        int controller;
        uint8_t value = 5;
        uint8_t channel = 0;
    };
    // Controller numbers start at 0, so -1 cannot be mistaken for one.
    constexpr int kPause = -1;
    // In MIDI, controllers 32 to 63 can carry the fine part of the one 32 below: 39 belongs to 7
    // and 40 to 8. The rows settle when 39 is such a part and when it is a button. After 7, 39 and
    // a pause, a lone 39 still means fader 7, but after 7 and a pause without any 39 it is a
    // button of its own.
    const struct {
        const char* name;
        std::vector<YPlayed> played;
        int learned;
    } cases[] = {{"fine parts follow", {{7}, {39}, {39}, {7}, {39}}, 7},
                 {"fine parts come first", {{39}, {7}, {kPause}, {39}, {7}}, 7},
                 {"a fine part alone", {{7}, {39}, {kPause}, {39}}, 7},
                 {"a fine part that stays is left out", {{7}, {39}, {7}, {7}, {39}}, 7},
                 {"fine parts come first, and then alone", {{39}, {7}, {39}, {7}, {kPause}, {39}}, 7},
                 {"a fader from end to end", {{7, 127}, {39, 127}, {7, 0}, {39, 0}}, 7},
                 {"a fader that trembles at its end", {{7, 127}, {39, 127}, {kPause}, {39, 126}, {39, 127}}, 7},
                 {"of which hosts tell once a block", {{7, 127}, {39, 127}, {kPause}, {39, 127}}, 7},
                 {"two faders at once", {{7}, {39}, {8}, {40}, {7}, {39}}, 7},
                 {"a button after a button", {{7}, {kPause}, {39}}, 39},
                 {"a button while a fader moves", {{7}, {kPause}, {7}, {39}}, 39},
                 {"a button after another fader", {{8}, {39}}, 39},
                 {"a button on another channel", {{7}, {39, 5, 1}}, 39},
                 {"a button whose fader was brushed", {{7}, {39, 127}, {39, 0}}, 39},
                 {"one whose fader still moves", {{7}, {39, 127}, {7}, {7}, {39, 0}, {kPause}, {39, 127}}, 39},
                 {"buttons only", {{32}, {64}}, 64}};
    // Pauses are played as half a second of sound, so that time passes for the plugin and the test
    // need not wait.
    Player player(plugin);
    for (const auto& [name, messages, learned] : cases) {
        // An unrelated controller before each row keeps its first message from being taken as the
        // continuation of the last row.
        Send(0xB0, 1, 5);
        for (const auto& [controller, value, channel] : messages) {
            if (controller == kPause)
                player.Play(Sound(kRate / 2));
            else
                Send(0xB0 | channel, static_cast<uint8_t>(controller), value);
        }
        EXPECT_EQ(controllers.lastController.Get().number, learned) << name;
    }
}
