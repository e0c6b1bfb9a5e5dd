#pragma once

#include <memory>
#include <span>

// A real FFT between two buffers of its own:
//   fill GetSamples(), Forward(), change GetSpectrum(), Inverse(), read GetSamples().
//
// A spectrum of N samples is packed into N floats: DC, Nyquist, then the real and imaginary part of each bin from 1
// to N / 2 - 1. Nothing is scaled: there and back multiplies the samples by N.
class YFFTEngine {
public:
    // Sizes are powers of two from 4 to 32768. A new size is planned once for the whole process, which takes some
    // milliseconds. A size that was reserved here before may be set on the audio thread.
    void Reserve(int size);
    void SetSize(int size);
    int GetSize() const { return size_; }

    std::span<float> GetSamples() { return {samples_.get(), static_cast<size_t>(size_)}; }
    std::span<float> GetSpectrum() { return {spectrum_.get(), static_cast<size_t>(size_)}; }

    // Adds 1e-15 to every value of the spectrum, so that magnitudes, logarithms and divisions never meet a zero.
    void Forward();
    void Inverse();  // overwrites the spectrum

private:
    struct Plans;
    struct FreeBuffer {
        void operator()(float* buffer) const;
    };
    using Buffer = std::unique_ptr<float[], FreeBuffer>;  // aligned as the transforms need it
    static Buffer Allocate(int count);

    const Plans* plans_ = nullptr;
    int size_ = 0;
    int room_ = 0;
    Buffer samples_;
    Buffer spectrum_;
};

// Multiplies two packed spectra bin by bin, which convolves their signals.
void YMultiplySpectra(std::span<float> spectrum, std::span<const float> other);

// Magnitudes of the N / 2 pairs of a packed spectrum. The first one mixes DC and Nyquist.
void YGetMagnitudes(std::span<float> magnitudes, std::span<const float> spectrum);
