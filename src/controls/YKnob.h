#pragma once

#include "controls/YRotator.h"

// A small dial with a label and the value at its right. A click on these lets the user type the value.
class YKnob : public YRotator {
public:
    YKnob(YControl* parent, YString name, YHeldValue value = {});

    void SetLabel(YContentDataRef label) { Change(label_, std::move(label)); }

    YSize MeasureContent() override;
    YAxes GetAdaptFlags() const override { return {.x = true}; }
    void Paint(YDrawer& drawer) override;

protected:
    bool IsTypingPlace(YPoint point, YModifiers modifiers) const override;

private:
    YContentDataRef GetShownLabel() const;

    YContentDataRef label_;
};
