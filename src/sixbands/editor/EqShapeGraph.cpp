/*
 * Prepare copies all sections and the sample rate in one read, so that GetValue can be asked for
 * many frequencies without going back to the equalizer; before the first Prepare the curve is
 * flat.
 */
#include "sixbands/editor/EqShapeGraph.h"

#include <cmath>

void YEqualizerBase::EqShapeGraph::Prepare(double) {
    sections_.clear();
    equalizer_.Read([this](const YEqualizerProcessor& equalizer) {
        const auto add = [this](std::span<const YAudioFilters::Filter> sections) {
            sections_.insert(sections_.end(), sections.begin(), sections.end());
        };
        add(equalizer.GetSections());
        for (const YIIRCascadeLarge* cut : {equalizer.GetLowCut(), equalizer.GetHighCut()})
            if (cut)
                add(cut->GetSections());
        sampleRate_ = equalizer.GetSampleRate();
    });
}

double YEqualizerBase::EqShapeGraph::GetValue(double logFrequency) const {
    const double frequency = std::pow(10, logFrequency);
    double magnitude = 1;
    // The sections follow one another, so their factors multiply: two of 0.5 give 0.25, about -12
    // dB. Without sections the result is 0 dB.
    for (const YAudioFilters::Filter& section : sections_)
        magnitude *= section.GetMagnitude(frequency, sampleRate_);
    return 20 * std::log10(magnitude);
}
