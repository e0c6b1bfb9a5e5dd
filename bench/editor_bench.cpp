// rooms: adapter_editor resources
#include <benchmark/benchmark.h>

#include "adapter/TestPlugin.h"
#include "adapter/editor/YSetEditorMakers.h"
#include "controls/YWindow.h"
#include "effect/EffectFixture.h"
#include "effect/editor/CustomGraphEditor.h"
#include "platform/window/MemoryBackend.h"
#include "style/YTexturedStyle.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

namespace {

// Measures the editor on a desktop in memory: one update of the analyser at several sizes and
// scales, and the opening of a complete editor in a host window. Both set up a YWindows with a
// style from MakeStyle before any window is made, and keep it alive until the windows are gone.
// Work that is not the subject, such as playing sound or tearing down an editor, happens while the
// timing is paused.
std::unique_ptr<YStyle> MakeStyle(int percent) {
    YXMLItem configuration;
    // Both directions get the same factor, so 200 percent becomes 2.0 for each.
    for (const char16_t* size : {u"ResizeX", u"ResizeY"})
        configuration.SetAttributeDouble(size, percent / 100.0);
    auto style = std::make_unique<YTexturedStyle>();
    style->ApplyConfiguration(configuration);
    return style;
}

// One picture of the analyser while noise plays, of the 20 in a second, with all thresholds and a drawn curve. The plot
// is so large, and the style so many percent.
void AnalyserPicture(benchmark::State& state) {
    const YSize size{static_cast<int>(state.range(0)), static_cast<int>(state.range(1))};
    constexpr YSize kAround{300, 300};
    // Larger than the plot by 300 in both directions, to leave room for what surrounds it: a plot
    // of 400 x 300 gets a screen of 700 x 600.
    const native::Rect screen{0, 0, size.width + kAround.width, size.height + kAround.height};
    YWindows windows(std::make_unique<YWindowSystemNative>(
                         std::make_unique<native::MemoryBackend>(std::vector<native::Screen>{{screen, screen}})),
                     MakeStyle(static_cast<int>(state.range(2))));
    EffectFixture sound;
    sound.effect.GetDescription().state->editorOpen = true;
    for (const auto group : {QuellformParameter::GateGroup, QuellformParameter::Processor2Group})
        sound.effect.GetParameter(group).SetValue(1);
    sound.effect.showEqualizer = true;

    YWindow window(nullptr, {}, {});
    window.GetWindowOptions().savesFile = false;
    auto& analyser = window.AddChild<QuellformAudioEffectPlugin::CustomGraphEditor>(sound.effect, nullptr);
    window.SetClientControl(&analyser);
    // A first size, just to find out by layout how much of the window the plot does not get.
    window.SetWindowRect(YRect::OfSize(screen.Width(), screen.Height()));
    window.ShowWindow();
    const YSize whole = window.GetSize(), plot = YSizeOf(analyser.GetPlot());
    // What surrounds the plot keeps its size and the plot gets the wanted one. If a window 700
    // wide had a plot of 520, the new width would be 700 - 520 + 400 = 580. The window has to be
    // shown before, or there is no plot to measure.
    window.SetWindowRect(
        YRect::OfSize(whole.width - plot.width + size.width, whole.height - plot.height + size.height));
    sound.Play(EffectFixture::Noise(), 48000);
    for (auto _ : state) {
        state.PauseTiming();
        // 2400 samples are a twentieth of the 48000 played before the loop. Paused, so that the
        // effect's own processing does not count.
        sound.GoOn(EffectFixture::Noise(), 2400);
        state.ResumeTiming();
        analyser.Follow();
        windows.GetSystem().ProcessPendingMessages();
    }
    // Shows the size that the plot really got, to be held against the arguments.
    state.SetLabel(std::to_string(analyser.GetPlot().Width()) + " x " + std::to_string(analyser.GetPlot().Height()));
}
BENCHMARK(AnalyserPicture)
    ->Args({400, 300, 100})
    ->Args({1600, 1200, 100})
    ->Args({800, 600, 200})
    ->Unit(benchmark::kMillisecond);

// From the host's call until everything is painted. The first editor of a process reads the style, too.
void OpenEditor(benchmark::State& state) {
    const bool isFirst = state.range(0) != 0;
    const TestLibrary library;
    std::unique_ptr<YWindows> windows;
    // Not an owner: the backend moves into windows, so this pointer holds no longer than that
    // object, and start sets both together.
    native::MemoryBackend* desktop = nullptr;
    const auto start = [&] {
        auto backend = std::make_unique<native::MemoryBackend>();
        desktop = backend.get();
        windows = std::make_unique<YWindows>(std::make_unique<YWindowSystemNative>(std::move(backend)), MakeStyle(100));
    };
    start();
    for (auto _ : state) {
        state.PauseTiming();
        auto plugin = std::make_unique<TestPlugin>();
        YSetEditorMakers(*plugin);
        // Destroyed here and not by the assignment in start, which would build the new object
        // before it frees the old one, and within the timing.
        if (isFirst)
            windows.reset();
        state.ResumeTiming();
        if (isFirst)
            start();
        plugin->CreateEditor();
        plugin->GetEditor()->AttachTo(desktop->MakeHostWindow({0, 0, 1000, 731}));
        plugin->GetEditor()->RunTurn();
        state.PauseTiming();
        // The editor goes before its plug-in, and both while windows still exists.
        plugin->DestroyEditor();
        plugin.reset();
        state.ResumeTiming();
    }
    state.SetLabel(isFirst ? "the first one" : "a further one");
}
BENCHMARK(OpenEditor)->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
