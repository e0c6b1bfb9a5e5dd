#pragma once

#include "lists/YTreeControl.h"

// A folder of the disk as an item of a tree, or a file in one. What a folder holds is listed anew each time it opens.
class YDirectoryTreeDynamic : public YTreeItem {
public:
    // With icons of that size in pixels, or without any.
    explicit YDirectoryTreeDynamic(YString name, int iconSize = 0, bool showsFiles = false)
        : YTreeItem(true), name(std::move(name)), iconSize_(iconSize), showsFiles_(showsFiles) {
        isOpen = false;
    }

    YString name;  // of the first item the whole path; empty: the disks of the machine
    bool isFile = false;
    std::optional<YContentDataRef> content;  // in place of the name

    YString GetFolderPath() const;
    bool IsDisk() const;
    YString GetText() const override { return name; }
    YContentDataRef GetContent(const YControl& tree) const override;
    bool HasChildren() const override;
    void Forget() override;

protected:
    void List() override;  // the folders first; one that can't be read is empty

private:
    // Found out when its row comes into view first.
    struct Look {
        std::shared_ptr<const YBitmap> icon;
        std::optional<YStdFont> font;
    };
    const YDirectoryTreeDynamic* GetFolderAbove() const {
        return static_cast<const YDirectoryTreeDynamic*>(GetParent());
    }
    const Look& GetLook() const;
    void AddItems(bool files);

    int iconSize_;
    bool showsFiles_;
    mutable std::optional<Look> look_;
    mutable std::optional<bool> hasItems_;  // while they are not listed
};

// The folders below one of them, and the files in them if wanted.
class YDirectoryTreeControl : public YTreeControlT<YDirectoryTreeDynamic> {
public:
    explicit YDirectoryTreeControl(YControl* parent, YString name = {}, const YString& rootPath = {},
                                   bool showsIcons = true, bool showsFiles = false);

    void SetRootPath(const YString& path, bool notify = false);
    YString GetRootPath() const { return GetRoot()->name; }
    void SetRootContent(YContentDataRef content);               // in place of "Root", until there is another root
    YString GetCurrentPath() const;                             // of the selected folder
    void SelectPath(const YString& path, bool notify = false);  // or the nearest folder above it that exists

    // Buttons below the tree that create, rename and delete folders, and others that lead to the disks and to folders
    // of the user when the root is the machine. The first three may get another row than one of the tree.
    void AddDirectoryButtons(YLayout* row = nullptr, bool areCompact = false);

    void RestoreState(const YXMLItem& item) override;

protected:
    int GetRowHeight() const override;

private:
    YDirectoryTreeDynamic* GetChangeable() const;  // the selected folder; null for the root, disks and files
    void CreateFolder();
    void RenameSelected();
    void DeleteSelected();
    void ShowDrives();

    bool showsIcons_, showsFiles_;
};
