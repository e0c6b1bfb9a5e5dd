/*
 * Checks what a drawer does on top of plain pixels: views with shifted coordinates, clip
 * rectangles that are restored, pictures fitted into rectangles, nine-patches, mirrored gradients
 * and wide strokes. Rectangles include their right and bottom edges, which the expected sizes and
 * places depend on.
 */
#include <cmath>

#include "Pictures.h"

#include "graphics/YClipGuard.h"
#include "graphics/YStroke.h"

TEST(View, HasItsOwnCoordinates) {
    YBitmap bitmap(100, 80);
    YDrawerToYBitmap drawer(bitmap);
    // Without a size a view reaches to the end of its parent, 100 - 10 by 80 - 20 here.
    YDrawer view(drawer, {10, 20}), sized(drawer, {10, 20}, 30, 40);
    EXPECT_EQ(view.GetWidth(), 90);
    EXPECT_EQ(view.GetHeight(), 60);
    EXPECT_EQ(sized.GetWidth(), 30);
    EXPECT_EQ(sized.GetHeight(), 40);
    // View and parent share one clip rectangle and differ in the offset at which they see it.
    view.SetClipRect({0, 0, 9, 9});
    EXPECT_EQ(drawer.GetClipRect(), YRect(10, 20, 19, 29));
    EXPECT_EQ(view.GetClipRect(), YRect(0, 0, 9, 9));
    view.FillRectangle({0, 0, 20, 4}, kWhite);
    EXPECT_EQ(drawer.GetPixel({10, 20}), kWhite);
    EXPECT_EQ(drawer.GetPixel({19, 24}), kWhite);
    bitmap.ResetClipRect();
    // The fill is 21 by 5 but the clip leaves 10 columns, hence 50 pixels.
    EXPECT_EQ(std::ranges::count(bitmap.GetPixels(), kWhite), 50);
    view.SetPixel({1, 9}, YColor(1, 2, 3, 0));
    EXPECT_EQ(drawer.GetPixel({11, 29}), YColor(1, 2, 3, 0));
    // Column -11 of the view is column -1 of the bitmap; reading outside gives black.
    EXPECT_EQ(view.GetPixel({-11, 0}), kBlack);
}

TEST(ClipGuard, BringsTheOldRectangleBack) {
    YBitmap bitmap(20, 20);
    YDrawerToYBitmap drawer(bitmap);
    drawer.SetClipRect({2, 2, 9, 9});
    {
        // By default a guard narrows the current rectangle and does not replace it.
        YClipGuard guard(drawer, {5, 0, 30, 30});
        EXPECT_EQ(drawer.GetClipRect(), YRect(5, 2, 9, 9));
        YClipGuard outside(drawer, {10, 0, 30, 30});
        EXPECT_TRUE(drawer.GetClipRect().IsEmpty());
        // Replace ignores the empty rectangle left by the previous guard but still stops at the
        // bitmap. The guards end in reverse order, each bringing back what it found, so the
        // outermost one restores the first rectangle.
        YClipGuard whole(drawer, {0, 0, 30, 30}, YClipGuard::Mode::Replace);
        EXPECT_EQ(drawer.GetClipRect(), YRect(0, 0, 19, 19));
    }
    EXPECT_EQ(drawer.GetClipRect(), YRect(2, 2, 9, 9));
}

// The rectangle that a drawing changed.
static YRect Touched(const YBitmap& bitmap) {
    // Starts inside out, so that the first changed pixel sets all four sides. If nothing was drawn
    // it is returned as it is, which the last case of the placement test expects.
    YRect touched{1000, 1000, -1, -1};
    for (int y = 0; y < bitmap.GetHeight(); y++)
        for (int x = 0; x < bitmap.GetWidth(); x++)
            if (bitmap.GetRow(y)[x] != YColor())
                touched = {std::min(touched.left, x), std::min(touched.top, y), std::max(touched.right, x),
                           std::max(touched.bottom, y)};
    return touched;
}

// Sizes are measured from edge to edge. In the middle of 40 x 30 the picture starts at (40 - 20) /
// 2 = 10. It shrinks but keeps its proportions when the rectangle is too small: 10 x 10 leaves 10
// x 5, starting at row (10 - 5) / 2 = 2. A rectangle of width 0 gets nothing.
TEST(Drawer, PlacesAPictureInARectangle) {
    using enum YPictureFlags;
    const YBitmap source = Filled(21, 11, kWhite);  // 20 x 10 from edge to edge
    struct {
        YRect rect;
        YPictureFlags flags;
        YRect place;
    } cases[] = {
        {{0, 0, 40, 30}, Middle, {10, 10, 30, 20}},
        {{0, 0, 40, 30}, Left | Top, {0, 0, 20, 10}},
        {{0, 0, 40, 30}, Right | Bottom, {20, 20, 40, 30}},
        {{0, 0, 40, 30}, FullWidth | Top, {0, 0, 40, 10}},
        {{0, 0, 40, 30}, FullHeight | Right, {20, 0, 40, 30}},
        {{0, 0, 10, 10}, Middle, {0, 2, 10, 7}},
        {{5, 5, 25, 10}, Middle, {10, 5, 20, 10}},
        {{5, 5, 5, 10}, Middle, {1000, 1000, -1, -1}},
    };
    for (const auto& [rect, flags, place] : cases) {
        YBitmap bitmap(50, 40, YBitmap::Kind::System);
        YDrawerToYBitmap drawer(bitmap);
        drawer.AlignedBlt(rect, source, source.GetBounds(), flags);
        EXPECT_EQ(Touched(bitmap), place) << rect << int(flags);
    }
}

TEST(Drawer, NinePatchesKeepTheirCorners) {
    // Corners red, edges green, centre blue.
    YBitmap source(5, 5);
    const YColor red(255, 0, 0), green(0, 255, 0), blue(0, 0, 255);
    source.Fill(red);
    // The order of the three fills matters: two green bands cross over the red, then blue covers
    // the crossing.
    source.FillRectangle({1, 0, 3, 4}, green);
    source.FillRectangle({0, 1, 4, 3}, green);
    source.FillRectangle({1, 1, 3, 3}, blue);
    for (YBitmapFill fill :
         {YBitmapFill::Stretch, YBitmapFill::HPattern, YBitmapFill::VPattern, YBitmapFill::Pattern}) {
        YBitmap bitmap(30, 20, YBitmap::Kind::System);
        YDrawerToYBitmap drawer(bitmap);
        drawer.DrawNinePatch({2, 3, 27, 17}, source, source.GetBounds(), {{1, 1}, fill, fill, fill});
        for (int y = 3; y <= 17; y++)
            for (int x = 2; x <= 27; x++) {
                // Counts the borders a pixel lies on: two make a corner, one an edge, none the
                // centre.
                const int edges = (x == 2 || x == 27) + (y == 3 || y == 17);
                ASSERT_EQ(bitmap.GetRow(y)[x], edges == 2 ? red : edges == 1 ? green : blue) << x << ", " << y;
            }
        EXPECT_EQ(Touched(bitmap), YRect(2, 3, 27, 17));
    }
}

TEST(Drawer, MirroredGradientsMeetInTheMiddle) {
    YBitmap bitmap(1, 7);
    YDrawerToYBitmap drawer(bitmap);
    drawer.FillRectangleGradientMirrored({0, 0, 0, 6}, kBlack, YColor::Grey(90), YGradient::Vertical, YColorOp::Copy);
    std::vector<int> rows;
    for (YColor pixel : bitmap.GetPixels())
        rows.push_back(pixel.red);
    // Seven rows split into four going up and three coming back, so both middle rows hold the end
    // colour, which rounding leaves at 89.
    EXPECT_EQ(rows, (std::vector<int>{0, 29, 59, 89, 89, 45, 0}));
}

TEST(Stroke, IsEquallyWideEverywhere) {
    // Across, upright, slanted, back over itself, and in part outside.
    const YPointF points[] = {{5, 10},  {30, 10},   {30, 40}, {60, 70}, {45, 55},
                              {NAN, 3}, {-1e12, 5}, {80, 55}, {200, 55}};
    // The lines from {45, 55} and from the far point would both pass through {70, 55} on their way
    // to {80, 55}. Expecting 0 there shows that unusable points break the stroke and are not
    // bridged.
    const YAlphaMask mask = YStrokePolyline(points, 3, {0, 5, 99, 79});
    // Row 0 of the mask is row 5 of the picture, because the mask covers just the given rectangle.
    const auto at = [&](int x, int y) { return int{mask.GetPixel(x, y - 5)}; };
    for (const YPoint inside : {YPoint{20, 9}, {20, 10}, {20, 11}, {30, 10}, {29, 25}, {31, 25}, {50, 60}, {99, 56}})
        EXPECT_EQ(at(inside.x, inside.y), 255) << inside.x << ", " << inside.y;
    for (const YPoint beside : {YPoint{20, 8}, {20, 12}, {28, 25}, {32, 25}, {50, 64}, {54, 60}, {70, 55}, {99, 57}})
        EXPECT_EQ(at(beside.x, beside.y), 0) << beside.x << ", " << beside.y;
}
