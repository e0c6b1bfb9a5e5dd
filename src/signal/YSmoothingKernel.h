#pragma once

#include <span>
#include <vector>

#include "signal/YFFTEngine.h"

// Smooths an array along its index with a bell curve that reaches `radius` positions to each side.
class YSmoothingKernel {
public:
    YSmoothingKernel() { SetRadius(1); }

    // Makes room for any radius and count up to these, so that nothing below allocates.
    void Reserve(int largestRadius, int largestCount);
    void Release();  // gives the memory back; the next use takes it again

    void SetRadius(double radius);
    int GetRadius() const { return radius_; }  // rounded up to whole positions, at least 1

    // The ends are continued with the first and the last value. `out` may be `in`. Without allowFFT wide kernels
    // take much longer.
    void Apply(std::span<float> out, std::span<const float> in, bool allowFFT = true);
    // The same for one cycle of a wave: what leaves at one end comes in at the other.
    void ApplyCircular(std::span<float> out, std::span<const float> in, bool allowFFT = true);

private:
    void BuildSpectrum(int size);
    std::span<float> GetPaddedBuffer(size_t count, bool useFFT);
    void Convolve(std::span<float> out, bool useFFT);

    int radius_ = 0;
    double width_ = 0;           // the radius as it was given
    std::vector<float> taps_;    // 2 * radius + 1 values whose sum is 1
    std::vector<float> padded_;  // input of the direct form; the FFT form uses the engine's
    YFFTEngine engine_;
    std::vector<float> spectrum_;  // of the taps
    int spectrumSize_ = 0;         // 0: the radius has changed since
};
