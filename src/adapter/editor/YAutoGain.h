#pragma once

class YArvenlabAudioEffectPlugin;
class YControl;

// Sets the effect's output gain so that the sound that plays comes out as loud as it went in. While the gain
// compensation is off, it listens for four seconds first; the user may cancel that. GUI thread.
void YSetAutoGain(YArvenlabAudioEffectPlugin& plugin, YControl& owner);
