#pragma once

#include <array>
#include <span>

#include "signal/YAudioFilters.h"
#include "signal/YIIRFilterState.h"

// Filter sections that follow one another. One cascade serves many channels, each with states of its own.
template <int Capacity>
class YIIRCascade {
public:
    std::span<const YAudioFilters::Filter> GetSections() const { return {sections_.data(), count_}; }

    // `out` may be `in`. Without sections `out` is left untouched.
    void Process(std::span<YIIRFilterState> states, std::span<const float> in, std::span<float> out) const {
        for (size_t i = 0; i < count_; i++) {
            states[i].Process(sections_[i], in, out);
            in = out;
        }
    }

    double GetMagnitude(double frequency, double sampleRate) const {
        double magnitude = 1;
        for (const YAudioFilters::Filter& section : GetSections())
            magnitude *= section.GetMagnitude(frequency, sampleRate);
        return magnitude;
    }

protected:
    std::array<YAudioFilters::Filter, Capacity> sections_;
    size_t count_ = 0;
};

// Steep cuts: slope 1..10 is that many sections of 12 dB per octave each.
class YIIRCascadeLarge : public YIIRCascade<10> {
public:
    void DesignButterworth(YAudioFilters::FilterType type, double frequency, double sampleRate, int slope);
    // Slope 0 is a single section of 6 dB per octave.
    void DesignLowCut(double frequency, double sampleRate, int slope);
    void DesignHighCut(double frequency, double sampleRate, int slope);

private:
    void DesignCut(YAudioFilters::FilterType gentle, YAudioFilters::FilterType steep, double frequency,
                   double sampleRate, int slope);
};

// Weighs frequencies as loudness meters do.
class YIIRCascadeSmall : public YIIRCascade<2> {
public:
    void DesignWeighting(double sampleRate);
};
