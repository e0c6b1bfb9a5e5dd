/*
 * Sets up a label that is no tab stop and, unless it stretches, takes no share of spare width.
 */
#include "controls/YStatic.h"

YStatic::YStatic(YControl* parent, YString name, YContentDataRef content, bool stretches)
    : YControlContent(parent, std::move(name), std::move(content)) {
    SetControlType(YControlType::Static);
    options.tabStop = false;
    options.leavesFeedbackToParent = true;
    if (!stretches)
        placing.ratio.width = 0;
    ApplyStyleDefaultSize();
}
