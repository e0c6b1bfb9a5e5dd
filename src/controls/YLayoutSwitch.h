#pragma once

#include "controls/YLayout.h"

// Several controls for one place, of which the first visible one is shown. It is as large as the largest.
class YLayoutSwitch : public YLayout {
public:
    using YLayout::YLayout;
    void ShowOnly(YControl* control, bool relayout = true);  // null hides all
    YRect Arrange(const YRect& area) override;
    void Measure(YLayoutNeeds& needs, YMeasure measure) override;
    YAxes GetAdaptFlags() const override;
};
