#pragma once

#include "core/YMaker.h"

// What tells the two editions apart. The effect and the plug-in object are given one when they are made, so both
// editions come from one build of every other file.
struct YEdition {
    const char* productName;  // also names the library file, its data folder and its presets
    const char* vst3ClassId;  // 16 characters that hosts store in every project: never change them
    bool reduced;             // marks some parameters and the values of the multiparameters as hidden
    const YMaker* maker = &kMaker;
};

inline constexpr YEdition kFullEdition{"Quellform", "ArvenkitQF$9QF$9", false};
inline constexpr YEdition kReducedEdition{"QuellformLite", "ArvenkitQF$qQF$q", true};
