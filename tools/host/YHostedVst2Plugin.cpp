/*
 * Hosts a VST 2.4 library through the effect record that its entry function returns. Most requests
 * go through the record's dispatcher by way of Call, while setting parameters and processing sound
 * use its function pointers. In the other direction the plug-in calls the static Answer, which
 * finds this object in hostData[0]. Sound needs Start, then Process for each block, then Stop;
 * SendMidi collects events for the next Process, and time_ moves on with the samples played.
 */
#include "tools/host/YHostedVst2Plugin.h"

#include <cmath>
#include <cstdio>

#include "core/YException.h"

using Vst2::EffectOpcode;
using Vst2::HostOpcode;

YHostedVst2Plugin::YHostedVst2Plugin(const std::filesystem::path& path) : library_(path) {
    const auto entry = library_.Find<Vst2::EntryFunction>("VSTPluginMain");
    if (!entry)
        throw YException(YFormat(u"{0} is no VST 2.4 plug-in.", path.string()));
    effect_ = entry(Answer);
    // Nothing else in the record may be used before the magic number has proved what it is.
    if (!effect_ || effect_->magic != Vst2::kEffectMagic)
        throw YException(YFormat(u"{0} made no VST 2.4 effect.", path.string()));
    // Must come before Open, during which the plug-in may already ask Answer for things that need
    // the host.
    effect_->hostData[0] = reinterpret_cast<std::intptr_t>(this);
    Call(EffectOpcode::Open);
}

YHostedVst2Plugin::~YHostedVst2Plugin() { Call(EffectOpcode::Close); }

std::intptr_t YHostedVst2Plugin::Call(EffectOpcode opcode, int index, std::intptr_t value, void* pointer,
                                      float option) {
    return effect_->dispatcher(effect_, static_cast<std::int32_t>(opcode), index, value, pointer, option);
}

// The plug-in calls while it is being created, too: then there is no effect, or one that this host doesn't know yet.
std::intptr_t YHostedVst2Plugin::Answer(Vst2::AEffect* effect, std::int32_t opcode, std::int32_t index,
                                        std::intptr_t value, void* pointer, float) {
    auto* host = effect ? reinterpret_cast<YHostedVst2Plugin*>(effect->hostData[0]) : nullptr;
    switch (static_cast<HostOpcode>(opcode)) {
        case HostOpcode::Version:
            return Vst2::kVersion;
        case HostOpcode::GetVendorString:
        case HostOpcode::GetProductString:
            // Writes at most 64 bytes with the closing zero, the room a plug-in has to provide.
            std::snprintf(static_cast<char*>(pointer), 64, "quellform-host");
            return 1;
        case HostOpcode::GetTime:
            // The plug-in gets the address of time_ itself, so it must stay in place; Process
            // changes it only after the sound is made.
            return host ? reinterpret_cast<std::intptr_t>(&host->time_) : 0;
        case HostOpcode::GetSampleRate:
            return host ? static_cast<std::intptr_t>(host->time_.sampleRate) : 0;
        case HostOpcode::GetBlockSize:
            return host ? host->largestBlock_ : 0;
        case HostOpcode::IOChanged:
            return 1;  // the latency is read from the record whenever it is needed
        case HostOpcode::SizeWindow:
            // The width comes in index and the height in value. Without a window, onWish refuses.
            return host && host->editor_.onWish({index, static_cast<int>(value)});
        default:
            return 0;
    }
}

std::string YHostedVst2Plugin::ReadText(EffectOpcode opcode, int index) {
    // The plug-in isn't told the size of this buffer. The zeros turn a text that it doesn't write
    // into an empty one.
    char text[256] = {};
    Call(opcode, index, 0, text);
    return text;
}

std::string YHostedVst2Plugin::GetName() { return ReadText(EffectOpcode::GetEffectName); }

std::string YHostedVst2Plugin::GetParameterName(int index) { return ReadText(EffectOpcode::GetParamName, index); }

std::string YHostedVst2Plugin::GetParameterText(int index) {
    const std::string value = ReadText(EffectOpcode::GetParamDisplay, index);
    const std::string unit = ReadText(EffectOpcode::GetParamLabel, index);
    // Some displays carry the unit already: "-6.0" with "dB" becomes "-6.0 dB", while "-6.0 dB"
    // stays as it is.
    return unit.empty() || value.ends_with(unit) ? value : value + " " + unit;
}

void YHostedVst2Plugin::SetParameter(int index, double value) {
    effect_->setParameter(effect_, index, static_cast<float>(value));
}

bool YHostedVst2Plugin::SetParameterText(int index, const std::string& text) {
    // The opcode takes a writable pointer, so the plug-in gets a copy.
    std::string copy = text;
    return Call(EffectOpcode::String2Parameter, index, 0, copy.data()) == 1;
}

std::vector<std::byte> YHostedVst2Plugin::SaveState() {
    const std::byte* data = nullptr;
    // The memory stays the plug-in's own, so the bytes are copied out before any further call.
    const std::intptr_t size = Call(EffectOpcode::GetChunk, 0, 0, &data);
    if (!data || size <= 0)
        throw YException(u"The plug-in gave no state.");
    return {data, data + size};
}

void YHostedVst2Plugin::LoadState(std::span<const std::byte> state) {
    std::vector<std::byte> copy(state.begin(), state.end());
    if (Call(EffectOpcode::SetChunk, 0, static_cast<std::intptr_t>(copy.size()), copy.data()) != 1)
        throw YException(u"The plug-in refused the state.");
}

// Block size and time are stored first, since the plug-in may ask Answer for them during the calls
// below. Rate and block size must be told before MainsChanged switches the plug-in on. Each Start
// sets the time back to sample 0.
void YHostedVst2Plugin::Start(double sampleRate, int largestBlock) {
    largestBlock_ = largestBlock;
    time_ = {.sampleRate = sampleRate, .tempo = 120, .timeSigNumerator = 4, .timeSigDenominator = 4};
    time_.flags =
        Vst2::kTransportPlaying | Vst2::kPpqPosValid | Vst2::kTempoValid | Vst2::kBarsValid | Vst2::kTimeSigValid;
    Call(EffectOpcode::SetSampleRate, 0, 0, nullptr, static_cast<float>(sampleRate));
    Call(EffectOpcode::SetBlockSize, 0, largestBlock);
    Call(EffectOpcode::MainsChanged, 0, 1);
    Call(EffectOpcode::StartProcess);
}

// Undoes Start in reverse order.
void YHostedVst2Plugin::Stop() {
    Call(EffectOpcode::StopProcess);
    Call(EffectOpcode::MainsChanged, 0, 0);
}

void YHostedVst2Plugin::Process(std::span<float* const> inputs, std::span<float* const> outputs, int frames) {
    // Events go ahead of the sound they belong to. They are cleared only after processReplacing,
    // because the plug-in may keep pointers to them until then.
    if (midi_.GetCount() > 0)
        Call(EffectOpcode::ProcessEvents, 0, 0, midi_.Get());
    effect_->processReplacing(effect_, const_cast<float**>(inputs.data()), const_cast<float**>(outputs.data()), frames);
    midi_.Clear();
    time_.samplePos += frames;
    // Position in quarter notes for the next block: 44100 samples at 44100 Hz and 120 beats a
    // minute are 1 * 120 / 60 = 2.
    time_.ppqPos = time_.samplePos / time_.sampleRate * time_.tempo / 60;
    // Bars have four quarters, so position 9.5 lies in the bar that starts at 8.
    time_.barStartPos = std::floor(time_.ppqPos / 4) * 4;
}

bool YHostedVst2Plugin::SendMidi(int offset, std::span<const std::uint8_t> message) {
    return midi_.Add(offset, message);
}
