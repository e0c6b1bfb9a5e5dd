#pragma once

#include <vector>

#include "graphics/YBitmap.h"

// A picture that is drawn from shapes at any scale. Lengths are pixels at scale 1, and a shape replaces what lies below
// it, also with transparency.
class Canvas {
public:
    // A colour, or two between which a shape changes from its top to its bottom.
    struct Paint {
        Paint(YColor color) : top(color), bottom(color) {}
        Paint(YColor top, YColor bottom) : top(top), bottom(bottom) {}
        YColor top, bottom;
    };
    static constexpr double kTurn = 6.283185307179586;

    Canvas(double width, double height, double scale);

    double GetScale() const { return scale_; }
    double GetHairline() const;  // the thinnest line: one pixel, two from scale 1.75 on. See YDrawer::GetLineWidth.

    // The edges of both boxes are moved to whole pixels, so that they are sharp at every scale.
    void Box(double left, double top, double right, double bottom, Paint paint);
    void RoundBox(double left, double top, double right, double bottom, double radius, Paint paint);
    void Polygon(std::vector<YPointF> points, Paint paint);
    void Disc(double x, double y, double radius, Paint paint);
    void Line(const std::vector<YPointF>& points, double width, Paint paint);  // with round ends
    // Angles grow clockwise from the right.
    void Arc(double x, double y, double radius, double width, double from, double to, Paint paint);
    void Ring(double x, double y, double radius, double width, Paint paint) {
        Arc(x, y, radius, width, 0, kTurn, paint);
    }

    YBitmap Finish() const;

private:
    double SnapX(double x) const;
    double SnapY(double y) const;

    double scale_;
    double scaleX_, scaleY_;  // a little less where the picture's edge would lie within a pixel
    YBitmap fine_;            // several small pixels for each one of the result
};
