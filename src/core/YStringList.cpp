/*
 * Joins lists into one text and cuts texts into lists, walking from separator to separator.
 */
#include "core/YStringList.h"

YString YJoin(const YStringList& list, std::u16string_view separator) {
    YString joined;
    for (int i = 0; i < list.GetCount(); i++)
        joined.Append(i > 0 ? separator : std::u16string_view()).Append(list[i]);
    return joined;
}

// With blanks, " a  b " gives "a", "" and "b": the first blank is skipped, and after the last one
// start equals the length, which ends the loop.
YStringList YSplit(const YString& text, char16_t separator) {
    YStringList pieces;
    int start = 0;
    while (text[start] == separator && start < text.GetLength())
        start++;
    while (start < text.GetLength()) {
        const int end = text.FindChar(separator, start);
        pieces.Add(text.Mid(start, (end < 0 ? text.GetLength() : end) - start));
        if (end < 0)
            break;
        start = end + 1;
    }
    return pieces;
}

// An empty separator is never found, so the whole text becomes one piece.
YStringList YSplitByString(const YString& text, std::u16string_view separator) {
    YStringList pieces;
    int start = 0;
    while (start < text.GetLength()) {
        const int end = text.FindNoCase(separator, start);
        pieces.Add(text.Mid(start, (end < 0 ? text.GetLength() : end) - start));
        if (end < 0)
            break;
        start = end + static_cast<int>(separator.size());
    }
    return pieces;
}
