/*
 * Maps a source position from 0 to 1 into the part of a parameter's range that the mode lays
 * around its value, and stores that mode as a number.
 */
#include "adapter/YParameterRange.h"

#include <algorithm>

double YParameterRange::GetPosition(double source) const {
    const double half = width / 2;
    const double swing = 2 * source - 1;
    switch (mode) {
        case YRangeMode::UpAndDown:  // as far as there is room on both sides
            // With value 0.8 and width 1 the smallest of 0.5, 0.8 and 0.2 counts, so the source
            // reaches 0.6 to 1.
            return value + swing * std::min({half, value, 1 - value});
        case YRangeMode::FullRange:  // the centre gives way instead
            // With value 0.9 and width 0.5 the centre moves to 0.75, so the source reaches 0.5 to
            // 1.
            return std::max(half, std::min(value, 1 - half)) + swing * half;
        case YRangeMode::UpOnly:
            return value + source * std::min(width, 1 - value);
        case YRangeMode::DownOnly:
            return value - source * std::min(width, value);
        default:
            return value + source * (maxValue - value);
    }
}

void YSerializeRangeMode(YXMLArchive& archive, YRangeMode& mode, YRangeMode missing) {
    int number = static_cast<int>(mode);
    archive.ValueAlways(u"FullRange", number, static_cast<int>(missing));
    // A number without a mode must not reach the switch above.
    mode = number >= 0 && number < YEnumCount<YRangeMode> ? static_cast<YRangeMode>(number) : missing;
}
