#pragma once

#include "graphics/YColor.h"

// One colour for each thing, in graphs and on their buttons: green is sound, blue what the processing does to it.
namespace YGraphColors {

inline constexpr YColor kOutput{98, 206, 128};
inline constexpr YColor kInput{74, 158, 100};
inline constexpr YColor kGain{106, 166, 238};
inline constexpr YColor kThreshold{255, 160, 40};
inline constexpr YColor kEqualizer{200, 160, 255};

}  // namespace YGraphColors
