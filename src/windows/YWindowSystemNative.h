#pragma once

#include "platform/window/Desktop.h"
#include "windows/YWindowSystem.h"

// Shows windows on a native desktop: the one of the X server, or one in memory.
class YWindowSystemNative : public YWindowSystem {
public:
    explicit YWindowSystemNative(std::unique_ptr<native::Backend> backend = native::OpenBackend());

    native::Desktop& GetDesktop() { return desktop_; }
    native::WindowId GetNativeWindow(const YControl& window) const;  // 0 when it has none

    void Initialize(YWindows& windows) override;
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
    void SetCursor(YControl& window, const YCursor& cursor) override;
    YModifiers GetModifierState() const override;
    void SetInputEnabled(bool mouse, bool keyboard) override;
    void SetTimer(YControl& control, int milliseconds) override;
    int ProcessPendingMessages() override;
    void RunModalLoop(YControl& window) override;
    void EndModal(YControl& window, int result) override;
    void RunMessageLoop() override;
    void Quit() override;
    void WakeGuiThread() override;

private:
    mutable native::Desktop desktop_;
    YWindows* windows_ = nullptr;
    bool mouseEnabled_ = true;
    bool keyboardEnabled_ = true;
};
