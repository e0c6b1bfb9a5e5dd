#pragma once

#include <functional>

#include "windows/YSystemEvent.h"

class QuellformAudioEffectPlugin;
class YControl;

// Makes the spectrum of the sound the threshold of each frequency. With Ctrl held it is the present spectrum, else the
// mean of many, and with Shift of four times as many. Comes back when that is done, cancelled or has failed, which the
// user is told; then the owner may be gone. `onCaptured` is called before, when there is a new threshold.
void YCaptureThreshold(QuellformAudioEffectPlugin& effect, YControl& owner, YModifiers keys,
                       const std::function<void()>& onCaptured);
