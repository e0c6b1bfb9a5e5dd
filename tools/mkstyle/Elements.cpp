/*
 * Describes the parts of the controls in greys, each as a Picture with a name, a size at scale 1
 * and a function that paints it on a Canvas. The Make functions capture their arguments by value,
 * and nothing is drawn until the painting function is called. The states of a control have
 * pictures of equal size that differ in their greys or in an added mark. Within a picture, later
 * shapes replace earlier ones even where they are translucent, so the layers must keep their
 * order.
 */
#include "Pictures.h"

namespace {

constexpr double kTurn = Canvas::kTurn;

constexpr YColor Grey(int value, int alpha = 255) { return YColor::Grey(value, alpha); }

// A raised or sunken area with round corners. The definition stretches its middle.
struct Surface {
    double radius;
    YColor outline;
    YColor edge;  // the upper edge inside the outline, where light falls on it
    YColor top, bottom;
};

void Draw(Canvas& c, double width, double height, const Surface& surface) {
    const double line = c.GetHairline();
    c.RoundBox(0, 0, width, height, surface.radius, surface.outline);
    c.RoundBox(line, line, width - line, height - line, surface.radius - line, surface.edge);
    // Starts one line lower than the edge, so that just the edge's upper line stays visible. A
    // surface whose edge has the same grey as its top, such as the panel, shows none.
    c.RoundBox(line, 2 * line, width - line, height - line, surface.radius - line, {surface.top, surface.bottom});
}

Picture MakeSurface(const char* id, const Surface& surface, double width = 24, double height = 24) {
    // The copy matters: surface refers to an argument that is gone by the time the picture is
    // drawn.
    return {id, width, height, [=](Canvas& c) { Draw(c, width, height, surface); }};
}

// The groove around the cap of a dial: its ends are the lowest and the highest value.
struct Groove {
    // A size of 64 gives a width of 4.48 and a radius of 29.26, so the outer edge is at 31.5, half
    // a pixel inside the picture. The radius is computed from width, which must stay declared
    // before it.
    explicit Groove(double size) : width(size * 0.07), radius((size - width) / 2 - 0.5) {}
    void Draw(Canvas& c, double middle, YColor color) const {
        // From 135 to 405 degrees clockwise: three quarters of a turn from the lower left to the
        // lower right, open at the bottom.
        c.Arc(middle, middle, radius, width, kTurn * 3 / 8, kTurn * 9 / 8, color);
    }
    double width, radius;
};

Picture MakeDial(const char* id, double size, bool hasFocus) {
    return {id, size, size, [=](Canvas& c) {
                const double middle = size / 2, line = c.GetHairline();
                const Groove groove(size);
                groove.Draw(c, middle, Grey(hasFocus ? 128 : 74));
                const double cap = groove.radius - groove.width * 1.4;
                c.Disc(middle, middle, cap, Grey(hasFocus ? 170 : 18));
                c.Disc(middle, middle, cap - line, {Grey(112), Grey(62)});
                c.Disc(middle, middle, cap - 2 * line, {Grey(80), Grey(58)});
            }};
}

// The lit part of the groove.
Picture MakeDialArc(const char* id, double size) {
    // Uses the same Groove as MakeDial, so that for equal sizes the two cover each other exactly.
    return {id, size, size, [=](Canvas& c) { Groove(size).Draw(c, size / 2, Grey(235)); }};
}

Picture MakeDot(const char* id, double size) {
    return {id, size, size, [=](Canvas& c) {
                c.Disc(size / 2, size / 2, size / 2, Grey(16, 110));
                c.Disc(size / 2, size / 2, size / 2 - 1, Grey(245));
            }};
}

void DrawBox(Canvas& c, double size, bool isOn) {
    const double line = c.GetHairline();
    c.RoundBox(1, 1, size - 1, size - 1, 3.2, Grey(isOn ? 235 : 128));
    if (!isOn)
        c.RoundBox(1 + line, 1 + line, size - 1 - line, size - 1 - line, 3.2 - line, Grey(24));
}

std::vector<Picture> MakeCheckBoxes(const std::string& prefix, double size) {
    // The tick is laid out for a size of 16. For 14, unit is 0.875 and the tick's left end lies at
    // 7 - 2.8 = 4.2. The dash of the grayed box isn't scaled and stays 6 by 2.
    const double middle = size / 2, unit = size / 16;
    return {{prefix + "off", size, size, [=](Canvas& c) { DrawBox(c, size, false); }},
            {prefix + "on", size, size,
             [=](Canvas& c) {
                 DrawBox(c, size, true);
                 c.Line({{middle - 3.2 * unit, middle + 0.2 * unit},
                         {middle - 0.9 * unit, middle + 2.6 * unit},
                         {middle + 3.4 * unit, middle - 2.6 * unit}},
                        2 * unit, Grey(18));
             }},
            {prefix + "grayed", size, size, [=](Canvas& c) {
                 DrawBox(c, size, false);
                 c.RoundBox(middle - 3, middle - 1, middle + 3, middle + 1, 0, Grey(170));
             }}};
}

void DrawRadio(Canvas& c, bool isOn) {
    c.Disc(8, 8, 7, Grey(isOn ? 235 : 128));
    c.Disc(8, 8, 7 - c.GetHairline(), isOn ? Grey(235) : Grey(24));
}

void DrawChevron(Canvas& c, double x, double y, double dx, double dy) {
    const double wing = 3;
    // (dx, dy) is where the tip points. For (-1, 0) at (6.5, 7) the line runs from (8, 10) over
    // the tip at (5, 7) to (8, 4).
    c.Line({{x - dx * 1.5 - dy * wing, y - dy * 1.5 - dx * wing},
            {x + dx * 1.5, y + dy * 1.5},
            {x - dx * 1.5 + dy * wing, y - dy * 1.5 + dx * wing}},
           1.3, Grey(150));
}

}  // namespace

std::vector<Picture> GetElements() {
    const YColor clear = Grey(0, 0);
    std::vector<Picture> pictures = {
        MakeSurface("panel", {6, Grey(52), Grey(42), Grey(42), Grey(42)}),
        MakeSurface("caption", {6, Grey(60), Grey(60), Grey(56), Grey(56)}, 24, 96),
        MakeSurface("well", {4, Grey(50), Grey(17), Grey(21), Grey(21)}),
        MakeSurface("wellhover", {4, Grey(92), Grey(17), Grey(21), Grey(21)}),
        MakeSurface("wellfocus", {4, Grey(140), Grey(17), Grey(21), Grey(21)}),
        MakeSurface("wellfocushover", {4, Grey(180), Grey(17), Grey(21), Grey(21)}),
        MakeSurface("button", {4.5, Grey(20), Grey(92), Grey(72), Grey(64)}),
        MakeSurface("buttonfocus", {4.5, Grey(140), Grey(92), Grey(72), Grey(64)}),
        MakeSurface("buttondown", {4.5, Grey(200), Grey(84), Grey(84), Grey(92)}),
        // The focus on a button that is down: its outline is twice as strong.
        {"buttondownfocus", 24, 24,
         [](Canvas& c) {
             const double line = 2 * c.GetHairline();
             c.RoundBox(0, 0, 24, 24, 4.5, Grey(255));
             c.RoundBox(line, line, 24 - line, 24 - line, 4.5 - line, {Grey(84), Grey(92)});
         }},
        MakeSurface("valuefield", {4, Grey(50), Grey(34), Grey(34), Grey(34)}),
        // A value: light that rises from a bright line. It leaves the outline of the field below it free.
        {"level", 24, 24,
         [](Canvas& c) {
             const double line = c.GetHairline();
             // Fills everything with the bright grey first. The next two shapes replace it except
             // for the lowest line, from 22 to 23 at scale 1.
             c.RoundBox(line, line, 24 - line, 24 - line, 3, Grey(240));
             c.RoundBox(line, line, 24 - line, 14, 3, {Grey(235, 40), Grey(235, 70)});
             // Covers the round lower corners of the shape before. At scale 1 the alpha values
             // meet almost evenly: 60 in row 9, 58 in row 10.
             c.Box(line, 10, 24 - line, 22 - line, {Grey(235, 58), Grey(235, 100)});
         }},
        MakeDial("dial64", 64, false),
        MakeDial("dial64focus", 64, true),
        MakeDialArc("arc64", 64),
        MakeDial("dial40", 40, false),
        MakeDial("dial40focus", 40, true),
        MakeDialArc("arc40", 40),
        MakeDot("dot10", 10),
        MakeDot("dot8", 8),
        {"knobspace", 104, 40, [=](Canvas& c) { c.Box(0, 0, 104, 40, clear); }},
        {"radiooff", 16, 16, [](Canvas& c) { DrawRadio(c, false); }},
        {"radioon", 16, 16,
         [](Canvas& c) {
             DrawRadio(c, true);
             c.Disc(8, 8, 2.7, Grey(18));
         }},
        {"radiograyed", 16, 16,
         [](Canvas& c) {
             DrawRadio(c, false);
             c.Disc(8, 8, 2.7, Grey(150));
         }},
        {"hscroll", 44, 14,
         [](Canvas& c) {
             DrawChevron(c, 6.5, 7, -1, 0);
             DrawChevron(c, 37.5, 7, 1, 0);
         }},
        {"vscroll", 14, 44,
         [](Canvas& c) {
             DrawChevron(c, 7, 6.5, 0, -1);
             DrawChevron(c, 7, 37.5, 0, 1);
         }},
        {"tab", 24, 24, [](Canvas& c) { c.RoundBox(0, 2, 24, 32, 4, Grey(32)); }},
        {"tabselected", 24, 24,
         [](Canvas& c) {
             // Reaches down to 32 in a picture of 24, so the lower round corners are cut off and
             // the sides end straight.
             c.RoundBox(0, 2, 24, 32, 4, Grey(235, 64));
             c.Box(0, 22, 24, 24, Grey(240));
         }},
    };
    // Gives checkoff, checkon and checkgrayed with a size of 16, and the same three for listcheck
    // with 14.
    for (const auto& [prefix, size] : {std::pair<const char*, double>{"check", 16}, {"listcheck", 14}})
        for (Picture& picture : MakeCheckBoxes(prefix, size))
            pictures.push_back(std::move(picture));
    return pictures;
}
