/*
 * Draws a polyline as a coverage mask, from the distance of each nearby pixel to each segment. All
 * segments share one mask, where a pixel keeps its greatest coverage, so overlaps at bends count
 * once.
 */
#include "graphics/YStroke.h"

#include <algorithm>
#include <cmath>

namespace {

// A straight piece, seen from the area's corner.
struct Segment {
    Segment(YPointF from, YPointF to) : from(from), along{to.x - from.x, to.y - from.y} {
        square = along.x * along.x + along.y * along.y;
    }
    double DistanceTo(double x, double y) const {
        const double toX = x - from.x, toY = y - from.y;
        // Share of the way to the nearest point, held between the ends. From (0, 0) to (10, 0),
        // the point (13, 4) gives 1.3, so 1, and distance 5. A segment without length counts as a
        // point.
        const double part = square > 0 ? std::clamp((toX * along.x + toY * along.y) / square, 0.0, 1.0) : 0;
        return std::hypot(toX - part * along.x, toY - part * along.y);
    }
    // Where it runs while it is at most so far from a row; first > last when it never is.
    std::pair<double, double> ColumnsNear(double y, double reach) const {
        double first = 0, last = 1;
        if (along.y != 0) {
            // Shares of the way at which the segment meets the edges of the band around the row.
            // From (0, 0) to (10, 10), row 5 with reach 1 gives 0.4 and 0.6, in the end columns 3
            // to 7.
            const auto [above, below] = std::minmax({(y - reach - from.y) / along.y, (y + reach - from.y) / along.y});
            first = std::max(first, above), last = std::min(last, below);
        } else if (std::abs(y - from.y) > reach) {
            return {1, 0};
        }
        if (first > last)
            return {1, 0};
        const auto [left, right] = std::minmax({from.x + first * along.x, from.x + last * along.x});
        return {left - reach, right + reach};
    }

    YPointF from, along;
    double square;
};

}  // namespace

YAlphaMask YStrokePolyline(std::span<const YPointF> points, double width, const YRect& area) {
    constexpr double kFarthest = 1e9;
    YAlphaMask mask;
    if (area.IsEmpty())
        return mask;
    mask.Create(area.Width(), area.Height());
    // Coverage fades over one pixel around the edge: at width 3 it is 1 at distance 1, 0.5 at 1.5
    // and 0 at 2.
    const double reach = width / 2 + 0.5;
    for (size_t i = 1; i < points.size(); i++) {
        const YPointF from{points[i - 1].x - area.left, points[i - 1].y - area.top};
        const YPointF to{points[i].x - area.left, points[i].y - area.top};
        if (!(std::max({std::abs(from.x), std::abs(from.y), std::abs(to.x), std::abs(to.y)}) < kFarthest))
            continue;
        const Segment segment(from, to);
        // Clamps before the cast, as a double beyond the range of int must not be converted. -1
        // and the length lie just outside the mask, so a range beyond it stays empty.
        const auto limit = [](double place, int length) {
            return static_cast<int>(std::clamp(place, -1.0, length + 0.0));
        };
        const auto [top, bottom] = std::minmax({from.y, to.y});
        const int firstRow = std::max(0, limit(std::ceil(top - reach), mask.GetHeight()));
        const int lastRow = std::min(limit(bottom + reach, mask.GetHeight()), mask.GetHeight() - 1);
        for (int y = firstRow; y <= lastRow; y++) {
            const auto [left, right] = segment.ColumnsNear(y, reach);
            const int first = std::max(0, limit(std::ceil(left), mask.GetWidth()));
            const int last = std::min(limit(right, mask.GetWidth()), mask.GetWidth() - 1);
            uint8_t* row = mask.GetRow(y);
            for (int x = first; x <= last; x++) {
                // A line thinner than a pixel is capped at its width: 0.5 gives at most 128 of
                // 255.
                const double coverage = std::clamp(reach - segment.DistanceTo(x, y), 0.0, std::min(width, 1.0));
                row[x] = std::max(row[x], static_cast<uint8_t>(std::lround(coverage * 255)));
            }
        }
    }
    mask.BuildRuns();
    return mask;
}
