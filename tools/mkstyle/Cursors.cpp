/*
 * Draws the mouse cursors on a field of 32 by 32 and gives each a name and a hot spot. A shape on
 * a Canvas replaces what lies below it, so the order of calls decides what stays visible: a
 * smaller white shape over a black one leaves a dark rim. Outlined does this for shapes that can
 * be drawn in two sizes, while the others layer their parts by hand. GetCursors just collects the
 * drawing functions, which run once they are given a canvas.
 */
#include <cmath>

#include "Pictures.h"

namespace {

const YColor kWhite = YColor::Grey(255), kBlack = YColor::Grey(0);
constexpr double kSize = 32, kMiddle = 16;

// Everything twice: a black shape one pixel larger below the white one.
using Draw = std::function<void(Canvas&, double grow, YColor color)>;
// Shapes that belong together must be drawn in one call of draw. If they were outlined one by one,
// the black of the second would cut through the white of the first.
std::function<void(Canvas&)> Outlined(Draw draw) {
    return [draw](Canvas& c) {
        draw(c, 1, kBlack);
        draw(c, 0, kWhite);
    };
}

void Lines(Canvas& c, std::initializer_list<std::vector<YPointF>> lines, double grow, YColor color) {
    // Half of the added width falls on each side: 4 below 2 leaves a rim of one pixel.
    for (const std::vector<YPointF>& line : lines)
        c.Line(line, 2 + 2 * grow, color);
}

// (dx, dy) must have the length 1, or the arrow grows or shrinks with it; that is why the diagonal
// one passes the root of 0.5 twice. The lambda turns positions along and across the arrow into
// canvas positions: for (0, 1), at(5, 4) is (12, 21).
void DoubleArrow(Canvas& c, double dx, double dy, double grow, YColor color) {
    constexpr double kLength = 9, kWing = 4;
    const auto at = [&](double along, double across) {
        return YPointF{kMiddle + along * dx - across * dy, kMiddle + along * dy + across * dx};
    };
    Lines(c,
          {{at(-kLength, 0), at(kLength, 0)},
           {at(kLength - kWing, -kWing), at(kLength, 0), at(kLength - kWing, kWing)},
           {at(kWing - kLength, -kWing), at(-kLength, 0), at(kWing - kLength, kWing)}},
          grow, color);
}

void Pointer(Canvas& c) {
    const std::vector<YPointF> outline = {{3, 3},     {3, 19},     {6.9, 15.4}, {9.6, 21.2},
                                          {12.2, 20}, {9.6, 14.4}, {14.6, 14},  {3, 3}};
    // The outline ends at its first point, so the line is closed. The polygon then covers the
    // inner half of its width, and one pixel of black stays outside.
    c.Line(outline, 2, kBlack);
    c.Polygon(outline, kWhite);
}

void Hand(Canvas& c, double grow, YColor color) {
    c.Line({{11, 5}, {11, 17}}, 3 + 2 * grow, color);
    for (const double x : {14.0, 17.0, 20.0})
        c.Line({{x, 12.5 + (x - 14) / 4}, {x, 18}}, 3 + 2 * grow, color);
    c.Line({{7, 15}, {10.5, 21}}, 3 + 2 * grow, color);
    c.RoundBox(9.5 - grow, 15 - grow, 21.5 + grow, 25 + grow, 3.5, color);
}

void HandWithFingers(Canvas& c) {
    Outlined(Hand)(c);
    // These lie halfway between the finger lines at 11, 14, 17 and 20. They must follow the
    // outlined hand, whose white would cover them.
    for (const double x : {12.5, 15.5, 18.5})
        c.Line({{x, 14}, {x, 17}}, 1, kBlack);
}

void Hourglass(Canvas& c) {
    c.Polygon({{9, 6}, {23, 6}, {17.5, 16}, {23, 26}, {9, 26}, {14.5, 16}}, kBlack);
    c.Polygon({{11, 7}, {21, 7}, {16, 15.5}}, kWhite);
    c.Polygon({{11, 25}, {21, 25}, {16, 16.5}}, kWhite);
    // Lies on the white of the lower half. The bars come afterwards and cover the ends of both
    // halves.
    c.Polygon({{13, 25}, {19, 25}, {16, 21}}, kBlack);
    c.RoundBox(7, 4, 25, 8, 1, kBlack);
    c.RoundBox(7, 24, 25, 28, 1, kBlack);
    c.Box(8, 5, 24, 7, kWhite);
    c.Box(8, 25, 24, 27, kWhite);
}

void Pen(Canvas& c) {
    c.Line({{4, 27}, {8, 23}}, 3, kBlack);
    c.Line({{8, 23}, {22, 9}}, 6.5, kBlack);
    c.Line({{8.5, 22.5}, {22, 9}}, 4.5, kWhite);
    c.Line({{17.5, 10.5}, {20.5, 13.5}}, 1, kBlack);
}

void Eraser(Canvas& c) {
    c.Line({{9, 23}, {21, 11}}, 10, kBlack);
    c.Line({{9, 23}, {21, 11}}, 8, kWhite);
    // Crosses the body at right angles and is about as long as the white is wide: 8.5 against 8.
    c.Line({{10.5, 15.5}, {16.5, 21.5}}, 1, kBlack);
}

void Selection(Canvas& c) {
    // Dashes of two pixels, black and white in turn, run from 6 to 26 on all four sides.
    for (int i = 6; i < 26; i += 4)
        for (const double edge : {5.0, 26.0}) {
            c.Box(i, edge, i + 2, edge + 1, kBlack);
            c.Box(i + 2, edge, i + 4, edge + 1, kWhite);
            c.Box(edge, i, edge + 1, i + 2, kBlack);
            c.Box(edge, i + 2, edge + 1, i + 4, kWhite);
        }
    Outlined([](Canvas& canvas, double grow, YColor color) {
        canvas.Box(15 - grow, 11 - grow, 17 + grow, 21 + grow, color);
        canvas.Box(11 - grow, 15 - grow, 21 + grow, 17 + grow, color);
    })(c);
}

}  // namespace

std::vector<Cursor> GetCursors() {
    const YPoint middle{16, 16};
    const struct {
        const char* name;
        YPoint hotSpot;
        std::function<void(Canvas&)> draw;
    } cursors[] = {
        {"arrow", {2, 2}, Pointer},
        {"wait", middle, Hourglass},
        {"cross", middle, Outlined([](Canvas& c, double grow, YColor color) {
             // One pixel wide, on pixel 16 where the hot spot is; the black one below is three
             // wide.
             c.Box(16 - grow, 5 - grow, 17 + grow, 28 + grow, color);
             c.Box(5 - grow, 16 - grow, 28 + grow, 17 + grow, color);
         })},
        {"ibeam", middle, Outlined([](Canvas& c, double grow, YColor color) {
             c.Box(16 - grow, 7 - grow, 17 + grow, 26 + grow, color);
             for (const double y : {7.0, 25.0})
                 c.Box(13 - grow, y - grow, 20 + grow, y + 1 + grow, color);
         })},
        {"link", {11, 3}, HandWithFingers},
        {"no", middle, Outlined([](Canvas& c, double grow, YColor color) {
             c.Ring(kMiddle, kMiddle, 9, 2.5 + 2 * grow, color);
             c.Line({{10, 10}, {22, 22}}, 2.5 + 2 * grow, color);
         })},
        {"pen", {3, 28}, Pen},
        {"eraser", {6, 26}, Eraser},
        {"selection", middle, Selection},
        {"move", middle, Outlined([](Canvas& c, double grow, YColor color) {
             DoubleArrow(c, 1, 0, grow, color);
             DoubleArrow(c, 0, 1, grow, color);
         })},
        {"size", middle, Outlined([](Canvas& c, double grow, YColor color) {
             DoubleArrow(c, std::sqrt(0.5), std::sqrt(0.5), grow, color);
         })},
        {"arrowud", middle, Outlined([](Canvas& c, double grow, YColor color) { DoubleArrow(c, 0, 1, grow, color); })},
        {"arrowlr", middle, Outlined([](Canvas& c, double grow, YColor color) { DoubleArrow(c, 1, 0, grow, color); })},
        {"hollow", middle, Outlined([](Canvas& c, double grow, YColor color) {
             c.Ring(kMiddle + 0.5, kMiddle + 0.5, 3, 1 + 2 * grow, color);
         })},
    };
    std::vector<Cursor> made;
    for (const auto& [name, hotSpot, draw] : cursors)
        made.push_back({{std::string("cursor") + name, kSize, kSize, draw}, hotSpot});
    return made;
}
