/*
 * Lays out a row of words, paints them and opens their menus. Two fields carry the state: active_
 * is the highlighted entry, and showsMenus_ says whether its menu should be open. Mouse, keys and
 * focus change these and go through SetActiveEntry, which hides the old menu, moves the highlight
 * and opens the new menu. A menu that ends reports back with a MenuClosed event, upon which the
 * bar posts the choice and stops showing menus. Entries must be measured before GetEntryRect can
 * place them.
 */
#include "lists/YMenuBar.h"

#include "graphics/YClipGuard.h"
#include "platform/window/Keys.h"
#include "style/YStyle.h"

using Kind = YSystemEvent::Kind;

// The menu must not be null: it is dereferenced for its link first, and only then moves into
// ownMenu_.
YMenuBarEntry::YMenuBarEntry(YContentDataRef content, std::unique_ptr<YMenu> menu)
    : YMenuBarEntry(std::move(content), *menu) {
    ownMenu_ = std::move(menu);
}
// Keeps only a weak link. Once the menu has ended, GetMenu answers null and a press treats the
// entry as one without a menu.
YMenuBarEntry::YMenuBarEntry(YContentDataRef content, const YMenu& menu)
    : content(std::move(content)), menu_(menu.GetLink()) {}

YMenuBar::YMenuBar(YControl* parent, YString name) : YControl(parent, std::move(name)) {
    SetControlType(YControlType::MenuBar);
    placing.ratio.height = 0;
    options.showsHover = true;
    ApplyStyleDefaultSize();
}

// The entries still exist while this body runs, so the open menu can be found and hidden.
YMenuBar::~YMenuBar() { HideMenu(); }

YMenuBarEntry& YMenuBar::AddEntry(std::unique_ptr<YMenuBarEntry> entry) {
    const YWindowWriter lock(*this);
    YMenuBarEntry& added = *entries_.Add(std::move(entry));
    InvalidateMinimalSizes();
    return added;
}

YMenu* YMenuBar::FindMenu(int index) const {
    const bool isUsable = index >= 0 && index < GetEntryCount() && entries_[index]->isEnabled;
    return isUsable ? entries_[index]->GetMenu() : nullptr;
}

// Where the entries stand: they overlap a little, and the active one lies on top.

YRect YMenuBar::GetEntryRect(int index) const {
    // Each entry starts the overlap before the end of the one to its left, and right is the last
    // column inside. With sides of 10 together, an overlap of 2 and widths of 40 and 30, the first
    // entry goes from 0 to 49 and the second from 48 to 87.
    const YStyle& style = GetStyle();
    const int sides = style.GetMetric(YStdMetric::MenuBarLeftSize) + style.GetMetric(YStdMetric::MenuBarRightSize);
    YRect rect = GetClientRect();
    for (int i = 0; i < index; i++)
        rect.left += entries_[i]->size_.width + sides - style.GetMetric(YStdMetric::MenuBarOverlapSize);
    rect.right = rect.left + entries_[index]->size_.width + sides - 1;
    return rect;
}

// Where two entries overlap the left one is found, even if the right one is active and painted
// over it.
int YMenuBar::GetEntryAt(YPoint point) const {
    for (int i = 0; i < GetEntryCount(); i++)
        if (GetEntryRect(i).Contains(point))
            return i;
    return -1;
}

// A height of 0 gives the natural sizes. Otherwise multi-line content that is lower than the
// height is fitted to it, but never becomes narrower than its natural width.
void YMenuBar::MeasureEntries(int height) {
    const auto drawer = GetStyle().GetRenderer().LendDrawer(*this);
    for (const auto& entry : entries_) {
        YContentData& content = entry->content.Edit();
        content.alignment = {YAlign::Centre, YAlign::Centre};
        entry->size_ = content.GetNaturalSize(*drawer);
        if (entry->size_.height < height && content.IsMultiLine())
            entry->size_ = {std::max(entry->size_.width, content.GetWidthForHeight(*drawer, height)), height};
    }
}

YSize YMenuBar::MeasureContent() {
    if (entries_.IsEmpty())
        return {};
    MeasureEntries(0);
    // The last entry ends furthest to the right, so it gives the width; the 1 is added because
    // right is inclusive. A last right of 87 from a left of 0 makes 88.
    YSize size{GetEntryRect(GetEntryCount() - 1).right - GetClientRect().left + 1, 0};
    for (const auto& entry : entries_)
        size.height = std::max(size.height, entry->size_.height);
    return size;
}

void YMenuBar::UpdateVisibleRect() {
    const YWindowWriter lock(*this);
    YControl::UpdateVisibleRect();
    // MeasureContent asked for natural sizes; now the real height is known, and multi-line entries
    // are measured again to use it.
    MeasureEntries(GetClientRect().Height());
}

void YMenuBar::Paint(YDrawer& drawer) {
    for (int i = 0; i < GetEntryCount(); i++)
        if (i != active_)
            PaintEntry(drawer, i);
    if (active_ >= 0)
        PaintEntry(drawer, active_);
}

void YMenuBar::PaintEntry(YDrawer& drawer, int index) {
    const YMenuBarEntry& entry = *entries_[index];
    YRect rect = GetEntryRect(index);
    // An entry that sticks out of the bar is cut off, not squeezed: only the clip stops at the
    // client edge, while rect keeps its full width for the layout.
    const YClipGuard clip(drawer, {rect.left, 0, std::min(rect.right, GetClientRect().right), GetSize().height - 1});
    if (drawer.GetClipRect().IsEmpty())
        return;
    // The same drawer goes on to the next entry, so its state is put back at the end.
    const YDrawState before = drawer.GetState();
    YDrawState state = GetDrawState();
    state.enabled = state.enabled && entry.isEnabled;
    drawer.SetState(state);
    const YStyle& style = GetStyle();
    style.PaintMenuBarItem(drawer, {rect.left, 0, rect.right, GetSize().height - 1}, index == active_, entry.isEnabled);
    rect.left += style.GetMetric(YStdMetric::MenuBarLeftSize);
    rect.right -= style.GetMetric(YStdMetric::MenuBarRightSize);
    entry.content->Paint(drawer, rect);
    drawer.SetState(before);
}

YPointerShape YMenuBar::GetCursorAt(YPoint point) const {
    const YWindowReader lock(*this);
    const int index = GetEntryAt(point);
    return index >= 0 && entries_[index]->isEnabled ? YPointerShape{YStdCursor::Link} : YControl::GetCursorAt(point);
}

// The active entry and its menu. No lock is held while a menu opens or hides.

void YMenuBar::SetActiveEntry(int index) {
    if (index < -1 || index >= GetEntryCount())
        return;
    // HideMenu looks at active_, so it must run before the index changes. Choosing the active
    // entry again while menus are shown leaves its menu open.
    if (index != active_ || !showsMenus_)
        HideMenu();
    if (Change(active_, index))
        PostNotify();
    OpenMenu();
}

void YMenuBar::OpenMenu() {
    // Nothing opens for index -1, a disabled entry or one without a menu, and a menu that is open
    // already is not shown a second time.
    YMenu* menu = showsMenus_ ? FindMenu(active_) : nullptr;
    if (!menu || menu->IsOpen())
        return;
    options.hasPopupOpen = true;
    menu->ShowAt(GetScreenOrigin() + YPoint{GetEntryRect(active_).left, GetSize().height}, *this);
}

void YMenuBar::HideMenu() {
    options.hasPopupOpen = false;
    // Asks IsVisible, not IsOpen: a menu in which something was chosen is no longer open, but its
    // window stays until the bar hides it.
    if (YMenu* menu = FindMenu(active_); menu && menu->IsVisible())
        menu->HideMenus();
}

void YMenuBar::Press(int index) {
    // Each press toggles. The first on an entry sets showsMenus_ and opens its menu; the second
    // clears it, so SetActiveEntry hides the menu and OpenMenu finds nothing to open.
    showsMenus_ = !showsMenus_;
    if (index < 0 || entries_[index]->GetMenu())
        return SetActiveEntry(index);
    // An entry without a menu is chosen itself. The highlight goes first, also for a disabled
    // entry, which then posts nothing.
    showsMenus_ = false;
    SetActiveEntry(-1);
    YMenuBarEntry& entry = *entries_[index];
    if (!entry.isEnabled)
        return;
    entry.onChosen.Post(YGlobalEventProcessor(), {.sender = &entry});
    onMenuChosen.Post(YGlobalEventProcessor(), {{.sender = this}, &entry});
}

bool YMenuBar::ProcessSystemEvent(const YSystemEvent& event) {
    const YPoint point = event.point - GetWindowPosition();
    const YRect client = GetClientRect();
    switch (event.kind) {
        case Kind::LeftDown:
            // Only x decides: y is set to the middle of the bar, so that a press at its very edge
            // still hits the entry.
            Press(GetEntryAt({point.x, client.top + client.Height() / 2}));
            return true;
        case Kind::MouseMove:  // with the button held it may be anywhere
            if (GetRect().Contains(point) && !event.rests)
                SetActiveEntry(GetEntryAt({point.x, client.top + client.Height() / 2}));
            return true;
        case Kind::MouseLeave:
            // The highlight outlives the pointer while the bar has the focus or shows menus.
            if (!HasFocus() && !showsMenus_)
                SetActiveEntry(-1);
            return YControl::ProcessSystemEvent(event);
        case Kind::KeyDown:
        case Kind::KeyUp:
            return ProcessKey(event) || YControl::ProcessSystemEvent(event);
        case Kind::FocusGot:
            // Keeps an entry that is active already, and otherwise starts with the first.
            if (active_ < 0)
                SetActiveEntry(0);
            return YControl::ProcessSystemEvent(event);
        case Kind::FocusLost:
            showsMenus_ = false;
            SetActiveEntry(-1);
            return YControl::ProcessSystemEvent(event);
        case Kind::MenuClosed:
            OnMenuClosed(event);
            return true;
        default:
            return YControl::ProcessSystemEvent(event);
    }
}

bool YMenuBar::ProcessKey(const YSystemEvent& event) {
    const bool isDown = event.kind == Kind::KeyDown;
    switch (event.key) {
        case native::kEnter:
            // The release of Enter changes nothing but is used up as well.
            showsMenus_ = showsMenus_ || isDown;
            if (isDown)
                OpenMenu();
            return true;
        case native::kLeft:
        case native::kRight:
            // The ends stop the movement, it does not wrap: with three entries, Right on 2 stays
            // at 2. From -1, both keys lead to 0. showsMenus_ is untouched, so an open menu gives
            // way to that of the neighbour.
            if (isDown && !entries_.IsEmpty())
                SetActiveEntry(std::clamp(active_ + (event.key == native::kLeft ? -1 : 1), 0, GetEntryCount() - 1));
            return true;
        case native::kUp:
        case native::kDown:
            if (active_ < 0)
                SetActiveEntry(0);
            // Answers false even after highlighting, so the base class gets the key too.
            return false;
        default:
            return false;
    }
}

void YMenuBar::OnMenuClosed(const YSystemEvent& event) {
    YMenu* menu = dynamic_cast<YMenu*>(event.other);
    // Must be cleared before SetActiveEntry, which would open the menu again otherwise.
    showsMenus_ = false;
    constexpr int kChosen = 1;
    if (event.result == kChosen && menu && active_ >= 0) {
        // Posted while active_ still names the entry whose menu it was.
        onMenuChosen.Post(YGlobalEventProcessor(),
                          {{.sender = this}, entries_[active_].get(), menu, menu->GetChosenItem()});
        SetActiveEntry(-1);
    } else {
        // The index stays, so this only hides the menu and keeps the highlight.
        SetActiveEntry(active_);
    }
    ActivateWindow();
}

void YMenuBar::LoadFromXml(const YXMLItem& item) {
    YControl::LoadFromXml(item);
    for (const auto& element : item.GetSubItems()) {
        if (element->GetName() != u"item")
            continue;
        YContentDataRef content;
        content.Edit().LoadFromXml(*element);
        // Nested items make a menu, which reads the same element again for its rows; without them
        // the entry is one to be chosen itself.
        if (!element->HasSubItem(u"item")) {
            Add(std::move(content));
            continue;
        }
        auto menu = std::make_unique<YMenu>();
        menu->LoadFromXml(*element);
        Add(std::move(content), std::move(menu));
    }
}
