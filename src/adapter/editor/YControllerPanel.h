#pragma once

#include <bitset>

#include "adapter/YMIDIControllers.h"
#include "adapter/editor/YControllerListBoxItem.h"
#include "controls/YPanel.h"
#include "lists/YListBox.h"

class YButton;
class YEditorWindow;

// One kind of MIDI controllers: the list of all, and beside it what the selected one hears and moves. GUI thread.
class YControllerPanel : public YPanel {
public:
    // What controllers and note controllers have in common.
    struct Record {
        YParameterInfo* enabled;
        YParameterInfo* value;
        YParameterInfo* maxValue;
        YRelaxed<int>* channel;
        YRelaxed<int>* number;  // of the source or the note
        YRelaxed<int>* target;
        YString* targetName;  // guarded by the state lock
    };
    struct Texts {
        std::u16string_view name;
        std::u16string_view caption;
        std::u16string_view listName;
        YString help;
    };

    YControllerPanel(YControl* parent, const Texts& texts, YEditorWindow& window,
                     YAudioEffectPluginToAudioPluginAdapter& plugin, std::vector<Record> records, YRelaxed<bool>& isOn);

    int GetSelected() const { return list_->GetSelected(); }
    void Select(int index, bool learns);
    void Learn(YMIDIControllers::LastPlayed::Message message);  // for all that are learning
    void EndLearning();

    // Where the rest of the selected record is shown. Rows have two labelled controls.
    YControl& GetSource() const { return *source_; }
    YControl& GetValues() const { return *values_; }
    // A position that the target shows as its own value.
    YControl& AddPosition(std::u16string_view name, std::u16string_view label, const YString& help,
                          YParameterInfo* Record::*position);

    void Actualise() override;                          // as the records are now
    void ShowSwitches() const { list_->Invalidate(); }  // the host may move them

private:
    Record& GetRecord() { return records_[list_->GetSelected()]; }
    void AddList(const YString& name);
    void AddDetails(YControl& area);
    void SelectRow();
    void ChooseTarget();
    void ShowNames();

    YEditorWindow& window_;
    YAudioEffectPluginToAudioPluginAdapter& plugin_;
    std::vector<Record> records_;
    YRelaxed<bool>& isOn_;
    std::bitset<YMIDIControllers::kCount> learns_;
    std::bitset<YMIDIControllers::kCount> isTaught_;  // these learn on only until another row is selected

    YListBoxT<YControllerListBoxItem>* list_;
    YButton* target_;
    YControl* source_;
    YControl* values_;
};
