#pragma once

#include "adapter/editor/YMultiParameterBank.h"

// The banks between which a multiparameter moves its targets, and what brings them in order. It tells by onNotify that
// the draft has changed. GUI thread.
class YMultiParameterBanks : public YPanel {
public:
    YMultiParameterBanks(YControl* parent, YAudioEffectPluginToAudioPluginAdapter& plugin, YMultiParameterDraft& draft);

    void Actualise() override;  // as the draft is now
    void ShowPosition();        // which banks the value lies between

private:
    using Command = YMultiParameterBank::Command;

    void AddTools();
    void Act(int bank, Command command);
    void Randomize(int bank);
    void Move(int bank);
    void SetGains();
    // Changes the banks and leads the targets to where they want them then, or to those of one bank.
    void Rearrange(const std::function<void(YMultiParameterSettings&)>& change, std::optional<int> load = {});

    YAudioEffectPluginToAudioPluginAdapter& plugin_;
    YMultiParameterDraft& draft_;
    YLayout* rows_;  // in a scroller
    std::vector<YMultiParameterBank*> banks_;
};
