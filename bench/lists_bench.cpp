// rooms: gui
// How long lists and trees with 100,000 rows take to be filled (100 ms is the guide) and to show a key or a notch of
// the wheel (4 ms), and a menu of 500 entries with icons to open (50 ms). In the look that musicians see.
#include <benchmark/benchmark.h>

#include "controls/YWindow.h"
#include "controls/YWindowRecord.h"
#include "lists/YMenu.h"
#include "lists/YStringListBoxItem.h"
#include "lists/YTreeControl.h"
#include "platform/window/Keys.h"
#include "platform/window/MemoryBackend.h"
#include "style/YTexturedStyle.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

namespace {

constexpr int kRows = 100'000, kEntries = 500;

using List = YListBoxT<YStringListBoxItem>;

struct Desk {
    void Open(YControl& content) {
        window.SetClientControl(&content);
        window.SetWindowRect(YRect::At({0, 0}, 500, 800));
        window.ShowWindow();
        window.ActivateWindow();
        Pump();
    }
    void Pump() { windows.GetSystem().ProcessPendingMessages(); }

    YWindows windows{std::make_unique<YWindowSystemNative>(std::make_unique<native::MemoryBackend>()),
                     std::make_unique<YTexturedStyle>()};
    YWindow window{nullptr, {}, u"Lists"};
};

void Fill(List& list) {
    for (int i = 0; i < kRows; i++)
        list.Add(YFormat(u"Preset {0}", i));
}

}  // namespace

static void FillOpenList(benchmark::State& state) {
    Desk desk;
    List& list = desk.window.AddChild<List>();
    desk.Open(list);
    for (auto _ : state) {
        Fill(list);
        desk.Pump();
        state.PauseTiming();
        list.RemoveAllItems();
        state.ResumeTiming();
    }
}
BENCHMARK(FillOpenList)->Unit(benchmark::kMillisecond);

static void MoveInList(benchmark::State& state, YSystemEvent event) {
    Desk desk;
    List& list = desk.window.AddChild<List>();
    Fill(list);
    if (state.range(0) == 0)
        list.SetItemHeight(0);  // each row is measured
    desk.Open(list);
    list.SetSelected(kRows / 2);
    event.point = {100, 100};
    for (auto _ : state) {
        desk.window.SendSystemEvent(event);
        desk.Pump();
    }
}
BENCHMARK_CAPTURE(MoveInList, PageDown, {.kind = YSystemEvent::Kind::KeyDown, .key = native::kPageDown})
    ->Arg(1)
    ->Arg(0)
    ->Unit(benchmark::kMicrosecond)
    ->Iterations(500);
BENCHMARK_CAPTURE(MoveInList, Wheel, {.kind = YSystemEvent::Kind::MouseWheel, .wheel = -120})
    ->Arg(1)
    ->Arg(0)
    ->Unit(benchmark::kMicrosecond)
    ->Iterations(500);

std::unique_ptr<YTreeControlItem> MakeItem(int number) {
    return std::make_unique<YTreeControlItem>(YContentDataRef::FromText(YFormat(u"Folder {0}", number)));
}

std::unique_ptr<YTreeControlItem> MakeTree() {  // of folders with 100 others in each
    auto root = MakeItem(0);
    YTreeItem* folder = root.get();
    for (int i = 1; i < kRows; i++) {
        YTreeItem& added = (i % 100 ? folder : root.get())->AddItem(MakeItem(i));
        folder = i % 100 ? folder : &added;
    }
    return root;
}

static void FillOpenTree(benchmark::State& state) {
    Desk desk;
    auto& tree = desk.window.AddChild<YTreeControl>();
    desk.Open(tree);
    for (auto _ : state) {
        tree.SetRoot(MakeTree());
        desk.Pump();
        state.PauseTiming();
        tree.SetRoot(nullptr);
        state.ResumeTiming();
    }
}
BENCHMARK(FillOpenTree)->Unit(benchmark::kMillisecond);

static void MoveInTree(benchmark::State& state, YSystemEvent event) {
    Desk desk;
    auto& tree = desk.window.AddChild<YTreeControl>();
    tree.SetRoot(MakeTree());
    desk.Open(tree);
    tree.SetFocus();
    tree.SetSelected(tree.GetItemAtRow(kRows / 2));
    event.point = {100, 100};
    for (auto _ : state) {
        desk.window.SendSystemEvent(event);
        desk.Pump();
    }
}
BENCHMARK_CAPTURE(MoveInTree, PageDown, {.kind = YSystemEvent::Kind::KeyDown, .key = native::kPageDown})
    ->Unit(benchmark::kMicrosecond)
    ->Iterations(500);
BENCHMARK_CAPTURE(MoveInTree, OpenAndClose, {.kind = YSystemEvent::Kind::KeyDown, .key = native::kEnter})
    ->Unit(benchmark::kMicrosecond)
    ->Iterations(500);
BENCHMARK_CAPTURE(MoveInTree, Wheel, {.kind = YSystemEvent::Kind::MouseWheel, .wheel = -120})
    ->Unit(benchmark::kMicrosecond)
    ->Iterations(500);

static void OpenMenu(benchmark::State& state) {
    Desk desk;
    YControl& content = desk.window.AddChild<YControl>();
    desk.Open(content);
    for (auto _ : state) {
        YMenu menu(&desk.window);
        for (int i = 0; i < kEntries; i++)
            menu.Add(YFormat(u"Preset {0}", i), YStdIcon::Save, i);
        menu.ShowModeless();
        menu.UpdateWindowNow();
        state.PauseTiming();
        menu.CloseWindow(2);
        desk.Pump();
        state.ResumeTiming();
    }
}
BENCHMARK(OpenMenu)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
