/*
 * Holds the rows of a list, lays them out, scrolls and paints them. Changes to rows or measures
 * end in UpdateRows, mostly by way of Actualise: it puts current_ into range, hands the client
 * area and the row sizes to geometry_ and then adjusts the scroll bar. Painting and hit tests take
 * their rectangles from geometry_, so they depend on that step. Scrolling by the bar or by code
 * goes through Scroll. Rows with heights of their own are measured by MeasureRow, which keeps the
 * results in heights_.
 */
#include "lists/YListBoxBase.h"

#include "controls/YLayoutSide.h"
#include "controls/YScrollBar.h"
#include "controls/YWindowRecord.h"
#include "graphics/YClipGuard.h"
#include "style/YStyle.h"

namespace {

constexpr int kCheckMargin = 4;  // on both sides of a check box

}  // namespace

YListBoxBase::YListBoxBase(YControl* parent, YString name, bool hasScrollBar) : YControl(parent, std::move(name)) {
    SetControlType(YControlType::ListBox);
    options.showsPress = false;
    geometry_.heightOf = [this](int index) { return MeasureRow(index); };
    if (!hasScrollBar)
        return;
    AddScrollBar();
    ApplyStyleDefaultSize();
}

void YListBoxBase::AddScrollBar() {
    scrollBar_ = &AddChild<YScrollBar>(u"VScrollBar", YAxis::Y);
    scrollBar_->options.tabStop = false;
    scrollBar_->options.savesState = false;
    scrollBar_->options.usesParentHelp = true;
    scrollBar_->onNotify.AddHandler(this,
                                    [this](const YOnNotifyParams&) { SetFirstVisible(scrollBar_->GetPosition()); });
    AddLayout<YLayoutRight>().Add(*scrollBar_);
}

// The rows.

void YListBoxBase::AddRow(std::unique_ptr<YListRow> row) {
    const YWindowWriter lock(*this);
    rows_->Add(std::move(row));
    // Not Actualise: the heights measured so far stay valid, and only the new row needs painting.
    UpdateRows();
    InvalidateItem(GetItemCount() - 1);
}

void YListBoxBase::AddRows(Rows rows) {
    const YWindowWriter lock(*this);
    rows_->Reserve(GetItemCount() + rows.GetCount());
    for (auto& row : rows)
        rows_->Add(std::move(row));
    Actualise();
}

void YListBoxBase::RemoveItemAt(int index) {
    const YWindowWriter lock(*this);
    if (!IsValidIndex(index))
        return;
    // The posted events carry pointers to rows, and one of them may be to the row that is deleted
    // next.
    onItemCheckChanged.CancelPending();
    rows_->RemoveAt(index);
    Actualise();
}

void YListBoxBase::RemoveAllItems() {
    const YWindowWriter lock(*this);
    onItemCheckChanged.CancelPending();
    rows_->Clear();
    Actualise();
}

void YListBoxBase::SetRows(std::shared_ptr<Rows> rows) {
    const YWindowWriter lock(*this);
    onItemCheckChanged.CancelPending();
    // The old rows are deleted here when nobody else holds them. The new pointer must not be null,
    // as the row count is read through it.
    rows_ = std::move(rows);
    Actualise();
}

int YListBoxBase::FindItem(const YListRow& row) const {
    const YWindowReader lock(*this);
    const auto place = std::ranges::find(*rows_, &row, &std::unique_ptr<YListRow>::get);
    return place == rows_->end() ? -1 : static_cast<int>(place - rows_->begin());
}

int YListBoxBase::FindItemByText(std::u16string_view text) const {
    const YWindowReader lock(*this);
    int similar = -1;
    for (int i = 0; i < GetItemCount() && !text.empty(); i++) {
        const YString rowText = GetRow(i).GetText();
        if (rowText == text)
            return i;
        // The search goes on after a similar text, as an exact one may follow: "readme" finds the
        // second of "README" and "readme".
        if (similar < 0 && YSameName(rowText, text))
            similar = i;
    }
    return similar;
}

YString YListBoxBase::GetCurrentItemText() const {
    const YWindowReader lock(*this);
    return IsValidIndex(current_) ? GetRow(current_).GetText() : YString();
}

// Where they stand.

void YListBoxBase::SetItemHeight(std::optional<int> height) {
    if (height)
        height = std::max(0, *height);
    if (Change(itemHeight_, height))
        Actualise();
}

void YListBoxBase::SetColumnCount(int count) {
    if (Change(columnCount_, std::max(1, count)))
        Actualise();
}

void YListBoxBase::SetColumnWidth(int width) {
    if (Change(columnWidth_, std::max(1, width)) && computesColumnCount_)
        Actualise();
}

void YListBoxBase::SetComputeColumnCount(bool computes) {
    if (Change(computesColumnCount_, computes))
        Actualise();
}

int YListBoxBase::GetRowHeight() const {
    if (!itemHeight_)
        return GetStyle().GetMetric(YStdMetric::ListBoxItemHeight);
    // A small height may scale down to 0 pixels, which would mean that rows have their own; so
    // only an unscaled 0 gives 0.
    return *itemHeight_ ? std::max(1, ScaleY(*itemHeight_)) : 0;
}

int YListBoxBase::GetCheckBoxSpace() const {
    return GetStyle().GetMetric(YStdMetric::ListBoxItemCheckBoxSize) + 2 * ScaleX(kCheckMargin);
}

YSize YListBoxBase::MeasureContent() {
    return {GetCheckBoxSpace() * GetColumnCount(), GetRowHeight() * minVisibleRows_};
}

void YListBoxBase::UpdateVisibleRect() {
    const YWindowWriter lock(*this);
    YControl::UpdateVisibleRect();
    Actualise();
}

void YListBoxBase::Actualise() {
    const YWindowWriter lock(*this);
    // Emptied, so that the resize in UpdateRows fills it with 0, the mark for heights not measured
    // yet.
    heights_.clear();
    UpdateRows();
    Invalidate();
}

void YListBoxBase::UpdateRows() {
    const int count = GetItemCount();
    current_ = std::clamp(current_, 0, std::max(0, count - 1));
    // Only goes down, and stops at the last row even when that is disabled: with rows 0 and 1 of
    // three disabled, 0 becomes 2.
    while (skipsDisabled && current_ < count - 1 && !GetRow(current_).isEnabled)
        current_++;
    if (!GetWindowRecord().isReady)  // it has no size yet
        return;
    geometry_.area = GetClientRect();
    const int width = std::max(0, geometry_.area.Width());
    const int wanted = std::clamp(ScaleX(columnWidth_), 1, std::max(1, width));  // a wider one is cut off
    // With a width of 100 and a wanted 30 there are 3 columns of 30, and 10 pixels stay free; a
    // fixed count of 3 gives columns of 33.
    geometry_.columnCount = computesColumnCount_ ? width / wanted : GetColumnCount();
    geometry_.columnWidth = computesColumnCount_ ? wanted : std::max(1, width / GetColumnCount());
    geometry_.rowCount = count;
    geometry_.rowHeight = GetRowHeight();
    // Before Update, which may ask MeasureRow for heights: that needs a place for each row. With a
    // common height the vector stays empty.
    heights_.resize(geometry_.rowHeight ? 0 : count);
    // Asked before Update can change it: when no row was in view so far, the current one is
    // scrolled to.
    const bool appears = geometry_.GetVisibleCount() == 0;
    geometry_.Update();
    if (appears && count > 0)
        geometry_.ScrollToShow(current_);
    UpdateScrollBar();
    // With multiSelection a list that has rows keeps at least one selected; the current one steps
    // in when there is none.
    if (multiSelection && count > 0 && GetFirstSelectedIndex() < 0) {
        GetRow(current_).isSelected = true;
        InvalidateItem(current_);
    }
}

void YListBoxBase::UpdateScrollBar() {
    if (!scrollBar_)
        return;
    scrollBar_->step = geometry_.GetLineStep();
    scrollBar_->SetRange({0, geometry_.GetLastPosition(), std::max(1, geometry_.GetWholeCount())}, GetFirstVisible());
}

void YListBoxBase::Scroll(const std::function<void()>& scroll) {
    const int before = GetFirstVisible();
    scroll();
    // Even without a move: the bar may stand where the rows can't follow, and is put back to the
    // real position.
    UpdateScrollBar();
    if (GetFirstVisible() == before)
        return;
    Invalidate();
    onScrolled.Post(YGlobalEventProcessor(), {.sender = this});
}

void YListBoxBase::SetFirstVisible(int index) {
    const YWindowWriter lock(*this);
    if (GetItemCount() > 0)
        Scroll([&] { geometry_.ScrollTo(index); });
}

void YListBoxBase::EnsureVisible(int index) {
    const YWindowWriter lock(*this);
    if (GetItemCount() > 0)
        Scroll([&] { geometry_.ScrollToShow(std::clamp(index, 0, GetItemCount() - 1)); });
}

bool YListBoxBase::IsOnCurrentItem(const YOnClickParams& click) const {
    return GetItemRect(current_).MovedBy(GetWindowPosition()).Contains({click.x, click.y});
}

YRect YListBoxBase::GetCheckBoxRect(int index) const {
    const YRect row = GetItemRect(index);
    if (row.IsEmpty())
        return row;
    const int size = GetStyle().GetMetric(YStdMetric::ListBoxItemCheckBoxSize);
    // Centred in the height: in a row from 10 to 30 a box of 13 has its top at 10 + 10 - 6 = 14.
    return YRect::At({row.left + ScaleX(kCheckMargin), row.top + row.Height() / 2 - size / 2}, size, size);
}

int YListBoxBase::MeasureRow(int index) {
    // A reference into heights_, so nothing may resize that vector until the height is stored.
    int& height = heights_[index];
    if (height > 0)
        return height;
    const YListRow& row = GetRow(index);
    const auto drawer = GetStyle().GetRenderer().LendDrawer(*this);
    // The width that PaintItem leaves for the content, so that wrapped text has the room it was
    // measured for.
    const int width = geometry_.columnWidth - 2 * GetContentMargin() - (HasCheckBox(row) ? GetCheckBoxSpace() : 0);
    const YContentDataRef content = row.GetContent(*this, index == current_);
    height = width > 0 ? content->GetSizeForWidth(*drawer, width).height : content->GetNaturalHeight(*drawer);
    // At least 1, since a stored 0 would have the row measured again at the next call.
    return height = std::max(1, height);
}

// Painting.

void YListBoxBase::Paint(YDrawer& drawer) {
    const YClipGuard clip(drawer, GetClientRect());
    const int end = std::min(GetItemCount(), GetFirstVisible() + geometry_.GetVisibleCount());
    for (int i = GetFirstVisible(); i < end; i++) {
        const YRect rect = GetItemRect(i);
        const YClipGuard rowClip(drawer, rect);
        if (!drawer.GetClipRect().IsEmpty())
            PaintItem(drawer, rect, i);
    }
}

void YListBoxBase::PaintItem(YDrawer& drawer, const YRect& rect, int index) {
    const YListRow& row = GetRow(index);
    const bool isCurrent = index == current_;
    // Put back at the end, as the drawer goes on to the next row.
    const YDrawState before = drawer.GetState();
    YDrawState state = GetDrawState();
    state.enabled = state.enabled && row.isEnabled;
    drawer.SetState(state);
    const YStyle& style = GetStyle();
    style.PaintListItemBackground(*this, drawer, rect,
                                  {row.isEnabled, multiSelection ? row.isSelected : isCurrent, isCurrent});
    YRect place = rect;
    if (HasCheckBox(row)) {
        style.PaintCheckBoxIcon(drawer, GetCheckBoxRect(index), row.GetCheck());
        place.left += GetCheckBoxSpace();
    }
    place.left += GetContentMargin();
    place.right -= GetContentMargin();
    PaintItemContent(drawer, *row.GetContent(*this, isCurrent), place, index);
    drawer.SetState(before);
}

void YListBoxBase::PaintItemContent(YDrawer& drawer, const YContentData& content, const YRect& rect, int) {
    content.Paint(drawer, rect);
}

YPointerShape YListBoxBase::GetCursorAt(YPoint point) const {
    const YWindowReader lock(*this);
    const int index = GetItemIndexAt(point);
    // GetItemIndexAt gives the nearest row even for a point beside it, so the box itself is tested
    // as well.
    if (!IsValidIndex(index) || !HasCheckBox(GetRow(index)) || !GetCheckBoxRect(index).Contains(point))
        return YControl::GetCursorAt(point);
    return {GetRow(index).isEnabled ? YStdCursor::Link : YStdCursor::No};
}
