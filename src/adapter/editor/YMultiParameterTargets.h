#pragma once

#include "adapter/editor/YMultiParameterDraft.h"
#include "controls/YPanel.h"
#include "lists/YListBox.h"
#include "lists/YStringListBoxItem.h"

class YButton;
class YEditorWindow;
class YEnvelopeEditorControl;

// The parameters that a multiparameter moves: the list of them, and the range and curve of the selected one. It tells
// by onNotify that the draft has changed. GUI thread.
class YMultiParameterTargets : public YPanel {
public:
    YMultiParameterTargets(YControl* parent, YEditorWindow& window, const YAudioPlugin& plugin,
                           YMultiParameterDraft& draft);

    void Actualise() override;  // as the draft is now
    void ShowShape();           // that of the selected target, with no point selected

private:
    using Target = YMultiParameterParameter;
    using RangeColumn = YMultiParameter::RangeColumn;

    YControl& AddList();
    void AddDetails(YControl& area);
    void AddRange(YControl& page);
    void AddShape(YControl& page);
    YControl& AddPosition(YControl& page, const YString& name, const YString& label, const YString& help,
                          std::unique_ptr<YValue> value, RangeColumn column);
    YControl& AddCheckBox(YControl& page, const YString& name, const YString& text, const YString& help,
                          YValueRef<bool> value);

    void Add();
    void Delete();
    void ChooseParameter();
    void SelectTarget();
    void TakeShape();
    void ShowList();
    YString GetNameOf(const Target& target) const;

    YEditorWindow& window_;
    const YAudioPlugin& plugin_;
    YMultiParameterDraft& draft_;

    YListBoxT<YStringListBoxItem>* list_;
    YButton* parameter_;
    YControl* rangePage_;  // unless there are banks
    YControl* bankPage_;

    YControl* rangeMode_;
    YControl* value_;
    YControl* maxValue_;
    YControl* depth_;
    YControl* useFirstRange_;
    YControl* shapePanel_;
    YEnvelopeEditorControl* shapeEditor_;
    YEnvelope shape_;
    int shownShape_ = -1;  // the number of its target
};
