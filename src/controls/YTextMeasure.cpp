/*
 * Measures plain text by laying it out or by adding up glyph advances. The width search builds on
 * both other measures, the unwrapped width and the widest word.
 */
#include "controls/YTextMeasure.h"

#include "graphics/YTextSource.h"

YSize YTextSize(YFont* font, std::u16string_view text, int width, YTextFlags flags) {
    if (!font)
        return {};
    YTextSource source(*font, text);
    const YTextLayout layout(YRect::OfSize(width, kNoLimit), source, flags);
    return {layout.GetWidth(), layout.GetHeight()};
}

int YTextWidestWord(YFont* font, std::u16string_view text) {
    double widest = 0, width = 0;
    for (const char16_t character : text) {
        // A blank or control character sets the sum back to 0, so each word is measured alone.
        width = character > u' ' && font ? width + font->GetGlyph(character).advance + font->GetCharSpacing() : 0;
        widest = std::max(widest, width);
    }
    return YWholePixels(widest);
}

int YTextMinimalWidth(YFont* font, std::u16string_view text, YTextFlags flags) {
    return flags & YTextFlags::SingleLine ? YTextSize(font, text).width : YTextWidestWord(font, text);
}

int YTextWidthForHeight(YFont* font, std::u16string_view text, int height, YTextFlags flags) {
    int enough = YTextSize(font, text).width;
    if (flags & YTextFlags::SingleLine)
        return enough;
    int tooNarrow = YTextWidestWord(font, text);
    // Bisects between a width that fits and one taken as too narrow. With 100 and 40 the trial is
    // 70; if its widest line takes 66, the next upper end is 66.
    while (enough - tooNarrow > 1) {
        const int middle = tooNarrow + (enough - tooNarrow) / 2;
        const YSize size = YTextSize(font, text, middle);
        if (size.height <= height)
            enough = size.width;
        else
            tooNarrow = middle;
    }
    return enough;
}
