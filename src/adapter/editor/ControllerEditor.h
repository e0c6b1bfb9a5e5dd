#pragma once

#include "adapter/editor/YControllerPanel.h"
#include "adapter/editor/YEditorWindow.h"
#include "presets/YPresetManagerT.h"

// The MIDI settings: which controllers and notes move which parameters, and what steps through the presets.
class YAudioEffectPluginToAudioPluginAdapter::ControllerEditor : public YEditorWindow {
public:
    // With a controller that was just attached: it is selected and learns.
    ControllerEditor(YControl& owner, YAudioEffectPluginToAudioPluginAdapter& plugin, std::optional<int> controller);
    ~ControllerEditor() override { plugin_.presetStepper.isLearning = false; }

    // The window's presets hold all controllers and notes.
    void StorePresetSettings(YXMLItem& preset);
    void LoadPresetSettings(const YXMLItem& preset);

protected:
    void ShowEverything() override;
    void ShowMoved() override;
    void OnTick() override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;

private:
    void AddControllers();
    void AddNotes();
    void AddPresetSwitch();
    void ShowRangeMode();
    void LearnController(YMIDIControllers::LastPlayed::Message message);
    void EndLearning();

    YPresetManagerT<ControllerEditor> presetManager_{*this, u"QuellformControllers"};
    YControllerPanel* controllers_;
    YControllerPanel* notes_;
    YControl* presetSwitch_;
    YControl* maxValue_;
    YControl* depth_;
    uint32_t playedControllers_ = 0;
    uint32_t playedNotes_ = 0;
};
