/*
 * Writes the state of a list to an XML item and reads it back, fills in its help text and takes
 * its settings from a layout. A saved state names rows by their text and not by their index, so it
 * still fits after rows were added or reordered. RestoreState first clears all marks and checks
 * and then applies what SaveState wrote, through the same setters that input uses, so listeners
 * hear of the changes.
 */
#include "lists/YListBoxBase.h"
#include "lists/YTextIndex.h"

// What layout documents and saved states tell about lists, and their help.

bool YListBoxBase::SaveState(YXMLItem& item) const {
    const YWindowReader lock(*this);
    bool isSaved = YControl::SaveState(item);
    // The item may hold an earlier state; what is left of it would come back as if it were
    // current.
    item.RemoveAttribute(u"selected");
    item.RemoveSubItemsNamed(u"item");
    if (const YString text = GetCurrentItemText(); !text.IsEmpty()) {
        item.SetAttribute(u"selected", text);
        isSaved = true;
    }
    if (!itemChecks && !multiSelection)
        return isSaved;
    for (const auto& row : *rows_) {
        const int check = itemChecks ? static_cast<int>(row->GetCheck()) : 0;
        const bool isSelected = multiSelection && row->isSelected;
        // Only rows that are checked or selected are written, as RestoreState begins by clearing
        // the others. Two rows with the same text get the same id, so the id can't tell them apart
        // later.
        const YString text = check || isSelected ? row->GetText() : YString();
        if (text.IsEmpty())
            continue;
        YXMLItem& state = item.AddSubItem(u"item");
        state.SetAttribute(u"id", text);
        if (check)
            state.SetAttributeInt(u"check", check);
        if (isSelected)
            state.SetAttributeInt(u"selected", 1);
        isSaved = true;
    }
    return isSaved;
}

void YListBoxBase::RestoreState(const YXMLItem& item) {
    const YWindowWriter lock(*this);
    YControl::RestoreState(item);
    // Stands before the early return below, so a state without row entries also clears the old
    // marks and checks.
    ClearItemStates();
    SetSelected(FindItemByText(item.GetAttribute(u"selected")), true);
    if ((!itemChecks && !multiSelection) || !item.HasSubItem(u"item"))
        return;
    // The index over the texts is built once, before the loop, and serves all the entries.
    const YTextIndex rows(*rows_);
    for (const auto& state : item.GetSubItems()) {
        const int index = state->GetName() == u"item" ? rows.Find(state->GetAttribute(u"id")) : -1;
        if (index < 0)
            continue;
        // The number comes from a file and is brought into the range of the check states before
        // the cast: 7 becomes 2, and -1 becomes 0.
        const int64_t check = std::clamp<int64_t>(state->GetAttributeInt(u"check"), 0, 2);
        if (HasCheckBox(GetRow(index)))
            SetItemCheck(index, static_cast<YCheckBoxState>(check), true);
        // Also called for entries without the attribute, and has no effect unless the list has
        // multiSelection.
        SetItemSelected(index, state->GetAttributeInt(u"selected") != 0, true);
    }
}

void YListBoxBase::WriteHelpInfo(YXMLItem& item) const {
    const YWindowReader lock(*this);
    YControl::WriteHelpInfo(item);
    item.SetAttribute(u"controlname", multiSelection ? YTranslate(u"Multi-selection listbox") : YTranslate(u"Listbox"));
    // A line appears in the help only if its condition holds; lines without a condition always
    // apply. The texts are translated in the loop below, so skipped lines are never looked up.
    const struct {
        YString text;
        bool applies = true;
    } lines[] = {
        {u"<control>Left mouse button</control> selects an item. If you click on a check-box, the item will be "
         u"checked/unchecked."},
        {u"<control>Left mouse button drag</control> changes the order of items by moving the selected items.",
         itemsMovable},
        {u"<control>Mouse-wheel</control> scrolls the view."},
        {u"<control>Arrow keys</control>, <control>page-up</control> and <control>page-down</control> move the "
         u"selection."},
        {u"<control>Enter</control> checks or unchecks the selected item if it has a check-box."},
        {u"<control>Home</control> key selects the first item, <control>End</control> selects the last one."},
        {u"<control>Click with Ctrl</control> switches the selection state.", multiSelection},
        {u"<control>Click with Shift</control> selects all items from the clicked one to the selected one.",
         multiSelection},
    };
    for (const auto& [text, applies] : lines)
        if (applies)
            item.AddSubItem(u"controlitem").SetText(YTranslate(text));
}

void YListBoxBase::LoadFromXml(const YXMLItem& item) {
    const YWindowWriter lock(*this);
    YControl::LoadFromXml(item);
    // The present value serves both as the default and as the type of the result, so an attribute
    // that is absent leaves its setting as it was.
    const auto read = [&](std::u16string_view name, auto present) {
        return static_cast<decltype(present)>(item.GetAttributeInt(name, present));
    };
    multiSelection = read(u"multiselect", multiSelection);
    selectOnMove = read(u"selectonmove", selectOnMove);
    itemChecks = read(u"itemchecks", itemChecks);
    itemsMovable = read(u"itemmovable", itemsMovable);
    // There is no present value to fall back on here, so the height is set only if the layout
    // names one.
    if (item.HasAttribute(u"itemheight"))
        SetItemHeight(read(u"itemheight", 0));
    SetColumnCount(read(u"columncount", columnCount_));
    SetColumnWidth(read(u"columnwidth", columnWidth_));
    SetComputeColumnCount(read(u"computecolumncount", computesColumnCount_));
    SetMinVisibleRows(read(u"minvisiblerows", minVisibleRows_));
    SetSelected(read(u"selected", -1));
}
