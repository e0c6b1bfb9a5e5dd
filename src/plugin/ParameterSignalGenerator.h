#pragma once

#include "modulators/YSignalGenerator.h"
#include "plugin/ParameterModulator.h"

// A signal generator of the effect: its shape, steps and transformations and, if the effect offers them, its harmonics.
class ParameterSignalGenerator : public ParameterModulator {
public:
    // What the user edits goes to the host.
    ParameterSignalGenerator(YAudioPlugin& plugin, YPlugin& effect, const YSpecialParameterInfo& modulator);

    YString GetParameterID(int place) const override;
    void Randomize(double amount) override;
    void UpdateEditor() override { generator_.onMoved.Post(YGlobalEventProcessor()); }

private:
    const YModulatorSetting& GetSetting(int place) const override;
    int GetNumber(int place) const override;
    double GetValue(int place) const override;
    void SetValue(int place, double value) override;
    void SendEdit(const YOnSignalEditParams& edit);
    void RandomizeShape(double amount);

    YSignalGenerator& generator_;
};
