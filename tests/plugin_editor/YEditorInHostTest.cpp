/*
 * Puts a plug-in editor into a simulated host window and checks what the host hears of edits,
 * sizes, dialogs, pointer and keys. The fixture creates a plug-in whose editor is a KnobEditor,
 * Open attaches that editor to a window of the simulated desktop, and tests then act through user
 * and call Tick to give the editor a turn. Calls to the host collect in RecordingHost until Take
 * moves them out. The settings and the log of KnobEditor are static, so the fixture resets them
 * before it creates the editor.
 */
#include "plugin/editor/YEditorInHost.h"

#include <gmock/gmock.h>

#include "gui/TestDesktop.h"
#include "io/YModule.h"
#include "plugin/FakePlugin.h"
#include "support/TestHome.h"

using testing::ElementsAre;

namespace {

struct RecordingHost : YAudioPluginAdapter {
    void SendAutomation(int, double) override {}
    void SendBypassAutomation(bool) override {}
    void GenerateMIDIEvent(int, std::span<const uint8_t>) override {}
    void ReportLatency() override {}
    void BeginEdit(int index) override { heard.push_back("begin " + std::to_string(index)); }
    void EndEdit(int index) override { heard.push_back("end " + std::to_string(index)); }
    void ChangeEditorSize(int width, int height) override {
        heard.push_back("size " + std::to_string(width) + " " + std::to_string(height));
    }
    // Empties the record while handing it over, so an expectation sees only the calls made since
    // the last Take.
    std::vector<std::string> Take() { return std::exchange(heard, {}); }

    std::vector<std::string> heard;
};

// One button, which stands for parameter 7.
struct KnobEditor : YAudioPlugin::YEditor {
    using YEditor::YEditor;
    ~KnobEditor() override { log += "ended "; }
    void CreateContent() override {
        placing.minimalClientSize = {200, 100};
        knob = &AddChild<YButton>(u"Knob", YContentDataRef::FromText(u"Knob"));
        knob->onClick.AddHandler(this, [this](const YOnClickParams&) { onClick(); });
        knob->SetSize({60, 20});
    }
    void ForgetContent() override { knob = nullptr; }
    YAxes GetAdaptFlags() const override { return {true, true}; }
    YSize GetStartSize() const override { return startSize; }
    // Names parameter 7 as long as the left button is down on the knob; BeginEdit and EndEdit
    // follow from changes of this list. Once ForgetContent has cleared the pointer, nothing counts
    // as held.
    std::vector<int> GetHeldParameters() const override {
        return knob && knob->IsPressed(native::Button::Left) ? std::vector{7} : std::vector<int>();
    }

    YButton* knob = nullptr;
    // YMakeEditor creates the object, so a test has to set these without having one. They also
    // outlive it, which lets the destructor leave its mark in log.
    static inline YSize startSize;
    static inline std::function<void()> onClick;
    static inline std::string log;
};

// The module instance is made after home and released before it, because a member is built before
// the constructor body and destroyed after the destructor body.
struct Library {
    Library() {
        YEnsureModuleInstance([] { return std::make_unique<YModule>(); });
    }
    ~Library() { YReleaseModuleInstance(); }

    TestHome home;
};

class EditorInHostTest : public testing::Test, Library, protected TestDesktop {
protected:
    // Start size and handler must be in place before CreateEditor, as both still hold what the
    // previous test left there.
    EditorInHostTest() {
        KnobEditor::startSize = {500, 300};
        KnobEditor::onClick = [] {};
        KnobEditor::log.clear();
        plugin->host = &host;
        plugin->SetEditorMaker(YMakeEditor<KnobEditor>);
        plugin->CreateEditor();
    }
    YAudioPluginEditor& Editor() { return *plugin->GetEditor(); }
    KnobEditor& Window() { return static_cast<KnobEditor&>(static_cast<YEditorInHost&>(Editor()).GetWindow()); }
    // The place runs from 600, 300 to 1100, 600, which is 500 by 300 and so just the start size. A
    // failed assertion leaves only this method, not the test that called it.
    void Open() {
        place = user.MakeHostWindow({600, 300, 1100, 600});
        ASSERT_TRUE(Editor().AttachTo(place));
        Tick();
        Tick();  // a click that closed something doesn't count any more
    }
    void Tick() {
        user.Advance(50);
        Editor().RunTurn();
    }
    // Presses 3 right of and below the corner of the knob, well inside its 60 by 20, and leaves
    // the button down; the caller releases it.
    void PressKnob() {
        const YPoint corner = Window().knob->GetScreenOrigin();
        user.MoveTo({corner.x + 3, corner.y + 3});
        user.Press();
    }

    // Stands before plugin, which keeps a pointer to it, and is therefore destroyed after it.
    RecordingHost host;
    // Destroys the editor while the FakePlugin part is still whole, since the body of a derived
    // destructor runs first.
    struct Plugin : FakePlugin {
        ~Plugin() override { DestroyEditor(); }
    };
    std::unique_ptr<FakePlugin> plugin = std::make_unique<Plugin>();
    std::uintptr_t place = 0;
};

TEST_F(EditorInHostTest, AHeldControlIsOneEdit) {
    Open();
    PressKnob();
    Tick();
    EXPECT_THAT(host.Take(), ElementsAre("begin 7"));
    Tick();
    EXPECT_THAT(host.Take(), ElementsAre());
    user.Release();
    Tick();
    EXPECT_THAT(host.Take(), ElementsAre("end 7"));
    PressKnob();
    Tick();
    // The end has to come out of Detach itself: there is neither a release nor another turn before
    // the record is taken.
    Editor().Detach();  // under the hand
    EXPECT_THAT(host.Take(), ElementsAre("begin 7", "end 7"));
}

TEST_F(EditorInHostTest, OnlyItsOwnWishesReachTheHost) {
    Open();
    const auto [width, height] = Editor().GetSmallestSize();
    Editor().SetSize({width + 50, height + 20});
    Tick();
    EXPECT_EQ(Window().YControl::GetSize(), (YSize{width + 50, height + 20}));
    // Less than the smallest size is raised to it. Neither size is reported back, because both
    // came from the host.
    Editor().SetSize({10, 10});
    Tick();
    EXPECT_EQ(Window().YControl::GetSize(), (YSize{width, height}));
    EXPECT_THAT(host.Take(), ElementsAre());

    Editor().SetSize({500, 300});
    KnobEditor::startSize = {600, 400};
    Window().knob->SetName(u"Clicked");
    // Only notes the wish. The old knob still answers on the next line, and the turn after that
    // rebuilds the content and asks for the new start size.
    Window().RecreateEditor();
    EXPECT_EQ(Window().knob->GetName(), u"Clicked");  // its handler may have asked for it
    Tick();
    EXPECT_THAT(host.Take(), ElementsAre("size 600 400"));

    // The user drags its corner, and the host refuses.
    user.MoveTo({600 + 498, 300 + 298});
    user.Press();
    Tick();
    // Moves the corner by 50 and 40 from where it was pressed, so 500 by 300 becomes 450 by 260.
    user.MoveTo({600 + 448, 300 + 258});
    Tick();
    EXPECT_EQ(Window().YControl::GetSize(), (YSize{450, 260}));
    EXPECT_THAT(host.Take(), ElementsAre("size 450 260"));
    user.Release();
    // Twelve turns advance the clock by 600. The place of the host has kept its size, and by then
    // the editor has gone back to it.
    for (int i = 0; i < 12; i++)
        Tick();
    EXPECT_EQ(Window().YControl::GetSize(), (YSize{500, 300}));
}

// Whatever the host does first, the code behind the question runs while everything that it uses is there.
TEST_F(EditorInHostTest, ClosesUnderAQuestion) {
    // ShowModal returns to this handler only when the question is over, yet Tick returns to the
    // test before that. The rest of the handler still reads the editor, so it has to run before
    // the editor is destroyed.
    KnobEditor::onClick = [&] {
        const KnobEditor& editor = Window();
        TestWindow question(&Window());
        question.ShowModal();
        KnobEditor::log += editor.IsAttached() ? "answered " : "closed ";
    };
    // The deletion comes last, because it leaves no plug-in to open again. There the log must show
    // the handler finishing before the destructor of the editor.
    for (const std::string how : {"close", "destroy", "delete"}) {
        Open();
        PressKnob();
        user.Release();
        Tick();
        Tick();
        ASSERT_TRUE(Window().IsBlocked()) << how;
        if (how == "destroy") {
            user.DestroyHost(place);
            Tick();
        }
        if (how == "delete")
            plugin.reset();
        else
            Editor().Detach();
        EXPECT_EQ(std::exchange(KnobEditor::log, {}), how == "delete" ? "closed ended " : "closed ") << how;
    }
    EXPECT_TRUE(windows.GetWindows().empty());
}

// While the host was busy, an impatient user has clicked twice.
TEST_F(EditorInHostTest, ClicksThatWaitedOpenOneDialog) {
    Open();
    int questions = 0;
    KnobEditor::onClick = [&] {
        TestWindow question(&Window());
        questions++;
        question.ShowModal();
    };
    PressKnob();
    user.Release();
    // Time passes without a turn of the editor, so both clicks are waiting when the first Tick
    // comes. The dialog of the first must keep the second from opening another.
    user.Advance(700);
    PressKnob();
    user.Release();
    Tick();
    Tick();
    EXPECT_EQ(questions, 1);
}

TEST_F(EditorInHostTest, EndsAQuestionThatWentWithTheWindowOfTheHost) {
    Open();
    TestWindow* shown = nullptr;
    KnobEditor::onClick = [&] {
        TestWindow question(&Window());
        shown = &question;
        question.ShowModal();
        shown = nullptr;
    };
    PressKnob();
    user.Release();
    Tick();
    ASSERT_TRUE(shown && shown->IsWindowVisible());
    for (const bool isVisible : {false, true, false}) {
        user.ShowHost(place, isVisible);
        Tick();
        EXPECT_EQ(shown->IsWindowVisible(), isVisible);
        EXPECT_TRUE(Window().IsBlocked());
    }
    // Has to finish the handler before it returns: its last line clears shown, a local variable of
    // this test.
    Editor().Detach();
    EXPECT_FALSE(shown);
}

TEST_F(EditorInHostTest, ServesThePointerWithoutTakingTheKeys) {
    Open();
    struct Wheel : YButton {
        using YButton::YButton;
        bool ProcessSystemEvent(const YSystemEvent& event) override {
            steps += event.kind == YSystemEvent::Kind::MouseWheel;
            return YButton::ProcessSystemEvent(event);
        }
        int steps = 0;
    };
    auto& wheel = Window().AddChild<Wheel>(u"Wheel", YContentDataRef::FromText(u"Wheel"));
    wheel.SetPosition({100, 50});
    wheel.SetSize({60, 20});
    const YPoint corner = wheel.GetScreenOrigin();
    user.MoveTo({corner.x + 3, corner.y + 3});
    user.Turn(120);
    Tick();
    EXPECT_EQ(wheel.steps, 1);
    EXPECT_TRUE(wheel.IsHovered());
    EXPECT_FALSE(system.GetActiveWindow());
    user.Press();
    Tick();
    EXPECT_EQ(system.GetActiveWindow(), &Window());
}

TEST_F(EditorInHostTest, GivesKeysBackThatItHasNoUseFor) {
    Open();
    bool isOver = false;
    KnobEditor::onClick = [&] {
        TestWindow question(&Window());
        question.ShowModal();
        isOver = true;
    };
    EXPECT_FALSE(Editor().OnKey(true, native::kF1 + 4, 0));
    Window().knob->SetFocus();
    // The single bar evaluates both sides, whereas a double one would leave out the release once
    // the press was used.
    const bool isUsed = Editor().OnKey(true, native::kEnter, 0) | Editor().OnKey(false, native::kEnter, 0);
    EXPECT_TRUE(isUsed);
    Tick();
    EXPECT_TRUE(Window().IsBlocked());  // and the host went on
    EXPECT_FALSE(isOver);
    Editor().Detach();
    EXPECT_TRUE(isOver);
}

}  // namespace
