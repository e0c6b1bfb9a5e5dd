#pragma once

#include "core/YList.h"

using YStringList = YList<YString>;

// Order of names for sorted lists and maps.
struct YNameLess {
    bool operator()(std::u16string_view a, std::u16string_view b) const { return YString::CompareNoCase(a, b) < 0; }
};

YString YJoin(const YStringList& list, std::u16string_view separator);
// Separators in front and one at the end count for nothing; two in a row give an empty piece.
YStringList YSplit(const YString& text, char16_t separator);
// As above, but a separator in front gives an empty piece too; its ASCII case doesn't matter.
YStringList YSplitByString(const YString& text, std::u16string_view separator);
