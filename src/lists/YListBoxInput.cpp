/*
 * Turns pointer and key events into changes of the current row, the selection marks, the checks
 * and the row order. ProcessSystemEvent sends presses to Press, drags to DragTo, wheel turns to
 * TurnWheel and keys to ProcessKey; those that pick a row end in OnItemClick, which goes to
 * SelectByClick or SetSelected. Two things are kept apart: current_, the one row the keys start
 * from, and the isSelected mark of each row, which is changed here only with multiSelection. The
 * anchor_ is the fixed end of a Shift range, and SetSelected moves it along with the current row.
 */
#include "controls/YScrollBar.h"
#include "lists/YListBoxBase.h"
#include "platform/window/Keys.h"

// What mouse and keys do in a list, and the operations behind it.

using Kind = YSystemEvent::Kind;

void YListBoxBase::SetSelected(int index, bool notify) {
    const YWindowWriter lock(*this);
    // Choosing the row that is already current ends here, so it posts nothing even with notify
    // set.
    if (!IsValidIndex(index) || index == current_)
        return;
    InvalidateItem(current_);
    const int before = std::exchange(current_, index);
    anchor_ = index;
    // With heights of their own, the old and the new current row are measured again, and since all
    // rows below may shift, the whole list is repainted instead of two rows.
    if (geometry_.rowHeight == 0 && !heights_.empty()) {  // what a row shows may depend on being the current one
        heights_[before] = heights_[index] = 0;
        UpdateRows();
        Invalidate();
    }
    InvalidateItem(index);
    EnsureVisible(index);
    if (notify)
        onSelectionChanged.Post(YGlobalEventProcessor(), {.sender = this});
}

// Changes only the mark; current_ and anchor_ stay where they are. Without multiSelection it does
// nothing.
void YListBoxBase::SetItemSelected(int index, bool selected, bool notify) {
    const YWindowWriter lock(*this);
    if (!multiSelection || !IsValidIndex(index) || GetRow(index).isSelected == selected)
        return;
    GetRow(index).isSelected = selected;
    InvalidateItem(index);
    if (notify)
        onSelectionChanged.Post(YGlobalEventProcessor(), {.sender = this});
}

void YListBoxBase::SelectAllItems(bool selected, bool notify) {
    const YWindowWriter lock(*this);
    if (!multiSelection)
        return;
    for (const auto& row : *rows_)
        row->isSelected = selected;
    Invalidate();
    if (notify)
        onSelectionChanged.Post(YGlobalEventProcessor(), {.sender = this});
}

// Only the last of the three calls is given notify, so listeners hear of one change.
// SelectAllItems has just cleared the mark of this row, so SetItemSelected finds a difference and
// does post, even if the row was the only selected one before.
void YListBoxBase::SelectOnly(int index, bool notify) {
    const YWindowWriter lock(*this);
    if (!multiSelection || !IsValidIndex(index))
        return SetSelected(index, notify);
    SetSelected(index);
    SelectAllItems(false);
    SetItemSelected(index, true, notify);
}

// Goes by the marks and not by current_, and gives -1 when no row is marked.
int YListBoxBase::GetFirstSelectedIndex() const {
    const YWindowReader lock(*this);
    const auto place = std::ranges::find_if(*rows_, [](const auto& row) { return row->isSelected; });
    return place == rows_->end() ? -1 : static_cast<int>(place - rows_->begin());
}

// Doesn't ask whether the row is enabled; ToggleCheck and SetCheckOfSelected do that before they
// call it, while RestoreState sets disabled rows too.
void YListBoxBase::SetItemCheck(int index, YCheckBoxState state, bool notify) {
    const YWindowWriter lock(*this);
    if (!IsValidIndex(index) || GetRow(index).GetCheck() == state)
        return;
    GetRow(index).SetCheck(state);
    InvalidateItem(index);
    if (notify)
        onItemCheckChanged.Post(YGlobalEventProcessor(), {{.sender = this}, &GetRow(index)});
}

// With notify, each row that really changes posts its own event. Disabled rows keep their check
// although they are selected.
void YListBoxBase::SetCheckOfSelected(YCheckBoxState state, bool notify) {
    const YWindowWriter lock(*this);
    for (int i = 0; i < GetItemCount() && multiSelection; i++)
        if (GetRow(i).isSelected && GetRow(i).isEnabled)
            SetItemCheck(i, state, notify);
}

void YListBoxBase::ToggleCheck(int index, bool notify) {
    const YWindowWriter lock(*this);
    if (!IsValidIndex(index))
        return;
    const YListRow& row = GetRow(index);
    // The new state comes from this one row and then goes to all selected rows, so they end up
    // alike instead of each being flipped. If this row is Off and another selected one is On, both
    // are On afterwards. Any state other than Off turns to Off.
    const YCheckBoxState state = row.GetCheck() == YCheckBoxState::Off ? YCheckBoxState::On : YCheckBoxState::Off;
    if (multiSelection && row.isSelected)
        SetCheckOfSelected(state, notify);
    else if (row.isEnabled)
        SetItemCheck(index, state, notify);
}

void YListBoxBase::ClearItemStates() {
    const YWindowWriter lock(*this);
    for (const auto& row : *rows_)
        row->ClearState();
    Invalidate();
}

bool YListBoxBase::ProcessSystemEvent(const YSystemEvent& event) {
    // The branches below look up rows, so a list without rows leaves every event to YControl.
    if (GetItemCount() == 0)
        return YControl::ProcessSystemEvent(event);
    const YPoint point = event.point - GetWindowPosition();
    switch (event.kind) {
        case Kind::LeftDown:
            Press(event, point);
            return true;
        case Kind::MouseMove:
            if (selectOnMove)
                Press(event, point);
            else if (isPressed_ && itemsMovable)
                DragTo(GetItemIndexAt(point));
            return true;
        case Kind::LeftUp:
            // Comes before the test of the place, so that a drag also ends when the button is
            // released outside the list.
            EndDrag();
            if (!GetClientRect().Contains(point))
                return YControl::ProcessSystemEvent(event);
            // A release counts as a click only on the row that is current, usually the one that
            // was pressed. OnItemClick of this class ignores LeftUp; a derived class such as YMenu
            // acts on it.
            if (GetItemIndexAt(point) == current_)
                OnItemClick(event, current_);
            return true;
        case Kind::MouseLeave:
        case Kind::Hidden:
            EndDrag();
            return YControl::ProcessSystemEvent(event);
        case Kind::MouseWheel:
            TurnWheel(event);
            return true;
        case Kind::KeyDown:
        case Kind::KeyUp:
            return ProcessKey(event);
        default:
            return YControl::ProcessSystemEvent(event);
    }
}

// With selectOnMove this also runs for each pointer move. Only a real LeftDown may switch a check
// box or start a drag, hence isDown in both conditions.
void YListBoxBase::Press(const YSystemEvent& event, YPoint point) {
    const int index = GetItemIndexAt(point);
    if (!GetClientRect().Contains(point) || !IsValidIndex(index))
        return;
    const YListRow& row = GetRow(index);
    const bool isDown = event.kind == Kind::LeftDown;
    const bool isCheck = isDown && HasCheckBox(row) && GetCheckBoxRect(index).Contains(point);
    isPressed_ = isDown && !isCheck;  // a check box drags no row
    if (isCheck)
        ToggleCheck(index, true);
    else if (!skipsDisabled || row.isEnabled)
        OnItemClick(event, index);
}

// Also when the capture is lost.
void YListBoxBase::EndDrag() {
    isPressed_ = false;
    // The flag is reset as it is read, so a LeftUp followed by MouseLeave posts the end once, and
    // a press that moved no row posts nothing.
    if (std::exchange(hasMoved_, false))
        onItemsMoveEnded.Post(YGlobalEventProcessor(), {.sender = this});
}

void YListBoxBase::TurnWheel(const YSystemEvent& event) {
    if (selectOnMove)
        return;
    // A scroll bar in view takes the wheel and the current row stays. Without one the wheel moves
    // the current row by whole lines: from row 10, one step with three rows to a line leads to row
    // 7.
    if (scrollBar_ && scrollBar_->IsShowing())
        scrollBar_->ProcessSystemEvent(event);
    else
        OnItemClick(event, current_ - event.GetWheelSteps() * geometry_.GetLineStep());
}

void YListBoxBase::DragTo(int target) {
    const YWindowWriter lock(*this);
    if (!IsValidIndex(target) || target == current_)
        return;
    // The distance is counted from the current row, so this must run before current_ takes the new
    // place.
    if (multiSelection)
        MoveSelected(target - current_);
    else
        rows_->Move(current_, target);
    current_ = anchor_ = target;
    // The heights are stored by index, and the rows have just changed their indexes. All of them
    // are dropped before UpdateRows and EnsureVisible rely on them.
    heights_.clear();
    UpdateRows();
    EnsureVisible(target);
    Invalidate();
    hasMoved_ = true;
    onItemsMoved.Post(YGlobalEventProcessor(), {.sender = this});
}

// All selected rows keep their order and pile up at the end of the list.
void YListBoxBase::MoveSelected(int distance) {
    // The scan starts at the end the rows move towards, so a moved row never jumps over a selected
    // one that is still waiting. With rows 1 and 2 selected and a distance of -2, row 1 goes to
    // place 0, free becomes 1, and row 2 goes to place 1.
    const int count = GetItemCount(), step = distance < 0 ? 1 : -1;
    int free = distance < 0 ? 0 : count - 1;  // the last place that is left in that direction
    for (int i = free; i >= 0 && i < count; i += step) {
        if (!GetRow(i).isSelected)
            continue;
        const int place = distance < 0 ? std::max(free, i + distance) : std::min(free, i + distance);
        if (place != i)
            rows_->Move(i, place);
        free = place + step;
    }
}

void YListBoxBase::OnItemClick(const YSystemEvent& event, int index) {
    const YWindowWriter lock(*this);
    if (event.kind == Kind::LeftUp || !IsValidIndex(index))
        return;
    if (multiSelection)
        SelectByClick(event.modifiers, index);
    else
        SetSelected(index, true);
}

void YListBoxBase::SelectByClick(YModifiers modifiers, int index) {
    // A plain click on the current row keeps the marks, so pressing on it can start a drag of all
    // selected rows. Ctrl keeps them as well, also together with Shift.
    if (index != current_ && !modifiers.Control())
        SelectAllItems(false);
    if (modifiers.Shift()) {
        // The list may have become shorter since the anchor was set, so the anchor is held to the
        // last row. With the anchor at 7, a click on row 3 marks rows 3 to 7.
        const auto [first, last] = std::minmax({index, std::min(anchor_, GetItemCount() - 1)});
        for (int i = first; i <= last; i++)
            SetItemSelected(i, true);
        // SetSelected moves the anchor to the clicked row, so it is put back. With the anchor at
        // 5, Shift and a click on 8 mark 5 to 8, and then Shift and a click on 3 mark 3 to 5.
        const int anchor = anchor_;
        SetSelected(index);
        anchor_ = anchor;
    } else {
        if (modifiers.Control())
            SetItemSelected(index, !GetRow(index).isSelected);
        else if (index != current_)
            SetItemSelected(index, true);
        SetSelected(index);
        anchor_ = index;
    }
    onSelectionChanged.Post(YGlobalEventProcessor(), {.sender = this});
}

bool YListBoxBase::ProcessKey(const YSystemEvent& event) {
    const bool isDown = event.kind == Kind::KeyDown;
    // Relies on the page, end, home and arrow keys having adjoining codes. They are used up on
    // release too, and also when GetKeyTarget has no row to offer.
    if (event.key >= native::kPageUp && event.key <= native::kDown) {
        if (const auto target = isDown ? GetKeyTarget(event.key) : std::nullopt)
            OnItemClick(event, *target);
        return true;
    }
    if (event.key == native::kEnter)
        return ProcessEnter(event) || YControl::ProcessSystemEvent(event);
    if (isDown && event.key == 'A' && event.modifiers.Control() && multiSelection) {
        SelectAllItems(true, true);
        return true;
    }
    return YControl::ProcessSystemEvent(event);
}

// Enter switches the mark with multiSelection, otherwise the check box, and otherwise it is an
// event for the owner. The release changes nothing, but it is answered as well, so that YControl
// gets it only when nobody listens to onEnterPressed.
bool YListBoxBase::ProcessEnter(const YSystemEvent& event) {
    const bool isDown = event.kind == Kind::KeyDown;
    const YListRow& row = GetRow(current_);
    if (multiSelection) {
        if (isDown)
            SetItemSelected(current_, !row.isSelected, true);
        return true;
    }
    if (HasCheckBox(row)) {
        if (isDown)
            ToggleCheck(current_, true);
        return true;
    }
    return isDown ? onEnterPressed.Post(YGlobalEventProcessor(), {.sender = this}) : onEnterPressed.HasHandlers();
}

std::optional<int> YListBoxBase::GetKeyTarget(int key) const {
    // Rows of one height run along the lines, so the row below is a whole line away: with three
    // columns, Down leads from row 4 to row 7.
    const int line = geometry_.GetLineStep(), page = geometry_.GetVisibleCount();
    switch (key) {
        case native::kDown:
            return current_ + line;
        case native::kUp:
            return current_ - line;
        case native::kPageDown:
            return current_ + page;
        case native::kPageUp:
            return current_ - page;
        case native::kHome:
            return 0;
        case native::kEnd:
            return GetItemCount() - 1;
        case native::kRight:
            return GetRowBeside(1);
        case native::kLeft:
            return GetRowBeside(-1);
        default:
            return {};
    }
}

// In the next column; at the edge the first or the last row in view.
std::optional<int> YListBoxBase::GetRowBeside(int direction) const {
    if (geometry_.columnCount <= 1)
        return {};
    if (geometry_.rowHeight)
        return current_ + direction;
    // Rows of different heights have no fixed distance between columns, so the neighbour is looked
    // up by a point: the middle of the next column, level with the top of the current row. With
    // columns 100 wide from 0, Right from the second one looks at 250.
    const YRect row = GetItemRect(current_), area = geometry_.area;
    const int middle = row.left + row.Width() / 2 + direction * geometry_.columnWidth;
    if (middle < area.left)
        return GetFirstVisible();
    if (middle > area.left + geometry_.columnCount * geometry_.columnWidth)
        return GetFirstVisible() + geometry_.GetVisibleCount() - 1;
    return GetItemIndexAt({middle, row.top});
}
