/*
 * Tests the FFT processor through Gain, a small subclass that scales the spectrum. RunBlocks feeds
 * it a signal in pieces and returns an output of the same length, so the delay shows as silence at
 * the start. Most tests compare this output with the shifted input; the others change the setup or
 * delay of a running processor and look for leaps or leftovers.
 */
#include "signal/YAudioFFTProcessor.h"

#include <gmock/gmock.h>

#include <cmath>
#include <limits>

#include "signal/Signals.h"

namespace {

class Gain : public YAudioFFTProcessor {
public:
    // Static, so that it can be handed to the base class before any member of Gain exists.
    static constexpr int kLongestDelay = 300;
    Gain() : YAudioFFTProcessor({256, 1024}, kLongestDelay) {}
    float gain = 1;

private:
    void ProcessSpectrum(std::span<float> spectrum) override {
        for (float& value : spectrum)
            value *= gain;
    }
};

// The processor keeps its state between calls, so a second run continues the signal of the first.
std::vector<float> RunBlocks(YAudioFFTProcessor& processor, const std::vector<float>& input, int blockLength) {
    std::vector<float> output(input.size());
    ForEachBlock(static_cast<int>(input.size()), blockLength, [&](int start, int count) {
        processor.Process(std::span(input).subspan(start, count), std::span(output).subspan(start, count));
    });
    return output;
}

}  // namespace

TEST(AudioFFTProcessor, AnUntouchedSpectrumOnlyDelays) {
    struct {
        int overlapCount;
        bool synthesisWindow;
    } cases[] = {{4, true}, {8, true}, {32, true}, {2, false}, {8, false}};
    constexpr int size = 1024;
    const std::vector<float> noise = MakeNoise(8 * size);
    for (const auto& [overlapCount, synthesisWindow] : cases) {
        Gain processor;
        processor.SetUp(size, overlapCount, synthesisWindow);
        // Blocks of 500 do not divide the frame of 1024, so frame borders fall inside blocks.
        const std::vector<float> output = RunBlocks(processor, noise, 500);
        for (int i = 0; i < size; i++)
            ASSERT_NEAR(output[i], 0, 1e-6) << i;
        for (int i = size; i < 8 * size; i++)  // from the very first sample on
            ASSERT_NEAR(output[i], noise[i - size], 1e-6) << i << ", " << overlapCount << " frames";
    }
}

TEST(AudioFFTProcessor, DelaysAndMovesTheDelayWithoutAClick) {
    constexpr int size = 256;
    const std::vector<float> noise = MakeNoise(8 * size);
    for (int delay : {1, 100, Gain::kLongestDelay}) {
        Gain processor;
        processor.SetUp(size, 4, true);
        processor.SetDelay(delay);
        const std::vector<float> output = RunBlocks(processor, noise, 100);
        // The frame size adds to the delay: with 256 and 100, output 356 is the first sample of
        // the noise.
        for (int i = 0; i < 8 * size; i++)
            ASSERT_NEAR(output[i], i < size + delay ? 0 : noise[i - size - delay], 1e-6) << i << ", " << delay;
    }

    Gain processor;
    processor.SetUp(size, 8, true);
    constexpr double kStep = 0.02;  // of a slow wave, from one sample to the next
    std::vector<float> wave(20000);
    for (int i = 0; i < 20000; i++)
        wave[i] = static_cast<float>(std::sin(kStep * i));
    float last = 0;
    for (int start = 0; start < 20000; start += 500) {
        // Blocks alternate between no delay and 300 samples, so the delay moves at every block
        // after the first.
        processor.SetDelay(start / 500 % 2 ? Gain::kLongestDelay : 0);
        for (float sample : RunBlocks(processor, {wave.begin() + start, wave.begin() + start + 500}, 500)) {
            // The sine itself changes by at most 0.02 per sample. Twice that leaves room for the
            // change of delay, while a hard jump of 300 samples could exceed it by far.
            ASSERT_NEAR(sample, last, 2 * kStep) << start;
            last = sample;
        }
    }
}

TEST(AudioFFTProcessor, AnotherOverlapDoesNotLeap) {
    constexpr int size = 256;
    Gain processor;
    processor.SetUp(size, 8, true);
    // One frame of ones fills the delay, so the output should stand near 1 from the next sample
    // on.
    RunBlocks(processor, std::vector<float>(size, 1.0f), size);
    for (const int overlapCount : {4, 32, 4, 128, 8, 4}) {
        processor.SetUp(size, overlapCount, true);
        // 5 * 256 + 100 = 1380 samples are no multiple of the frame, so the next overlap sets in
        // amid a frame.
        for (float sample : RunBlocks(processor, std::vector<float>(5 * size + 100, 1.0f), 100))
            ASSERT_NEAR(sample, 1, 0.07) << overlapCount << " frames";
    }
}

TEST(AudioFFTProcessor, OutputDoesNotDependOnTheBlocks) {
    const std::vector<float> noise = MakeNoise(20000);
    std::vector<float> expected;
    for (int blockLength : {20000, 1, 7, 512}) {
        Gain processor;
        processor.SetUp(256, 4, true);
        const std::vector<float> output = RunBlocks(processor, noise, blockLength);
        if (expected.empty())
            expected = output;
        // Compared exactly, without tolerance. The run in one single block comes first and sets
        // the measure for the others.
        EXPECT_EQ(output, expected) << "blocks of " << blockLength;
    }
}

TEST(AudioFFTProcessor, WorksInPlaceAndAppliesTheSpectrum) {
    Gain processor;
    processor.gain = 0.25f;
    processor.SetUp(256, 8, false);
    std::vector<float> block(2048, 0.8f);
    // Input and output are the same memory here. After the delay, 0.8 * 0.25 leaves 0.2.
    processor.Process(block, block);
    EXPECT_NEAR(block.back(), 0.2f, 1e-6);
}

TEST(AudioFFTProcessor, ABrokenSampleIsSilence) {
    Gain processor;
    processor.SetUp(256, 4, true);
    std::vector<float> input(2048);
    // In a transform one NaN or infinity would spread over its whole frame. The other samples are
    // zero, so any trace of it shows, and a NaN in the output fails the comparison too.
    input[700] = std::nanf("");
    input[900] = -std::numeric_limits<float>::infinity();
    for (float sample : RunBlocks(processor, input, 64))
        ASSERT_NEAR(sample, 0, 1e-12);
}

TEST(AudioFFTProcessor, OnlyAnotherSizeStartsAnew) {
    Gain processor;
    processor.SetUp(256, 4, false);
    RunBlocks(processor, std::vector<float>(2048, 0.5f), 64);
    processor.SetUp(256, 8, true);
    // The size is still 256, so samples of 0.5 from the earlier run must come out although the new
    // input is silent.
    EXPECT_GT(RunBlocks(processor, std::vector<float>(100), 100)[0], 0.4f);
    processor.SetUp(1024, 4, false);
    // After the change to 1024 the first 1024 outputs are the new delay; anything but silence
    // would be left over from before.
    EXPECT_THAT(RunBlocks(processor, std::vector<float>(1024, 0.5f), 100), testing::Each(testing::FloatNear(0, 1e-6f)));
}
