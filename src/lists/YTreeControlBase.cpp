/*
 * Keeps the items that have rows as a flat list and scrolls, paints and edits the tree through it.
 * A change of items moves the selection and the first visible item off what may go, empties the
 * list, changes the items and calls Actualise, which lists the rows anew and repaints. UpdateRows
 * builds the list and fits the geometry; UpdateView carries the position over to firstVisible_ and
 * the scroll bar. rows_, selected_ and firstVisible_ are bare pointers into the tree that root_
 * owns, so they must be moved or cleared before an item dies.
 */
#include "lists/YTreeControlBase.h"

#include "controls/YLayoutSide.h"
#include "controls/YScrollBar.h"
#include "controls/YWindowRecord.h"
#include "graphics/YClipGuard.h"
#include "style/YStyle.h"

namespace {

// Unscaled.
constexpr int kMargin = 2;    // left of everything
constexpr int kIndent = 14;   // for each level
constexpr int kLine = 5;      // from the left edge of a level to the line that joins its items
constexpr int kExpander = 9;  // the box that opens an item
constexpr int kGap = 4;       // before and behind a check box

}  // namespace

YTreeControlBase::YTreeControlBase(YControl* parent, YString name) : YControl(parent, std::move(name)) {
    SetControlType(YControlType::TreeControl);
    options.showsPress = false;
    scrollBar_ = &AddChild<YScrollBar>(u"VScrollBar", YAxis::Y);
    scrollBar_->options.tabStop = false;
    scrollBar_->options.savesState = false;
    scrollBar_->options.usesParentHelp = true;
    // The position of the bar is a row index, because UpdateView sets its range in rows. In an
    // empty tree there is no item for it and nothing happens.
    scrollBar_->onNotify.AddHandler(this, [this](const YOnNotifyParams&) {
        if (YTreeItem* item = GetItemAtRow(scrollBar_->GetPosition()))
            SetFirstVisible(*item);
    });
    AddLayout<YLayoutRight>().Add(*scrollBar_);
    ApplyStyleDefaultSize();
}

// The items.

void YTreeControlBase::SetRoot(std::unique_ptr<YTreeItem> root) {
    const YWindowWriter lock(*this);
    // Pending events of these two carry a pointer to an item that dies with the old root.
    // onSelectionChanged carries only the sender and may stay.
    onItemCheckChanged.CancelPending();
    onItemOpenChanged.CancelPending();
    rows_.clear();
    selected_ = firstVisible_ = nullptr;
    root_ = std::move(root);
    Actualise();
}

// IsIn counts the branch itself, so a pointer to it moves too, unless next is that same item. With
// null as next, UpdateRows selects the first row later. The row list goes as a whole, as it may
// point into the branch; until it is refilled GetRowOf answers -1.
void YTreeControlBase::LeaveBranch(const YTreeItem& branch, YTreeItem* next) {
    for (YTreeItem** place : {&selected_, &firstVisible_})
        if (*place && (*place)->IsIn(branch))
            *place = next;
    rows_.clear();
}

void YTreeControlBase::ChangeItems(YTreeItem& above, const std::function<void()>& change) {
    const YWindowWriter lock(*this);
    onItemCheckChanged.CancelPending();
    onItemOpenChanged.CancelPending();
    // The selection may rest on this item from here on, so the change must leave it alive.
    LeaveBranch(above, &above);
    change();
    Actualise();
}

void YTreeControlBase::RemoveItem(YTreeItem& item, bool notify) {
    const YWindowWriter lock(*this);
    // Asked before LeaveBranch, which moves the selection away.
    const bool wasSelected = selected_ && selected_->IsIn(item);
    if (YTreeItem* parent = item.GetParent()) {
        onItemCheckChanged.CancelPending();
        onItemOpenChanged.CancelPending();
        // A hidden root has no row to select. Null makes UpdateRows take the first row instead.
        YTreeItem* const above = parent == root_.get() && !showsRoot ? nullptr : parent;
        // Of the siblings A, B and C, removing B moves the selection to A, and removing A moves it
        // to their parent.
        LeaveBranch(item, item.GetPreviousSibling() ? item.GetPreviousSibling() : above);
        // The returned pointer is dropped, which destroys the item. Nothing after this may use it.
        parent->RemoveItemAt(item.GetIndex());
        Actualise();
    } else {
        SetRoot(nullptr);
    }
    if (wasSelected && notify)
        onSelectionChanged.Post(YGlobalEventProcessor(), {.sender = this});
}

void YTreeControlBase::SetOpen(YTreeItem& item, bool open) {
    const YWindowWriter lock(*this);
    if (item.isOpen == open)
        return;
    // Asking for the children lists them if needed, so an item that lists late may turn out empty
    // here. Its isOpen then stays as it was, and the repaint lets the expander go.
    if (item.GetChildren().empty())
        return InvalidateItem(&item);  // now it is known
    if (open) {
        item.isOpen = true;
        UpdateRows();
        // The order decides who wins when not all fit. With 5 whole rows in view, an item in row 3
        // and 10 closed children, showing row 13 scrolls to first row 9; showing row 3 then
        // scrolls back to 3, and rows 3 to 7 are in view.
        EnsureVisible(*item.GetChildren().back());
        EnsureVisible(item);
    } else {
        // Must come before Forget, which destroys the children of an item that lists late. The
        // selection moves up without an event.
        LeaveBranch(item, &item);
        item.isOpen = false;
        item.Forget();
        // Only now can pending events point to destroyed items. The event posted below comes after
        // the cancelling and is kept.
        if (!item.IsListed()) {
            onItemCheckChanged.CancelPending();
            onItemOpenChanged.CancelPending();
        }
        UpdateRows();
    }
    Invalidate();
    onItemOpenChanged.Post(YGlobalEventProcessor(), {{.sender = this}, &item});
}

void YTreeControlBase::ToggleCheck(YTreeItem& item) {
    const YWindowWriter lock(*this);
    if (!item.isEnabled)
        return;
    // Anything but Off turns to Off.
    item.check = item.check == YCheckBoxState::Off ? YCheckBoxState::On : YCheckBoxState::Off;
    InvalidateItem(&item);
    onItemCheckChanged.Post(YGlobalEventProcessor(), {{.sender = this}, &item});
}

// Null is allowed, but lasts only until the next UpdateRows, which selects the first row.
void YTreeControlBase::SetSelected(YTreeItem* item, bool notify) {
    const YWindowWriter lock(*this);
    if (item == selected_)
        return;
    InvalidateItem(std::exchange(selected_, item));
    InvalidateItem(item);
    if (notify)
        onSelectionChanged.Post(YGlobalEventProcessor(), {.sender = this});
}

// The rows.

int YTreeControlBase::GetRowOf(const YTreeItem* item) const {
    const YWindowReader lock(*this);
    const auto place = std::ranges::find(rows_, item);
    return place == rows_.end() ? -1 : static_cast<int>(place - rows_.begin());
}

YTreeItem* YTreeControlBase::GetItemAtRow(int row) const {
    const YWindowReader lock(*this);
    return row >= 0 && row < GetRowCount() ? rows_[row] : nullptr;
}

YTreeItem* YTreeControlBase::GetItemAt(YPoint point) const {
    const YRect area = GetClientRect();
    // With rows of 20 pixels, first row 7 and a point 45 below the top, this is row 7 + 2 = 9.
    // Below the last row the answer is null.
    return area.Contains(point) ? GetItemAtRow(geometry_.GetFirst() + (point.y - area.top) / GetRowHeight()) : nullptr;
}

void YTreeControlBase::SetItemHeight(int height) {
    if (Change(itemHeight_, std::optional(std::max(1, height))))
        Actualise();
}

int YTreeControlBase::GetRowHeight() const {
    // At least 1, because GetItemAt divides by it.
    return std::max(1, itemHeight_ ? ScaleY(*itemHeight_) : GetStyle().GetMetric(YStdMetric::TreeItemHeight));
}

YSize YTreeControlBase::MeasureContent() { return {0, GetRowHeight() * minVisibleRows}; }

void YTreeControlBase::UpdateVisibleRect() {
    const YWindowWriter lock(*this);
    YControl::UpdateVisibleRect();
    Actualise();
}

void YTreeControlBase::Actualise() {
    const YWindowWriter lock(*this);
    UpdateRows();
    Invalidate();
}

// Each item comes before its children, and closed items are not entered. A hidden root is entered
// whatever its isOpen says. With A open over A1, and B closed over B1, the rows are A, A1, B.
void YTreeControlBase::ListRows(YTreeItem& item) {
    if (&item != root_.get() || showsRoot)
        rows_.push_back(&item);
    if (item.isOpen || (&item == root_.get() && !showsRoot))
        for (const auto& child : item.GetChildren())
            ListRows(*child);
}

void YTreeControlBase::UpdateRows() {
    if (!GetWindowRecord().isReady)  // it has no size yet
        return;
    rows_.clear();
    if (root_)
        ListRows(*root_);
    // Taken before the selection and the geometry are filled in below, since both answers would be
    // lost then. It lets the selected item scroll into view the first time.
    const bool appears = geometry_.GetVisibleCount() == 0 || !selected_;
    if (!selected_)
        selected_ = GetItemAtRow(0);
    // When something above it was closed, the nearest item above that still has a row takes its
    // place.
    while (firstVisible_ && GetRowOf(firstVisible_) < 0)
        firstVisible_ = firstVisible_->GetParent();
    // The sizes are set before ScrollTo, so that it works with the new ones. UpdateView then reads
    // where it ended.
    geometry_.area = GetClientRect();
    geometry_.columnWidth = std::max(1, geometry_.area.Width());
    geometry_.rowHeight = GetRowHeight();
    geometry_.rowCount = GetRowCount();
    geometry_.ScrollTo(GetRowOf(firstVisible_));
    UpdateView();
    // This may open items above and come back here through Actualise. OpenAbove has opened them
    // all by then, so it ends.
    if (appears && selected_)
        EnsureVisible(*selected_);
}

void YTreeControlBase::UpdateView() {
    // The item is kept, not its row number, so that the view stays with it when rows above it come
    // or go.
    firstVisible_ = GetItemAtRow(geometry_.GetFirst());
    scrollBar_->SetRange({0, geometry_.GetLastPosition(), std::max(1, geometry_.GetWholeCount())},
                         geometry_.GetFirst());
    // Painting must not wait for a disk.
    const int end = std::min(GetRowCount(), geometry_.GetFirst() + geometry_.GetVisibleCount());
    for (int i = geometry_.GetFirst(); i < end; i++)
        rows_[i]->HasChildren();
}

// The event is posted only when the first row is another one. UpdateRows scrolls the geometry
// directly, so its own ScrollTo posts nothing.
void YTreeControlBase::Scroll(const std::function<void()>& scroll) {
    const int before = geometry_.GetFirst();
    scroll();
    UpdateView();
    if (geometry_.GetFirst() == before)
        return;
    Invalidate();
    onScrolled.Post(YGlobalEventProcessor(), {.sender = this});
}

// Sets isOpen all the way up, a hidden root included, and lists the rows once at the end, if at
// all.
void YTreeControlBase::OpenAbove(const YTreeItem& item) {
    bool hasChanged = false;
    for (YTreeItem* above = item.GetParent(); above; above = above->GetParent())
        hasChanged |= !std::exchange(above->isOpen, true);
    if (hasChanged)
        Actualise();
}

void YTreeControlBase::EnsureVisible(YTreeItem& item) {
    const YWindowWriter lock(*this);
    OpenAbove(item);
    // The row is asked for after OpenAbove, which may have given the item a row or moved it.
    if (const int row = GetRowOf(&item); row >= 0)
        Scroll([&] { geometry_.ScrollToShow(row); });
}

void YTreeControlBase::SetFirstVisible(YTreeItem& item) {
    const YWindowWriter lock(*this);
    OpenAbove(item);
    if (const int row = GetRowOf(&item); row >= 0)
        Scroll([&] { geometry_.ScrollTo(row); });
}

// Painting.

YTreeControlBase::Places YTreeControlBase::GetPlaces(const YTreeItem& item, const YRect& row) const {
    constexpr int kRim = 3;  // the style leaves it free around the box
    // A shown root counts as level 1, and so do the children of a hidden one, so both start in the
    // same column. Unscaled and from a row edge at 0, level 1 has its content at 2 + 14 = 16, its
    // line at 16 - 14 + 5 = 7 and an expander 12 wide from 7 - 5 = 2.
    const int level = item.GetLevel() + showsRoot, size = ScaleX(kExpander) + kRim;
    const int left = row.left + ScaleX(kMargin) + level * ScaleX(kIndent);
    Places places{.line = left - ScaleX(kIndent) + ScaleX(kLine), .content = left};
    const int middle = (row.top + row.bottom) / 2;
    places.expander = YRect::At({places.line - (size - 1) / 2, middle - (size - 1) / 2}, size, size);
    if (HasCheckBox(item)) {
        const int mark = GetStyle().GetMetric(YStdMetric::TreeItemCheckBoxSize);
        places.checkBox = YRect::At({left, row.top + row.Height() / 2 - mark / 2}, mark, mark);
        places.content = places.checkBox.right + ScaleX(kGap);
    }
    return places;
}

void YTreeControlBase::Paint(YDrawer& drawer) {
    const YClipGuard clip(drawer, GetClientRect());
    const int end = std::min(GetRowCount(), geometry_.GetFirst() + geometry_.GetVisibleCount());
    for (int i = geometry_.GetFirst(); i < end; i++) {
        const YRect row = geometry_.GetRowRect(i);
        // Keeps an item from painting over its neighbours, and lets rows outside the part to
        // repaint be skipped.
        const YClipGuard rowClip(drawer, row);
        if (!drawer.GetClipRect().IsEmpty())
            PaintItem(drawer, row, *rows_[i]);
    }
}

void YTreeControlBase::PaintItem(YDrawer& drawer, const YRect& row, const YTreeItem& item) {
    const YDrawState before = drawer.GetState();
    YDrawState state = GetDrawState();
    // An item looks enabled only while the tree is enabled too.
    state.enabled = state.enabled && item.isEnabled;
    drawer.SetState(state);
    const bool isSelected = &item == selected_;
    const YRect inner{row.left + ScaleX(kMargin), row.top, row.right - ScaleX(kMargin), row.bottom};
    GetStyle().PaintListItemBackground(*this, drawer, inner,
                                       {item.isEnabled, isSelected && item.isEnabled, isSelected});
    const Places places = GetPlaces(item, row);
    PaintLines(drawer, row, item, places);
    item.GetContent(*this)->Paint(drawer, {places.content, row.top, inner.right, row.bottom});
    if (HasCheckBox(item))
        GetStyle().PaintCheckBoxIcon(drawer, places.checkBox, item.check);
    drawer.SetState(before);
}

void YTreeControlBase::PaintLines(YDrawer& drawer, const YRect& row, const YTreeItem& item,
                                  const Places& places) const {
    const YStyle& style = GetStyle();
    const int middle = (row.top + row.bottom) / 2, indent = ScaleX(kIndent);
    // The walk up ends at a hidden root, which has no line of its own, or else at null above a
    // shown one.
    const YTreeItem* top = showsRoot ? nullptr : root_.get();
    if (item.GetParent()) {
        // Ends kGap before the content or check box. On level 1, unscaled, the line at 7 gives 7 -
        // 5 + 14 - 4 = 12.
        const int end = places.line - ScaleX(kLine) + indent - ScaleX(kGap);
        // For the last sibling the line stops in the middle and makes a corner.
        style.PaintTreeLine(drawer, {places.line, row.top}, {places.line, item.GetNextSibling() ? row.bottom : middle});
        style.PaintTreeLine(drawer, {places.line, middle}, {end, middle});
    }
    int line = places.line - indent;
    // Each step goes one level up and one indent to the left: for an item with its line at 35, the
    // parent's is at 21 and the next at 7. A line runs through the row only where that ancestor
    // has a sibling further down.
    for (const YTreeItem* above = item.GetParent(); above != top; above = above->GetParent(), line -= indent)
        if (above->GetNextSibling())
            style.PaintTreeLine(drawer, {line, row.top}, {line, row.bottom});
    // Painted last, so that the box lies over the lines.
    if (item.HasChildren())
        style.PaintTreeExpander(drawer, places.expander, item.isOpen);
}
