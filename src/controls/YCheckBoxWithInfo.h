#pragma once

#include "controls/YCheckBox.h"

// A check box with a bold title and an explanation below it. Both are mark-up.
class YCheckBoxWithInfo : public YCheckBox {
public:
    YCheckBoxWithInfo(YControl* parent, YString name, const YString& title, const YString& info,
                      const YValueRef<YCheckBoxState>& state = {});
};
