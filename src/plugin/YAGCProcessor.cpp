#include "plugin/YAGCProcessor.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

#include "signal/YVectorFloats.h"

namespace {

constexpr double kSilence = 1e-10;     // power
constexpr double kSecondsAtFirst = 2;  // in which nothing is raised

double GetRatio(double inputPower, double outputPower) {
    return outputPower < kSilence ? 1 : std::clamp(std::sqrt(std::max(inputPower, 0.0) / outputPower), 0.01, 100.0);
}

}  // namespace

void YAGCProcessor::Prepare(double sampleRate, int channels) {
    constexpr double kWindowSeconds = 0.4;
    sampleRate_ = sampleRate;
    weighting_.DesignWeighting(sampleRate);
    for (Loudness* loudness : {&input_, &output_}) {
        loudness->channelCount = std::clamp(channels, 0, kMaxChannels);
        loudness->power.SetLength(sampleRate * kWindowSeconds);
        loudness->present = 0;
        loudness->filters = {};
    }
    BeginMeasuring();
    seconds_ = 0;
    gain_ = 1.0;
    samplesToHandOver_ = samplesToWatch_ = 0;
}

void YAGCProcessor::HandOver(double factor, double share, int samples) {
    constexpr double kSmallest = 0.05;  // a smaller change needs no help, and may come while another one goes on
    const double passing = (1 - share) * GetRatio(input_.power.GetMean(), output_.power.GetMean());  // of the output
    factor = std::lerp(factor, 1, std::min(passing, 1.0));
    output_.lasting *= factor * factor;
    if (!IsHeard() || std::abs(factor - 1) < kSmallest)
        return;
    handedOver_ = GetMissingFactor() * factor;
    handOverLength_ = samplesToHandOver_ = std::max(samples, 1);
    output_.Scale(factor);
    gain_ = gain_ / factor;
    seconds_ = std::max(seconds_, kSecondsAtFirst + std::log10(gain_));  // so far it is known, and needn't wait
}

void YAGCProcessor::ExpectChange(int samples) {
    if (!IsHeard())
        return;
    samplesToWatch_ = samples + output_.power.GetLength();
    hasChanged_ = false;
    BeginMeasuring();
}

void YAGCProcessor::BeginMeasuring() {
    measuredSeconds_ = 0;
    input_.lasting = output_.lasting = 0;
}

double YAGCProcessor::GetLastingGain() const {
    return input_.lasting < kSilence ? 0 : GetRatio(input_.lasting, output_.lasting);
}

void YAGCProcessor::Loudness::Measure(const YIIRCascadeSmall& weighting, const float* const* channels, int samples) {
    constexpr float kLoudest = 10000;  // whoever sends more has failed, and the next sounds still want their digits
    if (channelCount == 0)
        return;
    double sum = 0;
    std::array<float, 256> weighted, powers;
    for (int start = 0; start < samples; start += powers.size()) {
        const size_t count = std::min<size_t>(powers.size(), samples - start);
        const std::span<float> block(weighted.data(), count);
        powers.fill(0);
        for (int channel = 0; channel < channelCount; channel++) {
            YCopyFiniteFloats(block, {channels[channel] + start, count});  // one NaN would stay in the filters
            YClampFloats(block, -kLoudest, kLoudest);
            weighting.Process(filters[channel], block, block);
            for (size_t i = 0; i < count; i++)
                powers[i] += block[i] * block[i];
        }
        YScaleFloats(powers, 1.0f / channelCount);
        power.Push({powers.data(), count});
        sum += std::accumulate(powers.begin(), powers.begin() + count, 0.0);
    }
    latest = sum / samples;
}

void YAGCProcessor::Loudness::Scale(double factor) {
    power.Scale(factor * factor);
    present *= factor * factor;
    for (auto& sections : filters)  // or they would hear a click
        for (YIIRFilterState& state : sections)
            state.Scale(factor);
}

void YAGCProcessor::Process(const float* const* dry, float* const* output, int samples, bool isOn) {
    if (!isOn && !IsHeard())
        return;
    constexpr int kStep = 512;  // the gain follows alike, however long the host's blocks are
    std::array<const float*, kMaxChannels> inputs;
    std::array<float*, kMaxChannels> outputs;
    for (int start = 0; start < samples; start += kStep) {
        for (int channel = 0; channel < output_.channelCount; channel++) {
            inputs[channel] = dry[channel] + start;
            outputs[channel] = output[channel] + start;
        }
        ProcessStep(inputs.data(), outputs.data(), std::min(kStep, samples - start), isOn);
    }
}

void YAGCProcessor::ProcessStep(const float* const* dry, float* const* output, int samples, bool isOn) {
    constexpr double kFadeSeconds = 0.05;
    if (samplesToHandOver_ > 0) {
        const double missing = GetMissingFactor();
        samplesToHandOver_ = std::max(samplesToHandOver_ - samples, 0);
        Ramp(missing, GetMissingFactor(), output, samples);
    }
    Measure(dry, output, samples);

    const auto step = static_cast<float>(samples / (kFadeSeconds * sampleRate_));
    const bool isWanted = isOn || samplesToHandOver_ > 0 || samplesToWatch_ > 0;
    share_ = std::clamp(share_ + (isWanted ? step : -step), 0.0f, 1.0f);
    const double gain = std::lerp(1.0, ComputeGain(samples), share_);
    // What was raised in a pause ends with it, or the next hit would come far too loud.
    Ramp(share_ == 1 && gain < gain_ / 2 ? gain : gain_.Get(), gain, output, samples);
    gain_ = gain;
}

void YAGCProcessor::Measure(const float* const* dry, const float* const* output, int samples) {
    constexpr double kPresentSeconds = 0.01;
    constexpr double kLastingSeconds = 3;  // some beats
    const double seconds = samples / sampleRate_;
    seconds_ += seconds;
    measuredSeconds_ = std::min(measuredSeconds_ + seconds, kLastingSeconds);
    input_.Measure(weighting_, dry, samples);
    output_.Measure(weighting_, output, samples);
    for (Loudness* loudness : {&input_, &output_}) {
        loudness->present = std::lerp(loudness->present, loudness->latest, std::min(seconds / kPresentSeconds, 1.0));
        loudness->lasting = std::lerp(loudness->lasting, loudness->latest, seconds / measuredSeconds_);
    }
}

double YAGCProcessor::ComputeGain(int samples) {
    const double gain = HoldToPresent(GetRatio(input_.power.GetMean(), output_.power.GetMean()), samples);
    // What the effect holds back at first would sound too quiet: nothing is raised then, and later by and by.
    const double mostRaised = std::pow(10, std::clamp(seconds_ - kSecondsAtFirst, 0.0, 2.0));
    return std::min(gain, mostRaised);
}

// The effect changes faster than its means. Once the output is plainly louder than the input is now and on average, or
// quieter than both, what is heard now holds the gain until the means know nothing else.
double YAGCProcessor::HoldToPresent(double gain, int samples) {
    if (samplesToWatch_ <= 0)
        return gain;
    samplesToWatch_ -= samples;
    if (output_.present < kSilence)
        return gain;
    constexpr double kSpare = 1.4;
    const double mean = input_.power.GetMean();
    const auto [low, high] = std::minmax(mean, input_.present);
    const double highest = GetRatio(high, output_.present);
    const double lowest = input_.present > mean / 2 ? GetRatio(low, output_.present) : 0;  // pauses may be silent
    hasChanged_ |= gain > highest * kSpare || gain * kSpare < lowest;
    return hasChanged_ ? std::clamp(gain, lowest, highest) : gain;
}

// By which the effect has still to become louder. Meanwhile the output is made so in its place.
double YAGCProcessor::GetMissingFactor() const {
    // Frames add up under squared Hann windows, and this is the share of those with the new gain.
    const double place = 1 - static_cast<double>(samplesToHandOver_) / handOverLength_;
    const double angle = 2 * std::numbers::pi * place;
    const double share = place + (std::sin(2 * angle) / 12 - std::sin(angle) * 2 / 3) / std::numbers::pi;
    return handedOver_ / std::lerp(1.0, handedOver_, share);
}

void YAGCProcessor::Ramp(double start, double end, float* const* output, int samples) const {
    const auto first = static_cast<float>(start), step = static_cast<float>((end - start) / samples);
    for (int channel = 0; channel < output_.channelCount; channel++) {
        const std::span<float> block(output[channel], samples);
        YVectorRamp(block, block, first, step);
    }
}
