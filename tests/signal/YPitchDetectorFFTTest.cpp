/*
 * Feeds made-up tones to a pitch detector and checks the frequency it reports, where 0 means that
 * no pitch was found. Hold time, glide speed and sample rate are set before the sound is fed. A
 * first pitch has to last before it is reported, and a later one is approached gradually.
 */
#include "signal/YPitchDetectorFFT.h"

#include <gtest/gtest.h>

#include "signal/Signals.h"

namespace {

// Adds up cosines at whole multiples of the frequency; harmonics[0] is the amplitude of the
// fundamental. The rate is cut to a whole number, so it should be one.
std::vector<float> MakeTone(double frequency, double sampleRate, const std::vector<double>& harmonics) {
    std::vector<float> tone(16384);
    for (size_t i = 0; i < harmonics.size(); i++) {
        const std::vector<float> partial =
            MakeCosine(static_cast<int>(tone.size()), frequency * (i + 1), static_cast<int>(sampleRate), harmonics[i]);
        for (size_t j = 0; j < tone.size(); j++)
            tone[j] += partial[j];
    }
    return tone;
}

}  // namespace

TEST(PitchDetectorFFT, FindsTheFundamental) {
    struct {
        const char* name;
        double frequency;
        double sampleRate;
        std::vector<double> harmonics;
        // The weak fundamental must not be taken for 220 Hz, its stronger neighbour. An amplitude
        // of 0.002, about -54 dB, is still heard, while 0.0005, about -66 dB, is not. At a rate of
        // 90 nothing lies above 45 Hz, which the row before already counts as too low.
        double pitch;
    } cases[] = {
        {"sine", 440, 44100, {0.5}, 440},
        {"slow rate", 440, 8000, {0.5}, 440},
        {"fast rate", 440, 192000, {0.5}, 440},
        {"equal harmonics", 110, 44100, {0.1, 0.1, 0.1, 0.1, 0.1, 0.1}, 110},
        {"weak fundamental", 110, 44100, {0.03, 0.1, 0.1, 0.1, 0.1, 0.1}, 110},
        {"soft", 440, 44100, {0.002}, 440},
        {"too soft", 440, 44100, {0.0005}, 0},
        {"too low", 45, 44100, {0.5}, 0},
        {"no bins", 20, 90, {0.5}, 0},
    };
    for (const auto& [name, frequency, sampleRate, harmonics, pitch] : cases) {
        const auto detector = std::make_unique<YPitchDetectorFFT>();
        detector->SetSampleRate(sampleRate);
        detector->Feed(MakeTone(frequency, sampleRate, harmonics));
        EXPECT_NEAR(detector->GetPitch(), pitch, 0.01) << name;
    }
}

TEST(PitchDetectorFFT, ANewPitchMustLast) {
    const auto detector = std::make_unique<YPitchDetectorFFT>();
    // 0.1 s are 4410 samples, a little more than two steps of 2048.
    detector->holdTime = 0.1;  // two frames
    detector->SetSampleRate(44100);
    const std::vector<float> tone = MakeTone(440, 44100, {0.5});
    detector->Feed(std::span(tone).first(2 * 2048));
    EXPECT_EQ(detector->GetPitch(), 0);
    // The third step brings the pitch, and it arrives at 440 at once instead of gliding up from 0.
    detector->Feed(std::span(tone).subspan(2 * 2048, 2048));
    EXPECT_NEAR(detector->GetPitch(), 440, 0.01);
}

TEST(PitchDetectorFFT, GlidesToANewPitch) {
    const auto detector = std::make_unique<YPitchDetectorFFT>();
    detector->glideSpeed = 0;
    detector->SetSampleRate(44100);
    detector->Feed(MakeTone(440, 44100, {0.5}));
    const double start = detector->GetPitch();
    detector->Feed(std::vector<float>(4096));
    const double before = detector->GetPitch();
    detector->Feed(MakeTone(880, 44100, {0.5}));
    EXPECT_GT(detector->GetPitch(), before);
    // Even a glide speed of 0 moves the pitch, by at most a hundredth of a decade per second. Over
    // 16384 samples that is a factor of 1.0086, from 440 to about 444 Hz, far from 880.
    EXPECT_LT(detector->GetPitch(), start * std::pow(10, 0.01 * 16384 / 44100) + 1);
}
