#pragma once

#include <algorithm>

#include "graphics/YRect.h"
#include "graphics/YTextFlags.h"

// One thing in a line of text: a character, or a picture that stands between characters. Pixels.
struct YTextUnit {
    bool isPicture = false;
    char16_t character = 0;
    double advance = 0;  // from its left edge to the next unit
    int lineHeight = 0;  // the least height of a line that holds it
    int ascent = 0;      // from the top of such a line to the baseline; characters only

    bool IsBreak() const { return !isPicture && character <= u' '; }                         // a line may end behind it
    bool IsControl() const { return IsBreak() && character != u' ' && character != u'\t'; }  // takes no room
};

// Breaks text into lines at blanks and places them in a rectangle. The text comes from a source:
//   struct Unit : YTextUnit {...};   with whatever else the painting needs
//   void Seek(int index);            the unit to read next
//   bool Next(Unit& unit);           false at the end
// The source is read again for every line; nothing is stored.
template <class Source>
class YTextLayout {
public:
    using Unit = typename Source::Unit;

    YTextLayout(const YRect& rect, Source& source, YTextFlags flags);

    int GetLineCount() const { return lineCount_; }
    int GetWidth() const { return width_; }  // of the widest line
    int GetHeight() const { return height_; }

    // Where a unit stands.
    struct Place {
        double pen;  // where it begins, maybe within a pixel
        int x;
        int width;  // with its share of the room that a justified line has left
        int lineTop;
        int lineHeight;
        int baseline;
    };
    // Calls paint(const Unit&, const Place&) for everything visible, in reading order. The last line may reach below
    // the rectangle.
    template <class Paint>
    void ForEachUnit(Paint paint);

private:
    struct Line {
        double width = 0;
        int height = 0;
        int textHeight = 0;  // 0 when it holds pictures only
        int ascent = 0;
        int shown = 0;     // units
        int consumed = 0;  // with the blank or line feed at which it ended
        int blanks = 0;    // that are shown
        bool wrapped = false;

        void Grow(const YTextUnit& unit);
    };
    Line MeasureLine(int start);
    Line MeasureSingleLine();
    Line GetLine(int start) { return flags_ & YTextFlags::SingleLine ? MeasureSingleLine() : MeasureLine(start); }
    int GetLeft(const Line& line) const;

    YRect rect_;
    Source& source_;
    YTextFlags flags_;
    int lineCount_ = 0;
    int width_ = 0;
    int height_ = 0;
};

template <class Source>
YTextLayout<Source>::YTextLayout(const YRect& rect, Source& source, YTextFlags flags)
    : rect_(rect), source_(source), flags_(flags) {
    for (int start = 0;;) {
        const Line line = GetLine(start);
        const bool single = flags_ & YTextFlags::SingleLine;
        if (line.consumed == 0 && !single)
            return;
        lineCount_++;
        width_ = std::max(width_, YWholePixels(line.width));
        height_ += line.height;
        start += line.consumed;
        if (single)
            return;
    }
}

template <class Source>
void YTextLayout<Source>::Line::Grow(const YTextUnit& unit) {
    height = std::max(height, unit.lineHeight);
    if (!unit.isPicture) {
        textHeight = std::max(textHeight, unit.lineHeight);
        ascent = std::max(ascent, unit.ascent);
    } else if (textHeight == 0) {
        ascent = height - 1;
    }
}

template <class Source>
auto YTextLayout<Source>::MeasureLine(int start) -> Line {
    const int available = rect_.Width();
    Line line, atBreak;
    Unit unit;
    source_.Seek(start);
    while (source_.Next(unit)) {
        const bool fits = unit.IsControl() || unit.advance <= available - line.width;
        if (!unit.isPicture || fits)
            line.Grow(unit);
        if (unit.IsBreak()) {
            atBreak = line;
            atBreak.consumed++;
            if (unit.character == u'\n')
                return atBreak;
            line.blanks += !unit.IsControl();
        }
        if (!fits) {
            Line& end = atBreak.consumed > 0 ? atBreak : line;  // else the line breaks inside a word
            end.wrapped = true;
            return end;
        }
        line.width += unit.IsControl() ? 0 : unit.advance;
        line.shown = ++line.consumed;
    }
    return line;
}

template <class Source>
auto YTextLayout<Source>::MeasureSingleLine() -> Line {
    Line line;
    Unit unit;
    bool endsInBreak = false;
    source_.Seek(0);
    while (source_.Next(unit)) {
        line.Grow(unit);
        if (unit.character == u'\n' && !unit.isPicture)
            return line;
        line.width += unit.IsControl() ? 0 : unit.advance;
        line.shown = ++line.consumed;
        endsInBreak = unit.IsBreak();
    }
    line.shown -= endsInBreak;
    return line;
}

template <class Source>
int YTextLayout<Source>::GetLeft(const Line& line) const {
    const int room = YClampCoordinate(int64_t{rect_.Width()} - YWholePixels(line.width));
    switch (static_cast<YTextFlags>(int(flags_) & int(YTextFlags::Justify))) {
        case YTextFlags::Centre:
            return YClampCoordinate(rect_.left + ((int64_t{room} + 1) >> 1));
        case YTextFlags::Right:
            return YClampCoordinate(int64_t{rect_.left} + room);
        default:
            return rect_.left;
    }
}

template <class Source>
template <class Paint>
void YTextLayout<Source>::ForEachUnit(Paint paint) {
    const int64_t below = int64_t{rect_.Height()} - height_;
    // A single line stays in the middle also when it is a bit too high; of several the first one is kept in sight.
    const int64_t room = flags_ & YTextFlags::SingleLine ? below : std::max<int64_t>(below, 0);
    const int64_t offset = flags_ & YTextFlags::Middle ? room >> 1 : flags_ & YTextFlags::Bottom ? room : 0;
    int top = YClampCoordinate(rect_.top + offset);
    const bool justify = (int(flags_) & int(YTextFlags::Justify)) == int(YTextFlags::Justify);

    int start = 0;
    for (int i = 0; i < lineCount_ && (i == 0 || top <= rect_.bottom); i++) {
        const Line line = GetLine(start);
        // What a justified line has left goes behind every unit, and the rest of that division to the blanks.
        int toShare = justify && line.wrapped ? rect_.Width() - YWholePixels(line.width) : 0;
        const int behindEach = line.consumed > 1 ? toShare / (line.consumed - 1) : 0;
        toShare -= behindEach * (line.consumed - 1);
        int blanks = line.blanks;

        double pen = GetLeft(line);
        Unit unit;
        source_.Seek(start);
        for (int shown = 0; shown < line.shown && source_.Next(unit); shown++) {
            if (unit.IsControl())
                continue;
            double width = unit.advance;
            if (unit.IsBreak() && blanks > 0) {
                const int share = toShare / blanks--;
                toShare -= share;
                width += share;
            }
            const int x = YClampCoordinate(std::llround(pen)), end = YClampCoordinate(std::llround(pen + width));
            paint(unit, Place{pen, x, end - x, top, line.height, YClampCoordinate(int64_t{top} + line.ascent)});
            pen += width + behindEach;
        }
        start += line.consumed;
        top = YClampCoordinate(int64_t{top} + line.height);
    }
}
