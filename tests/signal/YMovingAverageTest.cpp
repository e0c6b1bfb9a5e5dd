/*
 * Checks a running mean over the latest values, pushed singly or in blocks shorter and longer than
 * the window. The window starts full of zeros, and its length is cut to a whole number of at least
 * 1.
 */
#include "signal/YMovingAverage.h"

#include <numeric>

TEST(MovingAverage, IsTheMeanOfTheLatestValues) {
    std::vector<float> values(40);
    std::iota(values.begin(), values.end(), 1.0f);
    for (double length : {1.0, 4.9, 10.0}) {
        for (int blockLength : {1, 3, 4, 20, 40}) {
            YMovingAverage average;
            average.SetLength(length);
            for (size_t start = 0; start < values.size(); start += blockLength)
                average.Push(std::span(values).subspan(start, std::min<size_t>(blockLength, values.size() - start)));
            const int n = static_cast<int>(length);
            // For a length of 4.9, n is 4: the mean of 37 to 40 is 40 - 1.5 = 38.5. Pushing 44 in
            // place of 37 then adds 7 / 4.
            EXPECT_NEAR(average.GetMean(), 40 - (n - 1) / 2.0, 1e-12) << length << ", blocks of " << blockLength;
            average.Push(40.0f + n);  // replaces 41 - n
            EXPECT_NEAR(average.GetMean(), 40 - (n - 1) / 2.0 + (2 * n - 1.0) / n, 1e-12) << length;
        }
    }
}

TEST(MovingAverage, StartsWithSilence) {
    YMovingAverage average;
    average.SetLength(4);
    average.Push(8);
    EXPECT_EQ(average.GetMean(), 2);
    // The new length also clears the window, or the 8 would still show.
    average.SetLength(0);
    EXPECT_EQ(average.GetMean(), 0);
    average.Push(3);
    EXPECT_EQ(average.GetMean(), 3);
}

TEST(MovingAverage, ForgetsWhatWasMuchLouder) {
    YMovingAverage average;
    average.SetLength(10);
    average.Push(1e30f);
    // Next to 1e30 a float or double sum loses each 0.1, and subtracting the loud value later does
    // not bring them back. The sum must therefore be formed anew within these pushes.
    for (int i = 0; i < 19; i++)
        average.Push(0.1f);
    EXPECT_NEAR(average.GetMean(), 0.1, 1e-7);
}
