/*
 * Hosts a VST 3 plug-in whose component is also its processor and controller; others are refused.
 * Parameter changes and MIDI messages are queued between blocks, handed over by Process and then
 * cleared. Start sets up, activates the buses and switches processing on, and has to precede
 * Process, which uses the buses and the time context made there; Stop undoes the switching. Calls
 * that the plug-in must not refuse go through Check, which turns a bad result into an exception.
 */
#include "tools/host/YHostedVst3Plugin.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "core/YException.h"
#include "core/YUtf.h"
#include "platform/vst3/Text.h"
#include "tools/host/YHostStream.h"

using namespace Vst3;

namespace {

class YHostApplication final : public YObjectWith<IHostApplication> {
public:
    tresult getName(char16_t* name) override {
        // The interface passes a bare pointer; VST 3 defines the buffer as 128 UTF-16 units, and
        // the span carries that limit to the copy.
        CopyText(std::u16string_view(u"quellform-host"), std::span(name, 128));
        return kResultOk;
    }
    tresult createInstance(const char*, const char*, void** object) override {
        *object = nullptr;
        return kNoInterface;
    }
};

// Nothing needs to be kept: parameters and latency are read from the plug-in whenever they are needed.
class YHostComponentHandler final : public YObjectWith<IComponentHandler> {
public:
    tresult beginEdit(std::uint32_t) override { return kResultOk; }
    tresult performEdit(std::uint32_t, double) override { return kResultOk; }
    tresult endEdit(std::uint32_t) override { return kResultOk; }
    tresult restartComponent(std::int32_t) override { return kResultOk; }
};

void Check(tresult result, const YString& sentence) {
    if (result != kResultOk)
        throw YException(sentence);
}

// Hands the plug-in's channels to its buses in their order.
void Connect(std::vector<AudioBusBuffers>& buses, std::span<float* const> channels) {
    // Each bus gets a pointer into the one list of channels, without a copy: with buses of 2 and 1
    // channels, the first starts at entry 0 and the second at entry 2. The list must hold as many
    // channels as all the buses together. The cast is needed because the structure takes a float**
    // that isn't const.
    auto** next = const_cast<float**>(channels.data());
    for (AudioBusBuffers& bus : buses) {
        bus.silenceFlags = 0;
        bus.channelBuffers32 = next;
        next += bus.numChannels;
    }
}

}  // namespace

YHostedVst3Plugin::YHostedVst3Plugin(const std::filesystem::path& path)
    : module_(path), component_(module_.CreateEffect()) {
    const auto application = YRef<YHostApplication>::Adopt(new YHostApplication);
    // Initialised before its other interfaces are asked for and used.
    Check(component_->initialize(application.Get()), u"The plug-in can't be initialised.");
    processor_ = Query<IAudioProcessor>(component_.Get());
    controller_ = Query<IEditController>(component_.Get());
    if (!processor_ || !controller_)
        throw YException(u"Component and controller of the plug-in are not one object.");
    const auto handler = YRef<YHostComponentHandler>::Adopt(new YHostComponentHandler);
    controller_->setComponentHandler(handler.Get());
    ReadParameters();
    editor_ = std::make_unique<YHostedVst3Editor>(*controller_);
}

// Goes backwards through the constructor: the editor's view comes from the controller and must be
// gone first, then the handler is taken away, and terminate ends what initialize began.
YHostedVst3Plugin::~YHostedVst3Plugin() {
    editor_.reset();
    controller_->setComponentHandler(nullptr);
    component_->terminate();
}

void YHostedVst3Plugin::ReadParameters() {
    for (int i = 0; i < controller_->getParameterCount(); i++) {
        ParameterInfo info{};
        // The index that callers use is the position in parameters_, not the controller's own. If
        // the controller's parameter 1 can't be automated, index 1 here means its parameter 2.
        if (controller_->getParameterInfo(i, info) == kResultOk && info.flags & kCanAutomate)
            parameters_.push_back(info);
    }
}

std::string YHostedVst3Plugin::GetParameterName(int index) { return YUtf8FromUtf16(parameters_[index].title); }

std::string YHostedVst3Plugin::GetParameterText(int index) {
    // Filled with zeros, so the text is empty if the controller writes nothing.
    String128 text{};
    controller_->getParamStringByValue(parameters_[index].id, GetParameter(index), text);
    return YUtf8FromUtf16(text);
}

// A host tells both sides: the controller now, the processor with the next block.
void YHostedVst3Plugin::SetParameter(int index, double value) {
    controller_->setParamNormalized(parameters_[index].id, value);
    // Offset 0 puts the change at the start of the next block. Until Process has run, the
    // processor doesn't know of it.
    changes_.Add(parameters_[index].id, 0, value);
}

bool YHostedVst3Plugin::SetParameterText(int index, const std::string& text) {
    String128 wide{};
    CopyText(std::u16string_view(YUtf16FromUtf8(text)), std::span<char16_t>(wide));
    double value = 0;
    // The controller reads the text and gives a normalised value. If it can't, nothing has been
    // changed yet.
    if (controller_->getParamValueByString(parameters_[index].id, wide, value) != kResultOk)
        return false;
    SetParameter(index, value);
    return true;
}

std::vector<std::byte> YHostedVst3Plugin::SaveState() {
    YHostStream stream;
    Check(component_->getState(&stream), u"The plug-in gave no state.");
    return stream.Bytes();
}

void YHostedVst3Plugin::LoadState(std::span<const std::byte> state) {
    // Two streams over the same bytes, so that the controller reads from the beginning and not
    // from where the component stopped.
    YHostStream forComponent(state), forController(state);
    Check(component_->setState(&forComponent), u"The plug-in refused the state.");
    controller_->setComponentState(&forController);
}

BusInfo YHostedVst3Plugin::GetBus(BusDirection direction, int index) {
    // Stays zero when the plug-in gives no answer, so such a bus counts as one without channels.
    BusInfo info{};
    component_->getBusInfo(MediaType::Audio, direction, index, info);
    return info;
}

int YHostedVst3Plugin::CountChannels(BusDirection direction) {
    int channels = 0;
    for (int i = 0; i < component_->getBusCount(MediaType::Audio, direction); i++)
        channels += GetBus(direction, i).channelCount;
    return channels;
}

std::vector<AudioBusBuffers> YHostedVst3Plugin::MakeBuses(BusDirection direction) {
    std::vector<AudioBusBuffers> buses;
    for (int i = 0; i < component_->getBusCount(MediaType::Audio, direction); i++)
        buses.push_back({.numChannels = GetBus(direction, i).channelCount});
    return buses;
}

void YHostedVst3Plugin::Start(double sampleRate, int largestBlock) {
    // Assigning the whole structure also sets the song position back to zero, so each Start begins
    // at the first bar.
    context_ = {.state = kPlaying | kProjectTimeMusicValid | kTempoValid | kBarPositionValid | kTimeSigValid,
                .sampleRate = sampleRate,
                .tempo = 120,
                .timeSigNumerator = 4,
                .timeSigDenominator = 4};
    ProcessSetup setup{ProcessMode::Offline, SampleSize::Bits32, largestBlock, sampleRate};
    // VST 3 accepts a new setup and bus activation only while the component is inactive, so both
    // come before setActive, and setProcessing comes last.
    Check(processor_->setupProcessing(setup), u"The plug-in refused the sample rate.");
    for (BusDirection direction : {BusDirection::Input, BusDirection::Output})
        for (MediaType type : {MediaType::Audio, MediaType::Event})
            for (int i = 0; i < component_->getBusCount(type, direction); i++)
                component_->activateBus(type, direction, i, true);
    inputs_ = MakeBuses(BusDirection::Input);
    outputs_ = MakeBuses(BusDirection::Output);
    Check(component_->setActive(true), u"The plug-in can't be switched on.");
    processor_->setProcessing(true);
}

void YHostedVst3Plugin::Stop() {
    // The reverse of Start: processing ends before the component is switched off.
    processor_->setProcessing(false);
    component_->setActive(false);
}

void YHostedVst3Plugin::Process(std::span<float* const> inputs, std::span<float* const> outputs, int frames) {
    // The buffers may differ from block to block, so the buses are connected anew each time.
    Connect(inputs_, inputs);
    Connect(outputs_, outputs);
    ProcessData data{.processMode = ProcessMode::Offline,
                     .symbolicSampleSize = SampleSize::Bits32,
                     .numSamples = frames,
                     .numInputs = static_cast<std::int32_t>(inputs_.size()),
                     .numOutputs = static_cast<std::int32_t>(outputs_.size()),
                     .inputs = inputs_.data(),
                     .outputs = outputs_.data(),
                     .inputParameterChanges = &changes_,
                     .inputEvents = &events_,
                     .outputEvents = &answeredEvents_,
                     .processContext = &context_};
    Check(processor_->process(data), u"The plug-in failed while it processed a block.");
    // What was queued has been delivered; left in place, it would be played again with the next
    // block. Events that the plug-in sent are dropped.
    changes_.Clear();
    events_.Clear();
    answeredEvents_.Clear();
    context_.projectTimeSamples += frames;
    // In quarter notes: at 48000 Hz and a tempo of 120, 120000 samples are 2.5 seconds or 5
    // quarters.
    context_.projectTimeMusic = context_.projectTimeSamples / context_.sampleRate * context_.tempo / 60;
    // The start of the current bar of four quarters: position 5 gives 4.
    context_.barPositionMusic = std::floor(context_.projectTimeMusic / 4) * 4;
}

// VST 3 knows notes as events and everything else as parameters that the plug-in names for a controller.
bool YHostedVst3Plugin::SendMidi(int offset, std::span<const std::uint8_t> message) {
    std::uint8_t bytes[3] = {};
    // Missing bytes count as zero and those after the third are ignored, so the code below can
    // read all three.
    std::copy_n(message.begin(), std::min<std::size_t>(message.size(), 3), bytes);
    // The status byte holds the kind in its upper half and the channel in its lower: 0x93 is a
    // note-on for channel 3, counted from 0.
    const std::int16_t channel = bytes[0] & 0x0F, data = bytes[1];
    const int kind = bytes[0] & 0xF0;
    if (kind == 0x80 || kind == 0x90) {
        if (component_->getBusCount(MediaType::Event, BusDirection::Input) == 0)
            return false;
        Event event{.sampleOffset = offset, .flags = 1};
        const float velocity = bytes[2] / 127.0f;
        // By the MIDI standard a note-on with velocity 0 ends the note, so it is sent as a
        // note-off.
        if (kind == 0x90 && velocity > 0) {
            event.type = EventType::NoteOn;
            // A noteId of -1 means that there is none; the note-off is matched by channel and
            // pitch.
            event.noteOn = {.channel = channel, .pitch = data, .velocity = velocity, .noteId = -1};
        } else {
            event.type = EventType::NoteOff;
            event.noteOff = {.channel = channel, .pitch = data, .velocity = velocity, .noteId = -1};
        }
        return events_.addEvent(event) == kResultOk;
    }

    // Each row gives the controller number to ask for and the value scaled to 0 to 1. Pitch bend
    // joins two 7-bit halves, the low one first: bytes 0 and 64 give 8192 / 16383, about the
    // middle, and 127 and 127 give 1. Kinds without a row, such as program change, are answered
    // with false.
    struct {
        int kind;
        std::int16_t controller;
        double value;
    } const kinds[] = {{0xB0, data, bytes[2] / 127.0},
                       {0xD0, kAftertouch, data / 127.0},
                       {0xE0, kPitchBend, (data + 128 * bytes[2]) / 16383.0}};
    const auto found = std::ranges::find(kinds, kind, [](const auto& row) { return row.kind; });
    const auto mapping = Query<IMidiMapping>(component_.Get());
    std::uint32_t id = 0;
    // The order matters: found and mapping are tested before the call that uses them.
    if (found == std::end(kinds) || !mapping ||
        mapping->getMidiControllerAssignment(0, channel, found->controller, id) != kResultOk)
        return false;
    // Reaches the processor with the next block; unlike SetParameter, this doesn't tell the
    // controller.
    changes_.Add(id, offset, found->value);
    return true;
}
