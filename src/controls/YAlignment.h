#pragma once

#include <string_view>

#include "controls/YAxis.h"

enum class YAlign { Centre, Start, End };  // Start is the left or the top

// Where something stands in a place that is larger than it.
struct YAlignment {
    YAlign x = YAlign::Start;
    YAlign y = YAlign::Centre;

    constexpr YAlign operator[](YAxis axis) const { return axis == YAxis::X ? x : y; }
    bool operator==(const YAlignment&) const = default;
};

// "left,center" and its like; an empty text is "center,center". Raises for any other text.
YAlignment YParseAlignment(std::u16string_view text);

// What a content of this size fills of the rectangle. An axis aligned to its start keeps its whole length.
YRect YAlignRect(YAlignment alignment, const YRect& rect, YSize size);
