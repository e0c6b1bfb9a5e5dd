/*
 * Reads a tree from XML: each item loads itself and then its children recursively, and hands up
 * the item to select, which the control applies last.
 */
#include "lists/YTreeControl.h"

#include "lists/YCheckMark.h"

YTreeItem* YTreeControlItem::LoadFromXml(const YXMLItem& element) {
    content.Edit().LoadFromXml(element);
    check = YReadCheckMark(element);
    // The present value serves as the default, so a missing attribute changes nothing.
    hasCheckBox = element.GetAttributeInt(u"hascheckbox", hasCheckBox) != 0;
    isEnabled = element.GetAttributeInt(u"enabled", isEnabled) != 0;
    isOpen = element.GetAttributeInt(u"open", isOpen) != 0;
    YTreeItem* selected = element.GetAttributeInt(u"selected") ? this : nullptr;
    for (const auto& child : element.GetSubItems()) {
        if (child->GetName() != u"item")
            continue;
        auto& item = static_cast<YTreeControlItem&>(AddItem(std::make_unique<YTreeControlItem>()));
        // A selected item further down replaces this one, and a later child replaces an earlier
        // one.
        if (YTreeItem* below = item.LoadFromXml(*child))
            selected = below;
    }
    return selected;
}

void YTreeControl::LoadFromXml(const YXMLItem& element) {
    const YWindowWriter lock(*this);
    YTreeControlT::LoadFromXml(element);
    auto root = std::make_unique<YTreeControlItem>();
    YTreeItem* selected = nullptr;
    if (const YXMLItem* item = element.FindSubItem(u"item"))
        selected = root->LoadFromXml(*item);
    // The items must be in the tree before one is selected. Without an item element the root is an
    // empty one.
    SetRoot(std::move(root));
    if (selected)
        SetSelected(selected);
}
