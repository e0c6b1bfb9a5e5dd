#pragma once

class YAudioEffectPluginToAudioPluginAdapter;
class YControl;

// Makes each preset of the user as loud as its input, and stores it so: five seconds for each, while the host plays. A
// copy of the document is kept beside it. Afterwards the gain compensation is on. GUI thread; comes back when that is
// done, or when the user or the host has ended it.
void YSetPresetGains(YAudioEffectPluginToAudioPluginAdapter& plugin, YControl& owner);
