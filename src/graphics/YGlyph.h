#pragma once

#include <array>

#include "graphics/YAlphaMask.h"
#include "graphics/YRect.h"

// One character as a font draws it. Pixels.
struct YGlyph {
    struct Image {
        int left = 0;     // from the pen to the mask
        int top = 0;      // from the top of the font's line to the mask
        YAlphaMask mask;  // empty for a blank
    };
    static constexpr int kSteps = 4;  // places within a pixel at which a letter may begin

    double advance = 0;                // from this character to the next
    std::array<Image, kSteps> images;  // with the pen at each of these places

    // The image for a pen that stands there in a line, and what it covers.
    struct Placed {
        YRect rect;
        const YAlphaMask& mask;
    };
    Placed PlaceAt(double pen, int lineTop) const {
        const double nearest = pen + 0.5 / kSteps, pixel = std::floor(nearest);
        const auto& [left, top, mask] = images[static_cast<int>((nearest - pixel) * kSteps)];
        const YPoint corner = YPoint{YClampCoordinate(static_cast<int64_t>(pixel)), lineTop} + YPoint{left, top};
        return {YRect::At(corner, mask.GetWidth(), mask.GetHeight()), mask};
    }
};
