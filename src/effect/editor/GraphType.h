#pragma once

#include "effect/QuellformAudioEffectPlugin.h"
#include "graphs/editor/YGraph.h"

// Levels of the bands over the width of the analyser. Both axes go from 0 to 1: so high are -80 to 0 dB.
class QuellformAudioEffectPlugin::GraphType : public YGraph {
public:
    bool showsLowest = false;  // of the bands that a pixel covers, in place of the highest

    void SetLevels(const Bands& amplitudes);

    void Prepare(double widthOfPixel);
    double GetValue(double x) const;

private:
    Bands values_{};
    double reach_ = 0;  // of a pixel to each side, in bands
};
