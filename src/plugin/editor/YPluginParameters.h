#pragma once

#include "controls/YPanel.h"
#include "plugin/YEditorMode.h"
#include "plugin/YPlugin.h"

class YParameterPage;

// The user has changed a parameter. The sender is the panel.
struct YOnPluginParameterChangeParams : YOnNotifyParams {
    YControl* control = nullptr;  // that the user moved; null when it is none of the panel's
    int index = 0;                // of the record
};

// Shows the parameters of an effect, in groups with a caption bar, and beside them whatever the effect's own editor
// draws. Rows write straight into the effect's records. Indexes are places in the effect's list of records, also those
// without a row. GUI thread.
class YPluginParameters : public YPanel {
public:
    explicit YPluginParameters(YControl* parent, YString name = {}, bool isFramed = false, bool isScrollable = false);
    ~YPluginParameters() override;

    // Builds the rows, then the effect's own editor; null ends both. The effect outlives the panel or is taken out
    // before. Nothing is built anew for the effect and the mode that are shown already.
    void UpdateControls(YPlugin* effect, YEditorMode mode = YEditorMode::Sliders);
    YPlugin* GetEffect() const { return effect_; }

    // For the effect's own editor, which may add buttons to the caption bars (YControl::AddCaptionButton).
    YControl* GetGroup(int index) const;    // with its caption bar; null when it has no row
    YControl* GetControl(int index) const;  // that shows the value; null for groups and what has no row
    YControl* GetUserArea();                // beside the rows, for controls of its own; null when it has no place

    // Something else than a row changed the record for the user, such as a threshold line in a graph: the row shows
    // it, the effect hears of it and OnParameterChanged follows. An own control of that kind also says when a hand
    // drags it, so that the host gets one edit for the whole drag.
    void ChangeByUser(int index);
    void AddHolder(int index, std::function<bool()> isHeld);

    // The editor's timer asks which records a hand holds right now, in a row or elsewhere.
    std::vector<int> GetHeldParameters() const;

    // What the host or the effect changed is shown anew, and nobody is told. Rows that are held stay as they are.
    void UpdateParameterControl(int index);
    void Actualise() override;  // all rows, and which of them are enabled
    void EndDrags();            // before a state is loaded: nothing of the old gesture is written

    // Posted after each change by the user, once the effect has heard of it.
    YEvent<YOnPluginParameterChangeParams> onParameterChange;

    // The user has changed this record and the effect knows: here its automation is sent to the host.
    virtual void OnParameterChanged(int) {}

private:
    void Detach();
    void Build();
    YControl& AddArea(const YPluginDescription& description);
    void AddPlaces(YControl& area, YEffectEditorPlace place);
    void AddAdvancedButton();
    void ShowAdvanced();
    void ListenTo(YParameterPage& page);
    void OnParameterControl(int index, YControl* control);
    std::vector<YParameterPage*> GetPages() const;
    bool IsHeld(int index) const;

    struct Holder {
        int index;
        std::function<bool()> isHeld;
    };

    bool isScrollable_;
    YPlugin* effect_ = nullptr;
    YEditorMode mode_ = YEditorMode::Sliders;
    YControl* groups_ = nullptr;  // where the rows stand
    YControl* graphs_ = nullptr;  // where the effect's own editor does
    YControl* userArea_ = nullptr;
    std::unique_ptr<YParameterPage> page_;
    std::unique_ptr<YControl> advancedWindow_;
    std::unique_ptr<YParameterPage> advancedPage_;  // ends before its window
    std::vector<Holder> holders_;
};
