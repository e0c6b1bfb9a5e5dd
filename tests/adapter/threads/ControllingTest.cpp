/*
 * Stresses one plugin from three threads for three seconds and asks that its sound stays finite. A
 * host thread sets parameters and passes their value texts back in, a user thread edits
 * multiparameters and controllers and now and then saves and reloads the state, and the test's own
 * thread sends MIDI and processes blocks. The threads share the plugin and the flag that ends the
 * loops.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <atomic>
#include <cmath>

#include "adapter/TestPlugin.h"
#include "core/YRandom.h"
#include "io/YMemoryStream.h"

namespace {

constexpr int kBlock = 256;
constexpr int kMultiParameters = 33;  // their values in the host's list

// The count must be above zero, as it divides; Draw(4) picks one of the indexes 0 to 3.
int Draw(int count) { return YRandom::Draw() % count; }

// What a user does with the windows of the multiparameters and controllers.
void EditOne(TestPlugin& plugin) {
    YMultiParameter& multi = plugin.multiParameters[Draw(4)];
    switch (Draw(8)) {
        case 0:
            return multi.Edit([&](YMultiParameterSettings& settings) {
                settings.mode = static_cast<YMultiParameterMode>(Draw(4));
                settings.valueMode = static_cast<YMultiParameterValueMode>(Draw(2));
                settings.switchTime = 0.1;
                settings.targets.resize(1 + Draw(5));
                for (YMultiParameterParameter& target : settings.targets) {
                    target.Init(plugin, Draw(plugin.GetParameterCount()));
                    target.hasShape = Draw(2) == 0;
                }
            });
        case 1:
            return multi.StartLearning(Draw(2) == 0);
        case 2:
            return plugin.SendAutomation(Draw(30), YRandom::Draw01());
        case 3:
            return multi.EndLearning();
        case 4:
            return plugin.multiParameters.Move(Draw(4), Draw(4));
        case 5:
            multi.Copy();
            return plugin.multiParameters[Draw(4)].Paste();
        case 6:
            return multi.ToggleSwitch();
        default:
            plugin.controllers.controllersEnabled = plugin.controllers.noteControllersEnabled = true;
            plugin.controllers.controllers[Draw(32)].enabled.value = 0;
            plugin.controllers.Attach(plugin.GetParameterID(Draw(plugin.GetParameterCount())));
    }
}

}  // namespace

TEST(Controlling, EverythingMovesAtOnce) {
    TestLibrary library;
    TestPlugin plugin;
    plugin.SetChannelCounts(2, 2);
    plugin.SetSampleRate(48000);
    plugin.InitProcessing();
    plugin.presetManager.StoreNewPreset(u"One");
    std::atomic<bool> plays = true;
    std::thread host([&] {
        while (plays) {
            // Half of the turns go to indexes 33 to 36, where the user thread is busy too; an even
            // draw over all parameters would meet them less often.
            const int index = Draw(2) == 0 ? kMultiParameters + Draw(4) : Draw(plugin.GetParameterCount());
            plugin.SetParameter(index, YRandom::Draw01());
            plugin.ParseParameterValueName(index, plugin.GetParameterValueName(index));
        }
    });
    std::thread user([&] {
        for (int i = 0; plays; i++) {
            EditOne(plugin);
            if (i % 50 != 0)
                continue;
            YMemoryStream state;
            plugin.SaveState(state);
            // Saving leaves the stream at its end, so it is rewound before the same state is read
            // back.
            state.Seek(0);
            plugin.LoadState(state);
        }
    });
    std::vector<float> sound(kBlock, 0.1f);
    bool isSound = true;
    // Both channels of input and output point to the one buffer, so each block is processed in
    // place and feeds the next.
    std::array<const float*, 16> in{sound.data(), sound.data()};
    std::array<float*, 16> out{sound.data(), sound.data()};
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(3);
    while (std::chrono::steady_clock::now() < end) {
        for (const int status : {0x90, 0xB0, 0xE0, 0x80}) {
            // These are note on, controller, pitch wheel and note off on the first channel; data
            // bytes end at 127, hence Draw(128).
            const uint8_t message[] = {static_cast<uint8_t>(status), 60, static_cast<uint8_t>(Draw(128))};
            plugin.ProcessMIDIEvent(0, message);
        }
        plugin.ProcessBlock(in.data(), out.data(), kBlock, true);
        isSound = isSound && std::ranges::all_of(sound, [](float sample) { return std::isfinite(sample); });
    }
    // Both loops test this flag, so it must fall before the joins, which would otherwise wait
    // forever.
    plays = false;
    host.join();
    user.join();
    EXPECT_TRUE(isSound);
}
