#pragma once

#include "controls/YControlValue.h"

// A small field that shows the value and a bar behind it. It is pulled up and down; a value of few choices opens a menu
// instead, or goes on to the next choice at each click.
class YValueButton : public YControlValue {
public:
    YValueButton(YControl* parent, YString name, YHeldValue value = {});

    bool opensMenu;
    bool stepsByClick = false;  // forward by the left button, back by the right one

    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint point) const override;
    bool HasBuiltInHelp() const override { return true; }
    void WriteHelpInfo(YXMLItem& item) const override;

private:
    void Click(YModifiers modifiers);
};
