/*
 * Checks how text is broken into lines and where its units are placed, without any font.
 * TestSource hands out units of fixed size, YTextLayout reads them and ForEachUnit reports their
 * places, which Lines turns into a string that can be compared. Right and bottom edges belong to
 * the rectangle, so one from 0 to 49 is 50 pixels wide and holds five letters.
 */
#include "graphics/YTextLayout.h"

#include <gtest/gtest.h>

#include <string>

#include "core/YString.h"

// Every letter is 10 wide on lines of 12, a capital 10 on lines of 20; '#' is a picture of 30 x 40.
struct TestSource {
    using Unit = YTextUnit;

    std::u16string_view text;
    size_t position = 0;

    // A layout reads the source more than once, or after another layout has left it at its end, so
    // reading must be able to restart at any index.
    void Seek(int index) { position = index; }
    bool Next(Unit& unit) {
        if (position >= text.size())
            return false;
        const char16_t c = text[position++];
        const bool capital = c >= 'A' && c <= 'Z';
        unit = c == '#' ? Unit{true, 0, 30, 40, 0} : Unit{false, c, 10, capital ? 20 : 12, capital ? 16 : 9};
        return true;
    }
};

// What is painted, line by line: "left:text" with the pixels where letters begin after a gap.
static std::string Lines(std::u16string_view text, const YRect& rect, YTextFlags flags) {
    TestSource source{text};
    YTextLayout layout(rect, source, flags);
    std::string lines;
    int top = -1, x = 0;
    layout.ForEachUnit([&](const YTextUnit& unit, const auto& place) {
        if (place.lineTop != top) {
            lines += lines.empty() ? "" : "|";
            lines += std::to_string(place.lineTop).append(";");
            top = place.lineTop;
            // No unit in these tests starts at -1, so the first one of each line always gets its
            // position written.
            x = -1;
        }
        if (place.x != x)
            lines.append("@").append(std::to_string(place.x));
        lines += unit.isPicture ? '#' : char(unit.character);
        x = place.x + place.width;
    });
    return lines;
}

TEST(TextLayout, BreaksAndPlacesLines) {
    using enum YTextFlags;
    // Centred text may stick out: 60 pixels in 40 start at (40 - 60) / 2 = -10. Two lines at the
    // bottom start at 100 - 24 = 76. A line is painted if it starts inside, even if its lower part
    // does not fit, as the one at 12 in a height of 18. Justify leaves the last line alone, and
    // also one that ends with a line feed.
    struct {
        const char16_t* text;
        YRect rect;
        YTextFlags flags;
        const char* lines;
    } cases[] = {
        {u"ab cd", {0, 0, 49, 99}, LeftTop, "0;@0ab cd"},
        {u"ab cd", {0, 0, 48, 99}, LeftTop, "0;@0ab|12;@0cd"},
        {u"ab cd", {5, 7, 34, 99}, LeftTop, "7;@5ab|19;@5cd"},
        {u"abcdef", {0, 0, 39, 99}, LeftTop, "0;@0abcd|12;@0ef"},
        {u"a\n\nb\n", {0, 0, 39, 99}, LeftTop, "0;@0a|24;@0b"},
        {u"a\rb\tc", {0, 0, 99, 99}, LeftTop, "0;@0ab\tc"},
        {u"", {0, 0, 99, 99}, LeftTop, ""},
        {u"abc", {0, 0, 8, 99}, LeftTop, ""},  // not even one letter fits
        {u"ab", {0, 0, 30, 99}, Centre, "0;@6ab"},
        {u"ab", {0, 0, 30, 99}, Right, "0;@11ab"},
        {u"abcdef", {0, 0, 39, 99}, Centre | SingleLine, "0;@-10abcdef"},
        {u"ab cd\nef", {0, 0, 39, 99}, SingleLine, "0;@0ab cd"},
        {u"ab ", {0, 0, 9, 99}, SingleLine, "0;@0ab"},
        {u"ab cd", {0, 0, 29, 99}, Bottom, "76;@0ab|88;@0cd"},
        {u"ab cd", {0, 0, 29, 99}, Middle, "38;@0ab|50;@0cd"},
        {u"ab cd", {0, 10, 29, 19}, Middle, "10;@0ab"},
        {u"ab", {0, 10, 29, 18}, Middle | SingleLine, "8;@0ab"},  // in the middle of a place that is too low
        {u"ab cd ef", {0, 0, 29, 17}, LeftTop, "0;@0ab|12;@0cd"},
        {u"a Bc d", {0, 0, 29, 99}, LeftTop, "0;@0a|12;@0Bc|32;@0d"},
        // 29 left: 4 behind each of the 6 units that are consumed but one, the other 5 to the blanks: 2 and 3.
        {u"a b cd ef", {0, 0, 88, 99}, Justify, "0;@0a@14 @30b@44 @61c@75d|12;@0ef"},
        {u"ab cd\nef", {0, 0, 99, 99}, Justify, "0;@0ab cd|12;@0ef"},
    };
    for (const auto& [text, rect, flags, lines] : cases)
        EXPECT_EQ(Lines(text, rect, flags), lines) << YString(text);
}

TEST(TextLayout, PicturesStandInLines) {
    using enum YTextFlags;
    // The picture counts as one wide letter: 10 + 30 + 10 fill the 50 pixels exactly. Alone in 21
    // pixels it is left out, but a single line ignores the width.
    EXPECT_EQ(Lines(u"a#b", {0, 0, 49, 99}, LeftTop), "0;@0a#b");
    EXPECT_EQ(Lines(u"a #b", {0, 0, 45, 99}, LeftTop), "0;@0a|12;@0#b");
    EXPECT_EQ(Lines(u"#", {0, 0, 20, 99}, LeftTop), "");
    EXPECT_EQ(Lines(u"a#", {0, 0, 20, 99}, SingleLine), "0;@0a#");

    TestSource source{u"#"};
    YTextLayout layout(YRect{0, 0, 99, 99}, source, LeftTop);
    // The picture covers rows 0 to 39 and stands with its last row on the baseline.
    layout.ForEachUnit([](const YTextUnit&, const auto& place) { EXPECT_EQ(place.baseline, 39); });
}

TEST(TextLayout, MeasuresWithoutPainting) {
    TestSource source{u"ab cdef\nA"};
    // The lines are "ab", "cdef" and "A", hence 12 + 12 + 20 = 44 high.
    const YTextLayout narrow(YRect::OfSize(40, INT32_MAX), source, YTextFlags::LeftTop);
    EXPECT_EQ(narrow.GetLineCount(), 3);
    EXPECT_EQ(narrow.GetWidth(), 40);
    EXPECT_EQ(narrow.GetHeight(), 44);
    // The first layout has read the source to its end, so this one depends on seeking back.
    // Without wrapping the longer line has 7 letters, and the height is 12 + 20.
    const YTextLayout wide(YRect::OfSize(INT32_MAX, INT32_MAX), source, YTextFlags::LeftTop);
    EXPECT_EQ(wide.GetWidth(), 70);
    EXPECT_EQ(wide.GetHeight(), 32);
}
