#pragma once

#include "adapter/YArvenlabAudioEffectPlugin.h"

// Blends the states "A" to "D" into the live settings: each parameter goes to the mean of its four positions, weighted
// by a place on a square. A is at its upper left corner, B at the right of it, C and D below. What is no parameter,
// such as a drawn curve, comes from the nearest corner. Meanwhile no program change selects a state. GUI thread.
class YPresetMorph {
public:
    explicit YPresetMorph(YArvenlabAudioEffectPlugin& plugin);  // keeps the current state first
    YPresetMorph(const YPresetMorph&) = delete;
    YPresetMorph& operator=(const YPresetMorph&) = delete;

    // Places are from 0 to 1. The host hears of what has moved. When others have loaded settings since, it begins anew
    // with those.
    void MoveTo(double x, double y);
    bool HasMoved() const { return hasMoved_ && !HasOtherSettings(); }
    const std::vector<int>& GetMovedParameters() const { return moved_; }  // by any place, as the host counts them

    // Brings back what was there before, unless nothing has moved or settings were loaded since the last move.
    void Restore();

private:
    struct Parameter {
        int index;
        std::array<double, 4> positions;  // in A to D
    };

    void Begin();
    bool HasOtherSettings() const;  // loaded by others since the last move; false when nobody can tell
    std::vector<double> GetBlendedSliders() const;
    void LoadNearest(double x, double y);
    void SetParameters(YAudioPlugin& plugin, double x, double y) const;

    YArvenlabAudioEffectPlugin& plugin_;
    const YArvenlabAudioEffectPlugin::Blend blend_{plugin_};
    YArvenlabAudioEffectPlugin reader_;  // of the states; nobody hears it
    std::array<YXMLItem, 4> states_;
    int nearest_;  // the one whose curves play
    std::vector<Parameter> parameters_;
    std::vector<int> moved_;
    YXMLItem before_;
    uint32_t stateLoads_ = 0;
    bool hasMoved_ = false;
    std::vector<double> blended_;  // positions of the sliders at first, or after the last move
};
