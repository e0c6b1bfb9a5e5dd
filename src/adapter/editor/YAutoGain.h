#pragma once

class YAudioEffectPluginToAudioPluginAdapter;
class YControl;
class YMultiParameter;

// Both functions listen to the sound that plays, four seconds to each setting and longer in a pause, unless the gain
// compensation has heard music already. The user may cancel that, and then nothing has changed. GUI thread.

// Sets the effect's output gain so that the sound comes out as loud as it went in.
void YSetAutoGain(YAudioEffectPluginToAudioPluginAdapter& plugin, YControl& owner);
// The same for the output gain in each bank of a multiparameter that moves it, and for what plays if no bank holds it.
void YSetBankGains(YAudioEffectPluginToAudioPluginAdapter& plugin, YMultiParameter& multiParameter, YControl& owner);
