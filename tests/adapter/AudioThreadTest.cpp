/*
 * Compares the allocation count before and after a parameter change, five MIDI messages and an
 * audio block, a thousand times over. All setup and the buffers come before the first count, so
 * only the playing itself is measured.
 */
#include <gtest/gtest.h>

#include "adapter/TestPlugin.h"
#include "core/YRandom.h"
#include "support/AllocationCount.h"

// Hosts automate parameters and deliver MIDI on the audio thread.
TEST(AudioThread, AllocatesNothingWhileControllersAndMultiparametersPlay) {
    TestLibrary library;
    TestPlugin plugin;
    plugin.SetChannelCounts(2, 2);
    plugin.InitProcessing();
    for (int i = 0; i < YMultiParameters::kCount; i++)
        plugin.multiParameters[i].Edit([&](YMultiParameterSettings& settings) {
            // Each multiparameter gets another mode, numbered by its index.
            settings.mode = static_cast<YMultiParameterMode>(i);
            settings.switchTime = 0.01;
            settings.targets.resize(3);
            for (YMultiParameterParameter& target : settings.targets) {
                // Draws an index from 1 to 30, so parameter 0 is never a target.
                target.Init(plugin, 1 + YRandom::Draw() % 30);
                target.enabled = target.hasShape = true;
            }
        });
    plugin.controllers.controllersEnabled = plugin.controllers.noteControllersEnabled = true;
    for (int i = 0; i < YMIDIControllers::kCount; i++)
        plugin.controllers.Attach(plugin.GetParameterID(i + 1));
    plugin.presetStepper.enabled = true;

    std::vector<float> sound(64);
    // Both channels read and write the same buffer, which also covers processing in place.
    std::array<const float*, 16> in{sound.data(), sound.data()};
    std::array<float*, 16> out{sound.data(), sound.data()};
    for (int block = 0; block < 1000; block++) {
        const int index = YRandom::Draw() % plugin.GetParameterCount();
        const uint8_t value = YRandom::Draw() % 128;
        const long before = AllocationCount();
        plugin.SetParameter(index, value / 127.0);
        // In MIDI these are note on, control change, channel pressure, pitch bend and note off,
        // all on the first channel.
        for (const int status : {0x90, 0xB0, 0xD0, 0xE0, 0x80}) {
            const uint8_t message[] = {static_cast<uint8_t>(status), 1, value};
            plugin.ProcessMIDIEvent(0, message);
        }
        plugin.ProcessBlock(in.data(), out.data(), 64, true);
        ASSERT_EQ(AllocationCount(), before) << plugin.GetParameterID(index) << ", block " << block;
    }
}
