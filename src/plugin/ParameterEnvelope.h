#pragma once

#include "graphs/YEnvelope.h"
#include "plugin/YAudioPluginAutomation.h"

class YPlugin;

// Shows the host the first five points of a curve of the effect: where each one stands, how the curve bends behind it
// and how much it is rounded there. Points that the curve doesn't have ignore the host.
class ParameterEnvelope : public YAudioPluginAutomation {
public:
    static constexpr int kPoints = 5;

    // The effect's lock guards the curve.
    ParameterEnvelope(YAudioPlugin& plugin, YPlugin& effect, YEnvelope& envelope, const YString& name, int orderKey);

    void SetParameter(int place, double position) override;
    double GetParameter(int place) const override;
    YString GetParameterName(int place) const override;
    YString GetParameterValueNameFrom01(int place, double position) const override;
    double ParseParameterValueName(int place, const YString& text) const override;

private:
    enum Property { X, Y, Curvature, Smoothness, kProperties };

    void MovePoint(size_t index, double x);

    YPlugin& effect_;
    YEnvelope& envelope_;
};
