/*
 * Shows the files of one folder, and its subfolders if wanted, and lets the user rename or delete
 * the selected file. SetFolder gathers the rows first and then swaps them in, keeping the path and
 * the filters for a later reload. Renaming and deleting leave folders alone, because the selected
 * name is empty for them. When the filters hold a single extension, the rows hide it, and the
 * functions at the end take it off and put it back.
 */
#include "lists/YFileListBox.h"

#include "io/YFile.h"
#include "io/YPath.h"
#include "lists/YFileButtons.h"
#include "lists/YFileIcons.h"
#include "lists/YFileQuestions.h"
#include "lists/YFolderLook.h"
#include "windows/YMessageBox.h"

YContentDataRef YFileListBoxItem::GetContent(const YControl&, bool) const {
    YContentDataRef content = YContentDataRef::FromText(YGetShownName(shownText));
    if (icon)
        content.Edit().picture = icon;
    else if (isFolder)
        content.Edit().picture = YStdIcon::Directory;
    return content;
}

void YFileListBox::SetFolder(const YString& path, std::span<const YFileFilter> filters) {
    // A copy, because RenameSelected passes filters_ itself, which is replaced below.
    std::vector<YFileFilter> wanted(filters.begin(), filters.end());
    const YString extension = YGetSingleExtension(wanted);
    std::vector<std::unique_ptr<YFileListBoxItem>> rows;
    try {
        for (const YString& file : YFile::GetFileList(path, {.relativeTo = path, .filters = wanted})) {
            auto& row = rows.emplace_back(std::make_unique<YFileListBoxItem>(file, YRemoveExtension(file, extension)));
            if (showsIcons_)
                row->icon = YFindFileIcon(file, ScaleX(kFileIconSize));
        }
        // Sorted before the folders are added, so these stay below the files in the order in which
        // they were listed.
        std::ranges::stable_sort(
            rows, [](const auto& a, const auto& b) { return YString::CompareNoCase(a->shownText, b->shownText) < 0; });
        if (showsFolders_) {
            // Looked up once, for all subfolders that have no icon of their own.
            const auto icon = YFindFolderIcon(path, ScaleX(kFileIconSize));
            for (const YString& folder :
                 YFile::GetFileList(path, {.folders = true, .files = false, .relativeTo = path})) {
                auto& row = rows.emplace_back(std::make_unique<YFileListBoxItem>(folder, folder));
                row->isFolder = true;
                row->icon = YLoadFolderIcon(YCombinePath(path, folder), ScaleX(kFileIconSize));
                if (!row->icon)
                    row->icon = icon;
            }
        }
    } catch (const YException&) {
        // A failure halfway leaves an empty list rather than a part of one.
        rows.clear();
    }
    // Taken only after the disk has been read, so that nobody waits for the lock during slow
    // reading.
    const YWindowWriter lock(*this);
    path_ = path;
    filters_ = std::move(wanted);
    RemoveAllItems();
    AddItems(std::move(rows));
}

int YFileListBox::GetRowHeight() const {
    const int height = YListBoxT::GetRowHeight();
    return showsIcons_ && height > 0 ? std::max(height, ScaleY(kFileRowHeight)) : height;
}

// The room below all files chooses none.
void YFileListBox::OnItemClick(const YSystemEvent& event, int index) {
    // Only a left press is tested against the row; other events go on to the base class wherever
    // they fall.
    if (event.kind != YSystemEvent::Kind::LeftDown || GetItemRect(index).Contains(event.point - GetWindowPosition()))
        YListBoxT::OnItemClick(event, index);
}

YString YFileListBox::GetSelectedName() const {
    const YWindowReader lock(*this);
    const YFileListBoxItem* file = GetCurrentItem();
    return file && !file->isFolder ? file->name : YString();
}

YString YFileListBox::GetSelectedPath() const {
    const YString name = GetSelectedName();
    // An empty name isn't joined, since callers test for an empty path and could otherwise take
    // the folder itself for the file.
    return name.IsEmpty() ? name : YCombinePath(path_, name);
}

void YFileListBox::AddFileButtons(YLayout* row, bool areCompact) {
    YFileButtons buttons(*this, row, areCompact);
    buttons.Add(u"rename", u"Rename", [this] { RenameSelected(); });
    buttons.Add(u"delete", u"Delete", [this] { DeleteSelected(); });
}

void YFileListBox::RenameSelected() {
    const YString path = GetSelectedPath();
    if (path.IsEmpty())
        return;
    const auto entered = YAskFileName(*this, u"Rename file \"{0}\" to", GetCurrentItem()->shownText);
    if (!entered)
        return;
    // The two differ only if SetFolder cut off the extension. "a.txt", shown as "a" and renamed to
    // "b", then becomes "b.txt"; if the extension was visible, the text is used as entered.
    const bool hidesExtension = GetCurrentItem()->shownText != GetCurrentItem()->name;
    YShowFailure(*this, [&] {
        const YString name = hidesExtension ? YAddExtension(*entered, YGetSingleExtension(filters_)) : *entered;
        YRenameInFolder(path, name);
        SetFolder(path_, filters_);
        SelectOnly(FindItemByText(name), true);
    });
}

void YFileListBox::DeleteSelected() {
    const YString path = GetSelectedPath();
    if (path.IsEmpty() ||
        !YAskToDelete(*this, u"Are you sure you want to delete file \"{0}\"?", GetCurrentItem()->shownText))
        return;
    // The row goes after the file, so if the deletion throws, it stays in the list.
    YShowFailure(*this, [&] {
        YFile::Delete(path);
        RemoveItemAt(GetSelected());
    });
}

// Gives "txt" for filters that hold just that one, and nothing for png and jpg together, where the
// extension to hide or add would be unclear.
YString YGetSingleExtension(std::span<const YFileFilter> filters) {
    YString single;
    for (const YFileFilter& filter : filters)
        for (const YString& extension : filter.extensions) {
            if (!single.IsEmpty())
                return {};
            single = extension;
        }
    return single;
}

// With "txt", "a.txt" becomes "a", while "a.png" stays whole. ".txt" stays as well, since nothing
// would be left of it.
YString YRemoveExtension(const YString& fileName, const YString& extension) {
    const std::u16string_view name = fileName;
    const size_t dot = name.rfind(u'.');
    const bool hasIt =
        !extension.IsEmpty() && dot != name.npos && dot > 0 && YSameName(name.substr(dot + 1), extension);
    return hasIt ? YString(name.substr(0, dot)) : fileName;
}

// An empty name stays empty, so that the file dialog can still tell that none was given; ".txt"
// would pass for one.
YString YAddExtension(const YString& name, const YString& extension) {
    return name.IsEmpty() || extension.IsEmpty() ? name : name + u"." + extension;
}
