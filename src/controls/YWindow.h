#pragma once

#include "controls/YControl.h"

// A window of its own, hidden until it is shown. Whoever makes it keeps it for as long as it is open.
class YWindow : public YControl {
public:
    YWindow(YControl* owner, YString name, const YString& caption);
};
