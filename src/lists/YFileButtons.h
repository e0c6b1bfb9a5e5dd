#pragma once

#include <functional>

#include "core/YString.h"

class YControl;
class YLayout;

// A row of buttons at the bottom of a list or tree of the file browser, below its scroll bar. The last row made is the
// lowest.
class YFileButtons {
public:
    explicit YFileButtons(YControl& owner);
    void Add(const YString& name, const YString& text, std::function<void()> act);

private:
    YControl& owner_;
    YLayout& row_;
};
