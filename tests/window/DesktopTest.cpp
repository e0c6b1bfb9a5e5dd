/*
 * Tests the desktop's messages, windows, focus, pointer, keys, timers and clipboard without a real
 * display. The MemoryBackend called user plays the person, the host and the clock: its calls queue
 * input or move the time on, and the desktop turns that into messages when it is polled. Some
 * messages, such as those for focus and size, come during the call that causes them, and the
 * others wait for Pump(). Every message ends in one procedure, which writes it down in heard and
 * then asks onMessage, if a test has set it. Time passes as the backend counts it, so periods and
 * pauses can be checked to the millisecond.
 */
#include "platform/window/Desktop.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <climits>
#include <cstring>
#include <stdexcept>
#include <thread>

#include "platform/window/Keys.h"
#include "platform/window/MemoryBackend.h"

namespace native {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The number of a Kind is the index here, so both must keep the same order.
const char* const kNames[] = {"size",  "sizing", "got",        "lost", "paint", "close",   "down",
                              "up",    "char",   "timer",      "move", "press", "release", "double",
                              "wheel", "leave",  "uncaptured", "drop", "wake",  "user"};

// Two windows, A and B, side by side, and a record of all that they hear: "A press 10,20".
class DesktopTest : public testing::Test {
protected:
    // The desktop owns the backend; user is a second way to it and holds as long as the desktop
    // lives. That is why user is declared first.
    DesktopTest() : user(*new MemoryBackend), desktop(std::unique_ptr<Backend>(&user)) {
        desktop.SetProcedure([this](Message& message) {
            heard.push_back(Text(message));
            // For keys, any result but 0 says that the window has used the message.
            return onMessage ? onMessage(message) : 0;
        });
        a = desktop.Create(&a, "A", {100, 50, 400, 250});
        b = desktop.Create(&b, "B", {500, 50, 800, 250});
        desktop.Show(a, ShowAs::Normal);
        desktop.Show(b, ShowAs::Normal);
        Pump();
        // Tests begin without the messages of creating, showing and the first painting.
        heard.clear();
    }

    // Windows other than A and B appear by their number, and no window as "0".
    std::string Name(WindowId window) const { return window == a ? "A" : window == b ? "B" : std::to_string(window); }

    std::string Text(const Message& message) const {
        std::string text = Name(message.window) + " " + kNames[static_cast<int>(message.kind)];
        switch (message.kind) {
            case Kind::MouseMove:
            case Kind::MouseDown:
            case Kind::MouseUp:
            case Kind::MouseDouble:
                return text + " " + std::to_string(message.x) + "," + std::to_string(message.y);
            case Kind::KeyDown:
            case Kind::KeyUp:
                return text + " " + std::to_string(message.key);
            case Kind::Character:
                return text + " " + ToUtf8(std::u16string_view(&message.character, 1));
            case Kind::FocusLost:
                return text + " to " + Name(message.other);
            case Kind::User:
                return text + " " + std::to_string(message.code);
            default:
                return text;
        }
    }

    // Ends as soon as Poll has nothing that is due now, without waiting for timers or a picture
    // that is held back.
    int Pump() {
        int count = 0;
        for (Message message; desktop.Poll(message); count++)
            desktop.Dispatch(message);
        return count;
    }

    // Also takes what was heard since the last clearing, before this call.
    std::vector<std::string> PumpAndTake() {
        Pump();
        return std::exchange(heard, {});
    }

    MemoryBackend& user;
    Desktop desktop;
    WindowId a = 0, b = 0;
    std::vector<std::string> heard;
    std::function<std::intptr_t(Message&)> onMessage;
};

}  // namespace

TEST_F(DesktopTest, KnowsTheWorkAreaOfEachScreen) {
    // A place outside of every screen still gets one.
    EXPECT_EQ(desktop.ScreenAt({5000, 5000}).workArea, (Rect{0, 0, 1920, 1040}));
    EXPECT_EQ(desktop.GetRect(a), (Rect{100, 50, 400, 250}));

    Desktop two(std::make_unique<MemoryBackend>(
        std::vector<Screen>{{{0, 0, 1920, 1080}, {0, 0, 1920, 1040}}, {{1920, 0, 3200, 1024}, {1920, 0, 3200, 1024}}}));
    // The right edge belongs to the neighbour: 1919 is the first screen's last column, 1920 the
    // second one's first. Points above or below get the screen that is nearest.
    EXPECT_EQ(two.ScreenAt({1919, 9999}).bounds.left, 0);
    EXPECT_EQ(two.ScreenAt({1920, -10}).bounds.left, 1920);
    // Distances from here don't fit into an int, and the answer must be right all the same.
    EXPECT_EQ(two.ScreenAt({INT_MIN, INT_MAX}).bounds.left, 0);
}

TEST_F(DesktopTest, WindowsStayWithinWhatADisplayCanCount) {
    desktop.SetRect(a, {INT_MIN, 50, INT_MAX, 51});
    // Left and right are held at 32767 on either side; 50 and 51 are in range and stay.
    EXPECT_EQ(desktop.GetRect(a), (Rect{-32767, 50, 32767, 51}));
}

TEST_F(DesktopTest, BothWindowsHearOfTheFocusBeforeTheCallReturns) {
    desktop.Activate(a);
    heard.clear();
    desktop.Activate(b);
    // Nothing was pumped, so both messages came from inside Activate.
    EXPECT_THAT(heard, ElementsAre("A lost to B", "B got"));
    heard.clear();

    user.FocusElsewhere();
    // A change that comes from outside has to be polled first. No window of this desktop has the
    // focus now, hence the 0.
    EXPECT_THAT(PumpAndTake(), ElementsAre("B lost to 0"));
    desktop.Activate(b);
    heard.clear();
    desktop.Show(b, ShowAs::Hidden);
    EXPECT_THAT(heard, ElementsAre("B lost to A", "A got")) << "the window before it takes over";
}

TEST_F(DesktopTest, TellsANewSizeAtOnceAndPaintsWhenNothingElseWaits) {
    // A is 300 x 200 from the start, so its size stays the same.
    desktop.SetRect(a, {0, 0, 300, 200});
    EXPECT_THAT(heard, IsEmpty()) << "only moved";
    desktop.SetRect(a, {0, 0, 310, 200});
    EXPECT_THAT(heard, ElementsAre("A size"));
    heard.clear();

    Rect painted;
    onMessage = [&](Message& message) {
        if (message.kind == Kind::Paint)
            painted = message.rect;
        return 0;
    };
    user.Click({10, 10});
    desktop.Post({.window = b, .code = 7});
    // The posted message overtakes the click that was queued before it, and the picture comes
    // after all input.
    EXPECT_THAT(PumpAndTake(), ElementsAre("B user 7", "A move 10,10", "A press 10,10", "A release 10,10", "A paint"));
    EXPECT_EQ(painted, (Rect{0, 0, 310, 200}));

    desktop.Invalidate(a, {5, 5, 10, 10});
    desktop.Invalidate(a, {20, -9, 30, 8});
    desktop.Update(a);
    // Both areas become one, from 5,-9 to 30,10, and the window's upper edge cuts it at 0.
    EXPECT_EQ(painted, (Rect{5, 0, 30, 10}));
    EXPECT_EQ(Pump(), 0) << "painted already";
}

// A quick mouse always moves again while a picture is made: the host gets its turn all the same.
TEST_F(DesktopTest, AfterAPictureTheHostHasAsMuchTime) {
    constexpr int kPictureMs = 8;
    std::vector<std::int64_t> pictures;
    // Each picture takes 8 ms and ends with a new movement, which asks for the next picture:
    // without a pause, Pump() would never return.
    onMessage = [&](Message& message) {
        if (message.kind == Kind::MouseMove)
            desktop.Invalidate(a);
        if (message.kind == Kind::Paint) {
            pictures.push_back(desktop.NowMs());
            user.Advance(kPictureMs);
            // Each place is a new one, 111 and then 112, so each is a real movement.
            user.MoveTo({110 + static_cast<int>(pictures.size()), 60});
        }
        return 0;
    };
    user.MoveTo({110, 60});
    Pump();
    ASSERT_EQ(pictures.size(), 1u) << "the turn ends";
    for (Message message; pictures.size() < 3 && desktop.Next(message);)  // without a host it waits no longer
        desktop.Dispatch(message);
    // 8 ms for the picture and a pause of the same length make 16 from one start to the next.
    EXPECT_EQ(pictures[1] - pictures[0], 2 * kPictureMs);
    EXPECT_EQ(pictures[2] - pictures[1], 2 * kPictureMs);
}

TEST_F(DesktopTest, DrawsOnSoonAfterItsHostWasStopped) {
    constexpr int kMinute = 60'000;
    std::vector<std::int64_t> pictures;
    onMessage = [&](Message& message) {
        // The first picture seems to last a minute. A pause of the same length would freeze the
        // window, so it needs an upper limit.
        if (message.kind == Kind::Paint && pictures.empty())
            user.Advance(kMinute);
        if (message.kind == Kind::Paint)
            pictures.push_back(desktop.NowMs());
        return 0;
    };
    desktop.Invalidate(a);
    Pump();
    desktop.Invalidate(a);
    for (Message message; pictures.size() < 2 && desktop.Next(message);)
        desktop.Dispatch(message);
    // The first time was noted after the minute had passed, so the difference is the pause alone.
    EXPECT_LE(pictures[1] - pictures[0], 500);
}

TEST_F(DesktopTest, TheUserSizesAWindowWithinItsLimits) {
    onMessage = [](Message& message) {
        // What the procedure writes into the rectangle becomes the size: 800 wide was wanted, 350
        // is allowed, so the right edge goes to 100 + 350 = 450. The height of 210 stays.
        if (message.kind == Kind::Sizing)
            message.rect.right = std::min(message.rect.right, message.rect.left + 350);
        return 0;
    };
    user.Resize(a, {100, 50, 900, 260});
    EXPECT_THAT(PumpAndTake(), ElementsAre("A sizing", "A size", "A paint"));
    EXPECT_EQ(desktop.GetRect(a), (Rect{100, 50, 450, 260}));
    EXPECT_EQ(user.Pixels(a).width, 350);
}

TEST_F(DesktopTest, TellsDoubleClicksFromTwoClicks) {
    struct {
        int milliseconds, pixels;
        Button second;
        const char* expected;
    } cases[] = {{500, 4, Button::Left, "A double"},
                 {501, 0, Button::Left, "A press"},
                 {0, 5, Button::Left, "A press"},
                 {0, 0, Button::Right, "A press"}};
    for (const auto& row : cases) {
        user.Click({200, 100});
        user.Advance(row.milliseconds);
        user.Click({200 + row.pixels, 100}, row.second);
        const std::vector<std::string> clicks = PumpAndTake();
        // A click is heard as a move, a press and a release, so index 4 is the second click's
        // press.
        EXPECT_THAT(clicks[4], testing::StartsWith(row.expected)) << row.milliseconds << " ms, " << row.pixels;
        // Longer than the limit of 500 ms, so that the next row's first click isn't taken for a
        // second one.
        user.Advance(1000);
    }
    for (int i = 0; i < 3; i++)
        user.Click({200, 100});
    // Index 7 is the third click's press, after two clicks of three messages.
    EXPECT_THAT(PumpAndTake()[7], testing::StartsWith("A press")) << "the third click begins anew";
}

TEST_F(DesktopTest, GivesThePointerToTheWindowThatCapturedIt) {
    user.MoveTo({110, 60});
    user.Press();
    PumpAndTake();
    desktop.Capture(a);
    desktop.TrackLeave(a);
    for (int x : {120, 220, 320})
        user.MoveTo({x, 70});
    // The last place counts: 320 - 100 and 70 - 50.
    EXPECT_THAT(PumpAndTake(), ElementsAre("A move 220,20")) << "moves in a row are one move";
    user.MoveTo({520, 70});
    user.Release();
    // 520 lies in B, yet A hears it, measured from its own corner and beyond its width of 300.
    EXPECT_THAT(PumpAndTake(), ElementsAre("A move 420,20", "A release 420,20"));
    desktop.ReleaseCapture();
    // The pointer was outside of A already, but A is told so after the capture has ended.
    EXPECT_THAT(PumpAndTake(), ElementsAre("A uncaptured", "A leave"));

    desktop.Capture(a);
    desktop.Capture(b);
    // The window that loses the capture hears of it; the one that takes it does not.
    EXPECT_THAT(PumpAndTake(), ElementsAre("A uncaptured"));
    desktop.Show(b, ShowAs::Hidden);
    EXPECT_THAT(PumpAndTake(), ElementsAre("B uncaptured"));
    EXPECT_EQ(desktop.CaptureWindow(), 0u);
}

// A knob holds the pointer where it was pressed and adds up the ways that it is moved.
TEST_F(DesktopTest, NoMovementCountsTwiceWhenThePointerIsPutBack) {
    // Something that isn't a movement stands between the two movements: first a new size for
    // another window, then a key.
    const std::function<void()> between[] = {[&] { user.Resize(b, {500, 60, 800, 260}); }, [&] { user.Key(kDown); }};
    int ways[] = {0, 0};
    for (int i : {0, 1}) {
        user.MoveTo({200, 100});
        Pump();
        onMessage = [&](Message& message) {
            // The pointer is put back to 200, which is 100 within A. The movement that this causes
            // must not count.
            if (message.kind == Kind::MouseMove && message.x != 100) {
                ways[i] += message.x - 100;
                desktop.WarpPointer({200, 100});
            }
            return 0;
        };
        user.MoveTo({203, 100});
        between[i]();
        user.MoveTo({207, 100});
        Pump();
        // The function refers to i, which is gone after this round.
        onMessage = nullptr;
    }
    // The new size lets both movements become one to 207, so 7 is added at once. The key keeps
    // them apart: 203 adds 3 and puts the pointer back, and 207, made before that, is dropped.
    EXPECT_THAT(ways, ElementsAre(7, 3)) << "a key separates the movements, and the second one is out of date";
}

TEST_F(DesktopTest, TellsOnceThatThePointerLeft) {
    // Holds for one leaving. The pointer leaves A twice below, and the second time goes unheard.
    desktop.TrackLeave(a);
    user.MoveTo({110, 60});
    user.MoveTo({10, 60});
    user.MoveTo({110, 60});
    user.MoveTo({510, 60});
    EXPECT_THAT(PumpAndTake(), ElementsAre("A move 10,10", "A leave", "A move 10,10", "B move 10,10"));
}

TEST_F(DesktopTest, APressOutsideClosesAPopup) {
    desktop.Activate(a);
    const WindowId menu = desktop.Create(nullptr, "", {150, 100, 250, 300});
    desktop.Show(menu, ShowAs::Popup);
    desktop.Activate(menu);
    PumpAndTake();
    user.Click({160, 110});
    // The menu is the third window, hence the name. A press inside of it is an ordinary one.
    EXPECT_THAT(PumpAndTake(), ElementsAre("3 move 10,10", "3 press 10,10", "3 release 10,10"));
    user.MoveTo({1000, 900});
    user.Press();
    // The press hits no window here. The popup learns of it as a loss of focus and can close
    // itself.
    EXPECT_THAT(PumpAndTake(), ElementsAre("3 lost to 0"));
    desktop.Destroy(menu);
    user.Release();
    // The release belongs to the press that closed the popup and reaches nobody.
    EXPECT_THAT(PumpAndTake(), IsEmpty());
    user.Press();
    EXPECT_THAT(PumpAndTake(), IsEmpty()) << "no popup hears presses elsewhere any more";
}

TEST_F(DesktopTest, KeysThatNobodyWantsGoToTheHost) {
    const std::uintptr_t host = user.MakeHostWindow({600, 300, 1000, 700});
    // A now sits in the host's corner at 600,300, so 610,310 is 10,10 within it.
    desktop.Attach(a, host);
    desktop.Show(a, ShowAs::Normal);
    PumpAndTake();
    user.MoveTo({610, 310});
    user.Key('1');
    EXPECT_THAT(PumpAndTake(), ElementsAre("A move 10,10")) << "without focus every key is the host's";
    // Each key is listed twice, once pressed and once released.
    EXPECT_THAT(user.KeysOfHost(), ElementsAre('1', '1'));
    // The key message carries the pointer's place; A has help at 10 but not at 20.
    onMessage = [](Message& message) { return message.x == 10; };
    user.Key(kF1);
    EXPECT_THAT(PumpAndTake(), ElementsAre("A down 112", "A up 112")) << "but for help on what is under the pointer";
    EXPECT_THAT(user.KeysOfHost(), ElementsAre('1', '1'));
    user.MoveTo({620, 310});
    user.Key(kF1);
    PumpAndTake();
    EXPECT_THAT(user.KeysOfHost(), ElementsAre('1', '1', kF1, kF1)) << "where there is none";

    desktop.Activate(a);
    // The key that types x is not used itself, but its character is, and that is enough to keep
    // the key from the host. Nobody wants y, so Y goes on.
    onMessage = [](Message& message) { return message.character == 'x' || message.key == kLeft; };
    PumpAndTake();
    user.Type(u"xy");
    user.Key(kLeft);
    user.Key(kHome);
    EXPECT_THAT(PumpAndTake(), ElementsAre("A down 88", "A char x", "A up 88", "A down 89", "A char y", "A up 89",
                                           "A down 37", "A up 37", "A down 36", "A up 36"));
    EXPECT_THAT(user.KeysOfHost(), ElementsAre('1', '1', kF1, kF1, 'Y', 'Y', kHome, kHome));

    const auto press = [&] {
        user.Key(kDelete);
        user.Type(u"\b");
        PumpAndTake();
        // Each call has two keys, pressed and released: 4 more entries if the host gets them.
        return user.KeysOfHost().size();
    };
    // The pointer is over A at 20,10, and the 8 entries from before stay 8.
    EXPECT_EQ(press(), 8) << "the host may remove the effect by these";
    user.MoveTo({590, 310});
    // At 590 the pointer is left of the host's window, and all 4 entries arrive.
    EXPECT_EQ(press(), 12) << "they may be meant for what is selected there";
}

TEST_F(DesktopTest, TimersKeepTheirPaceAndNeverPileUp) {
    int key = 0;
    desktop.SetTimer(a, &key, 1);
    user.Advance(9);
    EXPECT_EQ(Pump(), 0) << "10 ms is the shortest period";
    user.Advance(1);
    EXPECT_EQ(Pump(), 1);
    user.Advance(1000);
    // A hundred periods have passed, but a timer has at most one message waiting.
    EXPECT_EQ(Pump(), 1);
    desktop.SetTimer(a, &key, 50);
    // The same window and key mean the same timer: 30 replaces 50. The one of B with this key is
    // separate.
    desktop.SetTimer(a, &key, 30);
    desktop.SetTimer(b, &key, 20);
    const std::int64_t start = desktop.NowMs();
    user.Advance(35);
    std::vector<std::int64_t> ticks;
    onMessage = [&](Message& message) {
        if (message.window == a)
            ticks.push_back(desktop.NowMs() - start);
        return 0;
    };
    for (Message message; ticks.size() < 3 && desktop.Next(message);)
        desktop.Dispatch(message);
    // Due at 30, the first tick comes at 35, when the loop runs again. The next ones stay on the
    // old beat, 60 and 90, and don't move to 65 and 95.
    EXPECT_THAT(ticks, ElementsAre(35, 60, 90)) << "a late one delays no other";
    user.Advance(100);
    // Ends the timers with this key in both windows, with their ticks that are due already.
    desktop.Forget(&key);
    EXPECT_EQ(Pump(), 0);
}

TEST_F(DesktopTest, NothingReachesWhatIsGone) {
    int control = 0;
    // B had the focus before A and so gets it back when A is destroyed.
    desktop.Activate(b);
    desktop.Activate(a);
    desktop.Capture(a);
    desktop.SetTimer(a, &control, 10);
    desktop.Post({.window = a, .code = 1});
    desktop.Post({.window = b, .tag = &control, .code = 2});
    desktop.Post({.window = b, .code = 3});
    user.Click({110, 60});
    user.Type(u"x");
    heard.clear();
    // Takes away the timer and message 2, which bears this tag though it is meant for B.
    desktop.Forget(&control);
    desktop.Destroy(a);
    // A second time changes nothing.
    desktop.Destroy(a);
    user.Advance(100);
    // Message 1, the click, the typed letter and the end of the capture were for A and are gone
    // with it.
    EXPECT_THAT(PumpAndTake(), ElementsAre("B got", "B user 3"));
    EXPECT_EQ(desktop.Tag(a), nullptr);
    EXPECT_EQ(desktop.GetRect(a), Rect{});
}

TEST_F(DesktopTest, LivesOnWhenTheHostDestroysItsWindow) {
    const std::uintptr_t host = user.MakeHostWindow({600, 300, 1000, 700});
    desktop.Attach(a, host);
    desktop.Show(a, ShowAs::Normal);
    desktop.Activate(a);
    // A takes the host's corner but keeps its size of 300 x 200.
    EXPECT_EQ(desktop.GetRect(a), (Rect{600, 300, 900, 500}));
    user.SetHostRect(host, {700, 400, 1000, 700});
    EXPECT_EQ(desktop.GetRect(a), (Rect{700, 400, 1000, 600}));
    user.ShowHost(host, false);
    EXPECT_FALSE(desktop.IsVisible(a));
    // A hidden host may be moved anywhere; its place counts again once it is shown.
    user.SetHostRect(host, {0, 0, 300, 300});
    EXPECT_EQ(desktop.GetRect(a), (Rect{700, 400, 1000, 600})) << "where it was seen last";
    user.SetHostRect(host, {700, 400, 1000, 700});
    user.ShowHost(host, true);
    PumpAndTake();

    user.MoveTo({710, 410});
    user.Press();
    desktop.Capture(a);
    user.DestroyHost(host);
    // The window outlives its host: it gives up pointer and focus, and later takes a new host. The
    // old one can't be used again.
    EXPECT_THAT(PumpAndTake(), ElementsAre("A move 10,10", "A press 10,10", "A uncaptured", "A lost to 0"));
    EXPECT_FALSE(desktop.IsAttached(a));
    EXPECT_EQ(desktop.GetRect(a), (Rect{700, 400, 1000, 600}));
    EXPECT_THROW(desktop.Attach(a, host), std::runtime_error);
    desktop.Attach(a, user.MakeHostWindow({0, 0, 400, 400}));
    desktop.Show(a, ShowAs::Normal);
    EXPECT_TRUE(desktop.IsVisible(a));
}

TEST_F(DesktopTest, WindowsOfAnEditorComeAndGoWithItsHost) {
    const std::uintptr_t host = user.MakeHostWindow({600, 300, 1000, 700});
    desktop.Attach(a, host);
    desktop.Show(a, ShowAs::Normal);
    const WindowId presets = desktop.Create(nullptr, "Presets", {0, 0, 100, 100}, a);
    // Belongs to the presets, which belong to A, so it follows A's host through two steps.
    const WindowId question = desktop.Create(nullptr, "Question", {0, 200, 100, 300}, presets);
    // Looks in two ways that must agree: what IsVisible says, and whether a movement over the
    // window's place reaches it.
    const auto isSeen = [&](WindowId window) {
        user.MoveTo({10, window == presets ? 10 : window == question ? 210 : 510});
        const bool isThere = std::ranges::count(PumpAndTake(), Name(window) + " move 10,10") > 0;
        EXPECT_EQ(desktop.IsVisible(window), isThere);
        return isThere;
    };
    desktop.Show(presets, ShowAs::Normal);
    desktop.Activate(presets);
    user.ShowHost(host, false);
    desktop.FollowHost(a);
    // Shown while the host is hidden: the wish is kept and fulfilled when the host comes back.
    desktop.Show(question, ShowAs::Normal);
    desktop.Activate(question);
    EXPECT_FALSE(isSeen(presets));
    EXPECT_FALSE(isSeen(question)) << "opened while nobody sees the editor";
    EXPECT_EQ(desktop.FocusWindow(), 0u);
    EXPECT_TRUE(desktop.IsVisible(b)) << "which belongs to nobody";
    // That the presets were minimised in the meantime must not keep them so when the host returns.
    desktop.Show(presets, ShowAs::Minimised);  // window managers do that together with the host
    desktop.FollowHost(a);
    user.ShowHost(host, true);
    desktop.FollowHost(a);
    EXPECT_TRUE(isSeen(presets));
    EXPECT_FALSE(desktop.IsMinimised(presets));
    EXPECT_TRUE(isSeen(question));
}

TEST_F(DesktopTest, ShowsWhatIsPresented) {
    const std::vector<std::uint32_t> pixels(300 * 200, 0xFF336699);
    // The area reaches beyond the window on the left and below. It is cut to 0,10 to 20,200; the
    // checks look at its edge and just outside.
    desktop.Present(a, pixels.data(), 300, {-5, 10, 20, 1000});
    EXPECT_EQ(user.Pixels(a).At(19, 10), 0xFF336699);
    EXPECT_EQ(user.Pixels(a).At(19, 9), 0u);
    EXPECT_EQ(user.Pixels(a).At(20, 10), 0u);
    const Rect part[] = {{0, 0, 10, 50}};
    desktop.SetShape(a, part);
    const MemoryBackend::Picture picture = user.DesktopPicture();
    // A starts at 100,50, so 109,99 is the last pixel within the shape. The one beside it was
    // presented, too, but the shape hides it.
    EXPECT_EQ(picture.At(109, 99), 0xFF336699);
    EXPECT_EQ(picture.At(110, 99), 0u);
}

TEST_F(DesktopTest, CopiesTextAndNamedData) {
    // A literal is an array with its final zero, so the span contains that as well.
    const auto bytesOf = [](const auto& text) { return std::as_bytes(std::span(text)); };
    desktop.SetClipboard(Desktop::kText16, bytesOf(u"Größe 𝄞"));
    const auto text = desktop.GetClipboard(Desktop::kText16);
    ASSERT_TRUE(text);
    EXPECT_EQ(std::u16string(reinterpret_cast<const char16_t*>(text->data())), u"Größe 𝄞") << "with its final zero";

    const int color = desktop.ClipboardFormat("Color"), other = desktop.ClipboardFormat("Other");
    EXPECT_EQ(color, 0xC000);
    EXPECT_EQ(desktop.ClipboardFormat("Color"), color);
    EXPECT_FALSE(desktop.GetClipboard(color));
    desktop.SetClipboard(color, bytesOf("\1\0\2"));
    // Three bytes and the literal's zero; the zero in the middle doesn't end the data.
    EXPECT_EQ(desktop.GetClipboard(color)->size(), 4u);
    EXPECT_FALSE(desktop.GetClipboard(other));
    EXPECT_FALSE(desktop.GetClipboard(Desktop::kText16)) << "new content replaces all of the old";
}

TEST_F(DesktopTest, PastesTextThatIsOnlyThereInAnOldCode) {
    // STRING is Latin-1, where FC and DF are whole letters. The same DF at the end of UTF-8 text
    // starts a character that never comes, and a replacement mark takes its place.
    struct {
        const char *type, *bytes;
        const char16_t* text;
    } cases[] = {{"STRING", "S\xFC\xDF", u"Süß"},
                 {"TEXT", "S\xC3\xBC\xC3\x9F", u"Süß"},
                 {"UTF8_STRING", "Gr\xC3\xB6\xDF", u"Grö\uFFFD"}};
    for (const auto& [type, bytes, expected] : cases) {
        const auto offered = std::as_bytes(std::span(bytes, std::strlen(bytes)));
        // The picture comes first in the offer and must be passed over.
        user.OfferClipboard({{"image/png", {}}, {type, {offered.begin(), offered.end()}}});
        const auto text = desktop.GetClipboard(Desktop::kText16);
        ASSERT_TRUE(text) << type;
        // The bytes were offered without a final zero, but the text must have one to be read like
        // this.
        EXPECT_EQ(std::u16string(reinterpret_cast<const char16_t*>(text->data())), expected) << type;
    }
}

TEST_F(DesktopTest, ReadsDamagedTextAsFarAsItGoes) {
    struct {
        const char* utf8;
        const char16_t* text;
    } cases[] = {{"a\xC3\xA9z", u"aéz"},          {"a\xC3", u"a\uFFFD"},       {"\x80z", u"\uFFFDz"},
                 {"\xC0\x80", u"\uFFFD\uFFFD"},   {"\xED\xA0\x80", u"\uFFFD"}, {"\xF0\x9D\x84\x9E", u"𝄞"},
                 {"\xF4\x90\x80\x80", u"\uFFFD"}, {"\xFF", u"\uFFFD"}};
    for (const auto& row : cases)
        EXPECT_EQ(FromUtf8(row.utf8), row.text) << row.utf8;
    // Half of a pair becomes the mark in this direction, too.
    EXPECT_EQ(ToUtf8(u"\xD800z"), "\uFFFDz");
}

TEST_F(DesktopTest, AnotherThreadWakesTheLoop) {
    std::thread worker([&] {
        desktop.Post({.window = a, .code = 9});
        desktop.Wake();
        desktop.Wake();
    });
    // Two messages must come: the posted one and at least one wake.
    while (heard.size() < 2) {
        Message message;
        ASSERT_TRUE(desktop.Next(message));
        desktop.Dispatch(message);
    }
    worker.join();
    EXPECT_EQ(heard[0], "A user 9");
    Pump();
    // Two calls of Wake may be heard as one or as two, so three messages are the most.
    EXPECT_LE(heard.size(), 3u);
}

TEST_F(DesktopTest, ALoopThatNothingEndsFailsTheTest) {
    int key = 0;
    // Keeps the loop busy: there is always a next tick, so it never runs out of things to wait
    // for.
    desktop.SetTimer(a, &key, 100);
    // The condition never ends the loop. The backend gives up after 60 seconds of its own clock,
    // so the test fails instead of hanging.
    EXPECT_THROW(desktop.RunModal(
                     nullptr, [] { return false; }, [] {}),
                 std::runtime_error);
    EXPECT_GE(desktop.NowMs(), 60'000);
}

}  // namespace native
