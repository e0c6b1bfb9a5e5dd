#pragma once

#include <array>

#include "core/YRelaxed.h"

// What the plug-in object and its effect tell each other around a block.
struct YProcessingState {
    std::array<YRelaxed<double>, 8> channelGains{1.0, 1.0, 1.0, 1.0, 1.0, 1.0, 1.0, 1.0};  // for the reduction meter
    YRelaxed<double> outputGain = 1.0;  // by which the output of the effect is heard louder or quieter
    int version = 0;                    // of the state that is being loaded
    YRelaxed<bool> midSide = false;     // the channels carry middle and side
    YRelaxed<bool> editorOpen = false;
};
