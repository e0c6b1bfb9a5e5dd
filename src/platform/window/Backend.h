#pragma once

#include <cstddef>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/window/Message.h"

namespace native {

// Raw input, as a backend reports it.
struct Input {
    enum class Kind {
        Move,
        Press,
        Release,
        Wheel,
        Leave,
        KeyPress,
        KeyRelease,
        FocusIn,
        FocusOut,
        Placed,     // rect: where the window system put the window, on the screen
        Exposed,    // rect: what must be shown again, in the window's coordinates
        Minimised,  // by the user or the window manager
        Restored,
        CloseAsked,
        Dropped,
        HostGone,  // the host destroyed its window, and ours with it
    };
    Kind kind = Kind::Move;
    WindowId window = 0;
    Point pointer;  // on the screen
    Point origin;   // of the window, on the screen
    Button button = Button::Left;
    std::uint8_t modifiers = 0;    // after this event
    std::uint32_t time = 0;        // milliseconds since any moment
    bool isUserElsewhere = false;  // Press: another program has had the focus since
    int wheel = 0;
    int key = 0;
    std::u16string text;      // what the key writes
    std::uint64_t press = 0;  // gives the key stroke back to the host; 0 when that is impossible
    Rect rect;
    std::vector<std::string> files;
};

// A popup is a menu: no window manager touches it, it hears the keys when it is activated, and a press outside all our
// windows reaches it as FocusLost and nobody else.
enum class ShowAs { Normal, Hidden, Minimised, Restored, Popup };

// Something on the clipboard: a name on which programs agreed, and its bytes.
struct ClipboardItem {
    std::string type;
    std::vector<std::byte> bytes;
};

class ClipboardRequest;

// The window system below the Desktop: input, windows and pixels. It decides nothing: all behaviour is the Desktop's.
class Backend {
public:
    using Report = std::function<void(Input)>;

    virtual ~Backend() = default;

    // Windows are made hidden, and stay above their owner. Both throw std::runtime_error when the system refuses.
    virtual void CreateWindow(WindowId window, const std::string& title, Rect rect, WindowId owner) = 0;
    virtual void Reparent(WindowId window, std::uintptr_t host, Rect rect) = 0;  // host 0: free again
    virtual void DestroyWindow(WindowId window) = 0;
    virtual void Place(WindowId window, Rect rect) = 0;  // on the screen, or inside the host's window
    virtual Point Origin(WindowId window) = 0;           // on the screen
    virtual bool IsHostVisible(WindowId window) = 0;     // true for a free window
    virtual void Map(WindowId window, ShowAs how) = 0;
    virtual void Raise(WindowId window) = 0;
    virtual void SetTitle(WindowId window, const std::string& title) = 0;
    virtual void SetShape(WindowId window, std::span<const Rect> parts) = 0;
    virtual void SetLimits(WindowId window, Point smallest, Point largest) = 0;
    virtual void AcceptFiles(WindowId window, bool accept) = 0;
    virtual void GiveFocus(WindowId window) = 0;
    virtual void Grab(WindowId popup) = 0;  // 0 ends it

    virtual Point Pointer() = 0;
    virtual std::uint8_t Modifiers() = 0;  // of this moment
    // False where only the hand moves the pointer, and no grab keeps a press from other programs.
    virtual bool CanControlPointer() { return true; }
    virtual void Warp(Point pointer) = 0;
    virtual std::string TitleUnderPointer() = 0;  // of any program's window; may be empty
    virtual void PassKeyToHost(WindowId window, std::uint64_t press) = 0;

    // Pixels are 0xAARRGGBB; alpha is 0 or 255 here. Answers 0 when the system can't show pictures as a pointer.
    virtual CursorId MakeCursor(std::span<const std::uint32_t> pixels, int width, Point hotSpot) = 0;
    virtual void FreeCursor(CursorId cursor) = 0;
    virtual void SetCursor(WindowId window, CursorId cursor) = 0;

    // `pixels` is the window's upper left pixel, `stride` counts pixels; only `rect` is read and shown.
    virtual void Put(WindowId window, const std::uint32_t* pixels, int stride, Rect rect) = 0;

    // Plain text as the system writes it, for messages that come before any font is loaded.
    virtual void DrawLines(WindowId window, std::span<const std::string> lines, Point first, int lineHeight) = 0;

    virtual std::vector<Screen> Screens() = 0;  // the main one first

    virtual void OfferClipboard(std::vector<ClipboardItem> items) = 0;
    // Asks for the first of these types that the clipboard has. `onEnd` is called on another thread, unless the answer
    // is there at once.
    virtual std::shared_ptr<ClipboardRequest> RequestClipboard(std::vector<std::string> types,
                                                               std::function<void()> onEnd) = 0;

    virtual void Flush() {}                       // makes sure that all of the above happens without another call
    virtual void Read(const Report& report) = 0;  // hands over all input that has arrived; never waits
    // Sleeps until input arrives, Wake is called or the time is over (-1: no limit). Called without the desktop's
    // lock, so it changes nothing.
    virtual void Wait(std::int64_t milliseconds) = 0;
    virtual void Wake() = 0;                 // any thread
    virtual std::int64_t NowMs() = 0;        // any thread
    virtual int Descriptor() { return -1; }  // readable when input arrives; for the run loop of a host
};

// The X server's, or the one that the environment variable QUELLFORM_WINDOWS names ("memory", "x11").
// Throws std::runtime_error when there is no display.
std::unique_ptr<Backend> OpenBackend();

}  // namespace native
