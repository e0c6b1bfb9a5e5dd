#pragma once

#include "controls/YControl.h"
#include "controls/YHeldValue.h"

class YControlValue;

// Groups other controls, in a frame or without any background.
class YPanel : public YControl {
public:
    explicit YPanel(YControl* parent, YString name = {}, bool isFramed = true);
};

class YContainer : public YPanel {
public:
    explicit YContainer(YControl* parent, YString name = {}) : YPanel(parent, std::move(name), false) {}
};

// Adds a control for a value to the last layout of the parent, which is a grid of two columns when there was none, with
// its label before it. A knob shows the label itself; only panels have knobs, elsewhere it is a tracker.
enum class YLabeledValueKind { Tracker, Knob, Button };
YControlValue& YAddLabeledValue(YControl& parent, YLabeledValueKind kind, YContentDataRef label, YString name,
                                YHeldValue value);
