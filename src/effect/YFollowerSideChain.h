#pragma once

#include "effect/YEqualizerProcessor.h"

// How a follower of samples would prepare its side chain. The effect follows bands and has no use for it: these
// settings are only kept for the documents that hold them.
struct YFollowerSideChain {
    void Serialize(YXMLArchive& archive);

    double linkChannels = 1;
    bool play = false;
    bool secondaryChannel = false;
    bool enabled = false;
    bool psychoAcousticPrefiltering = false;
    bool threePhaseFiltering = false;
    bool equalizerEnabled = false;
    YEqualizerProcessor equalizer;
};
