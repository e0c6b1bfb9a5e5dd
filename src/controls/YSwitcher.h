#pragma once

#include "controls/YControlValue.h"

// A value of few choices with two buttons that step through them; a click on the value shows them all.
class YSwitcher : public YControlValue {
public:
    YSwitcher(YControl* parent, YString name, YHeldValue value = {});

    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint point) const override;
    bool HasBuiltInHelp() const override { return true; }
    void WriteHelpInfo(YXMLItem& item) const override;

private:
    void AddStepButton(YString name, YStdIcon icon, int direction);
};
