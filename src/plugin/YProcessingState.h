#pragma once

#include <array>

#include "core/YRelaxed.h"

// How far an effect has gone over to new settings, in samples: frame by frame, until the last old one has ended. While
// both are heard, gap and hops are above 0, or adding up the frames would never end.
struct YTransition {
    double place = 0;   // since the first new one began to be heard; less than 0 before
    double gap = 0;     // from the last old one to the first new one
    double oldHop = 0;  // from one old frame to the next, before the last one
    double hop = 0;     // from one new frame to the next
    double length = 0;  // of each; 0: nothing of the old ones is heard
};

// What the plug-in object and its effect tell each other around a block.
struct YProcessingState {
    std::array<YRelaxed<double>, 8> channelGains{1.0, 1.0, 1.0, 1.0, 1.0, 1.0, 1.0, 1.0};  // for the reduction meter
    YRelaxed<double> outputGain = 1.0;  // by which the output of the effect is heard louder or quieter
    int version = 0;                    // of the state that is being loaded
    YRelaxed<bool> midSide = false;     // the channels carry middle and side
    YRelaxed<bool> editorOpen = false;
};
