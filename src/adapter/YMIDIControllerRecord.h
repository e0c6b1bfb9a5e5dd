#pragma once

#include "adapter/YParameterRange.h"
#include "plugin/YParameterInfo.h"

// Lets a MIDI controller, or another source that YMIDIControllers numbers, move a parameter.
class YMIDIControllerRecord {
public:
    bool Hears(int playedChannel, int playedSource) const {
        return enabled.IsOn() && (channel == 0 || channel == playedChannel) && source == playedSource;
    }
    double GetPosition(double sourceValue) const;    // both from 0 to 1
    void SetTarget(const YString& name, int index);  // over its whole range
    void Serialize(YXMLArchive& archive);

    YParameterInfo enabled;  // the host shows this and what follows
    YParameterInfo value;
    YParameterInfo maxValue;
    YParameterInfo range;
    YParameterInfo invert;
    YRelaxed<YRangeMode> rangeMode = YRangeMode::Interval;
    YRelaxed<int> channel = 0;  // 1 to 16; 0: any
    YRelaxed<int> source = 1;
    YRelaxed<int> target = 0;  // in the host's list; -1: none
    YString targetName;        // the parameter's ID
};
