// rooms: adapter_editor resources
#include <benchmark/benchmark.h>

#include "adapter/TestPlugin.h"
#include "adapter/editor/YSetEditorMakers.h"
#include "controls/YHelpPage.h"
#include "controls/YManual.h"
#include "platform/window/Keys.h"
#include "platform/window/MemoryBackend.h"
#include "plugin/editor/YEditorInHost.h"
#include "style/YTexturedStyle.h"
#include "support/TestFolder.h"
#include "windows/YWindowSystemNative.h"
#include "windows/YWindows.h"

namespace {

// Opens the complete editor in a host window on a desktop in memory and times two ways to show its
// help: as a page on the screen and as a file for the browser. The fixture attaches the editor and
// runs one turn before the loop starts, so neither benchmark pays for opening it. Its destructor
// destroys the editor while the plug-in and the window system still exist.
class OpenEditor {
public:
    OpenEditor() {
        YSetEditorMakers(plugin_);
        plugin_.CreateEditor();
        plugin_.GetEditor()->AttachTo(user->MakeHostWindow({0, 0, 1000, 731}));
        plugin_.GetEditor()->RunTurn();
    }
    ~OpenEditor() { plugin_.DestroyEditor(); }

    YControl& GetWindow() { return static_cast<YEditorInHost&>(*plugin_.GetEditor()).GetWindow(); }

    // Owned by windows_ through the unique_ptr there. It has to be declared before windows_, whose
    // initialiser reads it.
    native::MemoryBackend* user = new native::MemoryBackend;

private:
    const TestLibrary library_;
    YWindows windows_{std::make_unique<YWindowSystemNative>(std::unique_ptr<native::MemoryBackend>(user)),
                      std::make_unique<YTexturedStyle>()};
    TestPlugin plugin_;
};

// The longest page, that of the whole editor, from F1 until it is painted and closed again.
void OpenHelpPage(benchmark::State& state) {
    OpenEditor editor;
    for (auto _ : state) {
        // Arranged before the page opens: the key is pressed once the page has been painted and
        // the desktop is idle, and closes it.
        editor.user->WhenIdle([&] { editor.user->Key(native::kEscape); });
        YShowHelpPage(editor.GetWindow(), YHelpRequest::Key);
        // Handles what closing has left behind, so that the next round starts without it.
        YWindows::Get()->GetSystem().ProcessPendingMessages();
    }
}
BENCHMARK(OpenHelpPage)->Unit(benchmark::kMillisecond);

// The same for the web browser, with all pictures.
void WritePageWithPictures(benchmark::State& state) {
    OpenEditor editor;
    const TestFolder folder;
    // All rounds write to the same path, in a folder that lives until the benchmark ends.
    for (auto _ : state)
        YWriteManual(editor.GetWindow(), YString(folder / "Page.htm"));
}
BENCHMARK(WritePageWithPictures)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
