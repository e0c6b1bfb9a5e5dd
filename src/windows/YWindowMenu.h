#pragma once

#include "controls/YWindow.h"

// The base of windows that behave like menus: without caption, as small as their content, and closed as soon as the
// user turns elsewhere. Shown by ShowModal or ShowModeless.
class YWindowMenu : public YWindow {
public:
    explicit YWindowMenu(YString name);
};
