#include "signal/YFFTEngine.h"

#include <fftw3.h>

#include <algorithm>
#include <bit>
#include <cmath>

#include "signal/YSharedTables.h"
#include "signal/YVectorClones.h"

struct YFFTEngine::Plans {
    explicit Plans(int size) {
        const Buffer samples(fftwf_alloc_real(size));
        const Buffer spectrum(fftwf_alloc_real(size + 2));
        fftwf_complex* bins = reinterpret_cast<fftwf_complex*>(spectrum.get());
        forward = fftwf_plan_dft_r2c_1d(size, samples.get(), bins, FFTW_ESTIMATE);
        inverse = fftwf_plan_dft_c2r_1d(size, bins, samples.get(), FFTW_ESTIMATE);
    }
    ~Plans() {
        fftwf_destroy_plan(forward);
        fftwf_destroy_plan(inverse);
    }
    Plans(const Plans&) = delete;

    static const Plans& Get(int size);

    // What the planner keeps for itself ends with the library: hosts load it again and again.
    struct Planner {
        ~Planner() {
            if (!YHasModuleInstance())
                fftwf_cleanup();
        }
    };

    fftwf_plan forward;
    fftwf_plan inverse;
};

const YFFTEngine::Plans& YFFTEngine::Plans::Get(int size) {
    static const Planner planner;                // ends after all plans
    static YSharedTables<Plans, 16> plansOfAll;  // by the logarithm of the size
    return plansOfAll.Get(std::countr_zero(static_cast<unsigned>(size)),
                          [size] { return std::make_unique<Plans>(size); });
}

void YFFTEngine::FreeBuffer::operator()(float* buffer) const { fftwf_free(buffer); }

void YFFTEngine::Reserve(int size) {
    Plans::Get(size);
    if (size <= room_)
        return;
    samples_.reset(fftwf_alloc_real(size));
    spectrum_.reset(fftwf_alloc_real(size + 2));  // the transform itself keeps Nyquist behind the other bins
    std::fill_n(samples_.get(), size, 0.0f);
    std::fill_n(spectrum_.get(), size + 2, 0.0f);
    room_ = size;
}

void YFFTEngine::SetSize(int size) {
    if (size == size_)
        return;
    Reserve(size);
    plans_ = &Plans::Get(size);
    size_ = size;
}

QUELLFORM_VECTOR_CLONES static void AddToAll(std::span<float> values, float offset) {
    for (float& value : values)
        value += offset;
}

void YFFTEngine::Forward() {
    fftwf_execute_dft_r2c(plans_->forward, samples_.get(), reinterpret_cast<fftwf_complex*>(spectrum_.get()));
    spectrum_[1] = spectrum_[size_];
    AddToAll(GetSpectrum(), 1e-15f);
}

void YFFTEngine::Inverse() {
    spectrum_[size_] = spectrum_[1];
    spectrum_[size_ + 1] = 0;
    spectrum_[1] = 0;
    fftwf_execute_dft_c2r(plans_->inverse, reinterpret_cast<fftwf_complex*>(spectrum_.get()), samples_.get());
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
