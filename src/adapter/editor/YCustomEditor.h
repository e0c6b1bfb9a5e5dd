#pragma once

#include "adapter/YArvenlabAudioEffectPlugin.h"
#include "adapter/editor/PluginParametersExt.h"
#include "plugin/editor/YEditor.h"

class YActivePresetsView;
class YMultiParameterCell;
class YMultiParameterControl;
class YScroller;
class YStateStrip;

// The editor that a musician sees: the effect's parameters and graphs, and around them what every effect has, from
// bypass to the eight states.
class YArvenlabAudioEffectPlugin::YCustomEditor : public YEditor {
public:
    explicit YCustomEditor(YAudioPlugin& plugin);
    ~YCustomEditor() override;

protected:
    void CreateContent() override;
    void ForgetContent() override;
    YSize GetStartSize() const override;
    void FitInto(YSize room) override;
    void OnTick() override;
    std::vector<int> GetHeldParameters() const override;

private:
    void AddCaption();
    YCaptionButton& AddCaptionButton(const YString& name, YContentDataRef content, const YString& help,
                                     void (YCustomEditor::*onClick)());
    void AddSimpleView();
    void AddParameters();
    void AddMultiParameters();

    void OnEdit();
    void OnBypass();
    void OnPanic();
    void OnChannelMode();
    void OnSettings();

    void SwitchView();  // to the simple one, or to the whole editor

    void ShowChannelMode();
    void ShowMoved();  // by the host
    void ShowEverything();
    void EndDrags();
    std::vector<YMultiParameterControl*> GetControls(int multiParameter) const;

    YArvenlabAudioEffectPlugin& plugin_;
    YCaptionButton* channelMode_ = nullptr;
    YScroller* frame_ = nullptr;                // around everything that the simple view leaves out
    YActivePresetsView* simpleView_ = nullptr;  // null without active presets
    PluginParametersExt* parameters_ = nullptr;
    std::array<YMultiParameterCell*, YMultiParameters::kCount> multiParameters_{};
    YStateStrip* states_ = nullptr;

    // What the tick has seen.
    uint32_t stateLoads_ = 0;
    uint32_t parameterChanges_ = 0;
    uint32_t effectChanges_ = 0;
    YChannelMode shownChannelMode_ = YChannelMode::LeftRight;
    bool shownBypass_ = false;
};
