/*
 * Plays a tone or switches settings while another thread saves, loads or edits the same plugin,
 * and checks that the sound or the settings come through unharmed. The first three tests end by a
 * count of saves or loads that the other thread raises, so the main thread works for as long as
 * that one does. The last runs for three seconds and ends its threads by a flag.
 */
#include <gmock/gmock.h>

#include <atomic>
#include <cmath>

#include "adapter/Player.h"
#include "core/YRandom.h"
#include "io/YMemoryStream.h"

TEST(Playing, SoundsTheSameWhileTheProjectIsSaved) {
    TestLibrary library;
    TestPlugin quiet;
    TestPlugin saved;
    Player quietPlayer(quiet);
    Player savedPlayer(saved);
    std::atomic<int> saves = 0;
    std::thread saver([&] {
        while (saves < 1000) {
            YMemoryStream stream;
            saved.SaveState(stream);
            saves++;
        }
    });
    int blocks = 0;
    int different = 0;
    // Runs until the saver is done, yet for at least 50 blocks, so a quick saver still leaves
    // something to compare.
    for (; saves < 1000 || blocks < 50; blocks++) {
        for (Player* player : {&quietPlayer, &savedPlayer}) {
            // Without this the tones of earlier blocks would be compared again, and one difference
            // would count in each block after it.
            player->output.clear();
            player->PlayTone(1);
        }
        different += savedPlayer.output != quietPlayer.output;
    }
    saver.join();
    EXPECT_EQ(different, 0) << "of " << blocks << " blocks";
}

TEST(Playing, SavingUndoesNoClick) {
    TestLibrary library;
    TestPlugin plugin;
    std::atomic<int> saves = 0;
    std::thread saver([&] {
        for (; saves < 1000; saves++) {
            YMemoryStream stream;
            plugin.SaveState(stream);
        }
    });
    int undone = 0;
    for (int i = 0; saves < 1000; i++) {
        const bool isOn = i % 2;
        const YChannelMode mode = isOn ? YChannelMode::Left : YChannelMode::Right;
        plugin.bypass = plugin.agc = plugin.controllers.controllersEnabled = isOn;
        plugin.channelMode = mode;
        // The pause gives a save the time to fall between writing the settings and reading them
        // back.
        std::this_thread::sleep_for(std::chrono::microseconds(20));
        undone += plugin.bypass != isOn || plugin.agc != isOn || plugin.controllers.controllersEnabled != isOn ||
                  plugin.channelMode != mode;
    }
    saver.join();
    EXPECT_EQ(undone, 0);
}

TEST(Playing, ATonePlaysOnWhileProjectsLoad) {
    TestLibrary library;
    TestPlugin plugin;
    Compress(plugin);
    Player player(plugin);
    player.PlayTone(100);
    player.output.clear();  // the compressor knows the tone now
    std::atomic<int> loads = 0;
    std::thread loader([&] {
        YMemoryStream stream;
        plugin.SaveState(stream);
        for (; loads < 200; loads++) {
            // Each load reads the same state from the start of the stream, so the sound has no
            // reason to change.
            stream.Seek(0);
            plugin.LoadState(stream);
        }
    });
    while (loads < 200)
        player.PlayTone(1);
    loader.join();
    // The output was not cleared between the loads, so the seams between the tones are looked at
    // too.
    const Range range = Look(player.output, 1);
    EXPECT_GT(range.quietest, 0.08f);
    EXPECT_LT(range.largestStep, 0.03f);
}

TEST(Playing, EverythingMayChangeMeanwhile) {
    TestLibrary library;
    TestPlugin plugin;
    Player player(plugin);
    std::atomic<bool> plays = true;
    std::thread parameters([&] {
        while (plays) {
            const int index = YRandom::Draw() % plugin.GetParameterCount();
            plugin.SetParameter(index, YRandom::Draw01());
            plugin.GetParameterValueName(index);
            // Index 0 asks for one input channel, 64 for two and 128 for one again.
            if (index % 64 == 0)
                plugin.SetChannelCounts(1 + index / 64 % 2, 2);
        }
    });
    std::thread states([&] {
        YMemoryStream stream;
        plugin.SaveState(stream);
        while (plays) {
            plugin.SelectState(YRandom::Draw() % 8);
            YMemoryStream other;
            plugin.SaveState(other);
            stream.Seek(0);
            plugin.LoadState(stream);
            plugin.GenerateRandomSettings(0.1);
            plugin.bypass = !plugin.bypass;
            // True for three of the four remainders.
            plugin.agc = YRandom::Draw() % 4 > 0;
            plugin.ApplyOutputGain(plugin.MeasureOutputGain());
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
    });
    bool isSound = true;
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(3);
    while (std::chrono::steady_clock::now() < end) {
        const uint8_t noteOn[] = {0x90, 60, 100};
        const uint8_t wheel[] = {0xB0, 1, static_cast<uint8_t>(YRandom::Draw() % 128)};
        plugin.ProcessMIDIEvent(0, noteOn);
        plugin.ProcessMIDIEvent(0, wheel);
        player.output.clear();
        player.PlayTone(1);
        for (const float sample : player.output)
            isSound = isSound && std::isfinite(sample);
    }
    plays = false;
    parameters.join();
    states.join();
    EXPECT_TRUE(isSound);
}
