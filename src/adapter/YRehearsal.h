#pragma once

#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"

// A second plug-in object that nobody hears. It plays what the first one has heard last, with settings that may come
// soon, and so tells how loud they are. Made under the editor lock of the first one, which it needs no more afterwards.
class YRehearsal : public YAudioEffectPluginToAudioPluginAdapter {
public:
    YRehearsal(YAudioEffectPluginToAudioPluginAdapter& plugin, double measuredSeconds);
    ~YRehearsal() override { presetStepper.Stop(); }  // the stepper's thread needs the whole object

    bool HasSound() const { return !sound_.empty() && !sound_[0].empty(); }
    Loudness Play() { return PlayUnheard(sound_, measuredSeconds_); }

    double FindGain(bool waitsForMusic);  // see MeasureOutputGain

private:
    const double measuredSeconds_;
    YSoundHistory::Sound sound_;
};
