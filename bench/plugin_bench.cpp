// rooms: adapter
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <functional>
#include <vector>

#include "adapter/Module.h"
#include "adapter/YArvenlabAudioEffectPlugin.h"
#include "effect/QuellformAudioEffectPlugin.h"
#include "io/YMemoryStream.h"

// What the plug-in object costs around its effect, and how long a project with many instances takes to open.
namespace {

constexpr int kSampleRate = 48000;
constexpr int kBlock = 512;
using Clock = std::chrono::steady_clock;

// The time of the std::function call is included. MeasureBlocks subtracts two such times, so there
// it largely cancels out.
double Microseconds(const std::function<void()>& work) {
    const auto start = Clock::now();
    work();
    return std::chrono::duration<double, std::micro>(Clock::now() - start).count();
}

// Takes the times by value because nth_element reorders them. The list must not be empty; with an
// even count the upper of the two middle values is taken, for 20000 times the one at index 10000.
// A few blocks that the system interrupts hardly move it, as they would an average.
double Median(std::vector<double> times) {
    std::ranges::nth_element(times, times.begin() + times.size() / 2);
    return times[times.size() / 2];
}

// An effect that only copies two channels, so that what remains of a block's time is the plug-in
// object's own work.
class CopyEffect : public YAudioEffectPlugin {
public:
    void InitProcessing(int, double) override {}
    void Process(const float* const* inputs, float* const* outputs, int samples) override {
        for (int i = 0; i < 2; i++)
            std::copy_n(inputs[i], samples, outputs[i]);
    }
    int GetLatency() const override { return 8192; }
    int GetMaxLatency() const override { return 8192; }
};

// The entry point that the adapter's host calls. Without an instance it makes the effect first and
// then dispatches the same opcode to it; later calls must pass the pointer as a YPlugin, since the
// cast from void* can't adjust it.
template <class Effect>
intptr_t CallEffect(void* instance, int32_t opcode, YPluginNotifyParams* block) {
    YPlugin* effect = static_cast<YPlugin*>(instance);
    if (!effect) {
        // Chosen at compile time: an effect that takes an edition gets the full one, while
        // CopyEffect has only its default constructor.
        if constexpr (std::is_constructible_v<Effect, const YEdition&>)
            effect = new Effect(kFullEdition);
        else
            effect = new Effect;
    }
    return effect->Dispatch(static_cast<YPluginOpcode>(opcode), *block);
}

template <class Effect>
std::unique_ptr<YArvenlabAudioEffectPlugin> MakePlugin() {
    auto plugin = std::make_unique<YArvenlabAudioEffectPlugin>();
    plugin->Initialize(kFullEdition, &CallEffect<Effect>);
    return plugin;
}

// Channels and sample rate are set before InitProcessing, which prepares the plug-in for them.
void MakeReady(YAudioPlugin& plugin) {
    plugin.SetChannelCounts(2, 2);
    plugin.SetSampleRate(kSampleRate);
    plugin.InitProcessing();
}

void MeasureBlocks() {
    const auto plugin = MakePlugin<CopyEffect>();
    MakeReady(*plugin);
    std::vector<float> buffers[4];
    for (std::vector<float>& buffer : buffers)
        buffer.assign(kBlock, 0.25f);
    // Only two channels are given; the other fourteen pointers are null, the sign for a channel
    // that isn't there.
    std::array<const float*, 16> inputs{buffers[0].data(), buffers[1].data()};
    std::array<float*, 16> outputs{buffers[2].data(), buffers[3].data()};
    std::vector<double> whole;
    std::vector<double> bare;
    for (int i = 0; i < 20000; i++) {  // alternately, so both meet the same machine
        whole.push_back(Microseconds([&] { plugin->ProcessBlock(inputs.data(), outputs.data(), kBlock, true); }));
        bare.push_back(Microseconds([&] { plugin->GetEffect().Process(inputs.data(), outputs.data(), kBlock); }));
    }
    // The medians are subtracted, not the single pairs, so one disturbed block on either side
    // doesn't count.
    const double cost = Median(whole) - Median(bare);
    std::printf("plug-in object around a copying effect: %.2f us for %d samples (at most 15)\n", cost, kBlock);
}

// Each round saves into an emptied stream and loads from its start, so the loading reads exactly
// what was just saved. The stream's former content is lost.
void MeasureState(YMemoryStream& state) {
    const auto plugin = MakePlugin<QuellformAudioEffectPlugin>();
    MakeReady(*plugin);
    std::vector<double> saving;
    std::vector<double> loading;
    for (int i = 0; i < 50; i++) {
        state.Clear();
        saving.push_back(Microseconds([&] { plugin->SaveState(state); }));
        state.Seek(0);
        loading.push_back(Microseconds([&] { plugin->LoadState(state); }));
    }
    std::printf("state: %d bytes, saved in %.0f us, loaded in %.0f us\n", static_cast<int>(state.GetSize()),
                Median(saving), Median(loading));
}

// Expects a saved state in the stream. An instance's time covers making it, loading the state and
// preparing it to play, and earlier instances stay alive as they would in a project.
void MeasureProject(YMemoryStream& state) {
    constexpr int kInstances = 50;
    std::vector<std::unique_ptr<YAudioPlugin>> plugins;
    std::vector<double> times;
    double total = 0;
    for (int i = 0; i < kInstances; i++) {
        times.push_back(Microseconds([&] {
            plugins.push_back(MakePlugin<QuellformAudioEffectPlugin>());
            // The last reading left the stream at its end, so it goes back to the start for the
            // next instance.
            state.Seek(0);
            plugins.back()->LoadState(state);
            MakeReady(*plugins.back());
        }));
        total += times.back();
    }
    std::printf("%d instances: the first in %.1f ms, the last in %.1f ms, all in %.0f ms\n", kInstances,
                times.front() / 1000, times.back() / 1000, total / 1000);
}

}  // namespace

int main() {
    // The module has to exist before the first plug-in and is released after the last: the
    // plug-ins made below are gone when their block or function ends.
    YEnsureModuleInstance(CreateModuleInstance);
    YMemoryStream state;
    {
        const auto plugin = MakePlugin<CopyEffect>();  // the first real effect still finds nothing prepared
        plugin->SaveState(state);
    }
    // This comes before MeasureState, which would otherwise make the first real effect and pay for
    // whatever the instances share.
    MeasureProject(state);
    MeasureState(state);
    MeasureBlocks();
    YReleaseModuleInstance();
}
