#pragma once

#include <cstdint>

namespace native {

// Key codes as the library's shortcuts use them. Letters and digits are their capital ASCII characters.
enum Key : int {
    kBackspace = 0x08,
    kTab = 0x09,
    kClear = 0x0C,
    kEnter = 0x0D,
    kShiftKey = 0x10,
    kControlKey = 0x11,
    kAltKey = 0x12,
    kPause = 0x13,
    kCapsLock = 0x14,
    kEscape = 0x1B,
    kSpace = 0x20,
    kPageUp = 0x21,
    kPageDown = 0x22,
    kEnd = 0x23,
    kHome = 0x24,
    kLeft = 0x25,
    kUp = 0x26,
    kRight = 0x27,
    kDown = 0x28,
    kSelect = 0x29,
    kPrintScreen = 0x2C,
    kInsert = 0x2D,
    kDelete = 0x2E,
    kHelp = 0x2F,
    kMenuKey = 0x5D,
    kNumPad0 = 0x60,
    kMultiply = 0x6A,
    kAdd = 0x6B,
    kSeparator = 0x6C,
    kSubtract = 0x6D,
    kDecimal = 0x6E,
    kDivide = 0x6F,
    kF1 = 0x70,
    kNumLock = 0x90,
    kScrollLock = 0x91,
};

// Answers 0 for a key that has no code. X11Keyboard::KeyOf chooses among the keysyms of a key.
int KeyFromKeysym(std::uint32_t keysym);

}  // namespace native
