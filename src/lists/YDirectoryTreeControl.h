#pragma once

#include "lists/YTreeControl.h"

// A folder of the disk as an item of a tree. What is in it is listed anew each time it is opened.
class YDirectoryTreeDynamic : public YTreeItem {
public:
    explicit YDirectoryTreeDynamic(YString name) : YTreeItem(true), name(std::move(name)) { isOpen = false; }

    YString name;  // of the first item the whole path; empty: the disks of the machine

    YString GetFolderPath() const;
    YString GetText() const override { return name; }
    YContentDataRef GetContent(const YControl& tree) const override;
    bool HasChildren() const override;
    void Forget() override;

protected:
    void List() override;  // a folder that can't be read is empty

private:
    mutable std::optional<bool> hasFolders_;  // while they are not listed
};

// The folders below one of them.
class YDirectoryTreeControl : public YTreeControlT<YDirectoryTreeDynamic> {
public:
    explicit YDirectoryTreeControl(YControl* parent, YString name = {}, const YString& rootPath = {});

    void SetRootPath(const YString& path);
    YString GetCurrentPath() const;        // of the selected folder
    void SelectPath(const YString& path);  // or the nearest folder above it that exists
};
