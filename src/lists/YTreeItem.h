#pragma once

#include <span>

#include "controls/YContentData.h"
#include "core/YObject.h"

class YControl;

// One row of a tree, with the items below it. The tree reads and writes its marks; what it shows is up to its class.
//
// An item that lists late, such as a folder on a disk, has its children only while somebody needs them.
class YTreeItem : public YObject {
public:
    using Children = std::span<const std::unique_ptr<YTreeItem>>;

    explicit YTreeItem(bool listsLate = false) : listsLate_(listsLate), isListed_(!listsLate) {}

    bool isOpen = true;  // its children have rows
    bool isEnabled = true;
    bool hasCheckBox = true;  // shown while the tree has itemChecks
    YCheckBoxState check = YCheckBoxState::Off;

    // Saved states find the item by it among its siblings. Items without text are neither saved nor found.
    virtual YString GetText() const = 0;
    virtual YContentDataRef GetContent(const YControl& tree) const = 0;

    YTreeItem* GetParent() const { return parent_; }
    YTreeItem* GetNextSibling() const { return Sibling(1); }
    YTreeItem* GetPreviousSibling() const { return Sibling(-1); }
    int GetLevel() const;                        // 0 for the root
    bool IsIn(const YTreeItem& ancestor) const;  // or the same

    Children GetChildren();  // lists them first when needed
    bool IsListed() const { return isListed_; }
    // Whether it gets a box to open it. Asked first when its row comes into view, then for each paint: an item that
    // lists late finds it out once.
    virtual bool HasChildren() const { return !children_.empty(); }

    // Exactly that text, else without regard to case; null when there is none.
    YTreeItem* FindChild(std::u16string_view text);
    // Follows the texts down from here. Where one is missing, the answer is null or the nearest item.
    YTreeItem* FindItem(std::span<const YString> path, bool nearest = false);
    std::vector<YString> GetPath() const;  // the texts from below the root to this item

    // Whoever changes the items of an open tree goes through its ChangeItems.
    YTreeItem& AddItem(std::unique_ptr<YTreeItem> child);
    std::unique_ptr<YTreeItem> RemoveItemAt(int index);
    void ClearItems() { children_.clear(); }
    int GetIndex() const { return index_; }  // among its siblings
    virtual void Forget();                   // one that lists late drops its children

protected:
    virtual void List() {}  // adds all children

private:
    YTreeItem* Sibling(int distance) const;

    YTreeItem* parent_ = nullptr;
    int index_ = 0;
    bool listsLate_;
    bool isListed_;
    std::vector<std::unique_ptr<YTreeItem>> children_;
};
