#pragma once

#include <cstdint>

namespace Vst2 {

// A key as a host hands it on. Virtual keys: 1 back, 2 tab, 4 return, 6 escape, 7 space, 8 next, 9 end, 10 home,
// 11 to 14 arrows, 15 and 16 pages, 18 print, 19 enter, 21 insert, 22 delete, 23 help, 24 and more the number pad.
struct VstKeyCode {
    char16_t character = 0;  // 0 when the key writes none
    int virtualKey = 0;
    int modifiers = 0;  // 1 shift, 2 alt, 8 control
};

struct YEditorSize {
    int width = 0;  // pixels
    int height = 0;
};

// The plug-in's window inside a window of the host. Every call comes on the host's GUI thread, which need not be the
// thread that made the plug-in. What an operation throws, the effect answers as failure.
class YEffectEditor {
public:
    virtual ~YEffectEditor() = default;

    // Hosts ask before the window opens, after it has opened, or both.
    virtual YEditorSize GetSize() = 0;

    // The parent is an X11 window number on the default display; it may still be unmapped and of one pixel. The
    // editor opens a display connection of its own. The host destroys the parent after Close.
    virtual bool Open(std::uintptr_t parentWindow) = 0;
    virtual void Close() = 0;

    // Comes from a timer of the host, 10 to 50 times a second: events, repaints and timers are served here.
    virtual void Idle() = 0;

    // A key that isn't used goes back to the host.
    virtual bool OnKeyDown(const VstKeyCode&) { return false; }
    virtual bool OnKeyUp(const VstKeyCode&) { return false; }
};

}  // namespace Vst2
