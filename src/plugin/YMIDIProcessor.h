#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

struct YMIDINoteEvent {
    int offset = 0;   // in samples, within the block
    double time = 0;  // in quarter notes
    int channel = 0;  // 0 to 15, as everywhere here
    int note = 0;
    double velocity = 0;  // 0 to 1
    bool isOn = false;
    int noteCount = 0;     // how often this note is on now
    int channelCount = 0;  // how many notes of this channel are on now
    bool sustained = false;
};

// Where the host's song stands. The host adapter writes it before each block, on the audio thread.
struct YMIDITransport {
    double tempo = 120;   // beats per minute
    double position = 0;  // in quarter notes, as what follows
    double barStart = 0;
    double loopStart = -1;  // -1: no loop
    double loopEnd = -1;
    int numerator = 4;  // of the time signature
    int denominator = 4;
};

// Turns MIDI messages into calls by their meaning, and passes these on to other processors. Audio thread.
class YMIDIProcessor {
public:
    virtual ~YMIDIProcessor() = default;

    bool ProcessMIDIEvent(int offset, std::span<const uint8_t> message);  // false for what it doesn't know

    virtual void ProcessNote(const YMIDINoteEvent& event);
    virtual void ProcessAllNotesOff(int offset, double time);
    virtual void ProcessMonoMode(int offset, double time, int channel);
    virtual void ProcessAftertouch(int offset, double time, int channel, int note, double value);  // note -1: all
    virtual void ProcessProgramChange(int offset, double time, int channel, int program);
    virtual void ProcessVolume(int offset, double time, int channel, double value);
    virtual void ProcessPan(int offset, double time, int channel, double value);        // -1 to 1
    virtual void ProcessPitchBend(int offset, double time, int channel, double value);  // -1 to 1
    virtual bool ProcessMIDIController(int offset, double time, int channel, int controller, double value);

    void SendNote(int offset, int channel, int note, double velocity, bool isOn);
    virtual void GenerateMIDIEvent(int, std::span<const uint8_t>) {}  // the way to the host

    void AddChild(YMIDIProcessor& child, uint32_t channels = 0xFFFF);  // a bit for each channel that it hears
    double GetPitchBend() const { return pitchBend_; }

    YMIDITransport transport;
    double sampleRate = 44100;  // of the processing, oversampling included

private:
    struct Child {
        YMIDIProcessor* processor;
        uint32_t channels;
    };
    static constexpr int kChannels = 16;
    static constexpr int kNotes = 128;

    std::vector<Child> children_;
    double volume_ = 0.5;
    double pan_ = 0;
    double pitchBend_ = 0;
    bool sustain_ = false;
    std::array<std::array<int, kNotes>, kChannels> noteCounts_{};
    std::array<std::array<int, kNotes>, kChannels> heldBySustain_{};
    std::array<int, kChannels> channelCounts_{};
};
