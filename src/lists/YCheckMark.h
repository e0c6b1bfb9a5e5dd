#pragma once

#include "io/YXMLItem.h"
#include "style/YStyleIds.h"

// The mark of a row or a tree item in documents: the lowest two bits of a number, of which 3 has no meaning of its own.
inline YCheckBoxState YReadCheckMark(const YXMLItem& element) {
    return static_cast<YCheckBoxState>(std::min<int64_t>(element.GetAttributeInt(u"check") & 3, 2));
}
