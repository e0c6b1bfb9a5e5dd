#pragma once

#include <array>

#include "core/YRelaxed.h"
#include "signal/YIIRCascade.h"
#include "signal/YMovingAverage.h"

// Keeps the output as loud as the input, as loudness meters hear it. Prepare allocates; the rest runs on the audio
// thread.
class YAGCProcessor {
public:
    static constexpr int kMaxChannels = 8;

    void Prepare(double sampleRate, int channels);

    // The input comes as late as the output, so both are the same sound.
    void MeasureInput(const float* const* channels, int samples) { input_.Measure(weighting_, channels, samples); }
    void ApplyGain(float* const* channels, int samples);

    double GetGain() const { return gain_; }  // of the last block; 0 until there was one

    double windowSeconds = 0.4;  // what loudness is measured over; takes effect with Prepare

private:
    struct Loudness {
        void Measure(const YIIRCascadeSmall& weighting, const float* const* channels, int samples);

        int channelCount = 0;
        YMovingAverage power;  // mean of all channels
        std::array<std::array<YIIRFilterState, 2>, kMaxChannels> filters;
    };

    YIIRCascadeSmall weighting_;
    Loudness input_;
    Loudness output_;
    int samplesUntilRaise_ = 0;
    YRelaxed<double> gain_ = 0.0;
};
