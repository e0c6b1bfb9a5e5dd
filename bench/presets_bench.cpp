// rooms: gui
// What a user with 20,000 presets in 100 folders waits for. Guides on a quiet machine: the next preset 0.25 s, storing
// one 0.5 s, their window 0.4 s, and another folder in it 20 ms.
#include <benchmark/benchmark.h>

#include <random>

#include "io/YPath.h"
#include "platform/window/Keys.h"
#include "platform/window/MemoryBackend.h"
#include "presets/YPresetDocument.h"
#include "presets/YPresetManagerT.h"
#include "presets/editor/PresetWindow.h"
#include "presets/editor/YPresetButtons.h"
#include "style/YTexturedStyle.h"
#include "support/TestHome.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

namespace {

constexpr int kFolders = 100, kPresetsEach = 200;

// Stores one attribute and ignores what is loaded, so the times belong to the preset manager and
// not to an effect.
struct Target {
    void StorePresetSettings(YXMLItem& preset) { preset.SetAttributeInt(u"Value", 1); }
    void LoadPresetSettings(const YXMLItem&) {}
};

// A preset manager in a temporary home, filled with all folders and presets in one edit of its
// document.
class ManyPresets {
public:
    ManyPresets() {
        // The fixed seed gives the same presets in each run, so the file size and the times can be
        // compared.
        std::mt19937 random(1);
        std::uniform_real_distribution<double> uniform(0.1, 1);
        manager.EditDocument([&](YXMLItem& document) {
            for (int i = 0; i < kFolders * kPresetsEach; i++) {
                // A new folder begins at 0, 200, 400 and so on, and takes that number as its name.
                // Preset 257 thus goes into the folder named 200, the last one added so far.
                if (i % kPresetsEach == 0)
                    document.AddSubItem(u"Directory").SetAttributeInt(u"Name", i);
                YXMLItem& preset = document.GetSubItems().back()->AddSubItem(u"preset");
                preset.SetAttributeInt(u"name", i);
                // Random values keep the presets from being compressed to almost nothing, as
                // repeated ones would be.
                for (int j = 0; j < 60; j++)
                    preset.SetAttributeDouble(YString(u"Value") + YString::FromInteger(j), uniform(random));
            }
            return YCompressPresets(document) > 0;
        });
    }

    double GetMegabytes() const {
        return static_cast<double>(std::filesystem::file_size(YPathToBytes(manager.GetFile().path))) / 1e6;
    }

private:
    // The order of these members matters: the home must be there before the manager looks for its
    // file, and the manager holds a reference to the target. They are destroyed the other way
    // round.
    TestHome home_;
    Target target_;

public:
    YPresetManagerT<Target> manager{target_, u"Test"};
};

template <class Action>
void Measure(benchmark::State& state, Action action) {
    // Each benchmark passes its own lambda type and so gets its own collection, made at the first
    // call and outside the timed loop. It lives on when the library calls the benchmark again with
    // more iterations, and changes made by an action stay in it.
    static ManyPresets presets;
    for (auto _ : state)
        action(presets.manager);
    state.counters["MB"] = presets.GetMegabytes();
}

void ReadDocument(benchmark::State& state) {
    Measure(state, [](YPresetManagerBase& manager) { manager.ReadDocument(); });
}
BENCHMARK(ReadDocument)->Unit(benchmark::kMillisecond);

void LoadNextPreset(benchmark::State& state) {
    Measure(state, [](YPresetManagerBase& manager) { manager.LoadPresetRelative(1); });
}
BENCHMARK(LoadNextPreset)->Unit(benchmark::kMillisecond);

// The collection grows by one preset per iteration, so the MB counter shows the size after the
// last one.
void StorePreset(benchmark::State& state) {
    Measure(state, [](YPresetManagerBase& manager) { manager.StoreNewPreset(u"New"); });
}
BENCHMARK(StorePreset)->Unit(benchmark::kMillisecond);

void ReplacePreset(benchmark::State& state) {
    Measure(state, [](YPresetManagerBase& manager) {
        // Replacing works on the current preset, so one is loaded first; the time covers both.
        manager.LoadPresetByIndex(15000);
        manager.ReplaceCurrentPreset();
    });
}
BENCHMARK(ReplacePreset)->Unit(benchmark::kMillisecond);

// The window system is declared before the editor window, so it exists first and is destroyed
// last.
struct Desk {
    YControl& Open(YPresetManagerBase& manager) {
        YOpenPresetWindow(editor, manager);
        // Handles what opening has queued, so that this work falls into the measured time too.
        windows.GetSystem().ProcessPendingMessages();
        return dynamic_cast<YControl&>(*manager.window);
    }

    YWindows windows{std::make_unique<YWindowSystemNative>(std::make_unique<native::MemoryBackend>()),
                     std::make_unique<YTexturedStyle>()};
    YWindow editor{nullptr, {}, u"Editor"};
};

void OpenWindow(benchmark::State& state) {
    Measure(state, [](YPresetManagerBase& manager) {
        Desk desk;
        desk.Open(manager);
        // The manager is static and outlives the desk. Its window must go first, or it would
        // remain after its window system.
        manager.window.reset();
    });
}
BENCHMARK(OpenWindow)->Unit(benchmark::kMillisecond);

void ChooseFolder(benchmark::State& state) {
    static ManyPresets presets;
    Desk desk;
    YControl& window = desk.Open(presets.manager);
    YControl& splitter = *window.GetClientControl();
    // Key presses go to the focused control, here the first child of the splitter, where the
    // folders are chosen.
    splitter.GetChildren().front()->SetFocus();
    for (auto _ : state) {
        window.SendSystemEvent({.kind = YSystemEvent::Kind::KeyDown, .key = native::kDown});
        desk.windows.GetSystem().ProcessPendingMessages();
    }
    presets.manager.window.reset();
}
// From the first of 100 folders 99 steps lead to the last. More iterations would time key presses
// that choose nothing new.
BENCHMARK(ChooseFolder)->Unit(benchmark::kMillisecond)->Iterations(kFolders - 1);

}  // namespace

BENCHMARK_MAIN();
