#pragma once

#include <span>
#include <vector>

// The modified Bessel function of the first kind and order zero.
double YBesselI0(double x);

// A table that fades a frame in and out, so that its spectrum is clean.
class YSignalWindow {
public:
    enum class Type { Rectangular, Hamming, Hann, Blackman, Sine, Sinc, Triangular, Gaussian, Kaiser };

    // Complementary: any value and the one half a window later sum to 1. Size is 3 at least.
    void Build(int size, Type type, bool complementary = false);

    // The Hann window of that size that the whole process shares. It is built by the first who asks; afterwards any
    // thread gets it without waiting. Size is a power of two up to 32768.
    static const YSignalWindow& GetHann(int size, bool complementary = false);

    std::span<const float> GetValues() const { return values_; }
    int GetSize() const { return static_cast<int>(values_.size()); }
    float GetSum() const { return sum_; }
    float GetEnergy() const { return energy_; }  // sum of the squares

    double kaiserAttenuation = 170;  // stop band of the Kaiser type, dB

private:
    std::vector<float> values_;
    float sum_ = 0;
    float energy_ = 0;
};
