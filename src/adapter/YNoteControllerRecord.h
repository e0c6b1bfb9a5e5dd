#pragma once

#include "io/YXMLArchive.h"
#include "plugin/YMIDIProcessorBase.h"
#include "plugin/YParameterInfo.h"

// The first two follow the note's frequency, the others one note, or that note of each octave.
enum class YNoteControllerMode { Linear, Logarithmic, OnOff, OnOffAllOctaves, Switch, SwitchAllOctaves };
template <>
struct YEnumTable<YNoteControllerMode> {
    static constexpr std::u16string_view names[] = {
        u"Linear", u"Logarithmic", u"On/Off", u"On/Off (all octaves)", u"Switch", u"Switch (all octaves)"};
    static constexpr YNoteControllerMode fallback = YNoteControllerMode::Linear;
};

// Lets MIDI notes move a parameter.
class YNoteControllerRecord {
public:
    bool Hears(int playedChannel) const { return enabled.IsOn() && (channel == 0 || channel == playedChannel); }
    bool FollowsFrequency() const {
        return mode == YNoteControllerMode::Linear || mode == YNoteControllerMode::Logarithmic;
    }
    double GetFrequencyValue(int playedNote, double bend) const;  // may lie outside of 0 to 1
    // Where a note sends the parameter from its present position; nothing when it leaves it there.
    std::optional<double> GetSwitchedValue(const YMIDINoteEvent& event, double present) const;
    void Serialize(YXMLArchive& archive);

    YParameterInfo enabled;  // the host shows this and the next two
    YParameterInfo value;    // for the lowest frequency, or off
    YParameterInfo maxValue;
    YRelaxed<YNoteControllerMode> mode = YNoteControllerMode::Logarithmic;
    YRelaxed<int> channel = 0;  // 1 to 16; 0: any
    YRelaxed<int> note = 48;
    YRelaxed<int> target = 0;  // in the host's list; -1: none
    YString targetName;        // the parameter's ID

private:
    bool IsNote(int playedNote) const;
};
