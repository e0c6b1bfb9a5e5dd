#pragma once

#include "graphics/YAlphaMask.h"

// One character as a font draws it. Pixels.
struct YGlyph {
    int advance = 0;  // from this character to the next
    int left = 0;     // from the pen to the mask
    int top = 0;      // from the top of the font's line to the mask
    YAlphaMask mask;  // empty for a blank
};
