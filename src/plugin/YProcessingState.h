#pragma once

#include <array>

#include "core/YRelaxed.h"

// How an effect goes over to new settings, in samples: frame by frame, until the last old one has ended.
struct YTransition {
    int start = 0;   // until the first new frame begins
    int hop = 0;     // from one to the next
    int length = 0;  // of each; 0: at once
};

// What the plug-in object and its effect tell each other around a block.
struct YProcessingState {
    std::array<YRelaxed<double>, 8> channelGains{1.0, 1.0, 1.0, 1.0, 1.0, 1.0, 1.0, 1.0};  // for the reduction meter
    YRelaxed<double> outputGain = 1.0;  // by which the output of the effect is heard louder or quieter
    int version = 0;                    // of the state that is being loaded
    YRelaxed<bool> midSide = false;     // the channels carry middle and side
    YRelaxed<bool> editorOpen = false;
};
