#pragma once

#include "controls/YLayout.h"

// Stacks groups of parameters in columns from left to right. A group that may begin a column does so where it would
// otherwise make the present one higher than all before it. The last group of a column reaches down to the end, and all
// share the width that is left.
class YParameterColumns : public YLayout {
public:
    using YLayout::YLayout;

    void AddGroup(YControl& group, bool mayBeginColumn);
    void Remove(YControl& control) override;

    YRect Arrange(const YRect& area) override;
    void Measure(YLayoutNeeds& needs, YMeasure measure) override;
    YAxes GetAdaptFlags() const override { return {.x = true}; }

private:
    struct Column {
        std::vector<YControl*> groups;
        YSize size;
    };
    std::vector<Column> MakeColumns() const;

    std::vector<const YControl*> beginners_;  // those that may begin a column
};
