#pragma once

#include "controls/YControl.h"
#include "graphs/editor/YAxisRenderer.h"

// The scale beside a meter: horizontal when it is wider than high.
class YStaticAxis : public YControl {
public:
    YStaticAxis(YControl* parent, YString name, const YAxisRenderer* renderer = nullptr);  // which outlives it

    void SetRenderer(const YAxisRenderer* renderer) { Change(renderer_, renderer); }
    YAxisStyle axisStyle;

    void Paint(YDrawer& drawer) override;

private:
    const YAxisRenderer* renderer_;
};
