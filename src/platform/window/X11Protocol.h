#pragma once

#include <xcb/xcb.h>

#include <algorithm>
#include <cstdint>
#include <utility>

#include "platform/window/Message.h"

namespace native {

constexpr std::uint32_t kIconic = 3;  // a value of WM_STATE

// Flags of WM_NORMAL_HINTS: which limits a window has.
enum SizeLimit : std::uint32_t { kSmallest = 16, kLargest = 32 };

// Messages of XEMBED, the protocol between a host's window and an embedded one.
enum EmbedCode : std::uint32_t { kRequestFocus = 3, kFocusIn = 4, kFocusOut = 5 };

// The server's events are records that begin alike.
template <typename Event>
const Event& As(const xcb_generic_event_t& event) {
    return reinterpret_cast<const Event&>(event);
}

inline std::uint8_t ModifiersOf(std::uint16_t state) {
    std::uint8_t modifiers = 0;
    const std::pair<std::uint16_t, Modifier> bits[] = {{XCB_KEY_BUT_MASK_BUTTON_1, kLeftButton},
                                                       {XCB_KEY_BUT_MASK_BUTTON_2, kMiddleButton},
                                                       {XCB_KEY_BUT_MASK_BUTTON_3, kRightButton},
                                                       {XCB_KEY_BUT_MASK_CONTROL, kControl},
                                                       {XCB_KEY_BUT_MASK_MOD_1, kAlt},
                                                       {XCB_KEY_BUT_MASK_SHIFT, kShift}};
    for (const auto& [bit, modifier] : bits)
        if (state & bit)
            modifiers |= modifier;
    return modifiers;
}

// A key stroke as one number, which the Desktop keeps until it knows whether the host gets it.
inline std::uint64_t PackKey(const xcb_key_press_event_t& event) {
    const bool isRelease = (event.response_type & 0x7F) == XCB_KEY_RELEASE;
    return std::uint64_t{event.time} << 32 | std::uint64_t{isRelease} << 24 | std::uint64_t{event.state} << 8 |
           event.detail;
}

inline xcb_key_press_event_t UnpackKey(std::uint64_t press) {
    xcb_key_press_event_t event{};
    event.response_type = press >> 24 & 1 ? XCB_KEY_RELEASE : XCB_KEY_PRESS;
    event.detail = static_cast<xcb_keycode_t>(press & 0xFF);
    event.state = static_cast<std::uint16_t>(press >> 8 & 0xFFFF);
    event.time = static_cast<xcb_timestamp_t>(press >> 32);
    return event;
}

// The server refuses empty windows.
inline std::uint32_t SizeOf(int length) { return static_cast<std::uint32_t>(std::clamp(length, 1, 32767)); }

}  // namespace native
