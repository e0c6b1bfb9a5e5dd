/*
 * Checks small routines that work on whole arrays of floats: sums, peaks, mixing, gain ramps,
 * resampling and cleaning. The lengths run from empty to 100, because a loop that works in groups
 * can go wrong in the values left over. Several tests use one array as source and destination,
 * which these routines must allow.
 */
#include "signal/YVectorFloats.h"

#include <gmock/gmock.h>

#include <cmath>
#include <limits>
#include <numeric>

#include "signal/Signals.h"

using testing::ElementsAre;

// Lengths around the sizes in which the loops work, so that no part of one is left out.
static const int kLengths[] = {0, 1, 3, 15, 16, 17, 100};

TEST(VectorFloats, SumsAndPeaksCountEveryValue) {
    for (int length : kLengths) {
        std::vector<float> values(length);
        std::iota(values.begin(), values.end(), 1.0f);
        // The largest results, 5050 and 338350, are whole numbers that a float holds exactly, so
        // they can be compared without a tolerance.
        EXPECT_EQ(YVectorSumFloat(values), length * (length + 1) / 2) << length;
        EXPECT_EQ(YVectorSumOfSquares(values), length * (length + 1) * (2 * length + 1) / 6) << length;
        // A single peak wandering through all places shows that none is skipped; being negative,
        // it also shows that the sign is ignored.
        for (int place = 0; place < length; place++) {
            std::vector<float> silence(length);
            silence[place] = -0.5f;
            ASSERT_EQ(YGetAbsolutePeak(silence), 0.5f) << place << " of " << length;
        }
    }
    EXPECT_EQ(YGetAbsolutePeak({}), 0);
}

TEST(VectorFloats, SamplesThatAreNoNumbersBecomeSilence) {
    constexpr float infinity = std::numeric_limits<float>::infinity();
    // The last value is finite and still becomes 0, whereas 1e15f stays: values of extreme size
    // are dropped as well.
    const std::vector<float> source = {0.5f, infinity, -1, std::nanf(""), -infinity, 1e15f, -std::nanf(""), -3e38f};
    std::vector<float> result(source.size());
    YCopyFiniteFloats(result, source);
    EXPECT_THAT(result, ElementsAre(0.5f, 0, -1, 0, 0, 1e15f, 0, 0));
}

TEST(VectorFloats, MiddleAndSideMayReplaceTheChannels) {
    for (int length : kLengths) {
        std::vector<float> left(length, 0.75f), right(length, 0.25f);
        // Destinations come first. (0.75 + 0.25) / 2 = 0.5 and (0.75 - 0.25) / 2 = 0.25 replace
        // the channels, so both inputs must be read before either is written.
        YSumDifferenceHalf(left, right, left, right);
        EXPECT_EQ(left, std::vector<float>(length, 0.5f));
        EXPECT_EQ(right, std::vector<float>(length, 0.25f));
        // The destinations are swapped: the sum 0.5 + 0.25 goes to the right and the difference to
        // the left.
        YSumDifference(right, left, left, right);
        EXPECT_EQ(right, std::vector<float>(length, 0.75f));
        EXPECT_EQ(left, std::vector<float>(length, 0.25f));
    }
}

TEST(VectorFloats, ClampsToTheLimits) {
    std::vector<float> values = {2, -3, 0.25f};
    YClampFloats(values, -1, 1);
    EXPECT_THAT(values, ElementsAre(1, -1, 0.25f));
}

TEST(VectorFloats, MixesTwoArrays) {
    std::vector<float> mix(2);
    // The first value is 1 * 0.5 + 10 * 2 = 20.5.
    YVectorWeightedSum(mix, {{1, 2}}, 0.5f, {{10, 20}}, 2);
    EXPECT_THAT(mix, ElementsAre(20.5f, 41));
}

TEST(VectorFloats, ZeroStuffingKeepsTheLevel) {
    std::vector<float> stuffed(6);
    // Each sample is multiplied by the factor 3 to make up for the two fillers behind it, which
    // are 1e-15f instead of 0.
    YZeroStuff({{0.5f, -1}}, stuffed, 3);
    EXPECT_THAT(stuffed, ElementsAre(1.5f, 1e-15f, 1e-15f, -3, 1e-15f, 1e-15f));
}

TEST(VectorFloats, RampsAGain) {
    struct {
        // The first sample gets the start gain itself and each later one a step more: 0, 0.25 and
        // 0.5 times 4 give 0, 1 and 2.
        float start, step;
        std::vector<float> result;
    } cases[] = {{1, 0, {4, 4, 4}}, {0.5f, 0, {2, 2, 2}}, {0, 0.25f, {0, 1, 2}}};
    for (const auto& [start, step, result] : cases) {
        std::vector<float> samples = {4, 4, 4};
        YVectorRamp(samples, samples, start, step);
        EXPECT_EQ(samples, result) << start << " + " << step;
    }
}

TEST(VectorFloats, ResamplesTablesFromEndToEnd) {
    struct {
        // First and last values always meet, so output i reads position i * (from - 1) / (to - 1).
        // Three values stretched to five are read at 0, 0.5, 1, 1.5 and 2. A single value is
        // repeated.
        std::vector<float> from, to;
    } cases[] = {
        {{0, 2, 6}, {0, 1, 2, 4, 6}},
        {{0, 1, 2, 3}, {0, 0.5f, 1, 1.5f, 2, 2.5f, 3}},
        {{0, 1, 2, 3, 4}, {0, 2, 4}},
        {{3, 9, 5}, {3, 5}},
        {{7}, {7, 7, 7}},
        {{1, 2}, {1, 2}},
    };
    for (const auto& [from, to] : cases) {
        std::vector<float> result(to.size());
        YResampleLinear(result, from);
        EXPECT_EQ(result, to);

        std::vector<float> table = from;
        // The table needs room for the longer of both lengths. When it grows in place, values
        // still to be read must not be overwritten.
        table.resize(std::max(from.size(), to.size()));
        YResampleFloatsInPlace(table, static_cast<int>(from.size()), static_cast<int>(to.size()));
        table.resize(to.size());
        EXPECT_EQ(table, to) << "in place";
    }
}

TEST(VectorFloats, NormalizesTheRange) {
    std::vector<float> values = {-2, 0, 6, 2};
    // The range from -2 to 6 is 8 wide, so 0 becomes 2 / 8 = 0.25.
    YNormalize(values, values);
    EXPECT_THAT(values, ElementsAre(0, 0.25f, 1, 0.5f));
    // Dividing by a range of 0 is avoided by leaving the destination as it was, so it still holds
    // the earlier result.
    YNormalize(values, {{3, 3, 3, 3}});
    EXPECT_THAT(values, ElementsAre(0, 0.25f, 1, 0.5f)) << "a constant has no range";
}
