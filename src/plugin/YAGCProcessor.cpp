#include "plugin/YAGCProcessor.h"

#include <algorithm>
#include <cmath>

#include "signal/YVectorFloats.h"

void YAGCProcessor::Prepare(double sampleRate, int channels) {
    weighting_.DesignWeighting(sampleRate);
    for (Loudness* loudness : {&input_, &output_}) {
        loudness->channelCount = std::clamp(channels, 0, kMaxChannels);
        loudness->power.SetLength(sampleRate * windowSeconds);
        loudness->filters = {};
    }
    samplesUntilRaise_ = static_cast<int>(sampleRate * 2);  // what the effect holds back would sound too quiet
    gain_ = 1.0;
}

void YAGCProcessor::Loudness::Measure(const YIIRCascadeSmall& weighting, const float* const* channels, int samples) {
    constexpr float kLoudest = 10000;  // whoever sends more has failed, and the next sounds still want their digits
    if (channelCount == 0)
        return;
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
    }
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
        input_.Measure(weighting_, inputs.data(), count);
        output_.Measure(weighting_, outputs.data(), count);
        LeadTo(ComputeGain(count), outputs.data(), count);
    }
}

double YAGCProcessor::ComputeGain(int samples) {
    constexpr double silence = 1e-10;
    const double in = std::max(0.0, input_.power.GetMean());
    const double out = output_.power.GetMean();
    const double gain = out < silence ? 1 : std::clamp(std::sqrt(in / out), 0.01, 100.0);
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
