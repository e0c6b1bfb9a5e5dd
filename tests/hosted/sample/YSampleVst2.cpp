/*
 * Connects the shared effect to the VST 2 base class. The constructor declares parameters,
 * channels and latency, Resume empties the delay line, and then blocks and MIDI events are passed
 * on.
 */
#include "hosted/sample/YSampleVst2.h"

YSampleVst2::YSampleVst2(Vst2::Dispatcher host) : YPluginBase(host) {
    SetUniqueId(0x59536D70);
    SetParameterCount(YSampleEffect::kParameterCount);
    SetChannels(4, 2);  // the side chain isn't listened to
    SetLatency(YSampleEffect::kLatency);
}

void YSampleVst2::Resume() {
    WantMidi();
    effect_.Start();
}

void YSampleVst2::Process(const float* const* inputs, float* const* outputs, int frames, bool replacing) {
    // Only channels 0 and 1 are used. Without an input array both are null, which the effect takes
    // as silence.
    const auto input = [inputs](int channel) { return inputs ? inputs[channel] : nullptr; };
    effect_.Process({input(0), input(1)}, {outputs[0], outputs[1]}, frames, replacing);
}

void YSampleVst2::ProcessEvents(std::span<const Vst2::VstEvent* const> events) {
    // The low four bits of the status byte are the MIDI channel, so 0x90 to 0x9F all count.
    for (const Vst2::VstEvent* event : events)
        if (const Vst2::VstMidiEvent* midi = Vst2::AsMidiEvent(event); midi && (midi->midiData[0] & 0xF0) == 0x90)
            effect_.CountNote();
}

std::string YSampleVst2::GetParameterDisplay(int index) {
    return YSampleEffect::GetParameterText(index, effect_.GetParameter(index)).ToUtf8();
}

bool YSampleVst2::SetParameterText(int index, const char* text) {
    const std::optional<double> value = text ? YSampleEffect::ParseParameterText(index, YString(text)) : std::nullopt;
    if (value)
        effect_.SetParameter(index, *value);
    // A null text sets nothing and still gives true. A text without a number gives false.
    return !text || value;
}
