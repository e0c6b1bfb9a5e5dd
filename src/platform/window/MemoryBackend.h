#pragma once

#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <optional>

#include "platform/window/Backend.h"

namespace native {

// A desktop without a display: a test moves its clock, its pointer and its keys, and reads its pictures.
class MemoryBackend : public Backend {
public:
    // By default 1920 x 1080 with a bar of 40 pixels below.
    explicit MemoryBackend(std::vector<Screen> screens = {{{0, 0, 1920, 1080}, {0, 0, 1920, 1040}}});

    // What a user does, in screen coordinates. The messages wait in the queue until the program takes them.
    void MoveTo(Point pointer);
    void Press(Button button = Button::Left);
    void Release(Button button = Button::Left);
    void Click(Point pointer, Button button = Button::Left);
    void Turn(int wheel);                                     // 120 for a notch
    void KeyDown(int key, const std::u16string& text = u"");  // keys are those of Keys.h
    void KeyUp(int key);
    void Key(int key);                                 // down and up
    void Type(const std::u16string& text);             // characters, each with the key that writes it
    void Drop(const std::vector<std::string>& files);  // where the pointer is
    void RequestClose(WindowId window);
    void Resize(WindowId window, Rect rect);                     // as a user does by the frame
    void FocusElsewhere();                                       // another program gets the focus
    void ForbidPointerControl() { canControlPointer_ = false; }  // no program can move it or grab it any more

    // A window of a host, to attach ours to.
    std::uintptr_t MakeHostWindow(Rect rect);
    void SetHostRect(std::uintptr_t host, Rect rect);
    void ShowHost(std::uintptr_t host, bool visible);
    void DestroyHost(std::uintptr_t host);
    const std::vector<int>& KeysOfHost() const { return hostKeys_; }  // which our windows did not want

    // Time stands still until a loop waits or a test moves it.
    void Advance(std::int64_t milliseconds);
    // Steps run one by one, whenever a loop would wait: "click Yes" stands before the call that opens the question.
    // A loop that waits for a minute of this clock without a step throws.
    void WhenIdle(std::function<void()> step);

    // Pictures are 0xAARRGGBB, row by row.
    struct Picture {
        int width = 0, height = 0;
        std::vector<std::uint32_t> pixels;

        std::uint32_t At(int x, int y) const { return pixels[static_cast<std::size_t>(y) * width + x]; }
    };
    const Picture& Pixels(WindowId window) const;
    Picture DesktopPicture() const;  // all visible windows, the front ones over the others

    CursorId CursorOf(WindowId window) const;
    std::string TitleOf(WindowId window) const;
    const std::vector<std::string>& LinesOf(WindowId window) const;  // of a plain message
    void SetTitleUnderPointer(const std::string& title) { foreignTitle_ = title; }

    void CreateWindow(WindowId window, const std::string& title, Rect rect, WindowId owner) override;
    void Reparent(WindowId window, std::uintptr_t host, Rect rect) override;
    void DestroyWindow(WindowId window) override;
    void Place(WindowId window, Rect rect) override;
    Point Origin(WindowId window) override;
    bool IsHostVisible(WindowId window) override;
    void Map(WindowId window, ShowAs how) override;
    void Raise(WindowId window) override;
    void SetTitle(WindowId window, const std::string& title) override;
    void SetShape(WindowId window, std::span<const Rect> parts) override;
    void SetLimits(WindowId window, Point smallest, Point largest) override;
    void AcceptFiles(WindowId window, bool accept) override;
    void GiveFocus(WindowId window) override;
    void Grab(WindowId popup) override;
    Point Pointer() override;
    std::uint8_t Modifiers() override;
    bool CanControlPointer() override { return canControlPointer_; }
    void Warp(Point pointer) override;
    std::string TitleUnderPointer() override;
    void PassKeyToHost(WindowId window, std::uint64_t press) override;
    CursorId MakeCursor(std::span<const std::uint32_t> pixels, int width, Point hotSpot) override;
    void FreeCursor(CursorId cursor) override;
    void SetCursor(WindowId window, CursorId cursor) override;
    void Put(WindowId window, const std::uint32_t* pixels, int stride, Rect rect) override;
    void DrawLines(WindowId window, std::span<const std::string> lines, Point first, int lineHeight) override;
    std::vector<Screen> Screens() override;
    void OfferClipboard(std::vector<ClipboardItem> items) override;
    std::shared_ptr<ClipboardRequest> RequestClipboard(std::vector<std::string> types,
                                                       std::function<void()> onEnd) override;
    void Read(const Report& report) override;
    void Wait(std::int64_t milliseconds) override;
    void Wake() override;
    std::int64_t NowMs() override;

private:
    struct Host {
        Rect rect;
        bool visible = true;
    };
    struct Window {
        std::string title;
        Rect rect;  // on the screen; a hosted one stands at 0, 0 of its host
        std::uintptr_t host = 0;
        bool shown = false;
        bool acceptsFiles = false;
        std::optional<std::vector<Rect>> shape;  // the parts that exist; none set: all
        CursorId cursor = 0;
        std::vector<std::string> lines;
        Picture picture;

        bool HasPixelAt(Point local) const;
    };

    Rect OnScreen(const Window& window) const;  // what can be seen of it when nothing stands before it
    std::vector<WindowId> FromTheFront() const;
    WindowId At(Point point) const;
    void Send(Input::Kind kind, WindowId window, Input input = {});
    void ReportPointer(Input::Kind kind, Button button, int wheel = 0);

    std::vector<Screen> screens_;
    std::map<WindowId, Window> windows_;
    std::vector<WindowId> order_;  // the front one last
    std::map<std::uintptr_t, Host> hosts_;
    std::deque<Input> inputs_;

    Point pointer_;
    bool canControlPointer_ = true;
    std::uint8_t modifiers_ = 0;
    WindowId under_ = 0;    // the window with the pointer
    WindowId pressed_ = 0;  // gets the pointer until all buttons are up
    WindowId focus_ = 0;
    WindowId grab_ = 0;
    std::uint64_t presses_ = 0;
    std::vector<int> hostKeys_;
    CursorId lastCursor_ = 0;
    std::string foreignTitle_;
    std::vector<ClipboardItem> clipboard_;

    std::deque<std::function<void()>> steps_;
    std::int64_t idleMs_ = 0;  // since the last step or input
    std::mutex clockLock_;     // for what follows
    std::condition_variable wakeUp_;
    std::int64_t now_ = 1000;
    bool woken_ = false;
};

}  // namespace native
