#pragma once

#include "controls/YStatic.h"

// A text of several lines. It wraps at the width that it gets.
class YStaticMultiLine : public YStatic {
public:
    YStaticMultiLine(YControl* parent, YString name, YContentDataRef content)
        : YStatic(parent, std::move(name), std::move(content), true) {
        placing.ratio = {100, 100};
    }
    YStaticMultiLine(YControl* parent, YString name, YString text, YTextFlags flags = YTextFlags::LeftTop)
        : YStaticMultiLine(parent, std::move(name), YContentDataRef::FromText(std::move(text), flags)) {}
};
