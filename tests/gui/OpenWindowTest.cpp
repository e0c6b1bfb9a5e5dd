/*
 * Runs one demo window through the native window system, either on a backend in memory or on a
 * real X server, and checks its pixels, focus, size and closing. Desk builds the window and holds
 * everything that the tests share. Input and changes take effect only when messages are processed,
 * so the tests pump between an action and its check, and on a display they repeat the check until
 * it holds. There a second connection reads pixels and sends input, as another program would.
 */
#include "controls/YButton.h"
#include "controls/YLayoutGrid.h"
#include "controls/YPanel.h"
#include "controls/YStatic.h"
#include "controls/YWindow.h"
#include "controls/YWindowRecord.h"
#include "gui/PlainStyle.h"
#include "platform/window/Keys.h"
#include "platform/window/MemoryBackend.h"
#include "platform/window/X11Backend.h"
#include "support/WaitUntil.h"
#include "support/XServer.h"
#include "window/XProgram.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

namespace {

struct Graph : YControl {
    using YControl::YControl;
    // Adapting on both axes is what lets the layout stretch the graph.
    YAxes GetAdaptFlags() const override { return {true, true}; }
};

// Panels in a grid, each with a grid of labels and buttons, and a graph that takes the room that is left.
struct Desk {
    explicit Desk(std::unique_ptr<native::Backend> backend)
        : windows(std::make_unique<YWindowSystemNative>(std::move(backend)), std::make_unique<PlainStyle>()),
          window(nullptr, u"Demo", u"Demo") {
        window.GetWindowOptions().savesFile = false;
        auto& grid = window.AddLayout<YLayoutGrid>(2);
        grid.fillsHeight = true;
        // Four panels with two buttons each give eight buttons, stored in the order in which Tab
        // visits them.
        for (int i = 0; i < 4; i++) {
            auto& panel = window.AddChild<YPanel>(YString::FromInteger(i));
            auto& rows = panel.AddLayout<YLayoutGrid>(2);
            for (const auto* name : {u"Threshold", u"Ratio"}) {
                rows.Add(panel.AddChild<YStatic>(YString(name),
                                                 YContentDataRef::FromText(YString(std::u16string_view(name)))));
                buttons.push_back(
                    &panel.AddChild<YButton>(YString(std::u16string_view(name)), YContentDataRef::FromText(u"0 dB")));
                rows.Add(*buttons.back());
            }
            rows.fillsHeight = true;
            auto& graph = panel.AddChild<Graph>(u"Graph");
            // Without this the graphs could take the focus between the buttons, and the walk with
            // Tab would no longer have eight stops.
            graph.options.tabStop = false;
            // The graph spans both columns, below the two rows of label and button.
            rows.Add(graph, 2);
            grid.Add(panel);
        }
    }

    YWindowSystemNative& System() { return static_cast<YWindowSystemNative&>(windows.GetSystem()); }
    // Messages are handled while waiting, since the server answers in its own time and the
    // condition may depend on those answers.
    bool PumpUntil(const std::function<bool()>& done) {
        return test::WaitUntil(done, [this] { System().ProcessPendingMessages(); });
    }
    // Packs the window's own picture as 0xRRGGBB without alpha, so red 1, green 2 and blue 3
    // become 0x010203. The tests compare it with what the backend or the server shows.
    std::vector<uint32_t> Image() const {
        std::vector<uint32_t> pixels;
        for (const YColor color : std::as_const(window.GetWindowRecord().image).GetPixels())
            pixels.push_back(color.red << 16 | color.green << 8 | color.blue);
        return pixels;
    }

    // Declared before the window, so that the window system is there when the window is built and
    // is destroyed after it.
    YWindows windows;
    YWindow window;
    std::vector<YButton*> buttons;
};

}  // namespace

TEST(OpenWindow, LooksTheSameInMemoryAndOnADisplay) {
    // Outlives the block below, which ends the first Desk before the one on the display is made.
    std::vector<uint32_t> inMemory;
    {
        Desk desk(std::make_unique<native::MemoryBackend>());
        desk.window.ShowWindow();
        desk.System().ProcessPendingMessages();
        auto& backend = static_cast<native::MemoryBackend&>(desk.System().GetDesktop().GetBackend());
        inMemory = backend.Pixels(desk.System().GetNativeWindow(desk.window)).pixels;
        // The top byte is cleared because Image() leaves it at zero.
        for (uint32_t& pixel : inMemory)
            pixel &= 0xFFFFFF;
        EXPECT_EQ(inMemory, desk.Image());
    }
    // Made before the Desk and so destroyed after it: the server must outlast the connections to
    // it.
    const test::XServer server;
    Desk desk(native::OpenBackend());
    desk.window.ShowWindow();
    native::XProgram other;
    auto& backend = dynamic_cast<native::X11Backend&>(desk.System().GetDesktop().GetBackend());
    const auto window = desk.System().GetNativeWindow(desk.window);
    const YSize size = desk.window.GetSize();
    EXPECT_TRUE(desk.PumpUntil([&] {
        // The server has to answer this, and it handles the requests of a connection in order. So
        // what was drawn before is in place when the other connection reads the pixels.
        backend.Pointer();
        return other.Pixels(backend.Handle(window), {0, 0, size.width, size.height}) == inMemory;
    }));
}

TEST(OpenWindow, FollowsItsUser) {
    Desk desk(std::make_unique<native::MemoryBackend>());
    auto& user = static_cast<native::MemoryBackend&>(desk.System().GetDesktop().GetBackend());
    desk.window.ShowWindow();
    desk.window.ActivateWindow();
    desk.System().ProcessPendingMessages();
    const auto window = desk.System().GetNativeWindow(desk.window);

    EXPECT_TRUE(desk.buttons[0]->HasFocus());
    // The eighth Tab wraps around: 8 % 8 is 0, the first button again.
    for (int i = 1; i <= 8; i++) {
        user.Key(native::kTab);
        desk.System().ProcessPendingMessages();
        EXPECT_TRUE(desk.buttons[i % 8]->HasFocus()) << i;
    }

    const YSize size = desk.window.GetSize();
    const native::Rect rect = desk.System().GetDesktop().GetRect(window);
    // The rectangle holds edges, so moving the right and bottom ones makes the window 100 wider
    // and 50 higher without moving it.
    user.Resize(window, {rect.left, rect.top, rect.right + 100, rect.bottom + 50});
    desk.System().ProcessPendingMessages();
    EXPECT_EQ(desk.window.GetSize(), size + (YSize{100, 50}));
    EXPECT_EQ(user.Pixels(window).width, size.width + 100);

    desk.window.Minimize();
    EXPECT_TRUE(desk.System().GetDesktop().IsMinimised(window));
    desk.window.Restore();
    EXPECT_FALSE(desk.System().GetDesktop().IsMinimised(window));

    // A counter and not a flag, so that a second notice of the same closing would be seen.
    int closed = 0;
    desk.window.onClosed.AddHandler(&desk.window, [&](const YOnNotifyParams&) { closed++; });
    user.RequestClose(window);
    desk.System().ProcessPendingMessages();
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(desk.window.IsWindowVisible());
}

TEST(OpenWindow, CollapsesToItsCaptionOnADisplay) {
    // Runs without and with a window manager, since a manager has its own say in the size of a
    // window.
    for (const bool isManaged : {false, true}) {
        const test::XServer server(isManaged);
        Desk desk(native::OpenBackend());
        native::XProgram other;
        auto& backend = dynamic_cast<native::X11Backend&>(desk.System().GetDesktop().GetBackend());
        desk.window.ShowWindow();
        // Differs from the size that the window chose itself, so expanding must bring back the
        // size that was set.
        const YSize open = desk.window.GetSize() + YSize{30, 20};
        desk.window.SetWindowRect(YRect::At({100, 100}, open.width, open.height));
        // Goes through it twice, to show that the open height is still known after a second
        // collapse.
        for (const bool isCollapsed : {true, false, true, false}) {
            desk.window.SetCollapsed(isCollapsed);
            // Only the height comes from the style; the width stays as it was when open.
            const int height =
                isCollapsed ? desk.windows.GetDefaultStyle().GetCollapsedSize(desk.window).height : open.height;
            desk.System().GetCursorPosition();  // the server has heard all when it answers
            EXPECT_TRUE(desk.PumpUntil(other.AskManager()));
            // The size as the server knows it, seen from outside; the window's own idea of it is
            // checked after that.
            const auto size = other.SizeOf(backend.Handle(desk.System().GetNativeWindow(desk.window)));
            EXPECT_EQ(size, (native::Point{open.width, height})) << (isManaged ? "managed" : "bare");
            EXPECT_EQ(desk.window.GetSize(), (YSize{open.width, height}));
        }
    }
}

// The window of a host stands on another connection, as if in another process, and takes ours along when it ends.
TEST(OpenWindow, ServesHostsOnADisplay) {
    const test::XServer server;
    Desk desk(native::OpenBackend());
    native::XProgram host;
    int clicks = 0;
    desk.buttons[0]->onClick.AddHandler(&desk.window, [&](const YOnClickParams&) { clicks++; });
    // The host's window is destroyed under ours in the second round. The third shows that the
    // window can then be put into a new host.
    for (int time = 1; time <= 3; time++) {
        const xcb_window_t place = host.MakeWindow({200, 100, 900, 700});
        desk.window.SetNativeParent(place);
        desk.window.ShowWindow();
        const YSize size = desk.window.GetSize();
        // Reading the host's window includes ours inside it. The origin is checked too, as it must
        // follow the place of the host on the screen.
        const auto isShown = [&] {
            return host.Pixels(place, {0, 0, size.width, size.height}) == desk.Image() &&
                   desk.window.GetScreenOrigin() == YPoint{200, 100};
        };
        ASSERT_TRUE(desk.PumpUntil(isShown)) << time;

        const YPoint button = desk.buttons[0]->GetScreenOrigin();
        host.MoveTo(button.x + 5, button.y + 5);
        host.Press();
        host.Release();
        // One more click each round, so a lost or doubled click is noticed in the round where it
        // happens.
        EXPECT_TRUE(desk.PumpUntil([&] { return clicks == time; })) << time;

        // X destroys child windows along with their parent, so ours disappears without having been
        // asked.
        if (time == 2) {
            xcb_destroy_window(host.connection, place);
            host.Sync();
            EXPECT_TRUE(desk.PumpUntil([&] { return !desk.window.IsWindowVisible(); }));
        }
        desk.window.CloseAll();
        desk.window.SetNativeParent(0);
        desk.System().ProcessPendingMessages();
        // In the second round it is already destroyed.
        if (time != 2)
            xcb_destroy_window(host.connection, place);
        // Waited for so that the guard does not swallow the click of the next round.
        EXPECT_TRUE(desk.PumpUntil([&] { return desk.windows.IsClickGuardOver(); }));
    }
}

TEST(OpenWindow, ClosesAMenuByAPressBesideItOnADisplay) {
    const test::XServer server;
    Desk desk(native::OpenBackend());
    native::XProgram user;
    desk.window.ShowWindow();
    desk.window.ActivateWindow();
    int clicks = 0;
    desk.buttons[0]->onClick.AddHandler(&desk.window, [&](const YOnClickParams&) { clicks++; });
    const YPoint button = desk.buttons[0]->GetScreenOrigin();

    struct Menu : YWindow {
        explicit Menu(YControl& owner) : YWindow(&owner, {}, u"Menu") {
            placing.minimalClientSize = {100, 60};
            GetWindowOptions().isMenu = GetWindowOptions().closesWhenInactive = true;
        }
        void OnTimer() override { onTimer(); }
        std::function<void()> onTimer;
    } menu(desk.window);
    menu.GetWindowOptions().centred = false;
    // 200 pixels away from the button on both axes, so a press on the button falls beside the
    // menu.
    menu.SetWindowRect(YRect::At(button + YPoint{200, 200}, 100, 60));
    // ShowModal blocks, so the press has to come from a timer that fires inside its loop.
    menu.onTimer = [&] {
        // Stops the timer, so that the press is sent only once.
        menu.SetTimer(0);
        user.MoveTo(button.x + 5, button.y + 5);
        user.Press();
        user.Release();
    };
    menu.SetTimer(200);
    EXPECT_EQ(menu.ShowModal(), 2);
    // Handles what is left of the press and release, so that a click passed on to the button would
    // be counted before the check.
    desk.System().ProcessPendingMessages();
    EXPECT_EQ(clicks, 0);
}
