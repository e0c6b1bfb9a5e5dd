/*
 * Joins a folder tree and a file list in a splitter and turns their events into its own. The tree
 * holds the current path; when its selection changes, Relist fills the list from that folder and
 * filters_. SelectFolder and RestoreState don't wait for that event but call FollowFolder, so the
 * list fits the tree when they return. The tree is made even when it isn't shown, since
 * GetCurrentPath asks it.
 */
#include "lists/YFileSelector.h"

#include "controls/YSplitter.h"
#include "io/YFile.h"
#include "io/YPath.h"
#include "lists/YDirectoryTreeControl.h"
#include "lists/YFileListBox.h"

namespace {

bool IsInside(const YString& path, const YString& folder) {  // or the same
    if (folder.IsEmpty())
        return true;
    const YString relative = YMakeRelativePath(path, folder);
    // From "/a/b" the path "/a/c" is "../c" and so outside, while "/a/b/..c" is inside: only ".."
    // as a whole step leads out. A path that comes back unchanged counts as outside.
    return relative != path && relative != u".." && !relative.View().starts_with(u"../");
}

void MakeFolder(const YString& path) {
    try {
        YFile::CreatePath(path);
    } catch (const YException&) {  // then nothing is in it
    }
}

}  // namespace

YFileSelector::YFileSelector(YControl* parent, YString name, YString rootPath, std::vector<YFileFilter> filters,
                             const YFileSelectorParts& parts)
    : YPanel(parent, std::move(name), false), rootPath_(std::move(rootPath)), filters_(std::move(filters)) {
    // Before the tree is made, as that starts at this folder.
    MakeFolder(rootPath_);
    auto& splitter = AddChild<YSplitter>(u"splitter", false);
    splitter.options.usesParentHelp = true;
    SetClientControl(&splitter);
    AddFolders(splitter, parts);
    AddFiles(splitter, parts);
    splitter.SetDimensions(parts.folders ? 2 : 1, 1);
    if (parts.folders)
        splitter.SetCellControl(0, 0, folders_);
    splitter.SetCellControl(parts.folders ? 1 : 0, 0, files_);
    // Needs both controls: it reads the path from the tree and fills the list.
    Relist();
}

void YFileSelector::AddFolders(YControl& parent, const YFileSelectorParts& parts) {
    constexpr int kRows = 4;
    folders_ = &parent.AddChild<YDirectoryTreeControl>(u"DirectoryTree", rootPath_, parts.folderIcons);
    folders_->SetVisible(parts.folders);
    folders_->options.usesParentHelp = true;
    folders_->minVisibleRows = kRows;
    if (parts.captions)
        folders_->SetCaption(YTranslate(u"Directory tree"), YCaptionType::Small);
    if (parts.folderButtons)
        folders_->AddDirectoryButtons();
    folders_->onSelectionChanged.AddHandler(this, &YFileSelector::Relist);
    folders_->onSelectionChanged.Forward(onFolderChanged);
    folders_->onSelectionChanged.Forward(onNotify);
    // A click on the folder that is already selected changes no selection, so it is reported here.
    // The click comes in window coordinates and is moved into those of the tree first.
    folders_->OnMouseClick(YMouseClick::Left).AddHandler(this, [this](const YOnClickParams& click) {
        const YTreeItem* folder = folders_->GetSelected();  // perhaps since before
        const YPoint point = YPoint{click.x, click.y} - folders_->GetWindowPosition();
        if (folder && folders_->GetItemRect(*folder).Contains(point))
            onFolderChanged.CallHandlers({.sender = this});
    });
}

void YFileSelector::AddFiles(YControl& parent, const YFileSelectorParts& parts) {
    constexpr int kRows = 4, kWidth = 280;
    const bool showsIcons = parts.fileIcons && YGetSingleExtension(filters_).IsEmpty();
    files_ = &parent.AddChild<YFileListBox>(u"FileList", false, showsIcons);
    files_->options.usesParentHelp = true;
    files_->SetMinVisibleRows(kRows);
    files_->placing.minimalClientSize.width = kWidth;
    if (parts.captions)
        files_->SetCaption(YTranslate(u"Available files"), YCaptionType::Small);
    if (parts.fileButtons)
        files_->AddFileButtons();
    files_->onSelectionChanged.Forward(onNotify);
    files_->onSelectionChanged.Forward(onFileClicked);
    files_->OnMouseClick(YMouseClick::Left).AddHandler(this, [this](const YOnClickParams& click) {
        if (files_->IsOnCurrentItem(click))
            onFileClicked.CallHandlers({.sender = this});
    });
    files_->OnMouseClick(YMouseClick::LeftDouble).AddHandler(this, [this](const YOnClickParams& click) {
        // An empty name means that no file is selected, so there is nothing to activate.
        if (files_->IsOnCurrentItem(click) && !GetSelectedFileName().IsEmpty())
            onFileActivated.Post(YGlobalEventProcessor(), {.sender = this});
    });
}

YString YFileSelector::GetCurrentPath() const { return folders_->GetCurrentPath(); }

YString YFileSelector::GetCurrentDirectory() const {
    // With the root "/data" the folder "/data/a" gives "a"; without a root the path stays whole.
    return rootPath_.IsEmpty() ? GetCurrentPath() : YMakeRelativePath(GetCurrentPath(), rootPath_);
}

YString YFileSelector::GetSelectedFileName() const { return files_->GetSelectedName(); }

// A shortcut may have taken the tree to another part of the disk.
void YFileSelector::SelectFolder(const YString& path) {
    const YWindowWriter lock(*this);
    // A path outside the part that the tree shows now is looked for from the selector's own root.
    if (!IsInside(path, folders_->GetRootPath()))
        folders_->SetRootPath(rootPath_);
    folders_->SelectPath(path);
    // At once, so that a SelectFile right after this looks among the files of the new folder.
    FollowFolder();
}

// An empty or unknown name gives the index -1, which the list ignores.
void YFileSelector::SelectFile(const YString& name) { files_->SelectOnly(files_->FindItemByText(name)); }

void YFileSelector::SetFilters(std::vector<YFileFilter> filters) {
    const YWindowWriter lock(*this);
    filters_ = std::move(filters);
    Relist();
}

void YFileSelector::Relist() {
    const YWindowWriter lock(*this);
    // Read before SetFolder replaces the rows; SelectFile then looks for the same name among the
    // new ones.
    const YString folder = GetCurrentPath(), file = GetSelectedFileName();
    files_->SetEnabled(YFile::IsAccessibleDirectory(folder));
    files_->SetFolder(folder, filters_);
    SelectFile(file);
}

void YFileSelector::FollowFolder() {
    if (files_->GetFolderPath() != GetCurrentPath())
        Relist();
}

void YFileSelector::SetMinVisibleRows(int rows) {
    folders_->minVisibleRows = rows;
    files_->SetMinVisibleRows(rows);
}

YControl& YFileSelector::GetFocusControl() const { return *files_; }

void YFileSelector::WriteHelpInfo(YXMLItem& item) const {
    YPanel::WriteHelpInfo(item);
    item.SetAttribute(u"controlname", YTranslate(u"File selector"));
    item.SetAttribute(
        u"control",
        YTranslate(u"File selector contains a directory tree you use to move across the file system. In many cases the "
                   u"range is limited to a subtree to maintain better organisation. Next to the tree you can see list "
                   u"of files present in the selected directory. There is a splitter between both of them you can use "
                   u"to change size of both of the lists."));
}

// The folder first: the files that were selected are in it.
void YFileSelector::RestoreState(const YXMLItem& item) {
    const YWindowWriter lock(*this);
    // The state is restored in two passes. The first leaves out the list, the second the tree, so
    // the list gets its state when the rows of the restored folder are there.
    files_->options.savesState = false;
    YPanel::RestoreState(item);
    files_->options.savesState = true;
    FollowFolder();
    folders_->options.savesState = false;
    YPanel::RestoreState(item);
    folders_->options.savesState = true;
    // What was posted on the way is dropped: the list is already filled, and restoring isn't
    // reported as a new selection.
    folders_->onSelectionChanged.CancelPending();
    files_->onSelectionChanged.CancelPending();
}
