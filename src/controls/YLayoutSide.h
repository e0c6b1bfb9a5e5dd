#pragma once

#include "controls/YLayout.h"

// Stacks controls in a row or a column. Those with a weight share the room that the others leave.
class YLayoutSideBase : public YLayout {
public:
    using YLayout::YLayout;
    void LoadControlAttributes(YControl& control, const YXMLItem& item) override;

protected:
    // What the visible controls need along an axis.
    struct Needs {
        int fixed = 0;  // own lengths and spaces
        int weights = 0;
        int plastic = 0;          // lengths of plastic controls without weight
        int weightedPlastic = 0;  // and of those with one
        bool isEmpty = true;
    };
    int GetLargest(YAxis axis, YMeasure measure) const;
    // Plastic controls take the length that they need when the stack is so wide.
    Needs MeasureStack(YAxis axis, int width, YMeasure measure) const;
    int GetStackLength(YAxis axis, int fixed, int weights, YMeasure measure) const;
    bool IsWeighted(const YControl& control, YAxis axis) const;
    YAxes GetWeightedAdaptFlags() const;
    void ArrangeStack(YAxis axis, const YRect& area, const Needs& needs) const;
};

enum class YSide { Left, Top, Right, Bottom };

// A column at the left or right edge, or a row at the top or bottom.
class YLayoutSide : public YLayoutSideBase {
public:
    YLayoutSide(YControl& owner, YSide side) : YLayoutSideBase(owner), side_(side) {}
    YRect Arrange(const YRect& area) override;
    void Measure(YLayoutNeeds& needs, YMeasure measure) override;
    YAxes GetAdaptFlags() const override;

private:
    bool IsAtStart() const { return side_ == YSide::Left || side_ == YSide::Top; }
    YAxis Across() const { return side_ == YSide::Left || side_ == YSide::Right ? YAxis::X : YAxis::Y; }
    void FitSinglePlasticControl(int length);

    YSide side_;
};

struct YLayoutLeft : YLayoutSide {
    explicit YLayoutLeft(YControl& owner) : YLayoutSide(owner, YSide::Left) {}
};
struct YLayoutTop : YLayoutSide {
    explicit YLayoutTop(YControl& owner) : YLayoutSide(owner, YSide::Top) {}
};
struct YLayoutRight : YLayoutSide {
    explicit YLayoutRight(YControl& owner) : YLayoutSide(owner, YSide::Right) {}
};
struct YLayoutBottom : YLayoutSide {
    explicit YLayoutBottom(YControl& owner) : YLayoutSide(owner, YSide::Bottom) {}
};
