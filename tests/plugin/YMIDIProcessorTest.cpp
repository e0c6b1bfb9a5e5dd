/*
 * Feeds MIDI bytes and ready-made note events to YMIDIProcessor and compares what its children
 * hear, written down as short texts. The fixture attaches one Listener, and Send forgets the
 * earlier calls, so its answer belongs to one message alone. The processor remembers sounding
 * notes, the pedal, bend and pan between messages, so the order of messages within a test matters.
 */
#include "plugin/YMIDIProcessor.h"

#include <gmock/gmock.h>

#include <string>

namespace {

// Writes down what it hears.
class Listener : public YMIDIProcessorBase {
public:
    std::vector<std::string> calls;

    void ProcessNote(const YMIDINoteEvent& event) override {
        // The last two numbers count what still sounds after the event, of this note and of its
        // channel.
        Add(event.isOn ? "on" : "off", event.channel, event.note, event.noteCount, event.channelCount);
    }
    void ProcessAftertouch(int, double, int channel, int note, double pressure) override {
        Add("pressure", channel, note, pressure * 127);
    }
    void ProcessProgramChange(int, double, int channel, int program) override { Add("program", channel, program); }
    void ProcessVolume(int, double, int channel, double volume) override { Add("volume", channel, volume * 127); }
    void ProcessPan(int, double, int channel, double pan) override { Add("pan", channel, pan * 127); }
    void ProcessPitchBend(int, double, int channel, double bend) override { Add("bend", channel, bend * 16383); }

private:
    // Appends each number after a space, rounded to the nearest whole. The callers scale fractions
    // back to the range of the data bytes first, so that 64 / 127 reads as 64 again.
    template <class... Numbers>
    void Add(std::string call, Numbers... numbers) {
        ((call += " " + std::to_string(std::lround(numbers))), ...);
        calls.push_back(call);
    }
};

class MIDIProcessor : public testing::Test {
protected:
    MIDIProcessor() { processor.AddChild(listener); }
    std::vector<std::string> Send(std::initializer_list<uint8_t> message) {
        listener.calls.clear();
        processor.ProcessMIDIEvent(0, std::span(message.begin(), message.size()));
        return listener.calls;
    }

    YMIDIProcessor processor;
    Listener listener;
};

using testing::ElementsAre;
using testing::IsEmpty;

}  // namespace

TEST_F(MIDIProcessor, MessagesBecomeCallsByTheirMeaning) {
    // The rows share one processor, so the third finds the note already ended by the second. Bend
    // has 14 bits with the low seven first: 0 and 64 make 8192, and 2 * 8192 - 16383 = 1, so the
    // middle lies just above zero. The flag is the answer of ProcessMIDIEvent, which can be false
    // although a call was made, as for the program change.
    const struct {
        std::vector<uint8_t> message;
        std::vector<std::string> calls;
        bool known;
    } cases[] = {
        {{0x91, 60, 100}, {"on 1 60 1 1"}, true},
        {{0x91, 60, 0}, {"off 1 60 0 0"}, true},  // a note without velocity ends
        {{0x81, 60, 64}, {}, true},               // and can't end twice
        {{0xA2, 5, 127}, {"pressure 2 5 127"}, true},
        {{0xD2, 64}, {"pressure 2 -1 64"}, true},
        {{0xCF, 9}, {"program 15 9"}, false},
        {{0xB0, 7, 127}, {"volume 0 127"}, true},
        {{0xB0, 10, 0}, {"pan 0 -127"}, true},
        {{0xB0, 120, 0}, {}, false},
        {{0xE0, 0, 0}, {"bend 0 -16383"}, true},
        {{0xE0, 0, 64}, {"bend 0 1"}, true},
        {{0xE0, 127, 127}, {"bend 0 16383"}, true},
        {{0x90, 0xFF, 0xFF}, {"on 0 127 1 1"}, true},  // data bytes have seven bits
        {{0xF8}, {}, false},
        {{60, 100}, {}, false},
        {{}, {}, false},
    };
    for (const auto& [message, calls, known] : cases) {
        listener.calls.clear();
        EXPECT_EQ(processor.ProcessMIDIEvent(0, message), known) << testing::PrintToString(message);
        EXPECT_EQ(listener.calls, calls) << testing::PrintToString(message);
    }
    // The last bend and the last pan of the table are remembered.
    EXPECT_EQ(processor.GetPitchBend(), 1);
    EXPECT_EQ(processor.GetPan(), -1);
}

TEST_F(MIDIProcessor, ThePedalHoldsNotesUntilItGoesUp) {
    Send({0xB0, 64, 127});
    Send({0x90, 60, 90});
    Send({0x90, 62, 90});
    // The held note still counts, and with note 62 there are two on the channel.
    EXPECT_THAT(Send({0x80, 60, 0}), ElementsAre("off 0 60 1 2"));  // still sounds
    // A second pedal on another channel adds no hold of its own: the next pedal up on channel 0
    // lets the note go.
    Send({0xB1, 64, 127});
    EXPECT_THAT(Send({0xB0, 64, 0}), ElementsAre("off 0 60 0 1"));
    EXPECT_THAT(Send({0xB0, 64, 0}), IsEmpty());
    EXPECT_THAT(Send({0x80, 62, 0}), ElementsAre("off 0 62 0 0"));

    // It holds the notes of all channels, and each of them once.
    Send({0xB0, 64, 127});
    Send({0x91, 60, 90});
    Send({0x81, 60, 0});
    // The second release of a held note must not be noted again, or the pedal would end the note
    // twice.
    EXPECT_THAT(Send({0x81, 60, 0}), IsEmpty());
    EXPECT_THAT(Send({0xB0, 64, 0}), ElementsAre("off 1 60 0 0"));
}

TEST_F(MIDIProcessor, AllNotesOffEndsWhatSoundsOnEveryChannel) {
    Send({0x90, 60, 90});
    Send({0x90, 60, 90});
    Send({0x9F, 127, 90});
    // Sent on channel 3, it ends notes on channels 0 and 15. A note that was started twice gets
    // two ends, so its count goes from 1 to 0.
    EXPECT_THAT(Send({0xB3, 123, 0}), ElementsAre("off 0 60 1 1", "off 0 60 0 0", "off 15 127 0 0"));
    EXPECT_THAT(Send({0x80, 60, 0}), IsEmpty());
}

TEST_F(MIDIProcessor, OnlyHearsWhatItsChannelsAndSwitchLetIn) {
    YRelaxed<bool> enabled = true;
    // Bit n of the mask lets channel n in. The switch is held by pointer, so a later change of the
    // variable works at once.
    listener.channelMask = 1 << 3;
    listener.enabled = &enabled;
    EXPECT_THAT(Send({0x92, 60, 90}), IsEmpty());
    EXPECT_THAT(Send({0x93, 60, 90}), ElementsAre("on 3 60 1 1"));
    enabled = false;
    EXPECT_THAT(Send({0x93, 60, 90}), IsEmpty());
}

TEST_F(MIDIProcessor, NotesOutsideTheTablesAreIgnored) {
    // These go in as events because a message can't carry them: it has four bits for the channel
    // and seven for the note.
    for (const auto& [channel, note] : {std::pair(-1, 60), std::pair(16, 60), std::pair(0, -1), std::pair(0, 128)}) {
        YMIDINoteEvent event;
        event.channel = channel;
        event.note = note;
        event.isOn = true;
        processor.ProcessNotePerform(event);
    }
    EXPECT_THAT(listener.calls, IsEmpty());
}

TEST_F(MIDIProcessor, KnowsWhenInTheSongAMessageComes) {
    struct : YMIDIProcessorBase {
        void ProcessNote(const YMIDINoteEvent& event) override { heard = event; }
        YMIDINoteEvent heard;
    } last;
    processor.AddChild(last);
    processor.transport.tempo = 60.0;
    processor.transport.position = 8.0;
    processor.sampleRate = 1000.0;
    processor.ProcessMIDIEvent(501, std::array<uint8_t, 3>{0x90, 60, 127});
    // Offset 501 is passed on as 500, which is half a second at 1000 samples a second, so 8
    // becomes 8.5. Velocity 127 becomes 126 / 127 and stays below 1.
    EXPECT_EQ(last.heard.offset, 500);
    EXPECT_DOUBLE_EQ(last.heard.time, 8.5);
    EXPECT_DOUBLE_EQ(last.heard.velocity, 126 / 127.0);
}

TEST_F(MIDIProcessor, SendsNotesToTheHost) {
    struct : YMIDIProcessor {
        // Catches the message in place of a host, as integers so that a failure prints numbers.
        void GenerateMIDIEvent(int, std::span<const uint8_t> message) override {
            sent.assign(message.begin(), message.end());
        }
        std::vector<int> sent;
    } sender;
    sender.SendNote(0, 2, 60, 0.5, true);
    EXPECT_THAT(sender.sent, ElementsAre(0x92, 60, 63, 1));
}
