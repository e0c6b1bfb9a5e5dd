/*
 * Sends cosines up to a multiple of the host's rate and down again through YOversampler, and
 * checks delay, accuracy and the removal of frequencies that are too high. One oversampler serves
 * all blocks of a signal in order, since its filters carry over from block to block.
 */
#include "plugin/YOversampler.h"

#include <algorithm>
#include <cmath>

#include "signal/Signals.h"

namespace {

// Up and down again, in blocks of an odd length.
std::vector<float> GoThereAndBack(YOversampler& oversampler, int factor, const std::vector<float>& input) {
    std::vector<float> output(input.size());
    ForEachBlock(static_cast<int>(input.size()), 333, [&](int start, int count) {
        std::vector<float> fast(count * factor);
        oversampler.UpSample(std::span(input).subspan(start, count), fast);
        oversampler.DownSample(fast, std::span(output).subspan(start, count));
    });
    return output;
}

// Finds the sample farthest from zero on either side; the span must not be empty.
double GetPeak(std::span<const float> samples) {
    return std::abs(*std::ranges::max_element(samples, {}, [](float sample) { return std::abs(sample); }));
}

}  // namespace

TEST(Oversampler, SoundComesBackUnchangedAndExactlyAsLateAsItSays) {
    const struct {
        double rate;
        int factor;
        int latency;
    } cases[] = {{44100, 2, 768}, {96000, 2, 768}, {48000, 4, 384}, {96000, 4, 1536}, {192000, 2, 3072}};
    for (const auto& [rate, factor, latency] : cases) {
        YOversampler oversampler(rate, factor);
        EXPECT_EQ(oversampler.GetLatency(), latency);
        const std::vector<float> input = MakeCosine(12000, 1000, static_cast<int>(rate), 0.5);
        const std::vector<float> output = GoThereAndBack(oversampler, factor, input);
        // The comparison looks back by the latency and starts 4000 samples after it, when the
        // filters have settled.
        for (int i = latency + 4000; i < 12000; i++)
            ASSERT_NEAR(output[i], input[i - latency], 1e-4) << rate << " times " << factor << ", sample " << i;
    }
}

TEST(Oversampler, RemovesWhatTheHostsRateCannotHold) {
    YOversampler oversampler(44100, 4);
    // 30000 Hz fits the fast rate of 176400 but lies above 22050, half of the host's rate, so
    // nearly nothing may remain after the onset.
    std::vector<float> fast = MakeCosine(20000, 30000, 4 * 44100);
    std::vector<float> output(fast.size() / 4);
    oversampler.DownSample(fast, output);
    EXPECT_LT(GetPeak(std::span(output).subspan(2000)), 1e-5);
}

TEST(Oversampler, TheImmediateFilterHasNoLatency) {
    YOversampler oversampler(44100, 2, YOversampler::Filter::Immediate);
    EXPECT_EQ(oversampler.GetLatency(), 0);
    const std::vector<float> output = GoThereAndBack(oversampler, 2, MakeCosine(8000, 1000, 44100, 0.5));
    // 44 samples are about one period of 1000 Hz, so a delayed sound could not reach its peak
    // here.
    EXPECT_GT(GetPeak(std::span(output).first(44)), 0.4);
    EXPECT_NEAR(GetPeak(std::span(output).subspan(4000)), 0.5, 2e-3);
}
