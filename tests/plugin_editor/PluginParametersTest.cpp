#include "controls/YCaptionButton.h"
#include "controls/YCheckBox.h"
#include "controls/YEdit.h"
#include "controls/YKnob.h"
#include "controls/YSelector.h"
#include "controls/YSwitcher.h"
#include "controls/YTracker.h"
#include "controls/YValueButton.h"
#include "gui/TestDesktop.h"
#include "plugin/editor/YPluginParameters.h"

namespace {

using Kind = YParameterInfo::Kind;
using Look = YParameterInfo::Look;

constexpr std::u16string_view kModes[] = {u"Soft", u"Hard"};

// Places of the test effect's records.
enum { kTone, kLevel, kMode, kSolo, kGate, kDepth, kSteps, kName, kHidden, kCount };

struct TestEffect : YPlugin {
    TestEffect() {
        auto& records = description_.parameters;
        records.resize(kCount);
        records[kTone].SetGroup(u"Tone", u"tone", u"About the tone.");
        records[kLevel].SetFloat(u"Level", u"level", u"x", 0, 10, 2, YUnit::Percent);
        records[kMode].SetChoice(u"Mode", u"mode", u"", kModes, 0);
        records[kSolo].SetBool(u"Solo", u"solo", u"", false);
        records[kGate].SetGroup(u"Gate", u"gate", u"");
        records[kGate].SetGroupSwitch(true);
        records[kDepth].SetFloat(u"Depth", u"depth", u"", 0, 1, 0, YUnit::Percent, YParameterInfo::Scale::Square);
        records[kSteps].kind = Kind::Integer;
        records[kSteps].identifier = u"steps";
        records[kSteps].maximum = 8;
        records[kName].kind = Kind::Text;
        records[kName].identifier = u"name";
        records[kHidden].SetFloat(u"Hidden", u"hidden", u"", 0, 1, 0, YUnit::Percent);
        records[kHidden].hidden = true;
    }
    void OnParameterChange(int index) override { heard.push_back(index); }
    YParameterInfo& operator[](int index) { return description_.parameters[index]; }

    std::vector<int> heard;
};

struct Panel : YPluginParameters {
    using YPluginParameters::YPluginParameters;
    void OnParameterChanged(int index) override { sent.push_back(index); }
    std::vector<int> sent;  // to the host
};

struct PanelDesk : TestDesktop {
    void Open(YEditorMode mode = YEditorMode::Sliders) {
        window.SetClientControl(&panel);
        panel.UpdateControls(&effect, mode);
        window.Open();
    }
    template <class Control>
    Control& Get(int index) {
        return dynamic_cast<Control&>(*panel.GetControl(index));
    }

    TestEffect effect;
    TestWindow window;
    Panel& panel = window.AddChild<Panel>(u"panel");
};

}  // namespace

TEST(PluginParameters, GiveEachRecordTheControlOfTheMode) {
    const struct {
        YEditorMode mode;
        bool (*isRight)(YControl*);
    } modes[] = {
        {YEditorMode::Sliders, [](YControl* control) { return dynamic_cast<YTracker*>(control) != nullptr; }},
        {YEditorMode::Knobs, [](YControl* control) { return dynamic_cast<YKnob*>(control) != nullptr; }},
        {YEditorMode::Buttons, [](YControl* control) { return dynamic_cast<YValueButton*>(control) != nullptr; }}};
    PanelDesk desk;
    for (const auto& [mode, isRight] : modes) {
        desk.Open(mode);
        EXPECT_TRUE(isRight(desk.panel.GetControl(kLevel)));
        EXPECT_TRUE(isRight(desk.panel.GetControl(kSteps)));
        desk.Get<YSwitcher>(kMode);
        desk.Get<YCheckBox>(kSolo);
        desk.Get<YEdit>(kName);
        EXPECT_FALSE(desk.panel.GetControl(kHidden));
        EXPECT_EQ(desk.panel.GetGroup(kTone)->GetCaption(), u"Tone");
        EXPECT_FALSE(desk.panel.GetGroup(kLevel));
    }
}

TEST(PluginParameters, TellTheEffectAndTheHostWhatTheUserChanges) {
    PanelDesk desk;
    desk.Open();
    desk.Get<YTracker>(kLevel).SetNormalized(0.7);
    desk.Get<YTracker>(kDepth).SetNormalized(0.5);
    desk.Get<YSwitcher>(kMode).Step(1);
    desk.Get<YCheckBox>(kSolo).Toggle();
    desk.Pump();
    EXPECT_EQ(desk.effect[kLevel].value, 7);
    EXPECT_EQ(desk.effect[kDepth].value, 0.25);
    EXPECT_EQ(desk.effect[kMode].value, 1);
    EXPECT_TRUE(desk.effect[kSolo].IsOn());
    const std::vector<int> changed = {kLevel, kDepth, kMode, kSolo};
    EXPECT_EQ(desk.effect.heard, changed);
    EXPECT_EQ(desk.panel.sent, changed);
}

TEST(PluginParameters, ShowWhatTheHostChangesAndTellNobody) {
    PanelDesk desk;
    desk.Open();
    desk.effect[kLevel].SetValue(5);
    desk.panel.UpdateParameterControl(kLevel);
    EXPECT_EQ(desk.Get<YTracker>(kLevel).GetContent()->GetText(), u"500.0%");
    desk.effect[kSteps].enabled = false;
    desk.effect[kGate].SetValue(0);
    desk.panel.Actualise();
    desk.Pump();
    EXPECT_FALSE(desk.panel.GetGroup(kGate)->AreChildrenEnabled());
    EXPECT_FALSE(desk.Get<YTracker>(kSteps).IsEnabled());
    EXPECT_TRUE(desk.effect.heard.empty());
    EXPECT_TRUE(desk.panel.sent.empty());
}
