#pragma once

#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"
#include "windows/YProgressWindow.h"

// Lets the gain compensation listen for some seconds to each of several sounds, and leaves it as it was. Meanwhile a
// window shows how far that is, and the user may give up. GUI thread.
class YGainMeasuring {
public:
    struct Request {
        int sounds = 1;
        int secondsForEach = 4;
        YString text = u"Computing optimal output gain using AGC";
    };
    YGainMeasuring(YAudioEffectPluginToAudioPluginAdapter& plugin, YControl& owner, const Request& request);
    ~YGainMeasuring() { Switch(false); }
    YGainMeasuring(const YGainMeasuring&) = delete;
    YGainMeasuring& operator=(const YGainMeasuring&) = delete;

    std::function<void(int)> onSound;        // makes the next one play
    std::function<void(double)> onMeasured;  // the gain of this one, before the next

    // A gain for each sound. Nothing when the user or the host has ended it; none when no sound came.
    std::optional<std::vector<double>> Run();
    void Stop() { window_.CloseWindow(0); }
    // Somebody has loaded other settings than those that onSound lets play, which has ended it. They stay.
    bool IsOutdated();

    // Tells the user why there is no gain.
    static YString ExplainSilence();

private:
    static constexpr int kTicksPerSecond = 20;

    void Switch(bool on);
    void Listen();
    std::optional<double> Measure();
    void NextSound();

    YAudioEffectPluginToAudioPluginAdapter& plugin_;
    const int ticksForEach_;
    const int ticksForAll_;
    int ticks_ = 0;
    int waited_ = 0;  // seconds of noise; silence counts more
    bool wasPause_ = false;
    uint32_t stateLoads_ = 0;
    bool isOutdated_ = false;
    std::vector<double> gains_;
    YProgressWindow window_;
};
