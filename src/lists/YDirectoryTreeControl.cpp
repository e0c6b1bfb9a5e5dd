#include "lists/YDirectoryTreeControl.h"

#include "io/YDirectoryEnumerator.h"
#include "io/YFile.h"
#include "io/YPath.h"

YString YDirectoryTreeDynamic::GetFolderPath() const {
    const auto* parent = static_cast<const YDirectoryTreeDynamic*>(GetParent());
    return parent ? YCombinePath(parent->GetFolderPath(), name) : name;
}

YContentDataRef YDirectoryTreeDynamic::GetContent(const YControl&) const {
    if (GetParent())
        return YContentDataRef::FromTextAndPicture(name, YStdIcon::Directory);
    YContentDataRef root = YContentDataRef::FromText(YTranslate(u"Root"));
    root.Edit().font = YStdFont::Italic;
    return root;
}

// A disk may sleep or have no medium: it is not touched before it is opened.
bool YDirectoryTreeDynamic::HasChildren() const {
    if (IsListed())
        return YTreeItem::HasChildren();
    const bool isDisk = GetParent() && !GetParent()->GetParent() && GetParent()->GetText().IsEmpty();
    if (isDisk || !GetParent())
        return true;
    if (!hasFolders_) {
        try {
            YDirectoryEntry first;
            hasFolders_ = YDirectoryEnumerator(GetFolderPath(), {.files = false}).Next(first);
        } catch (const YException&) {
            hasFolders_ = false;
        }
    }
    return *hasFolders_;
}

void YDirectoryTreeDynamic::Forget() {
    YTreeItem::Forget();
    hasFolders_.reset();
}

void YDirectoryTreeDynamic::List() {
    const YString path = GetFolderPath();
    try {
        for (const YString& folder : YFile::GetFileList(path, {.folders = true, .files = false, .relativeTo = path}))
            AddItem(std::make_unique<YDirectoryTreeDynamic>(folder));
    } catch (const YException&) {
        ClearItems();
    }
}

YDirectoryTreeControl::YDirectoryTreeControl(YControl* parent, YString name, const YString& rootPath)
    : YTreeControlT(parent, std::move(name)) {
    SetRootPath(rootPath);
}

void YDirectoryTreeControl::SetRootPath(const YString& path) {
    const YWindowWriter lock(*this);
    auto root = std::make_unique<YDirectoryTreeDynamic>(path);
    root->isOpen = true;
    SetRoot(std::move(root));
}

YString YDirectoryTreeControl::GetCurrentPath() const {
    const YWindowReader lock(*this);
    return (GetSelected() ? GetSelected() : GetRoot())->GetFolderPath();
}

void YDirectoryTreeControl::SelectPath(const YString& path) {
    const YWindowWriter lock(*this);
    const YString relative = GetRoot()->name.IsEmpty() ? path : YMakeRelativePath(path, GetRoot()->name);
    const YStringList names = YSplitPath(relative);
    auto* folder = static_cast<YDirectoryTreeDynamic*>(
        GetRoot()->FindItem(std::vector<YString>(names.begin(), names.end()), true));
    SetSelected(folder);
    EnsureVisible(*folder);
}
