/*
 * Shows a row of tabs and makes the page of the selected one visible. Clicks, keys and the menu go
 * through Select, which stores the limited index and notifies; SetSelectedValue and RestoreState
 * do not notify. All of them reach Actualise when the index changes, which switches the pages and
 * scrolls the tab into view. Tabs either share the width evenly or keep their measured widths_ and
 * scroll by offset_. GetTabRect covers both cases for painting, hit testing and scrolling, and
 * needs an entry in widths_ for each tab when they scroll.
 */
#include "controls/YTabSet.h"

#include "controls/YRenderer.h"
#include "controls/YSelectByKeys.h"
#include "graphics/YClipGuard.h"
#include "lists/YMenu.h"
#include "style/YStyle.h"

using Kind = YSystemEvent::Kind;

YTabSet::YTabSet(YControl* parent, YString name, bool fitsAll)
    : YControl(parent, std::move(name)),
      fitsAll_(fitsAll),
      back_(AddArrow(u"Down", YStdIcon::Left, YSide::Left, -1)),
      forward_(AddArrow(u"Up", YStdIcon::Right, YSide::Right, 1)) {
    SetControlType(YControlType::TabSet);
    options.showsHover = true;
    placing.ratio.height = 0;
    ApplyStyleDefaultSize();
    // Needs both arrows bound. There are no tabs yet, so it hides them.
    ShowArrows();
}

YRepeaterButton& YTabSet::AddArrow(const YString& name, YStdIcon icon, YSide side, int step) {
    auto& arrow = AddChild<YRepeaterButton>(name, YContentDataRef::FromPicture(icon));
    arrow.onClick.AddHandler(this, [this, step](const YOnClickParams&) { ScrollBy(step); });
    arrow.SetControlType(YControlType::NoBackground);
    arrow.ApplyStyleDefaultSize();
    arrow.options.tabStop = false;
    arrow.options.usesParentHelp = true;
    AddLayout<YScrollBarLayout>(side).Add(arrow);
    return arrow;
}

void YTabSet::ShowArrows() {
    // Tabs that share the width have nothing to scroll, so the arrows are left out.
    const bool isShown = !fitsAll_ && !tabs_.empty();
    back_.SetVisible(isShown);
    forward_.SetVisible(isShown);
}

YTabSet::Tab& YTabSet::AddTab(YContentDataRef content, YControl* page, int width) {
    const YWindowWriter lock(*this);
    content.Edit().alignment = {YAlign::Centre, YAlign::Centre};
    // Each tab has its own allocation, so the returned reference stays valid when tabs_ grows.
    Tab& tab =
        *tabs_.emplace_back(std::make_unique<Tab>(Tab{.content = std::move(content), .page = page, .width = width}));
    // Comes before Actualise, which scrolls by GetTabRect and so reads the width of the new tab.
    MeasureTabs();
    ShowArrows();
    Actualise();
    return tab;
}

void YTabSet::SetFitsAll(bool fitsAll) {
    const YWindowWriter lock(*this);
    if (!Change(fitsAll_, fitsAll))
        return;
    ShowArrows();
    InvalidateMinimalSizes();
}

void YTabSet::Store(int index) {
    const YWindowWriter lock(*this);
    selected_.Set(index);
    Actualise();
}

void YTabSet::Select(int index) {
    // A step beyond either end is limited to the tab selected already, and nothing is stored or
    // posted.
    if (Limit(index) == GetSelected())
        return;
    Store(Limit(index));
    PostNotify();
}

void YTabSet::SetSelectedValue(const YValueRef<int>& index) {
    const YWindowWriter lock(*this);
    selected_.Take(index);
    Actualise();
}

void YTabSet::Actualise() {
    const YWindowWriter lock(*this);
    YControl* const shown = tabs_.empty() ? nullptr : tabs_[GetSelected()]->page;
    // The page to show is left out by its pointer, not by its tab, so tabs that share one page do
    // not hide it. Hiding comes first, so that two pages are not visible together in between.
    for (const auto& tab : tabs_)
        if (tab->page && tab->page != shown)
            tab->page->SetVisible(false);
    if (shown)
        shown->SetVisible(true);
    ScrollToTab(GetSelected());
    Invalidate();
}

YTabSet::Sides YTabSet::GetSides() const {
    const YStyle& style = GetStyle();
    return {style.GetMetric(YStdMetric::TabSetLeftSize), style.GetMetric(YStdMetric::TabSetRightSize),
            style.GetMetric(YStdMetric::TabSetOverlapSize)};
}

void YTabSet::MeasureTabs() {
    const auto drawer = GetStyle().GetRenderer().LendDrawer(*this);
    const YBitmap* mark = drawer->GetIcon(YStdIcon::Enable);
    widths_.clear();
    for (const auto& tab : tabs_) {
        // A width of 0 leaves it to the content, and a tab with a switch then gets extra room for
        // its mark. In a given width the mark takes its room from the content.
        int width = tab->width ? ScaleX(tab->width) : tab->content->GetNaturalSize(*drawer).width;
        if (!tab->width && tab->isOn && mark)
            width += mark->GetWidth();
        widths_.push_back(width);
    }
}

YSize YTabSet::MeasureContent() {
    MeasureTabs();
    if (tabs_.empty())
        return {};
    const auto drawer = GetStyle().GetRenderer().LendDrawer(*this);
    int height = 0, width = 0;
    for (const auto& tab : tabs_)
        height = std::max(height, tab->content->GetNaturalSize(*drawer).height);
    for (int i = 0; i < GetTabCount(); i++) {
        const YContentData& content = *tabs_[i]->content;
        // The common height is known by now, and a text of several lines may need less width when
        // it can use all of it.
        const int own =
            content.IsMultiLine() ? std::min(widths_[i], content.GetWidthForHeight(*drawer, height)) : widths_[i];
        width = std::max(width, own);
    }
    const auto [left, right, overlap] = GetSides();
    // When all have to fit, each gets the width of the widest; when they scroll, room for one is
    // enough.
    const int count = fitsAll_ ? GetTabCount() : 1;
    // Neighbours share their overlap: 3 tabs of 50 with sides of 5 and 5 and an overlap of 2 need
    // 3 * 60 - 2 * 2 = 176.
    return {count * (left + width + right) - (count - 1) * overlap, height};
}

YRect YTabSet::GetTabRect(int index) const {
    const YWindowReader lock(*this);
    YRect rect = GetClientRect();
    if (index < 0 || index >= GetTabCount())
        return {0, 0, -1, -1};
    const auto [left, right, overlap] = GetSides();
    const int count = GetTabCount(), sides = left + right;
    if (fitsAll_) {  // in equal shares
        // Sides are fixed and overlaps come back as room; only the rest is shared.
        const int shared = rect.Width() - count * sides + (count - 1) * overlap;
        // Cutting at multiples spreads the remainder without a gap: 100 pixels among 3 tabs are
        // cut at 33, 66 and 100, and the last tab ends at the right edge of the client area.
        const int first = index * shared / count, end = (index + 1) * shared / count;
        rect.left += index * (sides - overlap) + first;
        rect.right = rect.left + sides + end - first - 1;
        return rect;
    }
    // Tabs scrolled out get positions before the client area, so callers have to clip or test
    // against it.
    rect.left -= offset_;
    for (int i = 0; i < index; i++)
        rect.left += widths_[i] + sides - overlap;
    rect.right = rect.left + widths_[index] + sides - 1;
    return rect;
}

YRect YTabSet::GetContentRect(int index) const {
    const YRect tab = GetTabRect(index);
    const Sides sides = GetSides();
    return {tab.left + sides.left, tab.top, tab.right - sides.right, tab.bottom};
}

YRect YTabSet::GetMarkRect(int index) const {
    const YBitmap* mark = tabs_[index]->isOn ? GetStyle().GetIcon(YStdIcon::Enable) : nullptr;
    YRect rect = GetContentRect(index);
    if (!mark)
        return {0, 0, -1, -1};
    // The mark stands at the right end but leaves about half of the content free. With an icon of
    // 16 pixels, content from 0 to 99 puts it at 84; content from 0 to 19 puts it at 9 instead of
    // 4.
    rect.left = std::max(rect.right - mark->GetWidth() + 1, (rect.left + rect.right) / 2);
    return rect;
}

int YTabSet::HitTest(YPoint point) const {
    const YWindowReader lock(*this);
    // Scrolled tabs reach beyond the client area, so the point has to lie in both. Where two tabs
    // overlap, the earlier one gets it.
    for (int i = 0; i < GetTabCount() && GetClientRect().Contains(point); i++)
        if (GetTabRect(i).Contains(point))
            return i;
    return -1;
}

void YTabSet::ScrollToTab(int index) {
    const YWindowWriter lock(*this);
    const YRect view = GetClientRect();
    if (fitsAll_ || tabs_.empty() || view.IsEmpty())
        return ScrollTo(0);
    // No room stays free behind the last tab while others are hidden before the first.
    const int behind = std::max(0, view.right - GetTabRect(GetTabCount() - 1).right);
    // Takes back the gap behind the last tab. ScrollTo stops at 0, so tabs that are narrower than
    // the view together stay at its left edge.
    ScrollTo(offset_ - behind);
    // Read after that scroll, because the rectangle depends on offset_.
    const YRect tab = GetTabRect(index);
    // A tab wider than the view shows its start; any other moves just as far as it takes to be
    // seen whole.
    if (tab.left < view.left || tab.Width() > view.Width())
        ScrollTo(offset_ + tab.left - view.left);
    else if (tab.right > view.right)
        ScrollTo(offset_ + tab.right - view.right);
}

void YTabSet::ScrollTo(int offset) {
    Change(offset_, std::max(0, offset));
    // Set even when offset_ stays the same, as tabs may have been added or the view may have
    // another width.
    back_.SetEnabled(offset_ > 0);
    forward_.SetEnabled(!tabs_.empty() && GetTabRect(GetTabCount() - 1).right > GetClientRect().right);
}

// To the tab before the first or behind the last one in view.
void YTabSet::ScrollBy(int step) {
    const YRect view = GetClientRect();
    // The tab at the edge is the one to step from: with tab 3 at the left edge, -1 brings tab 2
    // into view. Where no tab touches the edge nothing happens.
    const int edge = HitTest(step < 0 ? view.TopLeft() : YPoint{view.right, view.top});
    if (edge >= 0)
        ScrollToTab(Limit(edge + step));
}

void YTabSet::UpdateVisibleRect() {
    YControl::UpdateVisibleRect();
    // Each update brings the selected tab back into view, even after the arrows have moved it out.
    ScrollToTab(GetSelected());
}

// The selected tab lies over its neighbours.
void YTabSet::Paint(YDrawer& drawer) {
    constexpr int kFaint = 30;  // opacity
    const YRect view = GetClientRect();
    if (tabs_.empty())
        return;
    const bool isPlain = GetControlType() != YControlType::TabSet;
    if (isPlain)
        drawer.FillRoundRectangle(GetRect(), drawer.ScaleX(kYCornerRadius),
                                  drawer.GetColor(YStdColor::Shape).Faded(kFaint));
    // Cut at the sides of the client area, so that scrolled tabs do not run over the arrows, but
    // open over the full height, which PaintTab uses.
    const YClipGuard clip(drawer, {view.left, 0, view.right, GetSize().height - 1});
    for (int i = 0; i < GetTabCount(); i++)
        if (i != GetSelected())
            PaintTab(drawer, i);
    PaintTab(drawer, GetSelected());
}

void YTabSet::PaintTab(YDrawer& drawer, int index) {
    constexpr int kSelected = 76, kOff = 60;  // opacities
    const Tab& tab = *tabs_[index];
    const bool isSelected = index == GetSelected(), isPlain = GetControlType() != YControlType::TabSet;
    YRect rect = GetTabRect(index);
    rect.top = 0;
    rect.bottom = GetSize().height - 1;
    const YClipGuard clip(drawer, rect);
    // Tabs scrolled out of view end here, before anything is measured or drawn.
    if (drawer.GetClipRect().IsEmpty())
        return;

    const YDrawState before = drawer.GetState();
    // The focus shows on the selected tab alone and the highlight on the hovered one. The former
    // state comes back at the end, as the next tab derives its own from it.
    drawer.SetState(
        {.enabled = before.enabled, .focused = before.focused && isSelected, .highlighted = index == hovered_});
    if (!isPlain)
        GetStyle().PaintTabItem(drawer, rect, isSelected);
    else if (isSelected)
        drawer.FillRoundRectangle(rect, drawer.ScaleX(kYCornerRadius),
                                  drawer.GetColor(YStdColor::Highlight).Faded(kSelected));
    YRect place = GetContentRect(index);
    const YRect mark = GetMarkRect(index);
    // The content ends before the mark, so that the two do not cover each other.
    if (!mark.IsEmpty())
        place.right = mark.left - 1;
    tab.content->Paint(drawer, place);
    if (!mark.IsEmpty()) {
        const YBitmap& icon = *drawer.GetIcon(YStdIcon::Enable);
        drawer.AlignedBlt(mark, icon, icon.GetBounds(), YPictureFlags::Right, tab.isOn->Get() ? 255 : kOff);
    }
    drawer.SetState(before);
}

// The shortcuts of a page work while its tab is selected.
bool YTabSet::PreviewSystemEvent(YControl* next, const YSystemEvent& event) {
    YControl* page = tabs_.empty() ? nullptr : tabs_[GetSelected()]->page;
    if (page && (event.kind == Kind::KeyDown || event.kind == Kind::KeyUp)) {
        const YOnKeyboardShortcutParams pressed{{.sender = page}, event.key,     event.modifiers.bits,
                                                event.point.x,    event.point.y, true};
        // A press runs the handlers of the page. Its release only asks whether there are any, so
        // it is kept from others without running them twice.
        if (event.kind == Kind::KeyDown ? page->onKeyboardShortcut.Post(YGlobalEventProcessor(), pressed)
                                        : page->onKeyboardShortcut.HasHandlers(pressed))
            return true;
    }
    return YControl::PreviewSystemEvent(next, event);
}

bool YTabSet::ProcessSystemEvent(const YSystemEvent& event) {
    const YPoint point = event.point - GetWindowPosition();
    switch (event.kind) {
        case Kind::LeftDown:
            Press(point);
            [[fallthrough]];
        case Kind::MouseMove:
            // Found after Press, because selecting may scroll another tab under the pointer.
            Change(hovered_, HitTest(point));
            return true;
        case Kind::RightUp:
            // The menu lists the tabs by name, which matters only when some can be scrolled out of
            // view.
            if (fitsAll_)
                return YControl::ProcessSystemEvent(event);
            ShowMenu();
            return true;
        case Kind::MouseLeave:
            Change(hovered_, -1);
            return YControl::ProcessSystemEvent(event);
        default:
            return YSelectByKeys(*this, event) || YControl::ProcessSystemEvent(event);
    }
}

void YTabSet::Press(YPoint point) {
    const int index = HitTest(point);
    if (index < 0)
        return;
    // Beside the mark a click selects; on it, it switches isOn and leaves the selection alone. A
    // tab without isOn has an empty mark rectangle that contains no point, so the pointer below is
    // not null.
    if (!GetMarkRect(index).Contains(point))
        return Select(index);
    YValueRef<bool>& isOn = *tabs_[index]->isOn;
    isOn.Set(!isOn.Get());
    Invalidate();
    onSwitched.Post(YGlobalEventProcessor(), {{.sender = this}, index});
}

void YTabSet::ShowMenu() {
    auto menu = std::make_unique<YMenu>(this, u"YTabSetContextMenu");
    {
        const YWindowReader lock(*this);
        for (int i = 0; i < GetTabCount(); i++) {
            YContentDataRef content = tabs_[i]->content;
            content.Edit().alignment = {YAlign::Start, YAlign::Centre};
            // The index serves as the id, by which the handler below finds the tab again.
            menu->Add(std::move(content), i);
        }
    }
    menu->onClosed.AddHandler(this, [this, &menu = *menu](const YOnNotifyParams&) {
        // A negative id means that nothing was chosen. Select limits the others, should there be
        // fewer tabs by then.
        if (menu.GetChosenId() >= 0)
            Select(menu.GetChosenId());
    });
    menu->ShowModeless();
    // The handler refers to the menu, which has to outlive this method; the member keeps it.
    menu_ = std::move(menu);
}

YPointerShape YTabSet::GetCursorAt(YPoint point) const {
    return HitTest(point) >= 0 ? YPointerShape{YStdCursor::Link} : YControl::GetCursorAt(point);
}

bool YTabSet::SaveState(YXMLItem& item) const {
    YControl::SaveState(item);
    item.SetAttributeInt(u"selected", GetSelected());
    return true;
}

void YTabSet::RestoreState(const YXMLItem& item) {
    YControl::RestoreState(item);
    const int64_t index = item.GetAttributeInt(u"selected", GetSelected());
    // Narrowed to int first, then limited to the tabs, which therefore have to exist before the
    // state is restored. An index that is selected already changes nothing.
    if (const int limited = Limit(YClampCoordinate(index)); limited != GetSelected())
        Store(limited);
}

void YTabSet::LoadFromXml(const YXMLItem& item) {
    YControl::LoadFromXml(item);
    // The present setting is the default, so a document without the attribute leaves it alone.
    SetFitsAll(item.GetAttributeInt(u"fitallbuttons", fitsAll_) != 0);
    const YXMLItem* items = item.FindSubItem(u"items");
    if (!items)
        return;
    for (const auto& tab : items->GetSubItems()) {
        if (!YSameName(tab->GetName(), u"item"))
            continue;
        YContentDataRef content;
        content.Edit().LoadFromXml(*tab);
        // Tabs from a document are appended to those already there and have no page, so selecting
        // one shows none until the caller gives it a page. A size of 0 lets the content decide the
        // width.
        AddTab(std::move(content), nullptr, static_cast<int>(tab->GetAttributeInt(u"size")));
    }
}
