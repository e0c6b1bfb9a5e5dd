#pragma once

#include "controls/YEdit.h"

// An edit for several lines, that takes its share of the height.
class YMultiLineEdit : public YEdit {
public:
    explicit YMultiLineEdit(YControl* parent, YString name = {}, YString text = {}, bool hasKeyboard = true)
        : YEdit(parent, std::move(name), std::move(text), hasKeyboard) {
        SetMultiLine(true);
        placing.ratio.height = 100;
    }
};
