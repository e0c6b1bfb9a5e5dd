#pragma once

#include <optional>

#include "plugin/YMIDIProcessor.h"

// Where a host's song stands, in whichever format it says so. Positions are quarter notes. What the host doesn't know
// is missing.
struct YSongPosition {
    struct YLoop {
        double start = -1;  // -1: no loop
        double end = -1;

        static YLoop Between(double start, double end) { return end > start ? YLoop{start, end} : YLoop{}; }
    };

    std::optional<double> position;
    std::optional<double> tempo;
    std::optional<double> barStart;
    std::optional<int> numerator;
    std::optional<int> denominator;
    std::optional<YLoop> loop;
    std::optional<bool> isPlaying;

    // Missing values, and those that can't be true, leave what was known before.
    void ApplyTo(YMIDIState& transport) const;
};
