#pragma once

#include "plugin/YAudioPluginAutomation.h"
#include "plugin/YPluginDescription.h"

class YPlugin;

// How a setting of a modulator looks to the host.
struct YModulatorSetting {
    std::u16string_view name;  // {0} is its number
    const YUnit* unit;
    double minimum = 0;
    double maximum = 1;
    bool isFine = false;  // most positions belong to small values
};

// Shows the host the settings of one modulator of the effect. Changes take effect when the effect updates its
// processing: it computes the modulator anew then.
class ParameterModulator : public YAudioPluginAutomation, public YEventTarget {
public:
    void SetParameter(int place, double position) override;
    double GetParameter(int place) const override;
    YString GetParameterName(int place) const override;
    YString GetParameterValueNameFrom01(int place, double position) const override;
    std::optional<double> ParseParameterValueName(int place, const YString& text) const override;

protected:
    ParameterModulator(YAudioPlugin& plugin, YPlugin& effect, const YSpecialParameterInfo& modulator, int count)
        : YAudioPluginAutomation(plugin, modulator.name, count, modulator.orderKey), effect_(effect) {}

    YPlugin& GetEffect() const { return effect_; }
    void RequestUpdate();  // after any change

private:
    virtual const YModulatorSetting& GetSetting(int place) const = 0;
    virtual int GetNumber(int) const { return 0; }  // of a numbered setting, from 1
    // GetValue and SetValue take the locks that the modulator needs.
    virtual double GetValue(int place) const = 0;
    virtual void SetValue(int place, double value) = 0;

    YPlugin& effect_;
};
