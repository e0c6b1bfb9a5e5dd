#pragma once

#include <span>
#include <vector>

#include "signal/YFFTEngine.h"

// Taps of a low-pass filter that keeps all phases: a windowed sinc around the middle one. The length is odd.
std::vector<float> YDesignKaiserLowPass(double cutoff, double sampleRate, int length);

// Filters streams with a long kernel, a block at a time through spectra. The constructor allocates.
class YFFTConvolver {
public:
    explicit YFFTConvolver(std::span<const float> taps);  // 2^n + 1 of them

    // What one stream leaves for its next samples.
    struct State {
        std::vector<float> samples;  // output of the last block, which new input replaces one by one
        std::vector<float> tail;     // sounds on into the next block
        size_t position = 0;
    };
    State MakeState() const { return {std::vector<float>(GetBlockLength()), std::vector<float>(GetBlockLength())}; }

    void Process(State& state, std::span<float> stream);

    size_t GetBlockLength() const { return spectrum_.size() / 2; }
    // Samples that a stream comes later, if the kernel is symmetric.
    int GetLatency() const { return static_cast<int>(GetBlockLength() + GetBlockLength() / 2); }

private:
    void ProcessBlock(State& state);

    YFFTEngine engine_;
    std::vector<float> spectrum_;  // of the kernel; divided by the size of the FFT, by which transforms multiply
};
