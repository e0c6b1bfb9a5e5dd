/*
 * Turns played notes into values between the two ends of a record. In the modes that follow the
 * frequency GetFrequencyValue places the pitch within a fixed span; in the others GetSwitchedValue
 * picks one end, or nothing when the event doesn't matter.
 */
#include "adapter/YNoteControllerRecord.h"

#include <cmath>

double YNoteControllerRecord::GetFrequencyValue(int playedNote, double bend) const {
    constexpr double kLowest = 20;  // Hz
    constexpr double kHighest = 20000;
    // Note 57 gives 440 Hz and each 12 notes double it, so 69 gives 880. For 440 Hz the share is
    // about 0.45 logarithmically, but 0.02 linearly.
    const double frequency = 440 * std::exp2((playedNote + bend - 57) / 12);
    const double share = mode == YNoteControllerMode::Logarithmic
                             ? std::log(frequency / kLowest) / std::log(kHighest / kLowest)
                             : (frequency - kLowest) / (kHighest - kLowest);
    return value.value + share * (maxValue.value - value.value);
}

bool YNoteControllerRecord::IsNote(int playedNote) const {
    // Notes 48 and 60 both leave 0, so they match across octaves.
    const bool allOctaves =
        mode == YNoteControllerMode::OnOffAllOctaves || mode == YNoteControllerMode::SwitchAllOctaves;
    return allOctaves ? playedNote % 12 == note % 12 : playedNote == note;
}

std::optional<double> YNoteControllerRecord::GetSwitchedValue(const YMIDINoteEvent& event, double present) const {
    if (FollowsFrequency() || !IsNote(event.note))
        return {};
    const bool follows = mode == YNoteControllerMode::OnOff || mode == YNoteControllerMode::OnOffAllOctaves;
    // Switching modes change at the press only; reacting to the release would undo it.
    if (!follows && !event.isOn)
        return {};
    // The nearer end counts, since the parameter may stand between: with ends 0 and 1, 0.3 goes to
    // 1. A tie goes to the value.
    const bool standsAtValue = std::abs(present - value.value) < std::abs(present - maxValue.value);
    const bool turnsOn = follows ? event.isOn : standsAtValue;
    return (turnsOn ? maxValue : value).value;
}

void YNoteControllerRecord::Serialize(YXMLArchive& archive) {
    archive.Value(u"Enabled", enabled.value, 0);
    archive.ValueAlways(u"ParameterName", targetName, {});
    YNoteControllerMode plainMode = mode;
    archive.ValueAlways(u"Mode", plainMode, YNoteControllerMode::Logarithmic);
    // When loading, this older attribute overrides the mode just read.
    if (const YString* old = archive.IsSaving() ? nullptr : archive.GetItem().FindAttribute(u"Logarithmic"))
        plainMode = old->ToInt64() != 0 ? YNoteControllerMode::Logarithmic : YNoteControllerMode::Linear;
    mode = plainMode;
    archive.Value(u"Channel", channel, 0);
    archive.Value(u"Note", note, 48);
    archive.Value(u"Value", value.value, 0);
    archive.Value(u"MaxValue", maxValue.value, 1);
}
