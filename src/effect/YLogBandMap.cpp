/*
 * Converts between FFT bins and logarithmically spaced bands. Configure places the band centres
 * among the bins and splits the bands into an interpolated, an averaged and a silent range;
 * Measure and SpreadToBins rely on these tables, so it has to run before them. Measure also
 * overwrites shared work buffers.
 */
#include "effect/YLogBandMap.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "signal/YVectorClones.h"
#include "signal/YVectorMath.h"

namespace {

// Sizes the work buffers once; a larger FFT would make Measure write past their end.
constexpr int kLargestFFT = 32768;

QUELLFORM_VECTOR_CLONES
void ComputeMagnitudes(float* magnitudes, const float* spectrum, float scale, int count) {
    for (int i = 0; i < count; i++) {
        const float real = spectrum[2 * i];
        const float imaginary = spectrum[2 * i + 1];
        magnitudes[i] = std::sqrt(real * real + imaginary * imaginary) * scale;
    }
}

// Linear between logarithms: halfway between magnitudes 1 and 4 lies 2, not 2.5.
QUELLFORM_VECTOR_CLONES
void Interpolate(float* bands, const float* logarithms, const int* lowerBins, const float* fractions, int count) {
    for (int i = 0; i < count; i++) {
        const float lower = logarithms[lowerBins[i]];
        const float upper = logarithms[lowerBins[i] + 1];
        bands[i] = YVectorExp(lower + (upper - lower) * fractions[i]);
    }
}

QUELLFORM_VECTOR_CLONES
void ComputeLogarithms(float* logarithms, const float* values, int count) {
    for (int i = 0; i < count; i++)
        logarithms[i] = YVectorLog(values[i]);
}

}  // namespace

YLogBandMap::YLogBandMap()
    : frequencies_(kBands),
      positions_(kBands),
      magnitudes_(kLargestFFT / 2),
      logarithms_(kLargestFFT / 2),
      lowerBins_(kBands),
      fractions_(kBands),
      edges_(kBands) {
    const double decades = std::log10(kMaxFrequency / kMinFrequency);
    for (int i = 0; i < kBands; i++)
        frequencies_[i] = static_cast<float>(kMinFrequency * std::pow(10, (i + 0.5) * decades / kBands));
}

void YLogBandMap::Configure(int fftSize, double sampleRate) {
    if (fftSize == fftSize_ && sampleRate == sampleRate_)
        return;
    fftSize_ = fftSize;
    sampleRate_ = sampleRate;
    // Just below half the rate, so bands above it all share one position inside the spectrum.
    const double highest = (sampleRate - 2) / 2;
    for (int i = 0; i < kBands; i++)
        positions_[i] = static_cast<float>(fftSize / sampleRate * std::min<double>(highest, frequencies_[i]));

    // Neighbouring centres differ by about 0.68 %, so they move more than one bin apart near bin
    // 149, whatever the FFT size.
    interpolated_ = 1;
    while (interpolated_ < kBands && positions_[interpolated_] - 1 <= positions_[interpolated_ - 1])
        interpolated_++;
    for (int i = 0; i < interpolated_; i++) {
        // The upper neighbour must exist. With 256 points, position 127.5 takes bin 126 and
        // fraction 1.5, which extends the line.
        lowerBins_[i] = std::min(static_cast<int>(positions_[i]), fftSize / 2 - 2);
        fractions_[i] = positions_[i] - static_cast<float>(lowerBins_[i]);
    }
    // Stops where positions repeat, so each averaged band has at least one bin to divide by.
    measured_ = interpolated_;
    while (measured_<kBands&& static_cast<int>(positions_[measured_])> static_cast<int>(positions_[measured_ - 1]))
        measured_++;

    // Doubled because a bin takes two values: position 10.6 rounds to bin 11, edge 22.
    for (int i = 0; i < kBands - 1; i++)
        edges_[i] = 2 * static_cast<int>(std::floor(positions_[i] + 0.5f));
    edges_[kBands - 1] = fftSize;
}

void YLogBandMap::Measure(std::span<const float> spectrum, float scale, std::span<float> bands) {
    const int bins = std::min(static_cast<int>(positions_[kBands - 1]) + 2, fftSize_ / 2);
    ComputeMagnitudes(magnitudes_.data(), spectrum.data(), scale, bins);
    ComputeLogarithms(logarithms_.data(), magnitudes_.data(), lowerBins_[interpolated_ - 1] + 2);
    Interpolate(bands.data(), logarithms_.data(), lowerBins_.data(), fractions_.data(), interpolated_);

    // Positions 300.4 and 302.4 average bins 300 and 301; the next band starts at 302.
    for (int i = interpolated_; i < measured_; i++) {
        const auto from = magnitudes_.begin() + static_cast<int>(positions_[i - 1]);
        const auto to = magnitudes_.begin() + static_cast<int>(positions_[i]);
        bands[i] = std::accumulate(from, to, 0.0f) / static_cast<float>(to - from);
    }
    std::ranges::fill(bands.subspan(measured_), 0.0f);
}

void YLogBandMap::SpreadToBins(std::span<const float> bands, std::span<float> bins) const {
    // Carries on from band to band, so a band whose edge isn't beyond it fills nothing.
    int done = 2;
    for (int i = 0; i < kBands; i++) {
        for (; done < edges_[i]; done++)
            bins[done] = bands[i];
    }
    // Only after the loop, which fills bins[2].
    bins[0] = bins[2];
    bins[1] = bands[kBands - 1];
}
