#pragma once

#include <vector>

#include "core/YRelaxed.h"
#include "io/YXMLArchive.h"

class YAudioEffectPluginToAudioPluginAdapter;

// Presets for people who only want to play. If the user has a file of them, the editor shows a simple view: one of
// them is chosen, and the multiparameters with names are all that can be changed. GUI thread.
class YActivePresets {
public:
    explicit YActivePresets(YAudioEffectPluginToAudioPluginAdapter& plugin) : plugin_(plugin) {}

    void Start(bool applyFirst);  // at the end of the plug-in object's making

    int GetCount() const { return static_cast<int>(presets_.size()); }
    const YString& GetName(int index) const { return presets_[index].name; }
    void Choose(int index);                // applies it and ends editing, unless it is damaged
    void Serialize(YXMLArchive& archive);  // loading comes with all locks held

    YRelaxed<int> current = 0;        // also beyond the presets, when a project comes from another computer
    YRelaxed<bool> isEdited = false;  // the whole editor is shown in place of the simple view

private:
    struct Preset {
        YString name;
        YXMLItem content;
    };
    void ReadFile();

    YAudioEffectPluginToAudioPluginAdapter& plugin_;
    std::vector<Preset> presets_;
};
