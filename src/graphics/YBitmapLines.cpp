/*
 * Draws thin straight lines by walking along them and handing every pixel they touch, with its
 * coverage, to a callback that paints it. Whole-number end points go through pure integer
 * arithmetic, fractional ones through samples in double precision. A drawing method fetches the
 * raster, gives up if the clip rectangle is empty, and then runs one of the two walks. LineTo and
 * LineToF draw from a pen that each keeps for itself, and move it to the point they were given.
 */
#include <cmath>
#include <cstdlib>

#include "graphics/YBitmap.h"
#include "graphics/YRaster.h"

namespace {

// Both walks visit only what lies in the clip rectangle, and give each pixel what it gets without one: a window that
// repaints a part of a line shows no break.

// Walks along the longer axis. Each step is spread over the pixel on the way and the neighbour that the ideal line also
// touches; their coverages add up to 255. No pixel comes twice.
template <class Plot>
void WalkLine(const YRect& clip, YPoint from, YPoint to, Plot plot) {
    static constexpr int kFarthest = 1 << 29;  // what is farther away lies there, so that products fit
    const auto limit = [](int place) { return std::clamp(place, -kFarthest, kFarthest); };
    // With x growing, only y needs a sign, and the line gets the same pixels whichever end is
    // given first.
    if (from.x > to.x)
        std::swap(from, to);
    const int x0 = limit(from.x), y0 = limit(from.y), width = limit(to.x) - x0, rise = limit(to.y) - y0;
    const int height = std::abs(rise), stepY = rise < 0 ? -1 : 1;
    const bool flat = height < width;
    const int64_t length = flat ? width : height, across = flat ? height : width;

    // The clip edges become step numbers counted from the starting point; for a line that goes up,
    // the bottom edge comes first. Only the longer axis is cut here, so places across it can still
    // lie outside.
    const int start = flat ? clip.left - x0 : stepY > 0 ? clip.top - y0 : y0 - clip.bottom;
    const int end = flat ? clip.right - x0 : stepY > 0 ? clip.bottom - y0 : y0 - clip.top;
    int64_t i = std::max(start, 0);
    const int64_t last = std::min<int64_t>(end, length);
    const int64_t whole = std::max<int64_t>(2 * length, 1);  // one pixel across
    // Computed directly for step i, these equal what stepping from 0 would give, so a cut line
    // matches the full one. Adding length rounds to the nearest pixel: from (0,0) to (4,1), step 1
    // gives 6 / 8, so offset 0 and remainder 6. The product stays below 2^62.
    int64_t offset = (2 * across * i + length) / whole;
    int64_t remainder = (2 * across * i + length) % whole;
    for (; i <= last; i++) {
        // In that line, remainder 6 gives 256 * 2 / 8 = 64: (1,0) gets 191 and (1,1) gets 64. At
        // step 2 the offset is already 1 and the distance -128, so the neighbour is (2,0), behind.
        const int distance = static_cast<int>(256 * (remainder - length) / whole);  // to the ideal line, -128..128
        const int share = std::abs(distance), neighbour = distance < 0 ? -1 : 1;
        const int64_t x = x0 + (flat ? i : offset), y = y0 + stepY * (flat ? offset : i);
        plot(x, y, 255 - share);
        if (share > 0)
            plot(x + (flat ? 0 : neighbour), y + (flat ? neighbour * stepY : 0), share);
        remainder += 2 * across;
        if (remainder >= whole) {
            remainder -= whole;
            offset++;
        }
    }
}

double GetDistance(YPointF from, YPointF to) {
    const double x = to.x - from.x, y = to.y - from.y;
    return std::sqrt(x * x + y * y);
}

// Samples one pixel apart, each spread over the four pixels around it.
template <class Plot>
void WalkLineF(const YRect& clip, YPointF from, YPointF to, Plot plot) {
    constexpr double kFarthest = 1e15;  // a pixel more or less makes no difference there
    // Negated so that NaN is turned away too.
    for (double place : {from.x, from.y, to.x, to.y})
        if (!(std::abs(place) < kFarthest))
            return;
    const double length = GetDistance(from, to);
    const bool steep = std::abs(to.x - from.x) < 0.001 * length;
    // Samples are counted from the first end, so a fixed direction gives the same ones for either
    // order of the end points.
    if (steep ? to.y < from.y : to.x < from.x)
        std::swap(from, to);
    // A line without length becomes a single sample at its place.
    const double stepX = length > 0 ? (to.x - from.x) / length : 1, stepY = length > 0 ? (to.y - from.y) / length : 0;

    double first = 0, last = length;
    const auto keepBetween = [&](double start, double step, int least, int most) {
        // A sample also reaches the next pixel to the right and below, so one that lies a pixel
        // before the clip still counts.
        const double toLeast = least - 1 - start, toMost = most + 1 - start;
        if (step == 0) {
            last = toLeast <= 0 && toMost >= 0 ? last : -1;
            return;
        }
        // Rounded up to a whole step, so that the samples stay where the uncut line has them.
        first = std::max(first, std::ceil(std::min(toLeast / step, toMost / step)));
        last = std::min(last, std::max(toLeast / step, toMost / step));
    };
    keepBetween(from.x, stepX, clip.left, clip.right);
    keepBetween(from.y, stepY, clip.top, clip.bottom);
    for (double i = first; i <= last; i++) {
        const double x = from.x + i * stepX, y = from.y + i * stepY;
        const int column = static_cast<int>(x + 1) - 1, row = static_cast<int>(y + 1) - 1;  // rounded down from -1 on
        // At x = 2.5 and y = 3, right is 127 and below 0: pixel (2,3) gets 129 * 255 >> 8 = 128
        // and (3,3) gets 127. The added 1 lets a sample exactly on a pixel reach the full 255.
        const int right = static_cast<int>((x - column) * 255.0), below = static_cast<int>((y - row) * 255.0);
        plot(column + 1, row + 1, ((right + 1) * below) >> 8);
        plot(column + 1, row, ((right + 1) * (255 - below)) >> 8);
        plot(column, row + 1, ((256 - right) * below) >> 8);
        plot(column, row, ((256 - right) * (255 - below)) >> 8);
    }
}

}  // namespace

void YBitmap::DrawLine(YPoint from, YPoint to, YColor color, YColorOp op) {
    const YRaster target = GetRaster();
    if (target.clip.IsEmpty())
        return;
    YWithColorOp(op, [&]<YColorOp kOp>() {
        const YSolidPlotter<kOp> plotter(target, color);
        WalkLine(target.clip, from, to, [&](int64_t x, int64_t y, int coverage) { plotter.Plot(x, y, coverage); });
    });
}

void YBitmap::DrawPatternLine(YPoint from, YPoint to, YColor evenPixels, YColor oddPixels) {
    const YRaster target = GetRaster();
    if (target.clip.IsEmpty())
        return;
    const YCheckerPixelOp pattern{evenPixels, oddPixels};
    // Coverage is ignored, so the neighbour is painted as fully as the pixel on the way.
    WalkLine(target.clip, from, to, [&](int64_t x, int64_t y, int) {
        const YPoint place{static_cast<int>(x), static_cast<int>(y)};
        // The walk does not cut across the line, so this must come before the row is accessed.
        if (target.clip.Contains(place))
            pattern.Apply(target.Row(place.y)[place.x], place.x, place.y);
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
    if (target.clip.IsEmpty())
        return;
    YWithColorOp(op, [&]<YColorOp kOp>() {
        const YSolidPlotter<kOp> plotter(target, color);
        WalkLineF(target.clip, from, to, [&](int x, int y, int coverage) {
            if (coverage != 0)
                plotter.Plot(x, y, coverage);
        });
    });
}

void YBitmap::LineToF(YPointF point, YColor color, YColorOp op) {
    constexpr double kSamePlace = 1e-50;
    // NaN counts as a different place and is left to WalkLineF, which draws nothing for it.
    if (!(std::abs(point.x - penF_.x) < kSamePlace && std::abs(point.y - penF_.y) < kSamePlace))
        DrawLineF(penF_, point, color, op);
    penF_ = point;
}
