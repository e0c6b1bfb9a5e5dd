#pragma once

#include "io/YFileFilter.h"
#include "lists/YListBox.h"

class YFileListBoxItem : public YListRow {
public:
    YFileListBoxItem(YString name, YString shownText) : name(std::move(name)), shownText(std::move(shownText)) {}

    YString name;
    YString shownText;

    YContentDataRef GetContent(const YControl&, bool) const override { return YContentDataRef::FromText(shownText); }
    YString GetText() const override { return name; }
    YString GetShownText() const override { return shownText; }
};

// The files of a folder. When all of them have the same extension, it is not shown.
class YFileListBox : public YListBoxT<YFileListBoxItem> {
public:
    explicit YFileListBox(YControl* parent, YString name = {}) : YListBoxT(parent, std::move(name)) {}

    void SetFolder(const YString& path, std::span<const YFileFilter> filters);  // one that can't be read is empty
};

// The only extension that these filters let pass; empty when there are several.
YString YGetSingleExtension(std::span<const YFileFilter> filters);
YString YRemoveExtension(const YString& fileName, const YString& extension);  // if it has that one
