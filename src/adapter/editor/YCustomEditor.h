#pragma once

#include "adapter/YArvenlabAudioEffectPlugin.h"
#include "adapter/editor/PluginParametersExt.h"
#include "plugin/editor/YEditor.h"

class YMultiParameterCell;
class YStateStrip;

// The editor that a musician sees: the effect's parameters and graphs, and around them what every effect has, from
// bypass to the eight states.
class YArvenlabAudioEffectPlugin::YCustomEditor : public YEditor {
public:
    explicit YCustomEditor(YAudioPlugin& plugin);

protected:
    void CreateContent() override;
    void ForgetContent() override;
    YSize GetStartSize() const override;
    void OnTick() override;
    std::vector<int> GetHeldParameters() const override;

private:
    void AddCaption();
    YCaptionButton& AddCaptionButton(const YString& name, YContentDataRef content, const YString& help,
                                     void (YCustomEditor::*onClick)());
    void AddParameters(YControl& frame);
    void AddMultiParameters(YControl& frame);

    void OnBypass();
    void OnPanic();
    void OnChannelMode();
    void OnSettings();

    void ShowChannelMode();
    void ShowMoved();  // by the host
    void ShowEverything();
    void EndDrags();

    YArvenlabAudioEffectPlugin& plugin_;
    YCaptionButton* channelMode_ = nullptr;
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
