#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace native {

using WindowId = std::uint64_t;  // 0 = none; a number is never used again
using CursorId = std::uint64_t;  // 0 = the arrow of the system

struct Point {
    int x = 0, y = 0;

    bool operator==(const Point&) const = default;
};

// Right and bottom lie just outside.
struct Rect {
    int left = 0, top = 0, right = 0, bottom = 0;

    int Width() const { return right - left; }
    int Height() const { return bottom - top; }
    bool IsEmpty() const { return right <= left || bottom <= top; }
    bool Contains(Point point) const {
        return point.x >= left && point.x < right && point.y >= top && point.y < bottom;
    }
    Rect Moved(int x, int y) const { return {left + x, top + y, right + x, bottom + y}; }
    Rect Common(const Rect& other) const {
        const Rect common{std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
                          std::min(bottom, other.bottom)};
        return common.IsEmpty() ? Rect{} : common;
    }
    Rect Around(const Rect& other) const {  // the smallest one that holds both
        if (IsEmpty() || other.IsEmpty())
            return IsEmpty() ? other : *this;
        return {std::min(left, other.left), std::min(top, other.top), std::max(right, other.right),
                std::max(bottom, other.bottom)};
    }

    bool operator==(const Rect&) const = default;
};

// A monitor, and what bars and docks leave of it.
struct Screen {
    Rect bounds;
    Rect workArea;
};

// Bits of Message::modifiers.
enum Modifier : std::uint8_t {
    kLeftButton = 1,
    kMiddleButton = 2,
    kRightButton = 4,
    kControl = 0x10,
    kAlt = 0x20,
    kShift = 0x40,
};

enum class Button { Left, Middle, Right };

// Messages marked "sent" reach the procedure inside the call that causes them; all others wait in the queue.
enum class Kind {
    Size,       // sent; rect: the window on the screen, its size is new
    Sizing,     // sent; the user proposes rect, and the procedure may correct it
    FocusGot,   // sent
    FocusLost,  // sent; other: our window that gets the focus, or 0
    Paint,      // rect: what must be shown again, in the window's coordinates
    Close,      // the user or the window manager wants the window closed
    KeyDown,    // key; answer 0 when nobody wants the key, then the host gets it
    KeyUp,      // key
    Character,  // character: one UTF-16 unit; answer as for KeyDown
    Timer,      // tag: the key of the timer
    MouseMove,
    MouseDown,    // button
    MouseUp,      // button
    MouseDouble,  // button; comes in place of the second MouseDown
    Wheel,        // wheel
    MouseLeave,   // once after each TrackLeave
    CaptureLost,  // sent
    DropFiles,    // files
    Wake,         // window 0; somebody called Wake
    User,         // tag, code: whatever the sender agreed with the receiver
};

struct Message {
    WindowId window = 0;
    Kind kind = Kind::User;
    int x = 0, y = 0;  // the pointer, in the window's coordinates
    Button button = Button::Left;
    std::uint8_t modifiers = 0;
    int key = 0;  // one of Keys.h
    char16_t character = 0;
    int wheel = 0;                // 120 for a notch, positive away from the user
    bool beganElsewhere = false;  // MouseDown: the second of two quick clicks, and another window has heard the first
    WindowId other = 0;
    Rect rect;
    void* tag = nullptr;
    int code = 0;
    std::vector<std::string> files;  // absolute paths as the file system has them
    std::uint64_t press = 0;         // the key stroke behind a key message, for the layer itself
};

// Answers other than 0 mean "handled".
using Procedure = std::function<std::intptr_t(Message&)>;

}  // namespace native
