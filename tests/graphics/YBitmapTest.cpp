/*
 * Checks bitmaps and alpha masks on pictures of a few pixels, whose results can be worked out by
 * hand. The bitmap cases follow size, clip rectangle, colour changes, blur, flipping and indexed
 * pictures; the mask cases follow coverage from finding runs to painting through them and turning
 * a mask into a picture and back.
 */
#include "Pictures.h"

TEST(Bitmap, KeepsItsPixelsWhileTheSizeStays) {
    YBitmap bitmap = Filled(6, 4, kWhite);
    // With the size unchanged nothing is created anew, so the pixels stay and the requested System
    // kind is ignored as well.
    bitmap.Create(6, 4, YBitmap::Kind::System);
    EXPECT_EQ(bitmap.GetRow(3)[5], kWhite);
    EXPECT_FALSE(bitmap.IsSystem());
    // 4 by 6 also makes 24 pixels, but the sides differ, so the old content is cleared.
    bitmap.Create(4, 6);
    EXPECT_EQ(bitmap.GetRow(3)[3], YColor());
    // One side of zero empties both: the bounds end at -1 downwards too, not at 4.
    bitmap.Create(0, 5);
    EXPECT_EQ(bitmap.GetBounds(), YRect(0, 0, -1, -1));
    EXPECT_THROW(bitmap.Create(100000, 100000), YException);
}

TEST(Bitmap, ClipRectangleStaysInside) {
    YBitmap bitmap(100, 50);
    bitmap.SetClipRect({-10, -10, 10000, 10000});
    EXPECT_EQ(bitmap.GetClipRect(), YRect(0, 0, 99, 49));
    bitmap.SetClipRect({200, 0, 300, 10});
    EXPECT_TRUE(bitmap.GetClipRect().IsEmpty());
    // A copy starts with its whole area as clip rectangle and does not take over the empty one of
    // its source.
    EXPECT_EQ(YBitmap(bitmap).GetClipRect(), YRect(0, 0, 99, 49));
}

TEST(Bitmap, ChangesAsAWhole) {
    const YColor color(200, 150, 100, 80);
    struct {
        const char* name;
        void (*change)(YBitmap&);
        YColor expected;
    } cases[] = {
        {"alpha", [](YBitmap& b) { b.SetAlpha(7); }, {200, 150, 100, 7}},
        {"invert", [](YBitmap& b) { b.InvertColors(); }, {55, 105, 155, 80}},
        {"blue hue",
         [](YBitmap& b) {
             // Replaces the hue and keeps the pixel's own saturation and value, so the channels
             // still reach from about 100 to about 200.
             b.TintHue({0, 0, 255});
         },
         {99, 100, 199, 80}},
        {"half blue hue",
         [](YBitmap& b) {
             b.TintHue({0, 0, 255, 128});
         },
         {149, 124, 149, 80}},
        {"pure blue",
         [](YBitmap& b) {
             // Takes the saturation of the tint too; the pixel adds just its value of 200 and its
             // alpha.
             b.Colorize({0, 0, 255});
         },
         {0, 1, 199, 80}},
        {"grey", [](YBitmap& b) { b.AdjustSaturation(0, 0); }, {200, 200, 200, 80}},
        {"more colour", [](YBitmap& b) { b.AdjustSaturation(300, 1); }, {200, 98, 0, 80}},
        {"less contrast", [](YBitmap& b) { b.AdjustContrastBrightness(128, 0); }, {163, 138, 114, 80}},
        {"mirrored", [](YBitmap& b) { b.AdjustContrastBrightness(-255, 0); }, {54, 104, 154, 80}},
        {"brighter", [](YBitmap& b) { b.AdjustContrastBrightness(255, 100); }, {255, 250, 200, 80}},
    };
    // Contrast works out as 127 + (channel - 127) * contrast / 255, cut towards zero: at 128 a red
    // of 200 gives 127 + 36 = 163, at -255 it gives 127 - 73 = 54. Brightness is added and capped,
    // so 200 + 100 ends at 255.
    for (const auto& [name, change, expected] : cases) {
        YBitmap bitmap = Filled(3, 3, color);
        change(bitmap);
        EXPECT_EQ(bitmap.GetRow(2)[2], expected) << name;
    }
}

TEST(Bitmap, BlursAllButItsEdges) {
    YBitmap bitmap = Filled(3, 3, kWhite);
    bitmap.GetRow(1)[1] = kBlack;
    bitmap.Blur(1);
    EXPECT_EQ(bitmap.GetRow(1)[1], YColor::Grey(251, 251));
    EXPECT_EQ(bitmap.GetRow(0)[1], kWhite);
    // With a radius of 1 a picture of 2 by 2 is nothing but edge, so it has no pixel to blur.
    YBitmap small = Filled(2, 2, kWhite);
    small.Blur(1);
    EXPECT_EQ(small.GetRow(0)[0], kWhite);
}

TEST(Bitmap, FlipsAroundItsMiddleRow) {
    YBitmap bitmap(1, 3);
    for (int y = 0; y < 3; y++)
        bitmap.GetRow(y)[0] = YColor::Grey(y);
    bitmap.FlipVertical();
    for (int y = 0; y < 3; y++)
        EXPECT_EQ(bitmap.GetRow(y)[0], YColor::Grey(2 - y));
}

TEST(Bitmap, IndexedPicturesAreShownButNotDrawnInto) {
    YBitmap::Palette palette{};
    palette[1] = {10, 20, 30};
    YBitmap indexed;
    indexed.CreateIndexed(3, 1, palette);
    indexed.GetIndexRow(0)[2] = 1;
    // Has no effect on an indexed picture: pixel 1 keeps index 0 and is later shown as the empty
    // palette entry.
    indexed.FillRectangle({0, 0, 2, 0}, kWhite);

    YBitmap target = Filled(3, 1, kWhite);
    target.BitBlt(target.GetBounds(), indexed, {}, 255, YColorOp::Copy);
    EXPECT_EQ(target.GetRow(0)[1], YColor());
    EXPECT_EQ(target.GetRow(0)[2], YColor(10, 20, 30));

    indexed.InvertColors();
    // Reading from a copy shows that indices and palette are copied together.
    target.BitBlt(target.GetBounds(), YBitmap(indexed), {}, 255, YColorOp::Copy);
    EXPECT_EQ(target.GetRow(0)[2], YColor(245, 235, 225));
}

TEST(AlphaMask, FindsItsRuns) {
    YAlphaMask mask;
    mask.Create(6, 2);
    std::ranges::copy(std::to_array<uint8_t>({0, 0, 7, 9, 0, 5}), mask.GetRow(1));
    using Runs = std::vector<YAlphaMask::Run>;
    EXPECT_TRUE(mask.FindRuns(1) == (Runs{{1, 2, 3}, {1, 5, 5}}));
    // The threshold itself still counts: 7 stays in the run while 5 drops out. A run holds its
    // row, first and last column.
    EXPECT_TRUE(mask.FindRuns(7) == (Runs{{1, 2, 3}}));
    EXPECT_TRUE(mask.FindRuns(0) == (Runs{{0, 0, 5}, {1, 0, 5}}));
}

TEST(AlphaMask, WithoutRunsPaintsItsEmptyPixelsToo) {
    YAlphaMask mask;
    mask.Create(3, 1);
    mask.GetRow(0)[1] = 128;
    // The order matters, since the runs stay in the mask once they are built. Without them a
    // coverage of 0 is copied as a pixel with alpha 0; with them such pixels are skipped.
    for (bool runs : {false, true}) {
        if (runs)
            mask.BuildRuns();
        YBitmap bitmap = Filled(4, 1, kWhite);
        bitmap.AlphaMaskBlt({0, 0, 9, 9}, mask, {-1, 0}, {1, 2, 3}, YColorOp::Copy);
        const YColor empty = runs ? kWhite : YColor(1, 2, 3, 0);
        EXPECT_EQ(bitmap.GetRow(0)[0], kWhite);  // the mask begins one pixel further
        EXPECT_EQ(bitmap.GetRow(0)[1], empty);
        EXPECT_EQ(bitmap.GetRow(0)[2], YColor(1, 2, 3, 128));
        EXPECT_EQ(bitmap.GetRow(0)[3], empty);
    }
}

TEST(AlphaMask, BecomesAPictureAndBack) {
    YAlphaMask mask, back;
    mask.Create(2, 1);
    mask.GetRow(0)[1] = 255;
    YBitmap bitmap;
    // Coverage is scaled by the alpha of the tint, so 255 becomes 127, and that is what comes back
    // out.
    mask.ToTintedBitmap(bitmap, {1, 2, 3, 127});
    EXPECT_EQ(bitmap.GetRow(0)[0], YColor(1, 2, 3, 0));
    EXPECT_EQ(bitmap.GetRow(0)[1], YColor(1, 2, 3, 127));
    bitmap.ExtractAlphaMask(back);
    EXPECT_EQ(back.GetPixel(1, 0), 127);
}
