#pragma once

#include "io/YUnit.h"

// Units that only parameters have.
struct YParameterUnits {
    static const YUnit GainDecibels;    // the value counts in decibels: "+1.50 dB"
    static const YUnit TimeOrPeak;      // seconds, "Peak" for next to nothing
    static const YUnit TimeOrDisabled;  // seconds, "Disabled" for next to nothing
};
