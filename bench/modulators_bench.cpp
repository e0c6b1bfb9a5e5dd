// rooms: modulators graphics sndfile
#include <benchmark/benchmark.h>
#include <sndfile.h>

#include <cmath>

#include "graphics/YAudioImage.h"
#include "io/YPath.h"
#include "modulators/YSignalGenerator.h"
#include "support/TestFolder.h"

namespace {

// Ten minutes at this rate make 60 * 10 * 44100 = 26,460,000 frames per channel, the length that
// both the loading and the drawing benchmark work with.
constexpr int kRate = 44100, kMinutes = 10;

// The settings are filled in once before the loop, so only ComputeWaveform is timed. The step
// array is at its full count, and the harmonics have levels and phases other than zero.
void ComputeCycle(benchmark::State& state) {
    YSignalGenerator generator;
    YSignalSettings& settings = generator.settings;
    settings.shape = 6.5;
    settings.envelopeDepth = settings.stepDepth = settings.customDepth = 0.5;
    settings.steps.count = YStepArray::kMostSteps;
    settings.customCycle.assign(YSignalCycle::kLength, 0.5f);
    settings.smoothness = 1;
    YSignalOperations& operations = settings.operations;
    operations.phase = operations.skew = operations.fullSkew = operations.halve = 0.5;
    operations.harmonicLevels.fill(0.5);
    operations.harmonicPhases.fill(0.25);
    operations.transforms = operations.transformsAmplitude = true;
    for (auto _ : state)
        generator.ComputeWaveform();
}
BENCHMARK(ComputeCycle)->Unit(benchmark::kMillisecond);

// Plucked strings in noise: what a decoder has to do with music.
std::vector<float> MakeMusic(int frames) {
    // Frames are interleaved: frame i has its left sample at 2 * i and its right one at 2 * i + 1,
    // the layout that sf_writef_float reads.
    std::vector<float> samples(2 * frames);
    uint32_t noise = 1;
    for (int i = 0; i < frames; i++) {
        // Loudness starts at 1 twice a second and falls to exp(-2), about 0.14, just before the
        // next stroke.
        const double time = static_cast<double>(i) / kRate, loudness = std::exp(-4 * std::fmod(time, 0.5));
        for (int side = 0; side < 2; side++) {
            // Unsigned arithmetic wraps at 2^32, so the noise is the same in each run. The first
            // step gives 1015568748, which the line below turns into about -0.026.
            noise = noise * 1664525 + 1013904223;
            const double tone = std::sin(2 * M_PI * (220 + 110 * side) * time) + std::sin(2 * M_PI * 1375 * time) / 3;
            // The tone reaches 4/3 at most, so a sample stays within 0.5 * 4/3 + 0.05, about 0.72,
            // and can't clip in a 16-bit file.
            samples[2 * i + side] = static_cast<float>(loudness * (0.5 * tone + 0.1 * (noise / 4294967296.0 - 0.5)));
        }
    }
    return samples;
}

// The file is written once, as 600 copies of the same second of music. The loop then times
// decoding into a fresh sample, so nothing loaded earlier is reused.
void LoadFile(benchmark::State& state, const char* name, int format) {
    const TestFolder folder;
    const std::string path = folder / name;
    SF_INFO info{.samplerate = kRate, .channels = 2, .format = format};
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    const std::vector<float> second = MakeMusic(kRate);
    for (int i = 0; i < 60 * kMinutes; i++)
        sf_writef_float(file, second.data(), kRate);
    // Closing completes the file on disk; it has to happen before the first LoadFile reads it.
    sf_close(file);
    for (auto _ : state) {
        YAudioSample sample;
        sample.LoadFile(YPathFromBytes(path));
        // A decoder that stops early would look fast, so a wrong length counts as an error.
        if (sample.GetLength() != int64_t{60} * kMinutes * kRate)
            state.SkipWithError("frames are missing");
    }
}
BENCHMARK_CAPTURE(LoadFile, wav, "a.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LoadFile, flac, "a.flac", SF_FORMAT_FLAC | SF_FORMAT_PCM_16)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LoadFile, mp3, "a.mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III)->Unit(benchmark::kMillisecond);

void DrawWaveform(benchmark::State& state) {
    YAudioSample sample;
    sample.SetUp(2, kRate, {});
    sample.Reserve(int64_t{60} * kMinutes * kRate);
    sample.Resize(int64_t{60} * kMinutes * kRate);
    // Neighbours lie far apart, within -0.5 and 0.5: the first samples are -0.5, -0.104, 0.291 and
    // -0.313.
    for (int channel = 0; channel < 2; channel++)
        for (size_t i = 0; i < sample.GetChannel(channel).size(); i++)
            sample.GetChannel(channel)[i] = static_cast<float>(i * 7919 % 20011) / 20011 - 0.5f;
    YBitmap bitmap(1000, 300);
    for (auto _ : state) {
        // Clearing is part of the measured time; without it each pass would draw over the one
        // before.
        bitmap.Fill(YColor::Grey(255, 0));
        YDrawAudioImage(bitmap, sample, {.last = sample.GetLength() - 1, .evenColor = {0, 0, 255}});
    }
}
BENCHMARK(DrawWaveform)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
