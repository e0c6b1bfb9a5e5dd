#pragma once

#include "adapter/editor/YMultiParameterDraft.h"
#include "controls/YPanel.h"

class YButton;

// One bank of a multiparameter: its number, what can be done with it, and the positions that its targets have in it.
// GUI thread.
class YMultiParameterBank : public YPanel {
public:
    enum class Command { Load, Save, Randomize, Move };

    YMultiParameterBank(YControl* parent, const YAudioPlugin& plugin, YMultiParameterDraft& draft, int bank,
                        std::function<void(Command)> act);

    void Actualise() override;                                             // as the draft is now
    void SetHighlight(uint8_t strength) { Change(highlight_, strength); }  // as near as the value is to this bank

    void Paint(YDrawer& drawer) override;
    void OnFocusEntered(YControl& focused) override;  // selects the target that a value belongs to

private:
    void AddValue();
    void AddButton(YLayout& row, const YString& name, YContentDataRef content, const YString& help, Command command);

    const YAudioPlugin& plugin_;
    YMultiParameterDraft& draft_;
    int bank_;
    std::function<void(Command)> act_;
    YLayout* values_;  // in a container of its own
    uint8_t highlight_ = 0;
};
