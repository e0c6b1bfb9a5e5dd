#pragma once

#include <optional>

#include "controls/YPanel.h"

class YArvenlabAudioEffectPlugin;
class YButton;
class YSelector;

// The strip at the editor's lower edge: gain compensation, the states "A" to "H", and copying of settings. GUI thread.
class YStateStrip : public YContainer {
public:
    YStateStrip(YControl* parent, YArvenlabAudioEffectPlugin& plugin);

    std::function<void()> beforeLoading;  // other settings come now

    void Follow();  // another state may be current

private:
    void AddCompensation();
    void AddStates();
    void AddClipboard();
    YButton& AddButton(const YString& name, YContentDataRef content, const YString& help,
                       void (YStateStrip::*onClick)());

    void OnCompensation();
    void SetGain();
    void SelectState();
    void SelectPreviousState();
    void BlendStates();
    void CopySettings();
    void PasteSettings();

    YArvenlabAudioEffectPlugin& plugin_;
    YLayout& row_;
    YSelector* states_ = nullptr;
    int shownState_ = 0;
    std::optional<int> chosenState_;  // by the user, until it is selected
};
