/*
 * Checks the conversion of colours to and from hue, saturation and value, and their hexadecimal
 * text. Integer rounding is part of the expected values, so a round trip may be off by one.
 */
#include "Pictures.h"

// The hue circle is spread over a byte: green, a third of the way, is 85 and blue 170. A red with
// more blue than green lies just before red and so comes out high, at 240. Saturation is 255 *
// (max - min) / max, as in 255 * 100 / 200 = 127; greys get hue 0.
TEST(Color, TurnsIntoHueSaturationAndValue) {
    struct {
        YColor color;
        int hue, saturation, value;
    } cases[] = {{{0, 0, 255}, 170, 255, 255},
                 {{128, 128, 128}, 0, 0, 128},
                 {{255, 0, 100}, 240, 255, 255},
                 {{0, 255, 0}, 85, 255, 255},
                 {{200, 150, 100}, 21, 127, 200}};
    for (const auto& [color, hue, saturation, value] : cases) {
        const YHSV hsv = color.ToHSV();
        EXPECT_EQ(hsv.hue, hue) << color;
        EXPECT_EQ(hsv.saturation, saturation) << color;
        EXPECT_EQ(hsv.value, value) << color;
    }
}

TEST(Color, ComesBackFromHueSaturationAndValue) {
    struct {
        YHSV hsv;
        YColor color;
    } cases[] = {{{77, 0, 90}, {90, 90, 90, 7}},    {{0, 255, 255}, {255, 0, 0, 7}},
                 {{85, 255, 255}, {1, 255, 0, 7}},  {{170, 255, 255}, {0, 3, 255, 7}},
                 {{255, 255, 255}, {255, 0, 5, 7}}, {{21, 127, 200}, {200, 149, 100, 7}}};
    for (const auto& [hsv, expected] : cases) {
        YColor color(1, 2, 3, 7);
        // Sets the three colour channels and leaves the alpha of 7 alone. Without saturation the
        // hue of 77 plays no part.
        color.FromHSV(hsv);
        EXPECT_EQ(color, expected) << int(hsv.hue);
    }
}

TEST(Color, IsWrittenAndReadAsHexadecimalText) {
    EXPECT_EQ(YColor(255, 128, 0, 10).ToText(), u"FF80000A");
    EXPECT_EQ(YParseHexColor(u"FF8000"), YColor(255, 128, 0));
    EXPECT_EQ(YParseHexColor(u"ff800080"), YColor(255, 128, 0, 128));
    EXPECT_EQ(YParseHexColor(u" #FF8000"), YColor(255, 128, 0));
    EXPECT_EQ(YParseHexColor(u"#ff800080"), YColor(255, 128, 0, 128));
    // Seven digits are read as a number of which the lower six count, so the leading 1 is lost.
    EXPECT_EQ(YParseHexColor(u"1FF8000"), YColor(255, 128, 0));
    // Text without a colour gives black and does not throw.
    EXPECT_EQ(YParseHexColor(u"no colour"), YColor(0, 0, 0));
}
