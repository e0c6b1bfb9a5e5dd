#pragma once

#include "modulators/YADSR.h"
#include "plugin/ParameterModulator.h"

// The envelope of a note that the effect plays. Nothing else stores it, so the state document does.
class ParameterADSR : public ParameterModulator {
public:
    ParameterADSR(YAudioPlugin& plugin, YPlugin& effect, const YSpecialParameterInfo& modulator);

    bool IsStored() const override { return false; }
    void Randomize(double amount) override;

private:
    const YModulatorSetting& GetSetting(int place) const override;
    double GetValue(int place) const override;
    void SetValue(int place, double value) override;

    YADSR& adsr_;
    double reserved_ = 0.5;  // a place in the list that hosts know
};
