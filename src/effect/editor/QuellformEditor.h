#pragma once

#include "controls/YContentData.h"
#include "effect/QuellformAudioEffectPlugin.h"

class YCaptionButton;
class YSplitter;

// Quellform's part of the editor: the analyser above, the processing shape below and a bar between them to drag, and
// buttons in the headers of the panel's groups. It ends before the panel and the control that it fills.
class QuellformEditor : public YEventTarget {
public:
    QuellformEditor(QuellformAudioEffectPlugin& effect, YPluginParameters* panel, YControl& graphs);
    ~QuellformEditor() override;

private:
    using Switch = YRelaxed<bool>;
    struct Face {
        YString name;  // the button's state is saved under it
        YContentDataRef content;
        YString help;
    };
    YCaptionButton& AddButton(YControl& captioned, const Face& face, void (QuellformEditor::*onClick)());
    YCaptionButton& AddSwitch(YControl& captioned, const Face& face, Switch& shown, void (QuellformEditor::*onClick)());
    void AddGroupButtons(YPluginParameters& panel);
    void AddAnalyserButtons();

    void Follow();
    void FollowSwitches();    // in the headers of the panel's groups
    void FollowCurves();      // those that are in force, but hidden, colour their buttons
    void UpdateProcessing();  // a switch has changed
    void ChangeShape();       // the shape is drawn from now on, or no more if the user agrees
    void ShowEqualizer();
    void ShowThreshold();
    void ShowCurves();
    void CaptureThreshold();
    void ResetCurves();
    void ShowAdvancedSettings();

    QuellformAudioEffectPlugin& effect_;
    YPluginParameters* panel_;
    YControl& graphs_;
    YSplitter& splitter_;
    QuellformAudioEffectPlugin::CustomGraphEditor& analyser_;
    QuellformAudioEffectPlugin::ShapeEditor& shape_;
    std::array<bool, 3> shownSwitches_{};
    YEnvelope undrawnShape_;  // as it was before the pencil was switched on
    YCaptionButton* equalizer_;
    YCaptionButton* threshold_;
};
