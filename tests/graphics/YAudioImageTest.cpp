/*
 * Draws short, hand-made samples into tiny pictures and checks which rows are covered and in which
 * colours. MakeSample turns lists of floats into channels, Draw adds the colours and the range,
 * and RowsOf sums up a column as text. With the usual 8 by 20 picture the expected rows can be
 * worked out by hand.
 */
#include "graphics/YAudioImage.h"

#include <cmath>

#include "core/YException.h"
#include "graphics/Pictures.h"
#include "io/YAudioSample.h"

namespace {

const YColor kEven(0, 0, 200), kOdd(200, 0, 0);

YAudioSample MakeSample(const std::vector<std::vector<float>>& channels) {
    YAudioSample sample;
    sample.SetUp(static_cast<int>(channels.size()), 44100, {});
    // The first channel sets the length for all of them, so the list must not be empty and no
    // later channel may be longer.
    sample.Resize(static_cast<int64_t>(channels[0].size()));
    for (size_t i = 0; i < channels.size(); i++)
        std::ranges::copy(channels[i], sample.GetChannel(static_cast<int>(i)).begin());
    return sample;
}

YBitmap Draw(const YAudioSample& sample, YAudioImageView view, int width = 8, int height = 20) {
    YBitmap bitmap = Filled(width, height, YColor::Grey(255, 0));
    // A last of 0 stands for the end of the sample; for an empty sample this gives -1.
    view.last = view.last ? view.last : sample.GetLength() - 1;
    view.evenColor = kEven;
    view.oddColor = kOdd;
    YDrawAudioImage(bitmap, sample, view);
    return bitmap;
}

// The rows of a column that are drawn, apart from what the softened picture spreads beside them.
std::string RowsOf(const YBitmap& bitmap, int column) {
    // A column in which nothing passes the limit gives "-1 to -1".
    int first = -1, last = -1;
    for (int y = 0; y < bitmap.GetHeight(); y++)
        if (bitmap.GetRow(y)[column].alpha > 150) {
            first = first < 0 ? y : first;
            last = y;
        }
    return std::to_string(first) + " to " + std::to_string(last);
}

}  // namespace

TEST(AudioImage, SpansReachFromTheLowestToTheHighestSampleOfAPixel) {
    // Ten samples share a pixel, so column 3 holds samples 30 to 39 and with them both peaks.
    // Linear from -1 puts 0.25 at 0.75 / 2 * 20 = 7.5 and -0.5 at 15. Square makes 0.25 of -0.5,
    // which lies at row 15; in decibels it is about -6, or 1.3 rows down out of 90 dB.
    std::vector<float> samples(80, 0.1f);
    samples[33] = -0.5f;
    samples[37] = 0.25f;
    const YAudioSample sample = MakeSample({samples});
    using enum YAudioImageMapping;
    const struct {
        YAudioImageMapping mapping;
        float minValue;
        const char* rows;
    } cases[] = {{Linear, -1, "7 to 15"}, {Linear, -0.5f, "10 to 19"}, {Absolute, 0, "10 to 19"},
                 {Square, 0, "15 to 19"}, {Decibels90, 0, "1 to 19"},  {Decibels120, 0, "1 to 19"}};
    for (const auto& [mapping, minValue, rows] : cases)
        EXPECT_EQ(RowsOf(Draw(sample, {.mapping = mapping, .minValue = minValue}), 3), rows)
            << static_cast<int>(mapping) << " from " << minValue;
}

TEST(AudioImage, SpansOfASteepWaveHangTogether) {
    std::vector<float> samples(80, 0.75f);
    // The jump falls exactly between columns 3 and 4. The later column reaches back to the level
    // of the earlier one, rows 2 to 17, while column 3 keeps its single row.
    std::fill(samples.begin() + 40, samples.end(), -0.75f);
    const YBitmap bitmap = Draw(MakeSample({samples}), {});
    EXPECT_EQ(RowsOf(bitmap, 3), "2 to 2");
    EXPECT_EQ(RowsOf(bitmap, 4), "2 to 17");
    EXPECT_EQ(RowsOf(bitmap, 5), "17 to 17");
}

TEST(AudioImage, OneSampleForEachPixelIsALineAndOneMoreMakesSpans) {
    const auto isLine = [](size_t length) {  // lines lie between rows, spans in the upper one
        // 0.03 lies at 0.97 / 2 * 20 = 9.7, close to the border of rows 9 and 10, so the two ways
        // of drawing spread differently over them.
        const YBitmap bitmap = Draw(MakeSample({std::vector<float>(length, 0.03f)}), {});
        return bitmap.GetRow(9)[4].alpha < bitmap.GetRow(10)[4].alpha;
    };
    EXPECT_TRUE(isLine(8));
    EXPECT_FALSE(isLine(9));
    for (size_t length : {1, 2, 8, 9, 100})
        for (bool isVertical : {false, true}) {
            // In 11 by 9 pixels silence runs along row 4, or along column 5 when vertical. It must
            // show there even if a single sample has to fill the whole length.
            const YBitmap bitmap = Draw(MakeSample({std::vector<float>(length, 0)}), {.isVertical = isVertical}, 11, 9);
            for (int i = 1; i < 8; i++)
                EXPECT_GT((isVertical ? bitmap.GetRow(i)[5] : bitmap.GetRow(4)[i]).alpha, 100) << length << ": " << i;
        }
}

TEST(AudioImage, BothChannelsShowWhereTheyCoverEachOther) {
    const std::vector<float> silence(80, 0);
    EXPECT_GT(Draw(MakeSample({silence}), {}).GetRow(10)[4].blue, 180);
    // With one channel the blue is nearly its full 200; with two, blue and red must each keep
    // about half.
    const YColor both = Draw(MakeSample({silence, silence}), {}).GetRow(10)[4];
    EXPECT_GT(both.red, 90);
    EXPECT_GT(both.blue, 90);
}

TEST(AudioImage, HostileSamplesAndEmptyPicturesDoNoHarm) {
    const float infinite = INFINITY;
    const YAudioSample wild = MakeSample({{NAN, infinite, -infinite, 3e38f, -3e38f, 0, 0, 0, 0, NAN, NAN, infinite}});
    // The range reaches past the 12 samples at both ends, and the widths 3 and 20 lie on either
    // side of their number.
    for (int mapping = 0; mapping < 5; mapping++)
        for (int width : {3, 20})
            Draw(wild, {.first = -5, .last = 99, .mapping = static_cast<YAudioImageMapping>(mapping)}, width);
    YBitmap empty;
    EXPECT_THROW(YDrawAudioImage(empty, wild, {}), YException);
    YAudioSample none;
    // An empty sample leaves the picture as it was, whereas an empty picture is refused with an
    // exception.
    EXPECT_EQ(Draw(none, {}).GetRow(10)[4], YColor::Grey(255, 0));
}
