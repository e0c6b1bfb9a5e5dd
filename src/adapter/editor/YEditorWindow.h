#pragma once

#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"
#include "controls/YWindow.h"

class YControlValue;
class YScroller;

// A window that stays open beside the plug-in's editor. What it shows belongs to the sound, and others may change it
// at any time. GUI thread.
class YEditorWindow : public YWindow {
public:
    YEditorWindow(YControl& owner, YString name, const YString& caption,
                  YAudioEffectPluginToAudioPluginAdapter& plugin);

    void Open();                                 // beside the others, which go on
    void Follow();                               // with each tick of the editor
    std::vector<int> GetHeldParameters() const;  // as the host counts them

    // For those who fill it.
    void ShowValues();                              // of all its controls; those that a hand holds keep theirs
    void SendToHost(const YParameterInfo& record);  // if the host sees it
    void SendToHost(YControl& control, std::function<const YParameterInfo*()> getRecord);  // whenever it is changed
    // While the control is pressed, the host sees an edit of the record that getRecord answers; null: of none.
    void HoldWhilePressed(const YControlValue& control, std::function<const YParameterInfo*()> getRecord);

protected:
    YControl& GetPanels() const;        // holds what the window shows, and scrolls on a small screen
    virtual void ShowEverything() = 0;  // another state was loaded; no hand holds anything
    virtual void ShowMoved() {}         // the host or somebody else has moved parameters
    virtual void OnTick() {}
    void TellEditor();   // of an own change that it shows, too
    void ReportEdits();  // of all controls that are there now: what they show is stored with the project

    YAudioEffectPluginToAudioPluginAdapter& plugin_;

private:
    int FindHostParameter(const YParameterInfo& record) const;  // -1: the host doesn't see it
    void FitScreen();

    struct Holder {
        const YControlValue* control;
        std::function<const YParameterInfo*()> getRecord;
    };
    YScroller& frame_;
    YSize fittedPanels_;  // into the screen
    std::vector<Holder> holders_;
    uint32_t stateLoads_ = 0;
    uint32_t parameterChanges_ = 0;
};

// Puts a list of parameters at the left of a panel, and answers the place beside it for what belongs to the selected
// one. Both grow with the window.
YControl& YAddDetails(YControl& panel, YControl& list);
