/*
 * Declares the interfaces and plain structs through which a VST 3 host and a plug-in work together
 * on sound. IComponent covers buses, activation and state, IAudioProcessor the processing. The
 * host usually calls setupProcessing, setActive and setProcessing before process, which gets a
 * ProcessData that leads to buffers, parameter queues, events and musical time. Both sides are
 * compiled apart, so the order of virtual methods, the field types and the enum values are a
 * binary contract. The assertions at the end stop the build when a struct's layout moves.
 */
#pragma once

#include "platform/vst3/Unknown.h"

// The side of a plug-in that makes sound: buses, blocks of samples and what comes with them.
namespace Vst3 {

// The enums that cross the border have a fixed underlying type. It settles their size, and a
// number without a name here is still a valid value, so a switch over one needs a way out for it.
enum class MediaType : std::int32_t { Audio = 0, Event = 1 };
enum class BusDirection : std::int32_t { Input = 0, Output = 1 };
enum class BusType : std::int32_t { Main = 0, Aux = 1 };
// Not a scoped enum, so the flags combine into BusInfo::flags without casts; both together are 3.
enum BusFlag : std::uint32_t { kDefaultActive = 1, kIsControlVoltage = 2 };
enum class SampleSize : std::int32_t { Bits32 = 0, Bits64 = 1 };
enum class ProcessMode : std::int32_t { Realtime = 0, Prefetch = 1, Offline = 2 };

inline constexpr std::uint32_t kNoTail = 0;
// The largest 32-bit number is taken by this meaning, so a tail that is computed must stay below
// it.
inline constexpr std::uint32_t kInfiniteTail = 0xFFFFFFFF;

// One bit for each speaker; the channels of a bus follow their order.
using SpeakerArrangement = std::uint64_t;
inline constexpr SpeakerArrangement kEmptyArrangement = 0;
// Bit 19, a speaker of its own and not the left one of stereo. An arrangement's channel count is
// its number of set bits, 1 here.
inline constexpr SpeakerArrangement kMono = 0x80000;
inline constexpr SpeakerArrangement kRight = 0x2;
inline constexpr SpeakerArrangement kStereo = 0x3;
// Six bits are set, so six channels.
inline constexpr SpeakerArrangement k51 = 0x3F;
// The digits 7, 3 and 7 have 3, 2 and 3 bits set, which makes eight channels.
inline constexpr SpeakerArrangement k80Music = 0x737;

struct BusInfo {
    MediaType mediaType;
    BusDirection direction;
    std::int32_t channelCount;
    // An array inside the struct, not a pointer: 128 UTF-16 units take 256 bytes, so busType
    // follows at 12 + 256 = 268.
    String128 name;
    BusType busType;
    std::uint32_t flags;
};

struct RoutingInfo {
    MediaType mediaType;
    std::int32_t busIndex;
    std::int32_t channel;  // -1: all
};

class IComponent : public IPluginBase {
public:
    using Parent = IPluginBase;
    // One side asks the other for an interface by this number, so a single changed digit makes it
    // unknown. A struct or method can't change under the same iid either.
    static constexpr YUid iid{0xE831FF31, 0xF2D54301, 0x928EBBEE, 0x25697802};

    // The caller owns the 16 bytes that cid points to; the plug-in fills them.
    virtual tresult getControllerClassId(char* cid) = 0;
    virtual tresult setIoMode(std::int32_t mode) = 0;
    virtual std::int32_t getBusCount(MediaType type, BusDirection direction) = 0;
    // The index counts within one pair of type and direction, from 0 to below what getBusCount
    // gives for that pair.
    virtual tresult getBusInfo(MediaType type, BusDirection direction, std::int32_t index, BusInfo& info) = 0;
    // The plug-in reads the input and fills in the output that it leads to.
    virtual tresult getRoutingInfo(RoutingInfo& input, RoutingInfo& output) = 0;
    virtual tresult activateBus(MediaType type, BusDirection direction, std::int32_t index, TBool on) = 0;
    virtual tresult setActive(TBool on) = 0;
    // Reads what getState wrote, maybe in an earlier release of the plug-in, so the format has to
    // stay readable.
    virtual tresult setState(IBStream* state) = 0;
    virtual tresult getState(IBStream* state) = 0;
};

struct ProcessSetup {
    ProcessMode processMode;
    SampleSize symbolicSampleSize;
    // An upper limit for buffers made in advance; single blocks may be shorter.
    std::int32_t maxSamplesPerBlock;
    double sampleRate;
};

struct AudioBusBuffers {
    std::int32_t numChannels;
    std::uint64_t silenceFlags;  // one bit for each channel that holds only zeros
    // Both names share one address. The symbolicSampleSize of the ProcessData tells which one to
    // use.
    union {
        float** channelBuffers32;
        double** channelBuffers64;
    };
};

// The changes of one parameter within a block, as points in the order of their offsets. Values are
// normalized, from 0 to 1.
class IParamValueQueue : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0x01263A18, 0xED074F6F, 0x98C9D356, 0x4686F9BA};

    virtual std::uint32_t getParameterId() = 0;
    virtual std::int32_t getPointCount() = 0;
    virtual tresult getPoint(std::int32_t index, std::int32_t& sampleOffset, double& value) = 0;
    // The index is an answer: the place that the new point got.
    virtual tresult addPoint(std::int32_t sampleOffset, double value, std::int32_t& index) = 0;
};

class IParameterChanges : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0xA4779663, 0x0BB64A56, 0xB44384A8, 0x466FEB9D};

    virtual std::int32_t getParameterCount() = 0;
    // Borrowed means that the caller doesn't release the queue and doesn't keep it after the
    // process call.
    virtual IParamValueQueue* getParameterData(std::int32_t index) = 0;                            // borrowed
    virtual IParamValueQueue* addParameterData(const std::uint32_t& id, std::int32_t& index) = 0;  // borrowed
};

// Not laid out like NoteOffEvent: velocity is at byte 8 here and at 4 there, so code for both must
// read each through its own union member. A noteId of -1 means that there is none.
struct NoteOnEvent {
    std::int16_t channel;
    std::int16_t pitch;
    float tuning;
    float velocity;
    std::int32_t length;
    std::int32_t noteId;
};

struct NoteOffEvent {
    std::int16_t channel;
    std::int16_t pitch;
    float velocity;
    std::int32_t noteId;
    float tuning;
};

struct DataEvent {
    std::uint32_t size;
    std::uint32_t type;
    // Points outside the event, so a copy of the event doesn't copy the bytes.
    const std::uint8_t* bytes;
};

struct PolyPressureEvent {
    std::int16_t channel;
    std::int16_t pitch;
    float pressure;
    std::int32_t noteId;
};

struct NoteExpressionValueEvent {
    std::uint32_t typeId;
    std::int32_t noteId;
    double value;
};

struct NoteExpressionTextEvent {
    std::uint32_t typeId;
    std::int32_t noteId;
    // Four bytes of padding follow, since the pointer must start at a multiple of 8. ChordEvent
    // needs none: its four 16-bit fields fill 8 bytes exactly.
    std::uint32_t textLen;
    const char16_t* text;
};

struct ChordEvent {
    std::int16_t root;
    std::int16_t bassNote;
    std::int16_t mask;
    std::uint16_t textLen;
    const char16_t* text;
};

struct ScaleEvent {
    std::int16_t root;
    std::int16_t mask;
    std::uint16_t textLen;
    const char16_t* text;
};

struct MidiControllerOutEvent {
    // Unsigned, unlike its neighbours, so it can hold numbers above 127.
    std::uint8_t controller;
    std::int8_t channel;
    std::int8_t value;
    std::int8_t value2;
};

enum class EventType : std::uint16_t {
    NoteOn = 0,
    NoteOff = 1,
    Data = 2,
    PolyPressure = 3,
    NoteExpressionValue = 4,
    NoteExpressionText = 5,
    Chord = 6,
    Scale = 7,
    // The highest 16-bit number, which fits because the underlying type is unsigned.
    MidiControllerOut = 65535,
};

struct Event {
    std::int32_t busIndex;
    std::int32_t sampleOffset;
    double ppqPosition;
    std::uint16_t flags;  // 1: played live
    // Look at this before the union: it says which member was written.
    EventType type;
    union {
        NoteOnEvent noteOn;
        NoteOffEvent noteOff;
        DataEvent data;
        PolyPressureEvent polyPressure;
        NoteExpressionValueEvent noteExpressionValue;
        NoteExpressionTextEvent noteExpressionText;
        ChordEvent chord;
        ScaleEvent scale;
        MidiControllerOutEvent midiControllerOut;
    };
};

class IEventList : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0x3A2C4214, 0x346349FE, 0xB2C4F397, 0xB9695A44};

    virtual std::int32_t getEventCount() = 0;
    // Fills the caller's event, but texts and bytes inside it remain pointers to memory that the
    // caller doesn't own.
    virtual tresult getEvent(std::int32_t index, Event& event) = 0;
    virtual tresult addEvent(Event& event) = 0;
};

// Three bits tell what the transport does; the others tell which fields of ProcessContext are
// filled. A state of 0x402 means that it plays and that tempo can be read.
enum ContextState : std::uint32_t {
    kPlaying = 0x2,
    kCycleActive = 0x4,
    kRecording = 0x8,
    kSystemTimeValid = 0x100,
    kProjectTimeMusicValid = 0x200,
    kTempoValid = 0x400,
    kBarPositionValid = 0x800,
    // Apart from kCycleActive, since the cycle's range can be known while looping is off.
    kCycleValid = 0x1000,
    kTimeSigValid = 0x2000,
    kSmpteValid = 0x4000,
    kClockValid = 0x8000,
    kContTimeValid = 0x20000,
    kChordValid = 0x40000,
};

struct Chord {
    std::uint8_t keyNote;
    std::uint8_t rootNote;
    std::int16_t mask;
};

struct FrameRate {
    // The nominal rate: 29.97 frames with drop are 30 here, with flags 1 + 2 = 3.
    std::uint32_t framesPerSecond;
    std::uint32_t flags;  // 1 pull-down, 2 drop
};

// A field whose state bit is missing may hold anything.
struct ProcessContext {
    std::uint32_t state;
    // This and projectTimeSamples have no state bit and are valid in each context.
    double sampleRate;
    std::int64_t projectTimeSamples;
    std::int64_t systemTime;  // ns
    // Runs on when the cycle starts over, where projectTimeSamples jumps back.
    std::int64_t continousTimeSamples;
    double projectTimeMusic;  // this and the next positions: quarter notes
    double barPositionMusic;
    double cycleStartMusic;
    double cycleEndMusic;
    double tempo;  // beats per minute
    std::int32_t timeSigNumerator;
    std::int32_t timeSigDenominator;
    Chord chord;
    std::int32_t smpteOffsetSubframes;
    FrameRate frameRate;
    std::int32_t samplesToNextClock;
};

// Every pointer may be null. A call without samples only carries parameter changes.
struct ProcessData {
    ProcessMode processMode;
    SampleSize symbolicSampleSize;
    std::int32_t numSamples;
    std::int32_t numInputs;  // buses, maybe fewer than the plug-in has
    std::int32_t numOutputs;
    // An array of numInputs buses, each with its own channel count.
    AudioBusBuffers* inputs;
    AudioBusBuffers* outputs;
    IParameterChanges* inputParameterChanges;
    IParameterChanges* outputParameterChanges;
    IEventList* inputEvents;
    IEventList* outputEvents;
    ProcessContext* processContext;
};

class IAudioProcessor : public FUnknown {
public:
    using Parent = FUnknown;
    static constexpr YUid iid{0x42043F99, 0xB7DA453C, 0xA569E79D, 0x9AAEC33D};

    // The arrays hold numIns and numOuts entries, one for each bus. After a refusal the host can
    // ask getBusArrangement what the plug-in has instead.
    virtual tresult setBusArrangements(SpeakerArrangement* inputs, std::int32_t numIns, SpeakerArrangement* outputs,
                                       std::int32_t numOuts) = 0;
    virtual tresult getBusArrangement(BusDirection direction, std::int32_t index, SpeakerArrangement& arrangement) = 0;
    virtual tresult canProcessSampleSize(SampleSize size) = 0;
    virtual std::uint32_t getLatencySamples() = 0;
    virtual tresult setupProcessing(ProcessSetup& setup) = 0;
    virtual tresult setProcessing(TBool on) = 0;
    // Runs on the audio thread in real time, so an implementation must not wait or allocate
    // memory.
    virtual tresult process(ProcessData& data) = 0;
    virtual std::uint32_t getTailSamples() = 0;
};

// Sizes alone would miss two swapped fields of the same type, so offsets are checked too.
static_assert(sizeof(BusInfo) == 276 && offsetof(BusInfo, direction) == 4 && offsetof(BusInfo, channelCount) == 8);
static_assert(offsetof(BusInfo, name) == 12 && offsetof(BusInfo, busType) == 268 && offsetof(BusInfo, flags) == 272);
static_assert(sizeof(RoutingInfo) == 12 && offsetof(RoutingInfo, busIndex) == 4 && offsetof(RoutingInfo, channel) == 8);
static_assert(sizeof(ProcessSetup) == 24 && offsetof(ProcessSetup, symbolicSampleSize) == 4);
static_assert(offsetof(ProcessSetup, maxSamplesPerBlock) == 8 && offsetof(ProcessSetup, sampleRate) == 16);
static_assert(sizeof(AudioBusBuffers) == 24 && offsetof(AudioBusBuffers, silenceFlags) == 8);
static_assert(offsetof(AudioBusBuffers, channelBuffers32) == 16);

// Five 32-bit fields end at 20 and the first pointer starts at 24. Seven pointers of 8 bytes then
// make 80, so this holds for 64-bit builds.
static_assert(sizeof(ProcessData) == 80 && offsetof(ProcessData, symbolicSampleSize) == 4);
static_assert(offsetof(ProcessData, numSamples) == 8 && offsetof(ProcessData, numInputs) == 12);
static_assert(offsetof(ProcessData, numOutputs) == 16 && offsetof(ProcessData, inputs) == 24);
static_assert(offsetof(ProcessData, outputs) == 32 && offsetof(ProcessData, inputParameterChanges) == 40);
static_assert(offsetof(ProcessData, outputParameterChanges) == 48 && offsetof(ProcessData, inputEvents) == 56);
static_assert(offsetof(ProcessData, outputEvents) == 64 && offsetof(ProcessData, processContext) == 72);

// The last field ends at 108; the doubles' alignment rounds the size up to 112.
static_assert(sizeof(ProcessContext) == 112 && offsetof(ProcessContext, sampleRate) == 8);
static_assert(offsetof(ProcessContext, projectTimeSamples) == 16 && offsetof(ProcessContext, systemTime) == 24);
static_assert(offsetof(ProcessContext, continousTimeSamples) == 32);
static_assert(offsetof(ProcessContext, projectTimeMusic) == 40 && offsetof(ProcessContext, barPositionMusic) == 48);
static_assert(offsetof(ProcessContext, cycleStartMusic) == 56 && offsetof(ProcessContext, cycleEndMusic) == 64);
static_assert(offsetof(ProcessContext, tempo) == 72 && offsetof(ProcessContext, timeSigNumerator) == 80);
static_assert(offsetof(ProcessContext, timeSigDenominator) == 84 && offsetof(ProcessContext, chord) == 88);
static_assert(offsetof(ProcessContext, smpteOffsetSubframes) == 92 && offsetof(ProcessContext, frameRate) == 96);
static_assert(offsetof(ProcessContext, samplesToNextClock) == 104);
static_assert(sizeof(Chord) == 4 && offsetof(Chord, rootNote) == 1 && offsetof(Chord, mask) == 2);
static_assert(sizeof(FrameRate) == 8 && offsetof(FrameRate, flags) == 4);

// The type ends at 20 and the union starts at 24, as its members need multiples of 8. Its largest
// member has 24 bytes, so the whole is 48.
static_assert(sizeof(Event) == 48 && offsetof(Event, sampleOffset) == 4 && offsetof(Event, ppqPosition) == 8);
static_assert(offsetof(Event, flags) == 16 && offsetof(Event, type) == 18 && offsetof(Event, noteOn) == 24);
static_assert(sizeof(NoteOnEvent) == 20 && offsetof(NoteOnEvent, pitch) == 2 && offsetof(NoteOnEvent, tuning) == 4);
static_assert(offsetof(NoteOnEvent, velocity) == 8 && offsetof(NoteOnEvent, length) == 12);
static_assert(offsetof(NoteOnEvent, noteId) == 16);
static_assert(sizeof(NoteOffEvent) == 16 && offsetof(NoteOffEvent, pitch) == 2);
static_assert(offsetof(NoteOffEvent, velocity) == 4 && offsetof(NoteOffEvent, noteId) == 8);
static_assert(offsetof(NoteOffEvent, tuning) == 12);
static_assert(sizeof(DataEvent) == 16 && offsetof(DataEvent, type) == 4 && offsetof(DataEvent, bytes) == 8);
static_assert(sizeof(PolyPressureEvent) == 12 && offsetof(PolyPressureEvent, pitch) == 2);
static_assert(offsetof(PolyPressureEvent, pressure) == 4 && offsetof(PolyPressureEvent, noteId) == 8);
static_assert(sizeof(NoteExpressionValueEvent) == 16 && offsetof(NoteExpressionValueEvent, noteId) == 4);
static_assert(offsetof(NoteExpressionValueEvent, value) == 8);
static_assert(sizeof(NoteExpressionTextEvent) == 24 && offsetof(NoteExpressionTextEvent, noteId) == 4);
static_assert(offsetof(NoteExpressionTextEvent, textLen) == 8 && offsetof(NoteExpressionTextEvent, text) == 16);
static_assert(sizeof(ChordEvent) == 16 && offsetof(ChordEvent, bassNote) == 2 && offsetof(ChordEvent, mask) == 4);
static_assert(offsetof(ChordEvent, textLen) == 6 && offsetof(ChordEvent, text) == 8);
static_assert(sizeof(ScaleEvent) == 16 && offsetof(ScaleEvent, mask) == 2 && offsetof(ScaleEvent, textLen) == 4);
static_assert(offsetof(ScaleEvent, text) == 8);
// Four single bytes leave no room for padding, so the size stays 4 in whatever order they stand;
// the offsets settle the order.
static_assert(sizeof(MidiControllerOutEvent) == 4 && offsetof(MidiControllerOutEvent, channel) == 1);
static_assert(offsetof(MidiControllerOutEvent, value) == 2 && offsetof(MidiControllerOutEvent, value2) == 3);

}  // namespace Vst3
