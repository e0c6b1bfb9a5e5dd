#include "controls/YPanel.h"

YPanel::YPanel(YControl* parent, YString name, bool isFramed) : YControl(parent, std::move(name)) {
    SetControlType(isFramed ? YControlType::Panel : YControlType::Empty);
    options.tabStop = false;
    options.leavesFeedbackToParent = true;
    ApplyStyleDefaultSize();
}
