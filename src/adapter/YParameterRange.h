#pragma once

#include "io/YXMLArchive.h"

// How the positions that a source can reach lie around the value of a range.
enum class YRangeMode { UpAndDown, FullRange, UpOnly, DownOnly, Interval };
template <>
struct YEnumTable<YRangeMode> {
    static constexpr std::u16string_view names[] = {u"Up and down", u"Full range", u"Up only", u"Down only",
                                                    u"Interval"};
    static constexpr YRangeMode fallback = YRangeMode::UpAndDown;
};

// The part of a parameter's range that a multiparameter or a MIDI controller moves it through.
struct YParameterRange {
    double value = 0.5;     // the centre, or where an interval starts
    double maxValue = 0.5;  // where an interval ends
    double width = 1;       // of all modes but the interval
    YRangeMode mode = YRangeMode::UpAndDown;

    double GetPosition(double source) const;  // both from 0 to 1
};

// Documents hold the mode's number.
void YSerializeRangeMode(YXMLArchive& archive, YRangeMode& mode, YRangeMode missing);
