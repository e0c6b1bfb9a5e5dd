#pragma once

#include "controls/YControlValue.h"
#include "plugin/YEditorMode.h"
#include "plugin/YParameterInfo.h"

class YCaptionButton;

// The name of a parameter. Those that matter most are bold, the others a little darker.
YContentDataRef YMakeParameterName(const YParameterInfo& record, YContentDataRef name);

// What shows one record: a control in a group, a group itself, or a switch in the caption bar of a group.
class YParameterRow {
public:
    // Adds the control that fits the record's kind and the mode. It writes straight into the record, and its onNotify
    // tells when the user has changed that.
    static YParameterRow Make(YControl& group, YParameterInfo& record, YEditorMode mode);
    static YParameterRow MakeGroup(YControl& parent, const YString& name, YParameterInfo& record);
    static YParameterRow MakeCaptionButton(YControl& group, YParameterInfo& record);
    bool NeedsLabel() const;
    bool IsGroup() const { return record_->kind == YParameterInfo::Kind::Group; }

    YControl& GetControl() const { return *control_; }            // of a switch in a caption bar the group
    YCaptionButton* GetCaptionButton() const { return button_; }  // its switch, or that of a group; may be null

    void TakeEdit();   // a text that was typed into the record
    void Actualise();  // value and state as the record has them now
    bool IsHeld() const { return value_ && value_->IsPressed(); }
    void EndDrag();

private:
    YParameterRow(YControl& control, YParameterInfo& record);

    YParameterInfo* record_;
    YControl* control_;
    YControlValue* value_;  // the same control if it shows a value, else null
    YCaptionButton* button_ = nullptr;
};
