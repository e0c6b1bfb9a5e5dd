#pragma once

#include <span>

#include "graphics/YAlphaMask.h"
#include "graphics/YPoint.h"
#include "graphics/YRect.h"

// The part inside this area of a line through these points, so many pixels wide. It has no gaps and no thicker places
// at its bends, also when it is painted in a transparent colour. The area's upper left corner is the mask's.
YAlphaMask YStrokePolyline(std::span<const YPointF> points, double width, const YRect& area);
