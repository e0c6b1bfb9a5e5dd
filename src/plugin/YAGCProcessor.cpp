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
    gain_ = 0.0;
}

void YAGCProcessor::Loudness::Measure(const YIIRCascadeSmall& weighting, const float* const* channels, int samples) {
    if (channelCount == 0)
        return;
    std::array<float, 256> weighted, powers;
    for (int start = 0; start < samples; start += powers.size()) {
        const size_t count = std::min<size_t>(powers.size(), samples - start);
        const std::span<float> block(weighted.data(), count);
        powers.fill(0);
        for (int channel = 0; channel < channelCount; channel++) {
            YCopyFiniteFloats(block, {channels[channel] + start, count});  // one NaN would stay in the filters
            weighting.Process(filters[channel], block, block);
            for (size_t i = 0; i < count; i++)
                powers[i] += block[i] * block[i];
        }
        YScaleFloats(powers, 1.0f / channelCount);
        power.Push({powers.data(), count});
    }
}

void YAGCProcessor::ApplyGain(float* const* channels, int samples) {
    if (samples <= 0)
        return;
    constexpr double silence = 1e-10;
    output_.Measure(weighting_, channels, samples);
    const double in = std::max(0.0, input_.power.GetMean());
    const double out = output_.power.GetMean();
    double gain = out < silence ? 1 : std::clamp(std::sqrt(in / out), 0.01, 100.0);
    if (samplesUntilRaise_ > 0) {
        samplesUntilRaise_ -= samples;
        gain = std::min(gain, 1.0);
    }
    const float start = static_cast<float>(gain_), step = static_cast<float>((gain - gain_) / samples);
    for (int channel = 0; channel < output_.channelCount; channel++) {
        const std::span<float> block(channels[channel], samples);
        YVectorRamp(block, block, start, step);
    }
    gain_ = gain;
}
