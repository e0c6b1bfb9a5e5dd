/*
 * Loads the built plug-in library as a host does and opens its editor in a window of an X server,
 * mostly while a second thread plays sound. The fixture runs every test for both plug-in formats.
 * Cases about the end of a process run in the child of a death test, where the exit code carries
 * the result and the test process itself stays unharmed. Home and display always come before the
 * library and outlive it.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "adapter/Module.h"
#include "hosted/YTestSound.h"
#include "io/YLoadedLibrary.h"
#include "io/YPath.h"
#include "plugin/editor/YStartWindows.h"
#include "support/TestHome.h"
#include "support/WaitUntil.h"
#include "support/XServer.h"
#include "tools/host/YHostWindow.h"
#include "window/MainLoop.h"
#include "windows/YWindows.h"

namespace {

// The library as musicians get it, in a window of a real display, while it plays.
class EditorWindow : public testing::TestWithParam<YPluginFormat> {
protected:
    // The members are complete by now, so the thread may use plugin_ and blocks_, but only after
    // Start() has set rate and block size.
    EditorWindow() {
        plugin_->Start(48000, kBlock);
        sound_ = std::jthread([this](const std::stop_token& stop) {
            YTestSound noise(*plugin_, kBlock);
            while (!stop.stop_requested()) {
                noise.Play(kBlock);
                blocks_++;
                // A block of 256 frames lasts about 5.3 ms at 48000 Hz, so this plays faster than
                // real time and gives the editor more to collide with.
                std::this_thread::sleep_for(std::chrono::milliseconds(2));
            }
        });
    }
    // The thread plays through plugin_ and must have ended before any member goes.
    ~EditorWindow() override { StopSound(); }

    void StopSound() {
        sound_ = {};  // which joins
    }
    void Show(YHostWindow& window, int turns = 3) {
        for (int i = 0; i < turns; i++)
            EXPECT_TRUE(window.Serve());
    }

    static constexpr int kBlock = 256;

    // The order of the members matters. Home and display must exist before the library is loaded
    // and go after it, and sound_ comes last because its thread uses those above.
    TestHome home_;
    test::XServer display_;
    std::unique_ptr<YHostedPlugin> plugin_ = YHostedPlugin::Load(QUELLFORM_LIBRARY, GetParam());
    std::atomic<int> blocks_ = 0;
    std::jthread sound_;
};

INSTANTIATE_TEST_SUITE_P(Both, EditorWindow, testing::Values(YPluginFormat::Vst2, YPluginFormat::Vst3),
                         [](const auto& format) { return format.param == YPluginFormat::Vst2 ? "VST2" : "VST3"; });

}  // namespace

TEST_P(EditorWindow, OpensAgainAndAgainWhileItPlays) {
    const int before = blocks_;
    for (int time = 0; time < 10; time++) {
        // A new host window each time over the same editor. In rounds 1, 4 and 7 the window is
        // destroyed before the editor has been closed, and the next round must open all the same.
        YHostWindow window(plugin_->GetEditor(), "Quellform");
        Show(window);
        if (time % 3 == 1)
            window.DestroyFirst();
    }
    EXPECT_GT(blocks_, before);
}

TEST_P(EditorWindow, KeepsItsSmallestSize) {
    YHostedEditor& editor = plugin_->GetEditor();
    YHostWindow window(editor, "Quellform");
    Show(window);
    // Asks for far less than the editor allows. The answer is the size really taken, and it must
    // still hold after the window has been served.
    const auto [width, height] = editor.Resize({300, 100});
    EXPECT_GT(width, 600);
    EXPECT_GT(height, 400);
    Show(window);
    EXPECT_EQ(editor.GetSize(), (YHostedEditor::YSize{width, height}));
}

TEST_P(EditorWindow, EndsWithItsPlugin) {
    YHostWindow window(plugin_->GetEditor(), "Quellform");
    Show(window);
    StopSound();
    // The window outlives the plug-in in this test, so it has to let go of the editor before
    // reset() destroys it. The sound is stopped first because its thread calls the plug-in as
    // well.
    window.Forget();
    plugin_.reset();
    plugin_ = YHostedPlugin::Load(QUELLFORM_LIBRARY, GetParam());
    YHostWindow next(plugin_->GetEditor(), "Quellform");
    Show(next);
}

// As Python's workers are. They have none of the threads that the plug-in ends with.
TEST_P(EditorWindow, IsLeftAloneByAForkedProcess) {
    YHostWindow window(plugin_->GetEditor(), "Quellform");
    Show(window);
    StopSound();
    const auto countThreads = [] {
        // Linux lists one entry here for each thread of the process.
        const std::filesystem::directory_iterator threads("/proc/self/task");
        return std::distance(begin(threads), end(threads));
    };
    const auto work = [&] {
        // If the child hangs, the signal kills it after 120 seconds. That is no exit with code 0,
        // so a deadlock fails the test instead of blocking it.
        alarm(120);  // what waits for a thread waits for ever
        auto own = YHostedPlugin::Load(QUELLFORM_LIBRARY, GetParam());
        // Only the forking thread lives on in the child, so the count starts at 1 and anything
        // above comes from the plug-in just loaded.
        const bool hasThreads = countThreads() > 1;
        own.reset();
        // A thread may stay listed for a moment after it has ended, so the count is awaited
        // instead of read once.
        const bool hasEnded = test::WaitUntil([&] { return countThreads() == 1; });
        plugin_->GetEditor().Close();
        plugin_.reset();
        // Leaves without running the exit handlers and static destructors copied from the parent.
        _exit(hasThreads && hasEnded ? 0 : 1);
    };
    EXPECT_EXIT(work(), testing::ExitedWithCode(0), "");
    Show(window);
}

// The plug-in may also be closed when most of the process has gone already.
TEST(UnclosedEditor, OutlivesTheEndOfItsHost) {
    const TestHome home;
    const test::XServer display;
    const auto end = [](YPluginFormat format, bool isClosedLate) {
        // Statics are destroyed in reverse order of their construction. This one is built before
        // the library is loaded, so a plug-in put into it is closed after the statics of the
        // library.
        static std::unique_ptr<YHostedPlugin> late;  // ends behind everything that the library has
        YHostedPlugin* const plugin = YHostedPlugin::Load(QUELLFORM_LIBRARY, format).release();
        auto* const window = new YHostWindow(plugin->GetEditor(), "Quellform");
        window->Serve();
        if (isClosedLate)
            late.reset(plugin);
        // Unlike _exit(), this runs the exit handlers and static destructors, and the editor is
        // still open when they start.
        std::exit(0);
    };
    for (const YPluginFormat format : {YPluginFormat::Vst2, YPluginFormat::Vst3})
        for (const bool isClosedLate : {false, true})
            EXPECT_EXIT(end(format, isClosedLate), testing::ExitedWithCode(0), "") << isClosedLate;
}

// As in OBS Studio, which never calls the editor, when its main loop goes on behind exit().
TEST(UnclosedEditor, IsLeftAloneByALoopThatOutlivesTheLibrary) {
    const TestHome home;
    const test::XServer display;
    struct LastLoop : MainLoop {
        ~LastLoop() { RunForAWhile(); }
    };
    const auto end = [](bool isClosedLate) {
        // Constructed before late, so destroyed after it. Its destructor turns the loop once more
        // when the library has been cleaned up and, in the second case, the plug-in has been
        // closed too.
        static LastLoop loop;
        static std::unique_ptr<YHostedPlugin> late;
        YHostedPlugin* const plugin = YHostedPlugin::Load(QUELLFORM_LIBRARY, YPluginFormat::Vst2).release();
        new YHostWindow(plugin->GetEditor(), "Quellform");
        loop.RunForAWhile();
        if (isClosedLate)
            late.reset(plugin);
        std::exit(0);
    };
    for (const bool isClosedLate : {false, true})
        EXPECT_EXIT(end(isClosedLate), testing::ExitedWithCode(0), "") << isClosedLate;
}

TEST(ProgramOfTheMaker, HasTheEditorsOfItsLibrariesAmongItsWindows) {
    const TestHome home;
    const test::XServer display;
    const auto isShared = [] {
        YEnsureModuleInstance(CreateModuleInstance);
        const YLoadedLibrary library(YPathFromBytes(QUELLFORM_LIBRARY));
        // An unknown service must answer -1 and a known one 0, which shows that the calls really
        // reach the library. If any step fails, the rest is skipped and the child exits with 1.
        if (!YStartWindows() || library.CallService("No such service", nullptr) != -1 ||
            library.CallService("YRegisterAllPlugins", nullptr) != 0)
            return false;
        YWindows::ShareWith(library);
        // Counted after the sharing and before the editor opens, so any increase comes from the
        // window of the library.
        const size_t before = YWindows::Get()->GetWindows().size();
        const auto plugin = YHostedPlugin::Load(QUELLFORM_LIBRARY, YPluginFormat::Vst2);
        YHostWindow window(plugin->GetEditor(), "Quellform");
        return window.Serve() && YWindows::Get()->GetWindows().size() > before;
    };
    EXPECT_EXIT(_exit(isShared() ? 0 : 1), testing::ExitedWithCode(0), "");
}

// As on a server, or for a scanner.
TEST(EditorWithoutDisplay, RefusesToOpenAndPlaysOn) {
    const TestHome home;
    unsetenv("DISPLAY");
    for (const YPluginFormat format : {YPluginFormat::Vst2, YPluginFormat::Vst3}) {
        const auto plugin = YHostedPlugin::Load(QUELLFORM_LIBRARY, format);
        // Without a display the editor has an empty size and refuses to open. The plug-in must
        // still start and give proper sound after that.
        EXPECT_EQ(plugin->GetEditor().GetSize(), YHostedEditor::YSize());
        EXPECT_FALSE(plugin->GetEditor().Open(1));
        plugin->Start(48000, 64);
        YTestSound noise(*plugin, 64);
        noise.Play(64);
        EXPECT_TRUE(noise.IsClean());
    }
}
