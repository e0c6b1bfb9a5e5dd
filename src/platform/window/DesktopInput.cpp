/*
 * Turns what the backend reads into messages for the windows, one at a time. Raw inputs gather in
 * raw_; NextInput takes the oldest one it may, and Translate either fills a message from it or
 * deals with it on the spot, as with focus, placing and exposure. The text of a key waits in
 * characters_ and goes out before any further raw input. Once a key or character has been
 * dispatched, KeyAnswered decides whether the host gets it. Procedures that run on the way may
 * destroy windows, so those are looked up again by id.
 */
#include "platform/window/Desktop.h"

#include <cstdlib>
#include <utility>

#include "platform/window/Keys.h"

namespace native {

namespace {

constexpr int kDoubleClickMs = 500, kDoubleClickPixels = 4;

// The kinds listed end in Translate without a message; a new kind counts as making one until it is
// listed here. Take and IsOfUser both build on this answer.
bool MakesMessage(const Input& input) {
    switch (input.kind) {
        case Input::Kind::FocusIn:
        case Input::Kind::FocusOut:
        case Input::Kind::Placed:
        case Input::Kind::Exposed:
        case Input::Kind::Minimised:
        case Input::Kind::Restored:
        case Input::Kind::HostGone:
            return false;
        default:
            return true;
    }
}

// Input of the user's, which waits while a text is on its way from the clipboard.
bool IsOfUser(const Input& input) {
    return MakesMessage(input) || input.kind == Input::Kind::FocusIn || input.kind == Input::Kind::FocusOut;
}

}  // namespace

void Desktop::PressedOutside() {
    isUserElsewhere_ = !backend_->CanControlPointer();
    // Collects the ids first, since the procedures called below may change windows_. The focused
    // popup is left to MoveFocus; the others hear of it from the last to the first, and Dispatch
    // ignores one that is gone by then.
    std::vector<WindowId> popups;
    for (const auto& [id, window] : windows_)
        if (window.popup)
            popups.push_back(id);
    if (std::erase(popups, focus_))
        MoveFocus(0);
    for (auto popup = popups.rbegin(); popup != popups.rend(); ++popup)
        Send({.window = *popup, .kind = Kind::FocusLost});
}

void Desktop::ReadInput() {
    backend_->Read([this](Input input) { Take(std::move(input)); });
}

// Moves between two other messages become one.
void Desktop::Take(Input input) {
    if (input.kind == Input::Kind::Move) {
        // Looks past inputs that make no message: Move, Exposed, Move becomes Exposed, Move. A
        // Press between the two keeps both, so the press still follows the move that led to it.
        const auto before = std::find_if(raw_.rbegin(), raw_.rend(), MakesMessage);
        if (before != raw_.rend() && before->kind == input.kind && before->window == input.window)
            raw_.erase(std::next(before).base());
    }
    raw_.push_back(std::move(input));
}

bool Desktop::NextInput(Message& message) {
    if (!characters_.empty()) {
        message = std::move(characters_.front());
        characters_.pop_front();
        return true;
    }
    const bool isPasting = !clipboardRequest_.expired();
    // Input held back during a paste can keep raw_ filled, so the backend is read regardless;
    // otherwise an exposure that comes meanwhile would not be seen here.
    if (raw_.empty() || isPasting)
        ReadInput();
    const auto mayGoOn = [=](const Input& input) { return !isPasting || !IsOfUser(input); };
    // Searches from the front each time, because the erase, and procedures run by Translate, can
    // invalidate an iterator into raw_.
    for (auto next = raw_.begin(); (next = std::ranges::find_if(raw_, mayGoOn)) != raw_.end();) {
        // Taken out before it is translated: the FocusOut case expects the input that follows it
        // at raw_.front().
        Input input = std::move(*next);
        raw_.erase(next);
        if (Translate(input, message))
            return true;
    }
    return false;
}

// Answers false when the input makes no message that waits in the queue.
bool Desktop::Translate(Input& input, Message& message) {
    // Input can outlast its window and is then dropped.
    Window* found = Find(input.window);
    if (!found)
        return false;
    message = {.window = input.window, .modifiers = input.modifiers};
    switch (input.kind) {
        case Input::Kind::Move:
        case Input::Kind::Press:
        case Input::Kind::Release:
        case Input::Kind::Wheel:
            return TranslatePointer(input, message);
        case Input::Kind::KeyPress:
        case Input::Kind::KeyRelease:
            return TranslateKey(input, message);
        case Input::Kind::Leave:
            message.kind = Kind::MouseLeave;
            // The capture is tested first, so a leave during it does not use up trackLeave.
            // Otherwise each request is good for one MouseLeave.
            return capture_ != input.window && std::exchange(found->trackLeave, false);
        case Input::Kind::FocusIn:
            isUserElsewhere_ = false;
            if (!HasPopupFocus())  // the window below a popup keeps the real focus
                MoveFocus(input.window);
            return false;
        // Example without popups: window 3 loses the focus to window 5 and both inputs are queued.
        // This one is passed over, focus_ stays 3, and the FocusIn calls MoveFocus(5) without a
        // step through 0.
        case Input::Kind::FocusOut:
            // When the focus only moves among our windows, the loser must hear who has it now.
            if (!raw_.empty() && raw_.front().kind == Input::Kind::FocusIn)
                return false;
            isUserElsewhere_ = isUserElsewhere_ || HasPopupFocus();
            if (input.window == focus_ || HasPopupFocus())
                MoveFocus(0);
            return false;
        case Input::Kind::Placed:
            Placed(input);
            return false;
        case Input::Kind::Exposed:
            Invalidate(input.window, input.rect);
            return false;
        case Input::Kind::Minimised:
            found->minimised = true;
            DropPointerAndFocus(input.window);
            return false;
        case Input::Kind::Restored:
            found->minimised = false;
            Invalidate(input.window);
            return false;
        case Input::Kind::CloseAsked:
            message.kind = Kind::Close;
            return true;
        case Input::Kind::Dropped:
            message.kind = Kind::DropFiles;
            message.x = input.pointer.x - input.origin.x;
            message.y = input.pointer.y - input.origin.y;
            message.files = std::move(input.files);
            return true;
        case Input::Kind::HostGone:
            // Asked while host is still set; only then is the window cut loose from it.
            found->rect = found->RectInHost();
            found->host = 0;
            found->visible = found->popup = false;
            DropPointerAndFocus(input.window);
            return false;
    }
    return false;
}

bool Desktop::TranslatePointer(Input& input, Message& message) {
    // Translate has just found this window, so the pointer is not null.
    const Window& reported = *Find(input.window);
    if (!capture_ && !reported.visible)
        return false;
    // Pointer (350, 120) with origin (100, 80) gives (250, 40), which lies outside a window of 200
    // by 100.
    const Point local{input.pointer.x - input.origin.x, input.pointer.y - input.origin.y};
    const bool isOutside = !Rect{0, 0, reported.rect.Width(), reported.rect.Height()}.Contains(local);
    // With a grab and no capture, such a press only tells the popups; no window gets it as a
    // MouseDown.
    if (grab_ && !capture_ && isOutside && input.kind == Input::Kind::Press) {
        PressedOutside();
        return false;
    }
    // The capturing window gets the message in its own coordinates: the pointer at (350, 120)
    // becomes (50, 20) when that window starts at (300, 100).
    if (capture_ && capture_ != input.window) {
        message.window = capture_;
        input.origin = ToScreen(capture_, {});
    }
    message.x = input.pointer.x - input.origin.x;
    message.y = input.pointer.y - input.origin.y;
    message.button = input.button;
    message.wheel = input.wheel;
    switch (input.kind) {
        case Input::Kind::Move:
            message.kind = Kind::MouseMove;
            break;
        case Input::Kind::Release:
            message.kind = Kind::MouseUp;
            break;
        case Input::Kind::Wheel:
            message.kind = Kind::Wheel;
            break;
        default: {
            isUserElsewhere_ = input.isUserElsewhere;
            // To be called once for each press, because it also records it. An answer of 0 gives a
            // plain MouseDown; so does another window, but then beganElsewhere is set.
            const WindowId first = FindFirstClick(input, message.window);
            message.kind = first == message.window ? Kind::MouseDouble : Kind::MouseDown;
            message.beganElsewhere = first && first != message.window;
        }
    }
    return true;
}

// Compares screen positions, not windows, so a pair may span two of them. The limits are
// inclusive: 500 ms and 4 pixels on each axis still make a pair. Presses at 1000, 1300 and 1600 ms
// at one spot give a first, a second and a first again. Answers 0 for a first press, and also when
// the window of the first one is gone.
WindowId Desktop::FindFirstClick(const Input& input, WindowId window) {
    const Press press{window, input.button, input.pointer, input.time};
    const bool isSecond = lastPress_.button == press.button && press.time - lastPress_.time <= kDoubleClickMs &&
                          std::abs(press.pointer.x - lastPress_.pointer.x) <= kDoubleClickPixels &&
                          std::abs(press.pointer.y - lastPress_.pointer.y) <= kDoubleClickPixels;
    const Press first = std::exchange(lastPress_, isSecond ? Press{} : press);  // a third press begins anew
    return isSecond && Find(first.window) ? first.window : 0;
}

// Keys belong to the host while none of our windows has the focus, also those that arrive because the pointer stands
// over an editor. There, only help is asked first.
bool Desktop::TranslateKey(Input& input, Message& message) {
    const bool isPress = input.kind == Input::Kind::KeyPress;
    if (!focus_ && input.key != kF1) {
        if (input.press)
            backend_->PassKeyToHost(input.window, input.press);
        return false;
    }
    message.window = focus_ ? focus_ : input.window;
    message.kind = isPress ? Kind::KeyDown : Kind::KeyUp;
    message.key = input.key;
    message.press = input.press;
    // KeyAnswered turns this back into a screen position to see whether the pointer stands over
    // the window.
    const Point pointer = ToWindow(message.window, input.pointer);
    message.x = pointer.x;
    message.y = pointer.y;
    // One message for each UTF-16 unit, so a character beyond U+FFFF comes as two. They copy the
    // press of the key, by which KeyAnswered matches them, and NextInput hands them out after this
    // message.
    for (char16_t unit : input.text) {
        characters_.push_back(message);
        characters_.back().kind = Kind::Character;
        characters_.back().character = unit;
    }
    return true;
}

// A key that nobody wanted goes to the host, and so does its release. When the key writes something, the last character
// decides.
void Desktop::KeyAnswered(const Message& message, bool handled) {
    // The erase comes first, so the key is forgotten even when its release is handled or the
    // window is gone. A release whose press stayed here is not passed on.
    if (message.kind == Kind::KeyUp) {
        if (keysOfHost_.erase(message.key) && !handled && Find(message.window))
            backend_->PassKeyToHost(message.window, message.press);
        return;
    }
    // Example: an unhandled KeyDown with two characters finds both queued and leaves the matter to
    // them. The first finds the second; that one finds none and goes to the host if it is
    // unhandled too. Once one is handled, the rest lose their press, and Dispatch no longer asks
    // about them.
    bool decidesLater = false;
    for (Message& character : characters_) {
        if (character.press != message.press)
            continue;
        decidesLater = true;
        if (handled)
            character.press = 0;
    }
    if (handled || decidesLater || !Find(message.window))
        return;
    // REAPER removes the effect by these two. Where the pointer stands outside, they may be meant for the host.
    if ((message.key == kDelete || message.key == kBackspace) &&
        GetRect(message.window).Contains(ToScreen(message.window, {message.x, message.y})))
        return;
    // Lets the release follow later. A Delete or Backspace kept back above is not noted, so its
    // release stays here as well.
    keysOfHost_.insert(message.key);
    backend_->PassKeyToHost(message.window, message.press);
}

// False also when focus_ names no window.
bool Desktop::HasPopupFocus() const {
    const Window* focused = Find(focus_);
    return focused && focused->popup;
}

void Desktop::Placed(const Input& input) {
    Window& window = *Find(input.window);
    // Inside a host only the size is taken over, and the rect starts at (0, 0).
    Rect rect = window.host ? Rect{0, 0, input.rect.Width(), input.rect.Height()} : input.rect;
    const bool sizeChanges = rect.Width() != window.rect.Width() || rect.Height() != window.rect.Height();
    // The procedure may alter sizing.rect. A mere move is taken without asking it.
    if (sizeChanges && !window.host) {
        Message sizing{.window = input.window, .kind = Kind::Sizing, .rect = rect};
        Dispatch(sizing);
        // The procedure may have destroyed the window, and the reference above would dangle; it is
        // not used from here on.
        if (!Find(input.window))
            return;
        // An altered rect goes back to the backend, and the same one is recorded below.
        if (sizing.rect != rect)
            backend_->Place(input.window, sizing.rect);
        rect = sizing.rect;
    }
    TakeRect(input.window, rect);
}

}  // namespace native
