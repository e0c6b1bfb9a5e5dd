#pragma once

#include "adapter/YMultiParameter.h"
#include "controls/YControlValue.h"
#include "controls/YPanel.h"

class YButton;

// Moves a multiparameter by hand: a slider or a knob, or a button for one that is a switch. GUI thread.
class YMultiParameterControl : public YPanel {
public:
    enum class Look { Slider, Knob };

    YMultiParameterControl(YControl* parent, YString name, YMultiParameter& multiParameter, Look look);

    void Actualise() override;  // as the multiparameter is now
    bool IsHeld() const { return value_.IsPressed(); }
    void EndDrag() { value_.EndDrag(); }

private:
    void Move();
    void Toggle();

    YMultiParameter& multiParameter_;
    YControlValue& value_;
    YButton& switch_;
};
