#pragma once

#include "lists/YListRow.h"
#include "plugin/YParameterInfo.h"

// One controller in the MIDI settings. Its check mark is whether the record is on; there is no other copy of it, so
// that no saved state of a window can switch controllers off.
class YControllerListBoxItem : public YListRow {
public:
    explicit YControllerListBoxItem(YParameterInfo& enabled) : enabled_(enabled) {}

    YString text;  // of its target; several rows may have the same

    YContentDataRef GetContent(const YControl&, bool) const override { return YContentDataRef::FromText(text); }
    YString GetShownText() const override { return text; }
    YCheckBoxState GetCheck() const override { return enabled_.IsOn() ? YCheckBoxState::On : YCheckBoxState::Off; }
    void SetCheck(YCheckBoxState state) override { enabled_.SetValue(state == YCheckBoxState::Off ? 0 : 1); }
    void ClearState() override { isSelected = false; }

private:
    YParameterInfo& enabled_;
};
