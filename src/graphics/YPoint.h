#pragma once

#include <cmath>
#include <cstdint>

// A pixel's place, or a distance.
struct YPoint {
    int x = 0;
    int y = 0;
    bool operator==(const YPoint&) const = default;
};

// A place between pixels: pixel (x, y) covers the square from there to (x + 1, y + 1).
struct YPointF {
    double x = 0;
    double y = 0;
    bool operator==(const YPointF&) const = default;
};

// Sums of coordinates stop at the ends of their range, so that a hostile one stays far outside every picture.
constexpr int YClampCoordinate(int64_t value) {
    return value < INT32_MIN ? INT32_MIN : value > INT32_MAX ? INT32_MAX : static_cast<int>(value);
}
// As many whole pixels as a width needs.
inline int YWholePixels(double width) { return YClampCoordinate(static_cast<int64_t>(std::ceil(width))); }
constexpr YPoint operator+(YPoint a, YPoint b) {
    return {YClampCoordinate(int64_t{a.x} + b.x), YClampCoordinate(int64_t{a.y} + b.y)};
}
constexpr YPoint operator-(YPoint a, YPoint b) {
    return {YClampCoordinate(int64_t{a.x} - b.x), YClampCoordinate(int64_t{a.y} - b.y)};
}
