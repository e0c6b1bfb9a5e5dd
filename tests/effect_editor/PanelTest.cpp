/*
 * Drags a threshold line in the analyser of a whole plugin panel and checks that the parameter
 * behind it moves, is held while the mouse button is down, and is reported to the panel. The panel
 * records the reports in changed; the analyser is looked up by name among its nested controls.
 */
#include "controls/YControlValue.h"
#include "effect/EffectFixture.h"
#include "effect/editor/CustomGraphEditor.h"
#include "effect/editor/YMakeQuellformEditor.h"
#include "gui/TestDesktop.h"
#include "plugin/editor/YPluginParameters.h"

using P = QuellformParameter;

namespace {

struct Panel : YPluginParameters {
    using YPluginParameters::YPluginParameters;
    void OnParameterChanged(int index) override { changed.push_back(index); }
    std::vector<int> changed;  // and sent to the host
};

// Searches depth first, a child before its own children, and returns the first match or null. The
// cast is unchecked, so Control must fit the name.
template <class Control>
Control* Find(const YControl& parent, const YString& name) {
    for (const auto& child : parent.GetChildren()) {
        if (child->GetName() == name)
            return static_cast<Control*>(child.get());
        if (Control* found = Find<Control>(*child, name))
            return found;
    }
    return nullptr;
}

}  // namespace

TEST(ThresholdLines, MoveTheRowOfTheirParameterAndAreHeldLikeIt) {
    constexpr int kThreshold = static_cast<int>(P::Threshold1);
    TestDesktop desktop;
    QuellformAudioEffectPlugin effect(kFullEdition);
    effect.GetParameter(P::Processor1Group).SetValue(1);
    effect.GetParameter(P::Threshold1).SetValue(0.1);
    effect.SetEditorMaker(YMakeQuellformEditor);
    TestWindow window;
    auto& panel = window.AddChild<Panel>(u"panel");
    window.SetClientControl(&panel);
    panel.UpdateControls(&effect);
    window.SetWindowRect(YRect::At({0, 0}, 1400, 900));
    window.Open();
    effect.ProcessUpdate();

    const auto& analyser = *Find<QuellformAudioEffectPlugin::CustomGraphEditor>(panel, u"analyser");
    const YRect& plot = analyser.GetPlot();
    // A threshold of 0.1 is -40 dB, half way down a plot of 80 dB, so the line is grabbed there.
    // Going down by a quarter of the height takes off 20 dB and makes it -60.
    const YPoint place = analyser.GetScreenOrigin() + YPoint{plot.left + 50, (plot.top + plot.bottom) / 2};
    desktop.user.MoveTo({place.x, place.y});
    desktop.user.Press();
    desktop.Pump();
    EXPECT_EQ(panel.GetHeldParameters(), std::vector{kThreshold});
    desktop.user.MoveTo({place.x, place.y + plot.Height() / 4});
    desktop.Pump();
    EXPECT_EQ(panel.changed, std::vector{kThreshold});
    desktop.user.Release();
    desktop.Pump();
    EXPECT_TRUE(panel.GetHeldParameters().empty());
    EXPECT_NEAR(40 * std::log10(effect.GetParameter(P::Threshold1).value), -60, 0.5);
    panel.UpdateControls(nullptr);
}
