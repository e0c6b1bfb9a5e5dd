#pragma once

#include <array>

#include "graphs/YPullPointList.h"
#include "signal/YAudioFilters.h"

// One band of an equalizer. x is the decimal logarithm of its frequency, y its gain in dB.
struct YBandPoint : YPullPoint {
    static constexpr int kHarmonics = 16;

    double GetFrequency() const;
    // The width spreads Q from 20 (narrow) to 0.05 over 0 to 1, so that a knob feels even.
    static double ToQ(double width);
    static double ToWidth(double q);

    // What counts in filters of its type.
    bool HasGain() const { return type <= YAudioFilters::FilterType::HighShelf; }
    bool HasWidth() const;
    bool HasOrder() const;
    void ResetShape();  // everything but place, gain and whether it is on
    void Serialize(YXMLArchive& archive);

    double width = ToWidth(0.7071067811865476);
    YAudioFilters::FilterType type = YAudioFilters::FilterType::Peak;
    int order = 0;  // so many more equal sections, for types without gain; up to 9
    bool left = true;
    bool right = true;

    // Copies of a band with gain at higher frequencies.
    double harmonicDepth = 0;  // gain of each one, as a share of the one before; -1 to 1
    int harmonicCount = kHarmonics;
    double harmonicSemitones = 12;  // from one to the next; 1 to 48
    bool linearHarmonics = false;   // at 2, 3, 4 … times the frequency instead of 2, 4, 8 …
    std::array<bool, kHarmonics> harmonicsOn;

    YBandPoint() { harmonicsOn.fill(true); }
};
