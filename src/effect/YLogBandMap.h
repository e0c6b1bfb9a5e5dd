#pragma once

#include <span>
#include <vector>

// Divides the spectrum from 20 Hz to 20 kHz into bands that are equally wide to the ear, whatever the size of the FFT.
class YLogBandMap {
public:
    static constexpr int kBands = 1024;
    static constexpr double kMinFrequency = 20;
    static constexpr double kMaxFrequency = 20000;

    YLogBandMap();
    void Configure(int fftSize, double sampleRate);  // no allocation

    // Bands that lie closer than the FFT's bins are interpolated between two of them, the others are means.
    // The spectrum is packed as YFFTEngine tells; scale multiplies its magnitudes.
    void Measure(std::span<const float> spectrum, float scale, std::span<float> bands);
    // Gives every value of a packed spectrum the gain of its band. The first two, 0 Hz and half the rate, take that of
    // their neighbours.
    void SpreadToBins(std::span<const float> bands, std::span<float> bins) const;

private:
    std::vector<float> frequencies_;  // centres, in Hz
    std::vector<float> positions_;    // centres, in bins
    std::vector<float> magnitudes_;
    std::vector<float> logarithms_;  // of the magnitudes that are interpolated
    std::vector<int> lowerBins_;     // of each interpolated band …
    std::vector<float> fractions_;   // … and how far it is from there to the next bin
    std::vector<int> edges_;         // first packed index of the next band
    int interpolated_ = 0;           // so many bands from the lowest on
    int measured_ = 0;               // bands from here on lie above half the sample rate
    int fftSize_ = 0;
    double sampleRate_ = 0;
};
