#pragma once

#include <functional>
#include <memory>

#include "core/YRelaxed.h"
#include "io/YValueRef.h"

class YControl;
class YString;
class YValue;

// Controls that several panels of the MIDI settings have. What they show is asked for whenever it is needed, since
// another controller may be selected.
using YGetNumber = std::function<YRelaxed<int>&()>;

void YAddChannel(YControl& panel, YGetNumber getChannel);
void YAddSource(YControl& panel, YGetNumber getSource);  // a MIDI controller, or what else YMIDIControllers numbers
YControl& YAddSwitcher(YControl& panel, const YString& name, const YString& label, const YString& help,
                       std::unique_ptr<YValue> value);

// Switches in the caption bar.
void YAddEnableButton(YControl& panel, YValueRef<bool> isOn);
void YAddLearnButton(YControl& panel, YValueRef<bool> learns);
