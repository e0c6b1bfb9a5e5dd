/*
 * Checks the shapes themselves: exact coverage of small ones, and for larger ones rules that hold
 * whatever the coverage is. No pixel is touched twice, nothing is changed outside the clip
 * rectangle, bad input draws nothing, and painting in strips gives the same picture as painting at
 * once. DrawEverything calls the drawing operations with one rectangle and is shared by the tests
 * for clipping and for unknown operations.
 */
#include <cmath>
#include <ctime>
#include <limits>

#include "Pictures.h"

// The expected rows are text with one entry for a pixel: a dot for a pixel left alone, otherwise
// its coverage up to 255. A drawn coverage of 0 is written as 0 and differs from a dot.
TEST(Shapes, CoverTheirPixels) {
    struct {
        const char* name;
        void (*draw)(YDrawer&, YColor, YColorOp);
        std::vector<std::string> rows;
    } cases[] = {
        {"round rectangle, filled",
         [](YDrawer& d, YColor c, YColorOp op) {
             // The corner pixel gets 43 here, while the disc of radius 2 below leaves it alone;
             // the two shapes are not interchangeable.
             d.FillRoundRectangle({0, 0, 4, 4}, 2, c, op);
         },
         {"43 194 255 194 43", "194 255 255 255 194", "255 255 255 255 255", "194 255 255 255 194",
          "43 194 255 194 43"}},
        {"larger round rectangle, filled",
         [](YDrawer& d, YColor c, YColorOp op) {
             d.FillRoundRectangle({0, 0, 6, 6}, 3, c, op);
         },
         {". 100 213 255 213 100 .", "100 255 255 255 255 255 100", "213 255 255 255 255 255 213",
          "255 255 255 255 255 255 255", "213 255 255 255 255 255 213", "100 255 255 255 255 255 100",
          ". 100 213 255 213 100 ."}},
        {"round rectangle",
         [](YDrawer& d, YColor c, YColorOp op) {
             d.RoundRectangle({0, 0, 4, 4}, 2, c, op);
         },
         {". 186 255 186 .", "186 69 . 69 186", "255 . . . 255", "186 69 . 69 186", ". 186 255 186 ."}},
        {"round rectangle with the largest radius that fits",
         [](YDrawer& d, YColor c, YColorOp op) {
             // The radius is cut to what fits, 1 for three pixels, and the result equals the
             // circle of radius 1.
             d.RoundRectangle({0, 0, 2, 2}, 100, c, op);
         },
         {"0 255 0", "255 . 255", "0 255 0"}},
        {"round rectangle without radius",
         [](YDrawer& d, YColor c, YColorOp op) {
             d.RoundRectangle({0, 0, 2, 2}, 0, c, op);
         },
         {"255 255 255", "255 . 255", "255 255 255"}},
        {"circle of radius 1",
         [](YDrawer& d, YColor c, YColorOp op) {
             d.Circle({1, 1}, 1, c, op);
         },
         {"0 255 0", "255 . 255", "0 255 0"}},
        {"circle of radius 2",
         [](YDrawer& d, YColor c, YColorOp op) {
             d.Circle({2, 2}, 2, c, op);
         },
         {". 186 255 186 .", "186 69 . 69 186", "255 . . . 255", "186 69 . 69 186", ". 186 255 186 ."}},
        {"circle of radius 0",
         [](YDrawer& d, YColor c, YColorOp op) {
             // An outline of radius 0 is still one pixel, whereas the disc of radius 0 is nothing.
             d.Circle({1, 0}, 0, c, op);
         },
         {". 255 ."}},
        {"disc of radius 0",
         [](YDrawer& d, YColor c, YColorOp op) {
             d.FillCircle({1, 0}, 0, c, op);
         },
         {". . ."}},
        {"disc of radius 1",
         [](YDrawer& d, YColor c, YColorOp op) {
             d.FillCircle({1, 1}, 1, c, op);
         },
         {"149 255 149", "255 255 255", "149 255 149"}},
        {"disc of radius 2",
         [](YDrawer& d, YColor c, YColorOp op) {
             d.FillCircle({2, 2}, 2, c, op);
         },
         {". 194 255 194 .", "194 255 255 255 194", "255 255 255 255 255", "194 255 255 255 194", ". 194 255 194 ."}},
        {"line",
         [](YDrawer& d, YColor c, YColorOp op) {
             d.MoveTo({0, 0});
             // Each column shares 255 between two rows. At x = 1 the line is a quarter of the way
             // down, so row 0 gets 191 and row 1 gets 64. Both end points are drawn.
             d.LineTo({4, 1}, c, op);
         },
         {"255 191 128 64 .", ". 64 127 191 255"}},
        {"the same line drawn backwards",
         [](YDrawer& d, YColor c, YColorOp op) {
             d.MoveTo({4, 1});
             // Must give the same pixels as the other direction, including how the halves of 128
             // and 127 fall.
             d.LineTo({0, 0}, c, op);
         },
         {"255 191 128 64 .", ". 64 127 191 255"}},
        {"diagonal line",
         [](YDrawer& d, YColor c, YColorOp op) {
             d.MoveTo({0, 2});
             d.LineTo({2, 0}, c, op);
         },
         {". . 255", ". 255 .", "255 . ."}},
        {"line to where the pen is",
         [](YDrawer& d, YColor c, YColorOp op) {
             d.MoveTo({1, 0});
             // A line without length draws nothing, not even its one point.
             d.LineTo({1, 0}, c, op);
         },
         {". . ."}},
        {"fractional line on whole places",
         [](YDrawer& d, YColor c, YColorOp op) {
             d.MoveToF({0, 0});
             d.LineToF({3, 0}, c, op);
         },
         {"255 255 255 255 .", ". . . . ."}},
        {"steep fractional line",
         [](YDrawer& d, YColor c, YColorOp op) {
             d.MoveToF({1.25, 3});
             // At x = 1.25 a quarter of the coverage, 63, goes to column 2 and the rest, 192,
             // stays in column 1.
             d.LineToF({1.25, 0}, c, op);
         },
         {". 192 63 .", ". 192 63 .", ". 192 63 .", ". 192 63 ."}},
        {"outline",
         [](YDrawer& d, YColor c, YColorOp op) {
             d.Rectangle({0, 0, 3, 2}, c, op);
         },
         {"255 255 255 255", "255 . . 255", "255 255 255 255"}},
        {"reversed rectangle",
         [](YDrawer& d, YColor c, YColorOp op) {
             // The right side lies left of the left side. Such a rectangle counts as empty; its
             // sides are not swapped.
             d.FillRectangle({2, 0, 1, 0}, c, op);
         },
         {". . . ."}},
    };
    for (const auto& [name, draw, rows] : cases) {
        // The picture is made just as large as the expected text: entries are separated by single
        // blanks, so their number is the blanks plus one.
        const int width = static_cast<int>(std::ranges::count(rows[0], ' ')) + 1;
        EXPECT_EQ(Coverages(width, static_cast<int>(rows.size()), draw), rows) << name;
    }
}

// Inverting a pixel twice would bring its old colour back.
TEST(Shapes, TouchEveryPixelOnce) {
    using Shape = void (*)(YDrawer&, YColor, YColorOp);
    const Shape shapes[] = {
        [](YDrawer& d, YColor c, YColorOp op) {
            d.RoundRectangle({2, 2, 30, 20}, 5, c, op);
        },
        [](YDrawer& d, YColor c, YColorOp op) {
            d.FillRoundRectangle({2, 2, 30, 20}, 7, c, op);
        },
        [](YDrawer& d, YColor c, YColorOp op) {
            // Two columns wide, so the radius has to shrink and the left and right arcs lie side
            // by side.
            d.RoundRectangle({2, 2, 3, 20}, 5, c, op);
        },
        [](YDrawer& d, YColor c, YColorOp op) {
            // Left and right side are the same column here, and in the next shape top and bottom
            // are the same row. Drawing four independent sides would touch those pixels twice.
            d.Rectangle({5, 5, 5, 9}, c, op);
        },
        [](YDrawer& d, YColor c, YColorOp op) {
            d.Rectangle({5, 5, 9, 5}, c, op);
        },
        [](YDrawer& d, YColor c, YColorOp op) {
            d.Circle({20, 20}, 13, c, op);
        },
        [](YDrawer& d, YColor c, YColorOp op) {
            d.FillCircle({20, 20}, 13, c, op);
        },
        [](YDrawer& d, YColor c, YColorOp op) {
            d.FillPolygon(std::vector<YPoint>{{5, 0}, {30, 15}, {12, 30}, {2, 9}}, c, op);
        },
    };
    // Taken by reference, because the message below computes the index from the address of the
    // element.
    for (const Shape& shape : shapes) {
        // One added to black for each touch.
        YBitmap bitmap = Filled(40, 40, kBlack);
        YDrawerToYBitmap drawer(bitmap);
        // This operation adds the plain channel values without weighing them by alpha, so a second
        // touch would show as 2.
        shape(drawer, {1, 1, 1}, YColorOp::AddAndOverflow);
        int touched = 0;
        for (YColor pixel : bitmap.GetPixels()) {
            EXPECT_LE(pixel.red, 1) << "shape " << &shape - shapes;
            touched += pixel.red;
        }
        // A shape that draws nothing would pass the check above, so something has to be touched.
        EXPECT_GT(touched, 0);
    }
}

// A row is filled from an edge going up to the edges going down after it. Row 3 of the bow tie
// meets edges at 0, 3, 7 and 10, going up, down, down and up: columns 0 to 7 are filled and 10
// stands alone. Counting crossings in pairs would give 0 to 3 and 7 to 10 instead.
TEST(Shapes, FillPolygonsByTheDirectionOfTheirOutline) {
    // Draws the polygon and returns the first 15 columns of one row, with # for full coverage and
    // a dot for anything less.
    const auto countRow = [](std::vector<YPoint> points, int y) {
        const auto rows = Coverages(20, 20, [&](YDrawer& d, YColor c, YColorOp op) { d.FillPolygon(points, c, op); });
        std::string columns;
        std::istringstream row(rows[y]);
        std::string pixel;
        while (row >> pixel)
            columns += pixel == "255" ? '#' : '.';
        return columns.substr(0, 15);
    };
    const std::vector<YPoint> triangle{{5, 0}, {10, 8}, {0, 8}}, bowTie{{0, 0}, {10, 10}, {10, 0}, {0, 10}};
    // Two points enclose no area, yet the sliver marks the pixel where its line crosses: in row 7
    // that is 7 * 5 / 10 = 3.5, so column 3.
    const std::vector<YPoint> diamond{{5, 0}, {10, 5}, {5, 10}, {0, 5}}, sliver{{0, 0}, {5, 10}};
    // Row 10 runs along the floor of the slot between columns 6 and 10. That horizontal edge does
    // not fill the gap, so the row looks like row 5.
    const std::vector<YPoint> notched{{0, 0}, {3, 5}, {6, 0}, {6, 10}, {10, 10}, {10, 0}, {14, 0}, {14, 14}, {0, 14}};
    const std::vector<YPoint> concave{{4, 3}, {4, 9}, {1, 11}, {3, 0}, {14, 9}};
    struct {
        std::vector<YPoint> points;
        int row;
        const char* columns;
    } cases[] = {{triangle, 1, ".....#........."}, {triangle, 4, "...#####......."}, {triangle, 8, "###########...."},
                 {bowTie, 3, "########..#...."},   {bowTie, 5, "######....#...."},   {diamond, 5, "###########...."},
                 {sliver, 7, "...#..........."},   {notched, 5, "#######...#####"},  {notched, 10, "#######...#####"},
                 {concave, 8, "..###.......#.."}};
    for (const auto& [points, row, columns] : cases)
        EXPECT_EQ(countRow(points, row), columns) << points.size() << " points, row " << row;
}

// Both borders belong to the polygon, so the square has 11 * 11 = 121 pixels. The second clip
// leaves columns 2 to 10 and rows 3 to 10, 9 * 8 = 72.
TEST(Shapes, CutPolygonsAtTheClipRectangle) {
    const std::vector<YPoint> square{{0, 0}, {10, 0}, {10, 10}, {0, 10}};
    for (auto [clip, expected] : {std::pair(YRect{0, 0, 39, 39}, 121), std::pair(YRect{2, 3, 30, 30}, 72)}) {
        YBitmap bitmap(40, 40);
        bitmap.SetClipRect(clip);
        bitmap.FillPolygon(square, kWhite, YColorOp::Copy);
        EXPECT_EQ(std::ranges::count(bitmap.GetPixels(), kWhite), expected) << clip;
    }
}

namespace {

// The ends of the int range. Adding 1 to the first or negating the second does not fit in an int,
// so sizes and offsets have to be computed with care.
constexpr int kFar = std::numeric_limits<int>::max(), kFarBack = std::numeric_limits<int>::min();

// Every drawing operation, from (x0, y0) to (x1, y1).
void DrawEverything(YDrawer& drawer, const YBitmap& source, const YAlphaMask& mask, YRect r, YColorOp op) {
    const YColor color(200, 100, 50, 180);
    const YPoint from = r.TopLeft(), to{r.right, r.bottom};
    drawer.Rectangle(r, color, op);
    drawer.FillRectangle(r, color, op);
    drawer.FillRectangleGradient(r, color, kWhite, YGradient::Horizontal, op);
    drawer.FillRectangleGradientMirrored(r, color, kWhite, YGradient::Vertical, op);
    // Includes radii of zero, larger than the shape, at the limit of int and negative.
    for (int radius : {0, 3, 30, kFar, kFarBack}) {
        drawer.RoundRectangle(r, radius, color, op);
        drawer.FillRoundRectangle(r, radius, color, op);
        drawer.Circle(from, radius, color, op);
        drawer.FillCircle(to, radius, color, op);
    }
    drawer.MoveTo(from);
    drawer.LineTo(to, color, op);
    // Adding a fraction makes the sum a double, so coordinates at the limits of int do not
    // overflow here.
    drawer.MoveToF({from.x + 0.3, from.y + 0.7});
    drawer.LineToF({to.x + 0.5, to.y - 0.2}, color, op);
    // The last point pulls the outline away from the rectangle, so the polygon is usually not a
    // plain box.
    const YPoint points[] = {from, {to.x, from.y}, to, {from.x, to.y}, {7, 7}};
    drawer.PolyLine(points, color, op);
    drawer.FillPolygon(points, color, op);
    // Source parts: the whole picture, one reaching past it on both sides, a reversed one and the
    // target rectangle itself, which may be huge.
    for (const YRect& part : {source.GetBounds(), YRect{-3, 2, 40, 4}, YRect{5, 5, 4, 4}, r}) {
        drawer.BitBlt(r, source, part.TopLeft(), 200, op);
        drawer.PatBlt(r, source, part, 200, op);
        drawer.StretchBlt(r, source, part, 200, op);
        drawer.StretchBltH(r, source, part, 200, op);
        drawer.StretchBltV(r, source, part, 200, op);
        drawer.AlignedBlt(r, source, part, YPictureFlags::Right, 200, op);
        drawer.DrawNinePatch(r, source, part, {.corner = {3, 2}, .centre = YBitmapFill::Pattern}, 200, op);
        drawer.AlphaMaskBlt(r, mask, part.TopLeft(), color, op);
    }
}

}  // namespace

// Draws with many rectangles through a shifted view and compares the picture with its paper
// afterwards. The view is moved by {3, -2}, so in its coordinates the clip rectangle is {2, 7, 6,
// 11}, and the bottom of 11 used below falls on its last row.
TEST(Shapes, StayInsideTheClipRectangle) {
    const YRect clip{5, 5, 9, 9};
    // The four channels differ and alpha is low, so a change in alpha alone is noticed too.
    const YColor paper(10, 20, 30, 40);
    const YBitmap source = Patterned(12, 9);
    YAlphaMask mask;
    source.ExtractAlphaMask(mask);
    const int places[] = {kFarBack, -50, -1, 4, 7, 9, 12, 90, kFar};
    for (YBitmap::Kind kind : {YBitmap::Kind::Plain, YBitmap::Kind::System}) {
        for (YColorOp op : AllColorOps()) {
            YBitmap bitmap = Filled(40, 40, paper, kind);
            bitmap.SetClipRect(clip);
            YDrawerToYBitmap drawer(bitmap);
            YDrawer view(drawer, {3, -2});
            for (int left : places)
                for (int top : places)
                    for (int right : {left, 8, kFar})
                        DrawEverything(view, source, mask, {left, top, right, 11}, op);
            int changedInside = 0;
            for (int y = 0; y < 40; y++)
                for (int x = 0; x < 40; x++) {
                    const bool changed = std::as_const(bitmap).GetRow(y)[x] != paper;
                    changedInside += changed && clip.Contains({x, y});
                    ASSERT_FALSE(changed && !clip.Contains({x, y})) << x << ", " << y << ' ' << op;
                }
            // Without this an operation that draws nothing would pass. The calls together must
            // leave a mark inside for each operation.
            EXPECT_GT(changedInside, 0) << op;
        }
    }
}

TEST(Shapes, UnknownOperationsDrawNothing) {
    const YBitmap source = Patterned(12, 9);
    YAlphaMask mask;
    source.ExtractAlphaMask(mask);
    // 0 counts as unknown, so a YColorOp that was merely zeroed draws nothing and does not act as
    // Alphablend.
    for (int op : {-1, 0, 17}) {
        YBitmap bitmap = Filled(20, 20, kWhite);
        YDrawerToYBitmap drawer(bitmap);
        DrawEverything(drawer, source, mask, {2, 2, 15, 12}, YColorOp(op));
        EXPECT_EQ(std::ranges::count(bitmap.GetPixels(), kWhite), 400) << op;
    }
}

TEST(Shapes, HostileInputEndsAtOnceAndDrawsNothing) {
    constexpr double kNaN = std::numeric_limits<double>::quiet_NaN(), kInfinity = INFINITY;
    const std::clock_t start = std::clock();
    YBitmap bitmap = Filled(500, 500, kWhite, YBitmap::Kind::System);
    YDrawerToYBitmap drawer(bitmap);
    for (YPointF hostile : {YPointF{kNaN, 3}, YPointF{3, kNaN}, YPointF{kInfinity, 3}, YPointF{3, -kInfinity}}) {
        drawer.MoveToF({1, 1});
        drawer.LineToF(hostile, kBlack, YColorOp::Copy);
        // Draws nothing either, because the pen has moved to the unusable point. Had it stayed at
        // {1, 1}, a black line would appear.
        drawer.LineToF({400, 400}, kBlack, YColorOp::Copy);
    }
    const YBitmap source = Filled(8, 8, kBlack);
    // Two reversed parts and two wholly outside the 8 x 8 source. Repeating such a part has no
    // pixel to take and must not loop over the target without advancing.
    for (const YRect& part : {YRect{4, 0, 3, 7}, YRect{0, 4, 7, 3}, YRect{90, 90, 95, 95}, YRect{-9, -9, -5, -5}}) {
        drawer.PatBlt(bitmap.GetBounds(), source, part, 255, YColorOp::Alphablend);
        drawer.StretchBltH(bitmap.GetBounds(), source, part, 255, YColorOp::Alphablend);
        drawer.StretchBltV(bitmap.GetBounds(), source, part, 255, YColorOp::Alphablend);
    }
    EXPECT_EQ(std::ranges::count(bitmap.GetPixels(), kWhite), 500 * 500);
    // std::clock counts processor time, so the limit is one second of work and does not depend on
    // waiting.
    EXPECT_LT(std::clock() - start, CLOCKS_PER_SEC);
}

// At an alpha of 240 the System picture takes the outline colour unblended and opaque. The plain
// one blends: red gives (200 * 240 + 255 * 15) / 256 = 202.
TEST(Shapes, NearlyOpaqueOutlinesAreOpaqueOnSystemPictures) {
    const YColor color(200, 100, 50, 240);
    YBitmap layer = Filled(4, 4, kWhite, YBitmap::Kind::System), plain = Filled(4, 4, kWhite);
    YDrawerToYBitmap(layer).Rectangle({0, 0, 3, 3}, color, YColorOp::Alphablend);
    YDrawerToYBitmap(plain).Rectangle({0, 0, 3, 3}, color, YColorOp::Alphablend);
    EXPECT_EQ(layer.GetRow(0)[0], YColor(200, 100, 50));
    EXPECT_EQ(plain.GetRow(0)[0], YColor(202, 108, 61));
}

// Rounding keeps the end colour one step short, so white arrives as 254, and alpha loses the same
// step although both colours are opaque. Column 100 gets 99 for the same reason.
TEST(Shapes, GradientsReachFromColourToColour) {
    YBitmap bitmap(256, 3);
    YDrawerToYBitmap drawer(bitmap);
    drawer.FillRectangleGradient({0, 0, 255, 0}, kBlack, kWhite, YGradient::Horizontal, YColorOp::Copy);
    // A vertical gradient one row high has no distance to cover and shows its first colour.
    drawer.FillRectangleGradient({0, 1, 0, 1}, kWhite, kBlack, YGradient::Vertical, YColorOp::Copy);
    EXPECT_EQ(bitmap.GetRow(0)[0], YColor::Grey(0, 254));
    EXPECT_EQ(bitmap.GetRow(0)[100], YColor::Grey(99, 254));
    EXPECT_EQ(bitmap.GetRow(0)[255], YColor::Grey(254, 254));
    EXPECT_EQ(bitmap.GetRow(1)[0], YColor::Grey(254, 254));
}

// A window may repaint a strip one pixel wide.
TEST(Shapes, LookTheSameWhenTheyArePaintedColumnByColumn) {
    YBitmap whole(60, 40), columns(60, 40);
    const auto draw = [](YBitmap& bitmap) {
        // The lines start and end outside the picture on various sides, so clipping cuts them at
        // changing places. Overlay builds up on what lies below, so a pixel missed or drawn twice
        // changes the result.
        for (int i = 0; i < 12; i++) {
            bitmap.DrawLine({-20, 9}, {70, i * 7 - 20}, YColor::Grey(i * 20), YColorOp::Overlay);
            bitmap.DrawLineF({i * 9 - 20.4, -7.3}, {i * 3.2, 55.1}, YColor::Grey(i * 20), YColorOp::Overlay);
        }
        bitmap.FillCircle({30, 20}, 17, {200, 0, 0, 99}, YColorOp::Overlay);
        bitmap.DrawCircle({30, 20}, 14, {0, 0, 99}, YColorOp::Overlay);
    };
    draw(whole);
    for (int x = 0; x < 60; x++) {
        // One column is open at a time while the whole scene is drawn again. Coverage therefore
        // has to follow from the full line or circle; starting afresh at the clip edge would shift
        // the rounding and break the comparison.
        columns.SetClipRect({x, 0, x, 39});
        draw(columns);
    }
    EXPECT_TRUE(std::ranges::equal(whole.GetPixels(), columns.GetPixels()));
}
