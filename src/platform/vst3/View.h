/*
 * Declares the interfaces between a plug-in's editor and the host window around it. The host gives
 * the view a frame, attaches it to a parent window and later removes it. Sizes travel both ways:
 * the view asks with resizeView, and the host tells the size with onSize. On Linux the view also
 * gets its events and timers from the host, by registering handlers with the run loop.
 */
#pragma once

#include "platform/vst3/Unknown.h"

// The plug-in's window inside a window of the host. Everything here is called on the host's GUI thread.
namespace Vst3 {

inline constexpr char kEditorViewName[] = "editor";
inline constexpr char kX11WindowType[] = "X11EmbedWindowID";  // the parent is an X11 window number

// Right and bottom lie just outside, so the size is a difference: 10, 20, 310, 220 is 300 wide and
// 200 high.
struct ViewRect {
    std::int32_t left;
    std::int32_t top;
    std::int32_t right;
    std::int32_t bottom;
};

class IPlugFrame;

class IPlugView : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0x5BC32507, 0xD06049EA, 0xA6151B52, 0x2B755B29};

    virtual tresult isPlatformTypeSupported(const char* type) = 0;
    // For an X11 window the pointer itself carries the window's number and must not be
    // dereferenced.
    virtual tresult attached(void* parent, const char* type) = 0;
    virtual tresult removed() = 0;
    virtual tresult onWheel(float distance) = 0;
    virtual tresult onKeyDown(char16_t key, std::int16_t keyCode, std::int16_t modifiers) = 0;
    virtual tresult onKeyUp(char16_t key, std::int16_t keyCode, std::int16_t modifiers) = 0;
    virtual tresult getSize(ViewRect* size) = 0;
    virtual tresult onSize(ViewRect* size) = 0;
    virtual tresult onFocus(TBool on) = 0;
    virtual tresult setFrame(IPlugFrame* frame) = 0;
    virtual tresult canResize() = 0;
    virtual tresult checkSizeConstraint(ViewRect* size) = 0;
};

class IPlugFrame : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0x367FAF01, 0xAFA94693, 0x8D4DA2A0, 0xED0882A3};

    virtual tresult resizeView(IPlugView* view, ViewRect* size) = 0;
};

class IEventHandler : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0x561E65C9, 0x13A0496F, 0x813A2C35, 0x654D7983};

    virtual void onFDIsSet(int descriptor) = 0;
};

class ITimerHandler : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0x10BDD94F, 0x41424774, 0x821FAD8F, 0xECA72CA9};

    virtual void onTimer() = 0;
};

// The host's event loop. The frame of a view offers it.
class IRunLoop : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0x18C35366, 0x97764F1A, 0x9C5B8385, 0x7A871389};

    virtual tresult registerEventHandler(IEventHandler* handler, int descriptor) = 0;
    // Takes no descriptor: the handler alone identifies what is to be dropped, so the same pointer
    // must be passed as on registering.
    virtual tresult unregisterEventHandler(IEventHandler* handler) = 0;
    virtual tresult registerTimer(ITimerHandler* handler, std::uint64_t milliseconds) = 0;
    virtual tresult unregisterTimer(ITimerHandler* handler) = 0;
};

static_assert(sizeof(ViewRect) == 16 && offsetof(ViewRect, top) == 4 && offsetof(ViewRect, right) == 8);
static_assert(offsetof(ViewRect, bottom) == 12);

}  // namespace Vst3
