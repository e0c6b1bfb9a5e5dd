/*
 * Keeps the list of controls that a layout places, together with the back pointer and the placed
 * flag in each control. Adding and removing change both sides at once, so a control is in one
 * layout at most. The destructor writes to the controls that are still listed, so these must be
 * alive then.
 */
#include "controls/YLayout.h"

#include "controls/YControl.h"
#include "style/YStyle.h"

YLayout::~YLayout() {
    while (!controls_.empty())
        RemoveControl(*controls_.back());
}

void YLayout::Add(YControl& control) {
    AddControl(control);
    control.placing.space = 0;
}

void YLayout::Remove(YControl& control) { RemoveControl(control); }

void YLayout::AddControl(YControl& control) {
    // The virtual Remove lets the former layout clear its own tables too, such as the cells of a
    // grid, before the control changes hands.
    if (control.layout_)
        control.layout_->Remove(control);
    if (defaultBorderX >= 0)
        control.placing.border.width = defaultBorderX;
    if (defaultBorderY >= 0)
        control.placing.border.height = defaultBorderY;
    control.layout_ = this;
    control.isPlaced_ = true;
    controls_.push_back(&control);
}

void YLayout::RemoveControl(YControl& control) {
    const auto place = std::ranges::find(controls_, &control);
    if (place == controls_.end())
        YRaise(u"Index out of range.");
    controls_.erase(place);
    control.layout_ = nullptr;
    control.isPlaced_ = false;
}

void YLayout::SetLength(YControl& control, YAxis axis, int length) { control.size_[axis] = length; }

int YLayout::GetStyleSpace() const { return owner_.GetStyle().GetMetric(YStdMetric::LayoutSpace) + extraSpace; }
int YLayout::GetSpace() const { return controls_.empty() ? 0 : GetStyleSpace(); }

void YLayout::LoadFromXml(const YXMLItem& item) {
    extraSpace = static_cast<int>(item.GetAttributeInt(u"layoutspace", extraSpace));
    defaultBorderX = static_cast<int>(item.GetAttributeInt(u"deflayoutborderx", defaultBorderX));
    defaultBorderY = static_cast<int>(item.GetAttributeInt(u"deflayoutbordery", defaultBorderY));
}
