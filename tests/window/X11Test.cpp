/*
 * Drives the X11 backend against a real server, while a second client plays the host, a
 * neighbouring program or the user's hand. Most tests make windows, record messages through
 * onMessage, cause something through the other client and pump until the record, the server or the
 * screen shows the effect. The two connections have no common order, so round trips between the
 * steps make sure that one side's requests have arrived before the other looks. The tests at the
 * end start servers of their own for colors, keyboards and the clipboard.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>
#include <xcb/xfixes.h>

#include <clocale>
#include <map>
#include <stdexcept>
#include <thread>

#include "DisplayTest.h"
#include "FarDisplay.h"
#include "platform/window/Keys.h"
#include "platform/window/X11Protocol.h"
#include "support/TestFolder.h"

namespace native {

namespace {

using std::chrono::milliseconds, std::chrono::steady_clock;
using testing::Contains, testing::ElementsAre;

// Gives each pixel another color, so that a shifted, repeated or swapped row can't pass unnoticed.
// The multiplier is odd, hence no two of the first 2^24 products share their lower 24 bits; pixel
// 1, for example, is 0x3779B1. The top byte stays 0.
std::vector<std::uint32_t> Gradient(int width, int height) {
    std::vector<std::uint32_t> pixels(static_cast<std::size_t>(width * height));
    for (std::size_t i = 0; i < pixels.size(); i++)
        pixels[i] = static_cast<std::uint32_t>(i * 2654435761u) & 0xFFFFFF;
    return pixels;
}

class X11Test : public DisplayTest {
protected:
    using DisplayTest::DisplayTest;

    // A visible window whose picture has reached the screen.
    WindowId ShowWindow(Rect rect, ShowAs how = ShowAs::Normal, std::uint32_t color = 0x336699) {
        // The window is filled again on each round: what is drawn before the server shows a window
        // is lost, and one early picture might never be seen. The test looks one pixel inside the
        // corner.
        const WindowId window = desktop.Create(nullptr, "Window", rect);
        desktop.Show(window, how);
        EXPECT_TRUE(PumpUntil([&] {
            Fill(window, color);
            return other.ColorAt(rect.left + 1, rect.top + 1) == color;
        }));
        return window;
    }

    // Takes the size that the desktop knows at this moment, so it also fits after the window has
    // changed. The rows lie close together, which is why the width serves as the length of a row.
    void Fill(WindowId window, std::uint32_t color) {
        const Rect rect = desktop.GetRect(window);
        const std::vector<std::uint32_t> pixels(static_cast<std::size_t>(rect.Width() * rect.Height()), color);
        desktop.Present(window, pixels.data(), rect.Width(), {0, 0, rect.Width(), rect.Height()});
        x11.Pointer();  // the server has drawn it when it answers
    }

    // Attaches before it shows, so that the editor doesn't first appear as a window of its own. It
    // leaves the pumping to the caller; many tests wait for IsVisible() next.
    WindowId ShowEditorIn(xcb_window_t host) {
        const WindowId editor = desktop.Create(nullptr, "Editor", {0, 0, 300, 200});
        desktop.Attach(editor, host);
        desktop.Show(editor, ShowAs::Normal);
        return editor;
    }

    // As toolkits do that speak the embedding protocol.
    void TellEditor(WindowId editor, std::initializer_list<EmbedCode> codes) {
        // The codes go out in the order given, one message each, and the backend hears of them at
        // the next pump. So {kFocusIn, kFocusOut} reaches it as a pair without a turn between.
        for (EmbedCode code : codes)
            other.connection.SendMessage(x11.Handle(editor), x11.Handle(editor), "_XEMBED",
                                         std::vector<std::uint32_t>{XCB_CURRENT_TIME, code});
        other.Sync();
    }

    // Asks the server who has the keyboard. FocusWindow() tells what the desktop believes, and the
    // two may differ for a while, so tests check the one they mean.
    bool HasFocus(xcb_window_t handle) {
        const Reply<xcb_get_input_focus_reply_t> focus(
            xcb_get_input_focus_reply(other.connection, xcb_get_input_focus(other.connection), nullptr));
        return focus->focus == handle;
    }
};

// The same fixture on a server that looks like Xwayland. The mark must be set before the backend
// connects, hence it goes through the constructor and not through a later call.
class XwaylandTest : public X11Test {
protected:
    XwaylandTest() : X11Test(true) {}
};

}  // namespace

// Each test of these two suites runs twice, and GetParam() tells whether a window manager is
// there.
INSTANTIATE_TEST_SUITE_P(Display, X11Test, testing::Bool(), DisplayTest::NameOfCase);
INSTANTIATE_TEST_SUITE_P(Display, XwaylandTest, testing::Bool(), DisplayTest::NameOfCase);

TEST_P(X11Test, WindowsStandWhereTheyWerePut) {
    // A bar of 40 pixels at the lower edge asks for its room, which leaves 1080 - 40 = 1040 for
    // others. Without a window manager nobody grants that, and the whole screen counts.
    if (GetParam()) {
        const xcb_window_t bar = other.MakeWindow({0, 1040, 1920, 1080}, XCB_NONE, true);
        other.connection.SetAtoms(bar, "_NET_WM_WINDOW_TYPE", std::vector<std::string>{"_NET_WM_WINDOW_TYPE_DOCK"});
        other.connection.SetNumbers(bar, "_NET_WM_STRUT", "CARDINAL", std::vector<std::uint32_t>{0, 0, 0, 40});
        // Takes the bar away and shows it again, so that the manager meets it with its type and
        // its claim already set.
        xcb_unmap_window(other.connection, bar);
        xcb_map_window(other.connection, bar);
        other.Sync();
    }
    const Rect expected{0, 0, 1920, GetParam() ? 1040 : 1080};
    // The point lies right of a screen 1920 wide, so the answer has to come from the nearest one.
    EXPECT_TRUE(PumpUntil([&] { return desktop.ScreenAt({5000, 0}).workArea == expected; }));

    const WindowId window = ShowWindow({100, 50, 400, 250});
    EXPECT_EQ(desktop.GetRect(window), (Rect{100, 50, 400, 250}));
    EXPECT_EQ(x11.Origin(window), (Point{100, 50}));
    std::vector<Rect> sizes;
    // Set after the window has settled, so the sizes counted are those of the loop below.
    onMessage = [&](Message& message) {
        if (message.kind == Kind::Size)
            sizes.push_back(message.rect);
        return 0;
    };
    const auto start = steady_clock::now();
    // The left edge moves by 1 and the right one by 2 in each step, so each width is new, from 301
    // to 320, and each step owes one message of a new size. The last step gives {120, 50, 440,
    // 250}.
    for (int i = 1; i <= 20; i++)
        desktop.SetRect(window, {100 + i, 50, 400 + 2 * i, 250});
    EXPECT_TRUE(PumpUntil([&] { return x11.Origin(window) == Point{120, 50}; }));
    const bool isBusy = steady_clock::now() - start > milliseconds(200);  // then what comes late counts as the user's
    Rest();
    // An older size reported late by the server would set the window back and add a message, which
    // makes more than 20.
    EXPECT_TRUE(isBusy || sizes.size() == 20) << "no older size comes back: " << sizes.size();
    EXPECT_EQ(desktop.GetRect(window), (Rect{120, 50, 440, 250}));
}

TEST_P(X11Test, ShowsEveryPixel) {
    const WindowId window = ShowWindow({100, 50, 400, 250});
    // Rows of 310 pixels for a window of 300: whoever takes the width for the length of a row
    // shows a slanted picture.
    const std::vector<std::uint32_t> pixels = Gradient(310, 200);
    // Two halves, so the second call must also begin at row 100 of the source and not at its
    // start.
    desktop.Present(window, pixels.data(), 310, {0, 0, 300, 100});
    desktop.Present(window, pixels.data(), 310, {0, 100, 300, 200});
    x11.Pointer();
    const std::vector<std::uint32_t> shown = other.Pixels(x11.Handle(window), {0, 0, 300, 200});
    // Compares 300 pixels of each row and skips the 10 at its end that don't belong to the window.
    // It stops at the first wrong row and names it.
    for (int y = 0; y < 200; y++)
        ASSERT_TRUE(std::equal(&shown[y * 300u], &shown[y * 300u] + 300, &pixels[y * 310u])) << y;

    const Rect parts[] = {{0, 0, 300, 100}};
    desktop.SetShape(window, parts);
    // Screen (110, 151) is (10, 101) in the window, just below the part that remains; (110, 149)
    // is (10, 99), just inside it.
    EXPECT_TRUE(PumpUntil([&] { return other.ColorAt(110, 151) != pixels[101 * 310 + 10]; }));
    EXPECT_EQ(other.ColorAt(110, 149), pixels[99 * 310 + 10]);
}

TEST_P(X11Test, KeysReachTheActiveWindow) {
    const WindowId a = ShowWindow({100, 50, 400, 250}), b = ShowWindow({500, 50, 800, 250});
    std::vector<std::string> heard;
    onMessage = [&](Message& message) {
        const std::string name = message.window == a ? "A" : "B";
        if (message.kind == Kind::FocusGot || message.kind == Kind::FocusLost)
            heard.push_back(name + (message.kind == Kind::FocusGot ? " got" : " lost"));
        if (message.kind == Kind::KeyDown)
            heard.push_back(name + " " + std::to_string(message.key));
        if (message.kind == Kind::Character)
            heard.push_back(name + " " + ToUtf8(std::u16string_view(&message.character, 1)));
        return 1;
    };
    desktop.Activate(a);
    // Drops what the first activation and the opening of the windows caused, so that the record
    // starts with A active.
    heard.clear();
    desktop.Activate(b);
    desktop.Activate(a);
    desktop.Activate(b);
    // No pump lies between, so Activate() itself has to tell both windows, first the one that
    // loses the keys.
    EXPECT_THAT(heard, ElementsAre("A lost", "B got", "B lost", "A got", "A lost", "B got"));
    heard.clear();
    // The server sends keys to the window that has its focus, and the desktop's own idea of it
    // runs ahead.
    ASSERT_TRUE(PumpUntil([&] { return HasFocus(x11.Handle(b)); }));
    constexpr int kShiftCode = 50, kLetterA = 38;  // places on every PC keyboard
    other.KeyDown(kShiftCode);
    other.KeyDown(kLetterA);
    other.KeyUp(kLetterA);
    other.KeyUp(kShiftCode);
    EXPECT_TRUE(PumpUntil([&] { return heard.size() >= 3; }));
    // Shift is key 16 and makes no character; the letter comes as the key 65 and then as the
    // character "A". Releases are not recorded.
    EXPECT_THAT(heard, ElementsAre("B 16", "B 65", "B A"));

    heard.clear();
    const xcb_window_t foreign = other.MakeWindow({900, 50, 1000, 250}, XCB_NONE, GetParam());
    xcb_set_input_focus(other.connection, XCB_INPUT_FOCUS_PARENT, foreign, XCB_CURRENT_TIME);
    other.Sync();
    EXPECT_TRUE(PumpUntil([&] { return !heard.empty(); }));
    // The foreign window isn't ours, so one loss is all there is to tell.
    EXPECT_THAT(heard, ElementsAre("B lost"));
}

TEST_P(X11Test, FollowsTheKeyboardLayout) {
    const WindowId window = ShowWindow({100, 50, 400, 250});
    std::string typed;
    onMessage = [&](Message& message) {
        if (message.kind == Kind::Character)
            typed += ToUtf8(std::u16string_view(&message.character, 1));
        return 1;
    };
    constexpr int kLeftOfX = 52;  // where "z" stands on a US keyboard
    // One place on the keyboard, three layouts in a row: it writes "z", then "y", then "z" again.
    // The backend is connected all the time and must notice each change, also the one back.
    for (const std::string layout : {"us", "de", "us"}) {
        ASSERT_EQ(std::system(("setxkbmap " + layout).c_str()), 0);
        desktop.Activate(window);
        ASSERT_TRUE(PumpUntil([&] { return HasFocus(x11.Handle(window)); }));
        // Waits for this round's character, so that the layout doesn't change under a key that is
        // still on its way.
        const std::size_t before = typed.size();
        other.KeyDown(kLeftOfX);
        other.KeyUp(kLeftOfX);
        EXPECT_TRUE(PumpUntil([&] { return typed.size() > before; }));
    }
    EXPECT_EQ(typed, "zyz");
}

// The modifier is let go first. At the release of the other key the layout alone would call it a
// letter, but whoever saw Home go down must see Home come up, or it would seem held for ever.
TEST_P(X11Test, AKeyIsReleasedAsWhatItWasPressed) {
    ASSERT_EQ(std::system("setxkbmap de neo"), 0);
    const WindowId window = ShowWindow({100, 50, 400, 250});
    std::vector<int> down, up;
    onMessage = [&](Message& message) {
        if (message.kind == Kind::KeyDown || message.kind == Kind::KeyUp)
            (message.kind == Kind::KeyDown ? down : up).push_back(message.key);
        return 1;
    };
    desktop.Activate(window);
    ASSERT_TRUE(PumpUntil([&] { return HasFocus(x11.Handle(window)); }));
    constexpr int kModifier = 108, kU = 38;  // which is "Home" with this modifier
    other.KeyDown(kModifier);
    other.KeyDown(kU);
    other.KeyUp(kModifier);
    other.KeyUp(kU);
    EXPECT_TRUE(PumpUntil([&] { return up.size() == 2; }));
    // The modifier itself has no key number of its own here and comes as 0 both times.
    EXPECT_THAT(down, ElementsAre(0, kHome));
    EXPECT_THAT(up, ElementsAre(0, kHome));
}

TEST_P(X11Test, SurvivesEverythingThatAHostDoesToItsWindow) {
    const xcb_window_t host = other.MakeWindow({100, 100, 500, 400}, XCB_NONE, GetParam());
    const xcb_window_t second = other.MakeWindow({600, 100, 1000, 400});
    const WindowId window = desktop.Create(nullptr, "Editor", {0, 0, 300, 200});
    std::vector<Kind> heard;
    onMessage = [&](Message& message) {
        // Holds the pointer as an editor does during a drag, so that the host's changes meet a
        // window in the middle of one.
        if (message.kind == Kind::MouseDown)
            desktop.Capture(message.window);
        // The server forgets the picture whenever the window was hidden or made anew; without
        // painting again isShown could not come true.
        if (message.kind == Kind::Paint)
            Fill(message.window, 0x336699);
        heard.push_back(message.kind);
        return 0;
    };
    desktop.Attach(window, host);
    desktop.Show(window, ShowAs::Normal);
    // Needs the full width as well as the color, since a window cut off by a smaller host must not
    // lose its own size.
    const auto isShown = [&] {
        const Rect rect = desktop.GetRect(window);
        return rect.Width() == 300 && other.ColorAt(rect.left + 5, rect.top + 5) == 0x336699;
    };
    ASSERT_TRUE(PumpUntil(isShown));
    const Rect place = desktop.GetRect(window);
    other.MoveTo(place.left + 10, place.top + 10);
    other.Press();
    ASSERT_TRUE(PumpUntil([&] { return desktop.CaptureWindow() == window; }));

    // The host becomes smaller than the editor of 300 by 200 and is hidden, all while the button
    // is down.
    const std::uint32_t size[] = {200, 150};
    xcb_configure_window(other.connection, host, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, size);
    xcb_unmap_window(other.connection, host);
    other.Sync();
    EXPECT_TRUE(PumpUntil([&] { return !desktop.IsVisible(window); }));
    // The manager puts a hidden window back on the root. Moving the host before that would let the
    // manager's move come last and undo it.
    EXPECT_TRUE(PumpUntil([&] { return other.ParentOf(host) == other.connection.Root(); })) << "free of its frame";
    xcb_reparent_window(other.connection, host, second, 20, 30);
    xcb_map_window(other.connection, host);
    other.Sync();
    EXPECT_TRUE(PumpUntil([&] { return desktop.IsVisible(window) && isShown(); }));
    // The second window stands at (600, 100) and the host at (20, 30) within it, which gives (620,
    // 130). The size is still 300 by 200.
    EXPECT_EQ(desktop.GetRect(window), (Rect{620, 130, 920, 330}));

    heard.clear();
    other.MoveTo(630, 140);
    // Ends the old drag and begins another, so that the capture is certainly a new one when the
    // host is destroyed.
    other.Release();
    other.Press();
    ASSERT_TRUE(PumpUntil([&] { return desktop.CaptureWindow() == window; }));
    heard.clear();
    // The server destroys the windows inside along with it, so the editor's own is gone without
    // any call of ours.
    xcb_destroy_window(other.connection, host);
    other.Sync();
    EXPECT_TRUE(PumpUntil([&] { return !desktop.IsAttached(window); }));
    // Whoever held the pointer has to hear that it no longer does, or it would wait for a release
    // that never comes.
    EXPECT_THAT(heard, Contains(Kind::CaptureLost));
    other.Release();
    // Between two hosts the window exists for the desktop but not for the server. Changing its
    // size and drawing must still be possible without harm.
    desktop.SetRect(window, {0, 0, 310, 200});
    Fill(window, 0);
    // The number of a destroyed window is no host any more, and that has to be told instead of
    // ignored.
    EXPECT_THROW(desktop.Attach(window, host), std::runtime_error);

    desktop.SetRect(window, {0, 0, 300, 200});
    // The same window gets a place again, now in a host that lives.
    desktop.Attach(window, second);
    desktop.Show(window, ShowAs::Normal);
    EXPECT_TRUE(PumpUntil(isShown));
    // The host 0 means none: the window stands on the screen by itself.
    desktop.Attach(window, 0);
    desktop.Show(window, ShowAs::Normal);
    EXPECT_TRUE(PumpUntil(isShown)) << "free again";

    desktop.Attach(window, second);
    // Another client moves the editor's window to the root, and the desktop has to take this as
    // the end of the attachment.
    xcb_reparent_window(other.connection, x11.Handle(window), other.connection.Root(), 0, 0);  // as GTK 2 does
    other.Sync();
    EXPECT_TRUE(PumpUntil([&] { return !desktop.IsAttached(window); }));
}

// Some desktops take the focus from every window that they saw being made.
TEST_P(X11Test, TheDesktopDoesNotSeeAWindowThatIsMadeForAHost) {
    const xcb_window_t host = other.MakeWindow({100, 100, 500, 400}, XCB_NONE, GetParam());
    // Tells this client of each window made directly on the root, which is how a desktop learns of
    // them.
    const std::uint32_t births = XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY;
    xcb_change_window_attributes(other.connection, other.connection.Root(), XCB_CW_EVENT_MASK, &births);
    other.Sync();
    const WindowId editor = ShowEditorIn(host);
    const WindowId dialog = desktop.Create(nullptr, "Dialog", {600, 100, 700, 200}, editor);
    other.Sync();
    std::vector<xcb_window_t> seen;
    // A deadline of now takes what has already arrived and doesn't wait for more.
    while (const auto event = other.connection.NextEvent(steady_clock::now()))
        if (EventType(*event) == XCB_CREATE_NOTIFY)
            seen.push_back(reinterpret_cast<const xcb_create_notify_event_t&>(*event).window);
    // The dialog stands on the root and proves that the listening works; otherwise the absence of
    // the editor would mean nothing.
    EXPECT_THAT(seen, Contains(x11.Handle(dialog)));
    // It must be born inside the host. Made on the root and moved afterwards, it would be seen.
    EXPECT_THAT(seen, testing::Not(Contains(x11.Handle(editor))));
}

// The host has asked for its window, but its connection holds the request back for a moment.
TEST_P(X11Test, FindsAHostWindowThatTheServerHearsOfTooLate) {
    // The number is chosen on this side, so it can be handed to an editor before the server knows
    // of any such window.
    const xcb_window_t host = xcb_generate_id(other.connection);
    xcb_create_window(other.connection, XCB_COPY_FROM_PARENT, host, other.connection.Root(), 0, 0, 300, 200, 0,
                      XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, 0, nullptr);
    const WindowId window = desktop.Create(nullptr, "Editor", {0, 0, 300, 200});
    // The request lies in the connection's buffer until this flush, 20 milliseconds later. The
    // thread is joined at the end of the test.
    const std::jthread late([this] {
        std::this_thread::sleep_for(milliseconds(20));
        xcb_flush(other.connection);
    });
    // A single look at the server would find nothing and fail, so Attach() has to give the host a
    // little time.
    EXPECT_NO_THROW(desktop.Attach(window, host));
    EXPECT_EQ(other.ParentOf(x11.Handle(window)), host);
}

TEST_P(X11Test, TheHostHearsTheKeysThatAreItsOwn) {
    const xcb_window_t host = other.MakeWindow({100, 100, 500, 400}, XCB_NONE, GetParam());
    const xcb_window_t frame = other.MakeWindow({0, 0, 300, 200}, host);  // does nothing with keys
    // Qt's windows have these.
    for (const std::string property : {"_XEMBED_INFO", "WM_CLIENT_LEADER"})
        other.connection.SetNumbers(host, property, property, std::vector<std::uint32_t>{0, 1});
    const WindowId window = ShowEditorIn(frame);
    // Counts each key that the editor hears, used or not. It uses Down alone, so all others may go
    // on to the host.
    int ours = 0;
    onMessage = [&](Message& message) {
        ours += message.kind == Kind::KeyDown;
        return message.key == kDown;
    };
    std::vector<int> codes;
    // Collects the codes of presses that reached the host window itself and empties the queue. The
    // frame between is left out, so a key sent there doesn't count.
    const auto hostHas = [&](std::size_t count) {
        while (const auto event = other.connection.NextEvent(steady_clock::now())) {
            const auto& key = reinterpret_cast<const xcb_key_press_event_t&>(*event);
            if (EventType(*event) == XCB_KEY_PRESS && key.event == host)
                codes.push_back(key.detail);
        }
        return codes.size() >= count;
    };
    constexpr int kSpaceCode = 65, kDownCode = 116, kF1Code = 67;
    constexpr int kEscapeCode = 9, kEnterCode = 36, kNumPadEnterCode = 104, kControlCode = 37;
    ASSERT_TRUE(PumpUntil([&] { return desktop.IsVisible(window); }));
    const Point middle = desktop.ToScreen(window, {150, 100});
    other.MoveTo(middle.x, middle.y);

    // Sets the focus again on each round, because the window manager may give it away after the
    // first.
    ASSERT_TRUE(PumpUntil([&] {
        xcb_set_input_focus(other.connection, XCB_INPUT_FOCUS_PARENT, host, XCB_CURRENT_TIME);
        return HasFocus(host);
    }));
    for (int code : {kSpaceCode, kEnterCode}) {
        other.KeyDown(code);
        other.KeyUp(code);
    }
    // Both keys belong to the host at once: the editor must not even be asked.
    EXPECT_TRUE(PumpUntil([&] { return hostHas(2); })) << "it has the focus, though the pointer is over the editor";
    EXPECT_EQ(ours, 0);
    other.KeyDown(kF1Code);
    other.KeyUp(kF1Code);
    EXPECT_TRUE(PumpUntil([&] { return hostHas(3); }));
    // F1 is the exception: the editor hears it first, returns 0, and the host gets it after all.
    // The exchange also clears the count for the next part.
    EXPECT_EQ(std::exchange(ours, 0), 1) << "the editor was asked for help, and had none";

    desktop.Activate(window);
    ASSERT_TRUE(PumpUntil([&] { return HasFocus(x11.Handle(window)); }));
    for (int code : {kDownCode, kSpaceCode}) {
        other.KeyDown(code);
        other.KeyUp(code);
    }
    // The list goes on from the three before: Down is used up by the editor, so the fourth entry
    // is Space.
    EXPECT_TRUE(PumpUntil([&] { return hostHas(4); }));
    EXPECT_EQ(ours, 2);
    EXPECT_THAT(codes, ElementsAre(kSpaceCode, kEnterCode, kF1Code, kSpaceCode))
        << "without the one that the editor used";

    // Gives five keys to one of our windows and returns those that came through to the host. Both
    // records are cleared after the focus has arrived, so that nothing from before gets into the
    // answer.
    const auto pressAll = [&](WindowId active) {
        desktop.Activate(active);
        EXPECT_TRUE(PumpUntil([&] { return HasFocus(x11.Handle(active)); }));
        codes.clear();
        ours = 0;
        for (int code : {kEscapeCode, kEnterCode, kNumPadEnterCode, kSpaceCode, kF1Code}) {
            other.KeyDown(code);
            other.KeyUp(code);
        }
        // Our window must hear all five, whatever happens to them afterwards.
        EXPECT_TRUE(PumpUntil([&] { return ours == 5; }));
        // The round trip brings what we sent on to the server, and the sync brings it to the other
        // client. Only then does a key that is missing count as kept back.
        x11.Pointer();
        other.Sync();
        // Asks for no number; it is called for the collecting.
        hostHas(0);
        return codes;
    };
    const WindowId ourDialog = desktop.Create(nullptr, "Presets", {600, 300, 700, 400}, window);
    desktop.Show(ourDialog, ShowAs::Normal);
    EXPECT_THAT(pressAll(ourDialog), ElementsAre(kSpaceCode)) << "the song plays while a dialog is open";
    // The editor passes on four of the five. Enter is left out as long as the host bears the marks
    // of Qt.
    EXPECT_THAT(pressAll(window), ElementsAre(kEscapeCode, kNumPadEnterCode, kSpaceCode, kF1Code))
        << "Enter presses a button of Qt";
    // Stays down during the next two calls, so each of their keys comes with Ctrl.
    other.KeyDown(kControlCode);
    Rest();
    EXPECT_THAT(pressAll(window), Contains(kEnterCode)) << "with Ctrl it is a command";
    EXPECT_THAT(pressAll(ourDialog), ElementsAre()) << "with Ctrl it doesn't play";
    other.KeyUp(kControlCode);
    // Takes away one of the two marks; the other alone must not be enough.
    xcb_delete_property(other.connection, host, other.connection.Atom("WM_CLIENT_LEADER"));
    EXPECT_THAT(pressAll(window), Contains(kEnterCode)) << "JUCE only looks like Qt";

    // Newer toolkits select other events, and hear only what is sent to them alone.
    const std::uint32_t none = XCB_EVENT_MASK_NO_EVENT;
    // The host selects no events from here on. An event sent with an empty mask goes to the client
    // that made the window, so such a host can still hear it.
    xcb_change_window_attributes(other.connection, host, XCB_CW_EVENT_MASK, &none);
    EXPECT_THAT(pressAll(window), ElementsAre(kSpaceCode, kF1Code)) << "hands press Escape and Enter once too often";
    EXPECT_THAT(pressAll(ourDialog), ElementsAre()) << "Space would press a button";
    // With a window manager the open dialog is another window of the host's program; without one,
    // the host's own window bears the state.
    const xcb_window_t dialog = GetParam() ? other.MakeWindow({600, 100, 700, 200}, XCB_NONE, true) : host;
    Rest();
    other.connection.SetAtoms(dialog, "_NET_WM_STATE", std::vector<std::string>{"_NET_WM_STATE_MODAL"});
    other.Sync();
    EXPECT_THAT(pressAll(window), ElementsAre()) << "an open dialog has buttons that they would press";
    const std::uint32_t keys = XCB_EVENT_MASK_KEY_PRESS;
    // The host selects keys again, but its dialog is still open, so our dialog keeps Space to
    // itself.
    xcb_change_window_attributes(other.connection, host, XCB_CW_EVENT_MASK, &keys);
    EXPECT_THAT(pressAll(ourDialog), ElementsAre()) << "Space would answer the host's question";
}

// JUCE speaks the embedding protocol, too, but has nobody in its frame who hands a key on.
TEST_P(X11Test, KeysPassAFrameThatOnlySeemsToEmbed) {
    // Two frames between host and editor that differ in one flag: with it, Space goes to the
    // frame, and without it, past the frame to the host.
    for (const bool isSocket : {false, true}) {
        const xcb_window_t host = other.MakeWindow({100, 100, 500, 400}, XCB_NONE, GetParam());
        const xcb_window_t frame = other.MakeWindow({0, 0, 300, 200}, host, isSocket);
        const WindowId editor = ShowEditorIn(frame);
        // Lets the editor believe that it is embedded, which alone must not decide where the keys
        // go.
        TellEditor(editor, {kFocusIn});
        Rest();  // the window manager has given the host the focus
        const WindowId dialog = desktop.Create(nullptr, "Presets", {600, 100, 700, 200}, editor);
        desktop.Show(dialog, ShowAs::Normal);
        constexpr int kEscapeCode = 9, kSpaceCode = 65;
        // The editor and its dialog take turns, for Escape goes on from the editor but not from
        // the dialog.
        for (const WindowId active : {editor, dialog}) {
            desktop.Activate(active);
            ASSERT_TRUE(PumpUntil([&] { return HasFocus(x11.Handle(active)); }));
            for (int code : {kEscapeCode, kSpaceCode}) {
                other.KeyDown(code);
                other.KeyUp(code);
            }
            // Keeps the window that got each key last, by key code.
            std::map<int, xcb_window_t> receivers;
            EXPECT_TRUE(PumpUntil([&] {
                while (const auto event = other.connection.NextEvent(steady_clock::now()))
                    if (EventType(*event) == XCB_KEY_PRESS)
                        receivers[As<xcb_key_press_event_t>(*event).detail] = As<xcb_key_press_event_t>(*event).event;
                // Space was pressed after Escape, so once it is here, an Escape that was passed on
                // would have come too.
                return receivers.contains(kSpaceCode);
            }));
            EXPECT_EQ(receivers[kSpaceCode], isSocket ? frame : host);
            // A key that nobody got is not in the map, and looking it up gives 0, which is
            // XCB_NONE.
            EXPECT_EQ(receivers[kEscapeCode], active == editor ? frame : static_cast<xcb_window_t>(XCB_NONE))
                << "which a hand presses once too often";
        }
        desktop.Destroy(editor);
    }
}

TEST_P(X11Test, APressElsewhereClosesAPopup) {
    const WindowId editor = ShowWindow({100, 50, 400, 250});
    desktop.Activate(editor);
    const WindowId menu = ShowWindow({150, 100, 250, 300}, ShowAs::Popup, 0x445566);
    // The menu is active before the recording starts, so the change from the editor to it isn't
    // part of the list.
    desktop.Activate(menu);
    std::vector<std::string> heard;
    onMessage = [&](Message& message) {
        const std::string name = message.window == menu ? "menu" : "editor";
        if (message.kind == Kind::MouseDown)
            heard.push_back(name + " press");
        if (message.kind == Kind::KeyDown)
            heard.push_back(name + " key");
        if (message.kind == Kind::FocusLost)
            heard.push_back(name + " lost");
        return 0;
    };
    constexpr int kDownCode = 116;
    other.KeyDown(kDownCode);
    other.KeyUp(kDownCode);
    // Inside the menu, which covers (150, 100) to (250, 300): an ordinary press that must not
    // close anything.
    other.MoveTo(160, 110);
    other.Press();
    other.Release();
    EXPECT_TRUE(PumpUntil([&] { return heard.size() >= 2; }));
    // Outside both windows. The menu has to notice this press although it isn't made in any window
    // of ours.
    other.MoveTo(1000, 900);
    other.Press();
    other.Release();
    EXPECT_TRUE(PumpUntil([&] { return heard.size() >= 3; }));
    // The press outside appears as the loss alone, not as a press, and the editor hears of none of
    // it.
    EXPECT_THAT(heard, ElementsAre("menu key", "menu press", "menu lost"));
}

TEST_P(X11Test, ADragThatHoldsThePointerCountsEveryMovementOnce) {
    const WindowId window = ShowWindow({100, 50, 400, 250});
    // The window's center, to which the pointer is put back after each movement, as a knob does
    // that turns without end.
    const Point middle{250, 150};
    other.MoveTo(middle.x, middle.y);
    Pump();
    int way = 0;
    onMessage = [&](Message& message) {
        if (message.kind != Kind::MouseMove)
            return 0;
        // Measured on the screen from the center, so it is right as long as each movement is
        // counted from where the pointer was put back.
        const int moved = desktop.ToScreen(window, {message.x, message.y}).x - middle.x;
        way += moved;
        // The message that the warp itself causes shows no distance and must not lead to another
        // warp.
        if (moved)
            desktop.WarpPointer(middle);
        // This movement may reach the server right after the warp. Taken for part of the older
        // ones it would be lost, or counted twice.
        if (moved == 7)
            other.MoveBy(2, 0);  // the hand goes on at once
        return 0;
    };
    for (int i = 0; i < 20; i++) {
        other.MoveBy(3, 0);
        other.MoveBy(4, 0);
        // The next round starts from the center again, or its distances would contain those of
        // this one.
        EXPECT_TRUE(PumpUntil([&] { return desktop.Pointer() == middle; }));
    }
    // Each of 20 rounds brings 3 + 4 from the loop and 2 from the handler: 20 * 9 = 180.
    EXPECT_EQ(way, 180);
}

TEST_P(X11Test, AWindowThatGrowsBelowAFingerKeepsIt) {
    const WindowId window = ShowWindow({100, 50, 400, 250});
    std::vector<int> moves;
    onMessage = [&](Message& message) {
        if (message.kind == Kind::MouseMove)
            moves.push_back(message.modifiers);
        return 1;
    };
    other.MoveTo(200, 100);
    other.Press();
    // The messages of the press itself are over before the list is cleared.
    Rest();
    moves.clear();
    xcb_enter_notify_event_t entry{};  // what the server sends then: it names no button
    entry.response_type = XCB_ENTER_NOTIFY;
    entry.event = x11.Handle(window);
    // Sent with an empty mask, the event goes to the client that made the window, whatever that
    // has selected.
    xcb_send_event(other.connection, 0, entry.event, XCB_EVENT_MASK_NO_EVENT, reinterpret_cast<const char*>(&entry));
    other.Sync();
    Rest();
    other.MoveBy(5, 0);
    EXPECT_TRUE(PumpUntil([&] { return !moves.empty(); }));
    // The button is still down, though the event before claimed none. A drag that believed it
    // would end here.
    EXPECT_THAT(moves, ElementsAre(kLeftButton));
    other.Release();
}

TEST_P(X11Test, MinimisesAndComesBack) {
    const WindowId window = ShowWindow({100, 50, 400, 250});
    desktop.Show(window, ShowAs::Minimised);
    // Any other color at this place means that the window has left the screen.
    EXPECT_TRUE(PumpUntil([&] { return other.ColorAt(110, 60) != 0x336699; }));
    EXPECT_TRUE(desktop.IsMinimised(window)) << "whatever older report of the window manager comes now";
    desktop.Show(window, ShowAs::Restored);
    EXPECT_TRUE(PumpUntil([&] {
        // Paints on each round, since the picture didn't survive the time out of sight.
        Fill(window, 0x336699);
        return other.ColorAt(110, 60) == 0x336699;
    }));
    EXPECT_FALSE(desktop.IsMinimised(window));
}

TEST_P(X11Test, ShowsItsOwnPointer) {
    const WindowId window = ShowWindow({100, 50, 400, 250});
    // Four pixels of the same red with the alpha 255, 128, 49 and 0, for a pointer that is 2 wide.
    // The limit of 50 parts them between the second and the third.
    const std::vector<std::uint32_t> picture{0xFFFF0000, 0x80FF0000, 0x31FF0000, 0x00FF0000};
    const CursorId cursor = desktop.MakeCursor(picture, 2, {1, 1}, 50);
    desktop.SetCursor(window, cursor);
    other.MoveTo(110, 60);
    // The pointer and its picture are set at the server before the other connection asks for them.
    x11.Pointer();
    // The extension wants to hear a client's version before any other request. Nobody needs the
    // answer.
    xcb_xfixes_query_version(other.connection, 4, 0);
    const Reply<xcb_xfixes_get_cursor_image_reply_t> image(
        xcb_xfixes_get_cursor_image_reply(other.connection, xcb_xfixes_get_cursor_image(other.connection), nullptr));
    ASSERT_TRUE(image);
    ASSERT_EQ(image->width * image->height, 4);
    const std::uint32_t* pixels = xcb_xfixes_get_cursor_image_cursor_image(image.get());
    // From 50 on a pixel is wholly opaque, so 128 becomes 255, and 49 vanishes with its color.
    // There is nothing between.
    EXPECT_THAT(std::vector(pixels, pixels + 4), ElementsAre(0xFFFF0000, 0xFFFF0000, 0u, 0u));
    desktop.FreeCursor(cursor);
}

TEST_P(X11Test, TakesDroppedFiles) {
    const WindowId window = ShowWindow({100, 50, 400, 250});
    desktop.AcceptFiles(window, true);
    x11.Pointer();
    X11Connection& source = other.connection;
    const xcb_window_t from = other.MakeWindow({900, 50, 1000, 250}), to = x11.Handle(window);
    // The window announces version 5 of the protocol; without this property no program would offer
    // it files.
    EXPECT_THAT(source.GetProperty(to, source.Atom("XdndAware")).Numbers(), ElementsAre(5u));
    std::vector<std::string> files;
    Point place;
    onMessage = [&](Message& message) {
        // Takes the files of any message, so a second delivery would show as doubled names.
        files.insert(files.end(), message.files.begin(), message.files.end());
        if (message.kind == Kind::DropFiles)
            place = {message.x, message.y};
        return 0;
    };
    using Data = std::vector<std::uint32_t>;
    const std::uint32_t list = source.Atom("text/uri-list");
    // The receiver fetches the names from the owner of this selection, so there has to be one
    // before the drop.
    xcb_set_selection_owner(source, from, source.Atom("XdndSelection"), XCB_CURRENT_TIME);
    // The version stands in the top byte. The lowest bit is 0, which means that the types follow
    // here, at most three.
    source.SendMessage(to, to, "XdndEnter", Data{from, 5u << 24, list});
    // A place on the screen, x in the upper half and y in the lower one: (120, 80).
    source.SendMessage(to, to, "XdndPosition", Data{from, 0, 120u << 16 | 80, 0, source.Atom("XdndActionCopy")});
    source.SendMessage(to, to, "XdndDrop", Data{from, 0, 0});
    bool finished = false;
    EXPECT_TRUE(PumpUntil([&] {
        // This side has to answer during the pumping, because the names are asked for only after
        // the messages have come.
        while (const auto event = source.NextEvent(steady_clock::now())) {
            if (EventType(*event) == XCB_SELECTION_REQUEST) {
                const auto& request = reinterpret_cast<const xcb_selection_request_event_t&>(*event);
                // Holds a comment, a name with an escaped space, one with a computer's name before
                // the path, and an address that is no file.
                source.SetText(request.requestor, request.property, list,
                               "# two\r\nfile:///tmp/a%20b.wav\r\nfile://here/tmp/\xC3\xA9.wav\r\nhttp://x/y\r\n");
                TellThatItIsThere(source, request);
                other.Sync();
            } else if (EventType(*event) == XCB_CLIENT_MESSAGE) {
                const auto& message = reinterpret_cast<const xcb_client_message_event_t&>(*event);
                // The second number tells whether the drop was accepted; a mere end isn't enough.
                finished |= message.type == source.Atom("XdndFinished") && message.data.data32[1] == 1;
            }
        }
        return finished && !files.empty();
    }));
    EXPECT_THAT(files, ElementsAre("/tmp/a b.wav", "/tmp/\xC3\xA9.wav"));
    // The window's corner is at (100, 50), so (120, 80) on the screen is (20, 30) within it.
    EXPECT_EQ(place, (Point{20, 30}));
}

// Each question to such a display would let the host stand still.
TEST_P(X11Test, AFarDisplayLeavesTheHostItsTime) {
    constexpr milliseconds kWay(50);
    // Must come before the next line, which connects to whatever DISPLAY names, and must outlive
    // it. The fixture's own desktop stays on the near display.
    const FarDisplay display(kWay);
    Desktop distant(OpenBackend());
    const xcb_window_t host = other.MakeWindow({100, 100, 400, 300});
    const WindowId editor = distant.Create(nullptr, "Editor", {0, 0, 300, 200});
    distant.Attach(editor, host);
    distant.Show(editor, ShowAs::Normal);
    Point pointer;
    distant.SetProcedure([&](Message& message) {
        // The clock covers the questions an editor asks in each message, the pointer and the
        // modifiers. One round trip would take at least the whole way, so they have to be answered
        // from what is known.
        const auto start = steady_clock::now();
        if (message.kind == Kind::MouseMove && distant.Modifiers() == 0)
            pointer = distant.ToWindow(editor, distant.Pointer());
        EXPECT_LT(steady_clock::now() - start, kWay);
        return 0;
    });
    int turns = 0;
    steady_clock::duration time{};
    // Adds up the time spent inside the turns, which is what the host would have to wait. The
    // pauses between them don't count.
    const auto runUntil = [&](const std::function<bool()>& done) {
        return test::WaitUntil([&] {
            const auto start = steady_clock::now();
            const HostCall call(distant);
            for (Message message; distant.Poll(message);)
                distant.Dispatch(message);
            distant.FollowHost(editor);
            const bool isDone = done();
            time += steady_clock::now() - start;
            turns++;
            return isDone;
        });
    };
    // Both must hold: a hidden window may still know its old corner.
    const auto stands = [&](Point corner) {
        return distant.IsVisible(editor) && distant.ToScreen(editor, {}) == corner;
    };
    EXPECT_TRUE(runUntil([&] { return stands({100, 100}); }));
    // Opening and attaching may ask the server, so the measuring starts afterwards.
    turns = 0;
    time = {};
    other.MoveTo(150, 120);
    // (150, 120) on the screen is (50, 20) in the editor at (100, 100).
    EXPECT_TRUE(runUntil([&] { return pointer == Point{50, 20}; }));
    const std::uint32_t corner[] = {200, 150};
    xcb_configure_window(other.connection, host, XCB_CONFIG_WINDOW_X | XCB_CONFIG_WINDOW_Y, corner);
    other.Sync();
    EXPECT_TRUE(runUntil([&] { return stands({200, 150}); }));
    xcb_unmap_window(other.connection, host);
    other.Sync();
    EXPECT_TRUE(runUntil([&] { return !distant.IsVisible(editor); }));
    xcb_map_window(other.connection, host);
    other.Sync();
    EXPECT_TRUE(runUntil([&] { return stands({200, 150}); }));
    // On average a turn may take 25 milliseconds. One question in each would cost 50 or more.
    EXPECT_LT(time, turns * kWay / 2);
}

// So may a near one seem, when its server was busy at the start.
TEST_P(X11Test, AHostOnAFarDisplayIsSeldomAskedWhereItsWindowsAre) {
    const FarDisplay display(milliseconds(6));
    Desktop distant(OpenBackend());
    // Two main windows of the host and a frame that moves from one to the other later.
    const xcb_window_t first = other.MakeWindow({100, 100, 400, 300}), second = other.MakeWindow({500, 100, 800, 300});
    const xcb_window_t frame = other.MakeWindow({0, 0, 300, 200}, first);
    const WindowId editor = distant.Create(nullptr, "Editor", {0, 0, 300, 200});
    const WindowId dialog = distant.Create(nullptr, "Dialog", {0, 0, 100, 100}, editor);
    distant.Attach(editor, frame);
    distant.Show(editor, ShowAs::Normal);
    int turns = 0;
    // Each turn is followed by a sleep until the server sends something, 50 milliseconds at most.
    // So the number of turns shows how often answers came.
    const auto runFor = [&](milliseconds time) {
        for (const auto end = steady_clock::now() + time; steady_clock::now() < end; turns++) {
            distant.RunTurn([&] {
                for (Message message; distant.Poll(message);)
                    distant.Dispatch(message);
                distant.FollowHost(editor);
            });
            pollfd input{distant.Descriptor(), POLLIN, 0};
            poll(&input, 1, 50);  // as the editor's timer wakes the host
        }
    };
    // Shows and hides the dialog, so that its owner is looked up anew, and reads from the server
    // whom it belongs to.
    const auto findOwner = [&] {
        distant.Show(dialog, ShowAs::Normal);
        distant.Show(dialog, ShowAs::Hidden);
        const xcb_window_t handle = dynamic_cast<X11Backend&>(distant.GetBackend()).Handle(dialog);
        distant.Pointer();
        return other.connection.GetProperty(handle, XCB_ATOM_WM_TRANSIENT_FOR).Numbers();
    };
    // Lets the questions of the start run out before the turns are counted.
    runFor(milliseconds(300));
    turns = 0;
    runFor(milliseconds(600));
    // In 600 milliseconds the timer alone makes about 12 turns. A question in each would wake the
    // host after some 6 milliseconds and make nearer 100.
    EXPECT_LE(turns, 30);
    EXPECT_THAT(findOwner(), ElementsAre(first));
    // The editor's parent stays the same and only the window above changes, which the editor has
    // to find out although it seldom asks.
    xcb_reparent_window(other.connection, frame, second, 0, 0);
    other.Sync();
    EXPECT_TRUE(test::WaitUntil(
        [&] {
            return distant.ToScreen(editor, {}) == Point{500, 100};
        },
        [&] { runFor(milliseconds(20)); }));
    EXPECT_THAT(findOwner(), ElementsAre(second));
}

TEST_P(X11Test, AStillWindowSleeps) {
    ShowWindow({100, 50, 400, 250});
    // What the opening left behind is done, so it doesn't count as a sleep below.
    Rest();
    // Wakes the loop from another thread; without it Next() would wait for an event that doesn't
    // come.
    std::thread alarm([this] {
        std::this_thread::sleep_for(milliseconds(700));
        desktop.Wake();
    });
    rusage before{}, after{};
    // Counts for this thread alone, so the alarm's own sleep isn't in the numbers.
    getrusage(RUSAGE_THREAD, &before);
    Message message;
    do
        desktop.Next(message);
    while (message.kind != Kind::Wake);
    getrusage(RUSAGE_THREAD, &after);
    alarm.join();
    // The thread gives the processor up once for each sleep. A loop that looked every 50
    // milliseconds would do so 14 times.
    EXPECT_LE(after.ru_nvcsw - before.ru_nvcsw, 2) << "slept more than once until the alarm";
}

// Many hosts give the keyboard to a window beside the editor, so that the server tells only them of keys.
TEST_P(X11Test, HelpIsForTheEditorBelowThePointerWhereverItsHostHasTheKeys) {
    constexpr int kF1Code = 67, kCapsLockCode = 66;
    const xcb_window_t host = other.MakeWindow({100, 100, 500, 400}, XCB_NONE, GetParam());
    // One pixel in size and beside the editor's frame, so the keys it gets don't pass the editor
    // on their way.
    const xcb_window_t keyboardWindow = other.MakeWindow({0, 250, 1, 251}, host);
    const xcb_window_t frame = other.MakeWindow({0, 0, 300, 200}, host);
    Rest();  // the window manager frames the host, and F1 would be taken from that frame
    const WindowId window = ShowEditorIn(frame);
    // Switches between an editor that has help to show and one that has none.
    bool hasHelp = true;
    int ours = 0, theirs = 0;
    onMessage = [&](Message& message) {
        if (message.kind != Kind::KeyDown)
            return 0;
        EXPECT_EQ(message.key, kF1);
        // The key comes with the pointer's place in the editor, by which it can choose what to
        // explain.
        EXPECT_EQ((Point{message.x, message.y}), (Point{150, 100}));
        ours++;
        return hasHelp ? 1 : 0;
    };
    // Adds the presses that the other program got since the last call, and returns how many both
    // sides have together.
    const auto heard = [&] {
        while (const auto event = other.connection.NextEvent(steady_clock::now()))
            theirs += EventType(*event) == XCB_KEY_PRESS &&
                      reinterpret_cast<const xcb_key_press_event_t&>(*event).detail == kF1Code;
        return ours + theirs;
    };
    // Presses F1 once and returns how often the editor and the host heard it.
    const auto press = [&] {
        ours = theirs = 0;
        x11.Pointer();  // the server has done what we asked
        Pump();
        // Handling the events may have led to new requests, and these have to be at the server as
        // well before the key goes down.
        x11.Pointer();
        other.KeyDown(kF1Code);
        other.KeyUp(kF1Code);
        EXPECT_TRUE(PumpUntil([&] { return heard() > 0; }));
        // The first to hear it need not be the only one. After this rest a second receiver would
        // have been counted too.
        Rest();
        heard();
        return std::pair(ours, theirs);
    };
    // Somebody else may only grab a key that nobody has.
    const auto isFree = [&] {
        Pump();
        x11.Pointer();
        // A key that another client has grabbed is refused with an error. A grab that succeeds is
        // given back at once, or it would catch the key itself.
        const auto cookie =
            xcb_grab_key_checked(other.connection, 0, host, 0, kF1Code, XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC);
        const Reply<xcb_generic_error_t> error(xcb_request_check(other.connection, cookie));
        xcb_ungrab_key(other.connection, kF1Code, host, 0);
        other.Sync();
        return !error;
    };
    ASSERT_TRUE(PumpUntil([&] { return desktop.IsVisible(window); }));
    const Point middle = desktop.ToScreen(window, {150, 100});
    // Moves the pointer over the editor and waits until F1 is taken, which shows that the backend
    // has noticed.
    const auto enter = [&] {
        other.MoveTo(middle.x, middle.y);
        return PumpUntil([&] { return !isFree(); });
    };
    // Repeats the request on each round, as a manager may move the focus in between.
    const auto focusHost = [&] {
        return PumpUntil([&] {
            xcb_set_input_focus(other.connection, XCB_INPUT_FOCUS_PARENT, keyboardWindow, XCB_CURRENT_TIME);
            return HasFocus(keyboardWindow);
        });
    };
    ASSERT_TRUE(focusHost());
    ASSERT_TRUE(enter());
    EXPECT_EQ(press(), std::pair(1, 0));
    // A grab holds for exact modifiers, so one without Caps Lock would miss the key now. The
    // second press further down switches it off again.
    other.KeyDown(kCapsLockCode);
    other.KeyUp(kCapsLockCode);
    EXPECT_EQ(press(), std::pair(1, 0)) << "with Caps Lock";
    other.KeyDown(kCapsLockCode);
    other.KeyUp(kCapsLockCode);
    hasHelp = false;
    // Each gets it once: the editor is asked, declines, and the key goes on.
    EXPECT_EQ(press(), std::pair(1, 1)) << "the host gets it where there is no help";

    // From the middle at 100 this is 250, below the editor's 200 but still within the host.
    other.MoveTo(middle.x, middle.y + 150);
    EXPECT_TRUE(PumpUntil(isFree)) << "the pointer has left the editor";
    EXPECT_EQ(press(), std::pair(0, 1));
    ASSERT_TRUE(enter());
    desktop.Activate(window);
    // The key arrives there by itself now, so holding on to it would only keep it from others.
    EXPECT_TRUE(PumpUntil(isFree)) << "the editor has the keyboard";
    ASSERT_TRUE(focusHost());
    // The pointer hasn't moved: the return of the focus alone must bring the grab back.
    EXPECT_TRUE(PumpUntil([&] { return !isFree(); }));
    desktop.Show(window, ShowAs::Hidden);
    EXPECT_TRUE(PumpUntil(isFree)) << "the editor is hidden";
    desktop.Show(window, ShowAs::Normal);
    EXPECT_TRUE(PumpUntil([&] { return !isFree(); }));
    // The grab must not outlive the editor, or the host would lose its F1 for good.
    desktop.Destroy(window);
    EXPECT_TRUE(PumpUntil(isFree)) << "the editor has gone";
}

// Toolkits that send a key on to an editor leave out where the pointer is.
TEST_P(X11Test, AKeyFromTheHostIsMeantForThePlaceOfThePointer) {
    const WindowId window = ShowWindow({100, 50, 400, 250});
    desktop.Activate(window);
    std::vector<Point> heard;
    onMessage = [&](Message& message) {
        if (message.kind == Kind::KeyDown)
            heard.push_back({message.x, message.y});
        return 1;
    };
    // Away from the corner, so that a place of (0, 0) taken from the event can't pass for the
    // right one.
    const Point place = desktop.ToScreen(window, {30, 40});
    other.MoveTo(place.x, place.y);
    // All else stays 0, the places and the modifiers too.
    xcb_key_press_event_t key{};
    key.response_type = XCB_KEY_PRESS;
    key.detail = 67;
    key.event = x11.Handle(window);
    xcb_send_event(other.connection, 0, key.event, 0, reinterpret_cast<const char*>(&key));
    other.Sync();
    EXPECT_TRUE(PumpUntil([&] { return !heard.empty(); }));
    EXPECT_THAT(heard, ElementsAre(Point{30, 40}));
}

TEST_P(X11Test, DialogsBelongToTheHostOfTheirEditor) {
    const auto getOwner = [&](WindowId window) {
        const xcb_atom_t transient = other.connection.Atom("WM_TRANSIENT_FOR");
        const auto owner = other.connection.GetProperty(x11.Handle(window), transient).Numbers();
        return owner.empty() ? XCB_NONE : owner[0];
    };
    // The second round has a new host, which shows that the owner is found for each editor and not
    // remembered from the first.
    for (int left : {100, 800}) {
        const xcb_window_t host = other.MakeWindow({left, 100, left + 400, 400}, XCB_NONE, GetParam());
        // Managers set this property on the windows they look after. Before that, the way up from
        // the editor might not yet lead through the frame.
        const auto isManaged = [&] {
            return other.connection.GetProperty(host, other.connection.Atom("WM_STATE")).type != XCB_NONE;
        };
        ASSERT_TRUE(!GetParam() || PumpUntil(isManaged));
        const WindowId editor = ShowEditorIn(host);
        const WindowId dialog = desktop.Create(nullptr, "Dialog", {left, 500, left + 100, 600}, editor);
        desktop.Show(dialog, ShowAs::Normal);
        const WindowId question = desktop.Create(nullptr, "Question", {left, 500, left + 100, 600}, dialog);
        desktop.Show(question, ShowAs::Normal);
        Pump();
        // The owner is the host's own window, neither the editor inside it nor a manager's frame
        // around it.
        EXPECT_EQ(getOwner(dialog), host);
        // The nearest window of ours that stands by itself comes first, so the question stays
        // above the dialog.
        EXPECT_EQ(getOwner(question), x11.Handle(dialog));
    }
}

// Toolkits tell an embedded window that the keys are gone when it grabs them itself.
TEST_P(X11Test, AMenuStaysOpenInAHostThatSpeaksTheEmbeddingProtocol) {
    const xcb_window_t host = other.MakeWindow({100, 100, 500, 400}, XCB_NONE, GetParam());
    const WindowId editor = ShowEditorIn(host);
    // Pumps after each code, so its effect can be checked in the next line.
    const auto tell = [&](EmbedCode code) {
        TellEditor(editor, {code});
        Pump();
    };
    tell(kFocusIn);
    ASSERT_EQ(desktop.FocusWindow(), editor);
    const WindowId menu = ShowWindow({150, 150, 250, 350}, ShowAs::Popup);
    Pump();
    tell(kFocusOut);
    // With a popup open the loss is taken for the effect of the menu's own grab; believing it
    // would close the menu.
    EXPECT_EQ(desktop.FocusWindow(), editor);
    desktop.Destroy(menu);
    // The same message without a menu is a real loss.
    tell(kFocusOut);
    EXPECT_EQ(desktop.FocusWindow(), 0);
}

// The host answers a click into the editor when the click has opened a dialog already.
TEST_P(X11Test, ADialogKeepsTheKeysWhenTheHostAnswersLate) {
    const xcb_window_t host = other.MakeWindow({100, 100, 500, 400}, XCB_NONE, GetParam());
    const WindowId editor = ShowEditorIn(host);
    ASSERT_TRUE(PumpUntil([&] { return desktop.IsVisible(editor); }));
    Rest();
    const Point middle = desktop.ToScreen(editor, {150, 100});
    other.MoveTo(middle.x, middle.y);
    WindowId dialog = 0;
    onMessage = [&](Message& message) {
        if (message.kind != Kind::MouseDown)
            return 0;
        // The editor is activated first and the dialog after it, so the host's answer to the click
        // concerns a window that was active only for a moment.
        desktop.Activate(editor);
        dialog = desktop.Create(nullptr, "Dialog", {600, 100, 800, 300}, editor);
        desktop.Show(dialog, ShowAs::Normal);
        desktop.Activate(dialog);
        return 1;
    };
    other.Press();
    // Waits without pumping, so the press stays in our queue and the host's answer comes in behind
    // it.
    ASSERT_TRUE(test::WaitUntil(other.AskManager())) << "it lets the press through";
    TellEditor(editor, {kFocusIn, kFocusOut});
    Pump();
    ASSERT_TRUE(dialog);
    EXPECT_EQ(desktop.FocusWindow(), dialog) << "the answer waited while the press was handled";
    // The dialog is active for the desktop, while the server may not have given it the focus yet.
    TellEditor(editor, {kFocusIn, kFocusOut});
    Pump();
    EXPECT_EQ(desktop.FocusWindow(), dialog) << "it came before the dialog had appeared";
    ASSERT_TRUE(PumpUntil([&] { return HasFocus(x11.Handle(dialog)); }));
    // Now the server agrees as well, and the manager has finished. The same answer must still
    // change nothing.
    Rest();
    TellEditor(editor, {kFocusIn, kFocusOut});
    Pump();
    EXPECT_EQ(desktop.FocusWindow(), dialog) << "it came later still";
    other.Release();

    xcb_set_input_focus(other.connection, XCB_INPUT_FOCUS_PARENT, host, XCB_CURRENT_TIME);
    other.Sync();
    // The dialog's claim ends when the host takes the focus for itself; from then on a word from
    // the host counts again.
    ASSERT_TRUE(PumpUntil([&] { return desktop.FocusWindow() == 0; }));
    TellEditor(editor, {kFocusIn});
    Pump();
    EXPECT_EQ(desktop.FocusWindow(), editor) << "the host has the keys, and gives them to the editor";
}

// When a window goes with the focus, window managers choose the next one, often the main window of the host.
TEST_P(X11Test, AWindowPassesTheFocusOnBeforeItGoes) {
    const xcb_window_t host = other.MakeWindow({100, 100, 500, 400}, XCB_NONE, GetParam());
    const WindowId editor = ShowEditorIn(host);
    ASSERT_TRUE(PumpUntil([&] { return desktop.IsVisible(editor); }));
    // Two ways to go with the same demand: the focus moves first, and the window disappears
    // afterwards.
    const std::pair<const char*, std::function<void(WindowId)>> ways[] = {
        {"hidden", [&](WindowId dialog) { desktop.Show(dialog, ShowAs::Hidden); }},
        {"destroyed", [&](WindowId dialog) { desktop.Destroy(dialog); }}};
    for (const auto& [way, leave] : ways) {
        SCOPED_TRACE(way);
        const WindowId dialog = desktop.Create(nullptr, "Dialog", {600, 100, 800, 300}, editor);
        // Kept for later, since the dialog can't be asked for it once it is destroyed.
        const xcb_window_t handle = x11.Handle(dialog);
        desktop.Show(dialog, ShowAs::Normal);
        desktop.Activate(dialog);
        ASSERT_TRUE(PumpUntil([&] { return HasFocus(handle); }));
        Rest();
        // Lets the other client watch the dialog's focus, too. It must be in place before the
        // dialog leaves.
        const std::uint32_t events = XCB_EVENT_MASK_FOCUS_CHANGE;
        xcb_change_window_attributes(other.connection, handle, XCB_CW_EVENT_MASK, &events);
        other.Sync();
        leave(dialog);
        // Checked without a pump, so the call itself has to hand it on.
        EXPECT_EQ(desktop.FocusWindow(), editor) << "its owner, which need not have had the focus before";
        std::vector<int> details;
        EXPECT_TRUE(PumpUntil([&] {
            while (const auto event = other.connection.NextEvent(steady_clock::now()))
                if (EventType(*event) == XCB_FOCUS_OUT)
                    details.push_back(reinterpret_cast<const xcb_focus_out_event_t&>(*event).detail);
            return !details.empty();
        }));
        // This detail means that neither window lies within the other. If the server had to find a
        // successor for a window that has gone, it would fall back to the parent and report
        // another detail.
        EXPECT_THAT(details, ElementsAre(XCB_NOTIFY_DETAIL_NONLINEAR)) << "straight to another window";
        EXPECT_TRUE(PumpUntil([&] { return HasFocus(x11.Handle(editor)); }));
    }
}

// As xkill does, which takes all windows of the process. An editor that opened all the same would stay black.
TEST_P(X11Test, WithoutItsConnectionNoWindowOpens) {
    const xcb_window_t host = other.MakeWindow({100, 50, 400, 250});
    const WindowId editor = ShowEditorIn(host);
    // Any window of a client names it; the server ends the whole connection.
    xcb_kill_client(other.connection, x11.Handle(editor));
    other.Sync();
    EXPECT_THROW(desktop.Create(nullptr, "Editor", {0, 0, 100, 100}), std::runtime_error);
    // To let go of the host must still be possible, as the editor is closed this way.
    desktop.Attach(editor, 0);
    EXPECT_THROW(desktop.Attach(editor, host), std::runtime_error);
}

// Dialogs of two instances in one host, whose own window must go on repainting.
TEST_P(X11Test, DialogsLeaveTheHostAlive) {
    const xcb_window_t host = other.MakeWindow({100, 500, 500, 800});
    const xcb_gcontext_t pen = xcb_generate_id(other.connection);
    // The pen with which the host paints its own window, apart from all that the desktop does.
    xcb_create_gc(other.connection, pen, host, 0, nullptr);
    // One turn for us, then the host paints in a new color. If a dialog kept the turn, the
    // painting would never be reached.
    const auto hostTimer = [&](std::uint32_t color) {
        desktop.RunTurn([this] { Pump(); });
        const xcb_rectangle_t all{0, 0, 400, 300};
        xcb_change_gc(other.connection, pen, XCB_GC_FOREGROUND, &color);
        xcb_poly_fill_rectangle(other.connection, host, pen, 1, &all);
        // The point is (10, 10) inside the host, away from where the dialogs stand.
        return other.ColorAt(110, 510) == color;
    };
    // Decides which of the two dialogs ends first: the older one or the newer one.
    for (int first : {0, 1}) {
        WindowId dialogs[2] = {};
        std::vector<int> ended;
        onMessage = [&](Message& message) {
            // Destroying the window fulfils the condition that RunModal() waits for below.
            if (message.kind == Kind::Close)
                desktop.Destroy(message.window);
            if (message.kind != Kind::User)
                return 0;
            const int number = message.code;
            // Refers to the array outside, because the test needs the number while this call still
            // waits.
            WindowId& dialog = dialogs[number];
            dialog = desktop.Create(nullptr, "Dialog", {600 + 200 * number, 100, 700 + 200 * number, 200});
            desktop.Show(dialog, ShowAs::Normal);
            desktop.RunModal(
                &dialog, [&] { return !desktop.Exists(dialog); }, [] {});
            // Reached when this dialog has ended, in whatever order that happens.
            ended.push_back(number);
            return 0;
        };
        const WindowId editor = desktop.Create(nullptr, "Editor", {0, 0, 10, 10});
        // Two messages in a row: the second has to be handled although the first is still waiting
        // in its dialog.
        for (int number : {0, 1})
            desktop.Post({.window = editor, .code = number});
        // A new color each time, since an old one would look the same whether or not the host had
        // painted.
        for (std::uint32_t color = 1; color < 20; color++)
            EXPECT_TRUE(hostTimer(color));
        ASSERT_TRUE(dialogs[0] && dialogs[1]);
        for (int number : {first, 1 - first}) {
            desktop.Post({.window = dialogs[number], .kind = Kind::Close});
            EXPECT_TRUE(hostTimer(77));
            // One turn is enough for a closed dialog to return, and the other one must not have to
            // end before it.
            EXPECT_EQ(ended.back(), number);
        }
        desktop.Destroy(editor);
    }
}

// There the desktop gives the focus to the host's window with each click, and the press may reach the editor before.
TEST_P(XwaylandTest, WhoClicksIntoTheEditorHasTheKeysThere) {
    const xcb_window_t host = other.MakeWindow({100, 100, 500, 400});
    const WindowId editor = ShowEditorIn(host);
    int presses = 0;
    onMessage = [&](Message& message) {
        // Only the first press activates, so after the second one the backend itself has to bring
        // the keys back.
        if (message.kind == Kind::MouseDown && ++presses == 1)
            desktop.Activate(message.window);  // as long as it is active it needs no other call
        return 0;
    };
    // Plays the desktop, which gives the focus to the host's window after a click.
    const auto giveFocusToHost = [&] {
        xcb_set_input_focus(other.connection, XCB_INPUT_FOCUS_PARENT, host, XCB_CURRENT_TIME);
        other.Sync();
    };
    const auto click = [&](int x) {
        other.MoveTo(x, 150);
        other.Press();
        other.Release();
    };
    ASSERT_TRUE(PumpUntil([&] { return desktop.IsVisible(editor); }));
    // The clicks go to x = 150 and x = 200, both inside the editor.
    for (const int count : {1, 2}) {
        click(100 + 50 * count);
        // The editor must have the focus first; otherwise the theft below could come before it and
        // prove nothing.
        ASSERT_TRUE(PumpUntil([&] { return presses == count && HasFocus(x11.Handle(editor)); }));
        giveFocusToHost();
        // The loss follows so soon on the click that it counts as the desktop's doing, and the
        // editor takes the focus back.
        EXPECT_TRUE(PumpUntil([&] { return HasFocus(x11.Handle(editor)); })) << "click " << count;
        EXPECT_EQ(desktop.FocusWindow(), editor);
    }

    // Long enough after the click for a change of focus to be meant.
    std::this_thread::sleep_for(milliseconds(300));
    giveFocusToHost();
    EXPECT_TRUE(PumpUntil([&] { return desktop.FocusWindow() == 0; })) << "later its windows take what they need";
    EXPECT_TRUE(HasFocus(host));

    TellEditor(editor, {kFocusIn});  // it hands the keys on now, except for some
    // The desktop takes the host's word that the keys are passed on, though the server's focus is
    // still with the host.
    ASSERT_TRUE(PumpUntil([&] { return desktop.FocusWindow() == editor; }));
    click(250);
    // A click has to get the real focus even so, because the host doesn't hand on every key.
    EXPECT_TRUE(PumpUntil([&] { return presses == 3 && HasFocus(x11.Handle(editor)); }));

    std::this_thread::sleep_for(milliseconds(300));
    desktop.Activate(editor);
    giveFocusToHost();
    Rest();
    // Right after an activation the host's focus isn't taken for a loss.
    EXPECT_EQ(desktop.FocusWindow(), editor) << "some desktops let such a host have it each time";
    // Gives the editor the server's focus and then leaves more than a second, so that the next
    // change has nothing to do with the activation.
    xcb_set_input_focus(other.connection, XCB_INPUT_FOCUS_PARENT, x11.Handle(editor), XCB_CURRENT_TIME);
    other.Sync();
    std::this_thread::sleep_for(milliseconds(1100));
    giveFocusToHost();
    EXPECT_TRUE(PumpUntil([&] { return desktop.FocusWindow() == 0; })) << "who returns to the host closes its menus";
}

// A host that is busy lets the editor hear a click when its user may be typing somewhere else already.
TEST_P(XwaylandTest, AClickThatWaitedTakesTheKeysFromNobody) {
    const xcb_window_t host = other.MakeWindow({100, 100, 500, 400});
    const xcb_window_t program = other.MakeWindow({600, 100, 700, 200});
    const WindowId editor = ShowEditorIn(host);
    int presses = 0;
    onMessage = [&](Message& message) {
        if (message.kind == Kind::MouseDown) {
            presses++;
            desktop.Activate(message.window);
        }
        return 0;
    };
    ASSERT_TRUE(PumpUntil([&] { return desktop.IsVisible(editor); }));
    Rest();
    // First the user goes on to another program after the click, then stays. Only in the second
    // case may the editor take the keys.
    for (const bool isElsewhere : {true, false}) {
        other.MoveTo(isElsewhere ? 150 : 250, 150);
        // The desktop gives it to the host with the time of the click.
        xcb_set_input_focus(other.connection, XCB_INPUT_FOCUS_PARENT, host, XCB_CURRENT_TIME);
        other.Press();
        other.Release();
        // Nothing is pumped here, so the press lies in the queue as it would with a busy host.
        std::this_thread::sleep_for(milliseconds(300));
        if (isElsewhere)
            xcb_set_input_focus(other.connection, XCB_INPUT_FOCUS_PARENT, program, XCB_CURRENT_TIME);
        other.Sync();
        // Cleared before the pump that will deliver the press, so each round counts its own.
        presses = 0;
        ASSERT_TRUE(PumpUntil([&] { return presses == 1; }));
        // Gives a wrong change of focus the time to happen before the check.
        Rest();
        EXPECT_TRUE(HasFocus(isElsewhere ? program : x11.Handle(editor)));
        // Both views have to agree: the server's above, and the desktop's here, where 0 stands for
        // none of its windows.
        EXPECT_EQ(desktop.FocusWindow(), isElsewhere ? 0 : editor);
    }
}

namespace {

// Asks over a connection of its own, as another program does.
std::string Paste(const std::string& type) {
    // A type that nobody offers gives empty text, so the tests can compare it like any other. The
    // bytes are taken with their number, not up to a zero.
    const std::vector<std::byte> bytes = PasteFromX11(std::vector{type}).value_or(ClipboardItem()).bytes;
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

}  // namespace

// Such screens offer 24 bits only together with alpha, and a compositor would show what lies below.
TEST(X11ColorsTest, WindowsAreOpaqueOnScreensWithFewerOrMoreColors) {
    // One screen with fewer and one with more than 8 bits for a color.
    for (int bits : {16, 30}) {
        const test::XServer server(false, bits);
        XProgram other;
        // No desktop here: the test talks to the backend itself and chooses the window's number,
        // 1.
        X11Backend x11;
        const Rect whole{0, 0, 300, 200};
        x11.CreateWindow(1, "Window", whole, 0);
        // A popup needs no window manager, and this server has none.
        x11.Map(1, ShowAs::Popup);
        std::vector<std::uint32_t> pixels = Gradient(300, 200);
        x11.Put(1, pixels.data(), 300, whole);
        x11.Pointer();
        // The pixels given have 0 in the top byte, and the window must show them with full alpha.
        for (std::uint32_t& pixel : pixels)
            pixel |= 0xFF000000;
        // The mask ~0u keeps the alpha in the comparison.
        EXPECT_TRUE(other.Pixels(x11.Handle(1), whole, ~0u) == pixels) << bits;

        x11.DrawLines(1, std::vector<std::string>{"Text"}, {20, 20}, 16);
        x11.Pointer();
        // Text has its own way to the screen. Each pixel is either paper or ink, both opaque, with
        // no tones between.
        EXPECT_THAT(other.Pixels(x11.Handle(1), whole, ~0u), testing::Each(testing::AnyOf(0xFFF0F0F0, 0xFF101010)));
    }
}

TEST(X11KeyboardTest, KeysMeanWhatTheirModifierMakesOfThem) {
    // The usual places of these modifiers on a server with XKB.
    constexpr int kShift = XCB_MOD_MASK_SHIFT, kNum = XCB_MOD_MASK_2, kLevel4 = XCB_MOD_MASK_3, kAltGr = XCB_MOD_MASK_5;
    // A key of the layout, the modifiers held with it, and what must come out as a key and as
    // text. Num Lock turns the key 87 from End into "1", for example, and Ctrl with "c" writes the
    // character 3. The last field marks rows that can't work without the extension.
    const struct {
        std::string layout;
        int code, state, key;
        std::string text;
        bool needsExtension = false;
    } cases[] = {
        {"us", 23, kShift, kTab, ""},
        {"us", 67, XCB_MOD_MASK_CONTROL | XCB_MOD_MASK_1, kF1, ""},
        {"de", 29, 0, 'Z', "z"},
        {"de", 24, XCB_MOD_MASK_LOCK, 'Q', "Q"},
        {"de", 24, kAltGr, 'Q', "@"},
        {"de", 87, 0, kEnd, ""},
        {"de", 87, kNum, kNumPad0 + 1, "1"},
        {"fr oss", 91, 0, kDelete, ""},
        {"fr oss", 91, kNum, 0xBE, "."},
        {"fr oss", 63, kNum, kMultiply, "*"},
        {"de neo", 38, kLevel4, kHome, "", true},
        {"us,de", 12, kAltGr, '3', "3"},  // without the extension it is German's
        {"ru,us", 54, XCB_MOD_MASK_CONTROL, 'C', "\x03"},
        {"us,ru", 54, XCB_MOD_MASK_CONTROL | 1 << 13, 'C', "\x03", true},
    };
    const test::XServer server;
    const TestFolder folder;
    const std::string authority = folder / "authority";
    folder.WriteFile("authority", "");
    // Makes a permit for untrusted clients. The server hides some extensions from those, the
    // keyboard's among them.
    ASSERT_EQ(std::system(("xauth -q -f " + authority + " generate $DISPLAY . untrusted").c_str()), 0);
    // The usual way first and the one without the extension second, because the settings made for
    // the latter stay until the end of the loop.
    for (const bool hasExtension : {true, false}) {
        if (!hasExtension) {
            setenv("XAUTHORITY", authority.c_str(), 1);  // the server hides it from such a program
            setenv("XKB_CONFIG_ROOT", "/none", 1);       // where a host's own library may look
        }
        // Connects after the settings, since the permit is read when a connection opens.
        XProgram program;
        X11Keyboard keyboard(program.connection);
        for (const auto& row : cases) {
            if (row.needsExtension && !hasExtension)
                continue;
            // Without the permit's path setxkbmap connects as a trusted client; an untrusted one
            // could not change the layout.
            ASSERT_EQ(std::system(("XAUTHORITY= setxkbmap " + row.layout).c_str()), 0);
            program.Sync();
            // The keyboard learns of a new layout through these events. Asked before them, it
            // would answer for the row before.
            while (const Reply<xcb_generic_event_t> event{xcb_poll_for_event(program.connection)})
                keyboard.HearChange(*event);
            const auto code = static_cast<xcb_keycode_t>(row.code);
            // Bit 13 tells the second layout of a pair: with "us,ru" the key 54 writes Russian
            // there, but Ctrl still makes it "C".
            const auto state = static_cast<std::uint16_t>(row.state);
            const auto what = testing::Message() << row.layout << ", key " << row.code << ", modifiers " << row.state
                                                 << (hasExtension ? "" : ", without the extension");
            EXPECT_EQ(keyboard.KeyOf(code, state), row.key) << what;
            EXPECT_EQ(ToUtf8(keyboard.TextOf(code, state)), row.text) << what;
        }
    }
    // Tests that follow in this process would otherwise connect with the weak permit.
    unsetenv("XAUTHORITY");
    unsetenv("XKB_CONFIG_ROOT");
}

TEST(X11KeyboardTest, DeadKeysWriteAccentsWhereTheLocaleHidesItsEncoding) {
    const test::XServer server;
    const TestFolder folder;
    const std::string locales = std::getenv("LOCPATH"), usual = std::setlocale(LC_CTYPE, nullptr);
    // Offers the usual locale under a name without an encoding, so one has to look into the locale
    // to learn that it is UTF-8.
    std::filesystem::create_directory_symlink(locales + "/" + usual, folder / "es_CU");
    // The folder has to be named before setlocale() searches it.
    setenv("LOCPATH", (folder / "").c_str(), 1);
    EXPECT_TRUE(std::setlocale(LC_CTYPE, "es_CU"));
    ASSERT_EQ(std::system("setxkbmap es"), 0);
    const X11Connection connection;
    X11Keyboard keyboard(connection);
    constexpr int kAcute = 48, kO = 32;
    // The accent writes nothing and waits inside the keyboard for the next key, so the order of
    // these two lines matters.
    EXPECT_EQ(ToUtf8(keyboard.TextOf(kAcute, 0)), "");
    EXPECT_EQ(ToUtf8(keyboard.TextOf(kO, 0)), "ó");
    // Gives the process back the locale that other tests rely on.
    setenv("LOCPATH", locales.c_str(), 1);
    std::setlocale(LC_CTYPE, usual.c_str());
}

TEST(X11ClipboardTest, OtherProgramsPasteAlsoAfterTheWindowHasClosed) {
    const test::XServer server;
    std::string large;
    // Counts upwards, so a piece that is lost or doubled shows. The size is beyond the 262,140
    // bytes that a plain request can hold, so the data can't go over in one.
    for (int i = 0; large.size() < 300'000; i++)
        large += std::to_string(i) + " ";
    {
        Desktop desktop(OpenBackend());
        const WindowId window = desktop.Create(nullptr, "", {0, 0, 100, 100});
        desktop.SetClipboard(desktop.ClipboardFormat("Color"), std::as_bytes(std::span(large)));
        // The window goes before anybody pastes: the clipboard must not depend on it.
        desktop.Destroy(window);
        EXPECT_EQ(Paste("Color"), large);
        // Only a private format is there, and nobody may get its bytes as text.
        EXPECT_EQ(Paste("UTF8_STRING"), "");
        EXPECT_EQ(desktop.GetClipboard(desktop.ClipboardFormat("Color"))->size(), large.size());

        // The last letter takes two bytes in UTF-8 and one unit here, which shows that the text is
        // converted and not just copied.
        const std::u16string text = FromUtf8(large + "é");
        desktop.SetClipboard(Desktop::kText16, std::as_bytes(std::span(text)));
        EXPECT_EQ(Paste("UTF8_STRING"), large + "é");
        EXPECT_NE(Paste("TARGETS"), "");
        // New contents replace all formats of the old ones, not just their own.
        EXPECT_FALSE(desktop.GetClipboard(desktop.ClipboardFormat("Color")));
    }
    EXPECT_EQ(Paste("UTF8_STRING"), large + "é") << "also without any desktop";
    // A new desktop finds the text that the first one left behind.
    Desktop next(OpenBackend());
    EXPECT_TRUE(next.GetClipboard(Desktop::kText16));
    next.SetClipboard(next.ClipboardFormat("Color"), std::as_bytes(std::span("red", 3)));
    // The text has gone when the color takes its place, though another desktop had put it there.
    EXPECT_EQ(Paste("UTF8_STRING"), "");
    EXPECT_EQ(Paste("Color"), "red");
}

namespace {

// Owns the clipboard and always has another piece to send.
[[noreturn]] void SendForEver() {
    X11Connection connection;
    const std::vector<std::byte> piece(1 << 20);
    const xcb_window_t window = xcb_generate_id(connection);
    xcb_create_window(connection, XCB_COPY_FROM_PARENT, window, connection.Root(), 0, 0, 1, 1, 0,
                      XCB_WINDOW_CLASS_INPUT_ONLY, XCB_COPY_FROM_PARENT, 0, nullptr);
    xcb_set_selection_owner(connection, window, connection.Atom("CLIPBOARD"), XCB_CURRENT_TIME);
    for (;;) {
        // Gives up after an hour, or sooner when the connection breaks, so that the process
        // doesn't stay for ever if nobody ends it.
        const auto event = connection.NextEvent(steady_clock::now() + std::chrono::hours(1));
        if (!event)
            _exit(0);
        if (EventType(*event) == XCB_SELECTION_REQUEST) {
            const auto& request = reinterpret_cast<const xcb_selection_request_event_t&>(*event);
            // The receiver deletes a piece when it has read it, and this lets us hear of that.
            const std::uint32_t changes = XCB_EVENT_MASK_PROPERTY_CHANGE;
            xcb_change_window_attributes(connection, request.requestor, XCB_CW_EVENT_MASK, &changes);
            // Announces a transfer in pieces. The number with it is merely a lower bound for the
            // size, so any small one will do.
            xcb_change_property(connection, XCB_PROP_MODE_REPLACE, request.requestor, request.property,
                                connection.Atom("INCR"), 32, 1, &changes);
            TellThatItIsThere(connection, request);
        } else if (EventType(*event) == XCB_PROPERTY_NOTIFY) {
            const auto& change = reinterpret_cast<const xcb_property_notify_event_t&>(*event);
            // Each deletion asks for more and gets another 1 MiB. An empty piece would mean the
            // end, and none is ever sent.
            if (change.state == XCB_PROPERTY_DELETE)
                xcb_change_property(connection, XCB_PROP_MODE_REPLACE, change.window, change.atom, XCB_ATOM_STRING, 8,
                                    static_cast<std::uint32_t>(piece.size()), piece.data());
        }
    }
}

}  // namespace

TEST(X11ClipboardTest, GivesUpOnAProgramThatNeverStopsSending) {
    const test::XServer server;
    // Forks after the server has started, so the child finds the same display, and before this
    // process opens its own connection.
    const pid_t sender = fork();
    if (sender == 0)
        SendForEver();
    X11Connection connection;
    // Without an owner the paste would fail at once and show nothing about endless ones.
    const auto hasOwner = [&] {
        const auto cookie = xcb_get_selection_owner(connection, connection.Atom("CLIPBOARD"));
        const Reply<xcb_get_selection_owner_reply_t> reply(xcb_get_selection_owner_reply(connection, cookie, nullptr));
        return reply && reply->owner;
    };
    EXPECT_TRUE(test::WaitUntil(hasOwner));
    const auto start = steady_clock::now();
    // Pieces keep coming in good time, so a limit for each wait would not help; the whole transfer
    // needs one.
    EXPECT_FALSE(PasteFromX11(std::vector<std::string>{"UTF8_STRING"}));
    EXPECT_LT(steady_clock::now() - start, std::chrono::seconds(15));
    kill(sender, SIGKILL);
    // Takes the killed process off the system's list.
    waitpid(sender, nullptr, 0);
}

TEST(X11ClipboardTest, WhoAnswersLateMeetsNoError) {
    const test::XServer server;
    XProgram owner;
    Desktop desktop(OpenBackend());
    owner.Copy("text");
    // Nobody handles the request while this call waits, so it has to end by itself and
    // empty-handed.
    EXPECT_FALSE(desktop.GetClipboard(Desktop::kText16)) << "it answers on this thread";
    // Now the owner answers a question that was given up. The place for the answer must still be
    // there, or the server would report an error to the owner.
    EXPECT_TRUE(owner.TakeEvents());
    // The request is dropped at the end of this line, while the owner hasn't answered yet.
    EXPECT_FALSE(desktop.RequestClipboard(Desktop::kText16)->HasEnded(milliseconds(100)));
    EXPECT_TRUE(owner.TakeEvents()) << "nobody waits for it any more";
}

TEST(X11ClipboardTest, WithoutADisplayThereIsNoWindow) {
    setenv("DISPLAY", ":nowhere", 1);
    // A failure has to be thrown here, where the caller can still tell of it, and not show up at
    // the first window.
    EXPECT_THROW(OpenBackend(), std::runtime_error);
}

}  // namespace native
