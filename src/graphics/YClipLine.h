#pragma once

#include "graphics/YRect.h"

// Cut a line to a rectangle and let it run from left to right. False when nothing is left. Rounding may leave an end
// one pixel outside.
bool YClipLine(const YRect& rect, YPoint& from, YPoint& to);

// The same for fractional places. A rectangle one pixel wide or high takes no such line, nor does one that is not
// finite.
bool YClipLineF(const YRect& rect, YPointF& from, YPointF& to);
