#pragma once

#include <algorithm>

#include "graphics/YPoint.h"

// A rectangle of pixels. Right and bottom belong to it: (0, 0, 9, 9) covers 10 x 10 pixels.
// It is empty when right < left or bottom < top.
struct YRect {
    int left = 0;
    int top = 0;
    int right = -1;
    int bottom = -1;

    static constexpr YRect OfSize(int width, int height) { return {0, 0, width - 1, height - 1}; }
    static constexpr YRect At(YPoint corner, int width, int height) {
        return {corner.x, corner.y, YClampCoordinate(int64_t{corner.x} + width - 1),
                YClampCoordinate(int64_t{corner.y} + height - 1)};
    }
    // In the middle of the area; half a pixel too much goes to the right and the bottom.
    static constexpr YRect Centred(const YRect& area, int width, int height) {
        return At({area.left + (area.Width() - width) / 2, area.top + (area.Height() - height) / 2}, width, height);
    }

    constexpr int Width() const { return YClampCoordinate(int64_t{right} - left + 1); }
    constexpr int Height() const { return YClampCoordinate(int64_t{bottom} - top + 1); }
    constexpr bool IsEmpty() const { return right < left || bottom < top; }
    constexpr YPoint TopLeft() const { return {left, top}; }
    constexpr bool Contains(YPoint point) const {
        return point.x >= left && point.x <= right && point.y >= top && point.y <= bottom;
    }
    // Empty when the two do not overlap.
    constexpr YRect Intersect(const YRect& other) const {
        return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
                std::min(bottom, other.bottom)};
    }
    constexpr YRect GrownBy(int border) const { return {left - border, top - border, right + border, bottom + border}; }
    constexpr YRect MovedBy(YPoint distance) const {
        const YPoint first = TopLeft() + distance, last = YPoint{right, bottom} + distance;
        return {first.x, first.y, last.x, last.y};
    }
    bool operator==(const YRect&) const = default;
};
