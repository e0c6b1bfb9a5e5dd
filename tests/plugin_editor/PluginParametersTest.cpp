/*
 * Builds YPluginParameters panels from the records of a small test effect on a simulated desktop
 * and follows changes both ways. What the user changes in a control goes into the record and is
 * reported to the effect and to the host, which the lists heard and sent write down in order. What
 * is written straight into a record shows only after the panel is told to update, and is reported
 * to nobody. Records are mostly altered before Open, because that is when UpdateControls builds
 * the controls from them.
 */
#include <gmock/gmock.h>

#include "controls/YCaptionButton.h"
#include "controls/YCheckBox.h"
#include "controls/YEdit.h"
#include "controls/YKnob.h"
#include "controls/YSelector.h"
#include "controls/YSwitcher.h"
#include "controls/YTracker.h"
#include "controls/YValueButton.h"
#include "gui/TestDesktop.h"
#include "gui/TestTree.h"
#include "plugin/editor/YParameterColumns.h"
#include "plugin/editor/YPluginParameters.h"
#include "presets/editor/YPresetButtons.h"
#include "support/TestHome.h"

namespace {

using Kind = YParameterInfo::Kind;
using Look = YParameterInfo::Look;

constexpr std::u16string_view kModes[] = {u"Soft", u"Hard"};

// Places of the test effect's records.
enum { kTone, kLevel, kMode, kSolo, kGate, kDepth, kSteps, kName, kHidden, kExpert, kCount };

// A group record takes in the records after it up to the next group: level, mode and solo belong
// to Tone, the rest to Gate. The tests rely on these places and on the ranges set here.
struct TestEffect : YPlugin {
    TestEffect() {
        auto& records = description_.parameters;
        records.resize(kCount);
        records[kTone].SetGroup(u"Tone", u"tone", u"About the tone.");
        // The range is 0 to 10 with 2 as default. As the unit is percent, a value of 5 is shown as
        // 500.0%.
        records[kLevel].SetFloat(u"Level", u"level", u"x", 0, 10, 2, YUnit::Percent);
        records[kMode].SetChoice(u"Mode", u"mode", u"", kModes, 0);
        records[kSolo].SetBool(u"Solo", u"solo", u"", false);
        records[kGate].SetGroup(u"Gate", u"gate", u"");
        records[kGate].SetGroupSwitch(true);
        // With the square scale a control at 0.5 gives 0.5 * 0.5 = 0.25.
        records[kDepth].SetFloat(u"Depth", u"depth", u"", 0, 1, 0, YUnit::Percent, YParameterInfo::Scale::Square);
        records[kSteps].kind = Kind::Integer;
        records[kSteps].identifier = u"steps";
        records[kSteps].maximum = 8;
        records[kName].kind = Kind::Text;
        records[kName].identifier = u"name";
        records[kHidden].SetFloat(u"Hidden", u"hidden", u"", 0, 1, 0, YUnit::Percent);
        records[kHidden].hidden = true;
        records[kExpert].SetFloat(u"Expert", u"expert", u"", 0, 1, 0, YUnit::Percent);
        records[kExpert].hidden = true;
        // Only Tone can be kept as presets, so Gate serves as the group without them.
        AddGroupPresets(kTone, u"Tone");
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
        // The panel is filled before the window opens. A second call on the same desk rebuilds the
        // controls for another mode.
        window.SetClientControl(&panel);
        panel.UpdateControls(&effect, mode);
        window.Open();
    }
    template <class Control>
    Control& Get(int index) {
        // Throws if the control is of another type, so calling Get is a check in itself. The
        // record must have a control.
        return dynamic_cast<Control&>(*panel.GetControl(index));
    }

    // The effect is declared first so that it outlives the window and the panel, which work on its
    // records. The window must come before the panel, which is made as its child.
    TestEffect effect;
    TestWindow window;
    Panel& panel = window.AddChild<Panel>(u"panel");
};

// Searches depth first, beginning with the control itself, and answers the first match or null.
YControl* FindControl(YControl& control, std::u16string_view name) {
    if (control.GetName() == name)
        return &control;
    for (const auto& child : control.GetChildren())
        if (YControl* found = FindControl(*child, name))
            return found;
    return nullptr;
}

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
        // These three look the same in all modes, and a wrong type would throw.
        desk.Get<YSwitcher>(kMode);
        desk.Get<YCheckBox>(kSolo);
        desk.Get<YEdit>(kName);
        EXPECT_FALSE(desk.panel.GetControl(kHidden));
        EXPECT_EQ(desk.panel.GetGroup(kTone)->GetCaption(), u"Tone");
        // An index that isn't a group's has no group, even if it lies within one.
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
    // The changes have to be pumped through before the effect and the host are asked. 0.7 of the
    // range 0 to 10 is 7.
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
    // Brings one row up to date, while Actualise below does it for all, including what is enabled
    // and the switches of groups.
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

TEST(PluginParameters, LeaveAHeldRowToTheHand) {
    PanelDesk desk;
    desk.Open();
    const auto& tracker = desk.Get<YTracker>(kLevel);
    const YPoint place = tracker.GetScreenOrigin();
    desk.user.MoveTo({place.x + 20, place.y + 3});
    desk.user.Press(native::Button::Left);
    desk.Pump();
    // A pressed mouse button holds the row. Until it is let go, new values go into the record but
    // must not move what the hand sees.
    EXPECT_THAT(desk.panel.GetHeldParameters(), testing::ElementsAre(kLevel));
    const YString shown = tracker.GetContent()->GetText();
    desk.effect[kLevel].SetValue(10);
    desk.panel.UpdateParameterControl(kLevel);
    desk.panel.Actualise();
    EXPECT_EQ(tracker.GetContent()->GetText(), shown);

    // Ends the hold although the button is still down, so the later move and release must not
    // write over the loaded 1.
    desk.panel.EndDrags();  // a state is loaded
    desk.effect[kLevel].SetValue(1);
    desk.panel.Actualise();
    desk.user.MoveTo({place.x + 60, place.y + 3});
    desk.user.Release(native::Button::Left);
    desk.Pump();
    EXPECT_EQ(desk.effect[kLevel].value, 1);
    EXPECT_EQ(tracker.GetContent()->GetText(), u"100.0%");
    EXPECT_THAT(desk.panel.GetHeldParameters(), testing::IsEmpty());
}

TEST(PluginParameters, FollowALineInAGraphThatMovesTheSameValue) {
    PanelDesk desk;
    desk.Open();
    bool isHeld = true;
    // The function is asked anew each time, so the hold ends when the variable changes, without
    // removing the holder.
    desk.panel.AddHolder(kLevel, [&] { return isHeld; });
    EXPECT_THAT(desk.panel.GetHeldParameters(), testing::ElementsAre(kLevel));
    desk.effect[kLevel].SetValue(5);
    // The value is already in the record; this call shows it in the row and reports it once to
    // each side, as if the row itself had been moved.
    desk.panel.ChangeByUser(kLevel);
    EXPECT_EQ(desk.Get<YTracker>(kLevel).GetContent()->GetText(), u"500.0%");
    EXPECT_THAT(desk.effect.heard, testing::ElementsAre(kLevel));
    EXPECT_THAT(desk.panel.sent, testing::ElementsAre(kLevel));
    isHeld = false;
    EXPECT_THAT(desk.panel.GetHeldParameters(), testing::IsEmpty());
}

TEST(PluginParameters, SwitchAGroupInItsCaptionBar) {
    PanelDesk desk;
    // This moves the switch out of the rows and into the caption of its group, so it has to be set
    // before Open.
    desk.effect[kSolo].look = Look::CaptionButton;
    desk.Open();
    YControl& gate = *desk.panel.GetGroup(kGate);
    // The first button of Gate is the group's own switch, and the second argument is the new
    // state. Switching the group off also disables the rows in it.
    gate.GetExtraCaptionButtons()[0]->OnStyleButtonClick(gate, false);
    EXPECT_FALSE(desk.effect[kGate].IsOn());
    EXPECT_FALSE(desk.Get<YTracker>(kDepth).IsEnabled());
    YControl& tone = *desk.panel.GetGroup(kTone);
    // Tone has no switch of its own, so its first button is the one for solo, ahead of those for
    // presets.
    tone.GetExtraCaptionButtons()[0]->OnStyleButtonClick(tone, true);
    EXPECT_TRUE(desk.effect[kSolo].IsOn());
    EXPECT_THAT(desk.effect.heard, testing::ElementsAre(kGate, kSolo));
    EXPECT_THAT(desk.panel.sent, testing::ElementsAre(kGate, kSolo));
}

TEST(PluginParameters, TakeTypedTextsAndPressedButtons) {
    PanelDesk desk;
    int pressed = -1;
    // Turns the integer record into a button before the panel is built.
    desk.effect[kSteps].kind = Kind::Button;
    desk.effect[kSteps].onPress = [&](int index) { pressed = index; };
    desk.Open();
    auto& edit = desk.Get<YEdit>(kName);
    edit.SetText(u"Take 3");
    edit.PostNotify();
    desk.Get<YButton>(kSteps).Click({});
    desk.Pump();
    EXPECT_EQ(desk.effect[kName].text, u"Take 3");
    EXPECT_EQ(pressed, kSteps);
    // A press calls onPress and isn't a change of a parameter, so only the text is heard.
    EXPECT_THAT(desk.effect.heard, testing::ElementsAre(kName));
}

TEST(PluginParameters, TellTheRangeInTheHelp) {
    PanelDesk desk;
    desk.Open();
    // The range follows the record's own help text. Depth has no such text, and so gets no range
    // either.
    EXPECT_EQ(desk.panel.GetControl(kLevel)->GetHelp(), u"x<p><range>Range: 0.00% to 1000.0%, default 200.0%</range>");
    EXPECT_EQ(desk.panel.GetControl(kDepth)->GetHelp(), u"");
}

TEST(PluginParameters, OpenAWindowForAdvancedRecords) {
    for (const bool isAdvanced : {false, true}) {
        PanelDesk desk;
        if (isAdvanced) {
            desk.effect[kExpert].hidden = false;
            // An advanced record leaves the panel for a window of its own, and one marked Both
            // stands in each. The first round has neither, so there is no button to open that
            // window.
            desk.effect[kExpert].panel = YParameterInfo::Panel::Advanced;
            desk.effect[kLevel].panel = YParameterInfo::Panel::Both;
        }
        desk.Open();
        EXPECT_FALSE(desk.panel.GetControl(kExpert));
        auto* button = dynamic_cast<YButton*>(FindControl(desk.panel, u"AdvancedButton"));
        ASSERT_EQ(button != nullptr, isAdvanced);
        if (!button)
            continue;
        button->Click({});
        desk.Pump();
        // After the click the new window is the active one. Its rows are found by identifier, as
        // the panel has no control for kExpert.
        YControl& window = *desk.system.GetActiveWindow();
        EXPECT_EQ(window.GetCaption(), u"Advanced settings");
        dynamic_cast<YTracker&>(*FindControl(window, u"expert")).SetNormalized(0.5);
        dynamic_cast<YTracker&>(*FindControl(window, u"level")).SetNormalized(0.5);
        desk.Pump();
        EXPECT_THAT(desk.panel.sent, testing::ElementsAre(kExpert, kLevel));
        // Half of the range is 5. It was set in the window, and the row in the panel must follow.
        EXPECT_EQ(desk.Get<YTracker>(kLevel).GetContent()->GetText(), u"500.0%");  // it stands in both
    }
}

TEST(PluginParameters, OrderRowsAsTheRecordsSay) {
    // A positive distance moves a row down and a negative one up: level by 2 passes mode and solo,
    // and solo by -1 passes mode.
    const struct {
        int index;
        int distance;
        std::vector<const char16_t*> order;
    } cases[] = {{kLevel, 0, {u"level", u"mode", u"solo"}},
                 {kLevel, 2, {u"mode", u"solo", u"level"}},
                 {kSolo, -1, {u"level", u"solo", u"mode"}}};
    for (const auto& [index, distance, order] : cases) {
        PanelDesk desk;
        desk.effect[index].moveDown = {distance, distance, distance};
        desk.Open();
        // Starts below zero so that the first row may stand at the very top.
        int before = -1;
        for (const char16_t* name : order) {
            const int top = FindControl(desk.panel, name)->GetPosition().y;
            EXPECT_GT(top, before) << YString(name) << " after moving by " << distance;
            before = top;
        }
    }
}

TEST(PluginParameters, PutALaterRecordIntoAnEarlierGroup) {
    PanelDesk desk;
    // The two records form a chain: depth follows level, and steps follows depth. Both leave Gate,
    // so they must also become children of Tone.
    desk.effect[kDepth].rowBefore = kLevel;
    desk.effect[kSteps].rowBefore = kDepth;
    desk.Open();
    int before = -1;
    for (const int index : {kLevel, kDepth, kSteps, kMode, kSolo}) {
        const YControl& control = *desk.panel.GetControl(index);
        EXPECT_EQ(control.GetParent(), desk.panel.GetGroup(kTone)) << index;
        // Compares with the row before and remembers this one for the next round in the same step.
        EXPECT_GT(control.GetPosition().y, std::exchange(before, control.GetPosition().y)) << index;
    }
}

TEST(PluginParameters, GiveTheEffectAPlaceForItsOwnEditor) {
    // Adds a control to its place and expects to find it there in the destructor, which fails if
    // the panel clears its controls before the editor.
    struct Editor : YObject {
        explicit Editor(YControl& place) : place(place) { place.AddChild<YControl>(u"own"); }
        ~Editor() override { EXPECT_EQ(place.GetChildren().back()->GetName(), u"own"); }  // it ends before its controls
        YControl& place;
    };
    const struct {
        YEffectEditorPlace place;
        bool hasUserArea;
    } cases[] = {{YEffectEditorPlace::AmongGroups, false},
                 {YEffectEditorPlace::FillsRight, true},
                 {YEffectEditorPlace::RightEdge, true},
                 {YEffectEditorPlace::LastColumn, true}};
    for (const auto& [place, hasUserArea] : cases) {
        PanelDesk desk;
        desk.effect.GetDescription().editorPlace = place;
        // The groups must be built before the maker is called, so that an editor can reach them.
        desk.effect.SetEditorMaker([](YPlugin&, YPluginParameters* panel, YControl& graphs) {
            EXPECT_TRUE(panel->GetGroup(kTone));
            return std::unique_ptr<YObject>(std::make_unique<Editor>(graphs));
        });
        desk.Open();
        const YObject* editor = desk.effect.GetEditor();
        ASSERT_TRUE(editor);
        EXPECT_EQ(desk.panel.GetUserArea() != nullptr, hasUserArea);
        // With the same effect and mode nothing is rebuilt, so the pointer stays the same. Without
        // an effect, as below, the editor and the controls both go.
        desk.panel.UpdateControls(&desk.effect, YEditorMode::Sliders);
        EXPECT_EQ(desk.effect.GetEditor(), editor);  // nothing is built twice
        desk.panel.UpdateControls(nullptr);
        EXPECT_FALSE(desk.effect.GetEditor());
        EXPECT_FALSE(desk.panel.GetControl(kLevel));
    }
}

TEST(PluginParameters, BeginAColumnWhereAGroupDoesNotFit) {
    // Beginners are the groups that ask for a new column. In the first case 50 + 50 + 50 = 150
    // stays within the 200 of the first column, so group 4 needs no column of its own; in the
    // second, 50 + 100 + 100 = 250 goes past it. With no beginners, all groups stay in one column.
    const struct {
        std::vector<int> heights;
        std::vector<int> beginners;
        std::vector<int> columns;
    } cases[] = {
        {{100, 100, 50, 50, 50}, {2, 4}, {0, 0, 1, 1, 1}},    // the last one still fits below
        {{100, 100, 50, 100, 100}, {2, 4}, {0, 0, 1, 1, 2}},  // and here it doesn't
        {{100, 100, 100}, {}, {0, 0, 0}},
        {{100, 10, 10}, {0, 1, 2}, {0, 1, 1}},
    };
    for (const auto& [heights, beginners, columns] : cases) {
        TestTree tree({500, 400});
        auto& layout = tree.root.AddLayout<YParameterColumns>();
        for (int i = 0; const int height : heights) {
            YControl& group = AddFixed(tree.root, {}, {50, height});
            group.placing.ratio = {100, 100};
            layout.AddGroup(group, std::ranges::count(beginners, i++) > 0);
        }
        tree.Show();
        std::vector<int> found;
        // Both start at -1, so the first group opens column 0, and each step to the right counts
        // one more.
        int column = -1, left = -1;
        for (const auto& group : tree.root.GetChildren()) {
            column += group->GetPosition().x > left;
            left = group->GetPosition().x;
            found.push_back(column);
        }
        EXPECT_EQ(found, columns);
    }
}

TEST(PluginParameters, KeepGroupsAsPresets) {
    // Declared first, so that the home is still there when the desk goes.
    const TestHome home;
    PanelDesk desk;
    desk.Open();
    std::vector<YString> buttons;
    for (const auto& button : desk.panel.GetGroup(kTone)->GetExtraCaptionButtons())
        buttons.push_back(button->name);
    EXPECT_THAT(buttons, testing::ElementsAre(u"Random", u"presetbutton"));
    EXPECT_FALSE(desk.effect.FindGroupPresets(kGate));

    YPresetManagerBase& presets = *desk.effect.FindGroupPresets(kTone);
    desk.effect[kLevel].SetValue(7);
    desk.effect[kDepth].SetValue(0.5);
    presets.StoreNewPreset(u"Loud");
    // Both presets hold the same level, so a random choice between them must give 7 as well.
    presets.StoreNewPreset(u"Loud, too");
    for (const bool isRandom : {false, true}) {
        desk.effect[kLevel].SetValue(1);
        // Depth belongs to Gate. It was 0.5 when the presets were stored, so it would fall back to
        // that if they took in more than their own group.
        desk.effect[kDepth].SetValue(1);
        if (isRandom)
            desk.effect.RandomizeGroups();
        else
            presets.LoadPresetByIndex(0);
        EXPECT_EQ(desk.effect[kLevel].value, 7);
        EXPECT_EQ(desk.effect[kDepth].value, 1) << "of another group";
    }
    YOpenPresetWindow(desk.window, presets);
    // The window for presets is still open here. It must go with the editor, and the manager must
    // no longer point to it.
    desk.effect.DestroyEditor();
    EXPECT_FALSE(presets.window);
}
