#pragma once

#include <optional>

#include "controls/YAxis.h"
#include "core/YObject.h"
#include "windows/YComponentDescription.h"
#include "windows/YSystemEvent.h"

class YAlphaMask;
class YControl;
class YCursor;
class YWindows;

// The windows of the system, as control trees see them: one for each top control that was made a window. Only the
// control tree calls it; others use the operations of YControl.
//
// Rectangles are those of the screen. GUI thread, except where it says "any thread".
class YWindowSystem : public YObject {
public:
    virtual void Initialize(YWindows& windows) = 0;
    virtual YComponentDescription GetDescription() const = 0;

    virtual void CreateNativeWindow(YControl& window, const YRect& rect) = 0;  // hidden, in no host; raises on failure
    virtual void DestroyNativeWindow(YControl& window) = 0;
    virtual void AttachToHostWindow(YControl& window, uintptr_t host) = 0;  // 0 takes it out, hidden
    virtual void Forget(YControl& control) = 0;  // its timer and messages that wait for it; the control ends

    virtual void Show(YControl& window) = 0;  // from another thread: when the loop comes to it
    virtual void Hide(YControl& window) = 0;  // for a moment after it no click counts, see YWindows::IsClickGuardOver
    virtual bool IsVisible(const YControl& window) const = 0;
    virtual void Activate(YControl& window) = 0;  // both windows have heard of it when the call returns
    virtual YControl* GetActiveWindow() const = 0;
    virtual void SetTitle(YControl& window) = 0;
    virtual void SetRect(YControl& window, const YRect& rect) = 0;
    virtual YRect GetRect(const YControl& window) const = 0;
    virtual void SetShape(YControl& window, const YAlphaMask& shape) = 0;
    virtual void Maximize(YControl& window) = 0;  // fills the work area
    virtual void Restore(YControl& window) = 0;   // from being maximised or minimised
    virtual void Minimize(YControl& window) = 0;
    virtual bool IsMaximized(const YControl& window) const = 0;
    virtual void ApplyOptions(YControl& window) = 0;  // limits of its size, dropped files; called by PrepareShow
    virtual YRect GetWorkArea(std::optional<YPoint> nearest) const = 0;  // without a point: of the main screen

    // The image of the window shows the part as soon as the loop comes to it, and before Update returns. Any thread
    // that holds the window's lock may ask for it.
    virtual void Invalidate(YControl& window, const YRect& part) = 0;  // in the window's coordinates
    virtual void Update(YControl& window) = 0;

    virtual void SetMouseCapture(YControl& window, bool capture) = 0;
    virtual void TrackMouseLeave(YControl& window) = 0;  // reports once that the pointer left
    virtual YPoint GetCursorPosition() const = 0;
    virtual YPoint GetCursorPositionInWindow(const YControl& window) const = 0;
    virtual bool SetCursorPosition(YControl& window, YPoint point) = 0;  // false when the pointer did not move
    virtual void PreventDoubleClick() = 0;                               // by the next press
    virtual void SetCursor(YControl& window, const YCursor& cursor) = 0;
    virtual YModifiers GetModifierState() const = 0;
    virtual void SetInputEnabled(bool mouse, bool keyboard) = 0;

    virtual void SetTimer(YControl& control, int milliseconds) = 0;  // calls OnTimer again and again; 0 stops it

    virtual int ProcessPendingMessages() = 0;         // answers how many there were
    virtual void RunModalLoop(YControl& window) = 0;  // until EndModal; the first result counts
    virtual void EndModal(YControl& window, int result) = 0;
    // Ends the dialogs over this window, and comes back when the code that waited for them has run. Whoever closes a
    // window from outside, as a host does with an editor, calls it before deleting anything.
    virtual void EndDialogs(YControl& owner) = 0;
    virtual void RunMessageLoop() = 0;  // of a program of its own, until Quit
    virtual void Quit() = 0;
    virtual void WakeGuiThread() = 0;              // any thread; never waits
    virtual void WakeAfter(int milliseconds) = 0;  // calls YWindows::ProcessPending then
    virtual int64_t GetTimeMs() const = 0;         // since any moment; any thread
};
