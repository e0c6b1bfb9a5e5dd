#pragma once

#include "controls/YControlValue.h"

// A slider. With a second value it shows a range: the left button moves its lower end, the right one the upper end.
class YTracker : public YControlValue {
public:
    YTracker(YControl* parent, YString name, YHeldValue value = {}, YHeldValue maximum = {});

    void ShowValueButton(bool show) { Change(showsValueButton_, show); }  // where the style has one

    YControlLook GetLook() const override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint point) const override;
    bool HasBuiltInHelp() const override { return true; }
    void WriteHelpInfo(YXMLItem& item) const override;

private:
    void StartDragAt(const YSystemEvent& press, End end);
    double GetPositionAt(const YSystemEvent& event) const;
    bool IsTypingPlace(YPoint point, YModifiers modifiers) const;

    bool showsValueButton_ = true;
};
