/*
 * Makes a cycle of 8192 samples from the settings, either by mixing and reworking shapes or by an
 * inverse Fourier transform of harmonics. Both ways write to next_, which ComputeWaveform then
 * copies to the cycle that is played. The opposite way turns a given cycle, or a period found in a
 * sound, into harmonics by the forward transform. Settings, cycle, workspace and engine are shared
 * under one lock, and methods that hold it call others that take it again, so it has to allow
 * that.
 */
#include "modulators/YSignalGenerator.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "core/YException.h"
#include "core/YRandom.h"
#include "modulators/YSignalShapeTable.h"
#include "signal/YPitchDetectorFFT.h"
#include "signal/YVectorFloats.h"

namespace {

constexpr int kLength = YSignalCycle::kLength;
constexpr int kMostSmoothing = 256;     // samples to each side
constexpr int kAnalysedLength = 16384;  // frames
// A depth below this leaves its source out; a drawn depth this close to 1 counts as full.
constexpr double kAudible = 0.00001;
constexpr size_t kUsualPoints = 64;

void Mix(std::span<float> cycle, std::span<const float> other, double cycleLevel, double otherLevel) {
    YVectorWeightedSum(cycle, cycle, static_cast<float>(cycleLevel), other, static_cast<float>(otherLevel));
}

double FindPitch(std::span<const float> samples, double sampleRate) {
    const auto detector = std::make_unique<YPitchDetectorFFT>();
    detector->minimumFrequency = 20;
    detector->SetSampleRate(sampleRate);
    // About a second is fed, but not less than 8192 samples if there are as many: 44100 of them at
    // 44100 Hz, 8192 at 4000 Hz.
    const auto second = static_cast<size_t>(sampleRate + 0.5);
    detector->Feed(samples.first(std::min(std::max<size_t>(second, 8192), samples.size())));
    return detector->GetPitch();
}

// The first sample at or behind `from` that isn't negative any more; the end when there is none.
size_t FindRise(std::span<const float> samples, size_t from) {
    for (size_t i = std::max<size_t>(from, 1); i < samples.size(); i++)
        if (samples[i - 1] < 0 && samples[i] >= 0)
            return i;
    return samples.size();
}

// Runs from one rise through zero to the next. Needs at least 8193 samples. The second search
// starts two samples before the expected length, so that rises within the period are passed over
// but a slightly shorter period is still found: with length 100 it starts at 98. Without a second
// rise the result is all of the rest, up to 8192 samples.
std::span<const float> FindPeriod(std::span<const float> samples, double length) {
    const size_t start = std::min<size_t>(FindRise(samples.first(kLength + 1), 0), kLength);
    const std::span<const float> rest = samples.subspan(start, std::min<size_t>(kLength, samples.size() - start));
    return rest.first(FindRise(rest, static_cast<size_t>(std::max(length - 2, 1.0))));
}

// One period of a sound as a cycle, or null; and what the user is told about it.
struct Analysis {
    std::shared_ptr<const YAudioSample> period;
    YString message;
};

Analysis Analyse(const YAudioSample* sample, double position) {
    if (!sample || sample->GetLength() < kAnalysedLength)
        return {{}, YTranslate(u"Sample not loaded or too short.")};
    const auto wanted = static_cast<int64_t>(position * static_cast<double>(sample->GetLength()));
    // Position is a share of the sound, moved back if fewer than 16384 frames would follow: 0.9 of
    // 20000 frames gives 3616 instead of 18000. The length check above keeps the upper limit from
    // being negative.
    const std::span<const float> sound =
        sample->GetChannel(0).subspan(std::clamp<int64_t>(wanted, 0, sample->GetLength() - kAnalysedLength));
    const double pitch = FindPitch(sound, sample->GetSampleRate());
    if (pitch <= 10)
        return {{}, YTranslate(u"Unable to detect sample pitch.")};
    const std::span<const float> found =
        FindPeriod(sound.first(kAnalysedLength), std::floor(sample->GetSampleRate() / pitch));
    const auto period = std::make_shared<YAudioSample>();
    period->SetUp(1, sample->GetSampleRate(), {32, true});
    period->Resize(kLength);
    YResampleLinear(period->GetChannel(0), found);
    return {period,
            YFormat(YTranslate(u"Sample analyzed successfully.\nDetected pitch {0}Hz, length of a period {1} samples"),
                    pitch, static_cast<int>(found.size()))};
}

}  // namespace

YSignalGenerator::YSignalGenerator() {
    Prepare();
    Reset();
}

YSignalGenerator::YSignalGenerator(const YSignalGenerator& other) : YObject() {
    Prepare();
    *this = other;
}

// The two locks are held one after the other, not together, so two generators that are assigned to
// each other on two threads can't block each other. The swaps leave the old contents in the
// locals, which are freed after the lock is released.
YSignalGenerator& YSignalGenerator::operator=(const YSignalGenerator& other) {
    if (this == &other)
        return *this;
    YSignalSettings newSettings;
    YSignalCycle newCycle;
    {
        const YLockGuard guard(other.lock_);
        newSettings = other.settings;
        newCycle = other.cycle_;
    }
    const YLockGuard guard(lock_);
    std::swap(settings, newSettings);
    std::swap(cycle_, newCycle);
    return *this;
}

void YSignalGenerator::Prepare() {
    engine_.Reserve(kLength);
    engine_.SetSize(kLength);
    smoothing_.Reserve(kMostSmoothing, kLength);
    work_.computer.Reserve(kUsualPoints);
    YStepShapeTable::Get(0);  // whoever asks first waits for the tables
}

// The loaded sound and its path survive as well, but not its analysed period. The new seed has no
// effect on the levels until they are generated.
void YSignalGenerator::Reset() {
    {
        const YLockGuard guard(lock_);
        YSignalSettings fresh;
        fresh.shape = settings.shape;
        fresh.envelope = settings.envelope;
        fresh.steps = settings.steps;
        fresh.steps.risesFromLowest = true;
        fresh.harmonics.seed = static_cast<int64_t>(YRandom::NewSeed());
        fresh.harmonics.sample = settings.harmonics.sample;
        fresh.harmonics.sampleFilePath = settings.harmonics.sampleFilePath;
        std::swap(settings, fresh);
    }
    ComputeWaveform();
}

void YSignalGenerator::ComputeWaveform() {
    const YLockGuard guard(lock_);
    if (settings.mode == YSignalGeneratorMode::Normal)
        ComputeShape(next_);
    else
        ComputeHarmonics(next_);
    YCopyFiniteFloats(cycle_.GetSamples(), next_);
    // Read needs the repeated first sample to interpolate behind the last one, so this follows
    // each copy.
    cycle_.Close();
}

void YSignalGenerator::ComputeShape(std::span<float> cycle) {
    MixSources(cycle);
    settings.operations.Apply(cycle, work_);
    if (settings.smoothness > 0) {
        // Not more than the radius for which Prepare has reserved memory; 0.5 gives 128 samples.
        smoothing_.SetRadius(std::min(settings.smoothness, 1.0) * kMostSmoothing);
        smoothing_.ApplyCircular(cycle, cycle);
    }
    YCopyFiniteFloats(cycle, cycle);
    // Raises a quiet wave at most tenfold: a peak of 0.05 becomes 0.5, and silence stays silent.
    // The amplitude transform comes after it because its curve spans -1 to 1.
    YScaleFloats(cycle, 1 / std::max(YGetAbsolutePeak(cycle), 0.1f));
    settings.operations.ApplyAmplitudeTransform(cycle, work_);
}

// Each source takes its share from all that was mixed before. A shape with drawn and custom depths
// of 0.5 ends up as a quarter shape, a quarter drawn curve and half custom cycle.
void YSignalGenerator::MixSources(std::span<float> cycle) {
    const double drawn = settings.envelopeDepth;
    const double stepped = settings.stepDepth;
    const double custom = settings.customCycle.empty() ? 0 : settings.customDepth;
    const bool onlyDrawn = drawn >= 1 - kAudible;

    YSignalShapeTable::Mix(cycle, settings.shape);
    if (drawn >= kAudible) {
        work_.computer.Build(settings.envelope);
        work_.computer.FillFloat(work_.curve, 0, 1.0 / kLength);
        Mix(cycle, work_.curve, onlyDrawn ? 0 : 1 - drawn, onlyDrawn ? 1 : drawn);
    }
    if (stepped >= kAudible) {
        // With a depth of 0.5 over a shape, the steps come in at 0.25 and the shape at 0.5. Over
        // nothing but a drawn curve they come in at 0.5.
        settings.steps.Fill(work_.curve, stepped);
        // Over a shape the depth counts twice, which stored sounds rely on.
        Mix(cycle, work_.curve, 1 - stepped, onlyDrawn && custom < kAudible ? 1 : stepped);
    }
    if (custom >= kAudible)
        Mix(cycle, settings.customCycle, 1 - custom, custom);
}

// Pairs of real and imaginary parts, where harmonic 1 starts at index 2; the constant part stays
// 0. Magnitudes are squared, so 0.5 sounds at 0.25. Phase 0 gives the pair 0 and -amplitude, a
// sine; phase 0.25 gives amplitude and 0, a cosine.
void YSignalGenerator::ComputeHarmonics(std::span<float> cycle) {
    const YSignalHarmonics& harmonics = settings.harmonics;
    const std::span<float> spectrum = engine_.GetSpectrum();
    std::ranges::fill(spectrum, 0.0f);
    for (int i = 0; i < std::clamp(harmonics.count, 0, YSignalHarmonics::kMost); i++) {
        const double amplitude = std::pow(harmonics.magnitudes[i], 2);
        const double angle = 2 * std::numbers::pi * harmonics.phases[i];
        spectrum[2 * i + 2] = static_cast<float>(amplitude * std::sin(angle));
        spectrum[2 * i + 3] = static_cast<float>(-amplitude * std::cos(angle));
    }
    engine_.Inverse();
    std::ranges::copy(engine_.GetSamples(), cycle.begin());
    const float peak = YGetAbsolutePeak(cycle);
    if (peak > 1e-10f)
        YScaleFloats(cycle, 1 / peak);
}

// Undoes ComputeHarmonics: the root undoes the square, and the added quarter turn makes a sine's
// angle of -0.25 turns phase 0 again. The cycle must not be longer than the engine's 8192 samples.
// The count stays, so harmonics behind it are stored but don't sound.
void YSignalGenerator::TakeHarmonics(std::span<const float> cycle) {
    const YLockGuard guard(lock_);
    std::ranges::copy(cycle, engine_.GetSamples().begin());
    engine_.Forward();
    const std::span<const float> spectrum = engine_.GetSpectrum();
    YSignalHarmonics& harmonics = settings.harmonics;
    for (int i = 0; i < YSignalHarmonics::kMost; i++)
        harmonics.magnitudes[i] = std::sqrt(std::hypot(spectrum[2 * i + 2], spectrum[2 * i + 3]));
    YNormalize(harmonics.magnitudes, harmonics.magnitudes);
    for (int i = 0; i < YSignalHarmonics::kMost; i++) {
        const double turns =
            std::atan2(double{spectrum[2 * i + 3]}, spectrum[2 * i + 2]) / (2 * std::numbers::pi) + 0.25;
        const double phase = turns - std::floor(turns);
        // The phase of a very weak harmonic is mostly rounding error, and one just below a full
        // turn is the same as 0.
        harmonics.phases[i] = harmonics.magnitudes[i] > 0.001f && phase < 0.99999 ? static_cast<float>(phase) : 0;
    }
    settings.mode = YSignalGeneratorMode::Harmonics;
}

void YSignalGenerator::SetFromSample(std::span<const float> cycle) {
    TakeHarmonics(cycle);
    ComputeWaveform();
}

void YSignalGenerator::SetWaveformFromSample(const YAudioSample& sample) {
    if (sample.GetLength() < 1)
        YRaise(u"Specified sample is empty");
    std::vector<float> cycle(kLength);
    // Takes the nearest earlier frame without interpolation: of 4096 frames each is used twice.
    for (int i = 0; i < kLength; i++)
        cycle[i] = sample.GetChannel(0)[i * sample.GetLength() / kLength];
    const float peak = YGetAbsolutePeak(cycle);
    if (peak > 1e-8f)
        YScaleFloats(cycle, 1 / peak);
    const YLockGuard guard(lock_);
    std::swap(settings.customCycle, cycle);
}

// Nobody waits for the generator while a sound is searched for its pitch.
void YSignalGenerator::AnalyseSample() {
    YSignalHarmonics& harmonics = settings.harmonics;
    std::shared_ptr<const YAudioSample> sample;
    double position = 0;
    {
        // The shared pointer keeps the sound alive during the search, even if another one is
        // loaded meanwhile.
        const YLockGuard guard(lock_);
        sample = harmonics.sample;
        position = harmonics.samplePosition;
    }
    Analysis found = Analyse(sample.get(), position);
    const YLockGuard guard(lock_);
    harmonics.message = std::move(found.message);
    if (found.period) {
        TakeHarmonics(found.period->GetChannel(0));
        harmonics.period = found.period;
    }
    // Comes after TakeHarmonics, as it blends into those levels: a sampleRatio of 0.7 replaces 0.3
    // of them. Without a period everything is drawn anew.
    harmonics.Generate(found.period ? 1 - harmonics.sampleRatio : 1);
}

void YSignalGenerator::StorePresetSettings(YXMLItem& preset) {
    const YLockGuard guard(lock_);
    YXMLArchive archive(preset, YXMLArchive::Mode::Save);
    settings.Serialize(archive);
}

void YSignalGenerator::LoadPresetSettings(const YXMLItem& preset) {
    const YLockGuard guard(lock_);
    // Loading works on a copy, so an exception on the way leaves the settings as they were.
    YSignalSettings loaded = settings;
    YXMLArchive archive(preset);
    loaded.Serialize(archive);
    std::swap(settings, loaded);
    ComputeWaveform();
}

void YSignalGenerator::SaveToXml(YXMLItem& item) {
    StorePresetSettings(item);
    YXMLArchive archive(item, YXMLArchive::Mode::Save);
    presets.SerializeCurrentPresetIndex(archive);
}

void YSignalGenerator::LoadFromXml(const YXMLItem& item) {
    // Goes first: if it raises, the preset index isn't touched either.
    LoadPresetSettings(item);
    YXMLArchive archive(item);
    presets.SerializeCurrentPresetIndex(archive);
}
