#pragma once

#include <gtest/gtest.h>

#include "platform/window/Desktop.h"
#include "platform/window/X11Backend.h"
#include "support/WaitUntil.h"
#include "support/XServer.h"
#include "window/XProgram.h"

namespace native {

// Windows on a real display and another program beside them. Each test runs without and with a window manager.
class DisplayTest : public testing::TestWithParam<bool> {
public:
    static std::string NameOfCase(const testing::TestParamInfo<bool>& info) { return info.param ? "Managed" : "Bare"; }

protected:
    explicit DisplayTest(bool isXwayland = false)
        : server(GetParam()), desktop(Open(isXwayland)), x11(dynamic_cast<X11Backend&>(desktop.GetBackend())) {
        desktop.SetProcedure([this](Message& message) { return onMessage ? onMessage(message) : 0; });
    }
    ~DisplayTest() override { desktop.SetProcedure({}); }  // what onMessage refers to ended with the test's body

    void Pump() {
        for (Message message; desktop.Poll(message);)
            desktop.Dispatch(message);
    }

    bool PumpUntil(const std::function<bool()>& done) {
        return test::WaitUntil(done, [this] { Pump(); });
    }

    // The window manager has done what it was asked, and the windows have heard of it.
    void Rest() {
        x11.Pointer();  // the server has passed on what we asked
        EXPECT_TRUE(PumpUntil(other.AskManager()));
        x11.Pointer();
        Pump();
    }

    test::XServer server;
    XProgram other;
    Desktop desktop;
    X11Backend& x11;
    std::function<std::intptr_t(Message&)> onMessage;

private:
    std::unique_ptr<Backend> Open(bool isXwayland) {
        if (isXwayland)
            other.connection.Atom("RANDR Emulation");  // no other server knows it
        return OpenBackend();
    }
};

}  // namespace native
