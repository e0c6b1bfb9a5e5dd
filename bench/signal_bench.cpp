// rooms: signal
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "signal/YFFTEngine.h"
#include "signal/YSmoothingKernel.h"
#include "signal/YVectorMath.h"

// The argument is the transform size. The refill is timed along with the two transforms.
static void BM_TransformThereAndBack(benchmark::State& state) {
    YFFTEngine engine;
    engine.SetSize(static_cast<int>(state.range(0)));
    std::ranges::fill(engine.GetSamples(), 0.5f);
    for (auto _ : state) {
        engine.Forward();
        engine.Inverse();
        std::ranges::fill(engine.GetSamples(), 0.5f);  // it would grow without end
    }
}
BENCHMARK(BM_TransformThereAndBack)->Arg(2048)->Arg(8192)->Unit(benchmark::kMicrosecond);

// Input and output are the same vector, so this times smoothing in place.
static void BM_Smoothing(benchmark::State& state) {
    YSmoothingKernel kernel;
    kernel.SetRadius(state.range(0));
    std::vector<float> bands(1024, 0.5f);
    for (auto _ : state)
        kernel.Apply(bands, bands);
}
BENCHMARK(BM_Smoothing)->Arg(30)->Arg(51)->Unit(benchmark::kMicrosecond);

// A geometric follower with a gain above a threshold: what the effect does to each band.
QUELLFORM_VECTOR_CLONES static void Follow(std::span<float> logarithms, std::span<const float> levels,
                                           std::span<float> gains) {
    // The values are decimal logarithms. A level of -1 after -2 gives -1 - 0.3 = -1.3, which is
    // 0.7 above the threshold: the gain is 10^-0.35, about 0.45. A level of -3 after -2 falls only
    // to -2.1, below the threshold, and the gain is 1.
    constexpr float attack = 0.3f, release = 0.9f, threshold = -2, slope = -0.5f;
#pragma GCC ivdep
    for (size_t i = 0; i < gains.size(); i++) {
        const float level = YVectorLog10(levels[i] + 1e-15f);
        const float old = logarithms[i];
        const float envelope = level + (old - level) * (level > old ? attack : release);
        logarithms[i] = envelope;
        gains[i] = YVectorExp10(std::max(envelope - threshold, 0.0f) * slope);
    }
}

static void BM_FollowBands(benchmark::State& state) {
    std::vector<float> logarithms(1024, -1.0f), levels(1024), gains(1024);
    // Levels fall from 1 to about 0.00004. Once the follower has settled, the first 461 bands lie
    // above the threshold of 0.01 and the rest below.
    for (int i = 0; i < 1024; i++)
        levels[i] = std::exp(-i * 0.01f);
    for (auto _ : state) {
        Follow(logarithms, levels, gains);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(BM_FollowBands)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
