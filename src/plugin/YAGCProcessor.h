#pragma once

#include <array>

#include "core/YRelaxed.h"
#include "plugin/YProcessingState.h"
#include "signal/YIIRCascade.h"
#include "signal/YMovingAverage.h"

// Keeps the output as loud as the input, as loudness meters hear it, and learns nothing from what a closed gate holds
// back. Prepare allocates; the rest runs on the audio thread.
class YAGCProcessor {
public:
    static constexpr int kMaxChannels = 8;

    static constexpr double kWindowSeconds = 0.4;     // of the means
    double windowSeconds = kWindowSeconds;            // for the next Prepare
    void Prepare(double sampleRate, int channels);    // begins anew, at a gain of 1
    void Begin(bool isOn) { share_ = isOn ? 1 : 0; }  // without a fade: nothing was heard before
    void ForgetLoudness();                            // the effect changes, and nobody knows how loud it will be

    // The effect goes over to settings with which another processor, set up alike, has measured it. False when that one
    // has heard nothing or a closed gate, or would raise the gain and may not: then all goes on as before.
    bool TakeOver(YAGCProcessor& measured, bool mayRaise);

    // Makes the output as loud as the dry sound, which is the input, as late as the output. Fades in and out when that
    // is switched, but not before a transition is over. The transition tells how far the effect is at the block's end.
    void Process(const float* const* dry, float* const* output, int samples, bool isOn, YTransition transition = {});
    void PassTime(int samples) { place_ = (place_ + samples) % kStep; }  // in which it hears nothing
    void EndPause();                                                     // in which the song went on unheard
    bool IsHeard() const { return share_ > 0 && seconds_ > 0; }
    double GetGain() const { return gain_; }  // at the end of the last block

    double GetInputPower() const { return input_.power.GetMean(); }
    double GetOutputPower() const { return output_.power.GetMean(); }

private:
    static constexpr int kStep = 16;  // samples; the gain follows alike, however long the host's blocks are

    struct Loudness {
        static constexpr int kShortestSilence = 64;  // samples; less may be where a sound crosses zero
        void CountSilence(const float* const* channels, int samples);
        bool IsSilent() const { return silentSamples >= kShortestSilence; }
        void Measure(const YIIRCascadeSmall& weighting, const float* const* channels, int samples, bool isGateClosed);

        int channelCount = 0;
        int silentSamples = 0;           // in a row, in each channel
        YMovingAverage power;            // mean of all channels
        YMovingAverage powerSincePause;  // the same, with silence before and without what a gate has held back
        std::array<std::array<YIIRFilterState, 2>, kMaxChannels> filters;
    };

    void ApplyTransition(YTransition& transition, float* const* output, int samples);
    void ProcessStep(const float* const* dry, float* const* output, int samples, bool isOn);
    double GetRatio() const;
    double ComputeGain() const;
    double GetMissingFactor(const YTransition& transition) const;
    void Ramp(double start, double end, float* const* output, int samples) const;

    double sampleRate_ = 44100;
    YIIRCascadeSmall weighting_;
    Loudness input_;
    Loudness output_;
    double seconds_ = 0;  // that were heard
    int place_ = 0;       // in the present step, which may take several blocks
    YRelaxed<double> gain_ = 1.0;
    float share_ = 0;  // how far the gain is faded in, from 0 to 1

    double change_ = 1;   // gain for the old settings over that for the new ones; 1 when the old ones have ended
    double missing_ = 1;  // what is left of it
};
