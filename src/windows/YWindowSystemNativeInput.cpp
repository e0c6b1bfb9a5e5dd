#include "controls/YControl.h"
#include "controls/YWindowRecord.h"
#include "io/YPath.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

// Native messages become events of the control trees.

namespace {

using Kind = YSystemEvent::Kind;

Kind WithButton(Kind left, native::Button button) {
    const int step = button == native::Button::Left ? 0 : button == native::Button::Right ? 1 : 2;
    return static_cast<Kind>(static_cast<int>(left) + step);
}

Kind GetMouseKind(const native::Message& message) {
    switch (message.kind) {
        case native::Kind::MouseDown:
            return WithButton(Kind::LeftDown, message.button);
        case native::Kind::MouseUp:
            return WithButton(Kind::LeftUp, message.button);
        case native::Kind::MouseDouble:
            return WithButton(Kind::LeftDoubleClick, message.button);
        case native::Kind::Wheel:
            return Kind::MouseWheel;
        default:
            return Kind::MouseMove;
    }
}

}  // namespace

std::intptr_t YWindowSystemNative::Handle(native::Message& message) {
    if (message.kind == native::Kind::Timer && message.tag == this) {  // see WakeAfter
        desktop_->KillTimer(message.window, this);
        return 0;
    }
    if (message.kind == native::Kind::Wake) {
        TakeForeignRequests();
        clipboard_.Continue();
    }
    YControl* window = ControlOf(message.window);
    if (!window)
        return 0;
    YControl* other = message.other ? ControlOf(message.other) : nullptr;
    switch (message.kind) {
        case native::Kind::Size:
            window->ApplyWindowSize({message.rect.Width(), message.rect.Height()});
            return 0;
        case native::Kind::Sizing:
            LimitSize(*window, message.rect);
            return 0;
        case native::Kind::FocusGot:
            if (window->IsBlocked())
                window->ActivateWindow();
            else
                window->SendSystemEvent({.kind = Kind::Activation, .active = true, .other = other});
            return 0;
        case native::Kind::FocusLost:
            LoseFocus(*window, other);
            return 0;
        case native::Kind::Paint:
            Paint(*window, message);
            return 0;
        case native::Kind::Close:
            window->CloseAll();
            return 0;
        case native::Kind::KeyDown:
        case native::Kind::KeyUp:
        case native::Kind::Character:
            return HandleKey(*window, message);
        case native::Kind::Timer:
            static_cast<YControl*>(message.tag)->OnTimer();
            return 0;
        case native::Kind::MouseMove:
        case native::Kind::MouseDown:
        case native::Kind::MouseUp:
        case native::Kind::MouseDouble:
        case native::Kind::Wheel:
            return HandleMouse(*window, message);
        case native::Kind::MouseLeave:
            if (mouseEnabled_)
                window->OnMouseLeave();
            return 0;
        case native::Kind::CaptureLost:
            window->ClearHover();
            return 0;
        case native::Kind::DropFiles: {
            std::vector<YString> files;
            for (const std::string& file : message.files)
                files.push_back(YPathFromBytes(file));
            return window->DropFilesAtPointer(files);
        }
        case native::Kind::Wake:
        case native::Kind::User:
            return 0;
    }
    return 0;
}

std::intptr_t YWindowSystemNative::HandleKey(YControl& window, const native::Message& message) {
    if (!keyboardEnabled_)
        return 1;  // nobody else gets it either
    if (message.kind == native::Kind::KeyDown)
        keyedAt_ = desktop_->ToScreen(message.window, {message.x, message.y});
    const bool isAskedForHelp = !window.GetWindowRecord().isActive;
    if (isAskedForHelp && window.IsBlocked())
        return 0;
    const Kind kind = message.kind == native::Kind::KeyDown ? Kind::KeyDown
                      : message.kind == native::Kind::KeyUp ? Kind::KeyUp
                                                            : Kind::Character;
    return window.SendSystemEvent({.kind = kind,
                                   .point = {message.x, message.y},
                                   .modifiers = {message.modifiers},
                                   .key = message.key,
                                   .character = message.character});
}

// A host that hides its window in the middle of a drag keeps the release. So the drag ends when the pointer comes back
// without the button.
void YWindowSystemNative::FollowButtons(const native::Message& message) {
    const auto bit = static_cast<uint8_t>(1 << static_cast<int>(message.button));
    if (message.kind == native::Kind::MouseDown || message.kind == native::Kind::MouseDouble)
        held_ = {message.window, {message.x, message.y}, static_cast<uint8_t>(held_.buttons | bit)};
    else if (message.kind == native::Kind::MouseUp)
        held_.buttons &= ~bit;
    if (message.kind != native::Kind::MouseMove)
        return;
    for (const native::Button button : {native::Button::Left, native::Button::Middle, native::Button::Right}) {
        const int held = held_.buttons & ~message.modifiers & 1 << static_cast<int>(button);
        held_.buttons &= ~held;
        YControl* window = held ? ControlOf(held_.window) : nullptr;
        if (window)
            window->SendSystemEvent({.kind = WithButton(Kind::LeftUp, button), .point = held_.point});
    }
    if (message.window == held_.window)
        held_.point = {message.x, message.y};
}

// The window below the pointer hears of a move when another one has opened or closed there.
bool YWindowSystemNative::RestsSinceKey(const native::Message& message) {
    const bool rests = keyedAt_ && message.kind == native::Kind::MouseMove && desktop_->Pointer() == *keyedAt_;
    if (!rests)
        keyedAt_.reset();
    return rests;
}

std::intptr_t YWindowSystemNative::HandleMouse(YControl& window, const native::Message& message) {
    FollowButtons(message);
    YSystemEvent event{.kind = GetMouseKind(message),
                       .point = {message.x, message.y},
                       .modifiers = {message.modifiers},
                       .wheel = message.wheel,
                       .rests = RestsSinceKey(message)};
    // The release that ends a drag must arrive whatever happened meanwhile, or the drag would go on for ever.
    const bool endsDrag = event.IsRelease() && desktop_->CaptureWindow() == message.window;
    if (!endsDrag && !TakesMouse(window, event)) {
        window.UpdatePointerShape();
        return 0;
    }
    if (!endsDrag && event.kind != Kind::MouseMove && !windows_->IsClickGuardOver())
        return 1;
    // The first click of a double click has opened a dialog: the second one isn't for what appears under the pointer.
    if (message.beganElsewhere && window.GetWindowRecord().IsDialog() && !window.GetWindowOptions().isMenu)
        return 1;
    // The window may have moved since the message was made.
    if (window.GetWindowRecord().drag != YWindowRecord::Drag::None)
        event.point = GetCursorPositionInWindow(window);
    if (window.SendSystemEvent(event))
        return 1;
    if (!event.IsDoubleClick() || ControlOf(message.window) != &window)
        return 0;
    return window.SendSystemEvent(event.AsPress());
}

// An inactive window only hears presses, which make it active, unless it wants more. In a host it also serves the wheel
// and the pointer above it, and leaves the keys where they are.
bool YWindowSystemNative::TakesMouse(YControl& window, const YSystemEvent& event) {
    if (!mouseEnabled_)
        return false;
    const bool isPressed = event.IsPress() || event.IsDoubleClick();
    if (const YControl* dialog = window.FindBlockingDialog()) {
        if (isPressed && dialog->GetWindowOptions().closesWhenInactive)  // a press beside a menu closes it
            desktop_->Activate(GetNativeWindow(window));
        else if (isPressed)
            window.ActivateWindow();  // which gives the keys back to the dialog
        return false;
    }
    if (window.GetWindowRecord().isActive || window.FindDeepestChildAt(event.point).options.hasPopupOpen)
        return true;
    if (!isPressed && window.GetWindowRecord().isEmbedded)
        return event.kind == Kind::MouseMove || event.kind == Kind::MouseWheel;
    if (!isPressed && (event.rests || !window.GetWindowOptions().hearsMouseInactive))
        return false;
    window.ActivateWindow();
    return true;
}

void YWindowSystemNative::LimitSize(const YControl& window, native::Rect& rect) const {
    const auto [least, most] = GetSizeLimits(window);
    const YSize size = YSize{rect.Width(), rect.Height()}.Limited(most).Raised(least);
    rect.right = rect.left + size.width;
    rect.bottom = rect.top + size.height;
}

void YWindowSystemNative::LoseFocus(YControl& window, YControl* winner) {
    // A dialog that closes when it becomes inactive stays while its user turns to the mixer of the host.
    const YWindowOptions& options = window.GetWindowOptions();
    if (!winner && window.GetWindowRecord().IsDialog() && options.closesWhenInactive && !options.isMenu &&
        YString(desktop_->TitleUnderPointer()).FindNoCase(u"mixer") >= 0)
        return window.ActivateWindow();
    window.SendSystemEvent({.kind = Kind::Activation, .active = false, .other = winner});
}

void YWindowSystemNative::Paint(YControl& window, const native::Message& message) {
    window.PaintWindow(false);
    const YBitmap& image = window.GetWindowRecord().image;
    const native::Rect whole{0, 0, image.GetWidth(), image.GetHeight()};
    const auto* pixels = reinterpret_cast<const uint32_t*>(image.GetPixels().data());
    if (pixels)
        desktop_->Present(message.window, pixels, image.GetWidth(), message.rect.Common(whole));
}
