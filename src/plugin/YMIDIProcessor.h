#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "plugin/YMIDIProcessorBase.h"

// Where the host's song stands. The host adapter writes it before each block.
struct YMIDIState {
    YRelaxed<double> tempo = 120.0;      // beats per minute
    YRelaxed<bool> hasPosition = false;  // the host has just told one; else it is where the song was last
    YRelaxed<double> position = 0.0;     // in quarter notes, as what follows
    YRelaxed<double> barStart = 0.0;
    YRelaxed<double> loopStart = -1.0;  // -1: no loop
    YRelaxed<double> loopEnd = -1.0;
    YRelaxed<int> numerator = 4;  // of the time signature
    YRelaxed<int> denominator = 4;
    YRelaxed<bool> isPlaying = false;
    YRelaxed<double> lastPosition = 0.0;  // where the last block of a playing song began
};

// Turns raw MIDI into typed calls, counts the notes that sound, holds them with the sustain pedal and passes every
// call on to further processors.
class YMIDIProcessor : public YMIDIProcessorBase {
public:
    // What a host hands over. Nothing that fails in there reaches the host.
    bool ProcessMIDIEvent(int offset, std::span<const uint8_t> message);  // false when it means nothing here
    void ProcessNotePerform(YMIDINoteEvent event);  // the counts are filled in; a note that never began can't end

    void ProcessNote(const YMIDINoteEvent& event) override;
    void ProcessAllNotesOff(int offset, double time) override;
    void ProcessMonoMode(int offset, double time, int channel) override;
    void ProcessAftertouch(int offset, double time, int channel, int note, double pressure) override;
    void ProcessProgramChange(int offset, double time, int channel, int program) override;
    void ProcessVolume(int offset, double time, int channel, double volume) override;
    void ProcessPan(int offset, double time, int channel, double pan) override;
    void ProcessPitchBend(int offset, double time, int channel, double bend) override;
    bool ProcessMIDIController(int offset, double time, int channel, int controller, double value) override;

    void SendNote(int offset, int channel, int note, double velocity, bool isOn);
    virtual void GenerateMIDIEvent(int, std::span<const uint8_t>) {}  // the way to the host

    // Passes every call on to it from now on. Before the first block.
    void AddChild(YMIDIProcessorBase& child) { children_.push_back(&child); }

    double GetVolume() const { return volume_; }        // 0 to 1
    double GetPan() const { return pan_; }              // -1 to 1
    double GetPitchBend() const { return pitchBend_; }  // -1 to 1

    YMIDIState transport;
    YRelaxed<double> sampleRate = 44100.0;  // of the processing, oversampling included

private:
    static constexpr int kChannels = 16, kNotes = 128;
    template <class T>
    using NoteTable = std::array<std::array<T, kNotes>, kChannels>;

    template <class Call>
    void Forward(int channel, Call call);
    void SetSustain(int offset, double time, bool down);  // one pedal for all channels
    void EndNote(int offset, double time, int channel, int note);

    std::vector<YMIDIProcessorBase*> children_;
    YRelaxed<double> volume_ = 0.5;
    YRelaxed<double> pan_ = 0.0;
    YRelaxed<double> pitchBend_ = 0.0;
    YRelaxed<bool> sustain_ = false;
    NoteTable<YRelaxed<int>> noteCounts_;
    NoteTable<YRelaxed<int>> heldBack_;  // note-offs that wait for the pedal; never more than notes that sound
    std::array<YRelaxed<int>, kChannels> channelCounts_;
};
