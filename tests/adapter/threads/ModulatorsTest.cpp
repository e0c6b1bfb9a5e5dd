/*
 * Checks that a modulator's waveform stays within its range while a host thread sets parameters,
 * an editor thread rewrites the generator's settings, and a player processes a tone.
 */
#include <atomic>
#include <thread>

#include "adapter/ModulatedPlugin.h"
#include "adapter/Player.h"
#include "core/YRandom.h"

TEST(Modulators, HostAndEditorMoveThemWhileTheyPlay) {
    TestLibrary library;
    ModulatedPlugin plugin;
    ModulatedEffect& effect = plugin.GetModulated();
    const int first = plugin.FindParameterIndexExact(u"Oscillator - Shape");
    std::atomic<bool> plays = true;
    std::thread host([&] {
        while (plays) {
            const int index = first + YRandom::Draw() % (plugin.GetParameterCount() - first);
            plugin.SetParameter(index, YRandom::Draw01());
            plugin.ParseParameterValueName(index, plugin.GetParameterValueName(index));
        }
    });
    std::thread editor([&] {
        YSignalGenerator& generator = effect.generator;
        for (int i = 0; plays; i++) {
            {
                // The settings are written under the generator's lock, which is let go before the
                // waveform is computed.
                const YLockGuard guard(generator.GetLock());
                generator.settings.mode = static_cast<YSignalGeneratorMode>(i % 2);
                generator.settings.operations.skew = YRandom::Draw01();
            }
            generator.ComputeWaveform();
            generator.onEdited.CallHandlers({{}, static_cast<YSignalEdit>(i % 11), i % 32});
            // Every 50th turn randomises the settings: with 1 at 0, 100 and 200, with 0.5 at 50
            // and 150.
            if (i % 50 == 0)
                plugin.GenerateRandomSettings(i % 100 ? 0.5 : 1);
        }
    });
    Player player(plugin);
    player.PlayTone(300);
    plays = false;
    host.join();
    editor.join();
    // The cycle is read after both joins, when neither thread rewrites it.
    for (float sample : effect.generator.GetCycle())
        ASSERT_TRUE(std::abs(sample) <= 1.001f) << sample;
}
