// rooms: gui
// How long a window with 300 controls in nested layouts takes until it can be seen (30 ms is the guide), and what a
// change of one control costs.
#include <benchmark/benchmark.h>

#include "controls/YButton.h"
#include "controls/YLayoutGrid.h"
#include "controls/YPanel.h"
#include "controls/YStatic.h"
#include "controls/YWindowRecord.h"
#include "gui/TestTree.h"
#include "style/YTexturedStyle.h"

namespace {

// Times one window of nested grids from five sides: building and showing it plain, the same with a
// textured style, loading that style alone, laying everything out again and repainting one button.
// The opening benchmarks build the window inside the timed loop, so its destruction counts too.
// The last two build and show it once before the loop and then invalidate and paint in each round.
constexpr int kPanels = 15, kRows = 10;  // each row is a label and a button

struct Window : TestTree {
    explicit Window(YStyle* look = nullptr) : TestTree({900, 700}) {
        // Set before the first child is added; null leaves the root with the style that it has.
        if (look)
            root.SetStyle(look);
        auto& grid = root.AddLayout<YLayoutGrid>(5);
        grid.fillsHeight = true;
        for (int i = 0; i < kPanels; i++) {
            auto& panel = root.AddChild<YPanel>(YString::FromInteger(i));
            auto& rows = panel.AddLayout<YLayoutGrid>(2);
            for (int row = 0; row < kRows; row++) {
                rows.Add(panel.AddChild<YStatic>(u"label", YContentDataRef::FromText(u"Threshold")));
                // Overwritten in each round, so it ends as the button in row 9 of panel 14.
                button = &panel.AddChild<YButton>(u"button", YContentDataRef::FromText(u"Value"));
                rows.Add(*button);
            }
            grid.Add(panel);
        }
    }
    // RepaintOne invalidates this one. It has no initial value and relies on both loops of the
    // constructor running at least once.
    YButton* button;
};

}  // namespace

static void OpenWindow(benchmark::State& state) {
    for (auto _ : state) {
        Window window;
        window.Show();
        benchmark::DoNotOptimize(window.At(0, 0));
    }
}
BENCHMARK(OpenWindow)->Unit(benchmark::kMillisecond);

// The same in the look that musicians see.
static void OpenWindowInStandardStyle(benchmark::State& state) {
    // Declared outside the loop, so it outlives the windows that point to it and its loading is
    // not timed.
    YTexturedStyle style;
    style.LoadDefinition();
    for (auto _ : state) {
        Window window(&style);
        window.Show();
        benchmark::DoNotOptimize(window.At(0, 0));
    }
}
BENCHMARK(OpenWindowInStandardStyle)->Unit(benchmark::kMillisecond);

static void LoadStandardStyle(benchmark::State& state) {
    for (auto _ : state) {
        YTexturedStyle style;
        style.LoadDefinition();
    }
}
BENCHMARK(LoadStandardStyle)->Unit(benchmark::kMillisecond);

static void LayOutAgain(benchmark::State& state) {
    Window window;
    window.Show();
    for (auto _ : state) {
        window.root.InvalidateMinimalSizes();
        window.root.PaintWindow(false);
    }
}
BENCHMARK(LayOutAgain)->Unit(benchmark::kMillisecond);

static void RepaintOne(benchmark::State& state) {
    Window window;
    window.Show();
    for (auto _ : state) {
        window.button->Invalidate();
        window.root.PaintWindow(false);
    }
}
BENCHMARK(RepaintOne)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
