#pragma once

#include "adapter/YPresetMorph.h"
#include "adapter/editor/YMorphPad.h"
#include "controls/YWindow.h"

// A dialog with a pad that blends the states "A" to "D" while the sound plays.
class YArvenlabAudioEffectPlugin::ABCDEditor : public YWindow {
public:
    ABCDEditor(YControl& owner, YPresetMorph& morph, int currentState);

    std::vector<int> GetHeldParameters() const;  // as the host counts them

private:
    YPresetMorph& morph_;
    YMorphPad* pad_;
};

// Opens it and keeps what the user has confirmed, on his wish as state "E". Comes back when that is done.
void YShowPresetMorph(YControl& owner, YArvenlabAudioEffectPlugin& plugin);
