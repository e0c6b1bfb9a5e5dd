#pragma once

#include "graphics/YColor.h"

// Puts a premultiplied pixel over another at an opacity of 0..255. Divides by 255: white over white stays white, and
// what is below gets more opaque.
constexpr void YBlendPremultiplied(YColor& below, YColor source, int opacity) {
    const auto multiply = [](int a, int b) { return (a * b + 128 + ((a * b + 128) >> 8)) >> 8; };  // in 255ths
    const int rest = 255 - multiply(source.alpha, opacity);
    const auto blend = [=](int s, int d) { return std::min(255, multiply(s, opacity) + multiply(d, rest)); };
    below = {blend(source.red, below.red), blend(source.green, below.green), blend(source.blue, below.blue),
             blend(source.alpha, below.alpha)};
}

// The loops over pixels in which most of a repaint's time goes, with vector code of their own: the above, and the
// colour operation Alphablend for pixels that are not premultiplied.
void YBlendPremultipliedRow(YColor* below, const YColor* source, int count, int opacity);
void YAlphablendRow(YColor* below, const YColor* source, int count, int opacity);
void YAlphablendRow(YColor* below, YColor color, int count);
