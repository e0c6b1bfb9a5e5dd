/*
 * Runs the controls window inside a window of another X client and works it with pointer and key
 * events sent through the X server. The tests share one thread with the windows, so nothing
 * happens on our side until Run takes a turn; after each action they wait with RunUntil for its
 * effect. Rest has to come before a new click, and the editor has to be active before keys are
 * typed. A second window of ours is activated first, so the editor must win the keyboard from it.
 */
#include "controls/YControlValue.h"
#include "controls/YEdit.h"
#include "controls/YWindowRecord.h"
#include "style/YTexturedStyle.h"
#include "support/WaitUntil.h"
#include "support/XServer.h"
#include "tools/window/YControlsWindow.h"
#include "window/XProgram.h"
#include "windows/YMessageBox.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

// An editor in the window of another program, beside another window of ours, used by a real pointer and real keys.

namespace {

// Of the keyboard of the display.
enum Code { kDigit5 = 14, kEnter = 36, kControl = 37, kShift = 50, kV = 55, kDown = 116 };

// The parameter goes to the X server and to the host window: true stands for a display with a
// window manager, false for one without.
struct EditorOnDisplay : testing::TestWithParam<bool> {
    EditorOnDisplay() {
        beside.SetClientControl(&beside.AddChild<YEdit>(u"note", u"Note"));
        beside.ShowWindow();
        beside.ActivateWindow();
        beside.SetWindowRect(YRect::At({1300, 20}, 300, 80));
        host = user.MakeWindow({100, 300, 1500, 900}, XCB_NONE, GetParam());
        editor.SetNativeParent(host);
        editor.ShowWindow();
        // The editor learns its place on the screen from events, so the clicks have to wait until
        // it is down where the host is.
        EXPECT_TRUE(RunUntil([&] { return editor.GetScreenOrigin().y >= 250; }));
        Rest();
    }
    // The dialogs are closed and the editor is taken out of the host while both connections still
    // exist; the members are destroyed after this body.
    ~EditorOnDisplay() override {
        const native::HostCall call(GetSystem().GetDesktop());
        editor.CloseAll();
        editor.SetNativeParent(0);
    }

    YWindowSystemNative& GetSystem() { return static_cast<YWindowSystemNative&>(windows.GetSystem()); }
    void Run() {
        GetSystem().GetCursorPosition();  // the server has sent what it has for us when it answers
        GetSystem().RunTurn();
    }
    // Has Run called while it waits, since nothing else handles our events on this thread.
    bool RunUntil(const std::function<bool()>& done) {
        return test::WaitUntil(done, [this] { Run(); });
    }
    void Rest() {  // no click counts before, and the window manager has moved the keys
        EXPECT_TRUE(RunUntil([&] { return windows.IsClickGuardOver(); }));
        EXPECT_TRUE(RunUntil(user.AskManager()));
        Run();
    }
    // Resting first keeps two clicks in a row from counting as a double click. It returns once the
    // server has the events, not when the control has reacted, so callers wait for the effect
    // themselves.
    void Click(const YControl& control) {
        Rest();
        const YPoint place = control.GetScreenOrigin();
        user.MoveTo(place.x + 8, place.y + 8);
        user.Press();
        user.Release();
        user.Sync();
    }
    // Answers what the click has opened.
    YControl& Open(const YControl& control) {
        Click(control);
        EXPECT_TRUE(RunUntil([&] {
            // Being shown isn't enough: the dialog must be the active window too, or the keys
            // typed next would go elsewhere.
            const YControl* dialog = editor.FindShownDialog();
            return dialog && dialog->IsWindowVisible() && GetSystem().GetActiveWindow() == dialog;
        })) << control.GetName();
        return *editor.FindShownDialog();
    }
    // Sends key codes to the display, not to a control, so they reach whoever has the keyboard at
    // that moment.
    void Type(std::initializer_list<int> codes) {
        for (const int code : codes) {
            user.KeyDown(code);
            user.KeyUp(code);
        }
    }
    bool Shows(const YString& name, const YString& text) {
        return RunUntil([&] { return editor.Get<YControlValue>(name).GetContent()->GetText() == text; });
    }
    bool Holds(const YEdit& edit, const YString& text) {
        return RunUntil([&] { return edit.GetText() == text; });
    }

    // The order counts: the server must run before anything connects to it, and windows must exist
    // before the two windows below. Destruction goes the other way round, with the server last.
    test::XServer server{GetParam()};
    YWindows windows{std::make_unique<YWindowSystemNative>(), std::make_unique<YTexturedStyle>()};
    native::XProgram user;
    YWindow beside{nullptr, {}, u"Beside"};
    YControlsWindow editor{YLoadControlsDocument()};
    xcb_window_t host;
};

}  // namespace

TEST_P(EditorOnDisplay, GetsTheKeysWhereverItsUserClicks) {
    user.KeyDown(kShift);
    Open(editor.Get(u"threshold"));
    // Let go before typing, as the 5 would otherwise arrive as a shifted key.
    user.KeyUp(kShift);
    Type({kDigit5, kEnter});
    EXPECT_TRUE(Shows(u"threshold", u"0.0 dB")) << "5 dB is too much";

    Open(editor.Get(u"font"));
    Type({kDown, kDown, kEnter});
    EXPECT_TRUE(Shows(u"font", u"italic"));

    editor.Get<YTabSet>(u"tabs").Select(1);
    auto& group = editor.Get<YEdit>(u"group");
    Open(YGetControl(group, u"Menu"));
    Type({kDown, kEnter});
    EXPECT_TRUE(Holds(group, u"Drums"));

    auto& number = editor.Get<YEdit>(u"number");
    // Emptied, so that the expected text consists of nothing but what is typed here.
    number.SetText({});
    Click(number);
    EXPECT_TRUE(RunUntil([&] { return number.HasFocus() && GetSystem().GetActiveWindow() == &editor; }));
    Type({kDigit5});
    EXPECT_TRUE(Holds(number, u"5"));
    YControl& keyboard = Open(YGetControl(number, u"Key"));
    Click(YGetControl(keyboard, u"7"));
    EXPECT_TRUE(Holds(YGetControl<YEdit>(keyboard, u"Edit"), u"57"));
    // Goes to the edit of the keyboard dialog behind "57". The number gets the whole "575" from
    // there when the dialog closes.
    Type({kDigit5});
    Click(YGetControl(keyboard, u"Close"));
    EXPECT_TRUE(Holds(number, u"575"));

    std::optional<bool> answer;
    editor.Get<YButton>(u"ask").onClick.AddHandler(&beside, [&](const YOnClickParams&) {
        answer = YMessageBoxQuestion(YContentDataRef::FromText(u"Really?"), &editor, true);
    });
    Open(editor.Get(u"ask"));
    Type({kEnter});
    // An answer that hasn't been set yet isn't equal to true, so this waits for the box to return.
    EXPECT_TRUE(RunUntil([&] { return answer == true; }));
}

// The host answers on the thread that pastes.
TEST_P(EditorOnDisplay, PastesWhatItsHostHasCopied) {
    editor.Get<YTabSet>(u"tabs").Select(1);
    auto& number = editor.Get<YEdit>(u"number");
    number.SetText({});
    Click(number);
    EXPECT_TRUE(RunUntil([&] { return number.HasFocus() && GetSystem().GetActiveWindow() == &editor; }));
    user.Copy("12");
    const auto paste = [&] {
        user.KeyDown(kControl);
        Type({kV});
        user.KeyUp(kControl);
    };
    // The 5 is typed without waiting for the pasted text, which has to be asked from the other
    // program first. It must not overtake it: twice "12" and "5" make "125125".
    for (int i = 0; i < 2; i++) {
        paste();
        Type({kDigit5});
    }
    ASSERT_TRUE(RunUntil([&] {
        // The other client has to be served here as well. Without it nobody would answer the
        // request for its clipboard, and the wait would end without the text.
        user.TakeEvents();
        return number.GetText() == u"125125";
    })) << number.GetText().ToUtf8();

    auto field = std::make_unique<YWindow>(nullptr, YString(), u"Field");
    // Asks for the text and is gone before it comes. The late answer must find no edit, and the 5
    // must still get through to the number.
    field->AddChild<YEdit>(u"edit").Paste();
    field.reset();  // before the text is there
    Type({kDigit5});
    EXPECT_TRUE(RunUntil([&] {
        user.TakeEvents();
        return number.GetText() == u"1251255";
    })) << number.GetText().ToUtf8();
}

TEST_P(EditorOnDisplay, EndsADragWhoseReleaseNobodyHeard) {
    const auto& threshold = editor.Get<YControlValue>(u"threshold");
    Rest();
    const YPoint place = threshold.GetScreenOrigin();
    user.MoveTo(place.x + 8, place.y + 8);
    user.Press();
    user.MoveBy(5, 0);
    ASSERT_TRUE(RunUntil([&] { return threshold.IsPressed(); }));
    // Hides the window under the held button, so the release on the next line doesn't get to the
    // editor.
    xcb_unmap_window(user.connection, host);
    user.Release();
    user.Sync();
    Run();
    // Taken after the last turn of the drag, so what the drag itself has changed is already in it.
    const YString text = threshold.GetContent()->GetText();
    xcb_map_window(user.connection, host);
    Rest();
    // A move with no button held is the sign that the drag is over. It must end the press without
    // being taken for 40 pixels of dragging.
    user.MoveTo(place.x + 40, place.y + 8);
    EXPECT_TRUE(RunUntil([&] { return !threshold.IsPressed(); }));
    user.MoveBy(5, 0);
    user.Sync();
    Run();
    EXPECT_EQ(threshold.GetContent()->GetText(), text);
}

// Runs each test twice, with the names ending in Managed and Bare.
INSTANTIATE_TEST_SUITE_P(Displays, EditorOnDisplay, testing::Bool(),
                         [](const auto& info) { return info.param ? "Managed" : "Bare"; });
