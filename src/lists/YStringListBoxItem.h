#pragma once

#include "lists/YListRow.h"

// A row that is one line of text.
class YStringListBoxItem : public YListRow {
public:
    explicit YStringListBoxItem(YString text) : text(std::move(text)) {}

    YString text;

    YContentDataRef GetContent(const YControl&, bool) const override { return YContentDataRef::FromText(text); }
    YString GetText() const override { return text; }
};
