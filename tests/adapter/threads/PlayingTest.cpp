#include <gmock/gmock.h>

#include <atomic>
#include <cmath>

#include "adapter/TestPlugin.h"
#include "core/YRandom.h"
#include "io/YMemoryStream.h"

namespace {

constexpr int kBlock = 512;
using Channels = std::array<std::vector<float>, 2>;

// Plays a sound that goes on from block to block.
class Player {
public:
    explicit Player(YAudioPlugin& plugin) : plugin_(plugin) {
        plugin.SetChannelCounts(2, 2);
        plugin.SetSampleRate(48000);
        plugin.InitProcessing();
    }

    const Channels& PlayBlock() {
        std::vector<float> input(kBlock);
        for (float& sample : input)
            sample = 0.5f * std::sin(0.05f * time_++);
        std::array<const float*, 16> in{input.data(), input.data()};
        std::array<float*, 16> out{output_[0].data(), output_[1].data()};
        plugin_.ProcessBlock(in.data(), out.data(), kBlock, true);
        return output_;
    }

private:
    YAudioPlugin& plugin_;
    Channels output_{std::vector<float>(kBlock), std::vector<float>(kBlock)};
    int time_ = 0;
};

}  // namespace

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
    for (; saves < 1000 || blocks < 50; blocks++)
        different += savedPlayer.PlayBlock() != quietPlayer.PlayBlock();
    saver.join();
    EXPECT_EQ(different, 0) << "of " << blocks << " blocks";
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
        for (const std::vector<float>& channel : player.PlayBlock())
            for (const float sample : channel)
                isSound = isSound && std::isfinite(sample);
    }
    plays = false;
    parameters.join();
    states.join();
    EXPECT_TRUE(isSound);
}
