#pragma once

#include "io/YFileFilter.h"
#include "lists/YListBox.h"

class YFileListBoxItem : public YListRow {
public:
    YFileListBoxItem(YString name, YString shownText) : name(std::move(name)), shownText(std::move(shownText)) {}

    YString name;
    YString shownText;
    bool isFolder = false;
    std::shared_ptr<const YBitmap> icon;  // null: the usual one of a folder, none of a file

    YContentDataRef GetContent(const YControl&, bool) const override;
    YString GetText() const override { return name; }
    YString GetShownText() const override { return shownText; }
};

// The files of a folder, and the folders in it behind them if wanted. When all files have the same extension, it is
// not shown.
class YFileListBox : public YListBoxT<YFileListBoxItem> {
public:
    // Folders have their icons anyway.
    explicit YFileListBox(YControl* parent, YString name = {}, bool showsFolders = false, bool showsIcons = true)
        : YListBoxT(parent, std::move(name)), showsFolders_(showsFolders), showsIcons_(showsIcons) {}

    void SetFolder(const YString& path, std::span<const YFileFilter> filters);  // one that can't be read is empty
    const YString& GetFolderPath() const { return path_; }
    YString GetSelectedName() const;  // empty: no file is selected
    YString GetSelectedPath() const;

    // Below the list, unless they get another row: they rename and delete the selected file.
    void AddFileButtons(YLayout* row = nullptr, bool areCompact = false);

protected:
    int GetRowHeight() const override;
    void OnItemClick(const YSystemEvent& event, int index) override;

private:
    void RenameSelected();
    void DeleteSelected();

    bool showsFolders_, showsIcons_;
    YString path_;
    std::vector<YFileFilter> filters_;
};

// The only extension that these filters let pass; empty when there are several.
YString YGetSingleExtension(std::span<const YFileFilter> filters);
YString YRemoveExtension(const YString& fileName, const YString& extension);  // if it has that one
YString YAddExtension(const YString& name, const YString& extension);         // if there is one
