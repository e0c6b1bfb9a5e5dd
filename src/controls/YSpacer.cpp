/*
 * Makes an empty control that asks for its minimal size, takes no share of spare room and is no
 * tab stop.
 */
#include "controls/YSpacer.h"

YSpacer::YSpacer(YControl* parent, YString name, YSize size) : YControl(parent, std::move(name)) {
    SetControlType(YControlType::Empty);
    options.tabStop = false;
    placing.minimalClientSize = size;
    placing.ratio = {0, 0};
}
