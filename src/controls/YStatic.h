#pragma once

#include "controls/YControlContent.h"

// A label.
class YStatic : public YControlContent {
public:
    // One that stretches takes a share of the width that is left beside it.
    YStatic(YControl* parent, YString name, YContentDataRef content, bool stretches = false);
};
