#pragma once

#include "graphics/YPoint.h"
#include "platform/window/Message.h"

class YControl;

// The mouse buttons and modifier keys that are down, as native::Modifier bits; shortcuts are stored with them.
struct YModifiers {
    uint8_t bits = 0;

    bool LeftButton() const { return bits & native::kLeftButton; }
    bool MiddleButton() const { return bits & native::kMiddleButton; }
    bool RightButton() const { return bits & native::kRightButton; }
    bool Control() const { return bits & native::kControl; }
    bool Alt() const { return bits & native::kAlt; }
    bool Shift() const { return bits & native::kShift; }
    bool operator==(const YModifiers&) const = default;
};

// Something that the user did, or that happened to a control, on its way through the control tree.
struct YSystemEvent {
    enum class Kind {
        LeftDown,
        RightDown,
        MiddleDown,
        LeftUp,
        RightUp,
        MiddleUp,
        LeftDoubleClick,  // when nobody handles it, a LeftDown follows; the same for the other two
        RightDoubleClick,
        MiddleDoubleClick,
        MouseMove,
        MouseWheel,
        MouseEnter,
        MouseLeave,
        KeyDown,  // again and again while the key is held
        KeyUp,
        Character,
        FocusGot,
        FocusLost,
        Activation,  // the window got or lost the keys
        CollapsedChanged,
        Hidden,      // the control or something above it
        MenuClosed,  // to the control that opened it
    };
    Kind kind = Kind::MouseMove;
    YPoint point;  // of the pointer, in the coordinates of the window; also with keys
    YModifiers modifiers;
    int key = 0;                // KeyDown, KeyUp: as in platform/window/Keys.h
    char16_t character = 0;     // Character: one UTF-16 unit
    int wheel = 0;              // MouseWheel: 120 for a notch, positive away from the user
    bool rests = false;         // MouseMove: unmoved since the last key; a window opened or closed below the pointer
    bool active = false;        // Activation
    YControl* other = nullptr;  // Activation: our window that takes the keys, or null; MenuClosed: the menu
    int result = 0;             // MenuClosed: 1 when an entry was chosen, 2 when not

    bool IsMouse() const { return kind <= Kind::MouseLeave; }
    bool IsKey() const { return kind >= Kind::KeyDown && kind <= Kind::Character; }
    bool IsPress() const { return kind <= Kind::MiddleDown; }
    bool IsRelease() const { return kind >= Kind::LeftUp && kind <= Kind::MiddleUp; }
    bool IsDoubleClick() const { return kind >= Kind::LeftDoubleClick && kind <= Kind::MiddleDoubleClick; }
    // The button of the three kinds above.
    native::Button GetButton() const;
    YSystemEvent AsPress() const;  // the same button going down, for those who don't know a double click
    // Whole notches; a wheel that reports less than one gives a step of its direction.
    int GetWheelSteps() const;
};
