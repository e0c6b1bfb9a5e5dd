#pragma once

#include "core/YObjectSlots8.h"
#include "lists/YTreeControlBase.h"

// A tree whose items are all of one class.
template <class Item>
class YTreeControlT : public YTreeControlBase {
public:
    using YTreeControlBase::YTreeControlBase;

    Item* GetRoot() const { return static_cast<Item*>(YTreeControlBase::GetRoot()); }
    Item& SetRoot(std::unique_ptr<Item> root) {  // the tree keeps it; the old one goes with all that is in it
        Item& added = *root;
        YTreeControlBase::SetRoot(std::move(root));
        return added;
    }
    Item* GetSelected() const { return static_cast<Item*>(YTreeControlBase::GetSelected()); }
    Item* GetFirstVisible() const { return static_cast<Item*>(YTreeControlBase::GetFirstVisible()); }
    Item* GetItemAtRow(int row) const { return static_cast<Item*>(YTreeControlBase::GetItemAtRow(row)); }
};

// An item that shows any content, and is found by the text of it.
class YTreeControlItem : public YTreeItem {
public:
    explicit YTreeControlItem(YContentDataRef content = {}) : content(std::move(content)) {}

    YContentDataRef content;
    YObjectSlots8 attachments;  // what the owner of the tree hangs on the item

    YString GetText() const override { return content->GetText(); }
    YContentDataRef GetContent(const YControl&) const override { return content; }
    YTreeItem* LoadFromXml(const YXMLItem& element);  // with all items in it; answers the one to select, or null
};

// The tree of layout documents.
class YTreeControl : public YTreeControlT<YTreeControlItem> {
public:
    explicit YTreeControl(YControl* parent, YString name = {}) : YTreeControlT(parent, std::move(name)) {}
    void LoadFromXml(const YXMLItem& element) override;  // with the items that stand in it
};
