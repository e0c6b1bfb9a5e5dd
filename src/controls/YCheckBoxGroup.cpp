/*
 * Keeps at most one of several check boxes on. Group and box point at each other, so whichever
 * ends first removes itself from the other.
 */
#include "controls/YCheckBoxGroup.h"

#include "controls/YCheckBox.h"

YCheckBoxGroup::~YCheckBoxGroup() {
    for (YCheckBox* box : boxes_)
        box->group_ = nullptr;
}

void YCheckBoxGroup::Add(YCheckBox& box) {
    if (box.group_)
        box.group_->Remove(box);
    // The box isn't in the list at this point, even if it was a member before, so GetSelected
    // speaks of the others. The one already on wins.
    if (GetSelected())
        box.Store(YCheckBoxState::Off);
    boxes_.push_back(&box);
    box.group_ = this;
    box.Invalidate();
}

void YCheckBoxGroup::Remove(YCheckBox& box) {
    std::erase(boxes_, &box);
    box.group_ = nullptr;
}

void YCheckBoxGroup::Select(YCheckBox& box) {
    for (YCheckBox* member : boxes_) {
        member->Store(member == &box ? YCheckBoxState::On : YCheckBoxState::Off);
        member->Invalidate();  // members may share a setting, which the first one changes for all
    }
}

YCheckBox* YCheckBoxGroup::GetSelected() const {
    const auto found = std::ranges::find_if(boxes_, &YCheckBox::IsOn);
    return found == boxes_.end() ? nullptr : *found;
}
