#pragma once

#include <array>
#include <optional>

#include "sixbands/YEqualizerProcessor.h"

// How a follower of samples would prepare its side chain. The effect follows bands and has no use for it: the settings
// are kept for the documents that hold them, and no sound goes through the filters.
struct YFollowerSideChain {
    void SetRate(double sampleRate);  // designs the equalizer and what doesn't depend on a setting
    void SetFilters(double rate);     // the two cuts
    void Serialize(YXMLArchive& archive);

    double linkChannels = 1;
    bool play = false;
    bool secondaryChannel = false;
    bool enabled = false;
    bool psychoAcousticPrefiltering = false;
    bool threePhaseFiltering = false;
    bool equalizerEnabled = false;
    YEqualizerProcessor equalizer;

    double minFrequency = 20;  // Hz
    double maxFrequency = 20000;
    double lowPassQ = 0.707;
    double highPassQ = 0.5;

    using Filter = YAudioFilters::Filter;
    std::optional<Filter> lowPass;  // nothing while the side chain reaches to the end of what can be heard
    std::optional<Filter> highPass;
    std::array<Filter, 4> bandFilters;
    std::array<std::array<Filter, 4>, 2> allPasses;  // two chains that only move phases
};
