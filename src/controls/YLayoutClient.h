/*
 * Declares the stack that ends a chain of layouts, and two variants that only fix its axis. The
 * axis is chosen at construction and steers measuring and arranging alike.
 */
#pragma once

#include "controls/YLayoutSide.h"

// One row or column that fills all that is left.
class YLayoutClient : public YLayoutSideBase {
public:
    YLayoutClient(YControl& owner, YAxis axis) : YLayoutSideBase(owner), axis_(axis) {}
    YRect Arrange(const YRect& area) override;
    void Measure(YLayoutNeeds& needs, YMeasure measure) override;
    YAxes GetAdaptFlags() const override;

private:
    YAxis axis_;
};

struct YLayoutHorizontal : YLayoutClient {
    explicit YLayoutHorizontal(YControl& owner) : YLayoutClient(owner, YAxis::X) {}
};
struct YLayoutVertical : YLayoutClient {
    explicit YLayoutVertical(YControl& owner) : YLayoutClient(owner, YAxis::Y) {}
};
