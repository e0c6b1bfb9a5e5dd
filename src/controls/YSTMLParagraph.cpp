/*
 * Measures and paints a paragraph of text and inline pictures. A Source flattens the runs into a
 * sequence of units, which the text layout breaks into lines. Measuring and painting each build a
 * fresh pair with the same flags, so that equal widths break at the same places. There must be at
 * least one run, because the first is read without a check. Painting lays down the fill and then
 * goes through the units.
 */
#include "controls/YSTMLParagraph.h"

#include "controls/YTextMeasure.h"
#include "graphics/YFont.h"
#include "graphics/YTextLayout.h"

namespace {

YFont* FontOf(const YSTMLRun& run, const YSTMLContext& context) {
    return context.drawer.GetFont(run.font.value_or(context.font));
}

int LineHeightOf(const YSTMLRun& run, const YSTMLContext& context) {
    const YFont* font = FontOf(run, context);
    return font ? font->GetLineHeight() : 0;
}

// Dark becomes light; the hue stays.
YColor WithOppositeValue(YColor color) {
    YHSV hsv = color.ToHSV();
    hsv.value = 255 - hsv.value;
    color.FromHSV(hsv);
    return color;
}

}  // namespace

// The runs, one character or picture after the other.
class YSTMLParagraph::Source {
public:
    struct Unit : YTextUnit {
        const YSTMLRun* run = nullptr;
        // Stays null for pictures, for control characters and when there is no font.
        const YGlyph* glyph = nullptr;
    };

    Source(const YSTMLParagraph& paragraph, const YSTMLContext& context) : runs_(paragraph.runs), context_(context) {
        Seek(0);
    }

    // The index counts across all runs, a picture as 1. With lengths of 3, 1 and 4, index 5 loses
    // 3 and 1 and lands at position 1 of the third run. An index past the end stays in the last
    // run, where Next answers false.
    void Seek(int index) {
        run_ = 0;
        while (run_ + 1 < runs_.size() && index >= runs_[run_].GetLength())
            index -= runs_[run_++].GetLength();
        position_ = index;
        font_ = FontOf(runs_[run_], context_);
    }

    bool Next(Unit& unit) {
        // A loop rather than one step, so that empty runs are passed over.
        while (position_ >= runs_[run_].GetLength()) {
            if (run_ + 1 == runs_.size())
                return false;
            run_++;
            position_ = 0;
            font_ = FontOf(runs_[run_], context_);
        }
        const YSTMLRun& run = runs_[run_];
        // The caller may reuse one unit, so nothing of the previous one may remain, such as its
        // glyph when a picture follows.
        unit = {};
        unit.run = &run;
        if (run.object) {
            const YSize size = run.object->GetSize(context_);
            unit.isPicture = true;
            unit.advance = size.width;
            unit.lineHeight = size.height;
        } else {
            unit.character = run.text[position_];
            ReadGlyph(unit);
        }
        position_++;
        return true;
    }

private:
    void ReadGlyph(Unit& unit) {
        if (!font_)
            return;
        unit.lineHeight = font_->GetLineHeight();
        unit.ascent = font_->GetAscent();
        // A control character takes no width, but it still gives its line the height of the font.
        if (unit.IsControl())
            return;
        unit.glyph = &font_->GetGlyph(unit.character);
        unit.advance = unit.glyph->advance + font_->GetCharSpacing();
    }

    std::span<const YSTMLRun> runs_;
    const YSTMLContext& context_;
    size_t run_ = 0;
    int position_ = 0;  // in the run
    YFont* font_ = nullptr;
};

void YSTMLParagraph::Read(const YSTMLAttributes& attributes) {
    // Without the attribute the flag from the constructor stays; with it, the flag can be set as
    // well as cleared.
    if (attributes.Find(u"singleline"))
        flags = static_cast<YTextFlags>((int(flags) & ~int(YTextFlags::SingleLine)) |
                                        (attributes.GetFlag(u"singleline") ? int(YTextFlags::SingleLine) : 0));
    fill.Read(attributes);
}

YSize YSTMLParagraph::Measure(const YSTMLContext& context, int width) const {
    Source source(*this, context);
    const YTextLayout layout(YRect::OfSize(width, kNoLimit), source, flags);
    const int height = layout.GetHeight();
    // A layout without height stands for an empty paragraph, which takes a line in the font of its
    // first run.
    return {layout.GetWidth(), height > 0 ? height : LineHeightOf(runs[0], context)};
}

int YSTMLParagraph::GetMinimalWidth(const YSTMLContext& context) const {
    if (!IsMultiLine())
        return Measure(context, kNoLimit).width;
    Source source(*this, context);
    Source::Unit unit;
    double word = 0, widest = 0;
    while (source.Next(unit)) {
        // A break starts the count again, so the widest stretch that cannot wrap remains.
        // Fractions are summed and made whole once at the end, so that rounding errors do not add
        // up.
        word = unit.IsBreak() ? 0 : word + unit.advance;
        widest = std::max(widest, word);
    }
    return YWholePixels(widest);
}

int YSTMLParagraph::GetMinimalHeight(const YSTMLContext& context) const {
    int height = 0;
    for (const YSTMLRun& run : runs)
        height = std::max(height, LineHeightOf(run, context));
    return height;
}

void YSTMLParagraph::Paint(const YSTMLContext& context, const YRect& rect, bool inverted) const {
    YDrawer& drawer = context.drawer;
    const YColor text = drawer.GetColor(YStdColor::Text);
    const YColor behind = inverted ? text.Inverted() : text;
    const bool invertedNow = fill.Paint(context, rect, inverted);

    Source source(*this, context);
    YTextLayout layout(rect, source, flags);
    layout.ForEachUnit([&](const Source::Unit& unit, const auto& at) {
        const YRect cell = YRect::At({at.x, at.lineTop}, at.width, at.lineHeight);
        if (unit.run->object)
            return unit.run->object->Paint(context, cell, invertedNow);
        if (unit.run->isHighlighted)
            drawer.FillRectangle(cell, behind);
        if (!unit.glyph)
            return;
        YColor color = (unit.run->color ? drawer.GetColor(*unit.run->color) : context.color).Faded(unit.run->alpha);
        if (unit.run->isHighlighted != invertedNow)
            color = WithOppositeValue(color);
        // Placed from one ascent above the baseline, so that letters of different fonts in a line
        // stand on the same baseline.
        const auto& [letter, mask] = unit.glyph->PlaceAt(at.pen, at.baseline - unit.ascent);
        drawer.AlphaMaskBlt(letter, mask, {}, color);
    });
}
