#include <poll.h>
#include <sys/eventfd.h>

#include <algorithm>
#include <limits>
#include <utility>

#include "platform/window/Keys.h"
#include "platform/window/X11Backend.h"
#include "platform/window/X11Protocol.h"

namespace native {

namespace {

constexpr int kSettlingMs = 250;  // a window manager may still be working at older places of a window, or at its focus
constexpr int kQuickestTurnMs = 100;  // no hand leaves an editor sooner after a press
constexpr int kLongestStandstillMs = 60'000;
constexpr int kGrabRetryMs = 20;
constexpr std::int64_t kNever = std::numeric_limits<std::int64_t>::max();
constexpr int kNotchOfWheel = 120;
constexpr std::uint8_t kButtons = kLeftButton | kMiddleButton | kRightButton;

// All events begin alike, but name their window at different places.
xcb_window_t WindowOf(const xcb_generic_event_t& event) {
    switch (EventType(event)) {
        case XCB_KEY_PRESS:
        case XCB_KEY_RELEASE:
        case XCB_BUTTON_PRESS:
        case XCB_BUTTON_RELEASE:
        case XCB_MOTION_NOTIFY:
        case XCB_ENTER_NOTIFY:
        case XCB_LEAVE_NOTIFY:
            return As<xcb_key_press_event_t>(event).event;
        case XCB_FOCUS_IN:
        case XCB_FOCUS_OUT:
            return As<xcb_focus_in_event_t>(event).event;
        case XCB_EXPOSE:
            return As<xcb_expose_event_t>(event).window;
        case XCB_PROPERTY_NOTIFY:
            return As<xcb_property_notify_event_t>(event).window;
        case XCB_CLIENT_MESSAGE:
            return As<xcb_client_message_event_t>(event).window;
        case XCB_SELECTION_NOTIFY:
            return As<xcb_selection_notify_event_t>(event).requestor;
        case XCB_MAP_NOTIFY:
        case XCB_CONFIGURE_NOTIFY:
        case XCB_REPARENT_NOTIFY:
        case XCB_DESTROY_NOTIFY:
            return As<xcb_destroy_notify_event_t>(event).window;
        default:
            return XCB_NONE;
    }
}

}  // namespace

void X11Backend::Read(const Report& report) {
    pointer_.reset();
    screens_.clear();
    TryGrab();
    do {
        for (;;) {
            // Writing may read events into the connection's own queue, where Wait would not see them. So it comes
            // first.
            Flush();
            const Reply<xcb_generic_event_t> event(xcb_poll_for_event(connection_));
            if (!event)
                break;
            Hear(*event, report);
        }
    } while (CheckPlaces(report));

    std::int64_t next = grabWanted_ && !grabbed_ ? NowMs() + kGrabRetryMs : kNever;
    for (const auto& [id, window] : windows_)
        if (window.checkAt)
            next = std::min(next, window.checkAt);
    readAgainAt_ = next;
}

void X11Backend::Wait(std::int64_t milliseconds) {
    const std::int64_t next = readAgainAt_;
    if (next != kNever) {
        const std::int64_t left = std::max<std::int64_t>(next - NowMs(), 0);
        milliseconds = milliseconds < 0 ? left : std::min(milliseconds, left);
    }
    pollfd inputs[] = {{wakeUp_, POLLIN, 0}, {Descriptor(), POLLIN, 0}};
    const nfds_t count = xcb_connection_has_error(connection_) ? 1 : 2;  // a lost connection is always readable
    poll(inputs, count, static_cast<int>(std::min<std::int64_t>(milliseconds, 1 << 30)));
    eventfd_t wakes;
    eventfd_read(wakeUp_, &wakes);
}

void X11Backend::Wake() { eventfd_write(wakeUp_, 1); }

std::int64_t X11Backend::NowMs() {
    using std::chrono::milliseconds, std::chrono::steady_clock;
    return std::chrono::duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

void X11Backend::Hear(const xcb_generic_event_t& event, const Report& report) {
    if (keyboard_.HearChange(event))
        return;
    const xcb_window_t handle = WindowOf(event);
    const auto id = ids_.find(handle && handle == helpHost_ ? helpEditor_ : handle);
    if (id == ids_.end())
        return;
    Window& window = windows_.at(id->second);
    const Input input{.window = id->second};
    // The numbers of requests wrap round after some weeks with an editor, so none is kept for longer than needed.
    for (std::uint32_t* request : {&warpRequest_, &focusRequest_, &window.mapRequest})
        if (!IsOlder(event, *request))
            *request = 0;
    switch (EventType(event)) {
        case XCB_KEY_PRESS:
        case XCB_KEY_RELEASE:
            return HearKey(As<xcb_key_press_event_t>(event), input, report);
        case XCB_MOTION_NOTIFY:
            if (!IsOlder(event, warpRequest_))
                HearButton(As<xcb_button_press_event_t>(event), input, report);
            return;
        case XCB_BUTTON_PRESS:
        case XCB_BUTTON_RELEASE:
            return HearButton(As<xcb_button_press_event_t>(event), input, report);
        case XCB_ENTER_NOTIFY:
        case XCB_LEAVE_NOTIFY:
            return HearCrossing(As<xcb_enter_notify_event_t>(event), input, report);
        case XCB_FOCUS_IN:
        case XCB_FOCUS_OUT:
            return HearFocus(event, input, report);
        case XCB_EXPOSE:
            return HearExpose(As<xcb_expose_event_t>(event), input, report);
        case XCB_MAP_NOTIFY:
            return AskAgainForFocus();
        case XCB_PROPERTY_NOTIFY:
            if (!IsOlder(event, window.mapRequest))
                HearProperty(As<xcb_property_notify_event_t>(event), window, input, report);
            return;
        case XCB_CLIENT_MESSAGE:
            return HearMessage(As<xcb_client_message_event_t>(event), input, report);
        case XCB_SELECTION_NOTIFY:
            return HearDrop(As<xcb_selection_notify_event_t>(event), input, report);
        case XCB_CONFIGURE_NOTIFY:
            return HearConfigure(As<xcb_configure_notify_event_t>(event), window);
        case XCB_REPARENT_NOTIFY:
            return HearParent(As<xcb_reparent_notify_event_t>(event), window, input, report);
        case XCB_DESTROY_NOTIFY:
            ids_.erase(id);
            window.handle = XCB_NONE;
            return LoseHost(window, input, report);
    }
}

void X11Backend::HearButton(const xcb_button_press_event_t& event, Input input, const Report& report) {
    const int type = event.response_type & 0x7F, button = event.detail;
    input.pointer = {event.root_x, event.root_y};
    input.origin = {event.root_x - event.event_x, event.root_y - event.event_y};
    input.time = event.time;
    input.modifiers = ModifiersOf(event.state);
    input.kind = type == XCB_BUTTON_PRESS     ? Input::Kind::Press
                 : type == XCB_BUTTON_RELEASE ? Input::Kind::Release
                                              : Input::Kind::Move;
    pointer_ = {input.pointer, input.modifiers};
    if (input.kind == Input::Kind::Move) {
        held_ &= input.modifiers;
        return report(input);
    }
    if (button == 4 || button == 5) {
        input.wheel = button == 4 ? kNotchOfWheel : -kNotchOfWheel;
        if (std::exchange(input.kind, Input::Kind::Wheel) == Input::Kind::Press)
            report(input);
        return;
    }
    if (button > 3)
        return;
    input.button = static_cast<Button>(button - 1);
    const auto bit = static_cast<std::uint8_t>(1 << (button - 1));
    input.modifiers = type == XCB_BUTTON_PRESS ? input.modifiers | bit : input.modifiers & ~bit;
    held_ = input.modifiers & kButtons;
    pointer_->modifiers = input.modifiers;
    if (isXwayland_ && type == XCB_BUTTON_PRESS && windows_.at(input.window).host) {
        NotePress(event.time);
        input.isUserElsewhere = !FindFocused() && !TakeFocus(input.window, kQuickestTurnMs);
    }
    report(input);
}

void X11Backend::NotePress(xcb_timestamp_t time) {
    const std::int64_t now = NowMs();
    const auto age = static_cast<std::int32_t>(static_cast<xcb_timestamp_t>(now) - time);
    const bool isOneClock = age > 0 && age < kLongestStandstillMs;  // else the server is on another computer
    pressedAt_ = now - (isOneClock ? age : 0);
    pressTime_ = time;
}

// For the last press: the host may hand the keys on, but not all of them. Answers false when the user has turned
// elsewhere since, which a busy host may let us hear much later.
bool X11Backend::TakeFocus(WindowId id, int patienceMs) {
    if (NowMs() - pressedAt_ > patienceMs) {
        // Refused when the present focus is younger.
        xcb_set_input_focus(connection_, XCB_INPUT_FOCUS_PARENT, Handle(id),
                            pressTime_ + static_cast<xcb_timestamp_t>(patienceMs));
        if (!FindFocused())
            return false;
    }
    GiveFocus(id);
    return true;
}

void X11Backend::HearCrossing(const xcb_enter_notify_event_t& event, Input input, const Report& report) {
    const bool enters = (event.response_type & 0x7F) == XCB_ENTER_NOTIFY;
    hovered_ = enters ? input.window : 0;
    GrabHelp();
    if (event.mode == XCB_NOTIFY_MODE_GRAB || (!enters && event.mode == XCB_NOTIFY_MODE_UNGRAB))
        return;
    input.kind = enters ? Input::Kind::Move : Input::Kind::Leave;
    input.pointer = {event.root_x, event.root_y};
    input.origin = {event.root_x - event.event_x, event.root_y - event.event_y};
    input.time = event.time;
    input.modifiers = ModifiersOf(event.state);
    // When a window grows below a finger, the server leaves out that it presses. The next move tells.
    if (enters && event.mode == XCB_NOTIFY_MODE_NORMAL && held_ & ~input.modifiers)
        return;
    pointer_ = {input.pointer, input.modifiers};
    report(input);
}

void X11Backend::HearKey(const xcb_key_press_event_t& event, Input input, const Report& report) {
    const bool isPress = (event.response_type & 0x7F) == XCB_KEY_PRESS;
    const bool isFromHost = event.response_type & 0x80;  // giving it back would send it in a circle
    input.kind = isPress ? Input::Kind::KeyPress : Input::Kind::KeyRelease;
    input.pointer = isFromHost ? Pointer() : Point{event.root_x, event.root_y};  // hosts leave the place out
    input.time = event.time;
    input.modifiers = ModifiersOf(event.state);
    int& key = keys_[event.detail];
    if (isPress) {
        key = keyboard_.KeyOf(event.detail, event.state);
        input.text = keyboard_.TextOf(event.detail, event.state);
    }
    input.key = key;
    if (!isFromHost)
        input.press = PackKey(event);
    if (!isFromHost && (input.key < kShiftKey || input.key > kAltKey))  // else the next event tells what is held
        pointer_ = {input.pointer, input.modifiers};
    report(input);
}

void X11Backend::HearFocus(const xcb_generic_event_t& event, Input input, const Report& report) {
    const auto& focus = As<xcb_focus_in_event_t>(event);
    const bool got = EventType(event) == XCB_FOCUS_IN;
    GrabHelp();
    if (got && focus_ == input.window)
        focusArrived_ = true;
    const bool isOurGrab = focus.mode == XCB_NOTIFY_MODE_GRAB || focus.mode == XCB_NOTIFY_MODE_UNGRAB;
    const bool followsPointer = focus.detail >= XCB_NOTIFY_DETAIL_POINTER;
    if (isOurGrab || followsPointer || IsOlder(event, focusRequest_))
        return;
    const bool contradicts = got != (focus_ == input.window);
    // On Wayland the desktop gives the focus to the host's window with each click, often after we have heard the press.
    if (isXwayland_ && contradicts && !got && hovered_ == focus_ && TakeFocus(focus_, kSettlingMs))
        return;
    // A window manager gives the focus to each new window, often after the library has chosen another one.
    if (contradicts && NowMs() - focusAskedAt_ < kSettlingMs && FindFocused())
        return AskForFocus();
    // sway gives the focus to the window around the frame each time that we ask for it. Keys come where the pointer is.
    const Window* wanted = FindWanted();
    if (isXwayland_ && !got && focus.detail == XCB_NOTIFY_DETAIL_ANCESTOR && wanted && wanted->framed)
        return;
    input.kind = got ? Input::Kind::FocusIn : Input::Kind::FocusOut;
    report(input);
}

void X11Backend::HearExpose(const xcb_expose_event_t& event, Input input, const Report& report) {
    input.kind = Input::Kind::Exposed;
    input.rect = {event.x, event.y, event.x + event.width, event.y + event.height};
    report(input);
    AskAgainForFocus();
}

X11Backend::Window* X11Backend::FindFocused() {
    const Reply<xcb_get_input_focus_reply_t> focus(
        xcb_get_input_focus_reply(connection_, xcb_get_input_focus(connection_), nullptr));
    return focus ? Find(focus->focus) : nullptr;
}

bool X11Backend::IsFocusOnFreeWindow() {
    const Window* wanted = focusArrived_ ? nullptr : FindWanted();
    const Window* focused = wanted ? wanted : FindFocused();
    return focused && !focused->host;
}

void X11Backend::HearMessage(const xcb_client_message_event_t& event, Input input, const Report& report) {
    const std::uint32_t* data = event.data.data32;
    if (event.type == connection_.Atom("WM_PROTOCOLS")) {
        input.kind = Input::Kind::CloseAsked;
        if (data[0] == connection_.Atom("WM_DELETE_WINDOW"))
            report(input);
    } else if (event.type == connection_.Atom("_XEMBED")) {
        Window& window = windows_.at(input.window);
        // JUCE speaks XEMBED, too, but gives the focus to a part of its window that swallows all keys. Its frame around
        // the editor is one that no window manager may touch.
        window.framed = LookAtHost(window).isFrame;
        window.embedded = !window.framed;
        const bool got = data[1] == kFocusIn;
        const bool lost = data[1] == kFocusOut && !grabbed_;  // the host takes our grab of the keys for a loss
        input.kind = got ? Input::Kind::FocusIn : Input::Kind::FocusOut;
        // The host answers late to a click into the editor, which may have opened a dialog meanwhile.
        if ((got || lost) && !IsFocusOnFreeWindow())
            report(input);
    } else {
        drop_.Hear(event);
    }
}

void X11Backend::HearDrop(const xcb_selection_notify_event_t& event, Input input, const Report& report) {
    input.kind = Input::Kind::Dropped;
    input.pointer = drop_.Place();
    input.origin = Origin(input.window);
    input.files = drop_.Receive(event);
    if (!input.files.empty())
        report(input);
}

void X11Backend::HearParent(const xcb_reparent_notify_event_t& event, Window& window, Input input,
                            const Report& report) {
    if (!window.host || event.parent == window.host)
        return;
    if (event.parent == connection_.Root())  // GTK 2, so Ardour 7, puts it on the desktop before it destroys its own
        return LoseHost(window, input, report);
    window.host = event.parent;
}

void X11Backend::LoseHost(Window& window, Input input, const Report& report) {
    DropHandle(window);
    input.kind = Input::Kind::HostGone;
    report(input);
}

void X11Backend::HearConfigure(const xcb_configure_notify_event_t& event, Window& window) {
    const bool isSynthetic = event.response_type & 0x80;
    const bool hasSize = event.width == static_cast<int>(SizeOf(window.rect.Width())) &&
                         event.height == static_cast<int>(SizeOf(window.rect.Height()));
    const bool hasPlace = isSynthetic && event.x == window.rect.left && event.y == window.rect.top;
    window.checkAt = hasSize && (window.host || hasPlace) ? 0 : std::max(NowMs(), window.placedAt + kSettlingMs);
}

// The window manager tells in which state it shows the window.
void X11Backend::HearProperty(const xcb_property_notify_event_t& event, Window& window, Input input,
                              const Report& report) {
    if (event.atom != connection_.Atom("WM_STATE"))
        return;
    const std::vector<std::uint32_t> state = connection_.GetProperty(window.handle, event.atom).Numbers();
    const bool isMinimised = !state.empty() && state[0] == kIconic;
    if (state.empty() || std::exchange(window.minimised, isMinimised) == isMinimised)
        return;
    input.kind = isMinimised ? Input::Kind::Minimised : Input::Kind::Restored;
    report(input);
}

// Answers true when it asked the server, since other events may have come with the answer.
bool X11Backend::CheckPlaces(const Report& report) {
    const std::int64_t now = NowMs();
    bool asked = false;
    for (auto& [id, window] : windows_) {
        if (!window.checkAt || window.checkAt > now)
            continue;
        window.checkAt = 0;
        asked = true;
        const Reply<xcb_get_geometry_reply_t> size(
            xcb_get_geometry_reply(connection_, xcb_get_geometry(connection_, window.handle), nullptr));
        if (!size)
            continue;
        const Point origin = window.host ? Point{} : Origin(id);
        const Rect rect{origin.x, origin.y, origin.x + size->width, origin.y + size->height};
        if (std::exchange(window.rect, rect) != rect)
            report({.kind = Input::Kind::Placed, .window = id, .rect = rect});
    }
    return asked;
}

bool X11Backend::IsOlder(const xcb_generic_event_t& event, std::uint32_t request) const {
    return request != 0 && static_cast<std::int32_t>(event.full_sequence - request) < 0;
}

}  // namespace native
