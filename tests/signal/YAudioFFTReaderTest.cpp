/*
 * Checks how a reader cuts a stream of samples into overlapping frames and turns them into
 * spectra. The recorder copies each spectrum it is handed, so a test can count frames and compare
 * their values. The tests call SetUp with a frame size and an overlap, then Feed blocks of any
 * length. What was fed stays collected across blocks and further SetUp calls until Reset drops it.
 */
#include "signal/YAudioFFTReader.h"

#include <gmock/gmock.h>

#include <cmath>
#include <limits>

#include "signal/Signals.h"

namespace {

class Recorder : public YAudioFFTReader {
public:
    Recorder() : YAudioFFTReader({64, 256}) {}
    std::vector<std::vector<float>> spectra;

private:
    void OnSpectrum(std::span<float> spectrum) override { spectra.emplace_back(spectrum.begin(), spectrum.end()); }
};

}  // namespace

TEST(AudioFFTReader, FramesDoNotDependOnTheBlocks) {
    const std::vector<float> noise = MakeNoise(5000);
    std::vector<std::vector<float>> expected;
    for (int blockLength : {5000, 1, 7, 64, 500}) {
        Recorder reader;
        reader.SetUp(256, 0.75);
        ForEachBlock(5000, blockLength,
                     [&](int start, int count) { reader.Feed(std::span(noise).subspan(start, count)); });
        // The first pass feeds all 5000 samples at once and becomes the reference for the smaller
        // blocks.
        if (expected.empty())
            expected = reader.spectra;
        // An overlap of 0.75 leaves a hop of 256 / 4 = 64 samples, so 5000 samples give 78 frames
        // and the last 8 wait.
        EXPECT_EQ(reader.spectra.size(), 5000u / 64);
        EXPECT_EQ(reader.spectra, expected) << "blocks of " << blockLength;
    }
}

TEST(AudioFFTReader, FramesFollowTheOverlap) {
    struct {
        double overlap;
        // An overlap just below 0.75 must not be cut to 47 shared samples, which would make the
        // hop 17. Overlaps of 1 and more still advance by one sample, and negative ones count as
        // 0.
        int hop;
    } cases[] = {{0, 64}, {0.5, 32}, {0.75, 16}, {0.75f - 1e-7f, 16}, {1, 1}, {2, 1}, {-1, 64}};
    for (const auto& [overlap, hop] : cases) {
        Recorder reader;
        reader.SetUp(64, overlap);
        EXPECT_EQ(reader.GetHop(), hop) << overlap;
        // A frame is due after each hop, even the first: with a hop of 1, four samples give four
        // frames of 64.
        reader.Feed(std::vector<float>(4 * hop));
        EXPECT_EQ(reader.spectra.size(), 4u) << overlap;
    }
}

TEST(AudioFFTReader, AConstantShowsTheSumOfTheWindow) {
    Recorder reader;
    reader.SetUp(64, 0.5);
    reader.Feed(std::vector<float>(96, 1.0f));
    ASSERT_EQ(reader.spectra.size(), 3u);
    for (const auto& spectrum : std::span(reader.spectra).subspan(1))  // the first frame begins in silence
        EXPECT_NEAR(spectrum[0], 31.5, 1e-4);  // half of 63: a Hann window that is zero at both ends
}

TEST(AudioFFTReader, AnotherSizeKeepsWhatWasCollected) {
    Recorder reader;
    reader.SetUp(64, 0);
    reader.Feed(std::vector<float>(40));
    reader.SetUp(256, 0);
    // 40 + 215 = 255 samples, one short of a frame.
    reader.Feed(std::vector<float>(215));
    EXPECT_EQ(reader.spectra.size(), 0u);
    reader.Feed(std::vector<float>(1));
    EXPECT_EQ(reader.spectra.size(), 1u);
    reader.Feed(std::vector<float>(200));
    reader.SetUp(64, 0);
    // The 200 samples held exceed the new size of 64, yet they lead to one frame, not three.
    reader.Feed(std::vector<float>(1));  // the frame is full already
    EXPECT_EQ(reader.spectra.size(), 2u);
    reader.Reset();
    reader.Feed(std::vector<float>(63));
    EXPECT_EQ(reader.spectra.size(), 2u);
}

TEST(AudioFFTReader, ABrokenSampleIsSilence) {
    Recorder reader;
    reader.SetUp(64, 0);
    std::vector<float> samples(64);
    samples[20] = std::numeric_limits<float>::infinity();
    samples[30] = std::nanf("");
    reader.Feed(samples);
    // One infinite or NaN sample would spread to the whole spectrum. Silence reads 1e-15f in each
    // place, not 0.
    EXPECT_THAT(reader.spectra, testing::ElementsAre(testing::Each(1e-15f)));
}
