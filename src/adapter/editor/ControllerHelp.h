#pragma once

#include "core/YString.h"

// What the help shows for the controls of the MIDI settings, in the library's mark-up.
namespace ControllerHelp {

inline constexpr char16_t kMIDISettings[] =
    u"<name>MIDI settings</name> let you move parameters from MIDI controllers and notes, and choose a controller that "
    u"switches between presets, which is especially useful for live performances.";
inline constexpr char16_t kControllersPanel[] =
    u"<name>Controllers panel</name> connects MIDI controllers with parameters. Click a row in the list to edit it. "
    u"Its box enables or disables it.";
inline constexpr char16_t kParameterButton[] =
    u"<name>Parameter button</name> shows which parameter is controlled. Click it to choose another one.";
inline constexpr char16_t kLearn[] =
    u"<name>Learn</name> waits for the next controller or note that you play, and chooses it.";
inline constexpr char16_t kChannel[] = u"<name>Channel</name> defines the MIDI channel to which the plugin listens.";
inline constexpr char16_t kController[] =
    u"<name>Controller</name> defines the source: a MIDI controller, aftertouch, pitch-bend or the velocity of notes.";
inline constexpr char16_t kValue[] =
    u"<name>Value</name> defines the value around which or from which the parameter moves.";
inline constexpr char16_t kMaxValue[] =
    u"<name>Max value</name> defines the other end in <reference>interval mode</reference>.";
inline constexpr char16_t kDepth[] =
    u"<name>Depth</name> defines how far the parameter moves, as a part of its whole range.";
inline constexpr char16_t kInvert[] =
    u"<name>Invert</name> turns the direction round, so that the minimum becomes the maximum.";
inline constexpr char16_t kNotesPanel[] = u"<name>Notes panel</name> lets you control parameters using MIDI keys.";
inline constexpr char16_t kNote[] =
    u"<name>Note</name> defines the key that controls the parameter. Linear and logarithmic mode react to all keys "
    u"instead.";
inline constexpr char16_t kMode[] =
    u"<name>Mode</name> defines what the keys do. In <value>linear</value> and <value>logarithmic</value> mode the "
    u"parameter follows the frequency of the played note. Logarithmic suits parameters that are frequencies "
    u"themselves. <value>On/Off</value> sets the maximum while the note is held, and the minimum when it ends. "
    u"<value>Switch</value> changes between both each time the note is played. The modes for <value>all "
    u"octaves</value> react to the note in any octave, to every C, for example.";
inline constexpr char16_t kMinValue[] = u"<name>Min value</name> defines the lowest value that the parameter gets.";
inline constexpr char16_t kNoteMaxValue[] =
    u"<name>Max value</name> defines the highest value that the parameter gets.";
inline constexpr char16_t kPresetSwitchTriggerPanel[] =
    u"<name>Preset switch trigger panel</name> lets you select a MIDI controller that switches presets, like the "
    u"arrows beside the Presets button. Below 33% it loads the previous preset, above 66% the next one.";

}  // namespace ControllerHelp
