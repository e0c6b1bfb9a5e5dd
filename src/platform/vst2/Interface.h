/*
 * Declares the structures, function types and numbers through which a VST 2 host and a plug-in
 * talk. The host passes its callback to the entry function and receives an AEffect, through whose
 * function pointers it then makes its calls. Requests travel as opcodes in both directions, and
 * their meaning decides how index, value, pointer and option are read. Events, time and properties
 * are passed by address, so both sides must agree on every offset.
 */
#pragma once

#include <cstddef>
#include <cstdint>

// The binary interface of VST 2.4 on 64-bit Linux: what a host and a plug-in hand each other. Sizes and places of the
// fields are fixed by every host there is; the assertions at the end hold them.
namespace Vst2 {

// Declared ahead because the function types below take a pointer to the very structure that stores
// them.
struct AEffect;

// The host's callback and the plug-in's dispatcher have the same form.
using Dispatcher = std::intptr_t (*)(AEffect* effect, std::int32_t opcode, std::int32_t index, std::intptr_t value,
                                     void* pointer, float option);
using ProcessFunction = void (*)(AEffect* effect, float** inputs, float** outputs, std::int32_t frames);
using ProcessDoubleFunction = void (*)(AEffect* effect, double** inputs, double** outputs, std::int32_t frames);
using SetParameterFunction = void (*)(AEffect* effect, std::int32_t index, float value);
using GetParameterFunction = float (*)(AEffect* effect, std::int32_t index);

// What a library exports under the names VSTPluginMain and main.
using EntryFunction = AEffect* (*)(Dispatcher host);

// One character per byte from the highest down. A little-endian machine therefore stores the bytes
// as "PtsV", so compare it as a number and not as text.
inline constexpr std::int32_t kEffectMagic = 0x56737450;  // "VstP"
// The decimal digits are the parts of the version: 2400 is 2.4, as 2300 would be 2.3. It is the
// form GetVstVersion answers in.
inline constexpr std::int32_t kVersion = 2400;

// Single bits, combined in AEffect::flags: a synth with an editor that can replace its outputs has
// 0x1 + 0x10 + 0x100 = 0x111.
enum EffectFlag : std::int32_t {
    kHasEditor = 0x1,
    kCanReplacing = 0x10,
    kProgramChunks = 0x20,  // the state is one block of bytes
    kIsSynth = 0x100,
    kNoSoundInStop = 0x200,
    kCanDoubleReplacing = 0x1000,
};

struct AEffect {
    // Four bytes of padding follow, since the pointer after it has to start at a multiple of 8.
    std::int32_t magic;
    Dispatcher dispatcher;
    ProcessFunction process;  // adds to the outputs
    SetParameterFunction setParameter;
    GetParameterFunction getParameter;
    std::int32_t numPrograms;
    std::int32_t numParams;
    std::int32_t numInputs;
    std::int32_t numOutputs;
    // Holds EffectFlag bits. Here too four bytes of padding follow, which puts hostData at 64 and
    // not at 60.
    std::int32_t flags;
    std::intptr_t hostData[2];  // the host's own; it takes 0 as "not known yet"
    std::int32_t initialDelay;  // latency in samples
    std::int32_t realQualities;
    std::int32_t offQualities;
    float ioRatio;
    // For the plug-in's own use: the functions above are plain pointers without an instance, and
    // can find theirs through this field.
    void* object;
    void* user;
    std::int32_t uniqueID;
    std::int32_t version;
    // Overwrites the outputs, where process adds to them. kCanReplacing announces it, and
    // kCanDoubleReplacing the variant for doubles below.
    ProcessFunction processReplacing;
    ProcessDoubleFunction processDoubleReplacing;
    // Fills the structure from 136 up to its 192 bytes; a new field would have to be taken out of
    // this room.
    char future[56];
};

// What a host asks of a plug-in. Left out are the numbers that nobody sends any more.
enum class EffectOpcode : std::int32_t {
    Open = 0,
    // The last call for an effect: the host must not use the AEffect after it.
    Close = 1,
    SetProgram = 2,
    GetProgram = 3,
    SetProgramName = 4,
    GetProgramName = 5,
    GetParamLabel = 6,
    GetParamDisplay = 7,
    GetParamName = 8,
    // The rate comes in option, as a float, whereas SetBlockSize brings its number in value.
    SetSampleRate = 10,
    SetBlockSize = 11,
    // A value of 1 switches processing on and 0 switches it off. Rate and block size are set while
    // it is off.
    MainsChanged = 12,
    // The pointer is an ERect**, into which the plug-in writes the address of a rectangle of its
    // own. That rectangle must therefore live on after the call.
    EditGetRect = 13,
    EditOpen = 14,
    EditClose = 15,
    EditIdle = 19,
    // The pointer is a void** that receives the address of the plug-in's bytes, and the answer is
    // their number. An index of 0 asks for the whole bank, 1 for the current program.
    GetChunk = 23,
    // Here the host owns the bytes: pointer is their address and value their number.
    SetChunk = 24,
    // The pointer is a VstEvents, whose events belong to the processing call that follows.
    ProcessEvents = 25,
    CanBeAutomated = 26,
    String2Parameter = 27,
    GetProgramNameIndexed = 29,
    GetInputProperties = 33,
    GetOutputProperties = 34,
    GetPlugCategory = 35,
    // Both value and pointer carry addresses of a VstSpeakerArrangement, the first for the inputs
    // and the second for the outputs.
    SetSpeakerArrangement = 42,
    SetBypass = 44,
    GetEffectName = 45,
    GetVendorString = 47,
    GetProductString = 48,
    GetVendorVersion = 49,
    // The pointer is a text naming an ability. 1 means yes, -1 no and 0 that it isn't known.
    CanDo = 51,
    // 0 says nothing about the tail, so an effect without one answers 1.
    GetTailSize = 52,
    GetParameterProperties = 56,
    GetVstVersion = 58,
    EditKeyDown = 59,
    EditKeyUp = 60,
    GetSpeakerArrangement = 69,
    StartProcess = 71,
    StopProcess = 72,
    SetProcessPrecision = 77,
};

// What a plug-in asks of its host.
enum class HostOpcode : std::int32_t {
    // The parameter's number is in index and its new value in option.
    Automate = 0,
    Version = 1,
    CurrentId = 2,
    Idle = 3,
    WantMidi = 6,
    // The answer is the address of a VstTimeInfo, or 0 if the host has none, so test it before
    // reading. Value names the wanted fields as TimeFlag bits.
    GetTime = 7,
    ProcessEvents = 8,
    IOChanged = 13,
    // The width goes in index and the height in value.
    SizeWindow = 15,
    GetSampleRate = 16,
    GetBlockSize = 17,
    GetCurrentProcessLevel = 23,
    GetVendorString = 32,
    GetProductString = 33,
    GetVendorVersion = 34,
    CanDo = 37,
    UpdateDisplay = 42,
    // Encloses the Automate calls of one gesture, with the parameter in index; each needs its
    // EndEdit.
    BeginEdit = 43,
    EndEdit = 44,
};

// What GetCurrentProcessLevel answers. Many hosts don't know it: Ardour says 0, OBS Studio always 1.
enum class ProcessLevel : std::int32_t { Unknown = 0, User = 1, Realtime = 2, Prefetch = 3, Offline = 4 };

enum class Category : std::int32_t { Unknown = 0, Effect = 1, Synth = 2, Mastering = 4, Shell = 10 };

// The editor's size in pixels.
struct ERect {
    // The vertical edge comes first, so the order is not left, top. The width is right - left, and
    // 16 bits end at 32767.
    std::int16_t top;
    std::int16_t left;
    std::int16_t bottom;
    std::int16_t right;
};

// Tells which structure a VstEvent really is, and so has to be read before its pointer is cast.
enum EventType : std::int32_t { kMidiType = 1, kSysExType = 6 };

// The beginning that events of all types share.
struct VstEvent {
    std::int32_t type;
    std::int32_t byteSize;
    std::int32_t deltaFrames;  // place in the next block, in samples
    std::int32_t flags;
};

struct VstMidiEvent {
    std::int32_t type;
    std::int32_t byteSize;
    std::int32_t deltaFrames;
    std::int32_t flags;
    std::int32_t noteLength;
    std::int32_t noteOffset;
    // A note-on for key 60 with velocity 100 on the first channel is 0x90, 60, 100, 0.
    std::uint8_t midiData[4];  // up to three bytes, the rest 0
    std::int8_t detune;        // cents
    std::uint8_t noteOffVelocity;
    std::uint8_t reserved[2];
};

struct VstMidiSysexEvent {
    std::int32_t type;
    std::int32_t byteSize;
    std::int32_t deltaFrames;
    std::int32_t flags;
    // Counts the bytes at sysexDump, which lie outside the event: copying the structure copies
    // only their address.
    std::int32_t dumpBytes;
    std::intptr_t reserved1;
    char* sysexDump;
    std::intptr_t reserved2;
};

// A host allocates as many pointers as there are events.
struct VstEvents {
    // Gives the true length of the array below, whose 2 is only nominal. Five events take 16 + 5 *
    // 8 = 56 bytes, while sizeof answers 32 for any number.
    std::int32_t numEvents;
    std::intptr_t reserved;
    VstEvent* events[2];
};

// The bits below 0x100 are states of the transport and of automation. Those from 0x100 up say
// which fields of VstTimeInfo are filled.
enum TimeFlag : std::int32_t {
    kTransportChanged = 0x1,
    kTransportPlaying = 0x2,
    kTransportCycleActive = 0x4,
    kTransportRecording = 0x8,
    kAutomationWriting = 0x40,
    kAutomationReading = 0x80,
    kNanosValid = 0x100,
    kPpqPosValid = 0x200,
    kTempoValid = 0x400,
    kBarsValid = 0x800,
    kCyclePosValid = 0x1000,
    kTimeSigValid = 0x2000,
    kSmpteValid = 0x4000,
    kClockValid = 0x8000,
};

// A field whose flag is missing may hold anything, also a tempo or a denominator of 0.
struct VstTimeInfo {
    // No TimeFlag bit belongs to this field or to the sample rate.
    double samplePos;
    double sampleRate;
    double nanoSeconds;
    // At 120 beats per minute and 48000 Hz a quarter note lasts 24000 samples, so a block of 512
    // advances this by about 0.021.
    double ppqPos;  // this and the next positions: quarter notes
    double tempo;   // beats per minute
    double barStartPos;
    double cycleStartPos;
    double cycleEndPos;
    std::int32_t timeSigNumerator;
    std::int32_t timeSigDenominator;
    std::int32_t smpteOffset;
    std::int32_t smpteFrameRate;
    // Counts to the nearest MIDI clock, of which a quarter note has 24: at 120 beats per minute
    // and 48000 Hz they are 1000 samples apart.
    std::int32_t samplesToNextClock;
    std::int32_t flags;
};

// Bits for VstPinProperties::flags; arrangementType there counts only when kPinUseSpeaker is set.
enum PinFlag : std::int32_t { kPinIsActive = 1, kPinIsStereo = 2, kPinUseSpeaker = 4 };

enum SpeakerArrangementType : std::int32_t {
    kArrangementUserDefined = -2,
    kArrangementEmpty = -1,
    kArrangementMono = 0,
    kArrangementStereo = 1,
    kArrangement80Music = 25,
};

struct VstPinProperties {
    // The terminating zero needs a place too, which leaves 63 characters here and 7 in shortLabel.
    char label[64];
    std::int32_t flags;
    std::int32_t arrangementType;
    char shortLabel[8];
    char future[48];
};

struct VstSpeakerProperties {
    float azimuth;
    float elevation;
    float radius;
    float reserved;
    char name[64];
    std::int32_t type;
    char future[28];
};

// A host may allocate only as many speakers as there are channels: read no further.
struct VstSpeakerArrangement {
    // Two channels may come with only 8 + 2 * 112 = 232 bytes, so copying the whole structure of
    // 904 could read past the host's memory.
    std::int32_t type;
    std::int32_t numChannels;
    VstSpeakerProperties speakers[8];
};

struct VstParameterProperties {
    float stepFloat;
    float smallStepFloat;
    float largeStepFloat;
    char label[64];
    // Says which of the optional fields around it are filled, so it has to be read before them.
    std::int32_t flags;
    std::int32_t minInteger;
    std::int32_t maxInteger;
    std::int32_t stepInteger;
    std::int32_t largeStepInteger;
    char shortLabel[8];
    std::int16_t displayIndex;
    std::int16_t category;
    std::int16_t numParametersInCategory;
    std::int16_t reserved;
    char categoryLabel[24];
    char future[16];
};

struct VstPatchChunkInfo {
    // The identifier and version below tell whose state a chunk is, so they can be compared before
    // its bytes are read.
    std::int32_t version;
    std::int32_t pluginUniqueID;
    std::int32_t pluginVersion;
    std::int32_t numElements;
    char future[48];
};

// These numbers assume pointers of 8 bytes, so a 32-bit build stops here instead of misreading the
// host's memory at run time.
static_assert(sizeof(AEffect) == 192 && offsetof(AEffect, dispatcher) == 8 && offsetof(AEffect, process) == 16);
static_assert(offsetof(AEffect, setParameter) == 24 && offsetof(AEffect, getParameter) == 32);
static_assert(offsetof(AEffect, numPrograms) == 40 && offsetof(AEffect, numParams) == 44);
static_assert(offsetof(AEffect, numInputs) == 48 && offsetof(AEffect, numOutputs) == 52);
static_assert(offsetof(AEffect, flags) == 56 && offsetof(AEffect, hostData) == 64);
static_assert(offsetof(AEffect, initialDelay) == 80 && offsetof(AEffect, realQualities) == 84);
static_assert(offsetof(AEffect, offQualities) == 88 && offsetof(AEffect, ioRatio) == 92);
static_assert(offsetof(AEffect, object) == 96 && offsetof(AEffect, user) == 104);
static_assert(offsetof(AEffect, uniqueID) == 112 && offsetof(AEffect, version) == 116);
static_assert(offsetof(AEffect, processReplacing) == 120 && offsetof(AEffect, processDoubleReplacing) == 128);
static_assert(offsetof(AEffect, future) == 136);

static_assert(sizeof(ERect) == 8 && offsetof(ERect, left) == 2 && offsetof(ERect, bottom) == 4);
static_assert(offsetof(ERect, right) == 6);

static_assert(sizeof(VstEvents) == 32 && offsetof(VstEvents, reserved) == 8 && offsetof(VstEvents, events) == 16);
static_assert(sizeof(VstEvent) == 16 && offsetof(VstEvent, byteSize) == 4 && offsetof(VstEvent, deltaFrames) == 8);
static_assert(offsetof(VstEvent, flags) == 12);
static_assert(sizeof(VstMidiEvent) == 32 && offsetof(VstMidiEvent, deltaFrames) == 8);
static_assert(offsetof(VstMidiEvent, flags) == 12 && offsetof(VstMidiEvent, noteLength) == 16);
static_assert(offsetof(VstMidiEvent, noteOffset) == 20 && offsetof(VstMidiEvent, midiData) == 24);
static_assert(offsetof(VstMidiEvent, detune) == 28 && offsetof(VstMidiEvent, noteOffVelocity) == 29);
static_assert(offsetof(VstMidiEvent, reserved) == 30);
// The gap from 20 to 24 is padding after dumpBytes, as the next field has 8 bytes.
static_assert(sizeof(VstMidiSysexEvent) == 48 && offsetof(VstMidiSysexEvent, dumpBytes) == 16);
static_assert(offsetof(VstMidiSysexEvent, reserved1) == 24 && offsetof(VstMidiSysexEvent, sysexDump) == 32);
static_assert(offsetof(VstMidiSysexEvent, reserved2) == 40);

// Eight doubles and six 32-bit numbers: 64 + 24 = 88, without padding.
static_assert(sizeof(VstTimeInfo) == 88 && offsetof(VstTimeInfo, sampleRate) == 8);
static_assert(offsetof(VstTimeInfo, nanoSeconds) == 16 && offsetof(VstTimeInfo, ppqPos) == 24);
static_assert(offsetof(VstTimeInfo, tempo) == 32 && offsetof(VstTimeInfo, barStartPos) == 40);
static_assert(offsetof(VstTimeInfo, cycleStartPos) == 48 && offsetof(VstTimeInfo, cycleEndPos) == 56);
static_assert(offsetof(VstTimeInfo, timeSigNumerator) == 64 && offsetof(VstTimeInfo, timeSigDenominator) == 68);
static_assert(offsetof(VstTimeInfo, smpteOffset) == 72 && offsetof(VstTimeInfo, smpteFrameRate) == 76);
static_assert(offsetof(VstTimeInfo, samplesToNextClock) == 80 && offsetof(VstTimeInfo, flags) == 84);

static_assert(sizeof(VstPinProperties) == 128 && offsetof(VstPinProperties, flags) == 64);
static_assert(offsetof(VstPinProperties, arrangementType) == 68 && offsetof(VstPinProperties, shortLabel) == 72);
static_assert(offsetof(VstPinProperties, future) == 80);

static_assert(sizeof(VstSpeakerProperties) == 112 && offsetof(VstSpeakerProperties, reserved) == 12);
static_assert(offsetof(VstSpeakerProperties, name) == 16 && offsetof(VstSpeakerProperties, type) == 80);
static_assert(offsetof(VstSpeakerProperties, future) == 84);
static_assert(sizeof(VstSpeakerArrangement) == 904 && offsetof(VstSpeakerArrangement, numChannels) == 4);
static_assert(offsetof(VstSpeakerArrangement, speakers) == 8);

// The text starts at 12 and ends at 76, five 32-bit numbers reach 96, and the four 16-bit ones
// fill 104 to 112.
static_assert(sizeof(VstParameterProperties) == 152 && offsetof(VstParameterProperties, smallStepFloat) == 4);
static_assert(offsetof(VstParameterProperties, largeStepFloat) == 8 && offsetof(VstParameterProperties, label) == 12);
static_assert(offsetof(VstParameterProperties, flags) == 76 && offsetof(VstParameterProperties, minInteger) == 80);
static_assert(offsetof(VstParameterProperties, maxInteger) == 84);
static_assert(offsetof(VstParameterProperties, stepInteger) == 88);
static_assert(offsetof(VstParameterProperties, largeStepInteger) == 92);
static_assert(offsetof(VstParameterProperties, shortLabel) == 96);
static_assert(offsetof(VstParameterProperties, displayIndex) == 104);
static_assert(offsetof(VstParameterProperties, category) == 106);
static_assert(offsetof(VstParameterProperties, numParametersInCategory) == 108);
static_assert(offsetof(VstParameterProperties, reserved) == 110);
static_assert(offsetof(VstParameterProperties, categoryLabel) == 112);
static_assert(offsetof(VstParameterProperties, future) == 136);
static_assert(sizeof(VstPatchChunkInfo) == 64 && offsetof(VstPatchChunkInfo, pluginUniqueID) == 4);
static_assert(offsetof(VstPatchChunkInfo, pluginVersion) == 8 && offsetof(VstPatchChunkInfo, numElements) == 12);
static_assert(offsetof(VstPatchChunkInfo, future) == 16);

}  // namespace Vst2
