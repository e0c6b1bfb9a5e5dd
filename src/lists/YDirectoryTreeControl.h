#pragma once

#include "lists/YTreeControl.h"

// A folder of the disk as an item of a tree. What is in it is listed anew each time it is opened.
class YDirectoryTreeDynamic : public YTreeItem {
public:
    // With icons of that size in pixels, or without any.
    explicit YDirectoryTreeDynamic(YString name, int iconSize = 0)
        : YTreeItem(true), name(std::move(name)), iconSize_(iconSize) {
        isOpen = false;
    }

    YString name;  // of the first item the whole path; empty: the disks of the machine

    YString GetFolderPath() const;
    bool IsDisk() const;
    YString GetText() const override { return name; }
    YContentDataRef GetContent(const YControl& tree) const override;
    bool HasChildren() const override;
    void Forget() override;

protected:
    void List() override;  // a folder that can't be read is empty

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

    int iconSize_;
    mutable std::optional<Look> look_;
    mutable std::optional<bool> hasFolders_;  // while they are not listed
};

// The folders below one of them.
class YDirectoryTreeControl : public YTreeControlT<YDirectoryTreeDynamic> {
public:
    explicit YDirectoryTreeControl(YControl* parent, YString name = {}, const YString& rootPath = {},
                                   bool showsIcons = true);

    void SetRootPath(const YString& path, bool notify = false);
    YString GetRootPath() const { return GetRoot()->name; }
    YString GetCurrentPath() const;                             // of the selected folder
    void SelectPath(const YString& path, bool notify = false);  // or the nearest folder above it that exists

    // Buttons below the tree that create, rename and delete folders, and others that lead to the disks and to folders
    // of the user when the root is the machine.
    void AddDirectoryButtons();

    void RestoreState(const YXMLItem& item) override;

private:
    YDirectoryTreeDynamic* GetChangeable() const;  // the selected folder; null: nobody changes the root or a disk
    void CreateFolder();
    void RenameSelected();
    void DeleteSelected();
    void ShowDrives();

    bool showsIcons_;
};
