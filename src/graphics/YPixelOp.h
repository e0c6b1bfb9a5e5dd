#pragma once

#include <utility>

#include "graphics/YColor.h"
#include "graphics/YColorOp.h"

// The arithmetic of the colour operations, one pixel at a time, in whole numbers. Each is a type of its own, so that a
// drawing chooses its operation once and the loops over pixels are compiled for it.

// Calls body.operator()<op>() with the operation as a constant; not at all for one that draws nothing.
template <class Body>
void YWithColorOp(YColorOp op, Body&& body) {
    constexpr int kFirst = static_cast<int>(YColorOp::Alphablend);
    [&]<int... offset>(std::integer_sequence<int, offset...>) {
        (void)((op == static_cast<YColorOp>(kFirst + offset) &&
                (body.template operator()<static_cast<YColorOp>(kFirst + offset)>(), true)) ||
               ...);
    }
    (std::make_integer_sequence<int, YEnumCount<YColorOp> - kFirst>());
}

// A share of 255 for the new value, the rest for the old one. Divides by 256, so full white leaves 254.
constexpr int YBlend(int value, int below, int alpha) { return (value * alpha + below * (255 - alpha)) >> 8; }

// Calls change(channel of the drawn colour, channel below) for blue, green and red.
template <class Change>
constexpr void YChangeChannels(YColor& below, YColor color, Change change) {
    below.blue = static_cast<uint8_t>(change(color.blue, below.blue));
    below.green = static_cast<uint8_t>(change(color.green, below.green));
    below.red = static_cast<uint8_t>(change(color.red, below.red));
}

// Moves all channels by one factor, so that the largest becomes `largest` and the hue stays.
constexpr void YScaleToLargest(YColor& below, int largest) {
    const int now = below.Largest();
    if (now == 0)
        below = YColor::Grey(largest, below.alpha);
    else
        YChangeChannels(below, below, [=](int, int d) { return d * largest / now; });
}

// Combines a colour, whose own alpha has gone into `alpha` (0..255) already, with the pixel below.
template <YColorOp op>
constexpr void YCombine(YColor& below, YColor color, int alpha) {
    const auto change = [&](auto formula) { YChangeChannels(below, color, formula); };
    switch (op) {
        case YColorOp::None:
            break;
        case YColorOp::Alphablend:
            change([=](int s, int d) { return YBlend(s, d, alpha); });
            break;
        case YColorOp::Modulate:
            change([=](int s, int d) { return YBlend((s * (d + 1)) >> 8, d, alpha); });
            break;
        case YColorOp::Copy:
            below = color.WithAlpha(alpha);
            break;
        case YColorOp::Overlay:
            if (below.alpha == 0) {
                below = color.WithAlpha(alpha);
            } else {
                change([=](int s, int d) { return YBlend(s, d, alpha); });
                below.alpha = static_cast<uint8_t>(std::min(255, below.alpha + alpha));
            }
            break;
        case YColorOp::Color: {
            const YHSV hsv = below.ToHSV();
            color.FromHSV({color.ToHSV().hue, hsv.saturation, hsv.value});
            change([=](int s, int d) { return YBlend(s, d, alpha); });
            break;
        }
        case YColorOp::Invert:
            change([=](int, int d) { return YBlend(255 - d, d, alpha); });
            break;
        case YColorOp::Add:
            change([=](int s, int d) { return std::min(255, d + ((alpha * (s + 1)) >> 8)); });
            break;
        case YColorOp::Subtract:
            change([=](int s, int d) { return std::max(0, d - ((alpha * (s + 1)) >> 8)); });
            break;
        case YColorOp::Lighten:
            YScaleToLargest(below, std::min(255, below.Largest() + ((alpha * (color.Largest() + 1)) >> 8)));
            break;
        case YColorOp::Darken:
            YScaleToLargest(below, std::max(0, below.Largest() - ((alpha * (256 - color.Largest())) >> 8)));
            break;
        case YColorOp::Difference:
            change([=](int s, int d) { return YBlend(std::max(0, s - d), d, alpha); });
            break;
        case YColorOp::IncContrast:  // 1 to 17 times the distance from the middle
            change([=](int s, int d) {
                return YBlend(std::clamp(127 + (17 * 255 - 16 * s) * (d - 127) / 255, 0, 255), d, alpha);
            });
            break;
        case YColorOp::DecContrast:
            change([=](int s, int d) { return YBlend(127 + s * (d - 127) / 255, d, alpha); });
            break;
        case YColorOp::LightenByContrast:
            change([=](int s, int d) {
                const int white = (alpha * (s + 1)) >> 8;  // what becomes white, counted from there
                return white == 255 ? 255 : std::min(255, d * 255 / (255 - white));
            });
            break;
        case YColorOp::DarkenByContrast:
            change([=](int s, int d) {
                const int black = (alpha * (256 - s)) >> 8;  // what becomes black
                return black >= 255 ? 0 : std::clamp((d - black) * 255 / (255 - black), 0, 255);
            });
            break;
        case YColorOp::AddAndOverflow:
            change([](int s, int d) { return s + d; });
            break;
    }
}

// Pixels of another picture, all at one opacity (0..255).
template <YColorOp op>
struct YSourcePixelOp {
    int opacity;
    void Apply(YColor& below, YColor source) const { YCombine<op>(below, source, (opacity * (source.alpha + 1)) >> 8); }
};

// One colour; the coverage (0..255) tells how much of a pixel the shape covers.
template <YColorOp op>
struct YSolidPixelOp {
    YColor color;
    void Apply(YColor& below, int coverage) const { YCombine<op>(below, color, (coverage * (color.alpha + 1)) >> 8); }
};

// Two colours by turns, as on a chess board.
struct YCheckerPixelOp {
    YColor even;
    YColor odd;
    void Apply(YColor& below, int x, int y) const {
        const YColor color = (x + y) % 2 == 0 ? even : odd;
        YCombine<YColorOp::Alphablend>(below, color, color.alpha);
    }
};
