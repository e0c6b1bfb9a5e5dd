/*
 * Supplies the help texts for MIDI controllers, MIDI notes and the preset switch as compile-time
 * UTF-16 constants, without any logic. Because they are inline, including the header in several
 * source files still gives one object per text. Longer texts are adjacent literals that the
 * compiler joins without adding anything, so a piece that ends between two words must keep its
 * trailing space. The limits and modes named here are prose: a change in behaviour has to be
 * carried over by hand.
 */
#pragma once

#include "core/YString.h"

// What the help shows for the controls of the MIDI settings, in the library's mark-up.
namespace ControllerHelp {

inline constexpr char16_t kMIDISettings[] =
    u"<name>MIDI settings</name> window lets you configure how the plug-in reacts to various MIDI messages. You can "
    u"use MIDI controllers, MIDI notes and you can also configure a controller to switch between presets, which is "
    u"especially useful for real-time performances.";
inline constexpr char16_t kControllersPanel[] =
    u"<name>Controllers panel</name> contains settings of MIDI controllers.";
inline constexpr char16_t kParameterButton[] =
    u"<name>Parameter button</name> lets you choose the parameter being controlled. The set contains all automatable "
    u"parameters. The multiparameters themselves are under <value>Global</value>.";
// Learning does not end with the first message. Moving controller 1 and then controller 7 leaves 7
// selected, which is why the text asks the user to switch it off.
inline constexpr char16_t kLearn[] =
    u"<name>Learn</name> enables or disables MIDI learn. It takes over whatever you move or play on your device, and "
    u"the latest counts: switch it off when you have the right one.";
inline constexpr char16_t kChannel[] =
    u"<name>Channel</name> defines controller MIDI channel. VST 3 hands over all controllers as channel 1, whatever "
    u"the device sends.";
inline constexpr char16_t kController[] = u"<name>Controller</name> defines source controller.";
// One text serves both ways of giving a range, as a centre or as the lower limit in interval mode,
// so it has to stay true for both.
inline constexpr char16_t kValue[] =
    u"<name>Value</name> defines center value (or minimum in case <reference>interval mode</reference> is used).";
inline constexpr char16_t kMaxValue[] =
    u"<name>Max value</name> defines maximum value in case <reference>interval mode</reference> is used.";
inline constexpr char16_t kDepth[] =
    u"<name>Depth</name> defines the value range, size of the interval from which the values are used.";
inline constexpr char16_t kInvert[] =
    u"<name>Invert</name> checkbox inverts the controller shape, so minimum becomes maximum etc.";
inline constexpr char16_t kNotesPanel[] =
    u"<name>Notes panel</name> contains settings of MIDI note controllers, thus if you want to control parameters "
    u"using MIDI keys.";
inline constexpr char16_t kNote[] =
    u"<name>Note</name> defines controller's target MIDI note. It is used only in On/off and Switch modes.";
inline constexpr char16_t kMode[] =
    u"<name>Mode</name> controls how the controller works. <value>Logarithmic</value> scale is useful for oscillator "
    u"frequencies, however may not be useful for general parameters. <value>On/off</value> modes react only to single "
    u"notes and can be used for triggers. <value>Switch</value> modes are similar, but only recognize when a note is "
    u"pressed. In all octaves mode it doesn't matter which octave is used. So this is useful when you for example want "
    u"to use any note C to switch something on and off.";
inline constexpr char16_t kMinValue[] = u"<name>Min value</name> defines minimum value for the target parameter.";
// Kept apart from kMaxValue although both show the same name: a controller's maximum is tied to
// interval mode, a note's is described without that condition.
inline constexpr char16_t kNoteMaxValue[] = u"<name>Max value</name> defines maximum value for the target parameter.";
// The gap between the limits keeps the middle quiet: by this text 20% steps back, 50% does nothing
// and 80% steps forward. The learning pause ends at the latest with the window, as
// ~ControllerEditor() clears presetStepper.isLearning.
inline constexpr char16_t kPresetSwitchTriggerPanel[] =
    u"<name>Preset switch trigger panel</name> lets you select a MIDI controller, which will switch presets. It "
    u"provides the same action as clicking the arrows next to the main preset button. When the controller value gets "
    u"below 33%, previous preset is loaded. When the controller value gets above 66%, next preset is loaded. While it "
    u"learns, none is loaded.";

}  // namespace ControllerHelp
