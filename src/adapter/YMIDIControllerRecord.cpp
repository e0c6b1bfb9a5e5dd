/*
 * Turns a source's value into a parameter position through the record's range, and resets or
 * stores the record, whose target is stored by name and not by index.
 */
#include "adapter/YMIDIControllerRecord.h"

double YMIDIControllerRecord::GetPosition(double sourceValue) const {
    const YParameterRange mapping{value.value, maxValue.value, range.value, rangeMode};
    // An inverted source is turned round before the range is applied: 0.25 enters the mapping as
    // 0.75, and value and maxValue stay as they are.
    return mapping.GetPosition(invert.IsOn() ? 1 - sourceValue : sourceValue);
}

void YMIDIControllerRecord::SetTarget(const YString& name, int index) {
    targetName = name;
    target = index;
    value.value = 0;
    maxValue.value = 1;
    rangeMode = YRangeMode::Interval;
}

void YMIDIControllerRecord::Serialize(YXMLArchive& archive) {
    archive.Value(u"Enabled", enabled.value, 0);
    archive.ValueAlways(u"ParameterName", targetName, {});
    archive.Value(u"Value", value.value, 0);
    archive.Value(u"MaxValue", maxValue.value, 0);
    archive.Value(u"Range", range.value, 1);
    archive.Value(u"Channel", channel, 0);
    archive.Value(u"Controller", source, 1);
    YRangeMode mode = rangeMode;
    YSerializeRangeMode(archive, mode, YRangeMode::UpOnly);
    rangeMode = mode;
    archive.Value(u"Invert", invert.value, 0);
}
