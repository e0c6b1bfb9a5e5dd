/*
 * Stacks all its controls along one axis over the whole area and leaves nothing to a later layout.
 * Measuring takes the widest control across the axis and the length of the stack along it.
 */
#include "controls/YLayoutClient.h"

#include "controls/YControl.h"

YRect YLayoutClient::Arrange(const YRect& area) {
    const Needs needs = MeasureStack(axis_, YAlong(area, YOther(axis_)).Length(), YMeasure::Current);
    ArrangeStack(axis_, area, needs);
    return {};
}

void YLayoutClient::Measure(YLayoutNeeds& needs, YMeasure measure) {
    if (controls_.empty())
        return;
    const YAxis across = YOther(axis_);
    const int width = GetLargest(across, measure);
    const Needs stack = MeasureStack(axis_, width, measure);
    if (!stack.isEmpty) {
        const int fixed = stack.fixed + stack.plastic + stack.weightedPlastic;
        needs.used[across] += width + GetSpace();
        // With 100 required, a width of 30 and a space of 4, 66 remain for the others.
        needs.required[across] = std::max(0, needs.required[across] - width - GetSpace());
        needs.required[axis_] = std::max(needs.required[axis_], GetStackLength(axis_, fixed, stack.weights, measure));
    }
    needs.ClearSpares();
}

YAxes YLayoutClient::GetAdaptFlags() const { return GetWeightedAdaptFlags(); }
