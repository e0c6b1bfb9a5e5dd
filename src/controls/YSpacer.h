#pragma once

#include "controls/YControl.h"

// Keeps room free in a layout; the size is scaled.
class YSpacer : public YControl {
public:
    YSpacer(YControl* parent, YString name, YSize size);
};
