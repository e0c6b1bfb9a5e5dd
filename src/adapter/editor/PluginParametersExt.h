#pragma once

#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"
#include "plugin/editor/YPluginParameters.h"

class ParameterEnvelope;

// The panel of the effect's parameters as the plug-in object shows it: what the user moves goes to the host.
class YAudioEffectPluginToAudioPluginAdapter::PluginParametersExt : public YPluginParameters {
public:
    PluginParametersExt(YControl* parent, YString name, YAudioEffectPluginToAudioPluginAdapter& plugin);

    // The host has moved this one; nothing happens when it is none of the effect's own.
    void ShowParameter(const AutomationAdapter& automation);
    std::vector<int> GetHeldHostParameters() const;  // as the host counts them

    void OnParameterChanged(int record) override;

private:
    std::map<int, const AutomationAdapter*> automations_;  // by record
    std::vector<ParameterEnvelope*> curves_;
};
