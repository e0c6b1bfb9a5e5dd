/*
 * Hands a text to the layout one UTF-16 code unit at a time, each with the measures of its font;
 * Seek sets where the following Next goes on.
 */
#pragma once

#include "graphics/YFont.h"
#include "graphics/YTextLayout.h"

// A text in one font, for YTextLayout. Both must outlive it.
class YTextSource {
public:
    struct Unit : YTextUnit {
        const YGlyph* glyph = nullptr;
    };

    YTextSource(YFont& font, std::u16string_view text) : font_(font), text_(text) {}

    void Seek(int index) { position_ = index; }
    bool Next(Unit& unit) {
        // A Seek past the end, or to a negative index, which turns into a huge unsigned one, ends
        // here too.
        if (position_ >= text_.size())
            return false;
        unit.character = text_[position_++];
        unit.lineHeight = font_.GetLineHeight();
        unit.ascent = font_.GetAscent();
        if (!unit.IsControl()) {
            unit.glyph = &font_.GetGlyph(unit.character);
            unit.advance = unit.glyph->advance + font_.GetCharSpacing();
        }
        return true;
    }

private:
    YFont& font_;
    std::u16string_view text_;
    size_t position_ = 0;
};
