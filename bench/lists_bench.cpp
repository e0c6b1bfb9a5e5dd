// rooms: gui
// What the user waits for, in the look that musicians see. The guides are:
//   lists and trees of 100,000 rows            100 ms to be filled, 4 ms for a key, a notch of the wheel or a pull
//   a menu of 500 entries with icons, a box     50 ms to open
//   the file dialog, with 10,000 files         150 ms to open
//   a key in a text of 100,000 characters        8 ms
#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

#include "controls/YMultiLineEdit.h"
#include "controls/YWindow.h"
#include "controls/YWindowRecord.h"
#include "io/YPath.h"
#include "lists/YFileDialog.h"
#include "lists/YMenu.h"
#include "lists/YStringListBoxItem.h"
#include "lists/YTreeControl.h"
#include "platform/window/Keys.h"
#include "platform/window/MemoryBackend.h"
#include "style/YTexturedStyle.h"
#include "windows/YEditTextDialog.h"
#include "windows/YMessageBox.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

namespace {

// Measures lists, trees, menus, text fields and dialogs in a real window on a desktop in memory.
// Desk supplies the window system, the style and the window; a benchmark puts its control in,
// opens the desk and then sends events or opens something in the timed loop. Pump handles the
// waiting messages, so a round includes the work that its event sets off. Clearing and closing
// mostly happen while the timing is paused.
constexpr int kRows = 100'000, kEntries = 500, kCharacters = 100'000, kFiles = 10'000;

using List = YListBoxT<YStringListBoxItem>;

// The order of the members matters: user gets its null first and then its real value from
// MakeSystem, which runs while windows is initialised. Declared after windows, it would be set
// back to null. The window comes last, so it is destroyed before the window system.
struct Desk {
    void Open(YControl& content) {
        window.SetClientControl(&content);
        window.SetWindowRect(YRect::At({0, 0}, 500, 800));
        window.ShowWindow();
        window.ActivateWindow();
        // Handles the messages of the first showing, so that they do not fall into the first timed
        // round.
        Pump();
    }
    void Pump() { windows.GetSystem().ProcessPendingMessages(); }
    void Type(char16_t character) {
        window.SendSystemEvent({.kind = YSystemEvent::Kind::Character, .character = character});
        Pump();
    }

    native::MemoryBackend* user = nullptr;  // on the desktop of these
    YWindows windows{MakeSystem(), std::make_unique<YTexturedStyle>()};
    YWindow window{nullptr, {}, u"Lists"};

private:
    std::unique_ptr<YWindowSystemNative> MakeSystem() {
        auto backend = std::make_unique<native::MemoryBackend>();
        user = backend.get();
        return std::make_unique<YWindowSystemNative>(std::move(backend));
    }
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
        // Emptied outside the timing, so the next round fills an empty list again.
        list.RemoveAllItems();
        state.ResumeTiming();
    }
}
BENCHMARK(FillOpenList)->Unit(benchmark::kMillisecond);

// Sends the same event in each round. The argument chooses the row heights: 1 leaves the list as
// it is, 0 has the rows measured one by one. The event is taken by value, since its point is
// filled in here.
static void MoveInList(benchmark::State& state, YSystemEvent event) {
    Desk desk;
    List& list = desk.window.AddChild<List>();
    Fill(list);
    if (state.range(0) == 0)
        list.SetItemHeight(0);  // each row is measured
    desk.Open(list);
    // From the middle, 500 pages down find rows left as long as a page has fewer than 100 of them.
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
// Minus 120 is one notch towards the user.
BENCHMARK_CAPTURE(MoveInList, Wheel, {.kind = YSystemEvent::Kind::MouseWheel, .wheel = -120})
    ->Arg(1)
    ->Arg(0)
    ->Unit(benchmark::kMicrosecond)
    ->Iterations(500);

// The thumb of its scroll bar, down and up again.
void Pull(benchmark::State& state, Desk& desk, const YControl& list) {
    constexpr int kWay = 400;
    // Relies on the scroll bar being the first child of the list or tree.
    const YControl& bar = *list.GetChildren().front();
    // Half the width across, and as far down as the bar is wide plus 5: on a bar 16 wide, the
    // point (8, 21). The content has to be at its top, so that the thumb is found there.
    const YPoint top = bar.GetScreenOrigin() + YPoint{bar.GetSize().width / 2, bar.GetSize().width + 5};
    desk.user->MoveTo({top.x, top.y});
    desk.user->Press();
    int moved = 0;
    for (auto _ : state) {
        const int place = ++moved % (2 * kWay);
        // Runs down 400 pixels and back, one a round: place 1 gives 1, 400 gives 400, 401 gives
        // 399 and 799 gives 1. Each round thus moves the thumb and none repeats the position
        // before it.
        desk.user->MoveTo({top.x, top.y + std::min(place, 2 * kWay - place)});
        desk.Pump();
        // Paints what the move has changed within the round.
        desk.window.UpdateWindowNow();
    }
    desk.user->Release();
}

static void PullList(benchmark::State& state) {
    Desk desk;
    List& list = desk.window.AddChild<List>();
    Fill(list);
    desk.Open(list);
    Pull(state, desk, list);
}
BENCHMARK(PullList)->Unit(benchmark::kMicrosecond)->Iterations(500);

std::unique_ptr<YTreeControlItem> MakeItem(int number) {
    return std::make_unique<YTreeControlItem>(YContentDataRef::FromText(YFormat(u"Folder {0}", number)));
}

std::unique_ptr<YTreeControlItem> MakeTree() {  // of folders with 100 others in each
    auto root = MakeItem(0);
    YTreeItem* folder = root.get();
    // Numbers 1 to 99 go straight into the root, which is the first folder. Number 100 goes into
    // the root, too, and becomes the folder for 101 to 199, and so on up to 99,999. With the root
    // that makes 100,000 items.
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
        // Making the items is part of the measured time, as filling is for the list.
        tree.SetRoot(MakeTree());
        desk.Pump();
        state.PauseTiming();
        // Frees the old tree outside the timing; otherwise the next SetRoot would have to replace
        // it while the clock runs.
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
    // Gives the tree the focus before keys are sent to the window.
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

static void PullTree(benchmark::State& state) {
    Desk desk;
    auto& tree = desk.window.AddChild<YTreeControl>();
    tree.SetRoot(MakeTree());
    desk.Open(tree);
    Pull(state, desk, tree);
}
BENCHMARK(PullTree)->Unit(benchmark::kMicrosecond)->Iterations(500);

static void OpenMenu(benchmark::State& state) {
    Desk desk;
    YControl& content = desk.window.AddChild<YControl>();
    desk.Open(content);
    for (auto _ : state) {
        // Made anew in each round, so filling it counts. Its destructor counts as well, as it runs
        // after the timing has resumed.
        YMenu menu(&desk.window);
        for (int i = 0; i < kEntries; i++)
            menu.Add(YFormat(u"Preset {0}", i), YStdIcon::Save, i);
        menu.ShowModeless();
        // Paints at once, while the clock still runs, instead of leaving it to the Pump in the
        // pause.
        menu.UpdateWindowNow();
        state.PauseTiming();
        menu.CloseWindow(2);
        desk.Pump();
        state.ResumeTiming();
    }
}
BENCHMARK(OpenMenu)->Unit(benchmark::kMillisecond);

// One after the other at the end, in the middle and at the start of the text.
template <class Edit>
static void Type(benchmark::State& state) {
    Desk desk;
    YString text;
    // Stops at the first whole sentence beyond the limit: 2,223 times 45 characters are 100,035.
    while (text.GetLength() < kCharacters)
        text.Append(u"The quick brown fox jumps over the lazy dog. ");
    auto& edit = desk.window.AddChild<Edit>(YString(), text);
    desk.Open(edit);
    edit.SetFocus();
    // Argument 0 is the start, 1 the position 50,017 and 2 the end.
    edit.SetCursor(static_cast<int>(text.GetLength() * state.range(0) / 2));
    for (auto _ : state) {
        // The text grows by one character a round and the cursor moves on with it, which hardly
        // changes 100,000 characters.
        desk.window.SendSystemEvent({.kind = YSystemEvent::Kind::Character, .character = u'x'});
        desk.Pump();
        desk.window.UpdateWindowNow();
    }
}
BENCHMARK(Type<YEdit>)->Name("TypeInLine")->DenseRange(0, 2)->Unit(benchmark::kMicrosecond);
BENCHMARK(Type<YMultiLineEdit>)->Name("TypeInWrappedText")->DenseRange(0, 2)->Unit(benchmark::kMicrosecond);

// Opens a dialog that answers when its user presses Enter.
static void Open(benchmark::State& state, void (*show)(YControl& owner)) {
    Desk desk;
    desk.Open(desk.window.AddChild<YControl>());
    for (auto _ : state) {
        // Has to be arranged before show, which returns after the dialog is closed. The timing
        // thus ends when the desktop becomes idle with the dialog open, and neither the key nor
        // the closing counts. ResumeTiming below is the counterpart, so the callback has to run
        // once in each round.
        desk.user->WhenIdle([&] {
            state.PauseTiming();
            desk.user->Key(native::kEnter);
        });
        show(desk.window);
        state.ResumeTiming();
    }
}
// A lambda without captures, as it has to convert to the plain function pointer that Open takes.
BENCHMARK_CAPTURE(Open, Question, [](YControl& owner) {
    YMessageBoxQuestion(YContentDataRef::FromText(u"Do you want to replace the preset that has this name?"), &owner,
                        true);
})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Open, TextEntry, [](YControl& owner) {
    YShowEditText(&owner, {.caption = u"Name", .text = u"Calm vocal"});
})->Unit(benchmark::kMillisecond);

static void OpenFileDialog(benchmark::State& state) {
    namespace fs = std::filesystem;
    // In the folder for temporary files under a fixed name, so two runs at the same time would
    // share it.
    const fs::path folder = fs::temp_directory_path() / "lists_bench";
    fs::create_directories(folder);
    // Empty files suffice for a listing. The stream is a temporary and closes at once, so 10,000
    // files are not open together.
    for (int i = 0; i < kFiles; i++)
        std::ofstream(folder / ("Preset " + std::to_string(i) + ".ypresets"));
    Desk desk;
    desk.Open(desk.window.AddChild<YControl>());
    for (auto _ : state) {
        // The filter takes the extension of the files made above, so none of them is left out.
        YFileDialog dialog(&desk.window, {}, YFileDialog::Mode::Open, u"Load", {{u"Presets", {u"ypresets"}}});
        dialog.SetCurrentDirectory(YPathFromBytes(folder.string()));
        dialog.ShowModeless();
        dialog.UpdateWindowNow();
        state.PauseTiming();
        dialog.CloseWindow(2);
        desk.Pump();
        state.ResumeTiming();
    }
    // After the loop, when no dialog shows the folder any more.
    fs::remove_all(folder);
}
BENCHMARK(OpenFileDialog)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
