/*
 * Checks that two threads asking one plug-in for its editor at once both succeed while only one
 * editor is made, counted by its constructor.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "plugin/FakePlugin.h"

namespace {

std::atomic<int> made;

struct SlowEditor : YAudioPluginEditor {
    SlowEditor() {
        made++;
        // Holds the first construction open, so that the second thread asks before it ends.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    bool AttachTo(uintptr_t) override { return true; }
    void Detach() override {}
    Size GetSize() override { return {}; }
    Size GetSmallestSize() override { return {}; }
    void SetSize(Size) override {}
    bool OnKey(bool, int, char16_t) override { return false; }
    void RunTurn() override {}
    int GetEventDescriptor() override { return -1; }
};

}  // namespace

// Some hosts ask for the size on one thread while they open the editor on another.
TEST(CreateEditor, MakesOneForAllThreads) {
    FakePlugin plugin;
    plugin.SetEditorMaker(
        [](YAudioPlugin&) -> std::unique_ptr<YAudioPluginEditor> { return std::make_unique<SlowEditor>(); });
    std::jthread other([&] { EXPECT_TRUE(plugin.CreateEditor()); });
    EXPECT_TRUE(plugin.CreateEditor());
    // Both calls must be over before the count is read.
    other.join();
    EXPECT_EQ(made, 1);
}
