#pragma once

#include <optional>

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

    // Plain data. Whoever changes it in an open window calls Actualise.
    bool multiSelection = false;  // by Ctrl and Shift
    bool selectOnMove = false;    // the pointer takes the current row along without a click
    bool itemChecks = false;      // rows that have a check box show it
    bool itemsMovable = false;    // by dragging
    bool skipsDisabled = false;   // clicks on disabled rows do nothing

    YEvent<YOnNotifyParams> onSelectionChanged;  // the current row or the selected ones
    YEvent<YOnItemParams<YListRow*>> onItemCheckChanged;
    YEvent<YOnNotifyParams> onScrolled;
    YEvent<YOnNotifyParams> onItemsMoved;      // at every step of a drag
    YEvent<YOnNotifyParams> onItemsMoveEnded;  // when it is over
    YEvent<YOnNotifyParams> onEnterPressed;

    int GetItemCount() const { return rows_->GetCount(); }
    bool IsValidIndex(int index) const { return index >= 0 && index < GetItemCount(); }
    int FindItem(const YListRow& row) const;             // -1 when it is not in the list
    int FindItemByText(std::u16string_view text) const;  // exactly that text, else without regard to case
    YString GetCurrentItemText() const;
    void RemoveItemAt(int index);
    void RemoveItem(const YListRow& row) { RemoveItemAt(FindItem(row)); }
    void RemoveAllItems();
    // Several lists may show the same rows. Whoever changes them calls Actualise.
    const std::shared_ptr<Rows>& GetRows() const { return rows_; }
    void SetRows(std::shared_ptr<Rows> rows);

    // Unscaled; 0 gives every row the height of its content. Without one the style decides.
    void SetItemHeight(std::optional<int> height);
    void SetColumnCount(int count);
    void SetColumnWidth(int width);                               // unscaled; used with SetComputeColumnCount
    void SetComputeColumnCount(bool computes);                    // as many columns as have room
    void SetMinVisibleRows(int rows) { minVisibleRows_ = rows; }  // the room that it asks for

    int GetSelected() const { return current_; }  // the current row; 0 in an empty list
    void SetSelected(int index, bool notify = false);
    void SelectOnly(int index, bool notify = false);  // with multiSelection, too
    void SetItemCheck(int index, YCheckBoxState state, bool notify = false);
    void ToggleCheck(int index, bool notify = false);  // together with all selected rows, when it is one of them
    void ClearItemStates();

    // With multiSelection only.
    void SetItemSelected(int index, bool selected, bool notify = false);
    void SelectAllItems(bool selected, bool notify = false);
    void SetCheckOfSelected(YCheckBoxState state, bool notify = false);
    int GetFirstSelectedIndex() const;  // -1 when there is none

    const YListGeometry& GetGeometry() const { return geometry_; }
    int GetFirstVisible() const { return geometry_.GetFirst(); }
    void SetFirstVisible(int index);
    void EnsureVisible(int index);
    YRect GetItemRect(int index) const { return geometry_.GetRowRect(index); }  // empty when it is not in view
    YRect GetCheckBoxRect(int index) const;
    int GetItemIndexAt(YPoint point) const { return geometry_.GetRowAt(point); }  // the nearest; -1 without rows
    bool IsOnCurrentItem(const YOnClickParams& click) const;  // and not on the empty space beside it
    void InvalidateItem(int index) { InvalidateRect(GetItemRect(index)); }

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
    virtual int GetRowHeight() const;  // pixels; 0: each row has its own
    virtual int GetColumnCount() const { return columnCount_; }

    bool HasCheckBox(const YListRow& row) const { return itemChecks && row.hasCheckBox; }
    int GetCheckBoxSpace() const;                       // with what is free on both sides
    int GetContentMargin() const { return ScaleX(2); }  // on both sides of a row's content

private:
    void AddScrollBar();
    void UpdateRows();
    void UpdateScrollBar();
    void Scroll(const std::function<void()>& scroll);
    int MeasureRow(int index);
    void PaintItem(YDrawer& drawer, const YRect& rect, int index);

    // YListBoxInput.cpp
    void Press(const YSystemEvent& event, YPoint point);
    void EndDrag();
    void TurnWheel(const YSystemEvent& event);
    void DragTo(int target);
    void MoveSelected(int distance);
    void SelectByClick(YModifiers modifiers, int index);
    bool ProcessKey(const YSystemEvent& event);
    bool ProcessEnter(const YSystemEvent& event);
    std::optional<int> GetKeyTarget(int key) const;
    std::optional<int> GetRowBeside(int direction) const;

    std::shared_ptr<Rows> rows_ = std::make_shared<Rows>();
    YListGeometry geometry_;
    std::vector<int> heights_;  // of rows that have their own; 0: not measured yet
    YScrollBar* scrollBar_ = nullptr;
    std::optional<int> itemHeight_;
    int columnCount_ = 1;
    int columnWidth_ = 10;
    bool computesColumnCount_ = false;
    int minVisibleRows_ = 2;

    int current_ = 0;
    int anchor_ = 0;  // where a range that Shift selects begins
    bool isPressed_ = false;
    bool hasMoved_ = false;  // rows, since the press
};
