#pragma once

#include "graphs/YEnvelope.h"
#include "plugin/YAudioPluginAutomation.h"
#include "plugin/YPluginDescription.h"

class YPlugin;

// Shows the host the first five points of a curve of the effect: where each one stands, how the curve bends behind it
// and how much it is rounded there. Points that the curve doesn't have ignore the host and stand at their defaults, and
// so do all while the user has drawn none.
//
// Hosts reset one parameter, or only those that were moved. No fixed place would suit all curves, so the defaults of X
// and Y are values that nobody else sends: the point stays on its X and goes onto the straight line from corner to
// corner.
class ParameterEnvelope : public YAudioPluginAutomation, private YEventTarget {
public:
    static constexpr int kPoints = 5;

    // The effect's lock guards the curve. What the user draws goes to the host.
    ParameterEnvelope(YAudioPlugin& plugin, YPlugin& effect, const YSpecialParameterInfo& curve);

    void SetParameter(int place, double position) override;
    double GetParameter(int place) const override;
    YString GetParameterName(int place) const override;
    YString GetParameterValueNameFrom01(int place, double position) const override;
    std::optional<double> ParseParameterValueName(int place, const YString& text) const override;
    double GetParameterDefaultValue(int place) const override;
    std::optional<double> GetStoredPosition(int place) const override;
    void OnStateLoaded() override;

    // What the hand that draws the curve has moved so far, as the host counts it: one edit for each until it lets go.
    // GUI thread.
    std::vector<int> GetHeldParameters();

private:
    enum Property { X, Y, Curvature, Smoothness, kProperties };

    struct Blocked {   // a point that was stopped by a neighbour
        double x = 0;  // where it stands since then
        double wanted = 0;
    };

    bool HasPoint(size_t index) const;  // that the host may move
    void MovePoint(size_t index, double x);
    void PlacePoint(size_t index, double x);
    void SendChanges();
    void ForgetBlocked();

    YPlugin& effect_;
    YEnvelope& envelope_;
    const std::function<bool()>* isHeld_;
    const YRelaxed<bool>* isDrawn_;
    std::array<Blocked, kPoints> blocked_;                       // the effect's lock guards it
    std::array<YRelaxed<double>, kPoints * kProperties> known_;  // positions as the host knows them
    std::array<YRelaxed<bool>, kPoints * kProperties> drawn_;    // since the hand took the curve
};
