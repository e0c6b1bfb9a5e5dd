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

    void Build();                                         // anew, after names or groups may have changed
    YMultiParameterControl* GetControl(int index) const;  // of that multiparameter; null when it has none here

private:
    struct Entry {
        int index;
        YMultiParameterSettings settings;
    };
    std::vector<Entry> GetNamed() const;
    void ShowNothing();
    void AddControl(YControl& group, const Entry& entry);

    YAudioEffectPluginToAudioPluginAdapter& plugin_;
    std::map<int, YMultiParameterControl*> controls_;
};
