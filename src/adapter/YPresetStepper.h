#pragma once

#include <atomic>

#include "core/YLock.h"
#include "core/YThread.h"
#include "io/YXMLArchive.h"
#include "plugin/YMIDIProcessorBase.h"
#include "plugin/YParameterInfo.h"

class YAudioEffectPluginToAudioPluginAdapter;

// Goes to the previous or next preset when two parameters of the host, a MIDI controller or a note ask for it.
class YPresetStepper : private YThread {
public:
    explicit YPresetStepper(YAudioEffectPluginToAudioPluginAdapter& plugin) : plugin_(plugin) {}
    ~YPresetStepper() override { Stop(); }

    void AddParameters();                  // to the host's list, while the object is made
    void Serialize(YXMLArchive& archive);  // the controller; not part of presets
    void ForgetTriggers();                 // what the host's parameters are now asks for nothing
    void Stop();                           // no step is loaded afterwards; the plug-in object ends

    // Audio thread. A step only asks: the preset is read and loaded on another thread, and in a bounce by StepNow.
    void BeforeProcess();
    void StepNow();                                                 // with nothing locked
    void ProcessController(int channel, int source, double value);  // as for YMIDIControllers
    void ProcessNote(const YMIDINoteEvent& event);

    // The controller: its lowest third leads back, its highest third on. A foot switch, which leaps, only leads on.
    YRelaxed<bool> enabled = false;
    YRelaxed<int> channel = 0;  // 1 to 16; 0: any
    YRelaxed<int> source = 0;   // as for YMIDIControllers

    // While somebody teaches which controller it is, that one steps nothing. GUI thread.
    void Learn(int playedChannel, int playedSource);
    YRelaxed<bool> isLearning = false;

private:
    struct Trigger {
        YParameterInfo record;
        bool wasOn = false;
    };

    // Shared with steps that wait for the GUI thread: another instance may run them when this one has ended.
    struct YLoading {
        YLock lock;
        YPresetStepper* stepper;  // null when it has ended
    };

    bool Hears(int playedChannel) const { return enabled && (channel == 0 || channel == playedChannel + 1); }
    void RequestStep(int step);
    int Run() override;
    void LoadPreset(int steps);

    YAudioEffectPluginToAudioPluginAdapter& plugin_;
    Trigger previous_;
    Trigger next_;
    // Nobody knows where a controller stands before it has played. It counts as low, so that neither the release of a
    // foot switch that was just taught leads back, nor a host that resets all pedals by itself.
    std::pair<int, int> lastController_;  // its channel and source
    double lastValue_ = 0;
    std::atomic<int> steps_ = 0;
    YEvent<YOnItemParams<int>> onSteps_;  // on the GUI thread
    std::shared_ptr<YLoading> loading_{new YLoading{.stepper = this}};
};
