/*
 * Reworks a cycle in place: shift, two kinds of skew, halving, added harmonics and a drawn time
 * curve, in this order, each working on the result of the one before. As a step writes where it
 * would read, it reads from a fresh copy in the workspace, so one workspace serves one cycle at a
 * time. The amplitude transform is a call of its own, for after the caller has levelled the wave.
 */
#include "modulators/YSignalOperations.h"

#include <algorithm>

#include "signal/YVectorFloats.h"

namespace {

constexpr int kLength = YSignalCycle::kLength;

void AddHarmonic(std::span<float> cycle, const YSignalCycle& source, int number, double phase, float level) {
    const double start = phase * kLength;
    const double whole = std::floor(start);
    const auto share = static_cast<float>(start - whole);
    const auto samples = source.GetSamples();
    // The position moves by whole samples, so the fraction stays the same for the entire loop. The
    // mask wraps it, below zero as well: phase -0.25 starts at -2048, which reads sample 6144.
    int64_t position = static_cast<int64_t>(whole);
    for (float& sample : cycle) {
        sample +=
            level * (samples[position & (kLength - 1)] * (1 - share) + samples[(position + 1) & (kLength - 1)] * share);
        position += number;
    }
}

}  // namespace

YSignalOperations::YSignalOperations() {
    transform.SetLine(0, 1);
    // Samples run from -1 to 1, unlike time, so this curve needs its lower limits before the line
    // is set.
    amplitudeTransform.minX = amplitudeTransform.minY = -1;
    amplitudeTransform.SetLine(-1, 1);
}

void YSignalOperations::Apply(std::span<float> cycle, Workspace& work) const {
    // Each call overwrites the same copy, so an earlier reference sees the new contents.
    const auto copy = [&]() -> const YSignalCycle& {
        std::ranges::copy(cycle, work.copy.GetSamples().begin());
        work.copy.Close();
        return work.copy;
    };
    // Phase 0.25 moves the wave 2048 samples later, -0.25 becomes 6144, and a full cycle becomes 0
    // and is skipped.
    const int shift = static_cast<int>(std::floor(phase * kLength + 0.5)) & (kLength - 1);
    if (shift != 0) {
        const auto source = copy().GetSamples();
        std::ranges::rotate_copy(source, source.end() - shift, cycle.begin());
    }
    if (skew != 0)
        Skew(cycle, copy());
    if (fullSkew != 0)
        SkewFully(cycle, copy());
    if (halve != 0)
        Halve(cycle, copy());
    if (std::ranges::any_of(harmonicLevels, [](double level) { return level != 0; }))
        AddHarmonics(cycle, copy());
    if (!transforms)
        return;
    work.computer.Build(transform);
    // The step puts the last sample exactly at the curve's end. A curve value of 1 reads position
    // 8192, which wraps to the first sample.
    work.computer.FillFloat(work.curve, 0, 1.0 / (kLength - 1));
    const YSignalCycle& source = copy();
    for (int i = 0; i < kLength; i++)
        cycle[i] = source.Read(kLength * static_cast<double>(work.curve[i]));
}

void YSignalOperations::ApplyAmplitudeTransform(std::span<float> cycle, Workspace& work) const {
    if (!transformsAmplitude)
        return;
    work.computer.Build(amplitudeTransform);
    for (float& sample : cycle)
        sample = static_cast<float>(work.computer.Evaluate(sample));
}

// Time runs along a cubic curve that starts and ends equally steep.
void YSignalOperations::Skew(std::span<float> cycle, const YSignalCycle& source) const {
    // Skew 1 gives slope 3, where a quarter of the time reads 0.4375 of the cycle and the middle
    // stays at 0.5. There the curve is level in the middle; a greater slope would make time run
    // backwards.
    const double slope = std::pow(3, skew);
    for (int i = 0; i < kLength; i++) {
        const double x = i / (kLength - 1.0);
        const double y = x * (slope + x * (3 * (1 - slope) + x * 2 * (slope - 1)));
        cycle[i] = source.Read(static_cast<float>(y) * (kLength - 1.0));
    }
}

void YSignalOperations::SkewFully(std::span<float> cycle, const YSignalCycle& source) const {
    // At 1 the exponent is 10: half of the time reads just 0.001 of the cycle, and the rest is
    // crowded at the end. Negative values mirror this.
    const double exponent = std::pow(10, std::abs(fullSkew));
    for (int i = 0; i < kLength; i++) {
        const double x = i / (kLength - 1.0);
        const double y = fullSkew > 0 ? std::pow(x, exponent) : 1 - std::pow(1 - x, exponent);
        cycle[i] = source.Read(y * (kLength - 1));
    }
}

// Moves the middle of the cycle.
void YSignalOperations::Halve(std::span<float> cycle, const YSignalCycle& source) const {
    // Halve 1 puts the middle at 8190 and -1 at 2, so neither part becomes empty.
    const int middle = kLength / 2 + static_cast<int>(halve * (kLength / 2 - 2));
    const auto samples = source.GetSamples();
    YResampleLinear(cycle.first(middle), samples.first(kLength / 2));
    YResampleLinear(cycle.subspan(middle), samples.subspan(kLength / 2));
}

void YSignalOperations::AddHarmonics(std::span<float> cycle, const YSignalCycle& source) const {
    // Index 0 is the second harmonic. All read the same copy, so none is built on another.
    for (int i = 0; i < kHarmonics; i++)
        if (harmonicLevels[i] != 0)
            AddHarmonic(cycle, source, i + 2, harmonicPhases[i], static_cast<float>(harmonicLevels[i]));
}

void YSignalOperations::Serialize(YXMLArchive& archive) {
    const auto serialize = [&](std::u16string_view name, double& value) {
        archive.Value(name, value, 0);
        // The limits matter to the code above: Halve would cut outside the cycle with values much
        // beyond them.
        if (!archive.IsSaving())
            value = std::clamp(value, -1.0, 1.0);
    };
    serialize(u"Phase", phase);
    serialize(u"Skew", skew);
    serialize(u"FullSkew", fullSkew);
    serialize(u"Halve", halve);
    for (int i = 0; i < kHarmonics; i++) {
        const YString number = YString::FromInteger(i + 2);
        serialize(u"Harmonic" + number, harmonicLevels[i]);
        serialize(u"HarmonicPhase" + number, harmonicPhases[i]);
    }
    archive.Value(u"TransformEnable", transforms, false);
    archive.Value(u"AmplitudeTransformEnable", transformsAmplitude, false);
    archive.Sub(u"Transform", [&](YXMLArchive& item) { transform.Serialize(item); });
    archive.Sub(u"AmplitudeTransform", [&](YXMLArchive& item) { amplitudeTransform.Serialize(item); });
}
