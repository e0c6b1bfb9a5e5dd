#pragma once

#include "io/YXMLArchive.h"
#include "plugin/YMIDIProcessor.h"

class YAudioEffectPluginToAudioPluginAdapter;

// Goes to the previous or next preset when two parameters of the host or a MIDI controller ask for it.
class YPresetStepper {
public:
    explicit YPresetStepper(YAudioEffectPluginToAudioPluginAdapter& plugin) : plugin_(plugin) {}

    void AddParameters() {}          // to the host's list, while the object is made
    void Serialize(YXMLArchive&) {}  // the controller; not part of presets

    void Stop() {}  // no step is loaded afterwards; the plug-in object ends

    // Audio thread. A step only asks: the preset is read and loaded on another thread.
    void BeforeProcess() {}
    void ProcessController(int, int, double) {}  // as for YMIDIControllers
    void ProcessNote(const YMIDINoteEvent&) {}

private:
    [[maybe_unused]] YAudioEffectPluginToAudioPluginAdapter& plugin_;
};
