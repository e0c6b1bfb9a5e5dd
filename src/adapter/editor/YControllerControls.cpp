/*
 * Builds the controls that MIDI panels share: rows with a list to choose a channel or source from,
 * and switches in the caption bar. The index in a list is the stored number itself, so MakeList
 * can bind the choice directly to that number. It is fetched through a function at every read and
 * write, which lets one control serve whichever controller is selected.
 */
#include "adapter/editor/YControllerControls.h"

#include "adapter/editor/ControllerHelp.h"
#include "controls/YCaptionButton.h"
#include "controls/YSwitcher.h"
#include "io/YValueChoice.h"

namespace {

struct ControllerName {
    int number;
    std::u16string_view name;
};
// The numbers serve as indexes into the 128 names of ListSources, so they have to stay between 0
// and 127. Gaps are allowed: 3 has no entry and is listed as a bare number.
constexpr ControllerName kControllerNames[] = {
    {0, u"Bank select"},
    {1, u"Modulation wheel"},
    {2, u"Breath controller"},
    {4, u"Foot controller"},
    {5, u"Portamento time"},
    {6, u"Data entry MSB"},
    {7, u"Main volume"},
    {8, u"Balance"},
    {10, u"Pan"},
    {12, u"Effect control 1"},
    {13, u"Effect control 2"},
    {16, u"General purpose 1"},
    {17, u"General purpose 2"},
    {18, u"General purpose 3"},
    {19, u"General purpose 4"},
    {64, u"Damper pedal"},
    {65, u"Portamento"},
    {66, u"Sostenuto"},
    {67, u"Soft pedal"},
    {68, u"Legato footswitch"},
    {69, u"Hold 2"},
    {70, u"Sound variation"},
    {71, u"Timbre/harmonic content"},
    {72, u"Release time"},
    {73, u"Attack time"},
    {74, u"Brightness"},
    {80, u"General purpose 5"},
    {81, u"General purpose 6"},
    {82, u"General purpose 7"},
    {83, u"General purpose 8"},
    {84, u"Portamento control"},
    {91, u"Effects 1 depth"},
    {92, u"Effects 2 depth"},
    {93, u"Effects 3 depth"},
    {94, u"Effects 4 depth"},
    {95, u"Effects 5 depth"},
    {96, u"Data increment"},
    {97, u"Data decrement"},
    {121, u"Reset controllers"},
    {122, u"Local control"},
    {123, u"All notes off"},
    {124, u"Omni off"},
    {125, u"Omni on"},
    {126, u"Mono on"},
    {127, u"Poly on"},
};
// Numbered on behind the 128 controllers.
constexpr std::u16string_view kFurtherSources[] = {u"Aftertouch", u"Pitch-bend", u"Velocity (on & off)",
                                                   u"Velocity (on)"};

YStringList ListSources() {
    constexpr int kControllers = 128;
    YStringList names;
    for (int i = 0; i < kControllers; i++)
        names.Add(YString::FromInteger(i));
    // Replaces the bare number in place: the text at index 7 turns from "7" into "7 - Main
    // volume", and the positions behind it do not move.
    for (const auto& [number, name] : kControllerNames)
        names[number] = YFormat(u"{0} - {1}", number, YString(name));
    // Added in order, so Aftertouch gets 128, Pitch-bend 129 and the two velocities 130 and 131.
    // Another order would change what a stored number means.
    for (const std::u16string_view name : kFurtherSources)
        names.Add(YTranslate(YString(name)));
    return names;
}

YStringList ListChannels() {
    constexpr int kChannels = 16;
    YStringList names;
    // "All" takes index 0, which leaves channels 1 to 16 at the index of their own number.
    names.Add(YTranslate(u"All"));
    for (int i = 1; i <= kChannels; i++)
        names.Add(YString::FromInteger(i));
    return names;
}

std::unique_ptr<YValue> MakeList(YGetNumber getNumber, YStringList names) {
    return std::make_unique<YValueList>(
        YValueRef<int>([getNumber] { return getNumber().Get(); }, [getNumber](int chosen) { getNumber() = chosen; }),
        std::move(names));
}

// Hands back the button, which the panel owns, so that the callers can still set its place or its
// help.
YCaptionButton& AddSwitch(YControl& panel, const YString& name, YContentDataRef content, YValueRef<bool> isOn) {
    auto& button = panel.AddCaptionButton(std::make_unique<YCaptionButton>(name, std::move(content)));
    button.switchable = true;
    button.switched = std::move(isOn);
    return button;
}

}  // namespace

YControl& YAddSwitcher(YControl& panel, const YString& name, const YString& label, const YString& help,
                       std::unique_ptr<YValue> value) {
    auto& switcher = panel.AddChild<YSwitcher>(name, std::move(value));
    switcher.SetHelp(YTranslate(help));
    panel.AddLabeledRow(YContentDataRef::FromText(YTranslate(label)), switcher);
    return switcher;
}

void YAddChannel(YControl& panel, YGetNumber getChannel) {
    YAddSwitcher(panel, u"Channel", u"Channel", ControllerHelp::kChannel,
                 MakeList(std::move(getChannel), ListChannels()));
}

void YAddSource(YControl& panel, YGetNumber getSource) {
    YAddSwitcher(panel, u"Controller", u"Controller", ControllerHelp::kController,
                 MakeList(std::move(getSource), ListSources()));
}

void YAddEnableButton(YControl& panel, YValueRef<bool> isOn) {
    AddSwitch(panel, u"Enable", YContentDataRef::FromPicture(YStdIcon::Enable), std::move(isOn)).isBeforeText = true;
}

void YAddLearnButton(YControl& panel, YValueRef<bool> learns) {
    AddSwitch(panel, u"Learn", YContentDataRef::FromText(YTranslate(u"Learn")), std::move(learns)).help =
        YTranslate(ControllerHelp::kLearn);
}
