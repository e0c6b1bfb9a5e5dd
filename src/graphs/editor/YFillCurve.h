#pragma once

#include <span>

#include "graphics/YDrawer.h"

// Fills the area between a row of pixels and a curve that has one place in each column, such as a spectrum; the first
// one belongs to column `left`. Each pixel is drawn once, in rectangles that are as wide as possible.
void YFillCurve(YDrawer& drawer, std::span<const float> rows, int left, int baseRow, YColor color);

// The colour changes evenly from the base row to another one.
struct YFillEnd {
    int row;
    YColor color;
};
void YFillCurve(YDrawer& drawer, std::span<const float> rows, int left, const YFillEnd& base, const YFillEnd& far);
