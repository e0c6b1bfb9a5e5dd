#pragma once

#include "graphs/editor/YGraph.h"
#include "sixbands/editor/YSharedEqualizer.h"

// The response of a whole equalizer, bands and cuts together, over the logarithm of the frequency.
class YEqualizerBase::EqShapeGraph : public YGraph {
public:
    explicit EqShapeGraph(const YSharedEqualizer& equalizer) : equalizer_(equalizer) {}

    void Prepare(double widthOfPixel = 0);       // takes the filters as they are now
    double GetValue(double logFrequency) const;  // dB

    YGraphRanges GetRanges() const override { return equalizer_.GetRanges(); }

private:
    const YSharedEqualizer& equalizer_;
    std::vector<YAudioFilters::Filter> sections_;
    double sampleRate_ = 0;
};
