/*
 * Shows a table with a check box for each channel and the loudspeakers it feeds in three layouts.
 * The boxes are bound directly to the plug-in's surroundChannels, so there is no copy to apply
 * when the window closes. Each click also has the plug-in set up its processing again and raises
 * userEdits.
 */
#include "adapter/editor/SurroundSettingsWindow.h"

#include "controls/YCheckBox.h"
#include "controls/YLayoutGrid.h"
#include "controls/YPanel.h"
#include "controls/YStatic.h"

namespace {

// Which loudspeaker each channel feeds, in 5.1, 6.1 and 7.1.
constexpr std::u16string_view kSpeakers[][3] = {
    {u"L", u"L", u"L"},
    {u"R", u"R", u"R"},
    {u"C", u"C", u"C"},
    {u"LFe", u"LFe", u"LFe"},
    {u"L surr", u"L surr", u"L surr"},
    {u"R surr", u"R surr", u"R surr"},
    {u"", u"C surround", u"L center"},
    {u"", u"", u"R center"},
};

}  // namespace

SurroundSettingsWindow::SurroundSettingsWindow(YControl& owner, YArvenlabAudioEffectPlugin& plugin)
    : YWindow(&owner, u"SurroundSettings", YTranslate(u"Surround settings")) {
    GetWindowOptions().savesFile = options.savesState = false;  // the window shows live data
    SetHelp(YTranslate(kHelp));
    auto& panel = AddChild<YPanel>(u"EnabledChannels");
    SetClientControl(&panel);
    // Cells fill the five columns in the order they are added: box, number, three layouts. Each
    // row has to add exactly five, or all later ones shift.
    auto& grid = panel.AddLayout<YLayoutGrid>(5);
    const auto addText = [&](const YString& name, const YString& text) {
        grid.Add(panel.AddChild<YStatic>(name, YContentDataRef::FromText(text)));
    };
    addText(u"", u"");
    addText(u"Number", YTranslate(u"Channel"));
    for (const YString& layout : {YString(u"5.1"), YString(u"6.1"), YString(u"7.1")})
        addText(layout, layout);
    for (int i = 0; i < YAudioPlugin::kBusStride; i++) {
        YRelaxed<bool>& isOn = plugin.surroundChannels[i];
        auto& box = panel.AddChild<YCheckBox>(
            YFormat(u"check{0}", i + 1), YContentDataRef(),
            YCheckedWhen(YValueRef<bool>([&isOn]() -> bool { return isOn; }, [&isOn](bool on) { isOn = on; })));
        box.onNotify.AddHandler(this, [&plugin](const YOnNotifyParams&) {
            plugin.InitProcessing();
            plugin.userEdits.Raise();
        });
        grid.Add(box);
        addText(YFormat(u"index{0}", i + 1), YFormat(u"{0}", i + 1));
        // The names differ for each cell: channel 7 in 6.1 gets 617, with the text C surround.
        for (int layout = 0; layout < 3; layout++)
            addText(YFormat(u"{0}1{1}", 5 + layout, i + 1), YString(kSpeakers[i][layout]));
    }
    // Runs last, so that it reaches all the cells added above.
    for (const auto& child : panel.GetChildren())
        child->options.usesParentHelp = true;
}
