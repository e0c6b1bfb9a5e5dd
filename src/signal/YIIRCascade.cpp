/*
 * Fills a cascade's sections and sets count_, which decides how many of them Process and
 * GetMagnitude use.
 */
#include "signal/YIIRCascade.h"

#include <cmath>
#include <numbers>

using YAudioFilters::FilterType;

void YIIRCascadeLarge::DesignButterworth(FilterType type, double frequency, double sampleRate, int slope) {
    count_ = slope;
    for (int i = 0; i < slope; i++) {
        // Each section gets the Q of one pole pair of a Butterworth filter of order 2 * slope:
        // slope 1 gives 0.707, slope 2 gives 1.307 and 0.541. Slope must not exceed the capacity
        // of 10.
        const double q = 1 / (2 * std::sin((2 * i + 1) * std::numbers::pi / (4 * slope)));
        sections_[i].Design(type, 0, frequency, sampleRate, q);
    }
}

void YIIRCascadeLarge::DesignLowCut(double frequency, double sampleRate, int slope) {
    DesignCut(FilterType::HighPass6, FilterType::HighPass, frequency, sampleRate, slope);
}

void YIIRCascadeLarge::DesignHighCut(double frequency, double sampleRate, int slope) {
    DesignCut(FilterType::LowPass6, FilterType::LowPass, frequency, sampleRate, slope);
}

void YIIRCascadeLarge::DesignCut(FilterType gentle, FilterType steep, double frequency, double sampleRate, int slope) {
    if (slope > 0)
        return DesignButterworth(steep, frequency, sampleRate, slope);
    sections_[0].Design(gentle, 0, frequency, sampleRate, std::numbers::sqrt2 / 2);
    count_ = 1;
}

void YIIRCascadeSmall::DesignWeighting(double sampleRate) {
    sections_[0].Design(FilterType::HighShelf, 4.0, 1501.5, sampleRate, 0.7072);
    sections_[1].Design(FilterType::HighPass, 0, 38.05, sampleRate, 0.5);
    // A factor of about 1.005; on one section it counts for the whole cascade, as they follow one
    // another.
    sections_[1].ScaleOutput(std::pow(10, 0.00216));
    count_ = 2;
}
