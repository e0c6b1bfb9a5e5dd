/*
 * Pins down the result of each colour operation in exact numbers. The same colour reaches the
 * target through a fill and through a picture blit, with and without opacity, so the separate
 * drawing paths have to round alike. Further cases take the ends of the channel range and the
 * names under which operations are parsed.
 */
#include "Pictures.h"

// Alphablend weighs with alpha and 255 - alpha but divides by 256: red gives (230 * 200 + 60 * 55)
// / 256 = 192. An opacity of 100 first lowers alpha to 200 * 100 / 255 = 78, which gives 111. Copy
// and Overlay change the alpha below, the latter to the capped sum 150 + 78 = 228; the other
// operations keep 150. Lighten and AddAndOverflow ignore the opacity.
TEST(ColorOp, CombinesADrawnColourWithThePixelBelow) {
    const YColor below(60, 200, 90, 150), color(230, 120, 40, 200);
    struct {
        YColorOp op;
        YColor full, faded;  // fully covered, or at an opacity of 100
    } cases[] = {
        {YColorOp::Alphablend, {192, 136, 50, 150}, {111, 174, 74, 150}},
        {YColorOp::Modulate, {55, 116, 30, 150}, {57, 166, 66, 150}},
        {YColorOp::Copy, {230, 120, 40, 200}, {230, 120, 40, 78}},
        {YColorOp::Overlay, {192, 136, 50, 255}, {111, 174, 74, 228}},
        {YColorOp::Color, {169, 133, 66, 150}, {102, 173, 80, 150}},
        {YColorOp::Invert, {165, 85, 148, 150}, {100, 155, 112, 150}},
        {YColorOp::Add, {240, 255, 122, 150}, {130, 236, 102, 150}},
        {YColorOp::Subtract, {0, 106, 58, 150}, {0, 164, 78, 150}},
        {YColorOp::Lighten, {76, 255, 114, 150}, {76, 255, 114, 150}},
        {YColorOp::Darken, {54, 180, 81, 150}, {57, 193, 86, 150}},
        {YColorOp::Difference, {145, 42, 19, 150}, {93, 138, 62, 150}},
        {YColorOp::IncContrast, {12, 242, 19, 150}, {41, 215, 62, 150}},
        {YColorOp::DecContrast, {65, 168, 114, 150}, {61, 187, 99, 150}},
        {YColorOp::LightenByContrast, {204, 255, 102, 150}, {82, 232, 94, 150}},
        {YColorOp::DarkenByContrast, {43, 160, 0, 150}, {54, 189, 33, 150}},
        {YColorOp::AddAndOverflow, {34, 64, 130, 150}, {34, 64, 130, 150}},
    };
    // Five pixels: vector code and what it leaves over.
    const YBitmap source = Filled(5, 1, color);
    for (const auto& [op, full, faded] : cases) {
        YBitmap target = Filled(5, 3, below);
        // Row 0 is filled, row 1 blitted at full opacity and row 2 blitted at 100, so rows 0 and 1
        // must match.
        YDrawerToYBitmap drawer(target);
        drawer.FillRectangle({0, 0, 4, 0}, color, op);
        drawer.PatBlt({0, 1, 4, 1}, source, source.GetBounds(), 255, op);
        drawer.PatBlt({0, 2, 4, 2}, source, source.GetBounds(), 100, op);
        for (int x = 0; x < 5; x++) {
            EXPECT_EQ(target.GetRow(0)[x], full) << op;
            EXPECT_EQ(target.GetRow(1)[x], full) << op;
            EXPECT_EQ(target.GetRow(2)[x], faded) << op;
        }
    }
}

// Dividing by 256 loses a little even at the ends: white at alpha 254 over black gives 253, and a
// colour with alpha 0 still turns 10 into 9. LightenByContrast with 255 gives 255 even over 0, and
// DarkenByContrast with 0 gives 0 even over 255. AddAndOverflow wraps, 100 + 200 - 256 = 44,
// whatever the alpha.
TEST(ColorOp, HandlesTheEndsOfItsRange) {
    struct {
        YColorOp op;
        YColor below, color, expected;
    } cases[] = {
        {YColorOp::Alphablend, {0, 0, 0, 9}, {255, 255, 255, 254}, {253, 253, 253, 9}},
        {YColorOp::Alphablend, {10, 0, 255, 9}, {255, 255, 255, 0}, {9, 0, 254, 9}},
        {YColorOp::Overlay, {10, 20, 30, 0}, {1, 2, 3, 0}, {1, 2, 3, 0}},
        {YColorOp::Lighten, {0, 0, 0, 9}, {255, 7, 7}, {255, 255, 255, 9}},
        {YColorOp::Darken, {0, 0, 0, 9}, {0, 0, 0}, {0, 0, 0, 9}},
        {YColorOp::LightenByContrast, {0, 1, 2, 9}, {255, 255, 255}, {255, 255, 255, 9}},
        {YColorOp::DarkenByContrast, {0, 1, 255, 9}, {0, 0, 0}, {0, 0, 0, 9}},
        {YColorOp::AddAndOverflow, {100, 100, 100, 9}, {200, 200, 200, 0}, {44, 44, 44, 9}},
    };
    for (const auto& [op, below, color, expected] : cases) {
        YBitmap target = Filled(1, 1, below);
        target.FillRectangle({0, 0, 0, 0}, color, op);
        EXPECT_EQ(target.GetRow(0)[0], expected) << op << ' ' << color;
    }
}

TEST(ColorOp, IsWrittenByName) {
    EXPECT_EQ(YEnumParse<YColorOp>(u"lightenBYcontrast"), YColorOp::LightenByContrast);
    // An empty name is accepted as the default operation, whereas an unknown one throws.
    EXPECT_EQ(YEnumParse<YColorOp>(u""), YColorOp::Alphablend);
    EXPECT_THROW(YEnumParse<YColorOp>(u"Multiply"), YException);
}
