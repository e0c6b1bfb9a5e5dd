#pragma once

#include "controls/YControl.h"

// Groups other controls, in a frame or without any background.
class YPanel : public YControl {
public:
    explicit YPanel(YControl* parent, YString name = {}, bool isFramed = true);
};

class YContainer : public YPanel {
public:
    explicit YContainer(YControl* parent, YString name = {}) : YPanel(parent, std::move(name), false) {}
};
