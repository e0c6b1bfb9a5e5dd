#pragma once

#include "adapter/YArvenlabAudioEffectPlugin.h"
#include "controls/YCheckBox.h"
#include "controls/YCheckBoxGroup.h"
#include "controls/YWindow.h"

class YPanel;

// What the user chooses beside the parameters: for all plug-ins, and how this one treats channels and automation.
// Everything takes effect at once.
class YArvenlabAudioEffectPlugin::SettingsWindow : public YWindow {
public:
    SettingsWindow(YControl& owner, YArvenlabAudioEffectPlugin& plugin);

private:
    YPanel& AddPanel(YLayout& column, const YString& name, const YString& caption, const YString& help);
    YCheckBox& AddCheckBox(YPanel& panel, const YString& name, const YString& markup, const YValueRef<bool>& isOn,
                           std::function<void(bool)> onChange);
    // One of several values of a setting, which others may change, too.
    template <class T>
    YCheckBox& AddChoice(YPanel& panel, YCheckBoxGroup& group, const YString& markup, YRelaxed<T>& setting, T value,
                         std::function<void()> onChosen);
    void AddGeneralSettings(YLayout& column);
    void AddPresetExchange(YPanel& panel);
    void AddChannelModes(YLayout& column);
    void AddAutomationProtection(YLayout& column);
    void SetSurround(bool on);
    void ShowSurroundSettings();

    YArvenlabAudioEffectPlugin& plugin_;
    YCheckBoxGroup channelModes_;
    YCheckBoxGroup protections_;
};

// In place of an earlier one, beside the window of its owner, to which it belongs.
void YShowSettingsWindow(YControl& owner, YArvenlabAudioEffectPlugin& plugin);
void YRepaintSettingsWindow(const YControl& owner);  // if it is open: somebody else has changed what it shows
