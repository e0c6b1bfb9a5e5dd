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
    std::vector<int> GetHeldParameters() const override {
        return knob && knob->IsPressed(native::Button::Left) ? std::vector{7} : std::vector<int>();
    }

    YButton* knob = nullptr;
    static inline YSize startSize;
    static inline std::function<void()> onClick;
    static inline std::string log;
};

struct Library {
    Library() {
        YEnsureModuleInstance([] { return std::make_unique<YModule>(); });
    }
    ~Library() { YReleaseModuleInstance(); }

    TestHome home;
};

class EditorInHostTest : public testing::Test, Library, protected TestDesktop {
protected:
    EditorInHostTest() {
        KnobEditor::startSize = {500, 300};
        KnobEditor::onClick = [] {};
        KnobEditor::log.clear();
        plugin->host = &host;
        plugin->SetEditorMaker(YMakeEditor<KnobEditor>);
        plugin->CreateEditor();
    }
    ~EditorInHostTest() override {
        if (plugin)
            plugin->DestroyEditor();
    }
    YAudioPluginEditor& Editor() { return *plugin->GetEditor(); }
    KnobEditor& Window() { return static_cast<KnobEditor&>(static_cast<YEditorInHost&>(Editor()).GetWindow()); }
    void Open() {
        place = user.MakeHostWindow({600, 300, 1100, 600});
        ASSERT_TRUE(Editor().AttachTo(place));
        Editor().RunTurn();
    }
    void Tick() {
        user.Advance(50);
        Editor().RunTurn();
    }
    void PressKnob() {
        const YPoint corner = Window().knob->GetScreenOrigin();
        user.MoveTo({corner.x + 3, corner.y + 3});
        user.Press();
    }

    RecordingHost host;
    std::unique_ptr<FakePlugin> plugin = std::make_unique<FakePlugin>();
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
    Editor().Detach();  // under the hand
    EXPECT_THAT(host.Take(), ElementsAre("begin 7", "end 7"));
}

}  // namespace
