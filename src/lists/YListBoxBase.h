#pragma once

#include "controls/YControl.h"
#include "core/YList.h"
#include "lists/YListGeometry.h"
#include "lists/YListRow.h"

class YScrollBar;

// Everything that list boxes and menus share, whatever their rows are. Use a YListBoxT.
//
// One row is the current one: arrow keys and clicks move it. With multiSelection rows are selected beside it, else it
// is the selected one. Indexes outside the list are ignored.
class YListBoxBase : public YControl {
public:
    using Rows = YOwnList<YListRow>;

    explicit YListBoxBase(YControl* parent, YString name = {}, bool hasScrollBar = true);
    ~YListBoxBase() override;

    // Plain data. Whoever changes it in an open window calls Actualise.
    bool multiSelection = false;  // by Ctrl and Shift
    bool selectOnMove = false;    // the pointer takes the current row along without a click
    bool itemChecks = false;      // rows that have a check box show it
    bool itemsMovable = false;    // by dragging
    bool skipsDisabled = false;   // clicks on disabled rows do nothing

    YEvent<YOnNotifyParams> onSelectionChanged;           // the current row or the selected ones
    YEvent<YOnItemParams<YListRow*>> onItemCheckChanged;  // whoever deletes rows calls CancelPending before
    YEvent<YOnNotifyParams> onScrolled;
    YEvent<YOnNotifyParams> onItemsMoved;      // at every step of a drag
    YEvent<YOnNotifyParams> onItemsMoveEnded;  // when it is over
    YEvent<YOnNotifyParams> onEnterPressed;

    int GetItemCount() const { return rows_->GetCount(); }
    bool IsValidIndex(int index) const { return index >= 0 && index < GetItemCount(); }
    int FindItem(const YListRow& row) const;        // -1 when it is not in the list
    int FindItemByText(const YString& text) const;  // the same text first, else without regard to case
    YString GetCurrentItemText() const;
    void RemoveItemAt(int index);
    void RemoveItem(const YListRow& row);
    void RemoveAllItems();
    // Several lists may show the same rows.
    const std::shared_ptr<Rows>& GetRows() const { return rows_; }
    void SetRows(std::shared_ptr<Rows> rows);

    // Unscaled; 0 gives every row the height of its content. Without one the style decides.
    void SetItemHeight(std::optional<int> height);
    void SetColumnCount(int count);
    void SetColumnWidth(int width);             // pixels; used with SetComputeColumnCount
    void SetComputeColumnCount(bool computes);  // as many columns as have room
    int GetMinVisibleRows() const { return minVisibleRows_; }
    void SetMinVisibleRows(int rows);  // the list asks for the room that they need

    int GetSelected() const { return current_; }  // the current row; 0 in an empty list
    void SetSelected(int index, bool notify = false);
    void SetItemSelected(int index, bool selected, bool notify = false);  // the next ones: only with multiSelection
    void SelectAllItems(bool selected, bool notify = false);
    void SetCheckOfSelected(YCheckBoxState state, bool notify = false);
    int GetFirstSelectedIndex() const;  // -1 when there is none
    void SetItemCheck(int index, YCheckBoxState state, bool notify = false);
    void ToggleCheck(int index, bool notify = false);  // or the checks of all selected rows, when it is one of them
    void ClearItemStates();

    int GetFirstVisible() const { return geometry_.GetFirst(); }
    void SetFirstVisible(int index);
    void EnsureVisible(int index);
    YRect GetItemRect(int index) const;  // empty when it is not in view
    YRect GetCheckBoxRect(int index) const;
    int GetItemIndexAt(YPoint point) const;  // the nearest row; -1 without rows
    void InvalidateItem(int index);
    void OnItemContentChanged(int index);  // it may have another height now

    YSize MeasureContent() override;
    YAxes GetAdaptFlags() const override { return {true, true}; }
    void UpdateVisibleRect() override;
    void Paint(YDrawer& drawer) override;
    void Actualise() override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint point) const override;
    bool HasBuiltInHelp() const override { return true; }
    void WriteHelpInfo(YXMLItem& item) const override;
    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;
    void LoadFromXml(const YXMLItem& item) override;

protected:
    void AddRow(std::unique_ptr<YListRow> row);
    void AddRows(Rows rows);
    YListRow& GetRow(int index) const { return *(*rows_)[index]; }

    // A click, a key, a notch of the wheel or a move of the pointer that aims at a row.
    virtual void OnItemClick(const YSystemEvent& event, int index);
    virtual void PaintItemContent(YDrawer& drawer, const YContentData& content, const YRect& rect, int index);

private:
    std::shared_ptr<Rows> rows_ = std::make_shared<Rows>();
    YListGeometry geometry_;
    YScrollBar* scrollBar_ = nullptr;
    int minVisibleRows_ = 2;
    int current_ = 0;
    int anchor_ = 0;  // where a range that Shift selects begins
};
