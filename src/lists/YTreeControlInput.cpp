/*
 * Turns mouse and key events into changes of the selection, of open items and of check marks.
 * ProcessSystemEvent sorts the events: a press acts on the part of the row that GetPartAt finds,
 * while arrow and page keys go to SelectRow with a row number. The wheel scrolls while the scroll
 * bar shows and moves the selection otherwise. Selections made here notify, unlike those that the
 * tree makes for itself.
 */
#include "controls/YScrollBar.h"
#include "lists/YTreeControlBase.h"
#include "platform/window/Keys.h"

// What mouse and keys do in a tree.

using Kind = YSystemEvent::Kind;

YTreeControlBase::Part YTreeControlBase::GetPartAt(YPoint point) const {
    const YTreeItem* item = GetItemAt(point);
    if (!item)
        return Part::None;
    const Places places = GetPlaces(*item, GetItemRect(*item));
    // Only x is compared, because GetItemAt has already settled the row.
    if (HasCheckBox(*item) && point.x >= places.checkBox.left && point.x <= places.checkBox.right + 1)
        return Part::CheckBox;
    if (item->HasChildren() && point.x >= places.expander.left && point.x <= places.expander.right)
        return Part::Expander;
    return Part::Row;
}

YPointerShape YTreeControlBase::GetCursorAt(YPoint point) const {
    const YWindowReader lock(*this);
    const Part part = GetPartAt(point);
    const bool isLink = part == Part::CheckBox || part == Part::Expander;
    return isLink ? YPointerShape{YStdCursor::Link} : YControl::GetCursorAt(point);
}

bool YTreeControlBase::ProcessSystemEvent(const YSystemEvent& event) {
    // SelectRow depends on this: it falls back to the root and uses it without asking for null.
    if (!root_)
        return YControl::ProcessSystemEvent(event);
    const YPoint point = event.point - GetWindowPosition();
    switch (event.kind) {
        case Kind::LeftDown:
        case Kind::LeftDoubleClick:
            if (!GetClientRect().Contains(point))
                return YControl::ProcessSystemEvent(event);
            Press(event, point);
            return true;
        case Kind::MouseWheel:
            if (scrollBar_->IsShowing())
                scrollBar_->ProcessSystemEvent(event);
            else if (const int steps = event.GetWheelSteps())
                SelectRow(GetRowOf(selected_) + (steps < 0 ? 1 : -1));
            return true;
        case Kind::KeyDown:
        case Kind::KeyUp:
            return ProcessKey(event) || YControl::ProcessSystemEvent(event);
        default:
            return YControl::ProcessSystemEvent(event);
    }
}

void YTreeControlBase::Press(const YSystemEvent& event, YPoint point) {
    const YWindowWriter lock(*this);
    YTreeItem* item = GetItemAt(point);
    // Any part but None means that there is an item, so the cases use it unasked. A double click
    // counts as a second press and toggles a check box or expander again.
    switch (GetPartAt(point)) {
        case Part::CheckBox:
            return ToggleCheck(*item);
        case Part::Expander:
            // SetOpen would move the selection up without an event. Selecting the item first posts
            // it.
            if (item->isOpen && selected_ && selected_->IsIn(*item))
                SetSelected(item, true);  // it hides what was selected
            return ToggleOpen(*item);
        case Part::Row:
            SetSelected(item, true);
            if (event.kind == Kind::LeftDoubleClick)
                ToggleOpen(*item);
            return;
        case Part::None:
            return;
    }
}

// The row before the first one is a hidden root.
void YTreeControlBase::SelectRow(int row) {
    const YWindowWriter lock(*this);
    // In 10 rows, page down from row 7 by 5 gives 12 and ends at 9. Page up from row 3 gives -2,
    // which means the root; a shown root is row 0 anyway. Without rows the result is -1, the root
    // again.
    row = std::min(row, GetRowCount() - 1);
    YTreeItem* item = row < 0 ? root_.get() : GetItemAtRow(row);
    SetSelected(item, true);
    EnsureVisible(*item);
}

bool YTreeControlBase::ProcessKey(const YSystemEvent& event) {
    const bool isDown = event.kind == Kind::KeyDown;
    // A selected hidden root has row -1, so the down key leads from it to row 0.
    const int row = GetRowOf(selected_), page = std::max(1, geometry_.GetWholeCount());
    // The release of a key is taken as well but moves nothing.
    const auto select = [&](int target) {
        if (isDown)
            SelectRow(target);
        return true;
    };
    switch (event.key) {
        case native::kUp:
            return select(row - 1);
        case native::kDown:
            return select(row + 1);
        case native::kPageUp:
            return select(row - page);
        case native::kPageDown:
            return select(row + page);
        case native::kHome:
            return select(GetRowCount() ? 0 : -1);
        case native::kEnd:
            return select(GetRowCount() - 1);
        case native::kSpace:
            // Without a check box, space does what enter does.
            if (isDown && selected_ && HasCheckBox(*selected_)) {
                ToggleCheck(*selected_);
                return true;
            }
            [[fallthrough]];
        case native::kEnter:
            if (isDown && selected_)
                ToggleOpen(*selected_);
            return true;
        default:
            return false;
    }
}
