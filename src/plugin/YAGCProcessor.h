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

    void Prepare(double sampleRate, int channels);  // begins anew, at a gain of 1
    // The effect itself becomes as loud as the gain has made it: meanwhile the gain goes back alike, without a burst.
    void HandOver();

    // Measures both and makes the output as loud as the dry sound, which is the input, as late as the output.
    void Process(const float* const* dry, float* const* output, int samples);
    void LetGo(float* const* output, int samples);  // back to a gain of 1

    double GetGain() const { return gain_; }  // at the end of the last block

    double windowSeconds = 0.4;  // what loudness is measured over; takes effect with Prepare

private:
    struct Loudness {
        double Measure(const YIIRCascadeSmall& weighting, const float* const* channels, int samples);  // their power

        int channelCount = 0;
        YMovingAverage power;  // mean of all channels
        std::array<std::array<YIIRFilterState, 2>, kMaxChannels> filters;
    };

    double ComputeGain(int samples, double inputPower, double outputPower);
    void LeadTo(double gain, float* const* output, int samples);

    YIIRCascadeSmall weighting_;
    Loudness input_;
    Loudness output_;
    int samplesUntilRaise_ = 0;
    int samplesToHandOver_ = 0;
    YRelaxed<double> gain_ = 1.0;
};
