#pragma once

#include <span>

#include "effect/YTransferGain.h"

// One of the two dynamics processors. Levels are amplitudes.
struct YTransferProcessor {
    static constexpr double kInfiniteRatio = 1.7e308;
    static constexpr double kUnlimitedRange = 96;

    double threshold;
    double ratio;  // input decibels for one output decibel above the threshold, or below it when expanding
    double knee;   // how much of each side is rounded, 0 to 1
    double range;  // decibels from the threshold over which the ratio acts
    bool expander = false;
};

struct YTransferGate {
    double threshold;
    double knee;
    double size;    // decibels below the threshold where it is closed
    double bottom;  // what is left then; 0 is silence
};

inline constexpr size_t kMostTransferPoints = 16;  // no curve made of processors has more

// Makes the curve from input to output level, both as amplitudes. It ends at `highest`, in dB, or goes on from there
// with the same slope. Answers the lowest threshold of the processors, or infinity without any.
double YBuildTransferCurve(std::span<const YTransferProcessor> processors, const YTransferGate* gate, YEnvelope& curve,
                           double highest = 0, bool goesOn = false);

// Takes such a curve over as a shape to draw on, over the square roots of the levels. A drawn one ends at 0 dB, so what
// is higher becomes level.
void YTakeCurveAsShape(const YEnvelope& curve, YTransferMode mode, YEnvelope& shape);

inline constexpr size_t kMostAddedPoints = 28;  // a drawn curve gets at most so many more points

// The same from a shape that somebody has drawn over the square roots of the levels. The computer is only lent, as it
// needn't allocate then. Answers the level where the shape leaves silence.
double YBuildDrawnTransferCurve(const YEnvelope& shape, YTransferMode mode, YEnvelopeComputer& computer,
                                YEnvelope& curve);
