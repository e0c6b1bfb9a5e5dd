#include <cmath>

#include "Pictures.h"

namespace {

const YColor kInk(0xDC, 0xE2, 0xE8), kRed(0xE8, 0x6C, 0x5A), kGreen(0x6C, 0xC6, 0x86), kBlue(0x6A, 0xA6, 0xEE),
    kAmber(0xE9, 0xB9, 0x3A), kNothing, kDark(0x1A, 0x1E, 0x21);
constexpr double kSize = 16, kLine = 1.7, kThin = 1.3;
constexpr double kTurn = Canvas::kTurn;

// A frame with round corners; the edges are the outer ones. In small sizes its line would be thinner than a pixel.
void Frame(Canvas& c, double left, double top, double right, double bottom, double width, YColor color = kInk) {
    width = std::max(width, c.GetHairline());
    c.RoundBox(left, top, right, bottom, 1.5, color);
    c.RoundBox(left + width, top + width, right - width, bottom - width, 0.5, kNothing);
}

void Cross(Canvas& c, double from, double to, double width, YColor color) {
    c.Line({{from, from}, {to, to}}, width, color);
    c.Line({{from, to}, {to, from}}, width, color);
}

void Sheet(Canvas& c, double left, double top, double right, double bottom) { Frame(c, left, top, right, bottom, 1); }

void Folder(Canvas& c) {
    c.RoundBox(1, 3, 8, 9, 1, kInk);
    c.RoundBox(1, 5, 15, 14, 1.5, kInk);
}

void Disk(Canvas& c) {
    c.RoundBox(2, 2, 14, 14, 1.5, kInk);
    c.Box(5, 2, 11, 6, kNothing);
    c.Box(8, 3, 10, 5, kInk);
    c.Box(4, 9, 12, 14, kNothing);
    c.Box(5, 10, 11, 13, kInk);
}

void Pencil(Canvas& c, double x, double y, double length, YColor color) {
    const double tip = 2.2, half = 1.2;
    c.Polygon({{x, y}, {x + tip + half, y - tip + half}, {x + tip - half, y - tip - half}}, color);
    c.Line({{x + tip + 0.9, y - tip - 0.9}, {x + length, y - length}}, 2 * half + 0.6, color);
}

void Magnifier(Canvas& c) {
    c.Line({{10.4, 10.4}, {14, 14}}, 2.2, kInk);
    c.Ring(6.5, 6.5, 4.8, 1.4, kInk);
}

void ArrowHead(Canvas& c, double x, double y, double angle, double size, YColor color = kInk) {
    const auto corner = [&](double turn, double far) {
        return YPointF{x + far * std::cos(angle + turn), y + far * std::sin(angle + turn)};
    };
    c.Polygon({corner(0, size), corner(kTurn * 0.36, size), corner(-kTurn * 0.36, size)}, color);
}

void Triangle(Canvas& c, double angle) {
    const auto point = [&](double along, double across) {
        return YPointF{8 + along * std::cos(angle) - across * std::sin(angle),
                       8 + along * std::sin(angle) + across * std::cos(angle)};
    };
    c.Line({point(-2, -4), point(2, 0), point(-2, 4)}, 2, kInk);
}

void MoveArrow(Canvas& c, double sign) {
    const auto y = [&](double up) { return 8 - sign * up; };
    c.Line({{8, y(-5.5)}, {8, y(2.5)}}, kLine, kInk);
    c.Line({{4.5, y(-0.5)}, {8, y(3)}, {11.5, y(-0.5)}}, kLine, kInk);
    c.Box(3, std::min(y(4.5), y(6.5)), 13, std::max(y(4.5), y(6.5)), kInk);
}

void CheckBox(Canvas& c) {
    c.RoundBox(2, 2, 14, 14, 2.5, kInk.WithAlpha(190));
    c.RoundBox(2 + c.GetHairline(), 2 + c.GetHairline(), 14 - c.GetHairline(), 14 - c.GetHairline(), 1.8, kDark);
}

void Question(Canvas& c, double x, double y, double size, double width, YColor color) {
    c.Arc(x, y - size * 0.28, size * 0.3, width, kTurn * 0.5, kTurn * 1.12, color);
    c.Disc(x - size * 0.3, y - size * 0.28, width / 2, color);
    c.Line({{x + size * 0.3 * std::cos(kTurn * 0.12), y - size * 0.28 + size * 0.3 * std::sin(kTurn * 0.12)},
            {x, y + size * 0.12},
            {x, y + size * 0.2}},
           width, color);
    c.Disc(x, y + size * 0.5, width * 0.62, color);
}

void Clipboard(Canvas& c) {
    Frame(c, 2, 3, 12, 15, 1);
    c.RoundBox(5, 1, 9, 5, 1, kInk);
}

void Gear(Canvas& c) {
    constexpr int kTeeth = 8;
    for (int i = 0; i < kTeeth; i++) {
        const double angle = kTurn * i / kTeeth;
        c.Line({{8, 8}, {8 + 5.9 * std::cos(angle), 8 + 5.9 * std::sin(angle)}}, 2.1, kInk);
    }
    c.Disc(8, 8, 4.8, kInk);
    c.Disc(8, 8, 2.1, kNothing);
}

void Globe(Canvas& c) {
    c.Ring(8, 8, 6, 1.2, kInk);
    for (const double side : {-1.0, 1.0}) {
        std::vector<YPointF> meridian;
        for (int i = 0; i <= 12; i++) {
            const double angle = kTurn / 2 * i / 12 - kTurn / 4;
            meridian.push_back({8 + side * 2.7 * std::cos(angle), 8 + 6 * std::sin(angle)});
        }
        c.Line(meridian, 1, kInk);
    }
    c.Box(2, 7.5, 14, 8.5, kInk);
}

void Badge(Canvas& c, YColor color) { c.Disc(24, 24, 19, {color, color}); }

}  // namespace

std::vector<Picture> GetIcons() {
    const std::pair<const char*, std::function<void(Canvas&)>> icons[] = {
        {"left", [](Canvas& c) { Triangle(c, kTurn / 2); }},
        {"right", [](Canvas& c) { Triangle(c, 0); }},
        {"up", [](Canvas& c) { Triangle(c, -kTurn / 4); }},
        {"down", [](Canvas& c) { Triangle(c, kTurn / 4); }},
        {"add",
         [](Canvas& c) {
             c.Box(7, 2, 9, 14, kInk);
             c.Box(2, 7, 14, 9, kInk);
         }},
        {"delete", [](Canvas& c) { Cross(c, 4, 12, 2, kRed); }},
        {"moveup", [](Canvas& c) { MoveArrow(c, 1); }},
        {"movedown", [](Canvas& c) { MoveArrow(c, -1); }},
        {"duplicate",
         [](Canvas& c) {
             Sheet(c, 2, 2, 10, 11);
             c.RoundBox(5, 5, 14, 15, 1.5, kNothing);
             c.RoundBox(6, 6, 14, 14, 1.5, kInk);
         }},
        {"report",
         [](Canvas& c) {
             Sheet(c, 3, 1, 13, 15);
             for (const double y : {4, 7, 10})
                 c.Box(5, y, y < 10 ? 11 : 9, y + 1, kInk);
         }},
        {"list",
         [](Canvas& c) {
             for (const double y : {3, 7, 11}) {
                 c.Box(2, y, 4, y + 2, kInk);
                 c.Box(6, y, 14, y + 2, kInk);
             }
         }},
        {"eye",
         [](Canvas& c) {
             std::vector<YPointF> lid;
             for (const double side : {-1.0, 1.0})
                 for (int i = 0; i <= 16; i++) {
                     const double x = side * (i / 8.0 - 1);
                     lid.push_back({8 - 7 * x, 8 + side * 4.3 * (1 - x * x)});
                 }
             c.Polygon(lid, kInk);
             c.Disc(8, 8, 3.2, kNothing);
             c.Disc(8, 8, 1.8, kInk);
         }},
        {"plus",
         [](Canvas& c) {
             c.Box(7.5, 4, 8.5, 13, kInk);
             c.Box(4, 7.5, 13, 8.5, kInk);
         }},
        {"minus", [](Canvas& c) { c.Box(4, 7.5, 13, 8.5, kInk); }},
        {"mul", [](Canvas& c) { Cross(c, 5, 11, kThin, kInk); }},
        {"div",
         [](Canvas& c) {
             c.Box(4, 7.5, 13, 8.5, kInk);
             c.Disc(8.5, 4.5, 1.2, kInk);
             c.Disc(8.5, 11.5, 1.2, kInk);
         }},
        {"close", [](Canvas& c) { Cross(c, 4.5, 11.5, 1.5, kInk); }},
        {"maximize", [](Canvas& c) { Frame(c, 4, 4, 12, 12, 1); }},
        {"unmaximize",
         [](Canvas& c) {
             Frame(c, 6, 3, 13, 10, 1);
             c.RoundBox(3, 6, 10, 13, 1, kNothing);
             Frame(c, 3, 6, 10, 13, 1);
         }},
        {"minimize", [](Canvas& c) { c.Box(4, 8, 12, 9, kInk); }},
        {"help", [](Canvas& c) { Question(c, 8, 7.4, 8.6, 1.4, kInk); }},
        {"collapse",
         [](Canvas& c) {
             c.Line({{4.5, 10}, {8, 6.5}, {11.5, 10}}, 1.5, kInk);
         }},
        {"load",
         [](Canvas& c) {
             Folder(c);
             c.Line({{8, 12}, {8, 8}}, 1.5, kDark);
             c.Line({{6, 9.4}, {8, 7.4}, {10, 9.4}}, 1.5, kDark);
         }},
        {"save", Disk},
        {"saveas",
         [](Canvas& c) {
             Disk(c);
             c.Line({{8, 15}, {15, 8}}, 5, kNothing);
             Pencil(c, 7.5, 15.5, 7, kAmber);
         }},
        {"deletefile",
         [](Canvas& c) {
             Sheet(c, 3, 1, 13, 15);
             Cross(c, 6, 10, 1.6, kRed);
         }},
        {"directory", Folder},
        {"directoryup",
         [](Canvas& c) {
             Folder(c);
             c.Line({{5, 11}, {8, 8}, {11, 11}}, 1.6, kDark);
         }},
        {"cancel", [](Canvas& c) { Cross(c, 4, 12, 2, kInk); }},
        {"ok",
         [](Canvas& c) {
             c.Line({{3, 8.5}, {6.5, 12}, {13, 4.5}}, 2, kGreen);
         }},
        {"default",
         [](Canvas& c) {
             c.Arc(8, 8, 5, kLine, -kTurn * 0.12, kTurn * 0.7, kInk);
             ArrowHead(c, 8 + 5 * std::cos(-kTurn * 0.14), 8 + 5 * std::sin(-kTurn * 0.14), -kTurn * 0.36, 3);
         }},
        {"enable",
         [](Canvas& c) {
             c.Arc(8, 8.5, 5.2, kLine, -kTurn * 0.15, kTurn * 0.65, kInk);
             c.Line({{8, 2.2}, {8, 7.5}}, kLine, kInk);
         }},
        {"pencil", [](Canvas& c) { Pencil(c, 2.5, 13.5, 9.5, kInk); }},
        {"selector",
         [](Canvas& c) {
             Frame(c, 2, 2, 14, 14, 1);
             for (const double gap : {5, 9}) {
                 c.Box(gap, 1, gap + 2, 15, kNothing);
                 c.Box(1, gap, 15, gap + 2, kNothing);
             }
         }},
        {"eraser",
         [](Canvas& c) {
             c.Polygon({{2, 10}, {9, 3}, {13.5, 7.5}, {7.5, 13.5}, {5.5, 13.5}}, kInk);
             c.Line({{5.5, 6.5}, {10, 11}}, 1.1, kNothing);
             c.Box(2, 14, 14, 15, kInk);
         }},
        {"arrow",
         [](Canvas& c) {
             c.Line({{2.5, 8}, {12.5, 8}}, 2, kInk);
             c.Line({{8.5, 4}, {12.5, 8}, {8.5, 12}}, 2, kInk);
         }},
        {"clipboardcopy",
         [](Canvas& c) {
             Sheet(c, 2, 1, 10, 12);
             c.RoundBox(5, 4, 15, 16, 1.5, kNothing);
             Sheet(c, 6, 5, 14, 15);
             c.Box(8, 8, 12, 9, kInk);
             c.Box(8, 11, 12, 12, kInk);
         }},
        {"clipboardpaste",
         [](Canvas& c) {
             Clipboard(c);
             c.RoundBox(6, 7, 16, 16, 1.5, kNothing);
             c.RoundBox(7, 8, 14, 15, 1, kInk);
         }},
        {"process", Gear},
        {"play",
         [](Canvas& c) {
             c.Polygon({{4, 2.5}, {13.5, 8}, {4, 13.5}}, kInk);
         }},
        {"pause",
         [](Canvas& c) {
             c.Box(4, 3, 7, 13, kInk);
             c.Box(9, 3, 12, 13, kInk);
         }},
        {"zoomin",
         [](Canvas& c) {
             Magnifier(c);
             c.Box(4, 6, 9, 7, kInk);
             c.Box(6, 4, 7, 9, kInk);
         }},
        {"zoomout",
         [](Canvas& c) {
             Magnifier(c);
             c.Box(4, 6, 9, 7, kInk);
         }},
        {"zoomdefault",
         [](Canvas& c) {
             Magnifier(c);
             c.Box(6, 4, 7, 9, kInk);
             c.Box(5, 4, 7, 5, kInk);
         }},
        {"bullet1", [](Canvas& c) { c.Disc(8, 8, 3, kInk); }},
        {"bullet2", [](Canvas& c) { c.Ring(8, 8, 2.6, 1.2, kInk); }},
        {"bullet3", [](Canvas& c) { c.Box(6, 6, 10, 10, kInk); }},
        {"checkboxoff", CheckBox},
        {"checkboxon",
         [](Canvas& c) {
             c.RoundBox(2, 2, 14, 14, 2.5, kAmber);
             c.Line({{5, 8.2}, {7.2, 10.6}, {11.2, 5.6}}, 1.8, kDark);
         }},
        {"checkboxgrayed",
         [](Canvas& c) {
             CheckBox(c);
             c.Box(5, 7, 11, 9, kInk);
         }},
        {"www", Globe},
        {"mail",
         [](Canvas& c) {
             Frame(c, 1, 3, 15, 13, 1);
             c.Line({{2, 4.5}, {8, 9}, {14, 4.5}}, 1.2, kInk);
         }},
        {"phone",
         [](Canvas& c) {
             c.Arc(12.6, 3.4, 9, 2.4, kTurn * 0.27, kTurn * 0.48, kInk);
             c.Line({{4, 3.4}, {4.9, 5.4}}, 3.6, kInk);
             c.Line({{10.6, 11.1}, {12.6, 12}}, 3.6, kInk);
         }},
    };
    const std::pair<const char*, std::function<void(Canvas&)>> messages[] = {
        {"yes",
         [](Canvas& c) {
             Badge(c, kGreen);
             c.Line({{15, 25}, {21.5, 31.5}, {33.5, 17.5}}, 4, kDark);
         }},
        {"no",
         [](Canvas& c) {
             Badge(c, kRed);
             Cross(c, 17.5, 30.5, 4, kDark);
         }},
        {"notice",
         [](Canvas& c) {
             Badge(c, kBlue);
             c.Disc(24, 15.5, 2.6, kDark);
             c.Line({{24, 22.5}, {24, 33}}, 4, kDark);
         }},
        {"question",
         [](Canvas& c) {
             Badge(c, kBlue);
             Question(c, 24, 23.5, 20, 3.8, kDark);
         }},
        {"exclamation",
         [](Canvas& c) {
             c.Polygon({{24, 8}, {42, 39}, {6, 39}}, kAmber);
             c.Line({{24, 8}, {42, 39}, {6, 39}, {24, 8}}, 5, kAmber);
             c.Line({{24, 18}, {24, 28}}, 4, kDark);
             c.Disc(24, 35, 2.5, kDark);
         }},
    };
    std::vector<Picture> pictures;
    for (const auto& [name, draw] : icons)
        pictures.push_back({std::string("icon") + name, kSize, kSize, draw});
    for (const auto& [name, draw] : messages)
        pictures.push_back({std::string("bitmap") + name, 48, 48, draw});
    return pictures;
}
