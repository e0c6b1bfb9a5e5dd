#pragma once

#include "core/YEvent.h"

struct YOnKeyboardShortcutParams : YOnNotifyParams {
    int key = 0;
    int modifiers = 0;  // as the window system counts them; the lowest three are mouse buttons and don't matter here
    int x = 0;          // of the pointer
    int y = 0;
    bool preview = false;  // before the controls see the key, or after none of them took it
};

// The key press that one shortcut handler hears.
struct YKeyboardShortcut {
    int key = 0;
    int modifiers = 0;
    bool subset = false;  // also while further modifier keys are held
    bool preview = false;

    bool Hears(const YOnKeyboardShortcutParams& pressed) const {
        const int held = pressed.modifiers & ~7;
        return pressed.key == key && pressed.preview == preview &&
               (subset ? (held & modifiers) == modifiers : held == modifiers);
    }
};

// The shortcuts of a control tree. Post answers whether one takes the key; HasHandlers asks without calling.
using YOnKeyboardShortcut = YEvent<YOnKeyboardShortcutParams, YKeyboardShortcut>;
