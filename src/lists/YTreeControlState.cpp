/*
 * Writes the open, checked and selected items of a tree to XML and reads them back, and also loads
 * layout attributes and adds the help. Saved items are nested as in the tree and known by their
 * text, so a state can be applied to newly made items. Restoring first resets what is listed, then
 * opens and checks what the state names, then looks up the selection and the first visible item by
 * their paths. The writing and reading functions must agree on the names of entries and
 * attributes.
 */
#include "lists/YCheckMark.h"
#include "lists/YTextIndex.h"
#include "lists/YTreeControlBase.h"

// What layout documents and saved states tell about trees, and their help.

namespace {

// Writes one entry for each step below the root. The root itself has an empty path and counts as
// nothing saved.
bool SavePath(const YTreeItem* item, YXMLItem& state, std::u16string_view name) {
    if (!item)
        return false;
    YXMLItem& path = state.AddSubItem(YString(name));
    for (YString& text : item->GetPath())
        if (!text.IsEmpty())
            path.AddSubItem(u"item").SetAttribute(u"id", std::move(text));
    return !path.GetSubItems().empty();
}

// Goes as far as the texts still match: for the path B, C it finds B when C is gone. Without an
// entry the path is empty and the answer is the root.
YTreeItem* FindPath(YTreeItem& root, const YXMLItem& state, std::u16string_view name) {
    std::vector<YString> path;
    if (const YXMLItem* item = state.FindSubItem(name))
        for (const auto& step : item->GetSubItems())
            path.push_back(step->GetAttribute(u"id"));
    return root.FindItem(path, true);
}

}  // namespace

bool YTreeControlBase::SaveState(YXMLItem& item) const {
    const YWindowReader lock(*this);
    item.RemoveAllAttributes();
    item.RemoveAllSubItems();
    bool isSaved = YControl::SaveState(item);
    isSaved |= SavePath(selected_, item, u"selected");
    isSaved |= SavePath(firstVisible_, item, u"firstvisible");
    if (root_)
        SaveItem(*root_, item);
    if (root_ && !showsRoot)
        item.SetAttributeInt(u"open", 1);
    return isSaved;
}

// What is not listed has nothing to tell, and is not listed for it.
bool YTreeControlBase::SaveItem(YTreeItem& item, YXMLItem& state) const {
    // Off is told by leaving the attribute out.
    const bool isChecked = itemChecks && item.check != YCheckBoxState::Off;
    if (isChecked)
        state.SetAttributeInt(u"check", 1);
    if (!item.IsListed())
        return isChecked;
    // Below a closed item only check marks could be worth saving, so without them the branch is
    // skipped. A hidden root is entered all the same, since its children have rows.
    if (item.isOpen)
        state.SetAttributeInt(u"open", 1);
    else if (!itemChecks && (&item != root_.get() || showsRoot))
        return false;
    bool isSaved = isChecked || item.isOpen;
    for (const auto& child : item.GetChildren()) {
        const YString text = child->GetText();
        if (text.IsEmpty())
            continue;
        // The entry is made first, as the call needs a place to write to, and deleted again when
        // the child and all below it had nothing to tell.
        YXMLItem& childState = state.AddSubItem(u"item");
        if (SaveItem(*child, childState)) {
            childState.SetAttribute(u"id", text);
            isSaved = true;
        } else {
            childState.Delete();
        }
    }
    return isSaved;
}

void YTreeControlBase::RestoreState(const YXMLItem& item) {
    const YWindowWriter lock(*this);
    YControl::RestoreState(item);
    if (!root_)
        return;
    onItemCheckChanged.CancelPending();
    onItemOpenChanged.CancelPending();
    // Done before ClearItem, which may destroy the items that these pointers and rows_ refer to.
    selected_ = firstVisible_ = nullptr;
    rows_.clear();
    ClearItem(*root_);
    RestoreItem(*root_, item);
    // The selection is null here, so the event is posted even when the same item is selected
    // again. The rows are still empty; Actualise repaints everything afterwards.
    SetSelected(FindPath(*root_, item, u"selected"), true);
    firstVisible_ = FindPath(*root_, item, u"firstvisible");
    Actualise();
}

void YTreeControlBase::ClearItem(YTreeItem& item) {
    item.isOpen = false;
    item.check = YCheckBoxState::Off;
    // An item that lists late is unlisted after this, and the test below keeps it from being
    // listed just to be cleared.
    item.Forget();
    if (item.IsListed())
        for (const auto& child : item.GetChildren())
            ClearItem(*child);
}

void YTreeControlBase::RestoreItem(YTreeItem& item, const YXMLItem& state) {
    if (itemChecks)
        item.check = YReadCheckMark(state);
    item.isOpen = state.GetAttributeInt(u"open") != 0;
    // Leaves before GetChildren, so that an item that lists late isn't listed for a state that
    // names none of its children.
    if (!state.HasSubItem(u"item"))
        return;
    const YTreeItem::Children children = item.GetChildren();
    const YTextIndex texts(children);
    for (const auto& childState : state.GetSubItems()) {
        // The paths of the selection and the first visible item lie beside the root's items and
        // are passed over by name. Texts that no child has any more are skipped too.
        const int index = childState->GetName() == u"item" ? texts.Find(childState->GetAttribute(u"id")) : -1;
        if (index >= 0)
            RestoreItem(*children[index], *childState);
    }
}

void YTreeControlBase::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    item.SetAttribute(u"controlname", YTranslate(u"Tree-control"));
    for (const YString& text :
         {YString(u"<control>Left mouse button</control> selects an item. If you click on a check-box, the item will "
                  u"be checked/unchecked."),
          YString(u"<control>Mouse-wheel</control>, <control>up</control> and <control>down</control> arrow keys, "
                  u"<control>page-up</control> and <control>page-down</control> move the selection."),
          YString(u"<control>Enter</control> opens/closes the selected item."),
          YString(u"<control>Space</control> checks or unchecks the selected item."),
          YString(u"<control>Home</control> key selects the topmost item, <control>End</control> selects the last "
                  u"one.")})
        item.AddSubItem(u"controlitem").SetText(YTranslate(text));
}

void YTreeControlBase::LoadFromXml(const YXMLItem& item) {
    const YWindowWriter lock(*this);
    YControl::LoadFromXml(item);
    // The present value is the default, so an attribute that is left out changes nothing.
    showsRoot = item.GetAttributeInt(u"showroot", showsRoot) != 0;
    itemChecks = item.GetAttributeInt(u"itemchecks", itemChecks) != 0;
    // Limited before the cast to int: 5000 becomes 1000 and -3 becomes 0.
    minVisibleRows =
        static_cast<int>(std::clamp<int64_t>(item.GetAttributeInt(u"minvisiblerows", minVisibleRows), 0, 1000));
    if (item.HasAttribute(u"itemheight"))
        SetItemHeight(YClampCoordinate(item.GetAttributeInt(u"itemheight")));
    Actualise();
}
