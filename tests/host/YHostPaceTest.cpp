/*
 * Plays blocks to YHostPace on a clock that the test moves by hand, so seconds of sound need no
 * waiting. Each host runs until its verdict has settled, pauses once, and then plays at normal
 * speed.
 */
#include "host/YHostPace.h"

#include <gtest/gtest.h>

TEST(HostPace, OnlyABounceAsksForMoreSoundThanTimePasses) {
    struct {
        const char* host;
        double blockSeconds;
        int blocksAtOnce;
        double speed;
        bool isBouncing;
    } cases[] = {
        {"plays", 0.01, 1, 1, false},
        {"plays two large blocks at once", 0.186, 2, 1, false},
        {"prepares a quarter of a second", 0.01, 25, 1, false},
        {"bounces", 0.02, 1, 20, true},
        {"bounces a heavy song", 0.02, 1, 1.5, true},
    };
    using namespace std::chrono;
    for (const auto& row : cases) {
        YHostPace pace;
        YHostPace::Clock::time_point now = YHostPace::Clock::now();
        const auto isBouncing = [&](double speed, int blocksAtOnce) {
            // Time advances once for a whole burst, whose blocks then share one moment: 25 blocks
            // of 0.01 s at speed 1 take 0.25 s. At speed 20, a block of 0.02 s takes 1 ms.
            now += duration_cast<nanoseconds>(duration<double>(row.blockSeconds * blocksAtOnce / speed));
            bool answer = false;
            for (int i = 0; i < blocksAtOnce; i++)
                answer |= pace.IsBouncing(row.blockSeconds, now);
            return answer;
        };
        bool answer = false;
        for (double played = 0; played < 10; played += row.blockSeconds * row.blocksAtOnce)
            answer = isBouncing(row.speed, row.blocksAtOnce);
        EXPECT_EQ(answer, row.isBouncing) << row.host;

        now += milliseconds(300);  // for the disk
        EXPECT_EQ(isBouncing(row.speed, row.blocksAtOnce), row.isBouncing) << row.host << " and waits";

        // A bounce must be seen to end within about 0.6 s of sound at normal speed.
        for (double played = 0; played < 0.6; played += row.blockSeconds)
            answer = isBouncing(1, 1);
        EXPECT_FALSE(answer) << row.host << ", then plays";
    }
}
