#pragma once

#include <vector>

#include "core/YEdition.h"
#include "plugin/YParameterInfo.h"

// Places of the effect's parameters in its list. Hosts know them by this order, so nothing is ever inserted: a new one
// stands last, and PutNew in QuellformParameters.cpp puts it behind all others in the host's list.
enum class QuellformParameter {
    SpectrumGroup,
    Quality,
    Resolution,
    Smoothness,
    Naturality,
    Slope,
    UseMaximum,
    GeneralGroup,
    InputGain,
    OutputGain,
    TempGain,
    Depth,
    ShapeMode,
    DetectionGroup,
    Attack,
    Release,
    ReleaseMode,
    AutoSpeed,
    PeakHold,
    RMSLength,
    Unused,
    LookAhead,
    GateGroup,
    GateThreshold,
    GateSize,
    GateKnee,
    GateBottom,
    Processor1Group,
    Threshold1,
    Ratio1,
    Knee1,
    Range1,
    Processor2Group,
    Threshold2,
    Ratio2,
    Knee2,
    Range2,
    Count,
};

std::vector<YParameterInfo> MakeQuellformParameters(const YEdition& edition);

// Shown as "2.00 : 1", "1 : 1.50" below 1 and "Infinity" at 5, the highest.
extern const YUnit YRatioUnit;
inline constexpr double kInfiniteRatioValue = 5;
