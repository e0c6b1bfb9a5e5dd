/*
 * Plays a user who opens the settings menu of a plug-in editor, picks an entry with the arrow keys
 * and changes the scale in the dialog that follows, while a second editor is open in the same
 * process. Steps for an open menu or dialog are queued with WhenIdle before the menu opens, and
 * run in that order. Both hosts only note the sizes asked of them, so the fixture has to grant
 * each request itself. The tests then compare window sizes, the default size in the user settings
 * and the stored Style.cfg.
 */
#include "adapter/editor/YEditorWindows.h"
#include "adapter_editor/StyledEditor.h"
#include "io/YFile.h"
#include "io/YModule.h"
#include "io/YPath.h"

namespace {

// Two editors of one process, in a host that gives them the size that they ask for.
struct StyleMenu : testing::Test, StyledEditor {
    // The StyledEditor base is complete by now, so `user` exists and the first editor is already
    // attached. The second one needs its host and its makers before CreateEditor.
    StyleMenu() {
        other.host = &otherHost;
        YSetEditorMakers(other);
        other.CreateEditor();
        other.GetEditor()->AttachTo(user->MakeHostWindow({100, 20, 1500, 1000}));
    }
    // Runs before the destructor of StyledEditor, so the second editor goes while the shared
    // windows and the backend are still there.
    ~StyleMenu() override { other.DestroyEditor(); }

    // Queues the steps first and opens the menu last. A step queued after OpenMenu would miss the
    // menu and dialog that it is meant for.
    void Choose(double scale, const YString& leave) {
        user->WhenIdle([&] { OpenStyle(); });
        user->WhenIdle([&] { Try(scale); });
        user->WhenIdle([&] { user->Advance(200); });  // all windows show it now
        user->WhenIdle([&] { Leave(leave); });
        OpenMenu();
    }
    void OpenStyle() {  // the third entry of the menu
        for (const int key : {native::kHome, native::kDown, native::kDown, native::kEnter})
            user->Key(key);
    }
    // Turns a scale into the 0 to 1 range of the two trackers: 1 becomes 0.2 / 1.2 = 0.167, 1.3
    // becomes 0.417 and 2 becomes 1. The dialog must be open, as the result of FindBlockingDialog
    // is dereferenced unchecked.
    void Try(double scale) {
        constexpr double kSmallest = 0.8, kLargest = 2;
        for (const std::u16string_view name : {u"resizex", u"resizey"})
            dynamic_cast<YTracker&>(*FindControl(*Window().FindBlockingDialog(), name))
                .SetNormalized((scale - kSmallest) / (kLargest - kSmallest));
    }
    void Leave(const YString& button) {
        dynamic_cast<YButton&>(*FindControl(*Window().FindBlockingDialog(), button)).Click({});
    }
    void PressSettings() {
        for (const auto& button : Window().GetExtraCaptionButtons())
            if (button->name == u"settings")
                return button->OnStyleButtonClick(Window(), false);
    }
    void OpenMenu() {  // and does what waits there
        PressSettings();
        AnswerAll();
    }
    // Tick gives turns to the first editor only, so the other one gets its turn here. Granting one
    // size can lead to another request, hence several rounds with a fixed end.
    void AnswerAll() {
        for (int i = 0; i < 5; i++) {
            Tick();
            other.GetEditor()->RunTurn();
            Answer(host, plugin);
            Answer(otherHost, other);
        }
    }
    // Takes the request out before granting it, so that one raised during SetSize survives for the
    // next round. A width of 0 means that nothing was asked.
    static void Answer(RecordingHost& asked, YAudioPlugin& owner) {
        if (const YSize size = std::exchange(asked.size, {}); size.width > 0)
            owner.GetEditor()->SetSize({size.width, size.height});
    }

    RecordingHost otherHost;
    TestPlugin other;
};

}  // namespace

TEST_F(StyleMenu, ChangesTheSizeOfAllEditorsAndRemembersIt) {
    const auto getSizes = [&] { return std::pair(plugin.GetEditor()->GetSize(), other.GetEditor()->GetSize()); };
    const auto [first, second] = getSizes();
    // The cases build on each other: the cancelled 1.3 must leave 1, the accepted 1.3 holds until
    // the last case goes back to 1.
    const struct {
        double tried;
        YString leave;
        double scale;
    } cases[] = {{1.3, u"cancel", 1}, {1.3, u"ok", 1.3}, {1, u"ok", 1}};
    // The stored default has to follow the scale too: 1300 becomes 1690 at 1.3 and 1300 again at
    // 1.
    YUserSettings::SetDefaultEditorSize(plugin.productName, {1300, 800});  // in pixels
    for (const auto& [tried, leave, scale] : cases) {
        Choose(tried, leave);
        const auto [now, otherNow] = getSizes();
        EXPECT_NEAR(now.width, first.width * scale, 2) << tried << leave;
        EXPECT_NEAR(now.height, first.height * scale, 2) << tried << leave;
        EXPECT_NEAR(otherNow.width, second.width * scale, 2) << tried << leave;
        EXPECT_NEAR(YUserSettings::GetDefaultEditorSize(plugin.productName).width, 1300 * scale, 2) << tried << leave;
        YXMLItem stored;
        stored.LoadFile(YCombinePath(YGetModuleInstance().GetModuleDataPath(), u"Style.cfg"));
        EXPECT_EQ(stored.GetName(), u"StyleConfiguration");
        EXPECT_EQ(stored.GetAttributeDouble(u"ResizeX"), scale);
    }
}

// A stored style would undo "Reset default editor size and style".
TEST_F(StyleMenu, WhoOnlyLooksChangesNothing) {
    YSize pulled{1400, 900};
    const std::function<void()> ways[] = {[&] { Leave(u"ok"); }, [&] { Leave(u"cancel"); },
                                          [&] { user->Key(native::kEscape); }};
    for (const auto& leave : ways) {
        // A new width in each round, 1410, 1420 and 1430, so that a size left from the round
        // before cannot pass for the new one.
        pulled.width += 10;
        user->WhenIdle([&] { OpenStyle(); });
        // The host resizes while the dialog is open. Leaving the dialog must not bring back the
        // size from before it.
        user->WhenIdle([&] { plugin.GetEditor()->SetSize({pulled.width, pulled.height}); });
        user->WhenIdle(leave);
        OpenMenu();
        EXPECT_EQ(Window().GetSize(), pulled);
        EXPECT_FALSE(YFile::Exists(YCombinePath(YGetModuleInstance().GetModuleDataPath(), u"Style.cfg")));
    }
}

TEST_F(StyleMenu, ASizeCountsWhenTheHostClosesTheEditorOverIt) {
    const auto before = plugin.GetEditor()->GetSize();
    // Queued, so that the click happens inside Tick and the test can go on step by step without
    // WhenIdle.
    YGlobalEventProcessor().Enqueue([&] { PressSettings(); });  // the host goes on while dialogs are open
    Tick();
    OpenStyle();
    Tick();
    Try(1.3);
    AnswerAll();
    user->Advance(50);
    // The dialog is still open here, with neither button pressed. The scale of 1.3 has to survive
    // the detaching and show in the next host window.
    plugin.GetEditor()->Detach();
    plugin.GetEditor()->AttachTo(user->MakeHostWindow({100, 20, 1500, 1000}));
    AnswerAll();
    constexpr int kRounding = 2;
    EXPECT_NEAR(Window().GetSize().width, before.width * 1.3, kRounding);
    EXPECT_NEAR(Window().GetSize().height, before.height * 1.3, kRounding);
}

TEST_F(StyleMenu, ALookAtTheLargestSizeLeavesAllWindowsAsTheyWere) {
    YShowControllerEditor(Window(), plugin);
    YShowMultiParameterEditor(Window(), plugin, 0);
    // A copy of the list, so the same window objects are compared throughout, whatever happens to
    // the order of the owned ones.
    const std::vector<YControl*> beside = Window().GetWindowRecord().owned;
    const auto getSizes = [&] {
        std::vector<YSize> sizes{Window().GetSize()};
        for (const YControl* window : beside)
            sizes.push_back(window->GetSize());
        return sizes;
    };
    const std::vector<YSize> before = getSizes();
    Choose(2, u"ok");
    for (const YControl* window : beside) {
        // The rectangle in screen coordinates. It equals its intersection with the work area only
        // if no edge sticks out.
        const YRect rect = window->GetRect().MovedBy(window->GetPosition());
        EXPECT_EQ(rect, rect.Intersect(window->GetScreenWorkArea())) << window->GetName();
    }
    Choose(1, u"ok");
    // Exact equality, with no tolerance: a window that was cut to the screen at 2 must not get its
    // old size by halving the cut one. 1200 doubled and cut to 1920 would come back as 960.
    EXPECT_EQ(getSizes(), before);
}

TEST_F(StyleMenu, NoWindowGetsLargerThanTheScreen) {
    YShowControllerEditor(Window(), plugin);
    YControl& window = *Window().GetWindowRecord().owned.back();
    const YRect screen = window.GetScreenWorkArea();
    // At 1.5 this would be 2250 x 1350, so the window has to be both limited and moved to stay on
    // the screen.
    window.SetWindowRect(YRect::At({100, 50}, 1500, 900));
    Choose(1.5, u"ok");
    const auto getRect = [&] { return window.GetRect().MovedBy(window.GetPosition()); };
    EXPECT_EQ(getRect(), getRect().Intersect(screen));
    // Back to 1 first, so that the next choice of 1.5 is a real change for the maximized window.
    Choose(1, u"ok");
    window.Maximize();
    Choose(1.5, u"ok");
    EXPECT_TRUE(window.IsMaximized());
    EXPECT_EQ(getRect(), getRect().Intersect(screen));
}

TEST_F(StyleMenu, AnotherModeKeepsTheSizeThatTheUserHasPulled) {
    const YSize pulled{1400, 900};
    plugin.GetEditor()->SetSize({pulled.width, pulled.height});
    user->WhenIdle([&] {
        constexpr int kKnobs = 9;  // rows below the first one
        user->Key(native::kHome);
        for (int i = 0; i < kKnobs; i++)
            user->Key(native::kDown);
        user->Key(native::kEnter);
    });
    OpenMenu();
    EXPECT_EQ(YUserSettings::GetEditorMode(), YEditorMode::Knobs);
    EXPECT_EQ(Window().GetSize(), pulled);
    // The mode lives in the user settings and not in the fixture, so it is put back.
    YUserSettings::SetEditorMode(YEditorMode::Sliders);
}
