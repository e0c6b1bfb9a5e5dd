#pragma once

#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"
#include "controls/YPanel.h"

class YButton;
class YMultiParameterControl;

// One multiparameter in the editor's panel: its name, which opens its window, a menu, and below them
// what moves it. GUI thread.
class YMultiParameterCell : public YPanel {
public:
    YMultiParameterCell(YControl* parent, YAudioEffectPluginToAudioPluginAdapter& plugin, int index);

    void Actualise() override;  // as the multiparameter is now
    YMultiParameterControl& GetControl() const { return *control_; }
    bool EndLearning();  // false when it doesn't learn

    bool ProcessSystemEvent(const YSystemEvent& event) override;

private:
    YMultiParameter& GetMultiParameter() const { return plugin_.multiParameters[index_]; }
    void OpenWindow();
    void OpenMenu();
    void Execute(int command);
    void AttachController();

    YAudioEffectPluginToAudioPluginAdapter& plugin_;
    int index_;
    YButton* name_;
    YMultiParameterControl* control_;
};
