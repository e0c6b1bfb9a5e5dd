/*
 * Tests the player that loops a sound file through a plug-in while it sends the result to a sound
 * server. PULSE_SERVER leads it to a server that isn't there or never answers, and the file must
 * be played all the same. YListener stands in for a plug-in and records what it is given, so that
 * the loop can be checked sample by sample.
 */
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <cstdlib>
#include <cstring>
#include <mutex>
#include <numeric>
#include <sndfile.hh>
#include <stdexcept>

#include "support/TestFolder.h"
#include "support/WaitUntil.h"
#include "tools/host/YLivePlayer.h"

namespace {

// Keeps what it hears at its left side.
struct YListener : YHostedPlugin {
    // Runs while the test waits in its own thread, hence the lock around the recording.
    void Process(std::span<float* const> inputs, std::span<float* const>, int frames) override {
        const std::lock_guard lock(mutex);
        heard.insert(heard.end(), inputs[0], inputs[0] + frames);
    }
    std::string GetName() override { return "Listener"; }
    int GetInputCount() override { return 2; }
    int GetOutputCount() override { return 0; }
    int GetLatency() override { return 0; }
    int GetParameterCount() override { return 0; }
    std::string GetParameterName(int) override { return {}; }
    std::string GetParameterText(int) override { return {}; }
    double GetParameter(int) override { return 0; }
    void SetParameter(int, double) override {}
    bool SetParameterText(int, const std::string&) override { return false; }
    std::vector<std::byte> SaveState() override { return {}; }
    void LoadState(std::span<const std::byte>) override {}
    void Start(double, int) override {}
    void Stop() override {}
    bool SendMidi(int, std::span<const std::uint8_t>) override { return false; }
    YHostedEditor& GetEditor() override { throw std::logic_error("It has none."); }

    std::mutex mutex;
    std::vector<float> heard;
};

}  // namespace

// Its header ends the file before the sound, as programs leave it that write into a pipe.
TEST(LivePlayer, PlaysAFileWithoutALengthAgainAndAgain) {
    // Must be set before the player is made. No server can be reached at this address, so the test
    // needs no sound device.
    setenv("PULSE_SERVER", "unix:/nowhere", 1);
    const TestFolder folder;
    std::vector<short> samples(2 * 700);
    // The values 1 to 1400 are all different, so each sample tells its place in the file.
    std::iota(samples.begin(), samples.end(), short{1});
    SndfileHandle(folder / "in.wav", SFM_WRITE, SF_FORMAT_WAV | SF_FORMAT_PCM_16, 2, 44100)
        .write(samples.data(), static_cast<sf_count_t>(samples.size()));
    std::string wav = folder.ReadFile("in.wav");
    // Bytes 4 to 7 hold the size of the whole file and bytes 40 to 43 that of the sound, lowest
    // byte first. 36 and 0 say that the file ends with its header, although the samples follow.
    wav.replace(4, 4, {36, 0, 0, 0}).replace(40, 4, {0, 0, 0, 0});
    folder.WriteFile("in.wav", wav);

    YListener listener;
    const YLivePlayer player(listener, folder / "in.wav");
    // 0.05 s are 2205 frames, more than three passes through the 700 frames of the file.
    ASSERT_TRUE(test::WaitUntil([&] { return player.GetPlayedSeconds() > 0.05; }));
    // Holds off the player while the recording is read. Declared after the player, the lock is
    // released before the player is destroyed.
    const std::lock_guard lock(listener.mutex);
    // Frame 700 gives 1400 % 1400 = 0, the first sample again. The factor 32768 turns the floats
    // back into the 16-bit values.
    for (std::size_t i = 0; i < listener.heard.size(); i++)
        ASSERT_EQ(listener.heard[i] * 32768, samples[2 * i % samples.size()]) << i;
}

TEST(LivePlayer, RefusesAFileWithoutSound) {
    const TestFolder folder;
    // Nothing is written, so the file has a valid header and no frames. It is closed at the end of
    // this statement.
    SndfileHandle(folder / "in.wav", SFM_WRITE, SF_FORMAT_WAV | SF_FORMAT_FLOAT, 1, 44100);
    YListener listener;
    EXPECT_THROW(YLivePlayer(listener, folder / "in.wav"), std::exception);
}

// The server takes the connection and never answers.
TEST(LivePlayer, PlaysSilentlyWhileTheSoundServerHangs) {
    const TestFolder folder;
    const float samples[100] = {};
    SndfileHandle(folder / "in.wav", SFM_WRITE, SF_FORMAT_WAV | SF_FORMAT_FLOAT, 1, 44100).write(samples, 100);

    const int server = socket(AF_UNIX, SOCK_STREAM, 0);
    sockaddr_un address{AF_UNIX, {}};
    std::strcpy(address.sun_path, (folder / "native").c_str());
    ASSERT_EQ(bind(server, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    // The system completes connections to a listening socket by itself. As nobody calls accept,
    // the client is connected and waits for an answer in vain.
    ASSERT_EQ(listen(server, 1), 0);
    setenv("PULSE_SERVER", ("unix:" + folder / "native").c_str(), 1);

    const auto plugin = YHostedPlugin::Load(QUELLFORM_SAMPLE_PLUGIN);
    const YLivePlayer player(*plugin, folder / "in.wav");
    EXPECT_FALSE(player.IsAudible());
    // The time must go on without a server. 0.1 s are 4410 frames, so the file of 100 frames also
    // repeats many times.
    while (player.GetPlayedSeconds() < 0.1)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    close(server);
}
