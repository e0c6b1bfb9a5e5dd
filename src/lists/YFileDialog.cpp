/*
 * Runs a window in which the user picks one file to open or to save. The path row, the name row
 * and the file selector follow one another: a click in the selector rewrites the texts through its
 * handlers, while a typed folder reaches the selector on enter or on acceptance. OK and the
 * activation of a file both end in Accept, which settles the folder, then the name, then the
 * question about an existing file, and only then closes the window. Saving and restoring the state
 * carry the folder, the filter and the name over to the next dialog.
 */
#include "lists/YFileDialog.h"

#include <filesystem>
#include <optional>

#include "controls/YDialogButtons.h"
#include "controls/YEdit.h"
#include "controls/YLayoutSide.h"
#include "controls/YPanel.h"
#include "controls/YStatic.h"
#include "controls/YWindowRecord.h"
#include "io/YDiskAnswer.h"
#include "io/YFile.h"
#include "io/YPath.h"
#include "lists/YFileListBox.h"
#include "lists/YMenu.h"
#include "style/YStyle.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

namespace {

YContentDataRef Text(const YString& text) { return YContentDataRef::FromText(text); }

YEdit& AddEditRow(YControl& window, YLayout& row, const YString& name, const YString& label) {
    constexpr YSize kBorder{4, 4};
    auto& caption = window.AddChild<YStatic>(name + u"label", Text(YTranslate(label)));
    caption.placing.ratio.width = 0;
    auto& edit = window.AddChild<YEdit>(name, YString(), false);
    edit.placing.border = kBorder;
    edit.SetTwin(&caption);
    row.Add(caption);
    row.Add(edit);
    return edit;
}

bool IsWholePath(const YString& path) { return path.View().starts_with(u'/'); }  // others begin in the host's folder

// A filter "Images" with the extensions png and jpg reads "Images (png;jpg)"; one without
// extensions shows its name alone.
YString DescribeFilter(const YFileFilter& filter) {
    YString extensions;
    for (const YString& extension : filter.extensions)
        extensions.Append(extensions.IsEmpty() ? u"" : u";").Append(extension);
    return extensions.IsEmpty() ? filter.name : YFormat(u"{0} ({1})", filter.name, extensions);
}

}  // namespace

YFileDialog::YFileDialog(YControl* owner, YString name, Mode mode, const YString& caption,
                         std::vector<YFileFilter> filters, const YString& rootPath, const YFileSelectorParts& parts)
    : YWindow(owner, std::move(name), caption), mode_(mode), filters_(std::move(filters)) {
    GetWindowOptions().savesOnlyAccepted = true;
    options.savesChildren = false;
    SetCaptionButtons({.help = false});
    SetHelp(YTranslate(
        u"<p><name>File selection window</name> serves to select a file to save data to or load from. You can see a "
        u"file selector in the middle of the window. File selector contains a directory tree you use to move across "
        u"the file system. In many cases the range is limited to a subtree to maintain better organisation. Next to "
        u"the tree you can see list of files present in the selected directory. There is a splitter between both of "
        u"them you can use to change size of both of the lists.</p>"));
    const YOkCancelButtons buttons(*this);
    // The button itself carries no result, so a click leads only to Accept, which closes the
    // window with Ok once its checks have passed.
    buttons.ok.modalValue = YModalValue::None;
    buttons.ok.onClick.AddHandler(this, [this](const YOnClickParams&) { Accept(); });
    AddCustomArea();
    AddFilters();
    AddFileName();
    AddPath();
    path_->SetVisible(parts.folders);
    AddFiles(rootPath, parts);
    // Only a dialog over the whole machine starts in the documents, and only if their disk
    // answers. RestoreState may move it on to the last folder and falls back to this one.
    if (const YString usual = YFile::GetSystemPath(YSystemFolder::UserDocuments);
        rootPath.IsEmpty() && YDiskAnswers(usual))
        selector_->SelectFolder(usual);
    ShowPath();
    (fileName_ ? *fileName_ : selector_->GetFocusControl()).SetFocus();
    const YRect screen = GetScreenWorkArea();
    SetWindowRect(YRect::OfSize(screen.Width() / 3, screen.Height() / 3));  // it grows to what it needs
}

void YFileDialog::AddCustomArea() {
    custom_ = &AddChild<YContainer>(u"custom");
    AddLayout<YLayoutBottom>().Add(*custom_);
}

void YFileDialog::AddPath() {
    path_ = &AddEditRow(*this, AddLayout<YLayoutTop>(), u"path", u"Path");
    path_->SetHelp(
        YTranslate(u"<name>Path</name> contains current path. Write a different one and press enter to get into it."));
    path_->onEnter.AddHandler(this, [this](const YOnNotifyParams&) { GoToPath(); });
}

void YFileDialog::AddFiles(const YString& rootPath, const YFileSelectorParts& parts) {
    constexpr int kFewestRows = 4, kRows = 16;
    selector_ = &AddChild<YFileSelector>(u"fileselector", rootPath, filters_, parts);
    selector_->SetFilters(GetFilter());
    // At least 1, because the next line divides by it. A work area 1080 high with rows of 20 gives
    // 1080 / 2 / 20 = 27, which is cut to 16 rows; one 120 high gives 3, which is raised to 4.
    const int rowHeight = std::max(1, GetStyle().GetMetric(YStdMetric::TreeItemHeight));
    selector_->SetMinVisibleRows(std::clamp(GetScreenWorkArea().Height() / 2 / rowHeight, kFewestRows, kRows));
    selector_->SetHelp(
        YTranslate(u"<name>File selector</name> shows the files of the selected folder. Click one to choose it. The "
                   u"buttons below rename and delete what is selected, create folders and lead to folders that you "
                   u"often need."));
    SetClientControl(selector_);
    selector_->onFolderChanged.AddHandler(this, &YFileDialog::ShowPath);
    selector_->onFileClicked.AddHandler(this, &YFileDialog::ShowSelectedFile);
    selector_->onFileActivated.AddHandler(this, [this](const YOnNotifyParams&) {
        ShowPath();  // the file lies there, whatever was typed
        ShowSelectedFile();
        Accept();
    });
}

// When opening, fileName_ stays null: GetFileName then takes the name from the list, and
// HasTypedFolder is false.
void YFileDialog::AddFileName() {
    if (mode_ == Mode::Open)
        return;
    fileName_ = &AddEditRow(*this, AddLayout<YLayoutBottom>(), u"filename", u"Filename");
    fileName_->SetHelp(
        YTranslate(u"<name>Filename</name> contains current filename to save data to. It is modified automatically "
                   u"when you select an existing file or you can modify it manually."));
}

void YFileDialog::AddFilters() {
    if (filters_.empty())
        return;
    filterButton_ = &AddChild<YButton>(u"filter", Text(DescribeFilter(filters_.front())));
    filterButton_->SetEnabled(filters_.size() > 1);
    filterButton_->SetHelp(
        YTranslate(u"<name>Filter button</name> changes current filter, which modifies files shown in the file list. "
                   u"It may also define resulting file extension."));
    filterButton_->onClick.AddHandler(this, [this](const YOnClickParams&) { ShowFilterMenu(); });
    AddLayout<YLayoutBottom>().Add(*filterButton_);
}

std::vector<YFileFilter> YFileDialog::GetFilter() const {
    // The index is valid here, since SetFilter keeps filter_ within the list.
    return filters_.empty() ? std::vector<YFileFilter>() : std::vector{filters_[filter_]};
}

void YFileDialog::SetFilter(int index) {
    // A stored index may come from a longer list: with three filters, 7 becomes 2. Without filters
    // it becomes 0, which filter_ already is, so the return below is taken before filterButton_,
    // then null, is used.
    index = std::clamp(index, 0, std::max(0, static_cast<int>(filters_.size()) - 1));
    if (std::exchange(filter_, index) == index)
        return;
    filterButton_->SetContent(Text(DescribeFilter(filters_[filter_])));
    selector_->SetFilters(GetFilter());
}

void YFileDialog::ShowFilterMenu() {
    YMenu menu(this, u"FilterMenu");
    for (size_t i = 0; i < filters_.size(); i++)
        menu.Add(Text(DescribeFilter(filters_[i])), static_cast<int>(i));
    // The window may be gone by the time the menu returns, so it has to be looked up before any
    // member is touched.
    if (menu.ShowModal() == 1 && YWindows::Get()->IsRegisteredWindow(this))
        SetFilter(menu.GetChosenId());
}

// Joins the text to the root and resolves its dots, so that "/home/a/../b" is compared as
// "/home/b". An empty path stands for the root that holds all disks. The tree may stop at a folder
// above the wanted one, so success means that it ended up exactly there; if it didn't, the
// selector has moved all the same, and the path row shows where it stands when the message
// appears.
bool YFileDialog::GoToPath() {
    const std::filesystem::path typed(YPathToBytes(YCombinePath(selector_->GetRootPath(), path_->GetText())));
    const YString path = YPathFromBytes(typed.lexically_normal().native());  // as the tree tells it
    if (path.IsEmpty() || (IsWholePath(path) && YFile::IsAccessibleDirectory(path))) {
        const YString folder = YMakeAbsolutePath(path);
        SetCurrentDirectory(folder);
        if (YMakeAbsolutePath(selector_->GetCurrentPath()) == folder)
            return true;
    }
    RefuseFolder();
    return false;
}

void YFileDialog::RefuseFolder() {
    YMessageBoxError(Text(YTranslate(u"Sorry, this directory is not accessible.")), this);
}

YString YFileDialog::GetCurrentDirectory() const { return selector_->GetCurrentDirectory(); }

void YFileDialog::SetCurrentDirectory(const YString& fullPath) {
    selector_->SelectFolder(fullPath);
    ShowPath();
}

void YFileDialog::ShowPath() { path_->SetText(GetCurrentDirectory()); }

void YFileDialog::SetFileName(const YString& name) {
    proposedName_ = name;
    ShowFileName(name);
}

void YFileDialog::ShowFileName(const YString& name) {
    selector_->SelectFile(name);
    if (!fileName_)
        return;
    // The box leaves out the extension that GetFileName adds again: with "txt" as the only one,
    // "a.txt" is shown as "a" and read back as "a.txt".
    fileName_->SetText(YRemoveExtension(name, YGetSingleExtension(GetFilter())));
    fileName_->SelectAll();
}

void YFileDialog::ShowSelectedFile() {
    if (mode_ == Mode::Open)  // when saving, a file may only lend its name
        ShowPath();
    ShowFileName(selector_->GetSelectedFileName());
}

YString YFileDialog::GetFileName() const {
    return fileName_ ? YAddExtension(fileName_->GetText(), YGetSingleExtension(GetFilter()))
                     : selector_->GetSelectedFileName();
}

// A name such as "/tmp/a" counts as a whole path only if the root is the machine. Below a narrower
// root GetFilePath joins it to the selected folder like other names.
bool YFileDialog::HasTypedFolder() const {
    return fileName_ && selector_->GetRootPath().IsEmpty() && IsWholePath(fileName_->GetText());
}

YString YFileDialog::GetFilePath() const {
    const YString name = GetFileName();
    return HasTypedFolder() ? YMakeAbsolutePath(name) : YCombinePath(selector_->GetCurrentPath(), name);
}

void YFileDialog::Accept() {
    const YString folder = GetCurrentDirectory();
    // A folder that was typed without enter is entered now; if that fails, GoToPath has already
    // told the user. A whole path in the name makes the path row irrelevant, so it isn't looked
    // at.
    if (!HasTypedFolder() && path_->GetText() != folder && !GoToPath())
        return;
    if (mode_ == Mode::Open && GetCurrentDirectory() != folder)
        return;  // the user has yet to see what is there
    const YString path = GetFilePath();
    // The slash is sought in the raw text, since the added extension would hide it: "docs/" would
    // turn into "docs/.txt" and pass for a file.
    const bool hasName = !GetFileName().IsEmpty() && !(fileName_ && fileName_->GetText().View().ends_with(u'/'));
    if (hasName && !IsWholePath(path))  // nothing is saved among the disks
        return RefuseFolder();
    const bool exists = YFile::Exists(path);
    // A file that doesn't exist yet is fine when saving, but a folder of that name is refused in
    // both modes.
    if (!hasName || YFile::IsDirectory(path) || (mode_ == Mode::Open && !exists))
        return YMessageBoxInformation(Text(YTranslate(u"You have to select a file.")), this);
    if (mode_ == Mode::Save && exists) {
        const YString question = YFormat(YTranslate(u"Are you sure you want to rewrite file \"{0}\"?"), path);
        // The window can vanish while the question is open, and then it must not be closed once
        // more.
        if (!YMessageBoxQuestion(Text(question), this, false) || !YWindows::Get()->IsRegisteredWindow(this))
            return;
    }
    CloseWindow(static_cast<int>(YModalValue::Ok));
}

bool YFileDialog::SaveState(YXMLItem& item) const {
    YWindow::SaveState(item);
    selector_->SaveState(item.GetOrAddSubItem(u"Selector"));
    custom_->SaveState(item.GetOrAddSubItem(u"Custom"));
    // With one filter or none there is no choice to remember.
    if (filters_.size() > 1)
        item.SetAttributeInt(u"filterindex", filter_);
    // After a whole path was typed, its own folder is stored and not the one selected in the tree,
    // so that the next dialog opens where the file went.
    const bool isWhole = HasTypedFolder();
    item.SetAttribute(u"Path", isWhole ? YGetPathDirectory(GetFilePath()) : GetCurrentDirectory());
    item.SetAttribute(u"FileName", isWhole ? YGetFileName(GetFilePath()) : GetFileName());
    return true;
}

void YFileDialog::RestoreState(const YXMLItem& item) {
    const YWindowWriter lock(*this);
    // Read before the selector restores its state, which may select something else. It is the way
    // back if the last folder can't be used.
    const YString usual = selector_->GetCurrentPath();
    std::optional<YString> folder;
    if (item.HasAttribute(u"Path")) {  // asked before those in the tree, which then get less time
        const YString last = YCombinePath(selector_->GetRootPath(), item.GetAttribute(u"Path"));
        folder = YDiskAnswers(last) ? last : usual;
    }
    YWindow::RestoreState(item);
    // The filter has to be set before the name is shown, because ShowFileName cuts off the
    // extension that the present filter asks for.
    SetFilter(YClampCoordinate(item.GetAttributeInt(u"filterindex", filter_)));
    if (const YXMLItem* state = item.FindSubItem(u"Selector"))
        selector_->RestoreState(*state);
    if (const YXMLItem* state = item.FindSubItem(u"Custom"))
        custom_->RestoreState(*state);
    // Comes after the selector's own state, so that the folder stored by the dialog has the last
    // word.
    if (folder)
        selector_->SelectFolder(*folder);
    // Of a stick that has gone only a folder of the system is left.
    if (mode_ == Mode::Save && folder && YFile::IsMissing(*folder) &&
        !YFile::IsWritableDirectory(selector_->GetCurrentPath()))
        selector_->SelectFolder(usual);
    ShowPath();
    if (proposedName_ || item.HasAttribute(u"FileName"))
        ShowFileName(proposedName_ ? *proposedName_ : item.GetAttribute(u"FileName"));
}
