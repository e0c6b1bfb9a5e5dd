/*
 * Builds the window for settings beside the parameters, with general settings and automation
 * protection in one column and the channel mode in the other. Its check boxes come from
 * AddCheckBox; AddChoice wraps that for settings with one value out of several. A change goes
 * straight into the plug-in, the user settings or the window system's object, without a confirming
 * step. The open window is attached to the owner's top-level control, where the repaint function
 * finds it again.
 */
#include "adapter/editor/SettingsWindow.h"

#include "adapter/editor/SurroundSettingsWindow.h"
#include "adapter/editor/YChannelModeMenu.h"
#include "controls/YButton.h"
#include "controls/YLayoutSide.h"
#include "controls/YPanel.h"
#include "plugin/YUserSettings.h"
#include "presets/editor/YPresetTrade.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

namespace {

constexpr int kModes = YEnumCount<YChannelMode>;

// How often parameters that move by themselves are computed.
constexpr struct {
    std::u16string_view name, help;
    // Shorter pieces mean more computations: at 48000 Hz a piece of 2048 samples lasts about 43 ms
    // and one of 32 about 0.7 ms, while 1 computes at each sample.
    int pieceLength;  // samples
} kProtections[] = {
    {u"Minimal protection", u"Minimal quality, minimal CPU hit.", 2048},
    {u"Normal protection", u"Normal quality, average CPU hit, usually good enough.", 256},
    {u"High protection", u"High quality, higher CPU hit.", 32},
    {u"Very high protection", u"Very high quality, very high CPU hit, artifacts very rare.", 8},
    {u"Extreme protection", u"Maximum quality, extreme CPU hit, artifacts caused only by digital audio limitations.",
     1},
};

constexpr char16_t kSettingsHelp[] =
    u"<name>Settings</name> contain what you usually set only once. The general settings apply to all instances of the "
    u"plug-in, the others to this one.";
constexpr char16_t kGeneralHelp[] =
    u"<name>General settings</name> apply to all instances of the plug-in, in all music programs.";
constexpr char16_t kProtectionHelp[] =
    u"<name>Automation protection</name> defines how finely parameters move while a multiparameter leads them as a "
    u"switch or a trigger. Choose a higher protection when you hear clicks then. It needs more CPU power. Nothing else "
    u"depends on it.";
constexpr char16_t kChannelHelp[] =
    u"<name>Channel mode</name> defines which part of the sound is processed. The button in the caption of the editor "
    u"offers the same choice.";

}  // namespace

YArvenlabAudioEffectPlugin::SettingsWindow::SettingsWindow(YControl& owner, YArvenlabAudioEffectPlugin& plugin)
    : YWindow(&owner, u"Settings", YTranslate(u"Settings")), plugin_(plugin) {
    GetWindowOptions().savesFile = options.savesState = false;  // the window shows live data
    SetHelp(YTranslate(kSettingsHelp));
    // In two columns: one below the other they would be higher than a laptop's screen.
    YLayout& left = AddLayout<YLayoutLeft>();
    AddGeneralSettings(left);
    AddAutomationProtection(left);
    AddChannelModes(AddLayout<YLayoutLeft>());
}

// Caption and help are translated here, so callers pass the untranslated text.
YPanel& YArvenlabAudioEffectPlugin::SettingsWindow::AddPanel(YLayout& column, const YString& name,
                                                             const YString& caption, const YString& help) {
    auto& panel = AddChild<YPanel>(name);
    panel.SetCaption(YTranslate(caption), YCaptionType::Normal);
    panel.SetHelp(YTranslate(help));
    column.Add(panel);
    return panel;
}

YCheckBox& YArvenlabAudioEffectPlugin::SettingsWindow::AddCheckBox(YPanel& panel, const YString& name,
                                                                   const YString& markup, const YValueRef<bool>& isOn,
                                                                   std::function<void(bool)> onChange) {
    // A bound reference lets the box follow the setting when something else changes it. A plain
    // value is read once and only gives the state in which the box starts.
    const YValueRef<YCheckBoxState> state = isOn.IsBound() ? YCheckedWhen(isOn)
                                            : isOn.Get()   ? YCheckBoxState::On
                                                           : YCheckBoxState::Off;
    auto& box = panel.AddChild<YCheckBox>(name, YContentDataRef::FromMarkup(markup), state);
    // The state is read when the notification arrives. YShowFailure wraps the call, so that a
    // failing onChange is reported at this window.
    box.onNotify.AddHandler(this, [this, &box, onChange = std::move(onChange)](const YOnNotifyParams&) {
        YShowFailure(*this, [&] { onChange(box.IsOn()); });
    });
    box.options.usesParentHelp = true;  // it explains itself
    panel.AddLayout<YLayoutTop>().Add(box);
    return box;
}

template <class T>
YCheckBox& YArvenlabAudioEffectPlugin::SettingsWindow::AddChoice(YPanel& panel, YCheckBoxGroup& group,
                                                                 const YString& markup, YRelaxed<T>& setting, T value,
                                                                 std::function<void()> onChosen) {
    // Off writes nothing, because only the box that goes on stands for the new value. From 256 to
    // 32, the box for 32 stores 32; without the check, the one for 256 could store its own value
    // again as it goes off. A setting that equals none of the offered values leaves all boxes
    // unchecked.
    const YValueRef<bool> isChosen([&setting, value] { return setting == value; },
                                   [&setting, value](bool on) {
                                       if (on)
                                           setting = value;
                                   });
    YCheckBox& box = AddCheckBox(panel, {}, markup, isChosen, [this, chosen = std::move(onChosen)](bool on) {
        // The box that goes off may notify as well. Passing that on would run the callback twice
        // and raise two edits for one choice.
        if (!on)
            return;
        chosen();
        plugin_.userEdits.Raise();
    });
    group.Add(box);
    return box;
}

void YArvenlabAudioEffectPlugin::SettingsWindow::AddGeneralSettings(YLayout& column) {
    YPanel& panel = AddPanel(column, u"general", u"General settings", kGeneralHelp);
    panel.placing.ratio.height = 0;  // the room that is left goes to the other one
    AddPresetExchange(panel);
    AddCheckBox(panel, u"showconfirmations",
                YTranslate(u"<p><b>Show confirmations for destructive actions</b><p>Should a confirmation window be "
                           u"shown when resetting settings etc.?"),
                YWindows::Get()->asksBeforeLoss, [](bool on) {
                    // The window system's object holds the value in force and the user settings
                    // keep the choice, so both have to be written.
                    YWindows::Get()->asksBeforeLoss = on;
                    YUserSettings::SetConfirmationEnabled(on);
                });
    AddCheckBox(panel, u"TabletMode",
                YTranslate(u"<p><b>Tablet mode</b><p>Enables better support for tablets at the expense of worse "
                           u"support for mouse."),
                YWindows::Get()->tabletMode, [](bool on) {
                    YWindows::Get()->tabletMode = on;
                    YUserSettings::SetTabletMode(on);
                });
    AddCheckBox(panel, u"SurroundActivated",
                YTranslate(u"<p><b>Activate surround</b><p>You may disable surround for some older hosts,<p>which do "
                           u"not support surround compliant plug-ins."),
                YUserSettings::GetSurround(), [this](bool on) { SetSurround(on); });
}

void YArvenlabAudioEffectPlugin::SettingsWindow::AddPresetExchange(YPanel& panel) {
    // Whether the plug-in names an endpoint decides if the controls can be used. Whether the
    // preset manager holds one decides if the box starts checked.
    const bool hasService = !plugin_.GetPresetExchangeEndpoint().IsEmpty();
    const YString help = hasService
                             ? YString(u"This feature shares your presets and receives presets from other users.")
                             : YString(u"Not available in this version.");
    auto& box =
        AddCheckBox(panel, u"enableonlinepresetexchange",
                    YFormat(u"<p><b>{0}</b><p>{1}", YTranslate(u"Enable online preset exchange"), YTranslate(help)),
                    !plugin_.presetManager.exchangeEndpoint.IsEmpty(), [this](bool on) {
                        // The choice is stored first, since FollowExchangeSwitch is called without
                        // the new state.
                        YUserSettings::SetOnlinePresetExchange(on);
                        plugin_.FollowExchangeSwitch();
                    });
    auto& button =
        panel.AddChild<YButton>(u"onlinepresetexchangenow", YContentDataRef::FromText(YTranslate(u"Exchange now!")),
                                [this](const YOnClickParams&) {
                                    // This takes the plug-in's endpoint, not the manager's, so the
                                    // address doesn't depend on the box being checked.
                                    YExchangePresets(*this, plugin_.presetManager, plugin_.GetPresetExchangeEndpoint());
                                });
    button.placing.ratio.width = 0;
    button.options.usesParentHelp = true;
    box.GetLayout()->Add(button);
    box.SetEnabled(hasService);
    button.SetEnabled(hasService);
}

void YArvenlabAudioEffectPlugin::SettingsWindow::SetSurround(bool on) {
    YUserSettings::SetSurround(on);
    YMessageBoxInformation(
        YContentDataRef::FromText(YTranslate(u"Please restart your host for the settings to take effect. You may also "
                                             u"need to make your host rescan the plug-ins.")),
        this);
}

void YArvenlabAudioEffectPlugin::SettingsWindow::AddChannelModes(YLayout& column) {
    YPanel& panel = AddPanel(column, u"Channel", u"Channel mode", kChannelHelp);
    // Read once while the window is built, so switching surround in the general settings doesn't
    // change this panel while it is open.
    const bool hasSurround = YUserSettings::GetSurround();
    for (int i = 0; i < kModes; i++) {
        // The cast needs modes that are numbered from 0 without gaps.
        const auto mode = static_cast<YChannelMode>(i);
        YCheckBox& box = AddChoice(panel, channelModes_, YChannelModeHelpText(mode), plugin_.channelMode, mode,
                                   [this] { plugin_.InitProcessing(); });
        // Without surround the mode stays visible but can't be chosen, and the button below is
        // left out.
        if (mode == YChannelMode::Surround)
            box.SetEnabled(hasSurround);
    }
    if (!hasSurround)
        return;
    auto& button =
        panel.AddChild<YButton>(u"SurroundSettings", YContentDataRef::FromText(YTranslate(u"Surround settings")),
                                [this](const YOnClickParams&) { ShowSurroundSettings(); });
    button.SetHelp(YTranslate(SurroundSettingsWindow::kHelp));
    panel.AddLayout<YLayoutTop>().Add(button);
}

void YArvenlabAudioEffectPlugin::SettingsWindow::ShowSurroundSettings() {
    // The window is a temporary that lives until ShowModal returns, so nothing has to keep it.
    SurroundSettingsWindow(*this, plugin_).ShowModal();
}

void YArvenlabAudioEffectPlugin::SettingsWindow::AddAutomationProtection(YLayout& column) {
    YPanel& panel = AddPanel(column, u"Modulator", u"Automation protection", kProtectionHelp);
    for (const auto& protection : kProtections) {
        const YString markup = YFormat(u"<p><b>{0}</b><p>{1}", YString(protection.name), YString(protection.help));
        // AddChoice stores the piece length itself, which leaves nothing for the callback to do.
        // The channel modes, in contrast, need InitProcessing.
        AddChoice(panel, protections_, markup, plugin_.motionPieceLength, protection.pieceLength, [] {});
    }
}

namespace {

constexpr uint32_t kWindow = YTag("SetW");
// Makes a window something that can be attached as a YObject; when the holder is destroyed, the
// window goes with it.
struct Holder : YObject {
    std::unique_ptr<YWindow> window;
};

}  // namespace

void YShowSettingsWindow(YControl& owner, YArvenlabAudioEffectPlugin& plugin) {
    // Whichever control is the owner, the window is kept at its top level, because the repaint
    // function looks there, too.
    YControl& top = owner.GetTopLevel();
    auto holder = std::make_unique<Holder>();
    holder->window = std::make_unique<YArvenlabAudioEffectPlugin::SettingsWindow>(top, plugin);
    // Taken before the move below, after which holder is null.
    YWindow& window = *holder->window;
    // The new window is complete before it takes the place of an earlier one under the same tag.
    top.attachments.SetOwned(kWindow, std::move(holder));
    window.ShowWindow();
    window.ActivateWindow();
}

void YRepaintSettingsWindow(const YControl& owner) {
    // Without a holder no window is attached, and nothing happens.
    if (const auto* holder = owner.GetTopLevel().attachments.Get<Holder>(kWindow))
        holder->window->Invalidate();
}
