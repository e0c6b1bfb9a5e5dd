/*
 * Shows a reduced editor with a list of presets at the left, meters at the right and the user
 * controls in the space that remains. A click in the list is held in chosen_ until Choose hands it
 * to the plug-in; otherwise the list shows the plug-in's current preset. FollowLevels carries the
 * plug-in's levels to the meters at each tick. The owner has to set beforeLoading and onSwitched
 * before the user can click, as both are called without a check.
 */
#include "adapter/editor/YActivePresetsView.h"

#include "controls/YAnyWidth.h"
#include "controls/YButton.h"
#include "controls/YLayoutOccupyBorder.h"
#include "controls/YLayoutSide.h"
#include "controls/YRenderer.h"
#include "controls/YScroller.h"
#include "controls/YSelector.h"
#include "io/YModule.h"
#include "style/YStyle.h"

namespace {

constexpr char16_t kMetersHelp[] =
    u"<name>Meters panel</name> contains a powerful metering system for up to 8 surround channels. The meter always "
    u"shows actual channels being processed, thus in M/S mode, it shows mono and stereo channels. Each of the meters "
    u"contains a box with maximum value. Click on the box to reset the value. <p><value>In</value> shows an input peak "
    u"meter. <p><value>Out</value> shows an output peak meter. It is recommended to keep the output below 0dB.";
constexpr double kTickSeconds = 0.05;
constexpr int kMostWidth = 240;  // of the names, before scaling

// Names may hold mark-up. What can't be parsed is shown as it stands.
YContentDataRef MakeName(const YString& name, YControl& list) {
    return YGuard("YActivePresetsView", YContentDataRef::FromText(name), [&] {
        const auto drawer = list.GetStyle().GetRenderer().LendDrawer(list);
        YContentDataRef content = YContentDataRef::FromMarkup(u"<center singleline=1>" + name);
        // The limit is scaled, so that it compares with the measured width in the same units.
        if (content->GetNaturalSize(*drawer).width <= list.ScaleX(kMostWidth))
            return content;
        return YContentDataRef::FromMarkup(u"<p singleline=1>" + name);  // cut off at its end, not on both sides
    });
}

}  // namespace

YActivePresetsView::YActivePresetsView(YControl* parent, YAudioEffectPluginToAudioPluginAdapter& plugin)
    : YPanel(parent, u"ActivePresets", false), plugin_(plugin), controls_(AddChild<YUserControls>(plugin)) {
    constexpr int kBorder = 10;
    AddLayout<YLayoutOccupyBorder>(kBorder, kBorder, kBorder, kBorder);
    AddPresets();
    AddMeters();
    SetClientControl(&controls_);
    controls_.Actualise();
}

void YActivePresetsView::AddPresets() {
    auto& column = AddChild<YContainer>(u"presets");
    AddLayout<YLayoutLeft>().Add(column);
    auto& edit = column.AddChild<YButton>(u"Edit", YContentDataRef::FromText(YTranslate(u"Edit")),
                                          [this](const YOnClickParams&) { onSwitched(); });
    edit.SetHelp(YGetModuleInstance().LoadDocumentation(u"FActivePresets"));
    edit.switchable = true;
    // Whether the button is down is kept in the plug-in's isEdited, not in this view; onSwitched
    // only tells the owner about the click.
    edit.SetSwitchedValue({[this] { return plugin_.activePresets.isEdited.Get(); },
                           [this](bool isOn) { plugin_.activePresets.isEdited = isOn; }});
    column.AddLayout<YLayoutBottom>().Add(edit);

    auto& scroller = column.AddChild<YScroller>(u"Scroller", YAxes{false, true}, YControlType::Empty);
    column.SetClientControl(&scroller);
    YControl& list = scroller.GetContainer();
    selector_ = &list.AddChild<YAnyWidth<YSelector>>(u"Selector");
    selector_->SetHelp(
        YTranslate(u"<name>Active presets</name> are ready-made settings. Click one to load it, and adjust it with the "
                   u"controls beside it."));
    selector_->axis = YAxis::Y;
    selector_->hearsEachClick = true;  // who has turned some knobs gets the preset back
    selector_->SetFont(YStdFont::Bold);
    for (int i = 0; i < plugin_.activePresets.GetCount(); i++)
        selector_->AddItem(MakeName(plugin_.activePresets.GetName(i), *selector_));
    // The setter only notes the index, and loading waits for onNotify.
    selector_->SetSelectedValue(
        {[this] { return chosen_.value_or(plugin_.activePresets.current); }, [this](int index) { chosen_ = index; }});
    // From here on a value in chosen_ means a click. One left from the set-up would hide the
    // current preset.
    chosen_.reset();
    selector_->onNotify.AddHandler(this, &YActivePresetsView::Choose);
    list.AddLayout<YLayoutTop>().Add(*selector_);

    // As wide as the names, but a very long one is cut off.
    const int width = selector_->YSelector::MeasureContent().width;
    // Turns the measured width back into units before scaling. At double scale ScaleX(240) is 480,
    // so 300 becomes 150, while 700 becomes 350 and is cut to 240.
    list.placing.minimalClientSize.width = std::min(kMostWidth, width * kMostWidth / ScaleX(kMostWidth));
}

void YActivePresetsView::AddMeters() {
    auto& panel = AddChild<YPanel>(u"Meters");
    panel.SetHelp(YTranslate(kMetersHelp));
    AddLayout<YLayoutRight>().Add(panel);
    const bool hasSideChain = plugin_.YAudioPlugin::GetInputBusCount() > 1;  // also while the effect has it off
    meters_.AddStrip(panel, hasSideChain, plugin_.GetEffect().GetDescription().showsReductionMeter);
}

void YActivePresetsView::Choose() {
    // Emptied before loading, so that the list goes back to showing what the plug-in has as
    // current. When no index was noted, the current preset is loaded again.
    const int preset = std::exchange(chosen_, std::nullopt).value_or(plugin_.activePresets.current);
    beforeLoading();
    plugin_.activePresets.Choose(preset);
}

void YActivePresetsView::Actualise() {
    controls_.Actualise();
    selector_->Invalidate();
}

void YActivePresetsView::FollowLevels() {
    // Readings from before a new set-up no longer apply, so they are cleared before the new rate
    // and channel count are passed on.
    if (plugin_.setUps.HasChanged(setUps_))
        meters_.Reset();
    meters_.SetSampleRate(plugin_.sampleRate);
    // The meters get at least one channel, even when the plug-in counts none.
    meters_.SetChannelCount(std::max(plugin_.GetChannelCount(), 1));
    Follow(YPeakMeter::kInput, plugin_.inputLevels);
    Follow(YPeakMeter::kSideChain, plugin_.sideChainLevels);
    Follow(YPeakMeter::kOutput, plugin_.outputLevels);
    Follow(YPeakMeter::kGainReduction, plugin_.reductions);
    meters_.UpdateDisplay();
}

// A host that stands still sends nothing, and bars must fall then, too.
void YActivePresetsView::Follow(YPeakMeter::Place place, YLevelTap& levels) {
    // One tick in samples, 2400 at 48000 Hz. It stands in as the elapsed time for a channel that
    // has received no samples.
    const int silence = static_cast<int>(kTickSeconds * plugin_.sampleRate);
    for (int channel = 0; channel < YLevelTap::kChannels; channel++) {
        const YLevelTap::Level level = levels.Take(channel);
        // Only the gain reduction is turned round for its meter: a level of 0.25 is shown as 0.75.
        const float value = place == YPeakMeter::kGainReduction ? 1 - level.peak : level.peak;
        meters_.Process(place, channel, value, level.samples > 0 ? level.samples : silence);
    }
}
