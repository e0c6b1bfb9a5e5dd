#pragma once

#include "controls/YControlValue.h"

// A dial that is turned by pulling it up and down; its value stands below it.
class YRotator : public YControlValue {
public:
    YRotator(YControl* parent, YString name, YHeldValue value = {});

    YAxes GetAdaptFlags() const override { return YControl::GetAdaptFlags(); }
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint point) const override;
    bool HasBuiltInHelp() const override { return true; }
    void WriteHelpInfo(YXMLItem& item) const override;

protected:
    // Whether a click there lets the user type the value.
    virtual bool IsTypingPlace(YPoint, YModifiers modifiers) const { return IsTypingClick(modifiers); }
};
