#include "plugin/YAGCProcessor.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "signal/YVectorFloats.h"

void YAGCProcessor::Prepare(double sampleRate, int channels) {
    weighting_.DesignWeighting(sampleRate);
    for (Loudness* loudness : {&input_, &output_}) {
        loudness->channelCount = std::clamp(channels, 0, kMaxChannels);
        loudness->power.SetLength(sampleRate * windowSeconds);
        loudness->filters = {};
    }
    samplesUntilRaise_ = static_cast<int>(sampleRate * 2);  // what the effect holds back would sound too quiet
    samplesToHandOver_ = 0;
    gain_ = 1.0;
}

void YAGCProcessor::HandOver() { samplesToHandOver_ = input_.power.GetLength(); }

double YAGCProcessor::Loudness::Measure(const YIIRCascadeSmall& weighting, const float* const* channels, int samples) {
    constexpr float kLoudest = 10000;  // whoever sends more has failed, and the next sounds still want their digits
    if (channelCount == 0)
        return 0;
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
    return sum / samples;
}

void YAGCProcessor::Process(const float* const* dry, float* const* output, int samples) {
    constexpr int kStep = 512;  // the gain follows alike, however long the host's blocks are
    std::array<const float*, kMaxChannels> inputs;
    std::array<float*, kMaxChannels> outputs;
    for (int start = 0; start < samples; start += kStep) {
        const int count = std::min(kStep, samples - start);
        for (int channel = 0; channel < output_.channelCount; channel++) {
            inputs[channel] = dry[channel] + start;
            outputs[channel] = output[channel] + start;
        }
        const double inputPower = input_.Measure(weighting_, inputs.data(), count);
        const double gain = ComputeGain(count, inputPower, output_.Measure(weighting_, outputs.data(), count));
        if (gain < gain_ / 2)  // what was raised in a pause ends with it, or the next hit would come far too loud
            gain_ = gain;
        LeadTo(gain, outputs.data(), count);
    }
}

double YAGCProcessor::ComputeGain(int samples, double inputPower, double outputPower) {
    const auto getRatio = [](double in, double out) {
        constexpr double silence = 1e-10;
        return out < silence ? 1 : std::clamp(std::sqrt(std::max(in, 0.0) / out), 0.01, 100.0);
    };
    double gain = getRatio(input_.power.GetMean(), output_.power.GetMean());
    if (samplesToHandOver_ > 0) {  // the effect changes faster than its mean
        gain = getRatio(inputPower, outputPower);
        samplesToHandOver_ -= samples;
        for (Loudness* loudness : {&input_, &output_})
            if (samplesToHandOver_ <= 0)
                loudness->power.SetLength(loudness->power.GetLength());  // begins anew
    }
    if (samplesUntilRaise_ <= 0)
        return gain;
    samplesUntilRaise_ -= samples;
    return std::min(gain, 1.0);
}

void YAGCProcessor::LetGo(float* const* output, int samples) {
    if (gain_ != 1)
        LeadTo(1, output, samples);
}

void YAGCProcessor::LeadTo(double gain, float* const* output, int samples) {
    const float start = static_cast<float>(gain_), step = static_cast<float>((gain - gain_) / samples);
    for (int channel = 0; channel < output_.channelCount; channel++) {
        const std::span<float> block(output[channel], samples);
        YVectorRamp(block, block, start, step);
    }
    gain_ = gain;
}
