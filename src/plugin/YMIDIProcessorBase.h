#pragma once

#include "core/YRelaxed.h"

// A note that begins or ends.
struct YMIDINoteEvent {
    int offset = 0;       // samples from the start of the block
    double time = 0;      // of the song, in quarter notes
    int channel = 0;      // 0 to 15
    int note = 0;         // 0 to 127
    double velocity = 0;  // 0 to 1
    bool isOn = false;
    int noteCount = 0;     // how often this note sounds on its channel now
    int channelCount = 0;  // notes that sound on the channel now
    bool sustained = false;
};

// Whoever hears MIDI, message by message. Offsets are samples from the start of the block, times quarter notes of the
// song, channels 0 to 15. On the thread that delivers MIDI, mostly the audio thread.
class YMIDIProcessorBase {
public:
    virtual ~YMIDIProcessorBase() = default;

    virtual void ProcessNote(const YMIDINoteEvent&) {}
    virtual void ProcessAllNotesOff(int /*offset*/, double /*time*/) {}
    virtual void ProcessMonoMode(int /*offset*/, double /*time*/, int /*channel*/) {}
    // Note -1 is the pressure of the whole channel. Pressure is 0 to 1.
    virtual void ProcessAftertouch(int /*offset*/, double /*time*/, int /*channel*/, int /*note*/,
                                   double /*pressure*/) {}
    virtual void ProcessProgramChange(int /*offset*/, double /*time*/, int /*channel*/, int /*program*/) {}
    virtual void ProcessVolume(int /*offset*/, double /*time*/, int /*channel*/, double /*volume 0 to 1*/) {}
    virtual void ProcessPan(int /*offset*/, double /*time*/, int /*channel*/, double /*pan -1 to 1*/) {}
    virtual void ProcessPitchBend(int /*offset*/, double /*time*/, int /*channel*/, double /*bend -1 to 1*/) {}
    // Answers whether the controller means something here. The value is 0 to 1.
    virtual bool ProcessMIDIController(int /*offset*/, double /*time*/, int /*channel*/, int /*controller*/,
                                       double /*value*/) {
        return false;
    }

    // What another processor passes on to this one.
    bool Accepts(int channel) const { return (channelMask >> (channel & 15) & 1) && (!enabled || *enabled); }
    unsigned channelMask = 0xFFFF;            // bit n lets channel n in
    const YRelaxed<bool>* enabled = nullptr;  // null: always
};
