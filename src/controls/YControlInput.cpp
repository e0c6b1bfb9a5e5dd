/*
 * Leads an event from the root down to a control and offers what stays unhandled to shortcuts and
 * fallback handlers on the way back. SendSystemEvent picks the route: mouse events follow the
 * captured child or the one under the point, keys follow focusChild_. Process then wraps
 * ProcessSystemEvent, with focus, capture and pressed buttons updated before it and releases and
 * clicks after it. Hover and capture are chains of child links from the root, which must agree
 * with isHovered_ and pressed_. Calls to the system need a native window and are skipped without
 * one.
 */
#include "controls/YControl.h"
#include "controls/YWindowRecord.h"
#include "platform/window/Keys.h"
#include "style/YStyle.h"
#include "windows/YWindows.h"

// The way of events through the tree, and what it keeps up to date: hover, capture, pointer shape, timers.

namespace {

using Kind = YSystemEvent::Kind;

// Null for a window that isn't native, which callers take as nothing to do.
YWindowSystem* FindSystem(const YControl& control) {
    return control.GetWindowRecord().isNative ? &YWindows::Get()->GetSystem() : nullptr;
}

}  // namespace

bool YControl::ForwardSystemEvent(YControl& target, YSystemEvent event) {
    // Mouse points count from the window's corner, so they are moved by the distance between the
    // windows. With windows at x 100 and 130, a point at 50 becomes 20.
    if (event.IsMouse())
        event.point = event.point + topLevel_->position_ - target.topLevel_->position_;
    return target.SendSystemEvent(event);
}

bool YControl::SendSystemEvent(const YSystemEvent& event) {
    bool handled = event.IsMouse() ? RouteMouse(event) : event.IsKey() ? RouteKey(event) : Process(event);
    if (handled)
        return true;

    // Runs at each level as the call returns, so the shortcuts of the focused control come before
    // those of its parents. The preview in RouteKey went the other way.
    if (event.kind == Kind::KeyDown || event.kind == Kind::KeyUp)
        handled = FireKeyboardShortcut(event, false);
    if (!parent_) {
        // A handler may end other ones.
        const std::vector<YControl*> handlers = window_->fallbackHandlers;
        // Walks the copy but asks the live list, so a handler that was taken out meanwhile isn't
        // called.
        for (size_t i = 0; i < handlers.size() && !handled; i++)
            if (std::ranges::count(window_->fallbackHandlers, handlers[i]))
                handled = handlers[i]->ProcessUnhandledEvent(event);
        if (!handled && event.kind == Kind::KeyDown && event.key == native::kF1 && window_->options.opensHelpByF1)
            handled = FindDeepestChildAt(event.point).ShowHelp(YHelpRequest::Key);
    }
    // Otherwise the window could be moved by every label in it.
    return handled || (event.IsPress() && !options.letsPressesThrough && GetWindowOptions().movesByDragArea);
}

bool YControl::RouteMouse(const YSystemEvent& event) {
    YControl* child = ChildAt(event.point);
    // A disabled child counts as none, so this control processes the event itself.
    if (child && (!child->IsEnabled() || !child->options.acceptsInput))
        child = nullptr;
    // Relies on the order of the enumerators: kinds after MouseWheel leave the hover as it is.
    if (event.kind <= Kind::MouseWheel)
        UpdateHover(event.point, child);
    if (PreviewSystemEvent(child, event))
        return true;
    // While a child has the capture, the point no longer matters: a drag goes on outside its
    // rectangle.
    if (captureChild_)
        return captureChild_->SendSystemEvent(event);
    // If this control holds the capture itself, its children don't get the event even when the
    // pointer is over them.
    const bool goesDown = child && child->IsShowing() && !HasCapture();
    // A control that knows no double click hears a second press, before its parents take the click for theirs.
    if (goesDown &&
        (child->SendSystemEvent(event) || (event.IsDoubleClick() && child->SendSystemEvent(event.AsPress()))))
        return true;
    // A release counts just where its press was noted. One that began elsewhere is not processed
    // and comes back unhandled.
    const bool handled = (!event.IsRelease() || IsPressed(event.GetButton())) && Process(event);
    // The control where the way down ends sets the pointer, so parents don't overwrite it as the
    // call returns.
    if (!goesDown)
        SetPointerShapeAt(event.point - windowPosition_);
    return handled;
}

// What was hidden or disabled while it had the focus only hears the end of what a key began there.
bool YControl::RouteKey(const YSystemEvent& event) {
    // Parents see a key before the focused control and can keep it from going further down.
    if (PreviewSystemEvent(focusChild_, event))
        return true;
    if (!focusChild_ || !GetWindowRecord().focused)
        return Process(event);
    if (focusChild_->IsEnabled() && focusChild_->IsShowing())
        return focusChild_->SendSystemEvent(event);
    // The answer is dropped on purpose: this control processes the release as well.
    if (event.kind == Kind::KeyUp)
        focusChild_->SendSystemEvent(event);
    return Process(event);
}

bool YControl::Process(const YSystemEvent& event) {
    BeforeProcessing(event);
    const bool handled = ProcessSystemEvent(event);
    if (!event.IsKey())  // a key may have ended the window, and this control with it
        AfterProcessing(event);
    return handled;
}

void YControl::BeforeProcessing(const YSystemEvent& event) {
    const YWindowWriter lock(*this);
    // The focus moves before the handler runs, so the handler finds it here if this control can
    // take it.
    if (event.IsPress())
        SetFocus();
    if (event.IsPress() || event.IsDoubleClick()) {
        // With the capture, the release arrives here even if the pointer has left by then. A
        // double click counts as a press, since a release follows it too.
        CaptureMouse();
        pressed_[static_cast<int>(event.GetButton())] = true;
        GetWindowRecord().isClicked = true;
    }
    switch (event.kind) {
        case Kind::KeyDown:
            // Tab ends the state that a click began, in which LeavesKeysToHost can be true for an
            // embedded window.
            if (event.key == native::kTab)
                GetWindowRecord().isClicked = false;
            break;
        case Kind::FocusGot:
        case Kind::FocusLost:
            if (!options.leavesFeedbackToParent)
                Invalidate();
            break;
        case Kind::Activation:
            GetWindowRecord().isActive = event.active;
            if (event.active)
                UpdatePointerShape();
            break;
        default:
            if (event.IsPress() || event.IsDoubleClick() || event.kind == Kind::MouseEnter)
                ShowFeedback();
            break;
    }
}

void YControl::AfterProcessing(const YSystemEvent& event) {
    const YWindowWriter lock(*this);
    if (event.kind == Kind::MouseLeave) {
        // After leaving, no press counts as begun here, so RouteMouse ignores a later release.
        pressed_ = {};
        ShowFeedback();
    }
    if (event.IsRelease()) {
        pressed_[static_cast<int>(event.GetButton())] = false;
        // With left and right both down, releasing left leaves right noted as pressed, and the
        // capture stays until that is released too.
        if (!std::ranges::count(pressed_, true))  // else another button still drags
            ReleaseMouse();
        ShowFeedback();
    }
    if (!event.IsRelease() && !event.IsDoubleClick())
        return;
    // Index of the handler list, counted from LeftUp as 0. The release and double click kinds must
    // follow LeftUp in the same order as mouseClicks_.
    const int click = static_cast<int>(event.kind) - static_cast<int>(Kind::LeftUp);
    const auto& handlers = mouseClicks_[click];
    // The event's point is relative to the window and the content rectangle to the control, so the
    // point is moved first. Releases outside the content are no clicks.
    if (handlers && GetContentRect().Contains(event.point - windowPosition_))
        handlers->Post(YGlobalEventProcessor(), {{.sender = this}, event.point.x, event.point.y});
}

void YControl::ShowFeedback() {
    if (options.showsHover && !options.leavesFeedbackToParent)
        Invalidate();
}

bool YControl::PreviewSystemEvent(YControl*, const YSystemEvent& event) {
    switch (event.kind) {
        case Kind::LeftUp:
        case Kind::MouseMove:
            // The root alone handles window drags, and takes the event from its children while one
            // is going on.
            if (parent_ || !(event.kind == Kind::LeftUp ? EndWindowDrag(event.point) : TrackWindowDrag(event.point)))
                return false;
            YControl::ProcessSystemEvent(event);
            return true;
        case Kind::KeyDown:
        case Kind::KeyUp:
            // Done for the release as well as the press, so that the pointer can follow a key that
            // is held.
            UpdatePointerShape();
            return FireKeyboardShortcut(event, true);
        default:
            return false;
    }
}

// A press of the key calls the handler later; its release only belongs to it.
bool YControl::FireKeyboardShortcut(const YSystemEvent& event, bool preview) {
    const YOnKeyboardShortcutParams pressed{{.sender = this}, event.key,     event.modifiers.bits,
                                            event.point.x,    event.point.y, preview};
    return event.kind == Kind::KeyDown ? onKeyboardShortcut.Post(YGlobalEventProcessor(), pressed)
                                       : onKeyboardShortcut.HasHandlers(pressed);
}

bool YControl::ProcessSystemEvent(const YSystemEvent& event) {
    if (event.kind == Kind::Activation && !event.active) {
        const YWindowRecord& window = GetWindowRecord();
        // A dialog that closes when inactive stays open while FindShownDialog finds one.
        if (!parent_ && window.IsDialog() && window.options.closesWhenInactive && !FindShownDialog())
            CloseWindow(2);
        return false;
    }
    if (event.kind != Kind::KeyDown && event.kind != Kind::KeyUp)
        return false;
    const bool isDown = event.kind == Kind::KeyDown;
    switch (event.key) {
        // Arrows don't go on to the host: in Audacity 4 they lead to a button of its own, which the next Space presses.
        case native::kTab:
        case native::kRight:
        case native::kDown:
        case native::kLeft:
        case native::kUp:
            // Tab goes back with Shift, while left and up go back without it.
            if (isDown && (event.key == native::kTab ? event.modifiers.Shift()
                                                     : event.key == native::kLeft || event.key == native::kUp))
                FocusPrevious();
            else if (isDown)
                FocusNext();
            // The release counts as handled too, although it moves nothing, so it doesn't travel
            // on alone.
            return true;
        case native::kEscape:
            if (!GetWindowOptions().closesOnEscape)
                return false;
            // Closes on the press, and QueryClose may refuse. The key counts as handled even then.
            if (isDown && topLevel_->QueryClose())
                topLevel_->CloseAll();
            return true;
        default:
            return false;
    }
}

void YControl::AddFallbackHandler() {
    const YWindowWriter lock(*this);
    GetWindowRecord().fallbackHandlers.push_back(this);
}

// Besides the bold font, a default control is entered as a fallback handler and so is offered
// events that no one else has handled. Earlier entries are asked first.
void YControl::MakeDefault() {
    const YWindowWriter lock(*this);
    isDefault_ = true;
    SetFont(YStdFont::Bold);
    AddFallbackHandler();
}

void YControl::UpdateHover(YPoint point, YControl* child) {
    const YWindowWriter lock(*this);
    // Hover stands still during a capture or a window drag, or other controls would light up under
    // the pointer.
    if (captureChild_ || GetWindowRecord().drag != YWindowRecord::Drag::None || HasCapture())
        return;
    // RouteMouse passes null for a disabled child as well, so the search is repeated here and that
    // child still becomes the hover child.
    SetHoverChild(child ? child : ChildAt(point));
    if (!isHovered_)
        OnMouseEnter();
}

void YControl::SetHoverChild(YControl* child) {
    const YWindowWriter lock(*this);
    if (child == hoverChild_)
        return;
    // The old child must leave first: its OnMouseLeave clears this link, and would wipe the new
    // one if that were already set.
    if (hoverChild_)
        hoverChild_->OnMouseLeave();
    hoverChild_ = child;
}

// The event about the pointer that goes to this control alone.
void YControl::SendHoverEvent(Kind kind) {
    YSystemEvent event{.kind = kind};
    event.point = GetPointerInWindow();
    event.modifiers = GetKeyboardModifiers();
    Process(event);
}

void YControl::OnMouseEnter() {
    const YWindowWriter lock(*this);
    isHovered_ = true;
    if (parent_)
        parent_->hoverChild_ = this;
    SendHoverEvent(Kind::MouseEnter);
    // The system is asked at the root, as it tells of the pointer leaving the window, not a
    // control.
    if (YWindowSystem* system = parent_ ? nullptr : FindSystem(*this))
        system->TrackMouseLeave(*this);
}

void YControl::OnMouseLeave() {
    const YWindowWriter lock(*this);
    // Children leave before their parent, so MouseLeave events come from the innermost outwards.
    SetHoverChild(nullptr);
    isHovered_ = false;
    captureChild_ = nullptr;
    if (parent_)
        parent_->hoverChild_ = nullptr;
    SendHoverEvent(Kind::MouseLeave);
}

void YControl::ClearHover() {
    const YWindowWriter lock(*this);
    if (captureChild_)
        captureChild_->ClearHover();
    captureChild_ = nullptr;
    // Cuts the chain of hovered controls without telling those below; this control alone gets the
    // MouseLeave that follows.
    for (YControl* control = this; control;) {
        control->isHovered_ = false;
        control = std::exchange(control->hoverChild_, nullptr);
    }
    SendHoverEvent(Kind::MouseLeave);
    if (!FindSystem(*this))
        return;
    // Builds the chain again from where the pointer is now. UpdateHover sets hoverChild_, which
    // the loop then takes as its next step.
    const YPoint pointer = GetPointerInWindow();
    for (YControl* control = this; control; control = control->hoverChild_)  // all are to hear when it leaves them
        control->UpdateHover(pointer, nullptr);
}

void YControl::CaptureMouse() {
    const YWindowWriter lock(*this);
    // Without a captured child of its own, this control is the end of the chain, which is what
    // HasCapture tests.
    captureChild_ = nullptr;
    if (parent_)
        parent_->CaptureChild(*this);
    else if (YWindowSystem* system = FindSystem(*this))
        system->SetMouseCapture(*this, true);
}

// Links the way from the root to the capturing control, one level per call. The root then captures
// the mouse for the window.
void YControl::CaptureChild(YControl& child) {
    captureChild_ = &child;
    SetHoverChild(&child);
    if (parent_)
        parent_->CaptureChild(*this);
    else if (YWindowSystem* system = FindSystem(*this))
        system->SetMouseCapture(*this, true);
}

void YControl::ReleaseMouse() {
    const YWindowWriter lock(*this);
    // Clears the links above this control, so the next mouse event is routed by its point again.
    for (YControl* control = parent_; control; control = control->parent_)
        control->captureChild_ = nullptr;
    if (YWindowSystem* system = FindSystem(*this))
        system->SetMouseCapture(*topLevel_, false);
}

bool YControl::HasCapture() const {
    const YWindowReader lock(*this);
    // False for the root, which has no parent to hold a link to it.
    return parent_ && parent_->captureChild_ == this && !captureChild_;
}

YPointerShape YControl::GetCursorAt(YPoint point) const {
    const YWindowReader lock(*this);
    // The point is relative to this control, so the offset turns it into one of the parent.
    if (parent_ && options.leavesFeedbackToParent)
        return parent_->GetCursorAt(point + GetOffset());
    if (parent_)
        return {};
    const YDragEdges edges = HitTestBorder(point);
    // Two edges at once mean a corner: left and top give Size, left alone gives ArrowLR.
    const bool isX = edges.left || edges.right, isY = edges.top || edges.bottom;
    return {isX && isY ? YStdCursor::Size : isX ? YStdCursor::ArrowLR : isY ? YStdCursor::ArrowUD : YStdCursor::Arrow};
}

void YControl::SetPointerShapeAt(YPoint point) {
    const YWindowReader lock(*this);
    YWindowSystem* system = FindSystem(*this);
    if (!system)
        return;
    YPointerShape shape;
    // A forced pointer wins even in an inactive window. Without one, an inactive window gets the
    // default shape, not that of the control.
    if (const auto forced = YWindows::Get()->GetForcedPointer())
        shape.shape = *forced;
    else if (GetWindowRecord().isActive)
        shape = GetCursorAt(point);
    if (const YCursor* cursor = shape.own ? shape.own : GetStyle().GetCursor(shape.shape))
        system->SetCursor(*topLevel_, *cursor);
}

void YControl::UpdatePointerShape() {
    const YWindowReader lock(*this);
    if (!FindSystem(*this))
        return;
    const YPoint point = GetPointerInWindow();
    // Outside the window's shape the pointer is left alone.
    if (!HitTestShape(point))
        return;
    YControl& deepest = FindDeepestChildAt(point);
    deepest.SetPointerShapeAt(point - deepest.windowPosition_);
}

YPoint YControl::GetPointerInWindow() const {
    const YWindowSystem* system = FindSystem(*this);
    return system ? system->GetCursorPositionInWindow(*topLevel_) : YPoint{};
}

YPoint YControl::GetPointerPosition() const { return GetPointerInWindow() - windowPosition_; }

bool YControl::SetPointerPosition(YPoint point) {
    YWindowSystem* system = FindSystem(*this);
    return system && !YWindows::Get()->tabletMode && system->SetCursorPosition(*topLevel_, point + windowPosition_);
}

void YControl::PreventDoubleClick() {
    if (YWindowSystem* system = FindSystem(*this))
        system->PreventDoubleClick();
}

YModifiers YControl::GetKeyboardModifiers() const {
    const YWindowSystem* system = FindSystem(*this);
    return system ? system->GetModifierState() : YModifiers{};
}

// A native window is asked where it stands now; for others the stored position counts.
YPoint YControl::GetScreenOrigin() const {
    const YWindowSystem* system = FindSystem(*this);
    return windowPosition_ + (system ? system->GetRect(*topLevel_).TopLeft() : topLevel_->position_);
}

// Zero or less marks the timer as stopped, which is how KillTimer ends it.
void YControl::SetTimer(int milliseconds) {
    const YWindowWriter lock(*this);
    hasTimer_ = milliseconds > 0;
    if (YWindowSystem* system = FindSystem(*this))
        system->SetTimer(*this, milliseconds);
}

void YControl::KillTimer() {
    if (hasTimer_)
        SetTimer(0);
}

// The default passes the files up until an override takes them; the root answers false.
bool YControl::DropFiles(std::span<const YString> files) { return parent_ && parent_->DropFiles(files); }

bool YControl::DropFilesAtPointer(std::span<const YString> files) {
    if (IsBlocked())
        return false;
    YControl* control = &FindDeepestChildAt(GetPointerInWindow());
    // Looks for the nearest control upwards that accepts files, so a drop on a label can reach the
    // panel around it.
    while (control && !control->options.acceptsFiles)
        control = control->parent_;
    return control && control->DropFiles(files);
}

// A control hears of it before its children. An invisible child is left out together with what
// lies below it.
void YControl::NotifyHidden() {
    const YWindowWriter lock(*this);
    GetStyle().GetRenderer().ReleaseControl(*this);
    Process({.kind = Kind::Hidden});
    for (const auto& child : children_)
        if (child->isVisible_)
            child->NotifyHidden();
}
