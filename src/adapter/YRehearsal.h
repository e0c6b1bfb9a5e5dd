#pragma once

#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"

// A second plug-in object that nobody hears. It plays what the first one has heard last, with settings that may come
// soon, and so tells how loud they are. Made under the editor lock of the first one; then it needs nothing of it.
class YRehearsal : public YAudioEffectPluginToAudioPluginAdapter {
public:
    YRehearsal(YAudioEffectPluginToAudioPluginAdapter& plugin, double measuredSeconds);
    ~YRehearsal() override { presetStepper.Stop(); }  // its thread works with the whole object

    bool HasSound() const { return !sound_.empty() && !sound_[0].empty(); }
    Loudness Play() { return PlayUnheard(sound_, measuredSeconds_); }

    // The factor for the output gain that makes the output as loud as the input; 0 when the power of that was less.
    double FindGain(double leastInput);

private:
    const double measuredSeconds_;
    YSoundMemory::Sound sound_;
};
