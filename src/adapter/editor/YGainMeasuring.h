#pragma once

#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"
#include "windows/YProgressWindow.h"

// Lets the gain compensation listen for four seconds to each of several sounds, and leaves it as it was. Meanwhile a
// window shows how far that is, and the user may give up. GUI thread.
class YGainMeasuring {
public:
    YGainMeasuring(YAudioEffectPluginToAudioPluginAdapter& plugin, YControl& owner, int sounds = 1);
    ~YGainMeasuring() { SwitchCompensation(false); }
    YGainMeasuring(const YGainMeasuring&) = delete;
    YGainMeasuring& operator=(const YGainMeasuring&) = delete;

    std::function<void(int)> onSound;  // makes the next one play

    // A gain for each sound. Nothing when the user or the host has ended it; none when no sound came.
    std::optional<std::vector<double>> Run();

private:
    static constexpr int kTicks = 80;  // of 50 ms for each sound

    void SwitchCompensation(bool on);
    void Listen();
    void NextSound();

    YAudioEffectPluginToAudioPluginAdapter& plugin_;
    const bool wasOn_;
    int sounds_;
    int ticks_ = 0;
    bool hasHeard_ = false;
    std::vector<double> gains_;
    YProgressWindow window_;
};
