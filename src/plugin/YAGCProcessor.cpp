#include "plugin/YAGCProcessor.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "signal/YVectorFloats.h"

namespace {

constexpr double kSilence = 1e-10;     // power
constexpr double kSecondsAtFirst = 2;  // in which nothing is raised

}  // namespace

void YAGCProcessor::Prepare(double sampleRate, int channels) {
    sampleRate_ = sampleRate;
    weighting_.DesignWeighting(sampleRate);
    for (Loudness* loudness : {&input_, &output_}) {
        loudness->channelCount = std::clamp(channels, 0, kMaxChannels);
        loudness->power.SetLength(sampleRate * windowSeconds);
        loudness->powerSincePause = loudness->power;
        loudness->filters = {};
        loudness->silentSamples = 0;
    }
    seconds_ = 0;
    place_ = 0;
    gain_ = 1.0;
    change_ = missing_ = 1;
}

void YAGCProcessor::ForgetLoudness() {
    EndPause();
    for (Loudness* loudness : {&input_, &output_})
        loudness->power = loudness->powerSincePause;
}

void YAGCProcessor::EndPause() {
    for (Loudness* loudness : {&input_, &output_})
        loudness->powerSincePause.SetLength(loudness->power.GetLength());
}

bool YAGCProcessor::TakeOver(YAGCProcessor& measured, bool mayRaise) {
    if (!IsHeard() || measured.GetInputPower() < kSilence)  // a pre-echo alone tells nothing
        return false;
    if (measured.GetOutputPower() < kSilence) {  // what comes out when the gate opens may need any gain
        if (change_ == 1)                        // quick changes would add up to silence
            EndPause();
        return false;
    }
    const double before = gain_ * missing_, gain = measured.GetRatio();
    if (!mayRaise && gain > before)
        return false;
    std::swap(input_, measured.input_);
    std::swap(output_, measured.output_);
    if (mayRaise)
        seconds_ = std::max(seconds_, kSecondsAtFirst + std::log10(gain));  // up to this gain no wait is needed
    gain_ = std::lerp(1.0, gain, share_);
    change_ = missing_ = before / gain_;
    return true;
}

void YAGCProcessor::Loudness::CountSilence(const float* const* channels, int samples) {
    constexpr float kLoudestSilence = 1e-5f;  // amplitude
    float peak = 0;
    for (int channel = 0; channel < channelCount; channel++)
        peak = std::max(peak, YGetAbsolutePeak({channels[channel], static_cast<size_t>(samples)}));
    silentSamples = peak < kLoudestSilence ? std::min(silentSamples + samples, kShortestSilence) : 0;
}

void YAGCProcessor::Loudness::Measure(const YIIRCascadeSmall& weighting, const float* const* channels, int samples,
                                      bool isGateClosed) {
    constexpr float kLoudest = 10000;  // more is a fault, after which the running means would lack digits
    if (channelCount == 0)
        return;
    std::array<float, kStep> weighted, sums{};
    const std::span<float> block(weighted.data(), samples), powers(sums.data(), samples);
    for (int channel = 0; channel < channelCount; channel++) {
        YCopyFiniteFloats(block, {channels[channel], block.size()});  // one NaN would stay in the filters
        YClampFloats(block, -kLoudest, kLoudest);
        weighting.Process(filters[channel], block, block);
        for (int i = 0; i < samples; i++)
            powers[i] += block[i] * block[i];
    }
    YScaleFloats(powers, 1.0f / channelCount);
    power.Push(powers);
    if (!isGateClosed)
        powerSincePause.Push(powers);
}

void YAGCProcessor::Process(const float* const* dry, float* const* output, int samples, bool isOn,
                            YTransition transition) {
    if (!isOn && !IsHeard())
        return;
    std::array<const float*, kMaxChannels> inputs;
    std::array<float*, kMaxChannels> outputs;
    transition.place -= samples;
    if (change_ != 1)
        missing_ = GetMissingFactor(transition);
    for (int start = 0, count; start < samples; start += count) {
        count = std::min(change_ == 1 ? kStep - place_ : kStep, samples - start);
        place_ = (place_ + count) % kStep;
        for (int channel = 0; channel < output_.channelCount; channel++) {
            inputs[channel] = dry[channel] + start;
            outputs[channel] = output[channel] + start;
        }
        if (change_ != 1)
            ApplyTransition(transition, outputs.data(), count);
        ProcessStep(inputs.data(), outputs.data(), count, isOn);
    }
}

void YAGCProcessor::ApplyTransition(YTransition& transition, float* const* output, int samples) {
    const double before = missing_;
    transition.place += samples;
    missing_ = GetMissingFactor(transition);
    Ramp(before, missing_, output, samples);
    if (missing_ == 1)
        change_ = 1;
}

void YAGCProcessor::ProcessStep(const float* const* dry, float* const* output, int samples, bool isOn) {
    constexpr double kFadeSeconds = 0.05;
    seconds_ += samples / sampleRate_;
    input_.CountSilence(dry, samples);
    output_.CountSilence(output, samples);
    const bool isGateClosed = output_.IsSilent() && !input_.IsSilent();
    input_.Measure(weighting_, dry, samples, isGateClosed);
    output_.Measure(weighting_, output, samples, isGateClosed);

    const auto step = static_cast<float>(samples / (kFadeSeconds * sampleRate_));
    share_ = std::clamp(share_ + (isOn || change_ != 1 ? step : -step), 0.0f, 1.0f);
    const double gain = std::lerp(1.0, ComputeGain(), share_);
    // What was raised in a pause ends with it, or the next hit would come far too loud.
    Ramp(share_ == 1 && gain < gain_ / 2 ? gain : gain_.Get(), gain, output, samples);
    gain_ = gain;
}

double YAGCProcessor::GetRatio() const {
    const auto compare = [](double input, double output) {
        return output < kSilence ? 1 : std::clamp(std::sqrt(std::max(input, 0.0) / output), 0.01, 100.0);
    };
    // What was heard before a pause may have been held back more than this, and what came since may only be beginning.
    return std::min(compare(input_.power.GetMean(), output_.power.GetMean()),
                    compare(input_.powerSincePause.GetMean(), output_.powerSincePause.GetMean()));
}

double YAGCProcessor::ComputeGain() const {
    // What the effect holds back at first would sound too quiet: nothing is raised then, and later by and by.
    const double mostRaised = std::pow(10, std::clamp(seconds_ - kSecondsAtFirst, 0.0, 2.0));
    return std::min(GetRatio(), mostRaised);
}

// Frames add up under squared Hann windows, each as far as half way to its neighbours. The old ones are weighed, too:
// where they were much louder, the last bit of them counts.
double YAGCProcessor::GetMissingFactor(const YTransition& transition) const {
    const auto [place, gap, oldHop, hop, length] = transition;
    if (length == 0 || place >= length)
        return 1;
    if (place <= 0)
        return change_;
    const auto weigh = [=](double start) {
        const double window = 1 - std::cos(2 * std::numbers::pi * (place - start) / length);
        return window * window;
    };
    double before = 0, now = weigh(0) * (gap - hop) / 2;
    for (double start = -gap; start > place - length; start -= oldHop)
        before += weigh(start) * (start == -gap ? gap + oldHop : 2 * oldHop) / 2;
    for (double start = 0; start < place; start += hop)
        now += weigh(start) * hop;
    return (before + now) / (before / change_ + now);
}

void YAGCProcessor::Ramp(double start, double end, float* const* output, int samples) const {
    const auto first = static_cast<float>(start), step = static_cast<float>((end - start) / samples);
    for (int channel = 0; channel < output_.channelCount; channel++) {
        const std::span<float> block(output[channel], samples);
        YVectorRamp(block, block, first, step);
    }
}
