/*
 * Lets several controls share one place. ShowOnly changes which of them is visible, Arrange places
 * the first visible one, and Measure counts the hidden ones too, so that switching doesn't change
 * the room that is asked for.
 */
#include "controls/YLayoutSwitch.h"

#include "controls/YControl.h"
#include "controls/YWindowRecord.h"

// A control that isn't in this layout hides all, just as null does.
void YLayoutSwitch::ShowOnly(YControl* shown, bool relayout) {
    if (controls_.empty())
        return;
    YControl& parent = GetOwner();
    const YWindowWriter lock(parent);
    {
        // One layout for all the changes.
        struct Pause {
            // Has to stand before wasReady, which is initialized through it. The destructor puts
            // the old state back before RequestLayout is called, also when SetVisible throws.
            bool& isReady;
            bool wasReady = std::exchange(isReady, false);
            ~Pause() { isReady = wasReady; }
        } pause{parent.GetWindowRecord().isReady};
        for (YControl* control : controls_)
            control->SetVisible(control == shown);
    }
    if (relayout)
        parent.RequestLayout();
}

// An axis with a ratio is filled; otherwise the control keeps its size at the start. With a width
// of 50, a space of 4 and an area from 0 to 199, the cell is 0 to 49 and the rest 54 to 199. With
// a ratio on both axes nothing is left.
YRect YLayoutSwitch::Arrange(const YRect& area) {
    const auto shown = std::ranges::find_if(controls_, &YControl::IsVisible);
    if (shown == controls_.end())
        return area;
    YControl& control = **shown;
    const YSize ratio = control.placing.ratio;
    YRect cell = area, rest = area;
    for (const YAxis axis : {YAxis::X, YAxis::Y}) {
        if (ratio[axis])
            continue;
        const YSpan span = YAlong(area, axis);
        const int end = span.first + control.GetSize()[axis];
        cell = YWithSpan(cell, axis, {span.first, std::min(span.last, end - 1)});
        rest = YWithSpan(rest, axis, {std::min(span.last, end + GetSpace()), span.last});
    }
    control.PlaceInRect(cell);
    return ratio.width > 0 && ratio.height > 0 ? YRect{} : rest;
}

void YLayoutSwitch::Measure(YLayoutNeeds& needs, YMeasure measure) {
    YSize largest;
    for (const YControl* control : controls_)
        largest.height = std::max(largest.height, control->GetMeasuredSize(measure).height);
    // A second pass, because the width of a plastic control depends on the largest height of all.
    for (YControl* control : controls_)
        largest.width =
            std::max(largest.width, control->placing.isPlastic ? control->GetPlasticExtent(YAxis::X, largest.height)
                                                               : control->GetMeasuredSize(measure).width);
    needs.required = needs.required.Raised(largest);
    needs.ClearSpares();
}

YAxes YLayoutSwitch::GetAdaptFlags() const {
    YAxes axes;
    for (const YControl* control : controls_)
        axes = axes | control->GetAdaptFlags();
    return axes;
}
