#pragma once

#include <span>

#include "core/YString.h"

struct YTranslation {
    YString text;  // as the code has it; matches without regard to accents and ASCII case
    YString context;
    YString translation;
};

// What YTranslate answers from now on; an empty table brings the texts of the code back, and so does the end of the
// module. Only while no other thread translates: before the first window opens, or after the last has closed.
void YInstallTranslations(std::span<const YTranslation> translations);
