/*
 * Keeps the focus in two forms: the window record names the focused control, and focusChild_ links
 * lead to it from the root, which is the way keys are routed. SetFocus changes both before it
 * sends events. The Tab ring is a doubly linked list through the whole tree, which RebuildTabOrder
 * must link before focus can walk.
 */
#include "controls/YControl.h"
#include "controls/YWindowRecord.h"

// Which control gets the keys, and the ring in which Tab walks.

void YControl::SetFocus() {
    const YWindowWriter lock(*this);
    if (!parent_)
        ActivateWindow();
    YWindowRecord& window = GetWindowRecord();
    if (window.focused == this || !CanTakeFocus())
        return;
    // The new state is complete before the first event, so handlers already see the new focus.
    YControl* const before = std::exchange(window.focused, this);
    focusChild_ = nullptr;
    for (YControl* control = this; control->parent_; control = control->parent_)
        control->parent_->focusChild_ = control;
    if (before)
        before->SendSystemEvent({.kind = YSystemEvent::Kind::FocusLost});
    SendSystemEvent({.kind = YSystemEvent::Kind::FocusGot});
    // Stops as soon as a handler has moved the focus elsewhere.
    for (YControl* control = parent_; control && window.focused == this; control = control->parent_)
        control->OnFocusEntered(*this);
}

void YControl::FocusNext() {
    const YWindowWriter lock(*this);
    if (YControl* next = GetNextFocusable())
        next->SetFocus();
}

void YControl::FocusPrevious() {
    const YWindowWriter lock(*this);
    if (YControl* previous = GetPreviousFocusable())
        previous->SetFocus();
}

bool YControl::HasFocus() const {
    const YWindowReader lock(*this);
    return GetWindowRecord().focused == this;
}

bool YControl::ContainsFocus() const {
    const YWindowReader lock(*this);
    const YControl* focused = GetWindowRecord().focused;
    return focused && focused->IsIn(*this);
}

bool YControl::CanTakeFocus() const {
    const YWindowReader lock(*this);
    // In a window not shown yet nothing is showing, but a control may still be given the focus
    // beforehand.
    return options.tabStop && options.acceptsInput && IsEnabled() && (IsShowing() || !topLevel_->isVisible_);
}

YControl* YControl::GetNextFocusable() {
    const YWindowReader lock(*this);
    // Comes back to this control if no other can take the focus, and gives null if the ring isn't
    // linked.
    YControl* control = nextInRing_;
    while (control && control != this && !control->CanTakeFocus())
        control = control->nextInRing_;
    return control;
}

YControl* YControl::GetPreviousFocusable() {
    const YWindowReader lock(*this);
    YControl* control = previousInRing_;
    while (control && control != this && !control->CanTakeFocus())
        control = control->previousInRing_;
    return control;
}

bool YControl::LeavesKeysToHost() const {
    const YWindowReader lock(*this);
    return GetWindowRecord().isEmbedded && GetWindowRecord().isClicked;
}

void YControl::RebuildTabOrder() {
    const YWindowWriter lock(*this);
    YControl& last = LinkTabRing(*this);
    last.nextInRing_ = this;
    previousInRing_ = &last;
}

// Links parents before their children and returns the last one linked. A with children B and C
// gives A, B, C, and RebuildTabOrder closes the ring from C to A.
YControl& YControl::LinkTabRing(YControl& previous) {
    previousInRing_ = &previous;
    previous.nextInRing_ = this;
    YControl* last = this;
    for (const auto& child : children_)
        last = &child->LinkTabRing(*last);
    return *last;
}
