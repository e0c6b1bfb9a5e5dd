/*
 * Runs a popup menu as a list box in a window of its own, with sub-menus as further menus of the
 * same kind. Open menus form a chain: submenu_ points down, parent_ points up, both weakly, and
 * GetRoot finds the top, which holds the choice. Each way of showing a menu goes through Prepare,
 * which resets the last choice before the window appears. A choice anywhere in the chain is stored
 * in the root and ends the root, which hides the sub-menus and reports to its bar or closes its
 * window.
 */
#include "lists/YMenu.h"

#include "controls/YWindowRecord.h"
#include "graphics/YBitmap.h"
#include "platform/window/Keys.h"
#include "style/YStyle.h"
#include "windows/YWindows.h"

namespace {

using Kind = YSystemEvent::Kind;

constexpr int kChosen = 1, kNothingChosen = 2;
constexpr int kArrowMargin = 12, kRowSpace = 2, kEndMargin = 10;

}  // namespace

YMenu::YMenu(YControl* owner, YString name) : YListBoxT(nullptr, std::move(name), false) {
    SetControlType(YControlType::Menu);
    // The pointer selects a row by passing over it, without a press.
    selectOnMove = skipsDisabled = true;
    placing.exactSize = true;
    SetCaptionButtons({.close = true, .maximise = false, .minimise = false, .help = false});
    YWindowOptions& how = GetWindowOptions();
    how.isMenu = how.hearsMouseInactive = how.closesWhenInactive = true;
    how.centred = how.savesFile = false;
    SetOwner(owner);
    // Keys and pointer both change the selection, so this one handler opens and closes the
    // sub-menus for both.
    onSelectionChanged.AddHandler(this, [this](const YOnNotifyParams&) { ShowSubmenuOf(GetSelected()); });
}

// Opening.

void YMenu::Prepare(YPoint place) {
    YWindowRecord& window = GetWindowRecord();
    // Done at the first opening only; later ones reuse the window.
    if (!window.isNative) {
        MakeTopLevelWindow(window.owner, {});
        SetCaptionType(YCaptionType::None);
    }
    HideSubmenu();
    // What an earlier opening left behind must go, as ShowModal takes -1 to mean that nothing was
    // chosen.
    chosenId_ = -1;
    chosenItem_ = nullptr;
    isOpen_ = true;
    SetWindowPosition(place);  // the screen there decides how high it may be
    window.minimalSizesValid = false;
    PrepareShow();
    SetScreenPosition(place);
}

int YMenu::ShowModal() {
    // A handler may destroy the menu while the modal loop runs. After the loop no member may be
    // touched until this pointer has shown that the menu still exists.
    const std::weak_ptr<YMenu> alive = link_;
    // An earlier ShowAt may have left a bar. With one, End would send it MenuClosed instead of
    // closing the window that the modal loop waits for.
    bar_ = nullptr;
    Prepare(YWindows::Get()->GetSystem().GetCursorPosition());
    YListBoxT::ShowModal();
    if (alive.expired())
        return kNothingChosen;
    isOpen_ = false;
    return chosenId_ == -1 ? kNothingChosen : kChosen;
}

void YMenu::ShowModeless() {
    bar_ = nullptr;
    Prepare(YWindows::Get()->GetSystem().GetCursorPosition());
    YListBoxT::ShowModeless();
}

void YMenu::ShowAt(YPoint onScreen, YControl& bar) {
    SetOwner(&bar);
    bar_ = &bar;
    Prepare(onScreen);
    ShowWindow();
    ActivateWindow();
    UpdateWindowNow();
}

// Hides without a result: neither the bar nor a modal caller is told, unlike with End.
void YMenu::HideMenus() {
    isOpen_ = false;
    bar_ = nullptr;
    HideSubmenu();
    HideWindow();
    GetWindowRecord().shownAs = YWindowRecord::ShownAs::Nothing;  // it must not come back with its owner
}

YMenu& YMenu::GetRoot() {
    const auto parent = parent_.lock();
    return parent ? parent->GetRoot() : *this;
}

// Sub-menus.

void YMenu::HideSubmenu() {
    // The link is emptied before the sub-menu hides, so a call that comes back here meanwhile
    // finds nothing left to do. HideMenus then does the same one level down, until the chain ends.
    const auto submenu = std::exchange(submenu_, {}).lock();
    if (!submenu)
        return;
    submenu->parent_.reset();
    submenu->HideMenus();
}

void YMenu::ShowSubmenuOf(int index) {
    if (!IsValidIndex(index) || !IsWindowVisible() || !GetRoot().isOpen_)
        return;
    const YMenuItem& item = GetItemAt(index);
    YMenu* submenu = item.isEnabled ? item.GetSubmenu() : nullptr;
    // Also true when neither the old nor the new row has a sub-menu, so moving over plain rows
    // costs nothing.
    if (submenu == submenu_.lock().get())
        return;
    YWindows& windows = *YWindows::Get();
    // Must be asked before the windows change. The guard is ended below only if it was already
    // over at this point.
    const bool clicksCount = windows.IsClickGuardOver();
    HideSubmenu();
    if (clicksCount)  // a quick hand clicks at once on the next row
        windows.EndClickGuard();
    if (!submenu)
        return;
    submenu->SetOwner(this);
    // The link to the parent must exist before the sub-menu shows, as GetRoot and LoseKeys find
    // the rest of the menu through it.
    submenu->parent_ = link_;
    submenu_ = submenu->link_;

    // To the right; to the left where the screen ends.
    const YRect menu = GetRect().MovedBy(GetScreenOrigin()), screen = GetScreenWorkArea();
    const int top = menu.top + GetItemRect(index).top;
    submenu->Prepare({menu.right + 1, top});
    // The width is known only after Prepare has measured the rows, so the sub-menu is first placed
    // to the right and moved if needed. With a menu from 700 to 899, a screen from 0 to 999 and a
    // width of 200, it goes to 500. If neither side has room, it stays on the right.
    const int width = submenu->GetSize().width;
    if (menu.right + width > screen.right && menu.left - width >= screen.left)
        submenu->SetScreenPosition({menu.left - width, top});
    submenu->ShowWindow();
    ActivateWindow();  // the keys stay here
}

// Choosing and ending.

void YMenu::Choose() {
    YMenuItem* item = GetCurrentItem();
    YMenu& root = GetRoot();
    if (!item || !root.isOpen_)
        return;
    if (item->GetSubmenu())
        return ShowSubmenuOf(GetSelected());
    if (!item->isEnabled)
        return;
    // The root must know the choice before End, because the bar or the caller of ShowModal may
    // read it as soon as the menu closes.
    root.chosenItem_ = item;
    root.chosenId_ = item->id;
    item->onChosen.Post(YGlobalEventProcessor(), {.sender = item});
    root.End(kChosen);
}

bool YMenu::IsShown(const YControl* menu) {
    // Walks from the root down, so menus above this one count as well as those below.
    std::shared_ptr<YMenu> shown = GetRoot().link_;
    while (shown && shown.get() != menu)
        shown = shown->submenu_.lock();
    return shown != nullptr;
}

void YMenu::End(int result) {
    // Closing takes the activation away, which can lead back here; the flag lets only the first
    // call report a result.
    if (!std::exchange(isOpen_, false))
        return;
    HideSubmenu();
    if (bar_)
        ForwardSystemEvent(*bar_, {.kind = Kind::MenuClosed, .other = this, .result = result});
    else
        CloseWindow(result);
}

// The keys may go to another window of the same menu, and they are lost when it hides.
void YMenu::LoseKeys(const YControl* winner) {
    if (IsWindowVisible() && !IsShown(winner))
        Cancel();
}

bool YMenu::ProcessSystemEvent(const YSystemEvent& event) {
    if (event.kind == Kind::Activation && !event.active) {
        if (GetWindowOptions().closesWhenInactive)
            LoseKeys(event.other);
        return true;
    }
    if (event.rests)  // the keys lead until the pointer moves
        return true;
    const bool isKey = event.kind == Kind::KeyDown || event.kind == Kind::KeyUp;
    // The menu looks at keys before the list does. Otherwise Enter would switch a check box, and a
    // menu without rows, where the list passes everything on, would not react to Escape.
    return (isKey && ProcessKey(event)) || YListBoxT::ProcessSystemEvent(event);
}

bool YMenu::ProcessKey(const YSystemEvent& event) {
    const bool isDown = event.kind == Kind::KeyDown;
    switch (event.key) {
        case native::kEnter:
        case native::kSpace:
            if (isDown)
                Choose();
            return true;
        case native::kEscape:
            if (isDown)
                Cancel();
            return true;
        case native::kLeft:
        case native::kRight: {
            // The arrows try three things in turn: leaving or entering a sub-menu, moving to the
            // next column, and, if the selection stayed where it was, handing the key to the bar,
            // which may open its next menu.
            if (!isDown || (event.key == native::kLeft ? LeaveSubmenu() : EnterSubmenu()))
                return true;
            const int before = GetSelected();
            YListBoxT::ProcessSystemEvent(event);  // to the next column
            if (bar_ && GetSelected() == before)
                ForwardSystemEvent(*bar_, event);
            return true;
        }
        default:
            return false;
    }
}

bool YMenu::LeaveSubmenu() {
    const auto parent = parent_.lock();
    if (!parent)
        return false;
    // The parent takes the keys while the sub-menu still belongs to the chain, so LoseKeys sees a
    // winner of the same menu and doesn't cancel.
    parent->ActivateWindow();
    parent->HideSubmenu();
    return true;
}

bool YMenu::EnterSubmenu() {
    const YMenuItem* item = GetCurrentItem();
    if (!item || !item->GetSubmenu())
        return false;
    // The key is used up even if the row is disabled and no sub-menu appears.
    ShowSubmenuOf(GetSelected());
    if (const auto submenu = submenu_.lock())
        submenu->ActivateWindow();
    return true;
}

void YMenu::OnItemClick(const YSystemEvent& event, int index) {
    YListBoxT::OnItemClick(event, index);
    // The list sends LeftUp only for a release on the current row, so letting go elsewhere chooses
    // nothing.
    if (event.kind == Kind::LeftUp)
        Choose();
    else if (event.kind == Kind::MouseMove)
        ShowSubmenuOf(index);  // also of the row that was the current one when the menu opened
}

YPointerShape YMenu::GetCursorAt(YPoint) const { return {GetItemCount() ? YStdCursor::Link : YStdCursor::No}; }

// Measuring and painting.

int YMenu::MeasureArrow() const {
    const YBitmap* arrow = GetStyle().GetIcon(YStdIcon::Right);
    // One row with a sub-menu is enough to reserve the room in all of them, so that their contents
    // keep the same width.
    const bool hasSubmenus =
        std::ranges::any_of(*GetRows(), [](const auto& row) { return static_cast<YMenuItem&>(*row).GetSubmenu(); });
    return hasSubmenus ? ScaleX(kArrowMargin) + (arrow ? arrow->GetWidth() : 0) : 0;
}

// All rows are as high as the highest one, and stand in as many columns as the screen asks for.
YSize YMenu::MeasureContent() {
    arrowSpace_ = MeasureArrow();
    // The results of the last measuring are reset first, or they would flow into the base
    // measuring and GetRowHeight, and the menu could never shrink.
    rowHeight_ = 0;
    columnCount_ = 1;
    const YSize least = YListBoxT::MeasureContent();
    const YSize border = GetStyle().GetBorder(*this);
    const YSize screen = YSizeOf(GetScreenWorkArea()) - 2 * border;
    const int beside = arrowSpace_ + (itemChecks ? GetCheckBoxSpace() : 0) + 2 * GetContentMargin();

    const auto drawer = GetStyle().GetRenderer().LendDrawer(*this);
    YSize row{1, 1};
    for (int i = 0; i < GetItemCount(); i++)
        row = row.Raised(GetItemAt(i).content->GetSizeForWidth(*drawer, std::max(1, screen.width - beside)));
    row.width += beside + ScaleX(kEndMargin);
    rowHeight_ = std::max(GetRowHeight(), row.height + ScaleY(kRowSpace));

    const auto divideUp = [](int count, int by) { return (count + by - 1) / by; };
    const int most = std::max(1, screen.width / row.width);
    // With 50 rows of 20 on a screen 600 high, 30 fit in a column, so there are two columns of 25
    // lines. The width of the screen limits the columns; beyond that the lines grow higher than
    // the screen.
    columnCount_ = std::clamp(divideUp(GetItemCount(), std::max(1, screen.height / rowHeight_)), 1, most);
    const int lines = divideUp(GetItemCount(), GetColumnCount());
    return YSize{GetColumnCount() * row.width, lines * rowHeight_}.Raised(least);
}

void YMenu::PaintItemContent(YDrawer& drawer, const YContentData& content, const YRect& rect, int index) {
    YRect place = rect;
    // Rows without an arrow give up the room too, in line with what MeasureContent reserved.
    place.right -= arrowSpace_;
    const YBitmap* arrow = GetItemAt(index).GetSubmenu() ? drawer.GetIcon(YStdIcon::Right) : nullptr;
    if (arrow)
        drawer.AlignedBlt({place.right + 1, rect.top, rect.right, rect.bottom}, *arrow, arrow->GetBounds(),
                          YPictureFlags::Middle, static_cast<uint8_t>(drawer.GetStateMetric()));
    content.Paint(drawer, place);
}

void YMenu::LoadFromXml(const YXMLItem& item) {
    YListBoxT::LoadFromXml(item);
    for (const auto& element : item.GetSubItems()) {
        if (element->GetName() != u"item")
            continue;
        const YString* icon = element->FindAttribute(u"icon");
        YMenuItem& row =
            Add(element->GetAttribute(u"text"), icon ? std::optional(YEnumParse<YStdIcon>(*icon)) : std::nullopt,
                static_cast<int>(element->GetAttributeInt(u"id")));
        // Items inside an item make it a sub-menu, loaded by this same method, so the depth
        // follows the document. The row takes over the ownership of the new menu.
        if (!element->HasSubItem(u"item"))
            continue;
        auto submenu = std::make_unique<YMenu>();
        submenu->LoadFromXml(*element);
        row.SetSubmenu(std::move(submenu));
    }
}
