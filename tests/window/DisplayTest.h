#pragma once

#include <gtest/gtest.h>

#include <thread>

#include "platform/window/Desktop.h"
#include "platform/window/X11Backend.h"
#include "support/XServer.h"
#include "window/XProgram.h"

namespace native {

// Windows on a real display and another program beside them. Each test runs without and with a window manager.
class DisplayTest : public testing::TestWithParam<bool> {
public:
    static std::string NameOfCase(const testing::TestParamInfo<bool>& info) { return info.param ? "Managed" : "Bare"; }

protected:
    DisplayTest() : server(GetParam()), desktop(OpenBackend()), x11(dynamic_cast<X11Backend&>(desktop.GetBackend())) {
        desktop.SetProcedure([this](Message& message) { return onMessage ? onMessage(message) : 0; });
    }

    void Pump() {
        for (Message message; desktop.Poll(message);)
            desktop.Dispatch(message);
    }

    bool PumpUntil(const std::function<bool()>& done) {
        using std::chrono::milliseconds, std::chrono::steady_clock;
        for (const auto end = steady_clock::now() + milliseconds(3000); steady_clock::now() < end;) {
            Pump();
            if (done())
                return true;
            std::this_thread::sleep_for(milliseconds(1));
        }
        return false;
    }

    test::XServer server;
    Desktop desktop;
    X11Backend& x11;
    XProgram other;
    std::function<std::intptr_t(Message&)> onMessage;
};

}  // namespace native
