#pragma once

#include "effect/QuellformAudioEffectPlugin.h"
#include "graphs/editor/YGraph.h"

// Levels of the bands over the width of the analyser. Both axes go from 0 to 1: so high are -80 to 0 dB.
class QuellformAudioEffectPlugin::GraphType : public YGraph {
public:
    void SetLevels(const Bands& amplitudes);

    // Where a pixel covers several bands, the loudest of them counts.
    void Prepare(double widthOfPixel);
    double GetValue(double x) const;

private:
    static constexpr int kInterpolate = -1;

    Bands values_{};
    int reach_ = kInterpolate;  // so many bands count at each side; 0: the two beside the place
};
