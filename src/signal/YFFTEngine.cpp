#include "signal/YFFTEngine.h"

#include <fftw3.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <new>
#include <numbers>

#include "signal/YSharedTables.h"
#include "signal/YVectorClones.h"

namespace {

// A real transform of N samples is a complex one of their N / 2 pairs, whose bins are then crossed: with its bin k as a
// and the conjugate of its bin N / 2 - k as b, the real one has (a + b + t (a - b)) / 2 as bin k and the conjugate of
// (a + b - t (a - b)) / 2 as bin N / 2 - k, where t is 1 turned by -(2 pi k / N + pi / 2). The way back is the same,
// but t turns the other way and nothing is halved.
struct Crossing {
    float factor;
    float direction;  // of the turns
    float offset;     // added to every value
};
constexpr Crossing kToReal{.factor = 0.5f, .direction = 1, .offset = 1e-15f};
constexpr Crossing kToComplex{.factor = 1, .direction = -1, .offset = 0};

// Works on one float in each lane, all side by side. Each two are a bin.
// Bins from both ends are more than a compiler makes vector code of: the plain loop takes four times as long.
template <int... lane>
[[gnu::always_inline]] inline void CrossPairs(std::span<float> bins, const float* turns, Crossing crossing) {
    constexpr int width = sizeof...(lane);
    typedef float Floats __attribute__((vector_size(4 * width), aligned(4), may_alias));
    const Floats conjugate = {(lane % 2 ? -1.0f : 1.0f)...};
    const Floats direction = conjugate * -crossing.direction;

    for (size_t i = 0; i < bins.size() / 2; i += width) {
        Floats& low = reinterpret_cast<Floats&>(bins[i + 2]);
        Floats& high = reinterpret_cast<Floats&>(bins[bins.size() - width - i]);
        const Floats turn = reinterpret_cast<const Floats&>(turns[i]);
        const Floats real = __builtin_shufflevector(turn, turn, (lane & ~1)...);
        const Floats imaginary = __builtin_shufflevector(turn, turn, (lane | 1)...);
        const Floats a = low * crossing.factor;
        const Floats b = __builtin_shufflevector(high, high, (lane ^ (width - 2))...) * (conjugate * crossing.factor);
        const Floats difference = a - b;
        const Floats swapped = __builtin_shufflevector(difference, difference, (lane ^ 1)...);
        const Floats turned = difference * real + swapped * imaginary * direction;
        const Floats mirrored = (a + b - turned) * conjugate;
        low = a + b + turned + crossing.offset;
        high = __builtin_shufflevector(mirrored, mirrored, (lane ^ (width - 2))...) + crossing.offset;
    }
}

[[gnu::target("avx2")]] void CrossPairsOfFour(std::span<float> bins, const float* turns, Crossing crossing) {
    CrossPairs<0, 1, 2, 3, 4, 5, 6, 7>(bins, turns, crossing);
}

const bool kHasAvx2 = __builtin_cpu_supports("avx2");

// The first bin holds two real ones and has no partner. The middle one is its own.
void Cross(std::span<float> bins, const float* turns, Crossing crossing) {
    const float dc = bins[0] + bins[1], nyquist = bins[0] - bins[1];
    bins[0] = dc + crossing.offset;
    bins[1] = nyquist + crossing.offset;
    if (kHasAvx2 && bins.size() >= 16)
        CrossPairsOfFour(bins, turns, crossing);
    else if (bins.size() >= 8)
        CrossPairs<0, 1, 2, 3>(bins, turns, crossing);
    else
        CrossPairs<0, 1>(bins, turns, crossing);
}

}  // namespace

struct YFFTEngine::Plans {
    explicit Plans(int size) : turns(Allocate(size / 2)) {
        const Buffer samples = Allocate(size);
        const Buffer spectrum = Allocate(size);
        forward = fftwf_plan_dft_1d(size / 2, ToComplex(samples), ToComplex(spectrum), FFTW_FORWARD, FFTW_ESTIMATE);
        inverse = fftwf_plan_dft_1d(size / 2, ToComplex(spectrum), ToComplex(samples), FFTW_BACKWARD, FFTW_ESTIMATE);
        for (int i = 0; i < size / 2; i += 2) {
            const double angle = std::numbers::pi * (i + 2) / size;
            turns[i] = static_cast<float>(-std::sin(angle));
            turns[i + 1] = static_cast<float>(-std::cos(angle));
        }
    }
    ~Plans() {
        fftwf_destroy_plan(forward);
        fftwf_destroy_plan(inverse);
    }
    Plans(const Plans&) = delete;

    static const Plans& Get(int size);
    static fftwf_complex* ToComplex(const Buffer& pairs) { return reinterpret_cast<fftwf_complex*>(pairs.get()); }

    // What the planner keeps for itself ends with the library: hosts load it again and again.
    struct Planner {
        ~Planner() {
            if (!YHasModuleInstance())
                fftwf_cleanup();
        }
    };

    fftwf_plan forward;
    fftwf_plan inverse;
    const Buffer turns;  // t of the bins 1 to N / 4
};

const YFFTEngine::Plans& YFFTEngine::Plans::Get(int size) {
    static const Planner planner;                // ends after all plans
    static YSharedTables<Plans, 16> plansOfAll;  // by the logarithm of the size
    return plansOfAll.Get(std::countr_zero(static_cast<unsigned>(size)),
                          [size] { return std::make_unique<Plans>(size); });
}

YFFTEngine::Buffer YFFTEngine::Allocate(int count) {
    Buffer buffer(fftwf_alloc_real(count));
    if (!buffer)
        throw std::bad_alloc();
    return buffer;
}

void YFFTEngine::FreeBuffer::operator()(float* buffer) const { fftwf_free(buffer); }

void YFFTEngine::Reserve(int size) {
    Plans::Get(size);
    if (size <= room_)
        return;
    samples_ = Allocate(size);
    spectrum_ = Allocate(size);
    std::fill_n(samples_.get(), size, 0.0f);
    std::fill_n(spectrum_.get(), size, 0.0f);
    room_ = size;
}

void YFFTEngine::SetSize(int size) {
    if (size == size_)
        return;
    Reserve(size);
    plans_ = &Plans::Get(size);
    size_ = size;
}

void YFFTEngine::Forward() {
    fftwf_execute_dft(plans_->forward, Plans::ToComplex(samples_), Plans::ToComplex(spectrum_));
    Cross(GetSpectrum(), plans_->turns.get(), kToReal);
}

void YFFTEngine::Inverse() {
    Cross(GetSpectrum(), plans_->turns.get(), kToComplex);
    fftwf_execute_dft(plans_->inverse, Plans::ToComplex(spectrum_), Plans::ToComplex(samples_));
}

QUELLFORM_VECTOR_CLONES void YMultiplySpectra(std::span<float> spectrum, std::span<const float> other) {
    const float dc = spectrum[0] * other[0];
    const float nyquist = spectrum[1] * other[1];
#pragma GCC ivdep
    for (size_t i = 0; i < spectrum.size(); i += 2) {
        const float re = spectrum[i], im = spectrum[i + 1];
        spectrum[i] = re * other[i] - im * other[i + 1];
        spectrum[i + 1] = re * other[i + 1] + im * other[i];
    }
    spectrum[0] = dc;
    spectrum[1] = nyquist;
}

QUELLFORM_VECTOR_CLONES void YGetMagnitudes(std::span<float> magnitudes, std::span<const float> spectrum) {
#pragma GCC ivdep
    for (size_t i = 0; i < magnitudes.size(); i++) {
        const float re = spectrum[2 * i], im = spectrum[2 * i + 1];
        magnitudes[i] = std::sqrt(re * re + im * im);
    }
}
