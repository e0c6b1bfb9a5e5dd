#pragma once

#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"

// The plug-in object that hosts get: the adapter with eight stored states of its settings, "A" to "H". One of them is
// current: the live settings belong to it.
class YArvenlabAudioEffectPlugin : public YAudioEffectPluginToAudioPluginAdapter {
public:
    class YCustomEditor;  // what is drawn, see adapter/editor
    class SettingsWindow;
    class ABCDEditor;
    static constexpr int kStates = 8;

    ~YArvenlabAudioEffectPlugin() override {  // the stepper's thread and the editor need the whole object
        presetStepper.Stop();
        DestroyEditor();
    }

    void Initialize(const YEdition& edition, YPluginInterface effect);  // also loads the user's default settings

    // GUI thread.
    int GetCurrentState() const { return currentState_; }
    void SelectState(int state);         // keeps the live settings in the old one, loads the new one and tells the host
    void SelectPreviousState();          // back and forth between two; B at first
    YXMLItem GetState(int state) const;  // the current one as it was when it was selected or kept last
    void KeepCurrentState();             // stores the live settings into it
    void MoveToState(int state);         // the live settings belong to that one now; nothing is stored or loaded

    // While an editor is open a program change selects a state; it happens with the editor's next update, in a bounce
    // with the next block.
    void ProcessProgramChange(int offset, double time, int channel, int program) override;
    void ProcessUpdate() override;
    // While one of these lives, program changes don't count: the blend would end in a state that nobody chose for it.
    class Blend {
    public:
        explicit Blend(YArvenlabAudioEffectPlugin& plugin);  // a program change from just before still counts
        ~Blend();
        Blend(const Blend&) = delete;
        Blend& operator=(const Blend&) = delete;

    private:
        YArvenlabAudioEffectPlugin& plugin_;
    };

protected:
    void SerializeStates(YXMLArchive& archive) override;
    void BeforeOfflineBlock() override;

private:
    std::shared_ptr<const YXMLItem> CopySettings();
    void SelectRequestedState();

    // Under the editor lock. The current one is as old as its selection.
    std::array<std::shared_ptr<const YXMLItem>, kStates> states_;
    std::array<std::map<int, YMultiParameterSettings>, kStates> unused_;  // multiparameters that no document holds
    YRelaxed<int> currentState_ = 0;
    YRelaxed<int> previousState_ = -1;   // -1: none yet
    YRelaxed<int> requestedState_ = -1;  // by MIDI; -1: none
    YRelaxed<bool> isBlending_ = false;
};
