#pragma once

#include "adapter/ModulatedPlugin.h"
#include "sixbands/YEqualizerAutomation.h"
#include "sixbands/YEqualizerProcessor.h"

// An effect whose user adds and removes controls while it runs, and which shows the host an equalizer by itself.
class ChangingEffect : public ModulatedEffect {
public:
    ChangingEffect() {
        description_.hasTemporaryParameters = true;
        description_.temporarySpecialParameters.push_back(
            {.type = YSpecialParameterInfo::Type::Own, .makeAutomation = [this](YAudioPlugin& plugin) {
                 return std::make_unique<YEqualizerAutomation>(plugin, equalizer, GetLock());
             }});
        equalizer.UpdateFilters();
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

    void Process(const float* const* inputs, float* const* outputs, int samples) override {
        ModulatedEffect::Process(inputs, outputs, samples);
        heardGains.push_back(equalizer.GetSections()[0].GetGain());
    }

    YEqualizerProcessor equalizer;
    std::vector<double> heardGains;  // of the equalizer's band 4, in dB, for each piece of a block
};
