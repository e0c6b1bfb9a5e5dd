#pragma once

#include <thread>
#include <unordered_map>

#include "core/YLock.h"
#include "platform/window/Desktop.h"
#include "windows/YNativeClipboard.h"
#include "windows/YWindowSystem.h"

// Shows windows on a native desktop: the one of the X server, or one in memory. While it lives, the clipboard of the
// library is that of the desktop.
//
// In a host, every call that touches windows stands in a native::HostCall, and the host's timer calls RunTurn.
class YWindowSystemNative : public YWindowSystem {
public:
    explicit YWindowSystemNative(std::unique_ptr<native::Backend> backend = native::OpenBackend());
    ~YWindowSystemNative() override;

    native::Desktop& GetDesktop() { return *desktop_; }
    native::WindowId GetNativeWindow(const YControl& window) const;  // 0 when it has none

    void RunTurn();  // handles all that has happened; a dialog that opens in it does not keep the host waiting

    void Initialize(YWindows& windows) override;
    YComponentDescription GetDescription() const override;
    void CreateNativeWindow(YControl& window, const YRect& rect) override;
    void DestroyNativeWindow(YControl& window) override;
    void AttachToHostWindow(YControl& window, uintptr_t host) override;
    void Forget(YControl& control) override;
    void Show(YControl& window) override;
    void Hide(YControl& window) override;
    bool IsVisible(const YControl& window) const override;
    void Activate(YControl& window) override;
    YControl* GetActiveWindow() const override;
    void SetTitle(YControl& window) override;
    void SetRect(YControl& window, const YRect& rect) override;
    YRect GetRect(const YControl& window) const override;
    void SetShape(YControl& window, const YAlphaMask& shape) override;
    void Maximize(YControl& window) override;
    void Restore(YControl& window) override;
    void Minimize(YControl& window) override;
    bool IsMaximized(const YControl& window) const override;
    void ApplyOptions(YControl& window) override;
    YRect GetWorkArea(std::optional<YPoint> nearest) const override;
    void Invalidate(YControl& window, const YRect& part) override;
    void Update(YControl& window) override;
    void SetMouseCapture(YControl& window, bool capture) override;
    void TrackMouseLeave(YControl& window) override;
    YPoint GetCursorPosition() const override;
    YPoint GetCursorPositionInWindow(const YControl& window) const override;
    bool SetCursorPosition(YControl& window, YPoint point) override;
    void PreventDoubleClick() override;
    void SetCursor(YControl& window, const YCursor& cursor) override;
    YModifiers GetModifierState() const override;
    void SetInputEnabled(bool mouse, bool keyboard) override;
    void SetTimer(YControl& control, int milliseconds) override;
    int ProcessPendingMessages() override;
    void RunModalLoop(YControl& window) override;
    void EndModal(YControl& window, int result) override;
    void EndDialogs(YControl& owner) override;
    void RunMessageLoop() override;
    void Quit() override;
    void WakeGuiThread() override;
    void WakeAfter(int milliseconds) override;
    int64_t GetTimeMs() const override;

private:
    struct NativeWindow {
        native::WindowId id = 0;
        std::optional<native::Rect> restored;  // where it was before it was maximised
        bool hasEnded = false;                 // its modal loop
    };
    NativeWindow* Find(const YControl& window);
    const NativeWindow* Find(const YControl& window) const;
    YControl* ControlOf(native::WindowId window) const;

    std::intptr_t Handle(native::Message& message);
    std::intptr_t HandleMouse(YControl& window, const native::Message& message);
    void FollowButtons(const native::Message& message);
    bool RestsSinceKey(const native::Message& message);
    std::intptr_t HandleKey(YControl& window, const native::Message& message);
    bool TakesMouse(YControl& window, const YSystemEvent& event);
    struct SizeLimits {
        YSize least, most;
    };
    static SizeLimits GetSizeLimits(const YControl& window);
    void LimitSize(const YControl& window, native::Rect& rect) const;
    void LoseFocus(YControl& window, YControl* winner);
    void Paint(YControl& window, const native::Message& message);
    struct ForeignRequest {
        YControl* window;
        std::optional<YRect> part;  // to be painted anew; without one the window is to be shown
    };
    void Post(ForeignRequest request);
    void TakeForeignRequests();

    std::shared_ptr<native::Desktop> desktop_;  // native cursors look whether it is still there
    YNativeClipboard clipboard_{*desktop_};
    YWindows* windows_ = nullptr;
    std::unordered_map<const YControl*, NativeWindow> natives_;
    const std::thread::id thread_ = std::this_thread::get_id();
    YLock foreignLock_;
    std::vector<ForeignRequest> foreignRequests_;  // of other threads
    struct {
        native::WindowId window = 0;  // where the last press went
        YPoint point;                 // in it, where the pointer was last
        uint8_t buttons = 0;          // native::Modifier bits
    } held_;
    std::optional<native::Point> keyedAt_;  // where the pointer was at the last key; none once it has done something
    bool mouseEnabled_ = true;
    bool keyboardEnabled_ = true;
};
