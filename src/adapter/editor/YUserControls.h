#pragma once

#include <map>

#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"
#include "controls/YPanel.h"

class YMultiParameterControl;

// The multiparameters that have a name, as knobs and switches in their groups. Those whose name begins with "*" are
// for the whole editor only. GUI thread.
class YUserControls : public YContainer {
public:
    YUserControls(YControl* parent, YAudioEffectPluginToAudioPluginAdapter& plugin);

    void Actualise() override;                            // anew when names, groups or kinds have changed
    YMultiParameterControl* GetControl(int index) const;  // of that multiparameter; null when it has none here

private:
    // What is seen of a multiparameter beside its value.
    struct Face {
        int index;
        YString name;
        YString group;
        YString info;
        bool isSwitch;
        bool operator==(const Face&) const = default;
    };
    std::vector<Face> GetNamed() const;
    void Build();
    void ShowNothing();
    void AddControl(YLayout& group, const Face& face);

    YAudioEffectPluginToAudioPluginAdapter& plugin_;
    std::optional<std::vector<Face>> shown_;
    std::map<int, YMultiParameterControl*> controls_;
};
