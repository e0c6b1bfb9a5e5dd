#include <cmath>
#include <cstdlib>

#include "graphics/YBitmap.h"
#include "graphics/YClipLine.h"
#include "graphics/YRaster.h"

namespace {

// Walks from one end to the other along the longer axis. Each step is spread over the pixel on the way and the
// neighbour that the ideal line also touches; their coverages add up to 255. No pixel comes twice.
template <class Plot>
void WalkLine(YPoint from, YPoint to, Plot plot) {
    const int64_t width = std::abs(int64_t{to.x} - from.x), height = std::abs(int64_t{to.y} - from.y);
    const bool flat = height < width;
    const int64_t length = flat ? width : height, rise = flat ? height : width;
    const int stepX = to.x < from.x ? -1 : 1, stepY = to.y < from.y ? -1 : 1;
    const int alongX = flat ? stepX : 0, alongY = flat ? 0 : stepY;
    const int acrossX = flat ? 0 : stepX, acrossY = flat ? stepY : 0;

    int x = from.x, y = from.y;
    int64_t error = -length;
    int64_t distance = 0;  // from the pixel to the ideal line, times 512 * length
    for (int64_t i = 0; i < length; i++) {
        const int offset = static_cast<int>(distance / (2 * length));  // -128..128
        const int share = std::abs(offset);
        plot(x, y, 255 - share);
        if (offset > 0)
            plot(x + acrossX, y + acrossY, share);
        else if (offset < 0)
            plot(x - acrossX, y - acrossY, share);
        error += 2 * rise;
        distance += 512 * rise;
        if (error >= 0) {
            error -= 2 * length;
            distance -= 512 * length;
            x += acrossX;
            y += acrossY;
        }
        x += alongX;
        y += alongY;
    }
    plot(x, y, 255);
}

// Samples one pixel apart, each spread over the four pixels around it.
template <class Plot>
void WalkLineF(YPointF from, YPointF to, Plot plot) {
    const double dx = to.x - from.x, dy = to.y - from.y;
    const double length = std::sqrt(dx * dx + dy * dy);
    double stepX = length == 0 ? 1 : dx / length, stepY = length == 0 ? 0 : dy / length;
    const bool steep = std::abs(stepX) < 0.001;
    if (steep && to.y < from.y) {
        std::swap(from, to);
        stepX = -stepX;
        stepY = -stepY;
    }
    double x = from.x, y = from.y;
    do {
        const int column = static_cast<int>(x), row = static_cast<int>(y);
        const int right = static_cast<int>((x - column) * 255.0), below = static_cast<int>((y - row) * 255.0);
        plot(column + 1, row + 1, ((right + 1) * below) >> 8);
        plot(column + 1, row, ((right + 1) * (255 - below)) >> 8);
        plot(column, row + 1, ((256 - right) * below) >> 8);
        plot(column, row, ((256 - right) * (255 - below)) >> 8);
        x += stepX;
        y += stepY;
    } while (steep ? y <= to.y : x <= to.x);
}

}  // namespace

void YBitmap::DrawLine(YPoint from, YPoint to, YColor color, YColorOp op) {
    const YRaster target = GetRaster();
    if (!YClipLine(target.clip, from, to))
        return;
    YWithColorOp(op, [&]<YColorOp kOp>() {
        const YSolidPlotter<kOp> plotter(target, color);
        WalkLine(from, to, [&](int x, int y, int coverage) { plotter.Plot(x, y, coverage); });
    });
}

void YBitmap::DrawPatternLine(YPoint from, YPoint to, YColor evenPixels, YColor oddPixels) {
    const YRaster target = GetRaster();
    if (!YClipLine(target.clip, from, to))
        return;
    const YCheckerPixelOp pattern{evenPixels, oddPixels};
    WalkLine(from, to, [&](int x, int y, int) {
        if (target.clip.Contains({x, y}))
            pattern.Apply(target.Row(y)[x], x, y);
    });
}

void YBitmap::LineTo(YPoint point, YColor color, YColorOp op) {
    if (point != pen_)
        DrawLine(pen_, point, color, op);
    pen_ = point;
}

void YBitmap::PolyLine(std::span<const YPoint> points, YColor color, YColorOp op) {
    if (points.empty())
        return;
    MoveTo(points.front());
    for (YPoint point : points)
        LineTo(point, color, op);
}

void YBitmap::DrawLineF(YPointF from, YPointF to, YColor color, YColorOp op) {
    const YRaster target = GetRaster();
    if (!YClipLineF(target.clip, from, to))
        return;
    YWithColorOp(op, [&]<YColorOp kOp>() {
        const YSolidPlotter<kOp> plotter(target, color);
        WalkLineF(from, to, [&](int x, int y, int coverage) {
            if (coverage != 0)
                plotter.Plot(x, y, coverage);
        });
    });
}

void YBitmap::LineToF(YPointF point, YColor color, YColorOp op) {
    constexpr double kSamePlace = 1e-50;
    if (!(std::abs(point.x - penF_.x) < kSamePlace && std::abs(point.y - penF_.y) < kSamePlace))
        DrawLineF(penF_, point, color, op);
    penF_ = point;
}
