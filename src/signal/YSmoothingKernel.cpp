/*
 * Smooths a row of values with a bell-shaped kernel whose taps sum to 1. SetRadius makes the taps;
 * Apply and ApplyCircular extend the input by a radius at both ends, and Convolve works on that
 * copy, directly or through the transform. The kernel's spectrum is kept until radius or transform
 * size changes.
 */
#include "signal/YSmoothingKernel.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "signal/YVectorFloats.h"

static constexpr int kLargestDirectRadius = 30;  // wider kernels are faster as a product of spectra

static int GetTransformSize(int count, int radius) {
    // Room for the input and a radius at each end: 1000 values with radius 40 need 1080, so the
    // size is 2048.
    return static_cast<int>(std::bit_ceil(static_cast<unsigned>(count + 2 * radius)));
}

void YSmoothingKernel::Reserve(int largestRadius, int largestCount) {
    taps_.reserve(2 * largestRadius + 1);
    padded_.reserve(largestCount + 2 * kLargestDirectRadius);
    const int largestSize = GetTransformSize(largestCount, largestRadius);
    spectrum_.reserve(largestSize);
    for (int size = GetTransformSize(largestCount, kLargestDirectRadius + 1); size <= largestSize; size *= 2)
        engine_.Reserve(size);
}

void YSmoothingKernel::Release() {
    // Saved first, because the assignment below replaces the width along with the buffers.
    const double width = width_;
    *this = YSmoothingKernel();
    SetRadius(width);
}

void YSmoothingKernel::SetRadius(double radius) {
    if (radius == width_)
        return;
    width_ = radius;
    radius_ = std::max(1, static_cast<int>(std::ceil(radius)));
    // The stored spectrum belongs to the old taps; 0 makes the next transform build it again.
    spectrumSize_ = 0;

    taps_.resize(2 * radius_ + 1);
    double sum = 0;
    for (int i = -radius_; i <= radius_; i++) {
        // The curve has fallen to exp(-4) at the radius. Radius 2 gives 0.018, 0.368, 1, 0.368,
        // 0.018 before scaling. The centre is set apart because radius 0 would divide 0 by 0; its
        // other taps become 0, so the input passes unchanged.
        const double distance = i == 0 ? 0 : 2 * i / radius;
        taps_[radius_ + i] = static_cast<float>(std::exp(-distance * distance));
        sum += taps_[radius_ + i];
    }
    YScaleFloats(taps_, static_cast<float>(1 / sum));
}

void YSmoothingKernel::Apply(std::span<float> out, std::span<const float> in, bool allowFFT) {
    if (in.empty())
        return;
    const bool useFFT = allowFFT && radius_ > kLargestDirectRadius;
    const std::span<float> padded = GetPaddedBuffer(in.size(), useFFT);
    const auto body = padded.begin() + radius_;
    std::fill(padded.begin(), body, in.front());
    // The last value also fills what the transform has behind the padding. The input is copied
    // completely before Convolve writes, so `out` may be `in`.
    std::fill(std::ranges::copy(in, body).out, padded.end(), in.back());
    Convolve(out, useFFT);
}

void YSmoothingKernel::ApplyCircular(std::span<float> out, std::span<const float> in, bool allowFFT) {
    if (in.empty())
        return;
    const bool useFFT = allowFFT && radius_ > kLargestDirectRadius;
    const std::span<float> padded = GetPaddedBuffer(in.size(), useFFT);
    // Begins a radius before the input, wrapped around as often as needed: with 5 values and
    // radius 12 that is index 3.
    size_t position = (in.size() - radius_ % in.size()) % in.size();
    for (float& value : padded) {
        value = in[position];
        position = position + 1 < in.size() ? position + 1 : 0;
    }
    Convolve(out, useFFT);
}

// The input with room for a radius at both ends, and whatever the transform needs behind it.
std::span<float> YSmoothingKernel::GetPaddedBuffer(size_t count, bool useFFT) {
    if (!useFFT) {
        padded_.resize(count + 2 * radius_);
        return padded_;
    }
    const int size = GetTransformSize(static_cast<int>(count), radius_);
    engine_.SetSize(size);
    // Must happen before the caller fills the samples, as BuildSpectrum uses the same buffer for
    // the taps.
    if (size != spectrumSize_)
        BuildSpectrum(size);
    return engine_.GetSamples();
}

void YSmoothingKernel::BuildSpectrum(int size) {
    const std::span<float> samples = engine_.GetSamples();
    std::fill(std::ranges::copy(taps_, samples.begin()).out, samples.end(), 0.0f);
    engine_.Forward();
    spectrum_.resize(size);
    YVectorMulScalar(spectrum_, engine_.GetSpectrum(), 1.0f / size);  // makes up for the transforms
    spectrumSize_ = size;
}

void YSmoothingKernel::Convolve(std::span<float> out, bool useFFT) {
    if (useFFT) {
        engine_.Forward();
        YMultiplySpectra(engine_.GetSpectrum(), spectrum_);
        engine_.Inverse();
        // The transform wraps the tail of the convolution around into the first 2 * radius_
        // values, so the result is read from behind them. As the taps are symmetric, it matches
        // the direct sum below.
        std::ranges::copy(engine_.GetSamples().subspan(2 * radius_, out.size()), out.begin());
        return;
    }
    const std::span<const float> padded = padded_;
    // The first tap overwrites `out`, so it needs no clearing; the others add to it.
    YVectorMulScalar(out, padded.first(out.size()), taps_[0]);
    for (int i = 1; i <= 2 * radius_; i++)
        YVectorMulAddScalar(out, padded.subspan(i, out.size()), taps_[i]);
}
