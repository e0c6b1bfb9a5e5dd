/*
 * Builds the effect's parameter panel in its real style on a window system kept in memory, for two
 * editions and three modes. One test moves the parameters that the panel shows and compares the
 * reports the panel receives with the moves made. The other compares the panel's minimal height
 * with a limit.
 */
#include "controls/YCaptionButton.h"
#include "controls/YCheckBox.h"
#include "controls/YControlValue.h"
#include "controls/YWindow.h"
#include "effect/QuellformAudioEffectPlugin.h"
#include "platform/window/MemoryBackend.h"
#include "plugin/editor/YPluginParameters.h"
#include "style/YTexturedStyle.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

namespace {

struct Panel : YPluginParameters {
    using YPluginParameters::YPluginParameters;
    void OnParameterChanged(int index) override { sent.push_back(index); }
    std::vector<int> sent;
};

// The panel of the real effect in the real style.
struct QuellformPanel {
    QuellformPanel(const YEdition& edition, YEditorMode mode) : effect(edition) {
        window.GetWindowOptions().savesFile = false;
        window.SetClientControl(&panel);
        panel.UpdateControls(&effect, mode);
        window.ShowWindow();
        Pump();
    }
    void Pump() { windows.GetSystem().ProcessPendingMessages(); }

    // Moves the value as a hand does; false when the panel doesn't show it.
    bool Move(int index) {
        if (YControl* group = panel.GetGroup(index)) {
            // A group without a caption button can't be switched, so it counts as not shown.
            if (group->GetExtraCaptionButtons().empty())
                return false;
            group->GetExtraCaptionButtons()[0]->OnStyleButtonClick(
                *group, effect.GetDescription().parameters[index].value < 0.5);
        } else if (auto* value = dynamic_cast<YControlValue*>(panel.GetControl(index))) {
            // Jumps to the farther end, 0.3 to 1 and 0.5 to 0, so the value differs whatever it
            // was.
            value->SetNormalized(value->GetValue()->GetNormalized() < 0.5 ? 1 : 0);
        } else if (auto* box = dynamic_cast<YCheckBox*>(panel.GetControl(index))) {
            box->Toggle();
        } else {
            return false;
        }
        // Lets the report reach sent before the caller looks.
        Pump();
        return true;
    }

    // Has to come before the window: members are built in this order and destroyed in reverse, so
    // the window system is there for the window's whole life.
    YWindows windows{std::make_unique<YWindowSystemNative>(std::make_unique<native::MemoryBackend>()),
                     std::make_unique<YTexturedStyle>()};
    QuellformAudioEffectPlugin effect;
    YWindow window{nullptr, u"editor", u"Quellform"};
    Panel& panel = window.AddChild<Panel>(u"panel");
};

constexpr YEditorMode kModes[] = {YEditorMode::Sliders, YEditorMode::Knobs, YEditorMode::Buttons};

}  // namespace

TEST(QuellformPanel, MovesEveryParameterOfTheEdition) {
    for (const YEdition* edition : {&kFullEdition, &kReducedEdition})
        for (const YEditorMode mode : kModes) {
            QuellformPanel editor(*edition, mode);
            std::vector<int> moved;
            const auto& records = editor.effect.GetDescription().parameters;
            for (int index = 0; index < static_cast<int>(records.size()); index++) {
                // records refers to the live description, so the old value is copied before the
                // move.
                const double before = records[index].value;
                if (!editor.Move(index))
                    continue;
                moved.push_back(index);
                EXPECT_NE(records[index].value, before) << records[index].name;
            }
            EXPECT_EQ(moved.size(), edition->reduced ? 19 : 33);
            EXPECT_EQ(editor.panel.sent, moved);  // each one once
        }
}

// With the bars above and below it the whole editor has to fit on a laptop's screen.
TEST(QuellformPanel, IsNotHigherThanALaptopAllows) {
    // Held against the smallest height the panel can take, in each of the six combinations of
    // edition and mode.
    constexpr int kHighest = 592;
    for (const YEdition* edition : {&kFullEdition, &kReducedEdition})
        for (const YEditorMode mode : kModes)
            EXPECT_LE(QuellformPanel(*edition, mode).panel.GetMinimalSize().height, kHighest) << YEnumName(mode);
}
