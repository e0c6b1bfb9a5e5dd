#pragma once

#include <span>
#include <vector>

// The crossfade from the dry sound to that of an effect and back, so that neither begins with a click. Where the effect
// begins anew the dry sound stands in for it, no louder than the effect was. Audio thread.
class YDryBlend {
public:
    void Prepare(double sampleRate, int channels);  // allocates; what was heard is still known
    void Begin(bool withEffect);                    // without a fade: nothing was heard before
    void StandIn(int samples);                      // until the output of the effect is whole again
    void Pause();                                   // silence is heard, and stands in for the effect

    bool IsEffectHeard() const { return share_ > 0; }
    bool IsBypass() const;                         // nothing but the dry sound is heard, as loud as it is
    int GetDryCount() const { return dryCount_; }  // samples that are dry, whatever is wanted

    void Mix(int channel, std::span<float> effect, std::span<const float> dry, bool isWanted);  // each channel
    void Advance(int samples, bool isWanted);                                                   // then once

private:
    struct Channel {
        double effectPower = 0;  // of the last moments in which only the effect was heard
        double dryPower = 0;     // in the same moments
        float dryGain = 1;
    };

    void Measure(Channel& channel, std::span<const float> effect, std::span<const float> dry) const;
    float GetShareAfter(int samples, bool isWanted) const;
    float GetDryGainAfter(const Channel& channel, int samples, bool isWanted) const;

    std::vector<Channel> channels_;
    double sampleRate_ = 44100;
    float share_ = 1;  // of the effect
    float step_ = 1;   // for each sample
    int dryCount_ = 0;
};
