/*
 * Connects the shared effect to the VST 3 base class. Initialize declares the buses and
 * parameters, activation empties the delay line, and each block first counts its notes and then
 * processes the main buses. Parameter ids below kParameterCount are the effect's own indexes,
 * kBypass is the bypass switch, and the ids from kFirstController on stand for MIDI controllers,
 * which read as 0 and ignore what is set.
 */
#include "hosted/sample/YSampleVst3.h"

#include <algorithm>

#include "core/YStringFormatRef.h"
#include "platform/vst3/YProcessReaders.h"

using namespace Vst3;

namespace {

constexpr std::uint32_t kBypass = 0x7FFF;
// The controller ids count up from here and must end before kBypass, which is 32767.
constexpr std::uint32_t kFirstController = 10000;

bool IsEffectParameter(std::uint32_t id) { return id < YSampleEffect::kParameterCount; }

template <class Pointer>
std::array<Pointer, 2> FirstBus(const AudioBusBuffers* buses, int count) {
    // Channels that the bus doesn't have stay null. A mono bus gives its one pointer and a null,
    // and further channels are left out.
    std::array<Pointer, 2> channels{};
    if (buses && count > 0 && buses->channelBuffers32)
        std::copy_n(buses->channelBuffers32, std::min(buses->numChannels, 2), channels.begin());
    return channels;
}

// Any wish but mono becomes stereo. There must not be more wishes than buses.
void Rearrange(std::vector<YBus>& buses, std::span<const SpeakerArrangement> wishes) {
    for (std::size_t i = 0; i < wishes.size(); i++)
        buses[i].arrangement = wishes[i] == kMono ? kMono : kStereo;
}

}  // namespace

bool YSampleVst3::Initialize(FUnknown*) {
    Buses().AddAudio(BusDirection::Input, u"Stereo In", kStereo);
    Buses().AddAudio(BusDirection::Input, u"Sidechain", kStereo, BusType::Aux, 0);
    Buses().AddAudio(BusDirection::Output, u"Stereo Out", kStereo);
    Buses().AddEvents(BusDirection::Input, u"Midi In", 16);
    // The defaults come from the effect itself, so the host is told the values that are really in
    // use.
    for (int i = 0; i < YSampleEffect::kParameterCount; i++)
        Parameters().Add(i, YSampleEffect::GetParameterName(i), 0, effect_.GetParameter(i), kCanAutomate);
    Parameters().Add(kBypass, u"Bypass", 1, 0, kCanAutomate | kIsBypass);
    // VST 3 delivers MIDI controllers as parameter changes, so each needs a parameter. The first
    // has id 10000 and the name "Controller 1".
    for (int i = 0; i < kMidiControllerCount; i++)
        Parameters().Add(kFirstController + i, YFormat(u"Controller {0}", i + 1), 0, 0, 0);
    return true;
}

void YSampleVst3::SetActive(bool on) {
    if (on)
        effect_.Start();
}

void YSampleVst3::RequestArrangements(std::span<const SpeakerArrangement> inputs,
                                      std::span<const SpeakerArrangement> outputs) {
    Rearrange(Buses().Get(MediaType::Audio, BusDirection::Input), inputs);
    Rearrange(Buses().Get(MediaType::Audio, BusDirection::Output), outputs);
}

void YSampleVst3::Process(const ProcessData& data) {
    VisitEvents(data.inputEvents, [this](const Event& event) {
        if (event.type == EventType::NoteOn)
            effect_.CountNote();
    });
    // Only the first bus of each direction is passed on, so the side chain isn't heard. The output
    // is replaced, as VST 3 has no adding mode.
    effect_.Process(FirstBus<const float*>(data.inputs, data.numInputs),
                    FirstBus<float*>(data.outputs, data.numOutputs), data.numSamples, true);
}

double YSampleVst3::GetParameter(std::uint32_t id) {
    if (id == kBypass)
        return effect_.IsBypassed();
    return IsEffectParameter(id) ? effect_.GetParameter(static_cast<int>(id)) : 0;
}

void YSampleVst3::SetParameter(std::uint32_t id, double value) {
    if (id == kBypass)
        effect_.SetBypassed(value > 0.5);
    if (IsEffectParameter(id))
        effect_.SetParameter(static_cast<int>(id), value);
}

std::u16string YSampleVst3::GetParameterText(std::uint32_t id, double value) {
    const YString text = IsEffectParameter(id) ? YSampleEffect::GetParameterText(static_cast<int>(id), value)
                                               : YFormat(u"{0;.2}", value);
    return std::u16string(text);
}

std::optional<double> YSampleVst3::ParseParameterText(std::uint32_t id, std::u16string_view text) {
    if (IsEffectParameter(id))
        return YSampleEffect::ParseParameterText(static_cast<int>(id), YString(text));
    // The count tells a real 0 from a text without a number.
    int read = 0;
    const auto number = static_cast<double>(YString(text).ToInt64(10, &read));
    return read > 0 ? std::optional(number) : std::nullopt;
}

std::optional<std::uint32_t> YSampleVst3::GetControllerParameter(int controller) {
    // Has to match the ids given out in Initialize: controller 7 is parameter 10007.
    return kFirstController + controller;
}
