/*
 * Plays a user and a desktop against the native window system and checks what its windows make of
 * it. Most tests queue input through user, let Pump(), RunTurn() or a modal loop deliver it, and
 * then read the outcome from system, windows or style. The clock is simulated too and moves by
 * user.Advance(), so limits in milliseconds can be met exactly. A modal call blocks the test, so
 * whatever is to end it has to be handed to user.WhenIdle() beforehand. Windows refer to their
 * owners and are therefore declared after them.
 */
#include <gmock/gmock.h>

#include <thread>

#include "gui/TestDesktop.h"
#include "style/YTexturedStyle.h"
#include "windows/YControlInvalidator.h"

namespace {

struct WindowsTest : testing::Test, TestDesktop {};

// Each edge adds its word and a space in the fixed order left, right, top, bottom. Expected
// strings must keep that order and the last space, as in "left top ", and an empty string means
// that no edge was hit.
std::string EdgesAt(const YControl& window, YPoint point) {
    const YDragEdges edges = window.HitTestBorder(point);
    return std::string(edges.left ? "left " : "") + (edges.right ? "right " : "") + (edges.top ? "top " : "") +
           (edges.bottom ? "bottom " : "");
}

}  // namespace

TEST_F(WindowsTest, RectanglesHoldTheirLastPixels) {
    // Right and bottom are the last pixels inside, not the first ones outside: a right of 1919
    // means 1920 pixels of width. The window below spans 399 - 100 + 1 = 300 by 249 - 50 + 1 = 200
    // pixels.
    EXPECT_EQ(system.GetWorkArea({}), (YRect{0, 0, 1919, 1039}));
    const TestWindow window;
    EXPECT_EQ(system.GetRect(window), (YRect{100, 50, 399, 249}));
}

TEST_F(WindowsTest, AnotherThreadHasAWindowShown) {
    TestWindow window;
    // The thread has been joined before the first check, so Show() has returned and the window is
    // still hidden. It appears only when this thread takes its turn in Pump().
    std::thread([&] { system.Show(window); }).join();
    EXPECT_FALSE(system.IsVisible(window));
    Pump();
    EXPECT_TRUE(system.IsVisible(window));
}

TEST_F(WindowsTest, ItsPartsTellWhatTheyAre) {
    const YComponentDescription look = YTexturedStyle().GetDescription();
    EXPECT_EQ(look.name, u"YTexturedStyle");
    EXPECT_EQ(look.description, u"Universal textured style using XML definition");
    EXPECT_EQ(system.GetDescription().name, u"Native window-system");
    EXPECT_EQ(system.GetDescription().author, u"Arvenlab");
}

TEST_F(WindowsTest, LongQueuesLeaveInPortions) {
    struct Listener : TestWindow {
        // The sum doubles as the result: it is false until the first key arrives and true for each
        // event from then on.
        bool ProcessSystemEvent(const YSystemEvent& event) override { return keys += event.IsKey(); }
        int keys = 0;
    } window;
    window.Open();
    // What came in while the window opened must not count, or the total of 2000 would be wrong.
    window.keys = 0;
    for (int i = 0; i < 1000; i++)
        user.Key('A');
    // Each Key() queues a press and a release, so 1000 calls make 2000 events. One turn takes 1024
    // of them at most and leaves 2000 - 1024 = 976 for the next, so a flood of input cannot hold a
    // turn for ever.
    EXPECT_EQ(Pump(), 1024);
    EXPECT_EQ(Pump(), 976);
    EXPECT_EQ(window.keys, 2000);
}

TEST_F(WindowsTest, DialogsAnswerHowTheyEnded) {
    TestWindow owner;
    owner.Open();
    TestWindow dialog(&owner);
    // Fetched before the dialog is first shown and used in the fourth case, so the native window
    // has to stay the same through three rounds of opening and closing.
    const auto id = system.GetNativeWindow(dialog);
    const struct {
        const char* how;
        std::function<void()> step;
        int answer;
    } cases[] = {
        {"the first end counts", [&] { dialog.CloseWindow(5), dialog.CloseWindow(7); }, 5},
        {"without a result", [&] { dialog.CloseWindow(0); }, 0},
        {"Escape", [&] { user.Key(native::kEscape); }, 2},
        {"the desktop closes it", [&] { user.RequestClose(id); }, 2},
        {"the owner closes", [&] { owner.CloseAll(); }, 2},
    };
    for (const auto& [how, step, answer] : cases) {
        // ShowModal() comes back only when the dialog ends, so the step must be waiting before the
        // call. The one dialog serves all cases, which also shows that an old answer does not leak
        // into the next round.
        user.WhenIdle(step);
        EXPECT_EQ(dialog.ShowModal(), answer) << how;
        EXPECT_FALSE(dialog.IsWindowVisible()) << how;
    }
}

TEST_F(WindowsTest, AnInnerDialogEndsAlone) {
    TestWindow outer;
    TestWindow inner(&outer);
    int innerAnswer = 0;
    user.WhenIdle([&] {
        // This step is placed first for the same reason as in the test above: the next line blocks
        // inside the inner loop, which then has to run the step itself.
        user.WhenIdle([&] { inner.CloseWindow(3); });
        innerAnswer = inner.ShowModal();
        EXPECT_TRUE(outer.IsWindowVisible());
        // Queued only after the inner dialog has returned, so the outer loop must still be alive
        // to run it. Had the inner end stopped both loops, outer would not answer 4.
        user.WhenIdle([&] { outer.CloseWindow(4); });
    });
    EXPECT_EQ(outer.ShowModal(), 4);
    EXPECT_EQ(innerAnswer, 3);
}

TEST_F(WindowsTest, OwnedWindowsComeAndGoWithTheirOwner) {
    TestWindow owner, open(&owner), closed(&owner);
    for (TestWindow* window : {&owner, &open, &closed})
        window->ShowWindow();
    owner.HideWindow();
    EXPECT_FALSE(open.IsWindowVisible());
    // Closed while it is already hidden along with its owner. That has to strike it from the
    // windows that return with the owner, whereas open was merely hidden and comes back.
    closed.CloseTree();
    owner.ShowWindow();
    EXPECT_TRUE(open.IsWindowVisible());
    EXPECT_FALSE(closed.IsWindowVisible());
}

TEST_F(WindowsTest, ADialogBlocksItsOwner) {
    TestWindow owner;
    YButton& button = owner.AddButton(u"Below", YRect::At({0, 0}, 50, 20));
    int clicks = 0;
    button.onClick.AddHandler(&owner, [&](const YOnClickParams&) { clicks++; });
    owner.Open();
    TestWindow dialog(&owner);
    // Moves the dialog well away from the button. Otherwise a click might land on the dialog, and
    // zero clicks would say nothing about the owner being blocked.
    dialog.SetWindowPosition({1000, 500});
    dialog.ShowModeless();
    Pump();

    Click(button);
    EXPECT_EQ(clicks, 0);
    // Activating a blocked owner passes the activation on to the dialog that blocks it.
    owner.ActivateWindow();
    EXPECT_EQ(system.GetActiveWindow(), &dialog);

    dialog.CloseWindow(1);
    EXPECT_EQ(system.GetActiveWindow(), &owner);
    // A click less than 100 ms after a window has closed is swallowed, so the clock has to move on
    // before the button can be heard.
    user.Advance(100);
    Click(button);
    EXPECT_EQ(clicks, 1);
}

TEST_F(WindowsTest, F1AsksForHelpAboutWhatLiesUnderThePointer) {
    TestWindow window;
    const YButton& focused = window.AddButton(u"Focused", YRect::At({0, 0}, 50, 20));
    const YButton& pointed = window.AddButton(u"Pointed", YRect::At({100, 0}, 50, 20));
    window.Open();
    std::vector<YString> asked;
    windows.showHelp = [&](YControl& control, YHelpRequest) {
        asked.push_back(control.GetName());
        return true;
    };
    // The pointer goes 5 pixels into the second button while the focus stays on the first. Only
    // the pointed one may be asked about, and asking must not move the focus.
    const YPoint place = pointed.GetScreenOrigin();
    user.MoveTo({place.x + 5, place.y + 5});
    user.Key(native::kF1);
    Pump();
    EXPECT_THAT(asked, testing::ElementsAre(YString(u"Pointed")));
    EXPECT_TRUE(focused.HasFocus());
}

TEST_F(WindowsTest, ADoubleClickThatNobodyWantsIsASecondClick) {
    TestWindow window;
    YButton& button = window.AddButton(u"Button", YRect::At({0, 0}, 50, 20));
    int clicks = 0;
    button.onClick.AddHandler(&window, [&](const YOnClickParams&) { clicks++; });
    window.Open();
    // No time passes between the two clicks, so the second reaches the window as a double click.
    // The button has no use for one and must count it as an ordinary click, which gives 2.
    Click(button);
    Click(button);
    EXPECT_EQ(clicks, 2);
}

TEST_F(WindowsTest, TheClickThatClosedAWindowReachesNobodyBelow) {
    // Both windows take the same default place, so the button lies where the menu was and the
    // click would fall through to it.
    TestWindow below, menu;
    YButton& button = below.AddButton(u"Below", YRect::At({0, 0}, 50, 20));
    int clicks = 0;
    button.onClick.AddHandler(&below, [&](const YOnClickParams&) { clicks++; });
    below.Open();
    // These are the two sides of the limit: 99 ms after the closing the click is still lost, at
    // 100 ms it arrives.
    for (const auto& [wait, expected] : {std::pair{99, 0}, {100, 1}}) {
        clicks = 0;
        menu.Open();
        menu.CloseTree();
        below.ActivateWindow();
        user.Advance(wait);
        Click(button);
        EXPECT_EQ(clicks, expected) << wait << " ms";
    }
}

TEST_F(WindowsTest, BordersAreGrabbedNearTheEdge) {
    // Points count from the top left of a window of 300 by 200. Corners reach farther than sides:
    // {20, 20} still grabs left and top, while {10, 100} is already too far in for the left side
    // alone. Inside a host only right and bottom can be grabbed, so the left and top hits become
    // empty.
    const struct {
        YPoint point;
        const char* free;
        const char* embedded;
    } cases[] = {
        {{20, 20}, "left top ", ""},
        {{10, 100}, "", ""},
        {{5, 100}, "left ", ""},
        {{295, 100}, "right ", "right "},
        {{150, 197}, "bottom ", "bottom "},
        {{290, 190}, "right bottom ", "right bottom "},
    };
    TestWindow window;
    window.Open();
    for (const auto& [point, free, embedded] : cases)
        EXPECT_EQ(EdgesAt(window, point), free) << point.x << ", " << point.y;
    // The free window has to be tested first, since from here on the same window is embedded.
    window.SetNativeParent(user.MakeHostWindow({0, 0, 500, 500}));
    for (const auto& [point, free, embedded] : cases)
        EXPECT_EQ(EdgesAt(window, point), embedded) << point.x << ", " << point.y << " in a host";
}

TEST_F(WindowsTest, TheUserMovesAndResizesThem) {
    TestWindow window;
    window.Open();
    // Every step gets its own turn, so that press, halfway move, final move and release are
    // handled one by one as in a real drag. The halfway stop also shows that movements do not add
    // up twice.
    const auto drag = [&](YPoint from, YPoint to) {
        user.MoveTo({from.x, from.y});
        user.Press();
        Pump();
        user.MoveTo({(from.x + to.x) / 2, (from.y + to.y) / 2});
        Pump();
        user.MoveTo({to.x, to.y});
        Pump();
        user.Release();
        Pump();
        return system.GetRect(window);
    };
    // The point lies 7 pixels below the top at 50, in the caption and clear of the border. The way
    // of 50 by 50 shifts all four edges alike, from 100 to 150 and from 399 to 449, and the size
    // stays.
    EXPECT_EQ(drag({200, 57}, {250, 107}), (YRect{150, 100, 449, 299})) << "by the caption";
    // Now the left edge is at 150, so 152 grabs it. It follows by 50 to 100 while the right one
    // keeps its 449.
    EXPECT_EQ(drag({152, 200}, {102, 200}), (YRect{100, 100, 449, 299})) << "wider to the left";
    const int least = window.GetMinimalSize().width;
    // The pull goes far beyond the right edge, so the width stops at its minimum. The + 1 is there
    // because right is the last pixel inside: a least width of 120 would put left at 449 - 120 + 1
    // = 330.
    EXPECT_EQ(drag({104, 200}, {600, 200}), (YRect{449 - least + 1, 100, 449, 299})) << "the right edge stays";
    EXPECT_EQ(window.GetSize(), YSizeOf(system.GetRect(window)));
    user.MoveTo({700, 700});
    Pump();
    EXPECT_EQ(system.GetRect(window).right, 449) << "after the release";
}

// A control that follows the pointer, with everything that may point at it.
TEST_F(WindowsTest, ControlsEndWhileTheyAreBusy) {
    TestWindow window;
    YButton& busy = window.AddButton(u"Busy", YRect::At({0, 0}, 50, 20));
    YButton& other = window.AddButton(u"Other", YRect::At({100, 0}, 50, 20));
    int clicks = 0;
    // The two buttons add different amounts so that the sum tells who was heard: 100 is one click
    // on busy, 101 is that and one on other.
    busy.onClick.AddHandler(&window, [&](const YOnClickParams&) { clicks += 100; });
    other.onClick.AddHandler(&window, [&](const YOnClickParams&) { clicks++; });
    window.Open();
    busy.SetTimer(10);
    busy.SetFocus();
    const YPoint place = busy.GetScreenOrigin();
    // Delivered by the first Pump() below, while the button still exists. This is the only source
    // of the 100, because the real press never becomes a click.
    busy.onClick.Post(YGlobalEventProcessor(), {{.sender = &busy}});
    YEvent<YOnNotifyParams> later;
    // The deletion is itself a posted event, so the button vanishes in the middle of a turn while
    // it is pressed, has the focus and has a timer running.
    later.AddHandler(&window, [&](const YOnNotifyParams&) { window.DeleteChild(busy); });
    user.MoveTo({place.x + 5, place.y + 5});
    user.Press();
    Pump();
    later.Post(YGlobalEventProcessor());
    user.Advance(20);
    Pump();
    // Time for the timer of 10 ms to fire again, and then a release. Both belong to a button that
    // is gone and must find nobody.
    user.Advance(20);
    user.Release();
    Pump();
    EXPECT_EQ(clicks, 100);
    Click(other);
    EXPECT_EQ(clicks, 101);
    // The focus was on the deleted button. Tab must still find its way to the one that is left.
    user.Key(native::kTab);
    Pump();
    EXPECT_TRUE(other.HasFocus());
}

TEST_F(WindowsTest, ManyMarksCostOneRepaint) {
    TestWindow window;
    YButton& meter = window.AddButton(u"Meter", YRect::At({0, 0}, 50, 20));
    YControlInvalidator invalidator(&meter);
    window.Open();
    // Lets some time pass after the first painting, so that the first round is not held back by
    // it.
    user.Advance(100);
    for (int round = 0; round < 2; round++) {
        style.painted.clear();
        std::thread([&] {
            // A thousand marks from another thread shrink to one pending repaint.
            for (int i = 0; i < 1000; i++)
                invalidator.InvalidateAll();
        }).join();
        Pump();
        Pump();
        // No time passes between the rounds. The first repaint comes at once, the second is held
        // back and leaves the list empty even after two turns.
        EXPECT_EQ(style.painted.size(), round == 0 ? 1u : 0u) << "the second repaint waits a moment";
    }
    // After 50 ms the repaint held back in the second round is due, and it comes exactly once.
    user.Advance(50);
    Pump();
    Pump();
    EXPECT_EQ(style.painted.size(), 1u);
}

TEST_F(WindowsTest, ADragPaintsOnceForEachTurn) {
    struct Follower : YControl {
        using YControl::YControl;
        bool ProcessSystemEvent(const YSystemEvent& event) override {
            // Each movement marks the control afresh, so painting per event instead of per turn
            // would give 150 paints rather than 3.
            if (event.kind == YSystemEvent::Kind::MouseMove)
                Invalidate();
            return true;
        }
        void Paint(YDrawer&) override { paints++; }
        int paints = 0;
    };
    TestWindow window;
    auto& follower = window.AddChild<Follower>(u"Follower");
    follower.SetSize({200, 100});
    window.Open();
    const YPoint place = follower.GetScreenOrigin();
    user.MoveTo({place.x, place.y});
    user.Press();
    Pump();
    // Drops the paints caused by opening and pressing, so that only the drag is counted.
    follower.paints = 0;
    for (int turn = 0; turn < 3; turn++) {
        for (int i = 0; i < 50; i++)
            user.MoveTo({place.x + i, place.y + turn});
        Pump();
    }
    EXPECT_EQ(follower.paints, 3);
}

TEST(Windows, AStillWindowSleeps) {
    struct Sleeper : native::MemoryBackend {
        // Notes the requested time instead of sleeping, then lets the test act at the very moment
        // when the loop has nothing left to do.
        void Wait(std::int64_t milliseconds) override {
            waits.push_back(milliseconds);
            whenWaiting();
        }
        std::vector<std::int64_t> waits;
        std::function<void()> whenWaiting;
    };
    auto backend = std::make_unique<Sleeper>();
    // The desktop takes over the backend, so this reference is kept to reach it afterwards.
    Sleeper& sleeper = *backend;
    TestDesktop desktop(std::move(backend));
    TestWindow window;
    window.AddButton(u"Still", YRect::At({0, 0}, 50, 20));
    window.Open();
    // Has to be set before the loop runs, because Wait() calls it unchecked and an empty
    // std::function throws.
    sleeper.whenWaiting = [&] { desktop.system.Quit(); };
    desktop.system.RunMessageLoop();
    // Exactly one wait, and with -1 instead of a time: a window in which nothing happens must not
    // make the loop wake up at intervals.
    EXPECT_THAT(sleeper.waits, testing::ElementsAre(-1));
}

TEST_F(WindowsTest, HostsMayDoEverythingToTheirWindow) {
    TestWindow editor;
    editor.AddButton(u"Knob", YRect::At({0, 0}, 50, 20));
    // Fetched once and used in all three rounds, so it must stay valid even after the round in
    // which the host is destroyed.
    const auto id = system.GetNativeWindow(editor);
    for (int time = 0; time < 3; time++) {
        const std::uintptr_t host = user.MakeHostWindow({600, 300, 1000, 700});
        editor.SetNativeParent(host);
        editor.ShowWindow();
        system.RunTurn();
        EXPECT_EQ(system.GetRect(editor).TopLeft(), (YPoint{600, 300}));
        EXPECT_EQ(user.Pixels(id).width, editor.GetSize().width);
        // Two pixels inside the right edge. The answer also confirms that the window knows it is
        // embedded in every round.
        EXPECT_EQ(EdgesAt(editor, {editor.GetSize().width - 2, 100}), "right ");
        // In the second round the host goes first and takes the editor off the screen. The closing
        // and detaching below must then cope with a window that has already lost its place.
        if (time == 1) {
            user.DestroyHost(host);  // before it tells us
            system.RunTurn();
            EXPECT_FALSE(editor.IsWindowVisible());
        }
        editor.CloseAll();
        editor.SetNativeParent(0);
        system.RunTurn();
        EXPECT_FALSE(editor.IsWindowVisible());
        // Rebuilding between two hosts checks that the next opening shows new children and keeps
        // nothing of the old ones.
        editor.DeleteChildren();
        editor.AddButton(u"Rebuilt", YRect::At({0, 0}, 50, 20));
    }
}

// Not every desktop would bring them back.
TEST_F(WindowsTest, MinimiseOnlyWhereNoHostIsInvolved) {
    // A chain of owners: colors belongs to settings, and settings to editor. Only editor is put
    // into a host below, yet the whole chain loses the ability.
    TestWindow editor, settings(&editor), colors(&settings);
    EXPECT_TRUE(editor.CanMinimize() && settings.CanMinimize() && colors.CanMinimize());
    editor.SetNativeParent(user.MakeHostWindow({600, 300, 1000, 700}));
    EXPECT_FALSE(editor.CanMinimize() || settings.CanMinimize() || colors.CanMinimize());
}

// The host closes the editor while a question stands over it.
TEST_F(WindowsTest, AHostClosesTheEditorUnderItsDialog) {
    auto editor = std::make_unique<TestWindow>();
    YButton& button = editor->AddButton(u"Ask", YRect::At({0, 0}, 50, 20));
    int answer = 0;
    button.onClick.AddHandler(editor.get(), [&](const YOnClickParams&) {
        // Lives in the click handler, which stays inside ShowModal() until the question ends. The
        // handler needs the editor, so the editor must not go before the handler is through.
        TestWindow question(editor.get());
        answer = question.ShowModal();
    });
    editor->SetNativeParent(user.MakeHostWindow({600, 300, 1000, 700}));
    editor->ShowWindow();
    system.RunTurn();
    user.Click({605, 315});
    system.RunTurn();  // comes back although the dialog is open
    ASSERT_TRUE(editor->IsBlocked());
    ASSERT_EQ(windows.GetWindows().size(), 2u);

    const native::HostCall call(system.GetDesktop());
    // The answer is there as soon as this returns, so ShowModal() has come back with 2 as for any
    // cancelled dialog. Only then may the editor be deleted.
    system.EndDialogs(*editor);
    EXPECT_EQ(answer, 2);
    editor.reset();
    EXPECT_TRUE(windows.GetWindows().empty());
}

TEST_F(WindowsTest, TheClipboardIsThatOfTheDesktop) {
    // The note lies beyond 16 bits and takes two UTF-16 units, so the text comes back whole only
    // if such pairs survive.
    YClipboard::Get().SetText(u"L\u00e4rm \U0001F3B5");
    EXPECT_EQ(YClipboard::Get().GetText(), YString(u"L\u00e4rm \U0001F3B5"));
    const auto utf8 = system.GetDesktop().GetClipboard(native::Desktop::kText16);
    ASSERT_TRUE(utf8);
    YXMLItem color(u"Color"), copy;
    color.SetAttributeInt(u"red", 7);
    YClipboard::Get().SetDocument(u"ArvenlabColor", color);
    YClipboard::Get().GetDocument(u"ArvenlabColor", copy);
    EXPECT_EQ(copy.GetAttributeInt(u"red"), 7);
    // The document has replaced the text, so asking for text now throws instead of returning an
    // empty string. The same goes for a format that was not put there.
    EXPECT_THROW(YClipboard::Get().GetText(), YException);
    EXPECT_THROW(YClipboard::Get().GetData(u"EqBand"), YException);
}

TEST_F(WindowsTest, DialogsMayCloseWhenTheUserTurnsAway) {
    const struct {
        const char* under;  // the title of the foreign window below the pointer
        bool stays;
    } cases[] = {{"Editor", false}, {"Track Mixer", true}};
    for (const auto& [under, stays] : cases) {
        TestWindow dialog;
        dialog.GetWindowOptions().closesWhenInactive = true;
        dialog.ShowModeless();
        Pump();
        EXPECT_TRUE(dialog.IsWindowVisible());
        // The title has to be in place before the focus leaves, because the dialog decides by it
        // when Pump() delivers the loss.
        user.SetTitleUnderPointer(under);
        user.FocusElsewhere();
        Pump();
        EXPECT_EQ(dialog.IsWindowVisible(), stays) << under;
    }
}

TEST_F(WindowsTest, APressBesideAMenuClosesItAndDoesNothingElse) {
    // Both kinds must behave alike: the press closes the window, ShowModal() answers 2 and the
    // button underneath hears nothing.
    for (const bool isMenu : {false, true}) {
        TestWindow editor;
        YButton& button = editor.AddButton(u"Button", YRect::At({10, 10}, 60, 20));
        int clicks = 0;
        button.onClick.AddHandler(&button, [&](const YOnClickParams&) { clicks++; });
        editor.Open();
        TestWindow menu(&editor);
        menu.SetWindowRect(YRect::At({500, 300}, 100, 60));
        menu.GetWindowOptions().closesWhenInactive = true;
        menu.GetWindowOptions().isMenu = isMenu;
        editor.SetCaption(u"Track Mixer", YCaptionType::Large);  // over a mixer of the host a dialog stays open
        user.WhenIdle([&] {
            const YPoint place = button.GetScreenOrigin();
            user.Click({place.x + 3, place.y + 3});
        });
        EXPECT_EQ(menu.ShowModal(), 2) << isMenu;
        EXPECT_FALSE(menu.IsWindowVisible());
        // Gives a click that was merely delayed the chance to arrive before the count is checked.
        Pump();
        EXPECT_EQ(clicks, 0);
        EXPECT_EQ(system.GetActiveWindow(), &editor);
    }
}

TEST_F(WindowsTest, FilesArriveWhereTheyAreAccepted) {
    struct Target : YControl {
        using YControl::YControl;
        bool DropFiles(std::span<const YString> files) override {
            dropped.insert(dropped.end(), files.begin(), files.end());
            return true;
        }
        std::vector<YString> dropped;
    };
    TestWindow window;
    auto& target = window.AddChild<Target>(u"Target");
    target.SetSize({50, 50});
    target.options.acceptsFiles = true;
    window.Open();
    const YPoint place = target.GetScreenOrigin();
    // The target is 50 wide, so 10 hits it and 100 misses. The list must therefore hold the two
    // files once, with the space and the umlaut of the path intact.
    for (const int x : {10, 100}) {  // inside and beside it
        user.MoveTo({place.x + x, place.y + 10});
        user.Drop({"/home/a b/L\u00e4rm.wav", "/home/c.wav"});
        Pump();
    }
    EXPECT_THAT(target.dropped, testing::ElementsAre(YString(u"/home/a b/L\u00e4rm.wav"), YString(u"/home/c.wav")));
}

TEST_F(WindowsTest, ThePointerHasTheShapeOfTheStyle) {
    const auto setImage = [&](YStdCursor shape, int size) {
        YBitmap image(size, size);
        image.Fill(YColor::Grey(200));
        style.cursors[static_cast<int>(shape)].SetImage(std::move(image), {1, 1}, 50);
    };
    setImage(YStdCursor::Arrow, 8);
    setImage(YStdCursor::Wait, 8);
    TestWindow window;
    window.Open();
    // The pointer is forced after the turn, so the change has to reach the desktop at once. The
    // result identifies the native cursor, which lets the test see whether one was reused or made
    // anew.
    const auto shown = [&](std::optional<YStdCursor> forced) {
        user.MoveTo({200, 150});
        Pump();
        windows.SetForcedPointer(forced);
        return user.CursorOf(system.GetNativeWindow(window));
    };
    const auto arrow = shown({}), wait = shown(YStdCursor::Wait);
    EXPECT_NE(arrow, wait);
    EXPECT_EQ(shown({}), arrow) << "made once";
    setImage(YStdCursor::Arrow, 16);
    EXPECT_NE(shown({}), arrow) << "made anew from the new picture";
}

TEST(Windows, ThoseWithoutAStyleLeaveNothingBehind) {
    struct Broken : PlainStyle {
        void LoadDefinition(YWindows&) override { YRaise(u"No style."); }
    };
    const auto make = [] {
        // The constructor throws when the style fails to load, so the destructor of YWindows never
        // runs. Whatever had been registered by then has to be undone on the way out, or Get()
        // would return a dead object.
        YWindows windows(std::make_unique<YWindowSystemNative>(std::make_unique<native::MemoryBackend>()),
                         std::make_unique<Broken>());
    };
    EXPECT_THROW(make(), YException);
    EXPECT_EQ(YWindows::Get(), nullptr);
    YEvent<YOnNotifyParams> event;
    event.AddHandler(&event, [](const YOnNotifyParams&) {});
    // Posting must still work without any windows, and the event ends right afterwards without a
    // turn having delivered it.
    event.Post(YGlobalEventProcessor());
}
