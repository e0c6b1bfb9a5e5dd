/*
 * Holds a pixel's colour and its conversion to and from hue, saturation and value. The arithmetic
 * is in whole numbers and constexpr, so a way there and back may be off by rounding.
 */
#pragma once

#include <algorithm>
#include <cstdint>

#include "core/YString.h"

// Hue, saturation and value as bytes; the hue goes round once in 0..255, red is 0.
struct YHSV {
    uint8_t hue;
    uint8_t saturation;
    uint8_t value;
};

// One pixel: in memory blue, green, red, alpha, not premultiplied. Alpha 255 is opaque.
struct YColor {
    uint8_t blue = 0;
    uint8_t green = 0;
    uint8_t red = 0;
    uint8_t alpha = 0;

    constexpr YColor() = default;
    // Takes red first although blue is stored first. Values are cut to their low 8 bits, not
    // limited: 256 becomes 0.
    constexpr YColor(int red, int green, int blue, int alpha = 255)
        : blue(static_cast<uint8_t>(blue)),
          green(static_cast<uint8_t>(green)),
          red(static_cast<uint8_t>(red)),
          alpha(static_cast<uint8_t>(alpha)) {}
    static constexpr YColor Grey(int value, int alpha = 255) { return {value, value, value, alpha}; }

    constexpr YColor WithAlpha(int newAlpha) const { return {red, green, blue, newAlpha}; }
    // The added 1 keeps full values full: 256 * 255 >> 8 = 255.
    constexpr YColor Faded(int opacity) const { return WithAlpha(((alpha + 1) * opacity) >> 8); }  // opacity 0..255
    constexpr YColor Inverted() const { return {255 - red, 255 - green, 255 - blue, alpha}; }
    constexpr int Largest() const { return std::max({red, green, blue}); }

    constexpr YHSV ToHSV() const;
    constexpr void FromHSV(YHSV hsv);  // keeps the alpha
    YString ToText() const;            // RRGGBBAA, as YParseHexColor reads it

    bool operator==(const YColor&) const = default;
};
static_assert(sizeof(YColor) == 4);

// Reads RRGGBBAA from a text of 8 characters and an opaque RRGGBB from any other. Never fails.
YColor YParseHexColor(const YString& text);

constexpr YHSV YColor::ToHSV() const {
    const int largest = Largest();
    const int range = largest - std::min({red, green, blue});
    // Grey has no hue. Black ends here as well, so neither range nor largest is zero in the
    // divisions below.
    if (range == 0)
        return {0, 0, static_cast<uint8_t>(largest)};
    // The largest channel picks a third of the circle, the other two the place around it. For 255,
    // 0, 128 the hue is -128 * 255 / 1530 = -21, which the cast to a byte wraps to 235.
    const int hue = red == largest     ? (green - blue) * 255 / (6 * range)
                    : green == largest ? 85 + (blue - red) * 255 / (6 * range)
                                       : 170 + (red - green) * 255 / (6 * range);
    return {static_cast<uint8_t>(hue), static_cast<uint8_t>(range * 255 / largest), static_cast<uint8_t>(largest)};
}

constexpr void YColor::FromHSV(YHSV hsv) {
    const int v = hsv.value, s = hsv.saturation;
    if (s == 0) {
        *this = Grey(v, alpha);
        return;
    }
    // hue * 6 holds the sixth of the circle above the low 8 bits and the place within it in them:
    // hue 100 gives 600, sixth 2 and fraction 88.
    const int fraction = (hsv.hue * 6) & 255;
    // p is the lowest channel, q falls and t rises with the fraction between p and v.
    const int p = ((255 - s) * (v + 1)) >> 8;
    const int q = ((255 - (((s + 1) * fraction) >> 8)) * (v + 1)) >> 8;
    const int t = ((255 - (((s + 1) * (255 - fraction)) >> 8)) * (v + 1)) >> 8;
    switch ((hsv.hue * 6) >> 8) {
        case 0:
            *this = {v, t, p, alpha};
            break;
        case 1:
            *this = {q, v, p, alpha};
            break;
        case 2:
            *this = {p, v, t, alpha};
            break;
        case 3:
            *this = {p, q, v, alpha};
            break;
        case 4:
            *this = {t, p, v, alpha};
            break;
        // The last sixth, 5, as 255 * 6 >> 8 is the most there can be.
        default:
            *this = {v, p, q, alpha};
            break;
    }
}
