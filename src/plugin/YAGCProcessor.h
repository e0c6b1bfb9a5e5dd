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

    void Prepare(double sampleRate, int channels);    // begins anew, at a gain of 1
    void Begin(bool isOn) { share_ = isOn ? 1 : 0; }  // at once: nothing was heard before

    // The effect itself makes this share of its input louder by the factor while so many samples go by; the rest
    // passes as it is. The gain goes back alike.
    void HandOver(double factor, double share, int samples);
    void EndHandOver() { samplesToHandOver_ = 0; }  // the effect begins anew, and is so loud at once
    // While so many samples go by the effect may become much louder or quieter.
    void ExpectChange(int samples);

    // Makes the output as loud as the dry sound, which is the input, as late as the output. Fades in and out when that
    // is switched, but not before a change is over.
    void Process(const float* const* dry, float* const* output, int samples, bool isOn);
    bool IsHeard() const { return share_ > 0 && seconds_ > 0; }
    double GetGain() const { return gain_; }  // at the end of the last block

    // The gain that makes the last seconds as loud as their input, or what came since the measuring began; 0 when that
    // was silent.
    void BeginMeasuring();
    double GetLastingGain() const;

private:
    struct Loudness {
        void Measure(const YIIRCascadeSmall& weighting, const float* const* channels, int samples);
        void Scale(double factor);

        int channelCount = 0;
        YMovingAverage power;  // mean of all channels
        double latest = 0;     // the same of the last block,
        double present = 0;    // of the last moments
        double lasting = 0;    // and of the last seconds
        std::array<std::array<YIIRFilterState, 2>, kMaxChannels> filters;
    };

    void ProcessStep(const float* const* dry, float* const* output, int samples, bool isOn);
    void Measure(const float* const* dry, const float* const* output, int samples);
    double ComputeGain(int samples);
    double HoldToPresent(double gain, int samples);
    double GetMissingFactor() const;
    void Ramp(double start, double end, float* const* output, int samples) const;

    double sampleRate_ = 44100;
    YIIRCascadeSmall weighting_;
    Loudness input_;
    Loudness output_;
    double seconds_ = 0;          // that were heard
    double measuredSeconds_ = 0;  // in the lasting powers
    YRelaxed<double> gain_ = 1.0;
    float share_ = 0;  // of what the gain does, while it is switched on or off

    double handedOver_ = 1;  // the factor
    int handOverLength_ = 1;
    int samplesToHandOver_ = 0;

    int samplesToWatch_ = 0;
    bool hasChanged_ = false;  // the effect, more than its means tell
};
