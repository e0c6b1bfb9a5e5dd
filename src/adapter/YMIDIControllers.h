#pragma once

#include "io/YXMLArchive.h"
#include "plugin/YMIDIProcessor.h"

class YAudioEffectPluginToAudioPluginAdapter;

// The 32 controllers and 32 note controllers that let MIDI move parameters.
class YMIDIControllers {
public:
    static constexpr int kAftertouch = 128;  // sources behind the 128 MIDI controllers
    static constexpr int kPitchBend = 129;
    static constexpr int kVelocity = 130;
    static constexpr int kVelocityOn = 131;

    explicit YMIDIControllers(YAudioEffectPluginToAudioPluginAdapter& plugin) : plugin_(plugin) {}

    void AddParameters() {}                  // to the host's list, while the object is made
    void SerializeSwitches(YXMLArchive&) {}  // whether both kinds are on; not part of presets
    void Serialize(YXMLArchive&) {}          // saving copies first; loading comes with all locks held
    void ForgetNotes() {}                    // under the state lock

    // Audio thread, before the block. Channels count from 0.
    void ProcessController(int, int, double) {}  // channel, source, value 0 to 1
    void ProcessPitchBend(int, double) {}        // channel, bend -1 to 1: for the note controllers
    void ProcessNote(const YMIDINoteEvent&) {}

private:
    [[maybe_unused]] YAudioEffectPluginToAudioPluginAdapter& plugin_;
};
