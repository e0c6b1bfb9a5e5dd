/*
 * Checks a delay line that is told its delay with each block. The first delay applies at once and
 * to the exact sample; a later one is approached gradually, so that a tone goes on without a jump.
 */
#include "signal/YGlidingDelay.h"

#include "signal/Signals.h"

TEST(GlidingDelay, MovesEachSampleWithoutChangingIt) {
    const std::vector<float> noise = MakeNoise(3000);
    for (const int delay : {0, 1, 2, 100, 1000})
        for (const int blockLength : {1, 64, 3000}) {
            YGlidingDelay line;
            std::vector<float> sound = noise;
            ForEachBlock(3000, blockLength,
                         [&](int start, int count) { line.Process(std::span(sound).subspan(start, count), delay); });
            for (int i = 0; i < 3000; i++)
                ASSERT_EQ(sound[i], i < delay ? 0 : noise[i - delay]) << delay << ", blocks of " << blockLength;
        }
}

TEST(GlidingDelay, LeadsAToneToAnotherDelayWithoutAClick) {
    constexpr double kStep = 2 * std::numbers::pi / 100;  // of the phase
    const std::vector<float> tone = MakeCosine(20000, 1, 100);
    YGlidingDelay line;
    std::vector<float> sound = tone;
    // Sets the starting point of 1000 samples, from which the loop glides to 0, back to 1000, to 1
    // and to 31.
    line.Process(sound, 1000);
    for (const int delay : {0, 1000, 1, 31}) {
        // The last sample of the block before is kept, so the seam between two calls is checked
        // too. The tone fits, as 20000 samples are 200 whole periods.
        float last = sound.back();
        sound = tone;
        line.Process(sound, delay);
        // kStep is the steepest change of the tone itself; the extra 7 % leave room for the faster
        // reading during a glide.
        for (const float sample : sound)
            ASSERT_LT(std::abs(sample - std::exchange(last, sample)), 1.07 * kStep) << "on the way to " << delay;
        EXPECT_NEAR(last, std::cos(kStep * (19999 - delay)), 1e-4);
    }
}
