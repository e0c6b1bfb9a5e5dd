#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <cstdlib>
#include <cstring>
#include <sndfile.hh>

#include "support/TestFolder.h"
#include "tools/host/YLivePlayer.h"

// The server takes the connection and never answers.
TEST(LivePlayer, PlaysSilentlyWhileTheSoundServerHangs) {
    const TestFolder folder;
    const float samples[100] = {};
    SndfileHandle(folder / "in.wav", SFM_WRITE, SF_FORMAT_WAV | SF_FORMAT_FLOAT, 1, 44100).write(samples, 100);

    const int server = socket(AF_UNIX, SOCK_STREAM, 0);
    sockaddr_un address{AF_UNIX, {}};
    std::strcpy(address.sun_path, (folder / "native").c_str());
    ASSERT_EQ(bind(server, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    ASSERT_EQ(listen(server, 1), 0);
    setenv("PULSE_SERVER", ("unix:" + folder / "native").c_str(), 1);

    const auto plugin = YHostedPlugin::Load(QUELLFORM_SAMPLE_PLUGIN);
    const YLivePlayer player(*plugin, folder / "in.wav");
    EXPECT_FALSE(player.IsAudible());
    while (player.GetPlayedSeconds() < 0.1)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    close(server);
}
