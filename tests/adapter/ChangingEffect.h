#pragma once

#include "adapter/ModulatedPlugin.h"
#include "effect/YEqualizerAutomation.h"

// An effect whose user adds and removes controls while it runs, and which shows the host an equalizer by itself.
class ChangingEffect : public ModulatedEffect {
public:
    ChangingEffect() {
        description_.hasTemporaryParameters = true;
        description_.temporarySpecialParameters.push_back(
            {.type = YSpecialParameterInfo::Type::Own, .makeAutomation = [this](YAudioPlugin& plugin) {
                 return std::make_unique<YEqualizerAutomation>(plugin, equalizer, GetLock());
             }});
    }

    void EndControls() {
        NotifyHost(YPluginNotification::TemporaryParametersEnd);
        description_.temporaryParameters.clear();
    }
    void MakeControls(std::initializer_list<YString> names) {
        EndControls();
        for (const YString& name : names) {
            YParameterInfo& control = description_.temporaryParameters.emplace_back();
            control.SetFloat(name, {}, {}, 0, 1, 0, YUnit::Percent);
            control.endsGroup = true;
        }
        NotifyHost(YPluginNotification::TemporaryParametersChanged);
    }
    double GetControl(int control) const { return description_.temporaryParameters[control].value; }

    YEqualizerBase equalizer;
};
