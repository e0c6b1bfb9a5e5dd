/*
 * Draws one value per pixel column, starting at `left`: first the faded area between the values
 * and the base row, if it has any opacity, then the line on top.
 */
#include "effect/editor/YFunctionGraphT.h"

#include <cmath>

#include "graphs/editor/YFillCurve.h"

void YDrawFunction(YDrawer& drawer, std::span<const float> rows, int left, double baseRow, YColor color,
                   const YFunctionLook& look) {
    if (look.areaOpacity > 0)
        YFillCurve(drawer, rows, left, static_cast<int>(std::lround(baseRow)), color.Faded(look.areaOpacity));
    std::vector<YPointF> points(rows.size());
    for (size_t i = 0; i < rows.size(); i++)
        points[i] = {left + static_cast<double>(i), rows[i]};
    drawer.DrawPolyline(points, color, YColorOp::Alphablend, look.lineWidth);
}
