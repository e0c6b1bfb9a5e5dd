#pragma once

#include "adapter/editor/YEditorWindow.h"
#include "adapter/editor/YMultiParameterDraft.h"

class YEdit;
class YLayoutGrid;
class YMultiParameterBanks;
class YMultiParameterTargets;

// The window in which a multiparameter is defined: its name and way of moving, the parameters that it moves, and its
// banks. GUI thread.
class YAudioEffectPluginToAudioPluginAdapter::MultiParameterEditor : public YEditorWindow {
public:
    MultiParameterEditor(YControl& owner, YAudioEffectPluginToAudioPluginAdapter& plugin, int index);

protected:
    void ShowEverything() override;
    void ShowMoved() override;
    void OnTick() override;

private:
    void AddClipboard();
    void AddGlobal();
    YEdit& AddEdit(YControl& panel, const YString& name, const YString& help, YString YMultiParameterSettings::*text);
    void AddRow(YControl& panel, const YString& label, const YString& help, YControl& control);
    void AddButtons(YLayoutGrid& grid);

    void Commit();  // what the user has changed in the draft
    void ShowMode();
    void StoreDefault();
    void EditInfo();
    void Paste();

    // What the plug-in's editor shows of the multiparameter.
    struct Face {
        YString name;
        YString group;
        YString info;
        YMultiParameterMode mode;
        YMultiParameterValueMode valueMode;
        double defaultValue;
        int bankCount;
        bool isUsed;
        YString value;
        bool operator==(const Face&) const = default;
    };
    Face GetFace() const;

    YMultiParameterDraft draft_;
    Face face_ = GetFace();
    YEdit* name_;
    YEdit* group_;
    YControl* switchTime_;
    YMultiParameterTargets* targets_;
    YMultiParameterBanks* banks_;
    std::pair<int, size_t> shown_;    // how many banks and targets
    std::unique_ptr<YControl> info_;  // the last dialog, also when it is closed
};
