/*
 * Cuts a line to a rectangle, in whole or in fractional numbers. Both entry points reject or limit
 * extreme input first and then share Clip, which orders the ends by x, cuts at the left and right
 * edges and only then at the top and bottom.
 */
#include "graphics/YClipLine.h"

#include <cmath>
#include <utility>

namespace {

// Bits, so that a place can lie on two sides at once: left and above is 5.
enum Side { kLeft = 1, kRight = 2, kAbove = 4, kBelow = 8 };

template <class Number>
struct Bounds {
    Number left, top, right, bottom;

    int SidesOf(Number x, Number y) const {
        return (x < left ? kLeft : 0) | (x > right ? kRight : 0) | (y < top ? kAbove : 0) | (y > bottom ? kBelow : 0);
    }
};

template <class Number>
bool Clip(const Bounds<Number>& bounds, Number& x0, Number& y0, Number& x1, Number& y1) {
    if (x0 > x1) {
        std::swap(x0, x1);
        std::swap(y0, y1);
    }
    int from = bounds.SidesOf(x0, y0), to = bounds.SidesOf(x1, y1);
    // A side shared by both ends means that the line misses the rectangle.
    if (from & to)
        return false;
    if (from & kLeft) {
        // Only one end lies to the left, so x1 - x0 is above zero. In a rectangle starting at x 0,
        // the line from -5, 0 to 5, 10 gets y0 = 10 * 5 / 10 = 5.
        y0 += (y1 - y0) * (bounds.left - x0) / (x1 - x0);
        x0 = bounds.left;
    }
    if (to & kRight) {
        y1 -= (y1 - y0) * (x1 - bounds.right) / (x1 - x0);
        x1 = bounds.right;
    }
    // The cuts have moved the ends up or down, so their sides are found anew.
    from = bounds.SidesOf(x0, y0);
    to = bounds.SidesOf(x1, y1);
    if (from & to)
        return false;
    const auto cutAt = [&](Number& x, Number& y, Number edge) {
        // x must come first, as it needs the old y. The ends lie on different sides of the edge,
        // so y1 - y0 is not zero.
        x += (x1 - x0) * (edge - y) / (y1 - y0);
        y = edge;
    };
    if (from & kAbove)
        cutAt(x0, y0, bounds.top);
    else if (to & kAbove)
        cutAt(x1, y1, bounds.top);
    if (from & kBelow)
        cutAt(x0, y0, bounds.bottom);
    else if (to & kBelow)
        cutAt(x1, y1, bounds.bottom);
    return true;
}

}  // namespace

bool YClipLine(const YRect& rect, YPoint& from, YPoint& to) {
    if (rect.IsEmpty())
        return false;
    static constexpr int64_t kFarthest = 1 << 30;  // what is farther away lies there, so that products fit
    const auto limit = [](int64_t place) { return std::clamp(place, -kFarthest, kFarthest); };
    int64_t x0 = limit(from.x), y0 = limit(from.y), x1 = limit(to.x), y1 = limit(to.y);
    if (!Clip<int64_t>({rect.left, rect.top, rect.right, rect.bottom}, x0, y0, x1, y1))
        return false;
    from = {static_cast<int>(x0), static_cast<int>(y0)};
    to = {static_cast<int>(x1), static_cast<int>(y1)};
    return true;
}

bool YClipLineF(const YRect& rect, YPointF& from, YPointF& to) {
    if (rect.left >= rect.right || rect.top >= rect.bottom)
        return false;
    constexpr double kFarthest = 1e100;
    // Written as a negation because a comparison with NaN is false, which refuses NaN too.
    for (double place : {from.x, from.y, to.x, to.y})
        if (!(std::abs(place) < kFarthest))
            return false;
    return Clip<double>({double(rect.left), double(rect.top), double(rect.right), double(rect.bottom)}, from.x, from.y,
                        to.x, to.y);
}
