/*
 * Draws shapes into a bitmap with 8 by 8 small pixels for each pixel of the result, and gets
 * smooth edges when Finish averages them. Boxes, discs, lines and arcs are turned into corner
 * points in lengths at scale 1, and Polygon alone scales these and fills them. The constructor
 * cuts the size down to whole pixels and lowers both scales to fit: a width of 10 at scale 1.25
 * gives 12 pixels and a horizontal scale of 1.2.
 */
#include "Canvas.h"

#include <cmath>

namespace {

constexpr int kFine = 8;  // small pixels along each side of a pixel
constexpr double kHalfFine = 0.5 / kFine;
constexpr double kSlack = 1e-6;  // so that 1.1 times 10 is 11

void AddArc(std::vector<YPointF>& points, double x, double y, double radius, double from, double to) {
    // Twelve steps for each radian, whatever the radius: a quarter turn gets 18 steps and 19
    // points. When to is less than from, the points run backwards, which Arc uses.
    const int steps = std::max(2, static_cast<int>(std::abs(to - from) * 12));
    for (int i = 0; i <= steps; i++) {
        const double angle = from + (to - from) * i / steps;
        points.push_back({x + radius * std::cos(angle), y + radius * std::sin(angle)});
    }
}

YColor Mix(YColor a, YColor b, double part) {
    const auto mix = [&](int x, int y) { return static_cast<int>(std::lround(x + (y - x) * part)); };
    return {mix(a.red, b.red), mix(a.green, b.green), mix(a.blue, b.blue), mix(a.alpha, b.alpha)};
}

// The mean colour of one pixel, in which transparent parts have no say.
YColor Average(const YBitmap& fine, int x, int y) {
    // Colours are weighted by their alpha. With 32 of 64 small pixels opaque white and the rest
    // clear, red is 255 and alpha is (8160 + 32) / 64 = 128. The largest sum, 64 * 255 * 255, fits
    // into an int.
    int red = 0, green = 0, blue = 0, alpha = 0;
    for (int row = y * kFine; row < (y + 1) * kFine; row++)
        for (int column = x * kFine; column < (x + 1) * kFine; column++) {
            const YColor color = fine.GetRow(row)[column];
            red += color.red * color.alpha;
            green += color.green * color.alpha;
            blue += color.blue * color.alpha;
            alpha += color.alpha;
        }
    if (alpha == 0)
        return {};
    const auto part = [&](int sum) { return (sum + alpha / 2) / alpha; };
    return {part(red), part(green), part(blue), (alpha + kFine * kFine / 2) / (kFine * kFine)};
}

// Transparent pixels take the colour of a neighbour, so that a stretched picture gets no dark edges.
void SpreadColors(YBitmap& picture) {
    // The neighbours are read from a copy, or colours just spread would spread again. So they move
    // by one pixel.
    const YBitmap drawn = picture;
    for (int y = 0; y < picture.GetHeight(); y++)
        for (int x = 0; x < picture.GetWidth(); x++)
            for (const auto& [dx, dy] : {YPoint{-1, 0}, {1, 0}, {0, -1}, {0, 1}}) {
                if (drawn.GetRow(y)[x].alpha > 0 || !picture.GetBounds().Contains({x + dx, y + dy}))
                    continue;
                const YColor neighbour = drawn.GetRow(y + dy)[x + dx];
                if (neighbour.alpha > 0)
                    picture.GetRow(y)[x] = neighbour.WithAlpha(0);
            }
}

}  // namespace

// Lengths are cut off as styles do it, and what was drawn up to the edge still ends there.
Canvas::Canvas(double width, double height, double scale)
    : scale_(scale),
      scaleX_(std::floor(width * scale + kSlack) / width),
      scaleY_(std::floor(height * scale + kSlack) / height),
      fine_(static_cast<int>(std::lround(width * scaleX_)) * kFine,
            static_cast<int>(std::lround(height * scaleY_)) * kFine) {}

// At scale 1.5 this is floor(1.75) = 1 pixel, a length of about 0.67. Dividing by the smaller
// scale keeps the line from getting thinner than that in either direction.
double Canvas::GetHairline() const { return std::max(1.0, std::floor(scale_ + 0.25)) / std::min(scaleX_, scaleY_); }
double Canvas::SnapX(double x) const { return std::round(x * scaleX_) / scaleX_; }
double Canvas::SnapY(double y) const { return std::round(y * scaleY_) / scaleY_; }

void Canvas::Polygon(std::vector<YPointF> points, Paint paint) {
    std::vector<YPoint> corners;
    for (const YPointF& point : points) {
        // A small pixel is addressed by its middle: at scale 1, 0.0625 becomes 0 and 0.9375
        // becomes 7, which are the bounds of one whole pixel.
        const auto place = [](double length) { return static_cast<int>(std::lround(length * kFine - 0.5)); };
        corners.push_back({place(point.x * scaleX_), place(point.y * scaleY_)});
    }
    const auto [first, last] = std::ranges::minmax(corners, {}, &YPoint::y);
    const int top = std::max(0, first.y / kFine), bottom = std::min(last.y, fine_.GetHeight() - 1) / kFine;
    // Each row of pixels is filled on its own in one flat colour, which makes the gradient. It
    // runs over the rows that lie within the picture, and a single row takes the top colour.
    for (int row = top; row <= bottom; row++) {
        fine_.SetClipRect({0, row * kFine, fine_.GetWidth() - 1, (row + 1) * kFine - 1});
        const double part = bottom > top ? static_cast<double>(row - top) / (bottom - top) : 0;
        fine_.FillPolygon(corners, Mix(paint.top, paint.bottom, part), YColorOp::Copy);
    }
    fine_.ResetClipRect();
}

void Canvas::Box(double left, double top, double right, double bottom, Paint paint) {
    RoundBox(left, top, right, bottom, 0, paint);
}

void Canvas::RoundBox(double left, double top, double right, double bottom, double radius, Paint paint) {
    const double edge = kHalfFine / scale_;  // polygons include their outline
    left = SnapX(left), top = SnapY(top);
    // At least one pixel remains, so that thin boxes don't vanish. The right edge is worked out
    // before left moves inwards.
    right = std::max(SnapX(right), left + 1 / scaleX_) - edge, left += edge;
    bottom = std::max(SnapY(bottom), top + 1 / scaleY_) - edge, top += edge;
    // Callers may subtract a line from a small radius: a negative one becomes 0, and a large one
    // half the shorter side.
    radius = std::clamp(radius, 0.0, std::min(right - left, bottom - top) / 2);
    std::vector<YPointF> points;
    AddArc(points, right - radius, top + radius, radius, -kTurn / 4, 0);
    AddArc(points, right - radius, bottom - radius, radius, 0, kTurn / 4);
    AddArc(points, left + radius, bottom - radius, radius, kTurn / 4, kTurn / 2);
    AddArc(points, left + radius, top + radius, radius, kTurn / 2, kTurn * 3 / 4);
    Polygon(std::move(points), paint);
}

void Canvas::Disc(double x, double y, double radius, Paint paint) {
    std::vector<YPointF> points;
    AddArc(points, x, y, radius, 0, kTurn);
    Polygon(std::move(points), paint);
}

void Canvas::Line(const std::vector<YPointF>& points, double width, Paint paint) {
    for (size_t i = 0; i < points.size(); i++) {
        Disc(points[i].x, points[i].y, width / 2, paint);
        if (i == 0)
            continue;
        const YPointF a = points[i - 1], b = points[i];
        // Neighbouring points must differ, or this is 0 and the divisions give no usable corners.
        // From (0, 0) to (10, 0) with width 2, dx is 0 and dy is -1: half the width, at right
        // angles to the line.
        const double length = std::hypot(b.x - a.x, b.y - a.y);
        const double dx = (b.y - a.y) / length * width / 2, dy = (a.x - b.x) / length * width / 2;
        Polygon({{a.x + dx, a.y + dy}, {b.x + dx, b.y + dy}, {b.x - dx, b.y - dy}, {a.x - dx, a.y - dy}}, paint);
    }
}

void Canvas::Arc(double x, double y, double radius, double width, double from, double to, Paint paint) {
    std::vector<YPointF> points;
    // The outer edge forwards and the inner one back make one closed outline.
    AddArc(points, x, y, radius + width / 2, from, to);
    AddArc(points, x, y, radius - width / 2, to, from);
    Polygon(std::move(points), paint);
}

YBitmap Canvas::Finish() const {
    YBitmap picture(fine_.GetWidth() / kFine, fine_.GetHeight() / kFine);
    for (int y = 0; y < picture.GetHeight(); y++)
        for (int x = 0; x < picture.GetWidth(); x++)
            picture.GetRow(y)[x] = Average(fine_, x, y);
    SpreadColors(picture);
    return picture;
}
