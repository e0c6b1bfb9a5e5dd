/*
 * Draws the levels and phases of harmonics from a seed, shapes them by consonance, slope and
 * fullness, and blends them with the present ones. Generate scales the result to a peak of 1 and
 * passes its random state on to PostProcess, whose steps expect levels from 0 to 1. Randomize
 * changes only the settings, so Generate has to follow before the levels change. Serialize reads
 * and writes by the same path and limits what it has read.
 */
#include "modulators/YSignalHarmonics.h"

#include <algorithm>
#include <cmath>

#include "core/YRandom.h"
#include "signal/YVectorFloats.h"

namespace {

// Settings up to this count as switched off, and echoes in the octaves end below it.
constexpr double kActive = 0.00001;

double Draw(uint64_t& state) {  // 0 to 1
    // Overflow is intended: the state is a remainder modulo 2^64, which ldexp then scales down.
    // Other constants would change the sound of each stored seed.
    state = state * 214013 + 2531011;
    return std::ldexp(static_cast<double>(state), -64);
}

// How well a harmonic fits the notes of a scale, 0 to 1.
double GetConsonance(int number) {
    constexpr double kWeights[] = {1.0, 0.1, 0.6, 0.3, 0.3, 0.5, 0.15, 0.8, 0.15, 0.4, 0.45, 0.2};  // by semitones
    // Harmonic 3 lies 19.02 semitones up, so it takes weight 7, 0.8, less a tiny amount for being
    // off. Harmonic 7 lies at 33.69, takes 0.45 of weight 10 and loses 0.39, which leaves 0.06.
    // Octaves get 1.
    const double semitones = 12 * std::log2(number);
    const double nearest = std::floor(semitones + 0.5);
    return std::max(0.0, kWeights[static_cast<int>(nearest) % 12] - std::pow(2 * (semitones - nearest), 2));
}

// The branches meet at their borders: 1 at 0, the consonance itself at 0.5, and its complement at
// -0.5. Beyond these the exponent grows to 5, so at harmonicity 1 a consonance of 0.8 falls to
// 0.33.
double GetHarmonicityLevel(double harmonicity, double consonance) {
    if (harmonicity >= 0.5)
        return std::pow(consonance, (harmonicity - 0.5) * 8 + 1);
    if (harmonicity >= 0)
        return 1 - 2 * harmonicity + 2 * harmonicity * consonance;
    if (harmonicity > -0.5)
        return 1 + 2 * harmonicity * consonance;
    return std::pow(1 - consonance, (-harmonicity - 0.5) * 8 + 1);
}

double GetSlopeLevel(double slope, int index) {
    const double height = static_cast<double>(index) / YSignalHarmonics::kMost;
    // Slope 0 gives exponent 0 and thus 1 everywhere. Slope -0.5 gives 2.5, so index 128 gets
    // 0.5^2.5, or 0.18.
    return std::pow(slope >= 0 ? height : 1 - height, 10 * slope * slope);
}

void SerializeFloats(YXMLArchive& archive, std::u16string_view name, std::span<float> values) {
    archive.Sub(name, [&](YXMLArchive& item) {
        if (item.IsSaving())
            return item.GetItem().WriteBinary(std::as_bytes(values), true);
        item.GetItem().ReadBinary(std::as_writable_bytes(values), true);
    });
}

}  // namespace

void YSignalHarmonics::Generate(double share) {
    uint64_t state = (static_cast<uint64_t>(seed) + 1) * static_cast<uint64_t>(seed) * 0xABCDEF12;
    // At share 0 nothing is drawn and the state doesn't advance, but the levels are still scaled
    // and processed below.
    if (std::abs(share) >= 1e-50) {
        // Sets the range from which presence is drawn before it is cut to 0 to 1. With fullness 1
        // it is 0 to 1, so nearly all harmonics appear at varied levels. With fullness 0 it is
        // -1000 to 201, so about one in six appears, mostly at full level.
        const double emptiness = std::pow(1 - fullness, 10);
        const double lowest = -1000 * emptiness;
        const double highest = 200 * emptiness + 1;
        const auto mix = [&](float& value, double drawn) {
            value = static_cast<float>(value * (1 - share) + drawn * share);
        };
        mix(magnitudes[0], fundamentalMinimum + Draw(state) * (1 - fundamentalMinimum));
        mix(phases[0], 0);
        // The order of the draws is part of the result: one more or less here would change all
        // later harmonics for the same seed.
        for (int i = 1; i < kMost; i++) {
            mix(phases[i], Draw(state));
            const double presence = std::clamp(lowest + Draw(state) * (highest - lowest), 0.0, 1.0);
            mix(magnitudes[i],
                GetSlopeLevel(slope, i) * presence * GetHarmonicityLevel(harmonicity, GetConsonance(i + 1)));
        }
    }
    const float peak = *std::ranges::max_element(magnitudes);
    if (peak > 1e-10f)
        YScaleFloats(magnitudes, 1 / peak);
    PostProcess(state);
}

void YSignalHarmonics::PostProcess(uint64_t state) {
    // The exponent runs from 0.25 to 4: at sharpen 1 a level of 0.5 falls to 0.06, at -1 it rises
    // to 0.84. Levels 0 and 1 stay.
    if (sharpen != 0)
        for (float& magnitude : magnitudes)
            magnitude = static_cast<float>(std::pow(magnitude, std::pow(4, sharpen)));
    if (noise > kActive)
        for (float& magnitude : std::span(magnitudes).subspan(1))  // not the fundamental
            magnitude = static_cast<float>(std::clamp(magnitude + noise * (2 * Draw(state) - 1), 0.0, 1.0));
    // Fades out instead of cutting. With clean at 0.2, a level of 0.2 stays, 0.19 becomes 0.1, and
    // 0.18 or less becomes 0.
    if (clean > kActive)
        for (float& magnitude : magnitudes)
            if (magnitude < clean)
                magnitude = static_cast<float>(std::max(0.0, 10 * (magnitude - 0.9 * clean)));
    if (compress > kActive) {
        // Two straight lines that meet at the knee, where it is raised to level; 1 stays 1. At
        // compress 0.5 a level of 0.25 comes out near 0.75. The knee stays at 0.001 or more, so
        // the division holds.
        const double knee = 0.5 - 0.499 * compress;
        const double level = 1 - knee;
        for (float& magnitude : magnitudes)
            magnitude = static_cast<float>(magnitude < knee ? magnitude * level / knee
                                                            : level + (magnitude - knee) * knee / level);
    }
    if (harmonize > kActive)
        Harmonize();
    YClampFloats(magnitudes, 0, 1);
}

// Every harmonic also sounds in its octaves, each time weaker.
void YSignalHarmonics::Harmonize() {
    // Goes downwards so that each harmonic is read before lower ones add to it; otherwise echoes
    // would echo again. With harmonize at 0.5, a fundamental of 1 adds 0.5 to harmonic 2 and 0.25
    // to harmonic 4. Sums may exceed 1 until the caller clamps them.
    for (int number = kMost / 2; number >= 1; number--) {
        double level = magnitudes[number - 1];
        for (int octave = 2 * number; octave <= kMost && level >= kActive; octave *= 2) {
            level *= harmonize;
            magnitudes[octave - 1] += static_cast<float>(level);
        }
    }
}

void YSignalHarmonics::Randomize(double amount) {
    struct Setting {
        double& value;
        double lowest;
    };
    const Setting settings[] = {{harmonicity, -1}, {slope, -1},     {fullness, 0}, {fundamentalMinimum, 0},
                                {sharpen, -1},     {noise, 0},      {clean, 0},    {compress, 0},
                                {harmonize, 0},    {sampleRatio, 0}};
    if (amount < 1) {
        for (const auto& [value, lowest] : settings) {
            // From just above -1 to 1, so a setting moves by no more than amount. The seed stays
            // here.
            const double change = ((YRandom::Draw() & 0x7FFF) - 16383) / 16384.0;
            value = std::clamp(value + change * amount, lowest, 1.0);
        }
        return;
    }
    // The root favours high values and the square below low ones: a draw of 0.25 gives harmonicity
    // 0, and 0.5 gives slope -0.5.
    harmonicity = std::sqrt(YRandom::Draw01()) * 2 - 1;
    slope = std::pow(YRandom::Draw01(), 2) * 2 - 1;
    fullness = YRandom::Draw01();
    fundamentalMinimum = std::sqrt(YRandom::Draw01());
    seed = static_cast<int64_t>(YRandom::NewSeed());
    // Skips the four settings drawn above, so the order of the array matters.
    for (const auto& [value, lowest] : std::span(settings).subspan(4)) {  // each is left out half of the time
        const bool isUsed = YRandom::Draw01() <= 0.5;
        value = isUsed ? std::lerp(lowest, 1.0, YRandom::Draw01()) : lowest;
    }
}

void YSignalHarmonics::Serialize(YXMLArchive& archive) {
    archive.ValueAlways(u"Count", count, count);
    // Must come before the spans are cut, as they take their length from it.
    if (!archive.IsSaving())
        count = std::clamp(count, 1, kMost);
    const std::span<float> levels = std::span(magnitudes).first(count);
    const std::span<float> angles = std::span(phases).first(count);
    if (archive.IsSaving() || archive.GetItem().FindSubItem(u"Magnitudes")) {
        SerializeFloats(archive, u"Magnitudes", levels);
        SerializeFloats(archive, u"Phases", angles);
    } else {  // as older documents have them
        archive.Values(u"X", levels, 0);
        archive.Values(u"Y", angles, 0);
    }
    const auto keep = [&](std::u16string_view name, double& value, double lowest) {  // a missing one stays
        archive.ValueAlways(name, value, value);
        if (!archive.IsSaving())
            value = std::clamp(value, lowest, 1.0);
    };
    keep(u"Harmonicity", harmonicity, -1);
    keep(u"Slope", slope, -1);
    keep(u"Fullness", fullness, 0);
    keep(u"FundamentalMinimum", fundamentalMinimum, 0);
    archive.ValueAlways(u"Seed", seed, seed);
    keep(u"SampleRatio", sampleRatio, 0);
    keep(u"SamplePosition", samplePosition, 0);
    const YString path = sampleFilePath;
    archive.ValueAlways(u"SampleFilePath", sampleFilePath, sampleFilePath);
    // Saving leaves the path alone, so this happens only on loading. The new sound itself isn't
    // loaded here.
    if (sampleFilePath != path) {  // the sound was another one's
        sample.reset();
        period.reset();
        message = {};
    }
    const auto serialize = [&](std::u16string_view name, double& value, double lowest) {
        archive.Value(name, value, 0);
        if (!archive.IsSaving())
            value = std::clamp(value, lowest, 1.0);
    };
    serialize(u"PostProcess.Sharpen", sharpen, -1);
    serialize(u"PostProcess.Noise", noise, 0);
    serialize(u"PostProcess.Clean", clean, 0);
    serialize(u"PostProcess.Compress", compress, 0);
    serialize(u"PostProcess.Harmonize", harmonize, 0);
    if (archive.IsSaving())
        return;
    // All 256 are limited, not just those that were read: a negative level would turn into NaN
    // when sharpen raises it to a power.
    for (const std::span<float> values : {std::span<float>(magnitudes), std::span<float>(phases)}) {
        YCopyFiniteFloats(values, values);
        YClampFloats(values, 0, 1);
    }
}
