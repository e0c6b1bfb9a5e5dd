/*
 * Draws one curve from a row position for each pixel column, first the optional area down or up to
 * the base row, then the line on top of it.
 */
#include "graphs/editor/YFunctionGraphT.h"

#include <cmath>

#include "graphs/editor/YFillCurve.h"

void YDrawFunction(YDrawer& drawer, std::span<const float> rows, int left, double baseRow, double farRow, YColor color,
                   const YFunctionLook& look) {
    const auto getEnd = [&](double row, int opacity) {
        return YFillEnd{static_cast<int>(std::lround(row)), color.Faded(opacity)};
    };
    if (look.areaOpacity > 0)
        YFillCurve(drawer, rows, left, getEnd(baseRow, look.areaOpacity),
                   getEnd(farRow, look.farOpacity < 0 ? look.areaOpacity : look.farOpacity));
    // Point i stands at column `left` + i, as in the filled area.
    std::vector<YPointF> points(rows.size());
    for (size_t i = 0; i < rows.size(); i++)
        points[i] = {left + static_cast<double>(i), rows[i]};
    drawer.DrawPolyline(points, color, YColorOp::Alphablend, look.lineWidth);
}
