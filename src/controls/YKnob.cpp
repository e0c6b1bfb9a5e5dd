/*
 * Measures and paints a rotary control with two lines of text, and decides where a click starts
 * typing. Measuring and painting take the label from the same helper, so the bold font that it may
 * set is also counted in the size.
 */
#include "controls/YKnob.h"

#include "controls/YRenderer.h"
#include "style/YStyle.h"

YKnob::YKnob(YControl* parent, YString name, YHeldValue value) : YRotator(parent, std::move(name), std::move(value)) {
    SetControlType(YControlType::Knob);
    placing.ratio = {100, 0};
    ApplyStyleDefaultSize();
}

// The label stands out against the value.
YContentDataRef YKnob::GetShownLabel() const {
    YContentDataRef label = label_;
    if (!label->font && GetFont() == YStdFont::Normal)
        label.Edit().font = YStdFont::Bold;
    return label;
}

YSize YKnob::MeasureContent() {
    const YSize value = YControlValue::MeasureContent();
    const auto drawer = GetStyle().GetRenderer().LendDrawer(*this);
    return value.Raised(GetShownLabel()->GetNaturalSize(*drawer));
}

void YKnob::Paint(YDrawer& drawer) {
    const YRect rect = GetContentRect();
    const int middle = (rect.top + rect.bottom) / 2;
    GetShownLabel()->Paint(drawer, {rect.left, rect.top, rect.right, middle});
    YContentDataRef value = GetContent();
    value.Edit().textFlags = YContentDataRef::kLine;  // below the start of the label
    value->Paint(drawer, {rect.left, middle + 1, rect.right, rect.bottom});
}

// The dial is as wide as the control is high.
bool YKnob::IsTypingPlace(YPoint point, YModifiers modifiers) const {
    // At a height of 40 the text begins at x = 41. Shift makes every other point count too, but
    // without allowsTyping none does.
    const bool isOnText = point.x > GetSize().height && GetRect().Contains(point);
    return allowsTyping && (isOnText || modifiers.Shift());
}
