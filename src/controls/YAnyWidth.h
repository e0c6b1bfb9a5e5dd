#pragma once

#include "controls/YControl.h"

// A control whose content asks for no width: what is too long is cut off, or breaks where it has several lines. For
// names and messages that may be of any length, so that they widen no window.
//
//     auto& name = panel.AddChild<YAnyWidth<YButton>>(u"name", content);
template <class Control>
class YAnyWidth : public Control {
public:
    using Control::Control;
    YSize MeasureContent() override { return {0, Control::MeasureContent().height}; }
};
