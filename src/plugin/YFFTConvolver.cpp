/*
 * Designs low-pass taps and convolves streams with them by overlap-add. Process trades new samples
 * for finished ones until a block is full; ProcessBlock then filters it and adds what the block
 * before left over. Each stream has its own State, but all share the engine's buffers, so calls on
 * one convolver must not overlap.
 */
#include "plugin/YFFTConvolver.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>

#include "signal/YSignalWindow.h"
#include "signal/YVectorFloats.h"

std::vector<float> YDesignKaiserLowPass(double cutoff, double sampleRate, int length) {
    constexpr double attenuation = 170;  // dB
    constexpr double beta = 0.1102 * (attenuation - 8.7);
    const double share = 2 * cutoff / sampleRate;
    const int middle = length / 2;
    std::vector<float> taps(length);
    for (int i = 0; i < length; i++) {
        const double t = i - middle, x = t * std::numbers::pi;
        // At the middle tap the quotient would be 0 / 0; its limit is share.
        const double sinc = t == 0 ? share : std::sin(x * share) / x;
        const double edge = 2 * t / length;
        taps[i] = static_cast<float>(sinc * YBesselI0(beta * std::sqrt(1 - edge * edge)) / YBesselI0(beta));
    }
    return taps;
}

YFFTConvolver::YFFTConvolver(std::span<const float> taps) {
    // 1025 taps give a size of 2048: a block of 1024 samples sounds on for 1024 more, which just
    // fits without wrapping round to the start.
    const int size = 2 * (static_cast<int>(taps.size()) - 1);
    engine_.SetSize(size);
    std::ranges::fill(engine_.GetSamples(), 0.0f);
    std::ranges::copy(taps, engine_.GetSamples().begin());
    engine_.Forward();
    YScaleFloats(engine_.GetSpectrum(), 1.0f / size);
    spectrum_.assign(engine_.GetSpectrum().begin(), engine_.GetSpectrum().end());
}

void YFFTConvolver::Process(State& state, std::span<float> stream) {
    // The stream may have any length, but the state must come from MakeState: with empty buffers
    // the loop would not end.
    while (!stream.empty()) {
        const size_t count = std::min(stream.size(), state.samples.size() - state.position);
        std::swap_ranges(stream.begin(), stream.begin() + count, state.samples.begin() + state.position);
        stream = stream.subspan(count);
        state.position += count;
        if (state.position == state.samples.size())
            ProcessBlock(state);
    }
}

void YFFTConvolver::ProcessBlock(State& state) {
    const std::span<float> frame = engine_.GetSamples();
    const std::span<float> begin = frame.first(GetBlockLength()), end = frame.last(GetBlockLength());
    std::ranges::copy(state.samples, begin.begin());
    // The engine's buffer still holds the last result, so the second half has to be cleared.
    std::ranges::fill(end, 0.0f);
    engine_.Forward();
    YMultiplySpectra(engine_.GetSpectrum(), spectrum_);
    engine_.Inverse();
    // The old tail is added before the next line replaces it.
    std::ranges::transform(begin, state.tail, state.samples.begin(), std::plus());
    std::ranges::copy(end, state.tail.begin());
    state.position = 0;
}
