/*
 * Sets up a window system over a backend in memory, with a plain style, and a window to open in
 * it. Tests act as the user through the backend, and Pump then delivers what this has queued to
 * the windows. A TestDesktop has to exist before the windows that a test opens.
 */
#pragma once

#include "controls/YButton.h"
#include "controls/YWindow.h"
#include "controls/YWindowRecord.h"
#include "gui/PlainStyle.h"
#include "platform/window/Keys.h"
#include "platform/window/MemoryBackend.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

// Windows on a desktop in memory, and its user.
struct TestDesktop {
    // The reference to the backend is taken before the pointer is moved away, so user must stay
    // declared ahead of windows. The window system then keeps the backend alive.
    explicit TestDesktop(std::unique_ptr<native::MemoryBackend> backend = std::make_unique<native::MemoryBackend>())
        : user(*backend),
          windows(std::make_unique<YWindowSystemNative>(std::move(backend)), std::make_unique<PlainStyle>()),
          system(static_cast<YWindowSystemNative&>(windows.GetSystem())),
          style(static_cast<PlainStyle&>(windows.GetDefaultStyle())) {}

    int Pump() { return system.ProcessPendingMessages(); }
    void Click(const YControl& control) {
        const YPoint place = control.GetScreenOrigin();
        user.Click({place.x + 3, place.y + 3});
        Pump();
    }

    native::MemoryBackend& user;
    YWindows windows;
    YWindowSystemNative& system;
    PlainStyle& style;
};

// A window that the user may resize, with room for free children.
struct TestWindow : YWindow {
    explicit TestWindow(YControl* owner = nullptr, YString name = {}) : YWindow(owner, std::move(name), u"Window") {
        placing.holdsFreeChildren = false;
        placing.minimalClientSize = {100, 60};
        SetWindowRect(YRect::At({100, 50}, 300, 200));
        // Without centring, the window opens at the rectangle set above.
        GetWindowOptions().centred = false;
    }
    YAxes GetAdaptFlags() const override { return {true, true}; }

    YButton& AddButton(const YString& buttonName, const YRect& rect) {
        YButton& button = AddChild<YButton>(buttonName, YContentDataRef::FromText(buttonName));
        button.SetPosition(rect.TopLeft());
        button.SetSize(YSizeOf(rect));
        return button;
    }
    void Open() {
        ShowWindow();
        ActivateWindow();
        ProcessWindowMessages();
    }
};
