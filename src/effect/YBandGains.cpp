#include "effect/YBandGains.h"

#include <algorithm>
#include <cmath>

#include "signal/YVectorClones.h"
#include "signal/YVectorFloats.h"
#include "signal/YVectorMath.h"

namespace {

constexpr double kOctavesPerBand = 0.0097322265625;

// Smoothing over a share of all bands; what reaches less than three does nothing.
double GetRadius(double share) {
    const double radius = std::floor(share * YBandGains::kBands + 0.5);
    return radius > 2 ? std::min<double>(radius, YBandGains::kBands) : 1;
}

// Squares of weighed levels. What isn't a number, or overflowed on its way, counts as silence; the small addition
// keeps the squares of silence from slowing the processor down.
QUELLFORM_VECTOR_CLONES
void SquareWeighed(float* powers, const float* levels, const float* factors, size_t count) {
    for (size_t i = 0; i < count; i++) {
        const float level = levels[i] * factors[i] + 1e-18f;
        const float power = level * level;
        powers[i] = power < 1e30f ? power : 0;
    }
}

QUELLFORM_VECTOR_CLONES
void ConvertToFactors(float* factors, const float* dB, float sign, float offset, size_t count) {
    for (size_t i = 0; i < count; i++)
        factors[i] = YVectorExp10((dB[i] * sign + offset) / 20);
}

// Smooth segments and roundings may leave the range in which a curve is drawn, and by any amount.
void HoldInRange(std::span<float> values, const YEnvelope& curve) {
    const auto lowest = static_cast<float>(curve.minY);
    const auto highest = static_cast<float>(curve.maxY);
    for (float& value : values)
        value = value < highest ? std::max(value, lowest) : highest;  // also what isn't a number
}

}  // namespace

YBandGains::YBandGains() {
    smoothness_.Reserve(kBands, kBands);
    naturality_.Reserve(kBands, kBands);
    Reset();
    tilt_.fill(1);
}

void YBandGains::Configure(int fftSize, double sampleRate, const Settings& settings) {
    settings_ = settings;
    bandMap_.Configure(fftSize, sampleRate);
    smoothness_.SetRadius(GetRadius(settings.smoothness));
    naturality_.SetRadius(GetRadius(settings.naturality));

    const double step = settings.slope < 0.01 ? 1 : std::pow(10, settings.slope * kOctavesPerBand / 20);
    double factor = 1;
    for (float& tilt : tilt_) {
        tilt = static_cast<float>(factor);
        factor *= step;
    }
}

void YBandGains::SetCurves(const YEnvelope& equalizer, const YEnvelope& threshold, double level) {
    Bands values;
    const auto compute = [&](const YEnvelope& curve) {
        curveComputer_.Build(curve);
        curveComputer_.FillFloat(values, curve.minX, (curve.maxX - curve.minX) / kBands);
        HoldInRange(values, curve);
        return values.data();
    };
    const auto offset = static_cast<float>(level);
    ConvertToFactors(equalizerFactors_.data(), compute(equalizer), 1, 0, kBands);
    ConvertToFactors(thresholdFactors_.data(), compute(threshold), -1, offset, kBands);
    ConvertToFactors(inverseThresholdFactors_.data(), values.data(), 1, -offset, kBands);
    YMultiplyFloatArrays(thresholdFactors_, thresholdFactors_, equalizerFactors_);
}

void YBandGains::Reset() {
    follower.Reset();
    binGains_.fill(0);
}

void YBandGains::MeasureLevels(std::span<const float> spectrum, float scale, Bands& levels) {
    bandMap_.Measure(spectrum, scale, levels);
    if (smoothness_.GetRadius() > 1)
        smoothness_.Apply(levels, levels);
    YMultiplyFloatArrays(levels, levels, tilt_);
}

void YBandGains::Update(std::span<const float> spectrum, float scale, Display* display) {
    MeasureLevels(spectrum, scale, levels_);
    SquareWeighed(powers_.data(), levels_.data(), thresholdFactors_.data(), kBands);
    if (settings_.loudestOnly)
        ComputeGainOfLoudest();
    else
        ComputeGainOfEach();
    if (display)
        Show(*display);
    YMultiplyFloatArrays(gains_, gains_, equalizerFactors_);
    bandMap_.SpreadToBins(gains_, binGains_);
}

void YBandGains::ComputeGainOfLoudest() {
    const auto loudest = std::ranges::max_element(levels_) - levels_.begin();
    float gain;
    follower.Step({&powers_[loudest], 1}, {&gain, 1});
    gains_.fill(gain);
}

void YBandGains::ComputeGainOfEach() {
    follower.Step(powers_, gains_);
    if (naturality_.GetRadius() > 1)
        naturality_.Apply(gains_, gains_);
}

// The equalizer, the input gain and the thresholds are in what the followers hear. The picture of the input keeps the
// first two, that of the output has them once.
void YBandGains::Show(Display& display) const {
    if (settings_.loudestOnly)
        YMultiplyFloatArrays(display.input, levels_, equalizerFactors_);
    else
        YMultiplyFloatArrays(display.input, follower.GetEnvelopes(), inverseThresholdFactors_);
    std::ranges::transform(gains_, display.gain.begin(),
                           [this](float gain) { return follower.GetGainForDisplay(gain); });
    const auto inputFactor = static_cast<float>(follower.GetSettings().inputFactor);
    std::ranges::transform(display.input, gains_, display.output.begin(),
                           [=](float level, float gain) { return level * gain / inputFactor; });
}

void YBandGains::ApplyTo(std::span<float> spectrum) const {
    YMultiplyFloatArrays(spectrum, spectrum, std::span(binGains_).first(spectrum.size()));
}
