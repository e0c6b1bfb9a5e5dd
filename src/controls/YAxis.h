#pragma once

#include <algorithm>

#include "graphics/YRect.h"

// Layouts and sizes follow the same rules from left to right and from top to bottom; code that is told the axis holds
// them once.
enum class YAxis { X, Y };

constexpr YAxis YOther(YAxis axis) { return axis == YAxis::X ? YAxis::Y : YAxis::X; }

// A width and a height in pixels, or two weights.
struct YSize {
    int width = 0;
    int height = 0;

    constexpr int& operator[](YAxis axis) { return axis == YAxis::X ? width : height; }
    constexpr int operator[](YAxis axis) const { return axis == YAxis::X ? width : height; }
    constexpr bool IsEmpty() const { return width <= 0 || height <= 0; }
    constexpr YSize Raised(const YSize& other) const {
        return {std::max(width, other.width), std::max(height, other.height)};
    }
    constexpr YSize Limited(const YSize& other) const {
        return {std::min(width, other.width), std::min(height, other.height)};
    }
    constexpr YRect ToRect() const { return YRect::OfSize(width, height); }
    bool operator==(const YSize&) const = default;
};
constexpr YSize operator+(YSize a, YSize b) {
    return {YClampCoordinate(int64_t{a.width} + b.width), YClampCoordinate(int64_t{a.height} + b.height)};
}
constexpr YSize operator-(YSize a, YSize b) {
    return {YClampCoordinate(int64_t{a.width} - b.width), YClampCoordinate(int64_t{a.height} - b.height)};
}
constexpr YSize operator*(int factor, YSize size) {
    return {YClampCoordinate(int64_t{factor} * size.width), YClampCoordinate(int64_t{factor} * size.height)};
}

// The part of a rectangle along one axis; both ends belong to it.
struct YSpan {
    int first = 0;
    int last = -1;

    constexpr int Length() const { return YClampCoordinate(int64_t{last} - first + 1); }
    bool operator==(const YSpan&) const = default;
};

constexpr YSpan YAlong(const YRect& rect, YAxis axis) {
    return axis == YAxis::X ? YSpan{rect.left, rect.right} : YSpan{rect.top, rect.bottom};
}
constexpr YRect YWithSpan(YRect rect, YAxis axis, YSpan span) {
    (axis == YAxis::X ? rect.left : rect.top) = span.first;
    (axis == YAxis::X ? rect.right : rect.bottom) = span.last;
    return rect;
}
constexpr YSize YSizeOf(const YRect& rect) { return {rect.Width(), rect.Height()}; }

// A yes or no for each axis.
struct YAxes {
    bool x = false;
    bool y = false;

    constexpr bool operator[](YAxis axis) const { return axis == YAxis::X ? x : y; }
    constexpr YAxes operator|(YAxes other) const { return {x || other.x, y || other.y}; }
    constexpr YAxes operator&(YAxes other) const { return {x && other.x, y && other.y}; }
    constexpr bool Both() const { return x && y; }
    constexpr bool Any() const { return x || y; }
    bool operator==(const YAxes&) const = default;
};
