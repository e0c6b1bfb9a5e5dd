/*
 * Holds the tree itself: an item owns its children and knows its parent and its place among its
 * siblings. An item that lists late fills its children when GetChildren is first called and
 * destroys them in Forget, so pointers to them last no longer than that. AddItem and RemoveItemAt
 * keep parent and index in step with the vector, which Sibling relies on.
 */
#include "lists/YTreeItem.h"

#include <algorithm>

#include "core/YException.h"

int YTreeItem::GetLevel() const {
    int level = 0;
    for (const YTreeItem* item = parent_; item; item = item->parent_)
        level++;
    return level;
}

bool YTreeItem::IsIn(const YTreeItem& ancestor) const {
    const YTreeItem* item = this;
    while (item && item != &ancestor)
        item = item->parent_;
    return item;
}

YTreeItem* YTreeItem::Sibling(int distance) const {
    // Before the first sibling, 0 - 1 becomes a huge unsigned number, so one comparison covers
    // both ends.
    const size_t place = static_cast<size_t>(index_ + distance);
    return parent_ && place < parent_->children_.size() ? parent_->children_[place].get() : nullptr;
}

YTreeItem::Children YTreeItem::GetChildren() {
    if (!isListed_) {
        // Removes what an earlier List added before it failed.
        children_.clear();
        List();
        isListed_ = true;  // not when it failed
    }
    return children_;
}

void YTreeItem::Forget() {
    // Other items keep their children, which could not be listed again.
    if (!listsLate_)
        return;
    children_.clear();
    isListed_ = false;
}

YTreeItem* YTreeItem::FindChild(std::u16string_view text) {
    if (text.empty())
        return nullptr;
    YTreeItem* similar = nullptr;
    for (const auto& child : GetChildren()) {
        const YString childText = child->GetText();
        if (childText == text)
            return child.get();
        // The first similar child is only remembered, as an exact one may follow: among "AB" and
        // "ab", the text "ab" finds the second.
        if (!similar && YSameName(childText, text))
            similar = child.get();
    }
    return similar;
}

YTreeItem* YTreeItem::FindItem(std::span<const YString> path, bool nearest) {
    YTreeItem* item = this;
    for (const YString& text : path) {
        YTreeItem* child = item->FindChild(text);
        if (!child)
            return nearest ? item : nullptr;
        item = child;
    }
    return item;
}

std::vector<YString> YTreeItem::GetPath() const {
    std::vector<YString> path;
    // Stops below the root, so the path of the root is empty.
    for (const YTreeItem* item = this; item->parent_; item = item->parent_)
        path.push_back(item->GetText());
    std::ranges::reverse(path);
    return path;
}

YTreeItem& YTreeItem::AddItem(std::unique_ptr<YTreeItem> child) {
    child->parent_ = this;
    child->index_ = static_cast<int>(children_.size());
    return *children_.emplace_back(std::move(child));
}

std::unique_ptr<YTreeItem> YTreeItem::RemoveItemAt(int index) {
    if (index < 0 || index >= static_cast<int>(children_.size()))
        throw YException(u"Index out of range.");
    std::unique_ptr<YTreeItem> removed = std::move(children_[index]);
    children_.erase(children_.begin() + index);
    // Removing place 1 of 4 turns the indexes 2 and 3 into 1 and 2.
    for (size_t i = index; i < children_.size(); i++)
        children_[i]->index_ = static_cast<int>(i);
    removed->parent_ = nullptr;
    removed->index_ = 0;
    return removed;
}
