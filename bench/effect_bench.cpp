// rooms: effect
#include <fftw3.h>
#include <malloc.h>
#include <time.h>

#include <algorithm>
#include <cstdio>
#include <functional>
#include <random>
#include <vector>

#include "effect/QuellformAudioEffectPlugin.h"

// How much the effect costs: the time of one second of stereo through it, divided by the time that the transforms alone
// take for this second. Both are measured alternately on the clock of this thread. "default" should stay below 2.2,
// "automated" below 2.5.
namespace {

using P = QuellformParameter;

constexpr int kSampleRate = 48000;
constexpr int kBlock = 512;
constexpr int kRounds = 15;

double ThreadSeconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) + now.tv_nsec * 1e-9;
}

double Measure(const std::function<void()>& work) {
    const double start = ThreadSeconds();
    work();
    return ThreadSeconds() - start;
}

class Player {
public:
    explicit Player(QuellformAudioEffectPlugin& effect) : effect_(effect), noise_(2 * kSampleRate) {
        std::minstd_rand random(1);
        std::uniform_real_distribution<float> samples(-0.9f, 0.9f);
        for (float& sample : noise_)
            sample = samples(random);
    }

    // One second of stereo; answers the longest block, in seconds.
    double PlaySecond(int block, const std::function<void()>& beforeBlock) {
        double longest = 0;
        for (int start = 0; start + block <= kSampleRate; start += block) {
            const float* inputs[] = {noise_.data() + start, noise_.data() + kSampleRate + start};
            float* outputs[] = {left_.data(), right_.data()};
            longest = std::max(longest, Measure([&] {
                                   beforeBlock();
                                   effect_.Process(inputs, outputs, block);
                               }));
        }
        return longest;
    }

private:
    QuellformAudioEffectPlugin& effect_;
    std::vector<float> noise_;
    std::vector<float> left_ = std::vector<float>(kBlock);
    std::vector<float> right_ = std::vector<float>(kBlock);
};

// Complex transforms of half the size, as the effect uses them. The speed of FFTW's real ones depends on where the
// linker puts their code.
class FFTW {
public:
    explicit FFTW(int size)
        : samples_(fftwf_alloc_complex(size / 2)),
          spectrum_(fftwf_alloc_complex(size / 2)),
          forward_(fftwf_plan_dft_1d(size / 2, samples_, spectrum_, FFTW_FORWARD, FFTW_ESTIMATE)),
          inverse_(fftwf_plan_dft_1d(size / 2, spectrum_, samples_, FFTW_BACKWARD, FFTW_ESTIMATE)) {
        std::fill_n(samples_[0], size, 0.0f);  // stays silent, however often it goes there and back
        Forward();
    }
    ~FFTW() {
        fftwf_destroy_plan(forward_);
        fftwf_destroy_plan(inverse_);
        fftwf_free(samples_);
        fftwf_free(spectrum_);
    }
    FFTW(const FFTW&) = delete;

    void Forward() { fftwf_execute(forward_); }
    void Inverse() { fftwf_execute(inverse_); }

private:
    fftwf_complex* samples_;
    fftwf_complex* spectrum_;
    fftwf_plan forward_;
    fftwf_plan inverse_;
};

struct Transforms {
    int forward;  // of 8192 points, in a second
    int inverse;
    int smoothing;  // of 2048 points, in one direction
};

void RunTransforms(FFTW& large, FFTW& small, const Transforms& counts) {
    for (int i = 0; i < counts.forward; i++)
        large.Forward();
    for (int i = 0; i < counts.inverse; i++)
        large.Inverse();
    for (int i = 0; i < counts.smoothing / 2; i++) {
        small.Forward();
        small.Inverse();
    }
}

void Report(
    const char* name, const std::function<void(QuellformAudioEffectPlugin&)>& configure, Transforms counts,
    const std::function<void(QuellformAudioEffectPlugin&)>& beforeBlock = [](auto&) {}) {
    QuellformAudioEffectPlugin effect(kFullEdition);
    configure(effect);
    effect.InitProcessing(2, kSampleRate);
    effect.UpdateProcessing();
    Player player(effect);
    const auto change = [&] { beforeBlock(effect); };
    player.PlaySecond(kBlock, change);
    player.PlaySecond(kBlock, change);

    FFTW large(8192);
    FFTW small(2048);
    std::vector<double> ratios;
    for (int i = 0; i < kRounds; i++) {
        const double second = Measure([&] { player.PlaySecond(kBlock, change); });
        ratios.push_back(second / Measure([&] { RunTransforms(large, small, counts); }));
    }
    std::ranges::nth_element(ratios, ratios.begin() + kRounds / 2);
    std::printf("%s %.2f\n", name, ratios[kRounds / 2]);
}

size_t GetAllocatedBytes() {
    const struct mallinfo2 info = mallinfo2();
    return info.uordblks + info.hblkhd;
}

// What one more stereo instance takes; transforms and windows are shared.
void ReportMemory() {
    const size_t before = GetAllocatedBytes();
    const auto effect = std::make_unique<QuellformAudioEffectPlugin>(kFullEdition);
    effect->InitProcessing(2, kSampleRate);
    effect->UpdateProcessing();
    std::printf("memory-mb %.2f\n", static_cast<double>(GetAllocatedBytes() - before) / 1e6);
}

}  // namespace

int main() {
    constexpr Transforms kDefault{475, 375, 400};
    Report(
        "default", [](auto&) {}, kDefault);
    Report("use-maximum", [](auto& effect) { effect.GetParameter(P::UseMaximum).value = 1; }, {475, 375, 200});
    Report("resolution-1ms", [](auto& effect) { effect.GetParameter(P::Resolution).value = 0.001; },
           {4000, 3000, 4000});
    int blocks = 0;
    Report(
        "automated", [](auto&) {}, kDefault,
        [&](auto& effect) {
            effect.GetParameter(P::Threshold1).value = 0.1 + 0.001 * (blocks++ % 100);
            effect.UpdateProcessing();
        });

    QuellformAudioEffectPlugin effect(kFullEdition);
    effect.InitProcessing(2, kSampleRate);
    effect.UpdateProcessing();
    Player player(effect);
    player.PlaySecond(64, [] {});
    std::printf("longest-block-of-64-us %.0f\n", player.PlaySecond(64, [] {}) * 1e6);
    ReportMemory();
}
