/*
 * Checks that a delay gives back its input a fixed number of samples later, both in place and into
 * another array, whatever the block size. It also checks that a change of length resamples the
 * stored sound instead of dropping it, and that lengths below 1 become 1.
 */
#include <numeric>

#include "signal/Signals.h"
#include "signal/YAudioFilters.h"

using YAudioFilters::Delay;

TEST(Delay, IsExactForAnyBlocks) {
    std::vector<float> samples(1000);
    // Counting from 1 keeps the samples apart from the zeros that a new delay gives out first.
    std::iota(samples.begin(), samples.end(), 1.0f);
    for (int length : {1, 15, 100, 128, 700})
        for (int blockLength : {1, 15, 128, 200, 1000}) {
            Delay inPlace, copying;
            inPlace.SetLength(length);
            copying.SetLength(length);
            std::vector<float> block = samples, copy(1000);
            ForEachBlock(1000, blockLength, [&](int start, int count) {
                inPlace.Process(std::span(block).subspan(start, count));
                copying.ProcessTo(std::span(samples).subspan(start, count), std::span(copy).subspan(start, count));
            });
            // With a length of 15, output 14 is still 0 and output 15 is 1, the first sample.
            for (int i = 0; i < 1000; i++)
                ASSERT_EQ(block[i], std::max(0, i + 1 - length)) << length << ", blocks of " << blockLength;
            EXPECT_EQ(copy, block) << length << ", blocks of " << blockLength;
        }
}

TEST(Delay, StretchesWhatItHolds) {
    struct {
        int length;
        // The held values 0 to 3 are spread from end to end: seven places make steps of 3 / 6 =
        // 0.5, two places keep just the ends.
        std::vector<float> held;
    } cases[] = {{7, {0, 0.5f, 1, 1.5f, 2, 2.5f, 3}}, {2, {0, 3}}, {4, {0, 1, 2, 3}}};
    for (const auto& [length, held] : cases) {
        Delay delay;
        delay.SetLength(4);
        std::vector<float> samples = {9, 9, 0, 1, 2, 3};  // the ring does not begin at its first place
        delay.Process(samples);
        EXPECT_EQ(delay.SetLength(length), length != 4);
        std::vector<float> output(length);
        // Feeding as many zeros as the delay is long pushes out exactly what it held, oldest
        // first.
        delay.Process(output);
        EXPECT_EQ(output, held);
    }
}

TEST(Delay, HasALengthOfOneAtLeast) {
    for (int length : {0, -5}) {
        Delay delay;
        EXPECT_TRUE(delay.SetLength(length));
        EXPECT_EQ(delay.GetLength(), 1);
    }
}
