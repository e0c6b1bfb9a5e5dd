/*
 * Checks the progress window's bars, time estimate and size, and how work goes on while it is
 * open. Work either reports from a loop through AddProgress, which also lets the window handle
 * input and throws once the user has confirmed a cancel, or runs elsewhere while a modal window
 * ticks. The desktop's clock is simulated, so time passes when a test advances it or the desktop
 * waits. The last tests put the editor into a host window and check that the host gets its turns
 * while a loop runs inside a click handler.
 */
#include "controls/YProgressBar.h"
#include "controls/YStatic.h"
#include "gui/TestDesktop.h"
#include "windows/YProgressWindow.h"

namespace {

// The parts of a progress window, by their order.
template <class Control>
std::vector<Control*> FindAll(const YControl& parent, const YString& name) {
    // Just visible controls count, which is how the effect of SetRowCount can be seen. The cast
    // isn't checked, so the caller has to name controls that really are of the given type.
    std::vector<Control*> found;
    for (const auto& child : parent.GetChildren()) {
        if (child->GetName() == name && child->IsVisible())
            found.push_back(static_cast<Control*>(child.get()));
        std::ranges::copy(FindAll<Control>(*child, name), std::back_inserter(found));
    }
    return found;
}

double GetBar(const YProgressWindow& window, int row = 0) {
    return FindAll<YProgressBar>(window, u"progress")[row]->GetValue();
}
YString GetStatistics(const YProgressWindow& window) {
    return FindAll<YStatic>(window, u"Statistics")[0]->GetContent()->GetText();
}

void ClickCancel(TestDesktop& desktop, const YProgressWindow& window) {
    const YPoint place = FindAll<YControl>(window, u"cancel")[0]->GetScreenOrigin();
    desktop.user.Advance(120);
    desktop.user.Click({place.x + 3, place.y + 3});
}

// What a reporting loop meets: the sentence that it ended with, or an empty one.
YString RunLoop(YProgressWindow& window, int steps, const std::function<void()>& work) {
    // A cancel leaves AddProgress as an exception, after the work of that step is done. Its
    // message becomes the result, so an empty one means that all steps were run.
    try {
        for (int i = 0; i < steps; i++) {
            work();
            window.AddProgress(1);
        }
    } catch (const YException& error) {
        return error.GetMessage();
    }
    return {};
}

}  // namespace

TEST(ProgressWindows, MoveEachBarWithTheRowBelow) {
    TestDesktop desktop;
    YProgressWindow window(nullptr, {.maximum = 10, .rows = 2});
    window.SetWeight(0.1, 0);
    window.SetProgress(3);
    window.SetProgress(5, 1);
    // Row 1 also runs from 0 to 10, so its 5 is half of a step that weighs 0.1: 3 + 0.1 * 5 / 10 =
    // 3.05.
    EXPECT_DOUBLE_EQ(GetBar(window), 3.05);
    window.SetProgress(4);
    EXPECT_EQ(GetBar(window), 4) << "the row below begins anew";
    EXPECT_EQ(GetBar(window, 1), 0);
    window.SetWeight(1, 0);
    // Row 1 now runs from 0 to 1 and a full run weighs a whole step, so 0.5 makes 3 + 1 * 0.5 / 1
    // = 3.5.
    window.SetRange(0, 1, 1);
    window.SetProgress(3);
    window.SetProgress(0.5, 1);
    EXPECT_EQ(GetBar(window), 3.5) << "each row counts in a way of its own";
    // A value beyond the maximum stops at 10.
    window.SetProgress(99);
    EXPECT_EQ(GetBar(window), 10);
    // The count is kept between one and four rows: 0 shows 1 and 9 shows 4.
    for (const auto& [count, shown] : {std::pair(0, 1u), {3, 3u}, {9, 4u}}) {
        window.SetRowCount(count);
        EXPECT_EQ(FindAll<YProgressBar>(window, u"progress").size(), shown);
    }
}

TEST(ProgressWindows, EstimateTheTimeThatIsLeft) {
    TestDesktop desktop;
    YProgressWindow window(nullptr, {});
    // These five seconds don't count, as the time starts with the first report of progress. At 0
    // there is nothing yet to estimate from.
    desktop.user.Advance(5000);
    window.SetProgress(0);
    EXPECT_EQ(GetStatistics(window), u"Elapsed: 0 min, 0 sec\nEstimated: \nRemaining: ");
    desktop.user.Advance(20'000);
    // A quarter has taken 20 seconds, so the whole is estimated at 80, of which 60 are left.
    window.SetProgress(25);
    EXPECT_EQ(GetStatistics(window), u"Elapsed: 0 min, 20 sec\nEstimated: 1 min, 20 sec\nRemaining: 1 min, 0 sec");
}

TEST(ProgressWindows, EndALoopOnlyWhenItsCancelIsConfirmed) {
    for (const bool confirms : {false, true}) {
        TestDesktop desktop;
        TestWindow owner;
        owner.Open();
        YProgressWindow window(&owner, {});
        window.OpenModeless();
        // The three steps run one after another while the loop reports: the click on "cancel", a
        // pause, and the answer to the question. Enter alone declines and the loop goes on to its
        // end, while Tab moves to the button that confirms.
        desktop.user.WhenIdle([&] { ClickCancel(desktop, window); });
        desktop.user.WhenIdle([&] { desktop.user.Advance(120); });
        desktop.user.WhenIdle([&] {
            if (confirms)
                desktop.user.Key(native::kTab);
            desktop.user.Key(native::kEnter);
        });
        EXPECT_EQ(RunLoop(window, 50, [&] { desktop.user.Advance(30); }),
                  confirms ? u"Processing has been cancelled." : u"");
        EXPECT_EQ(window.IsCancelled(), confirms);
    }
}

TEST(ProgressWindows, StayOnTheScreenWhateverTheyTell) {
    TestDesktop desktop;
    YString path;
    // A single word without blanks offers no place to break the line, so the window has to limit
    // its size by other means.
    path.AppendRepeatedChar(u'x', 1000);
    YProgressWindow window(nullptr, {.text = YContentDataRef::FromText(path), .rows = 2});
    window.OpenModeless();
    window.SetItemText(YContentDataRef::FromText(path), 1);
    EXPECT_LE(window.GetSize().width, 500);
    EXPECT_LE(window.GetSize().height, 700);
}

TEST(ProgressWindows, TickWhileWorkGoesOnElsewhere) {
    TestDesktop desktop;
    TestWindow owner;
    owner.Open();
    YProgressWindow window(&owner, {});
    int ticks = 0;
    window.onTick = [&] {
        window.SetProgress(++ticks);
        // Closing from within a tick ends ShowModal, which returns the 0 passed here. Forty ticks
        // in about 2000 ms are 50 ms apart, and the tolerance below is little more than one tick.
        if (ticks == 40)
            window.CloseWindow(0);
    };
    const int64_t start = desktop.system.GetTimeMs();
    EXPECT_EQ(window.ShowModal(), 0);
    EXPECT_NEAR(static_cast<double>(desktop.system.GetTimeMs() - start), 2000, 60);
    EXPECT_EQ(GetBar(window), 40);
}

// A host calls a turn now and then, and goes on meanwhile. When it closes the editor, the work behind it ends.
TEST(ProgressWindows, LetAHostGoOnAndEndWithItsEditor) {
    for (const bool closes : {false, true}) {
        TestDesktop desktop;
        auto editor = std::make_unique<TestWindow>();
        YButton& button = editor->AddButton(u"Work", YRect::At({0, 0}, 50, 20));
        // Without a value the loop is still running. With an empty text it has come to its end,
        // and otherwise it was cancelled.
        std::optional<YString> end;
        int steps = 0;
        button.onClick.AddHandler(editor.get(), [&](const YOnClickParams&) {
            YProgressWindow window(editor.get(), {});
            window.OpenModeless();
            end = RunLoop(window, 20, [&] {
                steps++;
                desktop.user.Advance(101);
            });
        });
        editor->SetNativeParent(desktop.user.MakeHostWindow({600, 300, 1000, 700}));
        editor->ShowWindow();
        desktop.system.RunTurn();
        // The host's area starts at 600, 300, so this is 5, 15 within the editor and on the
        // button.
        desktop.user.Click({605, 315});
        int turns = 0;
        // The handler hasn't returned yet, but RunTurn does, time after time. The limit of 100
        // keeps a loop that doesn't end from hanging the test.
        for (; turns < 100 && !end && !(closes && steps > 5); turns++) {
            desktop.system.RunTurn();
            desktop.user.Advance(20);
        }
        if (closes) {
            const native::HostCall call(desktop.system.GetDesktop());
            // The loop must have ended when this returns, as its sentence is checked right after.
            // Fewer than 10 of the 20 steps show that it didn't just run through.
            desktop.system.EndDialogs(*editor);
            EXPECT_EQ(end, u"Processing has been cancelled.");
            EXPECT_LT(steps, 10);
        } else {
            EXPECT_EQ(end, u"");
            EXPECT_GE(turns, 10) << "the host had its turns meanwhile";
        }
        editor.reset();
        // The progress window lived in the handler, so it has to be gone along with the editor.
        EXPECT_TRUE(desktop.windows.GetWindows().empty());
    }
}

TEST(ProgressWindows, LetAHostGoOnThatIsMinimised) {
    TestDesktop desktop;
    TestWindow editor;
    YButton& button = editor.AddButton(u"Work", YRect::At({0, 0}, 50, 20));
    std::optional<YString> end;
    button.onClick.AddHandler(&editor, [&](const YOnClickParams&) {
        YProgressWindow window(&editor, {});
        window.OpenModeless();
        end = RunLoop(window, 20, [&] { desktop.user.Advance(101); });
    });
    const std::uintptr_t host = desktop.user.MakeHostWindow({600, 300, 1000, 700});
    editor.SetNativeParent(host);
    editor.ShowWindow();
    desktop.system.RunTurn();
    desktop.user.Click({605, 315});
    desktop.system.RunTurn();
    // The work has to be under way before the host is hidden, or the turns counted below would
    // prove nothing.
    ASSERT_FALSE(end);
    desktop.user.ShowHost(host, false);
    int turns = 0;
    for (; turns < 100 && !end; turns++) {
        desktop.system.GetDesktop().FollowHost(desktop.system.GetNativeWindow(editor));
        desktop.system.RunTurn();
        desktop.user.Advance(20);
    }
    EXPECT_EQ(end, u"");
    EXPECT_GE(turns, 10) << "it had its turns meanwhile";
}
