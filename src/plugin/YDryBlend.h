#pragma once

#include <span>

// Leads from the dry sound to that of an effect and back, so that neither begins with a click. Audio thread.
class YDryBlend {
public:
    void Prepare(double sampleRate);
    void Begin(bool withEffect);  // at once: nothing was heard before
    void StandIn(int samples);    // the effect has begun anew, and its output is whole after so many samples

    bool IsEffectHeard() const { return share_ > 0; }
    int GetDryCount() const { return dryCount_; }  // samples that are dry, whatever is wanted

    void Mix(std::span<float> effect, std::span<const float> dry, bool isWanted) const;  // each channel
    void Advance(int samples, bool isWanted);                                            // then once

private:
    float GetShareAfter(int samples, bool isWanted) const;

    float share_ = 1;  // of the effect
    float step_ = 1;   // for each sample
    int dryCount_ = 0;
};
