/*
 * Shows folders, and files if wanted, as a tree that reads the disk only as far as it is opened.
 * Each item keeps just its own name; paths are put together from the items above it, and an empty
 * root name makes the first level the disks. HasChildren decides what may be touched and fills the
 * cached look that GetContent shows. The control on top selects paths, restores saved states and
 * changes folders on disk, after which it brings the tree in line.
 */
#include "lists/YDirectoryTreeControl.h"

#include "io/YDirectoryEnumerator.h"
#include "io/YDiskAnswer.h"
#include "io/YFile.h"
#include "io/YPath.h"
#include "lists/YFileButtons.h"
#include "lists/YFileQuestions.h"
#include "lists/YFolderLook.h"
#include "lists/YMenu.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

namespace {

// Whether the disks answer for all folders of a saved state. Open folders stand inside each other, a path to one is a
// plain list.
bool AllAnswer(const YXMLItem& state, YString folder, bool isWay = false) {
    // In an element that isn't named "item", the sub-items are the steps of one path: ids a, b and
    // c below /x stand for /x/a, /x/a/b and /x/a/b/c, so folder moves along. Otherwise they are
    // siblings and share the folder. The first one without an answer ends the search.
    return std::ranges::all_of(state.GetSubItems(), [&](const auto& item) {
        const YString path = YCombinePath(folder, item->GetAttribute(u"id"));
        if (isWay)
            folder = path;
        return YDiskAnswersInside(path) && AllAnswer(*item, path, item->GetName() != u"item");
    });
}

}  // namespace

// The topmost item's name is the root path itself, so below a root /data the item b in a gives
// /data/a/b.
YString YDirectoryTreeDynamic::GetFolderPath() const {
    const YDirectoryTreeDynamic* above = GetFolderAbove();
    return above ? YCombinePath(above->GetFolderPath(), name) : name;
}

// Only the first level below a nameless root counts. With a root path such as /data, no item is a
// disk.
bool YDirectoryTreeDynamic::IsDisk() const {
    const YDirectoryTreeDynamic* above = GetFolderAbove();
    return above && !above->GetParent() && above->name.IsEmpty();
}

YContentDataRef YDirectoryTreeDynamic::GetContent(const YControl&) const {
    // Content set from outside, as by SetRootContent, goes before everything that is worked out
    // below.
    if (content)
        return *content;
    if (!GetParent()) {
        YContentDataRef root = YContentDataRef::FromText(YTranslate(u"Root"));
        root.Edit().font = YStdFont::Italic;
        return root;
    }
    YContentDataRef shown = YContentDataRef::FromText(YGetShownName(name));
    if (iconSize_ == 0 || isFile)
        return shown;
    shown.Edit().picture = YStdIcon::Directory;
    // The look is only used here, not loaded, so drawing doesn't reach for the disk; until
    // HasChildren has loaded it, the plain folder icon stands in.
    if (look_ && look_->icon)
        shown.Edit().picture = look_->icon;
    if (look_)
        shown.Edit().font = look_->font;
    return shown;
}

const YDirectoryTreeDynamic::Look& YDirectoryTreeDynamic::GetLook() const {
    if (look_)
        return *look_;
    const YString path = GetFolderPath();
    if (const YDirectoryTreeDynamic* above = GetFolderAbove()) {
        look_ = {YLoadFolderIcon(path, iconSize_), YLoadFolderFont(path)};
        // A folder without an icon of its own takes the one from above, which may in turn come
        // from further up. The font isn't passed down.
        if (!look_->icon)
            look_->icon = above->GetLook().icon;
    } else {
        look_ = {YFindFolderIcon(path, iconSize_), {}};
    }
    return *look_;
}

// A disk may sleep or have no medium: it is not touched before it is opened. Nor is a folder whose disk is silent.
bool YDirectoryTreeDynamic::HasChildren() const {
    if (isFile)
        return false;
    if (!IsListed() && (IsDisk() || !GetParent()))
        return true;
    // Both caches are filled to keep a silent disk untouched: with hasItems_ set, the search for a
    // first entry is skipped, and with an empty look in place, GetLook returns before it loads
    // anything. The folder seems to have children until Forget.
    if (!IsListed() && !hasItems_ && !YDiskAnswersInside(GetFolderPath())) {
        hasItems_ = true;
        look_.emplace();
    }
    if (iconSize_ > 0)
        GetLook();
    if (IsListed())
        return YTreeItem::HasChildren();
    // One entry is enough to know, and the answer is kept, so the disk isn't asked again each
    // time. A folder that can't be read counts as empty.
    if (!hasItems_) {
        try {
            YDirectoryEntry first;
            hasItems_ = YDirectoryEnumerator(GetFolderPath(), {.files = showsFiles_}).Next(first);
        } catch (const YException&) {
            hasItems_ = false;
        }
    }
    return *hasItems_;
}

// Makes HasChildren ask the disk anew. The look stays as it was loaded.
void YDirectoryTreeDynamic::Forget() {
    YTreeItem::Forget();
    hasItems_.reset();
}

void YDirectoryTreeDynamic::List() {
    if (isFile)
        return;
    try {
        // Folders come before files. When either listing fails, what was already added goes too,
        // so half a list is never shown.
        AddItems(false);
        if (showsFiles_)
            AddItems(true);
    } catch (const YException&) {
        ClearItems();
    }
}

void YDirectoryTreeDynamic::AddItems(bool files) {
    const YString path = GetFolderPath();
    // Names relative to the folder are needed, as GetFolderPath puts the path in front again.
    for (const YString& found : YFile::GetFileList(path, {.folders = !files, .files = files, .relativeTo = path})) {
        auto item = std::make_unique<YDirectoryTreeDynamic>(found, iconSize_, showsFiles_);
        item->isFile = files;
        AddItem(std::move(item));
    }
}

YDirectoryTreeControl::YDirectoryTreeControl(YControl* parent, YString name, const YString& rootPath, bool showsIcons,
                                             bool showsFiles)
    : YTreeControlT(parent, std::move(name)), showsIcons_(showsIcons), showsFiles_(showsFiles) {
    SetRootPath(rootPath);
}

void YDirectoryTreeControl::SetRootPath(const YString& path, bool notify) {
    const YWindowWriter lock(*this);
    // An icon size of 0 tells the items to show no icons and to load none.
    auto root = std::make_unique<YDirectoryTreeDynamic>(path, showsIcons_ ? ScaleX(kFileIconSize) : 0, showsFiles_);
    root->isOpen = true;
    SetRoot(std::move(root));
    if (!notify)
        return;
    PostNotify();
    onSelectionChanged.Post(YGlobalEventProcessor(), {.sender = this});
}

void YDirectoryTreeControl::SetRootContent(YContentDataRef content) {
    const YWindowWriter lock(*this);
    GetRoot()->content = std::move(content);
    Invalidate();
}

int YDirectoryTreeControl::GetRowHeight() const {
    const int height = YTreeControlT::GetRowHeight();
    return showsIcons_ ? std::max(height, ScaleY(kFileRowHeight)) : height;
}

YString YDirectoryTreeControl::GetCurrentPath() const {
    const YWindowReader lock(*this);
    return (GetSelected() ? GetSelected() : GetRoot())->GetFolderPath();
}

void YDirectoryTreeControl::SelectPath(const YString& path, bool notify) {
    const YWindowWriter lock(*this);
    const YString relative = GetRoot()->name.IsEmpty() ? path : YMakeRelativePath(path, GetRoot()->name);
    const YStringList names = YSplitPath(relative);
    YTreeItem* known = GetRoot();
    for (const YString& step : names) {
        YTreeItem* next = known->FindChild(step);
        // With /data/a in the tree and /data/a/new to be selected, a is found but new isn't, so a
        // forgets its list and the search below reads it afresh. Folders above it keep theirs.
        if (!next || next->GetText() != step) {  // the folder may be newer than the list
            ChangeItems(*known, [&] { known->Forget(); });
            break;
        }
        known = next;
    }
    auto* folder = static_cast<YDirectoryTreeDynamic*>(
        GetRoot()->FindItem(std::vector<YString>(names.begin(), names.end()), true));
    SetSelected(folder, notify);
    EnsureVisible(*folder);
}

// Other disks than the first may sleep or be far away: only the one with the selected folder opens again.
void YDirectoryTreeControl::RestoreState(const YXMLItem& item) {
    const YWindowWriter lock(*this);
    // A copy, because parts are taken out before the tree sees it; the caller's state stays whole.
    YXMLItem state(item);
    if (GetRootPath().IsEmpty())
        for (const auto& disk : state.GetSubItems())
            if (disk->GetName() == u"item" && disk->GetAttribute(u"id") != u"/") {
                disk->RemoveAllSubItems();
                disk->SetAttributeInt(u"open", 0);
            }
    // One silent disk is enough to drop everything, the selection included.
    if (!AllAnswer(state, GetRootPath()))  // opening them would take as long as the disk is silent
        state.RemoveAllSubItems();
    YTreeControlT::RestoreState(state);
    if (GetSelected())
        EnsureVisible(*GetSelected());
}

// The buttons.

void YDirectoryTreeControl::AddDirectoryButtons(YLayout* row, bool areCompact) {
    // Asked once, when the buttons are made: a tree that starts at a fixed folder gets no
    // shortcuts out of it.
    if (GetRootPath().IsEmpty()) {
        YFileButtons shortcuts(*this, nullptr, areCompact);
        const auto add = [&](const YString& name, const YString& text, YSystemFolder folder) {
            shortcuts.Add(name, text, [this, folder] {
                // The folder is captured by value, as the button is pressed long after this
                // function has returned. The path is looked up inside the guarded call, so that a
                // failure there is shown as well.
                YShowFailure(*this, [this, folder] { SetRootPath(YFile::GetSystemPath(folder), true); });
            });
        };
        shortcuts.Add(u"0", u"Root", [this] { SetRootPath({}, true); });
        add(u"1", u"Documents", YSystemFolder::UserDocuments);
        add(u"2", u"Home", YSystemFolder::User);
        add(u"3", u"Desktop", YSystemFolder::UserDesktop);
        shortcuts.Add(u"Drives", u"Drives", [this] { ShowDrives(); });
    }
    YFileButtons actions(*this, row, areCompact);
    actions.Add(u"create", u"Create", [this] { CreateFolder(); });
    actions.Add(u"rename", u"Rename", [this] { RenameSelected(); });
    actions.Add(u"delete", u"Delete", [this] { DeleteSelected(); });
}

YDirectoryTreeDynamic* YDirectoryTreeControl::GetChangeable() const {
    const YWindowReader lock(*this);
    YDirectoryTreeDynamic* folder = GetSelected();
    // Null for no selection, the root, a disk or a file; renaming and deleting rest on this check.
    return folder && folder->GetParent() && !folder->IsDisk() && !folder->isFile ? folder : nullptr;
}

// Where the folder can't be created, the nearest one that exists is selected.
void YDirectoryTreeControl::CreateFolder() {
    const auto name = YAskFileName(*this, u"Enter new directory name");
    if (!name)
        return;
    const YString path = YCombinePath(GetCurrentPath(), *name);
    YShowFailure(*this, [&] {
        try {
            // With a nameless root and nothing selected, the current path is empty and the new
            // name would stand alone, without a leading slash.
            if (!path.View().starts_with(u'/'))  // among the disks
                YRaise(u"Could not create path \"{0}\".", path);
            YFile::CreatePath(path);
        } catch (const YException&) {
            // The selection moves first, then the exception goes on to YShowFailure, which reports
            // it.
            SelectPath(path, true);
            throw;
        }
        SelectPath(path, true);
    });
}

void YDirectoryTreeControl::RenameSelected() {
    YDirectoryTreeDynamic* folder = GetChangeable();
    const auto name = folder ? YAskFileName(*this, u"Rename directory \"{0}\" to", folder->name) : std::nullopt;
    if (!name)
        return;
    YShowFailure(*this, [&] {
        // The disk comes first: when renaming raises, the lines below are skipped and the tree
        // keeps the old name.
        YRenameInFolder(folder->GetFolderPath(), *name);
        Change(folder->name, *name);
        onSelectionChanged.Post(YGlobalEventProcessor(), {.sender = this});  // its files have other paths now
    });
}

void YDirectoryTreeControl::DeleteSelected() {
    YDirectoryTreeDynamic* folder = GetChangeable();
    const YString question = u"Are you sure you want to delete directory \"{0}\" and all subdirectories?";
    if (!folder || !YAskToDelete(*this, question, folder->name))
        return;
    // Deleting can take long, and the window may be closed meanwhile. Its address is taken
    // beforehand and only compared afterwards, before this control or the folder is used again.
    const YControl& window = GetTopLevel();
    bool isGone = false;
    YShowFailure(*this, [&] { isGone = YDeleteFolder(*this, folder->GetFolderPath()); });
    if (!YWindows::Get()->IsRegisteredWindow(&window))
        return;
    // Stays false when deleting raised, and the folder is then kept in the tree.
    if (isGone)
        return RemoveItem(*folder, true);
    SetOpen(*folder, false);  // and forget what is gone: a failure may come after many files
    onSelectionChanged.Post(YGlobalEventProcessor(), {.sender = this});
}

void YDirectoryTreeControl::ShowDrives() {
    const YStringList drives = YFile::GetDrives();
    const YControl& window = GetTopLevel();
    YMenu menu(this);
    // The index serves as the menu id, by which the chosen drive is found again below.
    for (int i = 0; i < drives.GetCount(); i++)
        menu.Add(YEscapeMarkup(drives[i]), YStdIcon::Directory, i);
    // The menu may outlast the window too, so the window is checked before the root changes.
    if (menu.ShowModal() == 1 && YWindows::Get()->IsRegisteredWindow(&window))
        SetRootPath(drives[menu.GetChosenId()], true);
}
