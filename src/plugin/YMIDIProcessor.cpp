/*
 * Decodes raw MIDI messages, keeps count of sounding notes and hands typed calls to the children.
 * A note goes through ProcessNotePerform, which updates the counts, and then ProcessNote, which
 * forwards it; other messages go to the method for their kind. The pedal leaves note-offs waiting
 * in heldBack_, and SetSustain or ProcessAllNotesOff settles them later through EndNote. For each
 * note, heldBack_ must not exceed noteCounts_, or notes would end more often than they began.
 */
#include "plugin/YMIDIProcessor.h"

#include <algorithm>

#include "core/YException.h"

// Calls the children in the order in which they were added, leaving out those that don't accept
// the channel. They are kept as plain pointers, so they must outlive their use here.
template <class Call>
void YMIDIProcessor::Forward(int channel, Call call) {
    for (YMIDIProcessorBase* child : children_)
        if (child->Accepts(channel))
            call(*child);
}

bool YMIDIProcessor::ProcessMIDIEvent(int offset, std::span<const uint8_t> message) {
    return YGuard("YMIDIProcessor::ProcessMIDIEvent", false, [&] {
        // A byte missing from a short message counts as 0, and the top bit is dropped, so values
        // stay within 0 to 127.
        const auto data = [&](size_t index) { return index < message.size() ? message[index] & 0x7F : 0; };
        const int status = message.empty() ? 0 : message[0];
        // Turns away an empty message, one that starts with a data byte, and system messages,
        // which have no channel.
        if (status < 0x80 || status >= 0xF0)
            return false;
        const int at = offset > 0 ? offset - 1 : offset;
        // Samples become quarter notes: at 120 beats per minute and 44100 Hz, 22050 samples are
        // one quarter note after the position of the block.
        const double time = at * transport.tempo / (sampleRate * 60) + transport.position;
        const int channel = status & 0x0F;
        switch (status & 0xF0) {
            case 0x80:
            case 0x90: {
                const double velocity = std::max(0, data(2) - 1) / 127.0;
                // MIDI lets a note-on with velocity 0 stand for a note-off.
                const bool on = (status & 0xF0) == 0x90 && data(2) != 0;
                ProcessNotePerform({at, time, channel, data(1), velocity, on});
                return true;
            }
            case 0xA0:
                ProcessAftertouch(at, time, channel, data(1), data(2) / 127.0);
                return true;
            case 0xB0:
                return ProcessMIDIController(at, time, channel, data(1), data(2) / 127.0);
            case 0xC0:
                ProcessProgramChange(at, time, channel, data(1));
                return false;
            case 0xD0:
                // Channel pressure names no note; -1 tells the children that it is for the whole
                // channel.
                ProcessAftertouch(at, time, channel, -1, data(1) / 127.0);
                return true;
            default:
                // Joins two 7-bit halves, the low one first: 0 becomes -1 and 16383 becomes 1. The
                // middle, 8192, gives about 0.00006 rather than exactly 0.
                ProcessPitchBend(at, time, channel, (data(1) | data(2) << 7) * 2 / 16383.0 - 1);
                return true;
        }
    });
}

void YMIDIProcessor::ProcessNotePerform(YMIDINoteEvent event) {
    YGuard("YMIDIProcessor::ProcessNotePerform", [&] {
        const auto [channel, note] = std::pair(event.channel, event.note);
        if (channel < 0 || channel >= kChannels || note < 0 || note >= kNotes)
            return;
        // A reference, so that the event below gets the count as it is after the change.
        YRelaxed<int>& count = noteCounts_[channel][note];
        // Drops a note-off when no sounding note is left for it. After two note-ons and one held
        // note-off, 2 against 1 lets another through; at 2 against 2, or 0 against 0, it ends
        // here.
        if (!event.isOn && count <= heldBack_[channel][note])
            return;
        // With the pedal down the note sounds on, so its counts stay. The children still get the
        // note-off, marked as sustained, and a second one from EndNote when the note really ends.
        if (!event.isOn && sustain_) {
            heldBack_[channel][note] = heldBack_[channel][note] + 1;
        } else {
            const int change = event.isOn ? 1 : -1;
            count = count + change;
            channelCounts_[channel] = channelCounts_[channel] + change;
        }
        event.noteCount = count;
        event.channelCount = channelCounts_[channel];
        event.sustained = sustain_;
        ProcessNote(event);
    });
}

// Lowers the counts first, so that the children see what still sounds. It leaves heldBack_ alone:
// callers clear the entry beforehand.
void YMIDIProcessor::EndNote(int offset, double time, int channel, int note) {
    noteCounts_[channel][note] = noteCounts_[channel][note] - 1;
    channelCounts_[channel] = channelCounts_[channel] - 1;
    ProcessNote({offset, time, channel, note, 0, false, noteCounts_[channel][note], channelCounts_[channel], false});
}

void YMIDIProcessor::SetSustain(int offset, double time, bool down) {
    sustain_ = down;
    if (down)
        return;
    // Ends only as many notes as have a note-off waiting. A key struck twice and let go once under
    // the pedal has counts 2 and 1, and sounds on with 1. The pedal of any channel releases all
    // channels.
    for (int channel = 0; channel < kChannels; channel++)
        for (int note = 0; note < kNotes; note++)
            for (int count = heldBack_[channel][note].Exchange(0); count > 0; count--)
                EndNote(offset, time, channel, note);
}

void YMIDIProcessor::ProcessNote(const YMIDINoteEvent& event) {
    Forward(event.channel, [&](YMIDIProcessorBase& child) { child.ProcessNote(event); });
}

void YMIDIProcessor::ProcessAllNotesOff(int offset, double time) {
    YGuard("YMIDIProcessor::ProcessAllNotesOff", [&] {
        // Goes past the channel filter, as all channels are emptied. The children then also get a
        // note-off for each note still counted, and every count ends at 0.
        for (YMIDIProcessorBase* child : children_)
            child->ProcessAllNotesOff(offset, time);
        for (int channel = 0; channel < kChannels; channel++)
            for (int note = 0; note < kNotes; note++) {
                heldBack_[channel][note] = 0;
                while (noteCounts_[channel][note] > 0)
                    EndNote(offset, time, channel, note);
            }
    });
}

void YMIDIProcessor::ProcessMonoMode(int offset, double time, int channel) {
    Forward(channel, [&](YMIDIProcessorBase& child) { child.ProcessMonoMode(offset, time, channel); });
    // A change of mode also ends the sounding notes, here those of all channels and not just the
    // one named.
    ProcessAllNotesOff(offset, time);
}

void YMIDIProcessor::ProcessAftertouch(int offset, double time, int channel, int note, double pressure) {
    Forward(channel,
            [&](YMIDIProcessorBase& child) { child.ProcessAftertouch(offset, time, channel, note, pressure); });
}

void YMIDIProcessor::ProcessProgramChange(int offset, double time, int channel, int program) {
    Forward(channel, [&](YMIDIProcessorBase& child) { child.ProcessProgramChange(offset, time, channel, program); });
}

void YMIDIProcessor::ProcessVolume(int offset, double time, int channel, double volume) {
    // One value serves all channels, so the last message wins, even if no child accepts its
    // channel. Pan and pitch bend are kept likewise.
    volume_ = volume;
    Forward(channel, [&](YMIDIProcessorBase& child) { child.ProcessVolume(offset, time, channel, volume); });
}

void YMIDIProcessor::ProcessPan(int offset, double time, int channel, double pan) {
    pan_ = pan;
    Forward(channel, [&](YMIDIProcessorBase& child) { child.ProcessPan(offset, time, channel, pan); });
}

void YMIDIProcessor::ProcessPitchBend(int offset, double time, int channel, double bend) {
    pitchBend_ = bend;
    Forward(channel, [&](YMIDIProcessorBase& child) { child.ProcessPitchBend(offset, time, channel, bend); });
}

bool YMIDIProcessor::ProcessMIDIController(int offset, double time, int channel, int controller, double value) {
    enum Controller { Volume = 7, Pan = 10, Sustain = 64, AllNotesOff = 123, MonoMode = 126 };
    return YGuard("YMIDIProcessor::ProcessMIDIController", false, [&] {
        if (channel < 0 || channel >= kChannels)
            return false;
        // The children get the plain controller first. For those handled below they then get the
        // typed call too, so a child that acts on both would do so twice. Their answers don't
        // count.
        Forward(channel, [&](YMIDIProcessorBase& child) {
            child.ProcessMIDIController(offset, time, channel, controller, value);
        });
        switch (controller) {
            case Volume:
                ProcessVolume(offset, time, channel, value);
                return true;
            case Pan:
                ProcessPan(offset, time, channel, value * 2 - 1);
                return true;
            case Sustain:
                // The pedal is down from 64 on: 64 / 127 is 0.504, while 63 / 127 is 0.496.
                SetSustain(offset, time, value >= 0.5);
                return true;
            case AllNotesOff:
                ProcessAllNotesOff(offset, time);
                return true;
            case MonoMode:
                ProcessMonoMode(offset, time, channel);
                return true;
            default:
                return false;
        }
    });
}

void YMIDIProcessor::SendNote(int offset, int channel, int note, double velocity, bool isOn) {
    const uint8_t status = (isOn ? 0x90 : 0x80) | (channel & 0x0F);
    // Rounds down, so 0.5 becomes 63. A note-on below 1 / 127 becomes 0, which MIDI reads as a
    // note-off.
    const uint8_t loudness = static_cast<uint8_t>(std::clamp(velocity, 0.0, 1.0) * 127);
    GenerateMIDIEvent(offset, std::array<uint8_t, 4>{status, static_cast<uint8_t>(note & 0x7F), loudness, 1});
}
