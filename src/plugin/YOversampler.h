#pragma once

#include <optional>
#include <span>

#include "plugin/YFFTConvolver.h"
#include "signal/YIIRCascade.h"

// Lets the effect work at a multiple of the host's sample rate; one for each channel. The constructor allocates.
class YOversampler {
public:
    enum class Filter {
        LinearPhase,  // comes later, but keeps all phases
        Immediate,
    };

    // The host's rate, and how many times as fast the effect runs: 2 at least.
    YOversampler(double sampleRate, int factor, Filter filter = Filter::LinearPhase);

    int GetLatency() const;  // of both ways together, in samples of the host

    // UpSample's destination and DownSample's source have factor times as many samples as the other side.
    void UpSample(std::span<const float> source, std::span<float> destination);
    void DownSample(std::span<float> source, std::span<float> destination);  // filters the source in place

private:
    struct Way {
        YFFTConvolver::State convolver;
        YIIRFilterBank10 cascade;
    };
    void RemoveHighs(Way& way, std::span<float> samples);

    int factor_;
    std::optional<YFFTConvolver> convolver_;  // without it, the cascade filters
    YIIRCascadeLarge cascade_;
    Way up_;
    Way down_;
};
