/*
 * Checks copying, tiling and stretching by reading back which source pixel landed where. Places
 * stores the column of a pixel in red and its row in green, and Row prints one channel of a target
 * row, so a wrong offset shows as a wrong digit. Further tests compare plain with system pictures,
 * where rounding differs, and the plain blit with a stretch to the same size.
 */
#include "Pictures.h"

// Each pixel of the source tells its own place.
static YBitmap Places(int width, int height) {
    // The tests keep these sources smaller than 10 pixels each way, so a place is a single digit
    // in the expected strings.
    YBitmap bitmap(width, height);
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
            bitmap.GetRow(y)[x] = {x, y, 0};
    return bitmap;
}

// What stands where in the first row and column, "." for nothing.
static std::string Row(const YBitmap& bitmap, int y, uint8_t YColor::*channel) {
    std::string text;
    for (int x = 0; x < bitmap.GetWidth(); x++)
        text += bitmap.GetRow(y)[x].alpha == 0 ? "." : std::to_string(bitmap.GetRow(y)[x].*channel);
    return text;
}

TEST(Blits, CopyAPartAndCutItAtEveryEdge) {
    const YBitmap source = Places(8, 8);
    // In the first case five columns are cut off on the left, so the target starts with source
    // column 5 and ends with 7, the last there is. In the second the part starts 3 columns before
    // the source, so its column 0 lands at 2 + 3 = 5. A rectangle whose right edge lies before its
    // left one draws nothing.
    struct {
        YRect rect;
        YPoint from;
        const char* firstRow;
    } cases[] = {
        {{-5, 0, 4, 0}, {0, 0}, "567........."},  {{2, 0, 9, 0}, {-3, 0}, ".....01234.."},
        {{0, 0, 11, 0}, {5, 0}, "567........."},  {{3, 0, 5, 0}, {1, 3}, "...123......"},
        {{3, 0, 5, 0}, {9, 0}, "............"},   {{5, 0, 4, 0}, {0, 0}, "............"},
        {{10, 0, 19, 0}, {0, 0}, "..........01"},
    };
    for (const auto& [rect, from, firstRow] : cases) {
        YBitmap target(12, 2);
        // The opacity of 0 has no effect here, as Copy takes the pixels as they are.
        target.BitBlt(rect, source, from, 0, YColorOp::Copy);
        EXPECT_EQ(Row(target, 0, &YColor::red), firstRow) << rect;
    }
}

TEST(Blits, RepeatAPartFromTheCornerOfTheirPlace) {
    const YBitmap source = Places(6, 6);
    // Tiles are counted from the corner of rect, not of the clip: with a clip from column 2 the
    // row goes on with 2, 3 instead of starting at 0. With rect at -1 and the part 2 to 4, the
    // first visible pixel is the second of its tile, 3. A part that reaches beyond the source is
    // cut first, so 4 to 90 repeats as 4, 5.
    struct {
        YRect rect, clip, part;
        const char* columns;
    } cases[] = {
        {{0, 0, 9, 9}, {0, 0, 9, 9}, {0, 0, 3, 3}, "0123012301"},
        {{0, 0, 9, 9}, {2, 0, 9, 9}, {0, 0, 3, 3}, "..23012301"},
        {{-1, 0, 7, 9}, {0, 0, 9, 9}, {2, 0, 4, 3}, "34234234.."},
        {{0, 0, 9, 9}, {0, 0, 9, 9}, {4, 0, 90, 3}, "4545454545"},
    };
    for (const auto& [rect, clip, part, columns] : cases) {
        YBitmap target(10, 10);
        target.SetClipRect(clip);
        target.PatBlt(rect, source, part, 255, YColorOp::Copy);
        EXPECT_EQ(Row(target, 5, &YColor::red), columns) << rect;
        EXPECT_EQ(target.GetRow(5)[4].green, 1) << rect;  // the second row of the second tile
    }
}

TEST(Blits, StretchFromEdgeToEdge) {
    // On plain pictures every mix divides by 256, so that white loses two steps.
    YBitmap white = Filled(2, 2, kWhite), target(3, 3);
    target.StretchBlt({0, 0, 1, 1}, white, white.GetBounds(), 255, YColorOp::Copy);
    EXPECT_EQ(target.GetRow(1)[1], YColor::Grey(253, 253));
    // Grown from a single pixel, white loses one step instead of two.
    white = Filled(1, 1, kWhite);
    target.StretchBlt(target.GetBounds(), white, white.GetBounds(), 255, YColorOp::Copy);
    EXPECT_EQ(target.GetRow(2)[2], YColor::Grey(254, 254));

    // Between system pictures a copy is exact and leaves the opacity aside.
    const YBitmap mist = Filled(2, 2, YColor::Grey(255, 99), YBitmap::Kind::System);
    YBitmap layer(3, 3, YBitmap::Kind::System);
    layer.StretchBlt(layer.GetBounds(), mist, mist.GetBounds(), 7, YColorOp::Copy);
    EXPECT_EQ(layer.GetRow(1)[1], YColor::Grey(255, 99));

    // The greys 0, 100 and 200 make the position in the source readable: 50 lies halfway between
    // the first two pixels.
    YBitmap ramp(3, 1);
    for (int x = 0; x < 3; x++)
        ramp.GetRow(0)[x] = YColor::Grey(100 * x);
    YBitmap wide(7, 1, YBitmap::Kind::System);
    // Clears the target each time, so columns that the stretch leaves out read as dots. First and
    // last pixels map onto each other: five columns over three pixels move by 2 / 4 = 0.5, giving
    // 0, 50, 100, 150, 200.
    const auto stretch = [&](const YRect& rect, const YRect& part) {
        wide.Fill({});
        wide.StretchBlt(rect, ramp, part, 255, YColorOp::Alphablend);
        return Row(wide, 0, &YColor::red);
    };
    EXPECT_EQ(stretch({0, 0, 4, 0}, {0, 0, 2, 0}), "050100150200..");
    // The two columns cut off on the left still count for the step, so the visible part begins at
    // 100.
    EXPECT_EQ(stretch({-2, 0, 2, 0}, {0, 0, 2, 0}), "100150200....");
    EXPECT_EQ(stretch({0, 0, 6, 0}, {0, 0, 3, 0}), "050100150200..");  // half of the last step lies outside
    // A single column has no second end to reach and takes the first pixel of the part, 100.
    EXPECT_EQ(stretch({3, 0, 3, 0}, {1, 0, 2, 0}), "...100...");
}

TEST(Blits, StretchOneWayAndRepeatTheOther) {
    const YBitmap source = Places(2, 4);
    YBitmap target(5, 12, YBitmap::Kind::System);
    target.SetClipRect({0, 1, 4, 11});
    // The rectangle starts one row above the picture and the clip one row inside it. Row 1 is
    // therefore the third row of the pattern, source row 2, and the rows go on 3, 0, 1 from there.
    target.StretchBltH({0, -1, 4, 10}, source, source.GetBounds(), 255, YColorOp::Alphablend);
    std::string rows;
    for (int y = 0; y < 12; y++)
        rows += target.GetRow(y)[4].alpha ? std::to_string(target.GetRow(y)[4].green) : ".";
    EXPECT_EQ(rows, ".2301230123.");
    EXPECT_EQ(target.GetRow(3)[0].red, 0);
    EXPECT_EQ(target.GetRow(3)[4].red, 1);

    YBitmap across(6, 3, YBitmap::Kind::System);
    // Now the columns repeat from column 1 on, while the four source rows are squeezed into three,
    // so that the last target row shows source row 3.
    across.StretchBltV({1, 0, 5, 2}, source, source.GetBounds(), 255, YColorOp::Alphablend);
    EXPECT_EQ(Row(across, 2, &YColor::red), ".01010");
    EXPECT_EQ(across.GetRow(2)[1].green, 3);
}

TEST(Blits, SystemPicturesStayWhiteUnderWhite) {
    YBitmap layer = Filled(20, 1, kWhite, YBitmap::Kind::System), plain = Filled(20, 1, kWhite);
    const YBitmap white = Filled(20, 1, kWhite);
    // A loss of one step in a blend would add up over these twenty, so the exact white at the end
    // shows that none was lost. The plain picture shows its loss after one blend.
    for (int i = 0; i < 10; i++) {
        layer.BitBlt(layer.GetBounds(), white, {}, 255, YColorOp::Alphablend);
        layer.BitBlt(layer.GetBounds(), white, {}, 77, YColorOp::Alphablend);
    }
    plain.BitBlt(plain.GetBounds(), white, {}, 255, YColorOp::Alphablend);
    EXPECT_EQ(layer.GetRow(0)[19], kWhite);
    EXPECT_EQ(plain.GetRow(0)[19], YColor::Grey(254, 255));
}

// A stretch to the same size goes pixel by pixel, a blit by vector code.
TEST(Blits, OntoSystemPicturesAreTheSameWhetherStretchedOrNot) {
    const YBitmap source = Patterned(23, 9);
    // The target place is exactly as large as the source, 23 by 9, so the stretch has nothing to
    // mix and both ways must round alike. The opacities take in both ends and their neighbours.
    for (int opacity : {0, 1, 128, 254, 255}) {
        YBitmap copied = Filled(30, 12, {200, 100, 50, 90}, YBitmap::Kind::System), stretched(copied);
        stretched = Filled(30, 12, {200, 100, 50, 90}, YBitmap::Kind::System);
        copied.BitBlt({1, 1, 23, 9}, source, {}, opacity, YColorOp::Alphablend);
        stretched.StretchBlt({1, 1, 23, 9}, source, source.GetBounds(), opacity, YColorOp::Alphablend);
        EXPECT_TRUE(std::ranges::equal(copied.GetPixels(), stretched.GetPixels())) << opacity;
    }
}

TEST(Blits, SeeChangesOfTheirSource) {
    YBitmap layer(4, 4, YBitmap::Kind::System), icon = Filled(4, 4, kWhite);
    layer.BitBlt(layer.GetBounds(), icon, {}, 255, YColorOp::Alphablend);
    // A blit that went on using something prepared from the white icon would fail here, as the
    // second one must show black.
    icon.FillRectangle(icon.GetBounds(), kBlack);
    layer.BitBlt(layer.GetBounds(), icon, {}, 255, YColorOp::Alphablend);
    EXPECT_EQ(layer.GetRow(0)[0], kBlack);
}
