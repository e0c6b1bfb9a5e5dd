/*
 * Lines up controls along one axis and makes the band as thick as the largest of them.
 * MeasureStack adds up what the visible controls need and sets the length of the plastic ones, so
 * it has to run before ArrangeStack, which reads those lengths back. Arrange cuts the band off the
 * area and returns the rest for what comes next; Measure does the same sums on YLayoutNeeds
 * without placing anything.
 */
#include "controls/YLayoutSide.h"

#include "controls/YControl.h"

void YLayoutSideBase::LoadControlAttributes(YControl& control, const YXMLItem& item) {
    control.placing.space = static_cast<int>(item.GetAttributeInt(u"space", control.placing.space));
}

// A collapsed control keeps its place in a row: only its height is smaller.
bool YLayoutSideBase::IsWeighted(const YControl& control, YAxis axis) const {
    // A ratio of 0 means that the control keeps its own length.
    return control.placing.ratio[axis] != 0 && !(axis == YAxis::Y && control.IsCollapsed());
}

// Is 0 when nothing is visible, which Arrange and Measure take as having no band.
int YLayoutSideBase::GetLargest(YAxis axis, YMeasure measure) const {
    int largest = 0;
    for (const YControl* control : controls_)
        if (control->IsVisible())
            largest = std::max(largest, control->GetMeasuredSize(measure)[axis]);
    return largest;
}

// Not a mere query, although const: plastic controls are resized here, to the length that fits the
// given thickness less their border on both sides.
YLayoutSideBase::Needs YLayoutSideBase::MeasureStack(YAxis axis, int width, YMeasure measure) const {
    Needs needs;
    for (YControl* control : controls_) {
        if (!control->IsVisible())
            continue;
        const YPlacing& placing = control->placing;
        needs.isEmpty = false;
        // Counts a space behind every control, also the last. Three controls of 20 with a space of
        // 4 give 72, and GetStackLength takes one space off again: 68.
        needs.fixed += GetSpace() + placing.space;
        if (placing.isPlastic) {
            const int length = control->GetPlasticExtent(axis, width - 2 * placing.border[YOther(axis)]);
            SetLength(*control, axis, length);
            (placing.ratio[axis] ? needs.weightedPlastic : needs.plastic) += length;
            needs.weights += placing.ratio[axis];
        } else if (IsWeighted(*control, axis)) {
            needs.weights += placing.ratio[axis];
        } else {
            needs.fixed += control->GetMeasuredSize(measure)[axis];
        }
    }
    return needs;
}

// With ratios 1 and 3 and needs of 30 and 60, the weights are 4 and the candidates 4 * 30 / 1 =
// 120 and 4 * 60 / 3 = 80. The larger one counts: 120 shares out as 30 and 90, enough for both.
// IsWeighted also keeps a ratio of 0 out of the division.
int YLayoutSideBase::GetStackLength(YAxis axis, int fixed, int weights, YMeasure measure) const {
    int shared = 0;  // enough for each weighted control to get what it needs
    for (const YControl* control : controls_)
        if (weights > 0 && control->IsVisible() && !control->placing.isPlastic && IsWeighted(*control, axis))
            shared = std::max(shared, weights * control->GetMeasuredSize(measure)[axis] / control->placing.ratio[axis]);
    return std::max(0, fixed + shared - GetSpace());
}

void YLayoutSideBase::ArrangeStack(YAxis axis, const YRect& area, const Needs& needs) const {
    const int space = GetSpace();
    YSpan band = YAlong(area, axis);
    // The added space makes up for the one that MeasureStack counted behind the last control.
    int64_t free = std::max(0, band.Length() + space - needs.fixed - needs.plastic);
    int64_t weights = needs.weights;
    for (YControl* control : controls_) {
        if (!control->IsVisible())
            continue;
        int length = control->GetSize()[axis];
        if (IsWeighted(*control, axis)) {
            // Room and weights shrink with each share, so no pixel is lost to rounding: 100 among
            // three equal weights gives 33, 33 and 34.
            length = static_cast<int>(free * control->placing.ratio[axis] / weights);
            free -= length;
            weights -= control->placing.ratio[axis];
        }
        band.last = band.first + length - 1;
        control->PlaceInRect(YWithSpan(area, axis, band));
        band.first += length + control->placing.space + space;
    }
}

YAxes YLayoutSideBase::GetWeightedAdaptFlags() const {
    YAxes axes;
    for (const YControl* control : controls_)
        if (control->IsVisible())
            axes = axes | (control->GetAdaptFlags() &
                           YAxes{control->placing.ratio.width > 0, control->placing.ratio.height > 0});
    return axes;
}

// The only control of a band gives it its thickness.
void YLayoutSide::FitSinglePlasticControl(int length) {
    // Runs before GetLargest in both callers, so that the thickness is taken after the fit.
    if (controls_.size() != 1 || !controls_[0]->placing.isPlastic || !controls_[0]->IsVisible())
        return;
    YSize minimal = controls_[0]->GetMinimalSize();
    minimal[Across()] = controls_[0]->GetPlasticExtent(Across(), length);
    controls_[0]->SetMinimalSize(minimal);
}

YRect YLayoutSide::Arrange(const YRect& area) {
    const YAxis across = Across(), along = YOther(across);
    FitSinglePlasticControl(YAlong(area, along).Length());
    const int width = GetLargest(across, YMeasure::Current);
    const Needs needs = MeasureStack(along, width, YMeasure::Current);
    if (width <= 0)
        return area;

    // With a thickness of 30, a space of 4 and an area from 0 to 99, a top band covers 0 to 29 and
    // leaves 34 to 99; a bottom band covers 70 to 99 and leaves 0 to 65.
    YSpan band = YAlong(area, across), rest = band;
    if (IsAtStart()) {
        band.last = band.first + width - 1;
        rest.first += width + GetSpace();
    } else {
        band.first = band.last - width + 1;
        rest.last -= width + GetSpace();
    }
    ArrangeStack(along, YWithSpan(area, across, band), needs);
    return YWithSpan(area, across, rest);
}

void YLayoutSide::Measure(YLayoutNeeds& needs, YMeasure measure) {
    const YAxis across = Across(), along = YOther(across);
    if (measure == YMeasure::Minimal) {
        const YSize client = GetOwner().placing.minimalClientSize;
        // There is no arranged area to go by here, so the smallest client size, scaled, gives the
        // length.
        FitSinglePlasticControl(along == YAxis::X ? GetOwner().ScaleX(client.width) : GetOwner().ScaleY(client.height));
    }
    // The band will be as thick as its controls are, which may be more than they need.
    const int width = std::max(GetLargest(across, measure), GetLargest(across, YMeasure::Current));
    const Needs stack = MeasureStack(along, width, measure);
    if (width <= 0)
        return;

    const int space = GetSpace();
    needs.used[across] += width + space;
    needs.required[across] -= width + space;
    // If 32 were required and the band takes 30 and a space of 4, the rest is -2 and 2 of the
    // space are spare. With 50 required, 16 remain and nothing is spare.
    const int spare = std::min(std::max(-needs.required[across], 0), space);  // below 0 where controls overlap
    if (across == YAxis::X)
        needs.spareTop = needs.spareBottom = 0;
    else
        needs.spareLeft = needs.spareRight = 0;
    (side_ == YSide::Left    ? needs.spareLeft
     : side_ == YSide::Top   ? needs.spareTop
     : side_ == YSide::Right ? needs.spareRight
                             : needs.spareBottom) = spare;
    needs.required[across] = std::max(0, needs.required[across]);
    needs.required[along] =
        std::max(needs.required[along], GetStackLength(along, stack.fixed + stack.plastic, stack.weights, measure));
}

// A column passes on only the wish for height and a row only that for width, as the thickness
// comes from the controls.
YAxes YLayoutSide::GetAdaptFlags() const {
    return GetWeightedAdaptFlags() & (Across() == YAxis::X ? YAxes{false, true} : YAxes{true, false});
}
