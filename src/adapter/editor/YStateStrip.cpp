/*
 * Builds one row of buttons around a state selector and turns each click into a call on the
 * plug-in. The selector doesn't switch states itself: its setter parks the choice in chosenState_,
 * and the notification that follows carries it out in SelectState. Selecting a state, going back
 * to the previous one and pasting replace the current settings, so these three call beforeLoading
 * first. The owner has to set that function before the user can click, because calling an empty
 * std::function throws.
 */
#include "adapter/editor/YStateStrip.h"

#include "adapter/YArvenlabAudioEffectPlugin.h"
#include "adapter/editor/ABCDEditor.h"
#include "adapter/editor/YAutoGain.h"
#include "adapter/editor/YBatchGain.h"
#include "controls/YButton.h"
#include "controls/YLayoutSide.h"
#include "controls/YSelector.h"
#include "io/YClipboard.h"
#include "io/YModule.h"

namespace {

constexpr char16_t kSetHelp[] =
    u"<name>Set button</name> uses AGC (automatic gain compensation) processor to calculate ideal output gain to make "
    u"the output audio loudness equal to the input level. If AGC is turned on, you can turn it off afterwards. With "
    u"AGC off, <reference>Set</reference> listens for 4 seconds, and in a pause it waits for the music: let that play "
    u"meanwhile. To ensure correct results, play the part that you want to judge. Note however that the resulting "
    u"output gain will probably not fix all cases, and in many cases (e.g. tremolo) this is even not desired.";
constexpr char16_t kPreviousHelp[] =
    u"<name>A/B button</name> switches between this and previous preset. You can do the same thing by clicking on "
    u"particular preset, but this makes it easier letting you close your eyes and listen, hence avoiding prejudice.";
constexpr char16_t kCopyHelp[] =
    u"<name><img icon=clipboardcopy> button</name> copies current settings to clipboard. Other presets are not "
    u"copied.";
constexpr char16_t kPasteHelp[] =
    u"<name><img icon=clipboardpaste> button</name> pastes settings from clipboard into current preset.";

// Serves both as the clipboard format and as the name of the XML root, so copying and pasting have
// to share it.
constexpr char16_t kClipboardFormat[] = u"YAudioPluginSettings";

YContentDataRef Text(const YString& text) { return YContentDataRef::FromText(YTranslate(text)); }

}  // namespace

// row_ is bound in the initialiser list because AddButton and AddStates put their controls into
// it. The order of the three Add calls in the body is the order in the row.
YStateStrip::YStateStrip(YControl* parent, YArvenlabAudioEffectPlugin& plugin)
    : YContainer(parent, u"container"), plugin_(plugin), row_(AddLayout<YLayoutTop>()) {
    SetHelp(
        YTranslate(u"<name>Bottom panel</name> compares, blends and copies whole settings, and keeps the output as "
                   u"loud as the input."));
    options.isHelpSection = true;
    options.collectsHelp = false;  // or the help of the window would be very long
    AddCompensation();
    AddStates();
    AddClipboard();
}

// The handler is a method of this strip, which is also the parent of the button. Callers that need
// more than a plain click, such as the AGC switch, go on with the returned reference.
YButton& YStateStrip::AddButton(const YString& name, YContentDataRef content, const YString& help,
                                void (YStateStrip::*onClick)()) {
    auto& button = AddChild<YButton>(name, std::move(content));
    button.placing.ratio.width = 0;
    button.SetHelp(help);
    button.onClick.AddHandler(this, onClick);
    row_.Add(button);
    return button;
}

void YStateStrip::AddCompensation() {
    YButton& button =
        AddButton(u"AGC", Text(u"AGC"), YGetModuleInstance().LoadDocumentation(u"FAGC"), &YStateStrip::OnCompensation);
    button.switchable = true;
    // The button has no flag of its own: it reads and writes plugin_.agc, so a change made
    // elsewhere is what the getter returns next.
    button.SetSwitchedValue({[this] { return plugin_.agc.Get(); }, [this](bool isOn) { plugin_.agc = isOn; }});
    // "Set" needs a parameter to write its result to, so the button exists only if the effect
    // marks at least one of its parameters as an output gain.
    const auto isOutputGain = [](const YParameterInfo& record) { return record.isOutputGain; };
    if (std::ranges::any_of(plugin_.GetEffect().GetDescription().parameters, isOutputGain))
        AddButton(u"SetAGC", Text(u"Set"), YTranslate(kSetHelp), &YStateStrip::SetGain);
}

void YStateStrip::AddStates() {
    states_ = &AddChild<YSelector>(u"presets");
    // States are numbered from 0 in the order of the letters, so "C" stands for state 2. The
    // string view covers just the one character, as `letter` has no terminating zero.
    for (char16_t letter = u'A'; letter < u'A' + YArvenlabAudioEffectPlugin::kStates; letter++)
        states_->AddItem(YContentDataRef::FromText(YString(std::u16string_view(&letter, 1))));
    states_->SetFont(YStdFont::Bold);
    // Between the user's choice and SelectState the getter returns the choice; at other times
    // chosenState_ is empty and the plug-in's current state counts.
    states_->SetSelectedValue({[this] { return chosenState_.value_or(plugin_.GetCurrentState()); },
                               [this](int state) { chosenState_ = state; }});
    states_->SetHelp(YGetModuleInstance().LoadDocumentation(u"FAHPresets"));
    states_->onNotify.AddHandler(this, &YStateStrip::SelectState);
    row_.Add(*states_);
    AddButton(u"AH", Text(u"A/B"), YTranslate(kPreviousHelp), &YStateStrip::SelectPreviousState);
    AddButton(u"Morph", YContentDataRef::FromPicture(YStdIcon::Arrow),
              YGetModuleInstance().LoadDocumentation(u"FAHMorphing"), &YStateStrip::BlendStates);
}

void YStateStrip::AddClipboard() {
    AddButton(u"copy", YContentDataRef::FromPicture(YStdIcon::ClipboardCopy), YTranslate(kCopyHelp),
              &YStateStrip::CopySettings);
    AddButton(u"paste", YContentDataRef::FromPicture(YStdIcon::ClipboardPaste), YTranslate(kPasteHelp),
              &YStateStrip::PasteSettings);
}

void YStateStrip::Follow() {
    if (std::exchange(shownState_, plugin_.GetCurrentState()) != shownState_)
        states_->Invalidate();
}

// The processing is initialised again for the changed switch before the listeners of userEdits
// hear of the edit.
void YStateStrip::OnCompensation() {
    plugin_.InitProcessing();
    plugin_.userEdits.Raise();
}

// The modifier keys are read at the click. Ctrl, Alt and Shift must all be down for the gains of
// presets; with only two of them the click sets the gain as usual.
void YStateStrip::SetGain() {
    const YModifiers keys = GetKeyboardModifiers();
    if (keys.Control() && keys.Alt() && keys.Shift())
        YSetPresetGains(plugin_, *this);
    else
        YSetAutoGain(plugin_, *this);
}

void YStateStrip::SelectState() {
    // Emptying chosenState_ before the switch gives the selector back to the plug-in's current
    // state. It also makes a notification without a new choice end here, with nothing loaded.
    const std::optional<int> state = std::exchange(chosenState_, std::nullopt);
    if (!state)
        return;
    beforeLoading();
    plugin_.SelectState(*state);
}

void YStateStrip::SelectPreviousState() {
    beforeLoading();
    plugin_.SelectPreviousState();
}

void YStateStrip::BlendStates() { YShowPresetMorph(*this, plugin_); }

void YStateStrip::CopySettings() {
    YXMLItem settings(kClipboardFormat);
    plugin_.StorePresetSettings(settings);
    YClipboard::Get().SetDocument(kClipboardFormat, settings);
}

void YStateStrip::PasteSettings() {
    YXMLItem settings(kClipboardFormat);
    // The clipboard is read before anything is touched, so unsuitable content leaves the settings
    // as they are and beforeLoading isn't called.
    try {
        YClipboard::Get().GetDocument(kClipboardFormat, settings);
    } catch (const YException&) {
        return;  // something else was copied
    }
    beforeLoading();
    // The lambda holds `settings` by reference and moves from it, so it has to run before this
    // method returns, and only once.
    plugin_.controllers.TakeOver([&] { plugin_.RestoreSettings(std::move(settings)); });
}
