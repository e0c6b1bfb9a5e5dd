// rooms: host
#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>
#include <vector>

#include "effect/QuellformAudioEffectPlugin.h"
#include "host/YAudioPluginVST3Adapter.h"
#include "host/YAudioPluginVSTAdapter.h"

// What each plug-in format costs on top of the plug-in object, for a block in bypass.
namespace {

// Drives the same plug-in through a VST 2.4 and a VST 3 adapter and compares the time of a block
// with a direct ProcessBlock call on that object. Each format sets up its adapter and hands
// Measure a callable that processes one block. Measure prints the difference of the medians and
// tells whether it is within the limit, and main turns the two answers into the exit code.
constexpr int kBlock = 512;
constexpr int kBlocks = 20000;
constexpr double kMost = 5;  // microseconds

intptr_t CallEffect(void* instance, int32_t opcode, YPluginNotifyParams* block) {
    // A null instance means that there is no object yet: one is made, and it receives this same
    // opcode.
    YPlugin* effect = instance ? static_cast<YPlugin*>(instance) : new QuellformAudioEffectPlugin(kFullEdition);
    return effect->Dispatch(static_cast<YPluginOpcode>(opcode), *block);
}

// Answers the question for the version and returns 0 for the rest.
std::intptr_t Host(Vst2::AEffect*, std::int32_t opcode, std::int32_t, std::intptr_t, void*, float) {
    return opcode == static_cast<int>(Vst2::HostOpcode::Version) ? Vst2::kVersion : 0;
}

template <class Work>
double Microseconds(Work work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count();
}

double Median(std::vector<double>& times) {
    // Reorders the caller's vector but keeps its values, so asking twice gives the same answer.
    // For 20,000 times it picks index 10,000, the upper of the two in the middle. The vector must
    // not be empty.
    std::ranges::nth_element(times, times.begin() + times.size() / 2);
    return times[times.size() / 2];
}

// Channels 0 and 1 are the main input, 2 and 3 the side chain, 4 and 5 the output. The pointers
// lead into the vectors of this object, so a copy would still point to the samples of the
// original.
struct Sound {
    std::vector<float> samples[6];
    std::array<float*, 4> inputs;  // with the side chain
    std::array<float*, 2> outputs;

    Sound() {
        for (std::vector<float>& channel : samples)
            channel.assign(kBlock, 0.25f);
        for (int i = 0; i < 4; i++)
            inputs[i] = samples[i].data();
        for (int i = 0; i < 2; i++)
            outputs[i] = samples[4 + i].data();
    }
};

// Both are measured alternately, so they meet the same machine.
template <class Process>
bool Measure(const char* format, YAudioPlugin& plugin, Sound& sound, Process process) {
    constexpr int kStride = YAudioPlugin::kBusStride;
    // The second bus starts at kStride, not right after the first: with a stride of 8, the four
    // channels would be at 0, 1, 8 and 9. Entries that are not set stay null.
    std::array<const float*, 2 * kStride> inputs{sound.inputs[0], sound.inputs[1]};
    inputs[kStride] = sound.inputs[2];
    inputs[kStride + 1] = sound.inputs[3];
    const std::array<float*, kStride> outputs{sound.outputs[0], sound.outputs[1]};
    // Set on the object that the adapter wraps as well, so both measurements take the same path
    // through it.
    plugin.bypass = true;
    std::vector<double> whole, bare;
    for (int i = 0; i < kBlocks; i++) {
        whole.push_back(Microseconds(process));
        bare.push_back(Microseconds([&] { plugin.ProcessBlock(inputs.data(), outputs.data(), kBlock, true); }));
    }
    // Medians, so that a few blocks interrupted by the system do not move the result.
    const double cost = Median(whole) - Median(bare);
    std::printf("%s: %.2f us on top of %.2f us for %d samples (at most %.0f)\n", format, cost, Median(bare), kBlock,
                kMost);
    return cost <= kMost;
}

bool MeasureVst2() {
    YOwnedAudioPlugin owned = YCreateAudioPlugin(kFullEdition, &CallEffect);
    // Taken before the owner moves into the adapter. The object itself stays in place, so the
    // reference holds as long as the adapter does.
    YAudioPlugin& plugin = *owned;
    YAudioPluginVSTAdapter adapter(Host, kFullEdition, std::move(owned));
    Sound sound;
    // The record is fetched once at the capture, which keeps the fetching out of the measured
    // call.
    return Measure("VST 2.4", plugin, sound, [&, record = adapter.Record()] {
        record->processReplacing(record, sound.inputs.data(), sound.outputs.data(), kBlock);
    });
}

bool MeasureVst3() {
    YOwnedAudioPlugin owned = YCreateAudioPlugin(kFullEdition, &CallEffect);
    YAudioPlugin& plugin = *owned;
    const auto adapter = Vst3::YRef<Vst3::YPluginBase>::Adopt(new YAudioPluginVST3Adapter(std::move(owned)));
    // VST 3 wants a component initialised and then active before it processes.
    adapter->initialize(nullptr);
    adapter->setActive(true);
    Sound sound;
    // Two stereo buses; the second takes its channels from the third pointer on, the side chain.
    Vst3::AudioBusBuffers inputs[] = {{.numChannels = 2, .channelBuffers32 = sound.inputs.data()},
                                      {.numChannels = 2, .channelBuffers32 = sound.inputs.data() + 2}};
    Vst3::AudioBusBuffers output{.numChannels = 2, .channelBuffers32 = sound.outputs.data()};
    Vst3::ProcessData data{.numSamples = kBlock, .numInputs = 2, .numOutputs = 1, .inputs = inputs, .outputs = &output};
    return Measure("VST 3", plugin, sound, [&] { adapter->process(data); });
}

}  // namespace

int main() {
    // Both run before the results are combined, so a format that is too slow does not hide the
    // figures of the other.
    const bool isCheap[] = {MeasureVst2(), MeasureVst3()};
    return isCheap[0] && isCheap[1] ? 0 : 1;
}
