#pragma once

#include "graphics/YColor.h"

// The two loops over pixels in which most of a repaint's time goes, with vector code of their own.

// Puts premultiplied pixels over others at an opacity of 0..255. Divides by 255: white over white stays white, and
// what is below gets more opaque.
void YBlendPremultipliedRow(YColor* below, const YColor* source, int count, int opacity);

// The colour operation Alphablend for pixels that are not premultiplied.
void YAlphablendRow(YColor* below, const YColor* source, int count, int opacity);
