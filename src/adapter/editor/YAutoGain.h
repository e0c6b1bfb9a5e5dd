#pragma once

class YAudioEffectPluginToAudioPluginAdapter;
class YControl;
class YMultiParameter;

// Both listen to the sound that plays, four seconds to each setting, unless the gain compensation does so already. The
// user may cancel that, and then nothing has changed. GUI thread.

// Sets the effect's output gain so that the sound comes out as loud as it went in.
void YSetAutoGain(YAudioEffectPluginToAudioPluginAdapter& plugin, YControl& owner);
// The same for the output gain in each bank of a multiparameter that moves it.
void YSetBankGains(YAudioEffectPluginToAudioPluginAdapter& plugin, YMultiParameter& multiParameter, YControl& owner);
