/*
 * Draws rectangles, circles and rounded rectangles, as outlines or filled, into the pixels of a
 * bitmap. The methods fetch the raster, and YWithColorOp then turns the run-time op into a
 * template argument, so that a plotter made for this op does the work. Straight stretches go
 * through Fill, single pixels through Plot with a coverage of 0 to 255 that smooths the curves.
 * Rectangles include their right and bottom pixels. Rounded shapes are cut at the corner centres
 * into pieces that must not overlap, because a pixel blended twice would stand out.
 */
#include <cmath>
#include <cstdlib>

#include "graphics/YBitmap.h"
#include "graphics/YRaster.h"

namespace {

constexpr int kLargestRadius = 46340;  // its square fits 32 bits; nobody sees the bend of a larger circle

// The four quarters of a circle around four centres, which fall together for a whole circle.
struct Corners {
    int64_t left, top, right, bottom;
    int radius;

    static Corners Of(const YRect& rect, int radius) {
        const int64_t shorter = std::min(int64_t{rect.right} - rect.left, int64_t{rect.bottom} - rect.top);
        // Half the shorter side is the limit, so the centres never cross: the rectangle 0, 0, 9, 5
        // with radius 4 gets min(5 / 2, 4) = 2 and centres at 2, 2, 7, 3. A negative radius counts
        // as 0 and puts the centres on the corners themselves. The rectangle must not be empty.
        radius = static_cast<int>(std::min<int64_t>({shorter / 2, std::max(radius, 0), kLargestRadius}));
        return {int64_t{rect.left} + radius, int64_t{rect.top} + radius, int64_t{rect.right} - radius,
                int64_t{rect.bottom} - radius, radius};
    }
};

// The quarters without the points straight beside, above and below their centres. Every step spreads the ring over the
// pixel just beyond it and the one just inside; no pixel comes twice.
template <class Plotter>
void DrawArcs(const Plotter& plotter, const Corners& centres) {
    const double square = double(centres.radius) * centres.radius;
    const auto plotAbove = [&](int64_t along, int64_t away, int coverage) {
        plotter.Plot(centres.right + along, centres.bottom + away, coverage);
        plotter.Plot(centres.right + along, centres.top - away, coverage);
        plotter.Plot(centres.left - along, centres.bottom + away, coverage);
        plotter.Plot(centres.left - along, centres.top - away, coverage);
    };
    for (int step = 1;; step++) {
        // With radius 5, step 1 gives sqrt(24) = 4.899: the pixel at 5 gets 229 and the one at 4
        // the other 26. At step = radius the root is 0 and outer is 1, so the loop ends before the
        // root could be taken of a negative number.
        const auto exact = static_cast<float>(std::sqrt(square - double(step) * step));
        // Adding 1 before cutting off moves whole distances outward too: exact 4 gives outer 5
        // with coverage 0, and the pixel at 4 gets the full 255.
        const int outer = static_cast<int>(exact + 1.0);
        const float beyond = std::abs(static_cast<float>(outer - double(exact)));
        const int coverage = static_cast<int>(255.0 - beyond * 255.0);
        plotAbove(step, outer, coverage);
        if (outer <= step)  // beyond the diagonal
            return;
        // The same pixel mirrored at the diagonal, so the steps need to walk only an eighth of the
        // circle.
        plotAbove(outer, step, coverage);
        plotAbove(step, outer - 1, 255 - coverage);
        if (outer == step + 1)  // the inner pixels lie on the diagonal
            return;
        plotAbove(outer - 1, step, 255 - coverage);
    }
}

// How much of the pixel at this distance from the centre lies inside the circle.
int DiscCoverage(int radius, int64_t dx, int64_t dy) {
    const auto distance = static_cast<float>(std::sqrt(double(dx * dx + dy * dy)));
    // A pixel up to the radius away counts in full, one a whole pixel farther not at all. With
    // radius 5, the pixel at 4, 4 lies 5.657 away and gets 0.343 * 255 = 87.
    const float inside = static_cast<float>(radius) - distance;
    return static_cast<int>(std::clamp(inside + 1.0, 0.0, 1.0) * 255.0);
}

}  // namespace

void YBitmap::DrawRectangle(const YRect& rect, YColor color, YColorOp op) {
    const YRaster target = GetRaster();
    constexpr int kOpaqueFrom = 240;
    // On a system raster a copied colour is stored with alpha 255, and a blended one from alpha
    // 240 on is copied as if it were opaque; 239 still blends.
    if (target.isSystem && (op == YColorOp::Copy || (op == YColorOp::Alphablend && color.alpha >= kOpaqueFrom))) {
        color.alpha = 255;
        op = YColorOp::Copy;
    }
    YWithColorOp(op, [&]<YColorOp kOp>() {
        const YSolidPlotter<kOp> plotter(target, color);
        const auto [left, right] = std::minmax(rect.left, rect.right);
        plotter.Fill(left, rect.top, right, rect.top);
        // A rectangle one row high has a single edge here; drawing it again would blend it twice.
        if (rect.bottom != rect.top)
            plotter.Fill(left, rect.bottom, right, rect.bottom);
        // The corner pixels belong to the top and bottom edges, so the sides run one row short at
        // both ends: rows 2 to 5 leave 3 and 4.
        const int64_t firstRow = int64_t{rect.top} + 1, lastRow = int64_t{rect.bottom} - 1;
        plotter.Fill(rect.left, firstRow, rect.left, lastRow);
        if (rect.right != rect.left)
            plotter.Fill(rect.right, firstRow, rect.right, lastRow);
    });
}

void YBitmap::FillRectangle(const YRect& rect, YColor color, YColorOp op) {
    const YRaster target = GetRaster();
    if (op == YColorOp::Alphablend && color.alpha == 255)
        op = YColorOp::Copy;  // exactly this colour, where blending would lose one step
    YWithColorOp(op, [&]<YColorOp kOp>() {
        YSolidPlotter<kOp>(target, color).Fill(rect.left, rect.top, rect.right, rect.bottom);
    });
}

void YBitmap::DrawCircle(YPoint centre, int radius, YColor color, YColorOp op) {
    const YRaster target = GetRaster();
    // A radius too large draws nothing here, whereas Corners::Of cuts it down.
    if (radius < 0 || radius > kLargestRadius)
        return;
    YWithColorOp(op, [&]<YColorOp kOp>() {
        const YSolidPlotter<kOp> plotter(target, color);
        const int64_t x = centre.x, y = centre.y;
        // The points straight below, above and beside the centre, which DrawArcs leaves out. They
        // lie exactly on the circle and need no smoothing.
        plotter.Plot(x, y + radius, 255);
        plotter.Plot(x, y - radius, 255);
        plotter.Plot(x + radius, y, 255);
        plotter.Plot(x - radius, y, 255);
        if (radius > 0)
            DrawArcs(plotter, {x, y, x, y, radius});
    });
}

void YBitmap::FillCircle(YPoint centre, int radius, YColor color, YColorOp op) {
    const YRaster target = GetRaster();
    if (radius < 1 || radius > kLargestRadius)
        return;
    YWithColorOp(op, [&]<YColorOp kOp>() {
        const YSolidPlotter<kOp> plotter(target, color);
        // Rows and columns are cut to the clip before the loops, so a huge circle costs only what
        // is visible of it.
        const int64_t first = std::max<int64_t>(int64_t{target.clip.top} - centre.y, -radius);
        const int64_t last = std::min<int64_t>(int64_t{target.clip.bottom} - centre.y, radius);
        for (int64_t dy = first; dy <= last; dy++) {
            // Measured at the row's edge nearer to the centre, where the circle is wider: radius 5
            // and dy 3 give sqrt(25 - 6.25) = 4.33 and a halfWidth of 4.
            const float inner = static_cast<float>(std::abs(dy)) - 0.5f;
            const auto square = static_cast<float>(double(radius) * radius - double(inner) * inner);
            const int halfWidth = static_cast<int>(static_cast<float>(std::sqrt(double(square))) + 0.5);
            const int64_t y = centre.y + dy;
            const int64_t from = std::max<int64_t>(int64_t{target.clip.left} - centre.x, -halfWidth);
            const int64_t to = std::min<int64_t>(int64_t{target.clip.right} - centre.x, halfWidth);
            // The topmost and the lowest row are smoothed all along, the others at their ends.
            const int coveredWidth = std::abs(dy) == radius ? -1 : halfWidth - 1;
            for (int64_t dx = from; dx <= to; dx++) {
                // A coveredWidth of -1 lets no column pass. In the lowest row of radius 5 the
                // columns 0, 1 and 2 then get 255, 229 and 156.
                const bool covered = std::abs(dx) <= coveredWidth;
                plotter.Plot(centre.x + dx, y, covered ? 255 : DiscCoverage(radius, dx, dy));
            }
        }
    });
}

void YBitmap::DrawRoundRectangle(const YRect& rect, int radius, YColor color, YColorOp op) {
    const YRaster target = GetRaster();
    if (rect.IsEmpty())
        return;
    const Corners centres = Corners::Of(rect, radius);
    YWithColorOp(op, [&]<YColorOp kOp>() {
        const YSolidPlotter<kOp> plotter(target, color);
        plotter.Fill(centres.left, rect.top, centres.right, rect.top);
        if (rect.bottom > rect.top)
            plotter.Fill(centres.left, rect.bottom, centres.right, rect.bottom);
        const int64_t cornerRow = centres.radius > 0 ? 0 : 1;  // square corners belong to the top and bottom edges
        // With round corners the sides include the rows of the centres, since the arcs start one
        // pixel beyond them.
        plotter.Fill(rect.left, centres.top + cornerRow, rect.left, centres.bottom - cornerRow);
        if (rect.right > rect.left)
            plotter.Fill(rect.right, centres.top + cornerRow, rect.right, centres.bottom - cornerRow);
        if (centres.radius > 0)
            DrawArcs(plotter, centres);
    });
}

void YBitmap::FillRoundRectangle(const YRect& rect, int radius, YColor color, YColorOp op) {
    const YRaster target = GetRaster();
    if (rect.IsEmpty())
        return;
    const Corners centres = Corners::Of(rect, radius);
    YWithColorOp(op, [&]<YColorOp kOp>() {
        const YSolidPlotter<kOp> plotter(target, color);
        // The full-width band takes in the rows of the centres; the loop starts at dy 1 so as not
        // to touch them again.
        plotter.Fill(rect.left, centres.top, rect.right, centres.bottom);
        for (int dy = 1; dy <= centres.radius; dy++) {
            // The two rows of a dy are done together, so they are skipped only when both lie
            // outside the clip.
            if (centres.top - dy < target.clip.top && centres.bottom + dy > target.clip.bottom)
                continue;
            const float inner = static_cast<float>(dy) - 0.5f;
            const float square = static_cast<float>(double(centres.radius) * centres.radius - double(inner * inner));
            const int reach = static_cast<int>(std::sqrt(square) + 0.99f);  // columns beside the corner's centre
            const int smoothed = dy == centres.radius ? reach : std::min(reach, 1);  // of them, from the outside
            for (const int64_t y : {centres.top - dy, centres.bottom + dy}) {
                // With radius 5 and dy 3, reach is 5: the fill goes 4 columns beyond the centres
                // and the fifth gets 43. At dy 5, reach and smoothed are both 3, so the fill ends
                // at the centres.
                plotter.Fill(centres.left - reach + smoothed, y, centres.right + reach - smoothed, y);
                for (int dx = reach; dx > reach - smoothed; dx--) {
                    const int coverage = DiscCoverage(centres.radius, dx, dy);
                    plotter.Plot(centres.left - dx, y, coverage);
                    plotter.Plot(centres.right + dx, y, coverage);
                }
            }
        }
    });
}
