#pragma once

#include <atomic>
#include <deque>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <vector>

#include "platform/window/Backend.h"
#include "platform/window/ClipboardFormats.h"
#include "platform/window/ClipboardRequest.h"
#include "platform/window/GuiLock.h"
#include "platform/window/Message.h"
#include "platform/window/ModalLoops.h"

namespace native {

// Windows, focus, pointer, keys, timers, clipboard and message loops as the library sees them. All behaviour lives here
// and is the same on every backend.
//
// The GUI thread is the one that serves the present call of the host: each such call stands inside a HostCall, and
// RunTurn brings its own. What may be called on any thread says so.
class Desktop {
public:
    explicit Desktop(std::unique_ptr<Backend> backend);
    ~Desktop();

    void SetProcedure(Procedure procedure);                   // hears the messages of every window
    void SetProcedure(WindowId window, Procedure procedure);  // of this window alone, in place of the other one

    // Windows begin hidden and free; without an owner they have a place in the taskbar. Throws std::runtime_error when
    // the system refuses.
    WindowId Create(void* tag, const std::string& title, Rect rect, WindowId owner = 0);
    void Destroy(WindowId window);  // with all its messages and timers; harmless when it is gone
    bool Exists(WindowId window) const;
    void* Tag(WindowId window) const;  // null when the window is gone

    // Puts the window into a window of the host, at 0, 0; host 0 sets it free again, hidden.
    void Attach(WindowId window, std::uintptr_t host);
    bool IsAttached(WindowId window) const;  // false also after the host has destroyed its own window
    // Hosts hide their window, with ours in it, and tell nobody. Then the windows that belong to ours leave the screen,
    // too, and come back with it; for the library they are open all the time. Called in every turn.
    void FollowHost(WindowId window);

    void SetRect(WindowId window, Rect rect);  // on the screen; of a hosted window only the size counts
    // On the screen, also of a hosted window; of one that the host has hidden, where it was seen last.
    Rect GetRect(WindowId window);
    void Show(WindowId window, ShowAs how);
    bool IsVisible(WindowId window) const;
    bool IsMinimised(WindowId window) const;
    void SetTitle(WindowId window, const std::string& title);
    void SetShape(WindowId window, std::span<const Rect> parts);  // the window is there only inside these
    void SetLimits(WindowId window, Point smallest, Point largest);
    void AcceptFiles(WindowId window, bool accept);

    // Brings the window to the front and gives it the focus. Both, winner and loser, know of it when the call returns.
    void Activate(WindowId window);
    WindowId FocusWindow() const;
    std::string TitleUnderPointer();  // of any program's window; may be empty

    void Capture(WindowId window);
    void ReleaseCapture();
    WindowId CaptureWindow() const;
    void TrackLeave(WindowId window);  // asks for one MouseLeave

    Point Pointer();  // on the screen
    bool CanWarpPointer() { return backend_->CanControlPointer(); }
    void WarpPointer(Point pointer);
    void PreventDoubleClick() { lastPress_ = {}; }  // by the next press
    Point ToScreen(WindowId window, Point point);
    Point ToWindow(WindowId window, Point point);
    std::uint8_t Modifiers();  // buttons and keys that are down now

    void SetTimer(WindowId window, void* key, int milliseconds);  // starts again when it runs; at least 10 ms
    void KillTimer(WindowId window, void* key);
    void Forget(void* tag);  // drops the timers and the waiting messages that carry this tag

    void Invalidate(WindowId window, Rect rect);
    void Invalidate(WindowId window);
    void Update(WindowId window);  // paints now what is invalid
    // `pixels` is the window's upper left pixel, `stride` counts pixels; only `rect` is read and shown.
    void Present(WindowId window, const std::uint32_t* pixels, int stride, Rect rect);

    // Pixels below `minimalAlpha` are transparent, all others opaque. Answers 0 when the system can't.
    CursorId MakeCursor(std::span<const std::uint32_t> pixels, int width, Point hotSpot, int minimalAlpha);
    void FreeCursor(CursorId cursor);
    void SetCursor(WindowId window, CursorId cursor);

    std::vector<Screen> Screens();
    Screen ScreenAt(Point point);  // the nearest one

    // Formats are numbers: 1 is 8-bit text, 13 is UTF-16 text with a final zero, all others are made of names.
    static constexpr int kText8 = ClipboardFormats::kText8, kText16 = ClipboardFormats::kText16;
    int ClipboardFormat(const std::string& name);
    void SetClipboard(int format, std::span<const std::byte> bytes);
    std::optional<std::vector<std::byte>> GetClipboard(int format);  // waits for at most half a second
    // For what the user pastes, as a program may take its time: a message of kind Wake follows when it has answered. As
    // long as the request is kept, what the user does waits, since it belongs behind what is pasted. No request
    // outlives the desktop.
    std::shared_ptr<ClipboardRequest> RequestClipboard(int format);
    std::optional<std::vector<std::byte>> GetClipboard(int format, ClipboardRequest& ended);  // once for each request

    // Queue. Order: posted, input, quit, paint, timers.
    void Post(Message message);   // any thread
    void Wake();                  // any thread; makes one Message of kind Wake, however often it is called
    bool Poll(Message& message);  // false when nothing waits, or when Quit is next
    bool Next(Message& message);  // waits; false when Quit is next, which it takes away
    std::intptr_t Dispatch(Message& message);
    void Quit();
    std::int64_t NowMs() const;  // any thread
    int Descriptor() const;      // readable when input arrives; -1 when the backend has none

    // Whether this thread stands in a call of the host or in a turn. Any thread.
    bool IsServing() const { return lock_.IsHeldByThisThread(); }
    // A host's timer calls this, and `turn` delivers messages. A modal loop that begins in it does not keep the host
    // waiting: its stack stands aside until the loop has ended, while later turns go on. So the turn may still run when
    // this call is over: it must not use variables of its caller.
    void RunTurn(const std::function<void()>& turn);
    // Delivers messages, each followed by `afterEach`, until `ended` answers true. Answers false when EndLoops or Quit
    // ended it. `owner` is whatever may close while the loop runs.
    bool RunModal(const void* owner, const std::function<bool()>& ended, const std::function<void()>& afterEach);
    // Ends all modal loops of this owner and comes back when the code behind them has run, except for code that
    // called this function itself. Code on another thread runs in that thread's next turn; when none comes within a
    // second, it never runs.
    void EndLoops(const void* owner);

    Backend& GetBackend() { return *backend_; }

private:
    friend class HostCall;

    struct Timer {
        void* key;
        int period;
        std::int64_t due;
    };
    struct Window {
        Rect RectInHost() const { return {origin.x, origin.y, origin.x + rect.Width(), origin.y + rect.Height()}; }

        void* tag = nullptr;
        Rect rect;                    // on the screen; of a hosted window only the size holds
        Rect invalid;                 // in its own coordinates
        std::int64_t restsUntil = 0;  // after a picture, so that the host gets as much time as that took
        WindowId owner = 0;
        std::uintptr_t host = 0;
        Point origin;               // of a hosted window on the screen, when it was seen last
        bool isHostHidden = false;  // when the desktop looked last
        bool visible = false;
        bool minimised = false;
        bool popup = false;
        bool trackLeave = false;
        std::vector<Timer> timers;
        std::shared_ptr<const Procedure> procedure;
    };
    struct Press {  // the last one, to know a double click
        WindowId window = 0;
        Button button = Button::Left;
        Point pointer;
        std::uint32_t time = 0;
    };

    Window* Find(WindowId window);
    const Window* Find(WindowId window) const;
    void Send(Message message);
    void CheckThread() const;

    bool LookAtHost(WindowId window, Window& editor);  // answers whether the editor is seen, and keeps where
    WindowId EditorOf(const Window& window) const;     // to which it belongs; 0 for one without an owner
    bool IsAway(const Window& window) const;           // because the host has hidden that one
    void TakeRect(WindowId window, Rect rect);
    void GiveFocus(WindowId window);         // by the window system; no window gets a message
    void MoveFocus(WindowId winner);         // tells both windows
    WindowId HeirOf(WindowId window) const;  // which had the focus before it
    void PassFocusOn(WindowId window);       // by the window system, before the window goes
    void LeaveFocus(WindowId window);
    void DropPointerAndFocus(WindowId window);
    void UpdateGrab();
    void PressedOutside();

    bool NextPosted(Message& message);
    bool NextInput(Message& message);
    bool NextPaint(Message& message);
    bool WantsPicture(WindowId id, const Window& window) const;
    bool NextTimer(Message& message);
    std::int64_t TimeToWork() const;  // until a timer or a picture is due; -1 when none is

    void WaitOutside(const std::function<void()>& wait);
    void ReadInput();
    void Take(Input input);
    bool Translate(Input& input, Message& message);
    bool TranslatePointer(Input& input, Message& message);
    bool TranslateKey(Input& input, Message& message);
    WindowId FindFirstClick(const Input& input, WindowId window);  // which heard it; 0 when this isn't the second one
    void KeyAnswered(const Message& message, bool handled);
    bool HasPopupFocus() const;
    void Placed(const Input& input);

    std::unique_ptr<Backend> backend_;
    Procedure procedure_;
    GuiLock lock_;
    int sleepers_ = 0;  // loops on other threads that wait

    std::map<WindowId, Window> windows_;  // in the order of their creation
    WindowId lastWindow_ = 0;
    WindowId focus_ = 0;
    std::vector<WindowId> focusOrder_;  // who had it, the latest last
    bool isUserElsewhere_ = false;      // turned from a popup to another program, which keeps the focus
    WindowId capture_ = 0;
    WindowId grab_ = 0;  // the popup that hears presses elsewhere
    Press lastPress_;
    std::set<int> keysOfHost_;  // down, and passed on

    std::deque<Input> raw_;
    std::deque<Message> characters_;  // of the key message that was handed out last
    bool quit_ = false;

    std::mutex postLock_;
    std::deque<Message> posted_;
    std::atomic<bool> woken_ = false;  // Wake never waits for the lock: the audio thread calls it

    ClipboardFormats formats_;
    std::weak_ptr<const ClipboardRequest> clipboardRequest_;  // while it lives, the user's input waits
    std::shared_ptr<const ClipboardRequest> lateRequest_;     // whose answer nobody awaits any more
    ModalLoops loops_;
};

// Stands around every call of the host that touches windows. Hosts may open different instances from different
// threads: one after the other gets in.
class HostCall {
public:
    explicit HostCall(Desktop& desktop);
    ~HostCall();
    HostCall(const HostCall&) = delete;
    HostCall& operator=(const HostCall&) = delete;

private:
    Desktop& desktop_;
    TurnStack* turn_;
};

}  // namespace native
