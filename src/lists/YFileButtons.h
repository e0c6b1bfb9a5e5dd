#pragma once

#include <functional>

#include "core/YString.h"

class YControl;
class YLayout;

// A row of buttons at the bottom of a list or tree of the file browser, below its scroll bar. The last row made is the
// lowest. A caller may give another layout for them; compact ones have no background.
class YFileButtons {
public:
    explicit YFileButtons(YControl& owner, YLayout* row = nullptr, bool areCompact = false);
    void Add(const YString& name, const YString& text, std::function<void()> act);

private:
    YControl& owner_;
    YLayout& row_;
    bool areCompact_;
};
