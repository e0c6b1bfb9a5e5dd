/*
 * Destroys plugins at varying moments after a preset step was triggered, while another thread
 * serves the shared event processor, so that an event may meet an instance that is just ending.
 */
#include "adapter/TestPlugin.h"

// Another instance's window serves the events of all.
TEST(PresetStepping, EndsWithItsInstance) {
    constexpr int kNextTrigger = 366;
    TestLibrary library;
    YEventProcessor& gui = YGlobalEventProcessor();
    std::atomic<bool> isOpen = true;
    std::thread window([&] {
        const YEventProcessor::Loop loop(gui);
        while (isOpen)
            gui.ProcessPending();
    });
    for (int i = 0; i < 40; i++) {
        TestPlugin plugin;
        if (i == 0)
            plugin.presetManager.StoreNewPreset(u"Step");
        plugin.SetChannelCounts(2, 2);
        plugin.SetParameter(kNextTrigger, 1);
        std::array<float, 64> sound{};
        std::array<const float*, 16> in{sound.data()};
        std::array<float*, 16> out{sound.data()};
        plugin.ProcessBlock(in.data(), out.data(), 64, true);
        // The wait grows from 0 to 3900 microseconds, which shifts the plugin's end against the
        // window thread.
        std::this_thread::sleep_for(std::chrono::microseconds(100 * i));
    }
    isOpen = false;
    window.join();
}
