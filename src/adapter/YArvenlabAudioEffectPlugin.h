#pragma once

#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"

// The plug-in object that hosts get: the adapter with eight stored states of the whole plug-in, "A" to "H". One of
// them is current: the live settings belong to it.
class YArvenlabAudioEffectPlugin : public YAudioEffectPluginToAudioPluginAdapter {
public:
    static constexpr int kStates = 8;

    void Initialize(const YEdition& edition, YPluginInterface effect);

    // GUI thread.
    int GetCurrentState() const { return currentState_; }
    void SelectState(int state);  // keeps the live settings in the old one and loads the new one
    void SelectPreviousState();   // back and forth between two; B at first
    YXMLItem& GetState(int state) { return states_[state]; }  // under the editor lock

    void Store(YXMLArchive& archive) override;
    void ProcessUpdate() override;
    // Selects a state while an editor is open; it happens with the editor's next update.
    void ProcessProgramChange(int offset, double time, int channel, int program) override;

private:
    std::array<YXMLItem, kStates> states_;  // under the editor lock; the current one is out of date
    YRelaxed<int> currentState_ = 0;
    YRelaxed<int> requestedState_ = -1;  // -1: none
    int previousState_ = -1;
};
