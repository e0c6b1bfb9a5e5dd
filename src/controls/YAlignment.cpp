/*
 * Turns alignment names into a pair of horizontal and vertical values, and applies such a pair to
 * a rectangle one axis at a time.
 */
#include "controls/YAlignment.h"

#include "core/YException.h"

// The horizontal part comes first, so "top,left" raises. An empty text is valid and means centred
// both ways.
YAlignment YParseAlignment(std::u16string_view text) {
    static constexpr struct {
        std::u16string_view name;
        YAlignment alignment;
    } kNames[] = {
        {u"center,center", {YAlign::Centre, YAlign::Centre}},
        {u"left,center", {YAlign::Start, YAlign::Centre}},
        {u"right,center", {YAlign::End, YAlign::Centre}},
        {u"center,top", {YAlign::Centre, YAlign::Start}},
        {u"left,top", {YAlign::Start, YAlign::Start}},
        {u"right,top", {YAlign::End, YAlign::Start}},
        {u"center,bottom", {YAlign::Centre, YAlign::End}},
        {u"left,bottom", {YAlign::Start, YAlign::End}},
        {u"right,bottom", {YAlign::End, YAlign::End}},
        {u"xxx", {YAlign::Start, YAlign::Start}},
        {u"yyy", {YAlign::Start, YAlign::Centre}},
    };
    if (text.empty())
        return {YAlign::Centre, YAlign::Centre};
    for (const auto& [name, alignment] : kNames)
        if (YSameName(text, name))
            return alignment;
    YRaise(u"Invalid YAlignment identifier to parse ({0}).", text);
}

YRect YAlignRect(YAlignment alignment, const YRect& rect, YSize size) {
    YRect aligned = rect;
    for (const YAxis axis : {YAxis::X, YAxis::Y}) {
        const YSpan span = YAlong(rect, axis);
        if (alignment[axis] == YAlign::Start)
            continue;
        // `last` belongs to the span, hence the 1 added and subtracted. For a span from 10 to 19
        // and a size of 4, End gives 16 to 19 and Centre gives 13 to 16.
        const int first =
            alignment[axis] == YAlign::End ? span.last - size[axis] + 1 : span.first + (span.Length() - size[axis]) / 2;
        aligned = YWithSpan(aligned, axis, {first, first + size[axis] - 1});
    }
    return aligned;
}
