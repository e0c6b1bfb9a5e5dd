#include "lists/YFileDialog.h"

#include "controls/YDialogButtons.h"
#include "controls/YEdit.h"
#include "controls/YLayoutSide.h"
#include "controls/YSplitter.h"
#include "controls/YStatic.h"
#include "controls/YWindowRecord.h"
#include "io/YFile.h"
#include "io/YPath.h"
#include "lists/YDirectoryTreeControl.h"
#include "lists/YFileListBox.h"
#include "lists/YMenu.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

namespace {

YContentDataRef Text(const YString& text) { return YContentDataRef::FromText(YTranslate(text)); }

YEdit& AddEditRow(YControl& window, YLayout& row, const YString& name, const YString& label) {
    constexpr YSize kBorder{4, 4};
    auto& caption = window.AddChild<YStatic>(name + u"label", Text(label));
    caption.placing.ratio.width = 0;
    auto& edit = window.AddChild<YEdit>(name, YString(), false);
    edit.placing.border = kBorder;
    edit.SetTwin(&caption);
    row.Add(caption);
    row.Add(edit);
    return edit;
}

YString DescribeFilter(const YFileFilter& filter) {
    YString extensions;
    for (const YString& extension : filter.extensions)
        extensions.Append(extensions.IsEmpty() ? u"" : u";").Append(extension);
    return extensions.IsEmpty() ? filter.name : YFormat(u"{0} ({1})", filter.name, extensions);
}

}  // namespace

YFileDialog::YFileDialog(YControl* owner, YString name, Mode mode, const YString& caption,
                         std::vector<YFileFilter> filters, const YString& rootPath)
    : YWindow(owner, std::move(name), caption), mode_(mode), filters_(std::move(filters)) {
    GetWindowOptions().savesOnlyAccepted = true;
    options.savesChildren = false;
    SetCaptionButtons({.help = false});
    const YOkCancelButtons buttons(*this);
    buttons.ok.modalValue = YModalValue::None;
    buttons.ok.onClick.AddHandler(this, [this](const YOnClickParams&) { Accept(); });
    AddFilters();
    AddFileName();
    AddPath();
    AddFiles(rootPath);
    SetCurrentDirectory(rootPath.IsEmpty() ? YFile::GetSystemPath(YSystemFolder::UserDocuments) : rootPath);
    SetFilter(0);
    (fileName_ ? static_cast<YControl*>(fileName_) : files_)->SetFocus();
}

void YFileDialog::AddPath() {
    path_ = &AddEditRow(*this, AddLayout<YLayoutTop>(), u"path", u"Path");
    path_->SetHelp(
        YTranslate(u"<name>Path</name> contains the current path. Write a different one and press enter to go there."));
    path_->onEnter.AddHandler(this, [this](const YOnNotifyParams&) { GoToPath(); });
}

void YFileDialog::AddFiles(const YString& rootPath) {
    constexpr YSize kFolders{240, 320}, kFiles{300, 320};
    auto& splitter = AddChild<YSplitter>(u"fileselector", false);
    SetClientControl(&splitter);
    splitter.SetHelp(
        YTranslate(u"<name>File selector</name> contains the folders on the left side and the files of the selected "
                   u"one on the right side. Click a file to choose it."));
    tree_ = &splitter.AddChild<YDirectoryTreeControl>(u"DirectoryTree", rootPath);
    tree_->placing.minimalClientSize = kFolders;
    tree_->onSelectionChanged.AddHandler(this, [this](const YOnNotifyParams&) { ShowFolder(); });
    files_ = &splitter.AddChild<YFileListBox>(u"FileList");
    files_->placing.minimalClientSize = kFiles;
    tree_->options.usesParentHelp = files_->options.usesParentHelp = true;
    files_->onSelectionChanged.AddHandler(this, [this](const YOnNotifyParams&) { ShowFileName(); });
    files_->OnMouseClick(YMouseClick::Left).AddHandler(this, [this](const YOnClickParams&) { ShowFileName(); });
    files_->OnMouseClick(YMouseClick::LeftDouble).AddHandler(this, [this](const YOnClickParams&) {
        ShowFileName();
        Accept();
    });
    splitter.SetDimensions(2, 1);
    splitter.FillCells();
}

void YFileDialog::AddFileName() {
    if (mode_ == Mode::Open)
        return;
    fileName_ = &AddEditRow(*this, AddLayout<YLayoutBottom>(), u"filename", u"Filename");
    fileName_->SetHelp(
        YTranslate(u"<name>Filename</name> contains the name under which the file is saved. Write one, or select an "
                   u"existing file."));
}

void YFileDialog::AddFilters() {
    if (filters_.empty())
        return;
    filterButton_ = &AddChild<YButton>(u"filter", Text(u"Filter"));
    filterButton_->SetEnabled(filters_.size() > 1);
    filterButton_->SetHelp(
        YTranslate(u"<name>Filter button</name> changes current filter, which modifies files shown in the file list. "
                   u"It may also define resulting file extension."));
    filterButton_->onClick.AddHandler(this, [this](const YOnClickParams&) { ShowFilterMenu(); });
    AddLayout<YLayoutBottom>().Add(*filterButton_);
}

std::span<const YFileFilter> YFileDialog::GetFilter() const {
    return filters_.empty() ? std::span<const YFileFilter>() : std::span(filters_).subspan(filter_, 1);
}

void YFileDialog::SetFilter(int index) {
    filter_ = std::clamp(index, 0, std::max(0, static_cast<int>(filters_.size()) - 1));
    if (filterButton_)
        filterButton_->SetContent(YContentDataRef::FromText(DescribeFilter(filters_[filter_])));
    ShowFolder();
}

void YFileDialog::ShowFilterMenu() {
    YMenu menu(this, u"FilterMenu");
    for (size_t i = 0; i < filters_.size(); i++)
        menu.Add(YContentDataRef::FromText(DescribeFilter(filters_[i])), static_cast<int>(i));
    if (menu.ShowModal() == 1 && YWindows::Get()->IsRegisteredWindow(this))
        SetFilter(menu.GetChosenId());
}

void YFileDialog::GoToPath() {
    const YString path = YMakeAbsolutePath(path_->GetText());
    if (YFile::IsAccessibleDirectory(path))
        SetCurrentDirectory(path);
    else
        YMessageBoxError(Text(u"Sorry, this directory is not accessible."), this);
}

YString YFileDialog::GetCurrentDirectory() const { return tree_->GetCurrentPath(); }

void YFileDialog::SetCurrentDirectory(const YString& path) {
    tree_->SelectPath(path);
    ShowFolder();
}

void YFileDialog::ShowFolder() {
    path_->SetText(GetCurrentDirectory());
    files_->SetFolder(GetCurrentDirectory(), GetFilter());
}

void YFileDialog::SetFileName(const YString& name) {
    files_->SetSelected(files_->FindItemByText(name));
    if (!fileName_)
        return;
    fileName_->SetText(YRemoveExtension(name, YGetSingleExtension(GetFilter())));
    fileName_->SelectAll();
}

void YFileDialog::ShowFileName() { SetFileName(files_->GetCurrentItemText()); }

YString YFileDialog::GetFileName() const {
    if (!fileName_)
        return files_->GetCurrentItemText();
    const YString name = fileName_->GetText(), extension = YGetSingleExtension(GetFilter());
    return name.IsEmpty() || extension.IsEmpty() ? name : name + u"." + extension;
}

YString YFileDialog::GetFilePath() const { return YCombinePath(GetCurrentDirectory(), GetFileName()); }

void YFileDialog::Accept() {
    const YString path = GetFilePath();
    const bool exists = YFile::Exists(path);
    if (GetFileName().IsEmpty() || YFile::IsDirectory(path) || (mode_ == Mode::Open && !exists))
        return YMessageBoxInformation(Text(u"You have to select a file."), this);
    if (mode_ == Mode::Save && exists) {
        const YString question = YFormat(YTranslate(u"Are you sure you want to rewrite file \"{0}\"?"), path);
        if (!YMessageBoxQuestion(YContentDataRef::FromText(question), this, false) ||
            !YWindows::Get()->IsRegisteredWindow(this))
            return;
    }
    CloseWindow(static_cast<int>(YModalValue::Ok));
}

bool YFileDialog::SaveState(YXMLItem& item) const {
    YWindow::SaveState(item);
    item.SetAttribute(u"Path", GetCurrentDirectory());
    item.SetAttribute(u"FileName", GetFileName());
    if (filters_.size() > 1)
        item.SetAttributeInt(u"filterindex", filter_);
    return true;
}

void YFileDialog::RestoreState(const YXMLItem& item) {
    YWindow::RestoreState(item);
    if (item.HasAttribute(u"Path"))
        SetCurrentDirectory(item.GetAttribute(u"Path"));
    SetFilter(YClampCoordinate(item.GetAttributeInt(u"filterindex", filter_)));
    if (item.HasAttribute(u"FileName"))
        SetFileName(item.GetAttribute(u"FileName"));
}
