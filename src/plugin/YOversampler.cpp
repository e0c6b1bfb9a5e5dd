/*
 * Raises a block to factor times the host's rate by putting zeros between the samples and
 * low-passing the result, and comes back by low-passing again and keeping one sample in factor.
 * Both ways share one filter design, but each has its own state, because their signals differ.
 */
#include "plugin/YOversampler.h"

#include "signal/YVectorFloats.h"

YOversampler::YOversampler(double sampleRate, int factor, Filter filter) : factor_(factor) {
    const double fastRate = factor * sampleRate;
    if (filter == Filter::Immediate) {
        constexpr double cutoff = 20000.0 / 44100;
        cascade_.DesignButterworth(YAudioFilters::FilterType::LowPass, cutoff * sampleRate, fastRate, 10);
        return;
    }
    const int length = fastRate > 200000 ? 2049 : 513;
    convolver_.emplace(YDesignKaiserLowPass(0.49 * sampleRate, fastRate, length));
    up_.convolver = convolver_->MakeState();
    down_.convolver = convolver_->MakeState();
}

// The convolver's delay counts at the fast rate, once for each way: 1000 samples at factor 4 make
// 2 * 1000 / 4 = 500 of the host's. The cascade reports none.
int YOversampler::GetLatency() const { return convolver_ ? 2 * convolver_->GetLatency() / factor_ : 0; }

void YOversampler::UpSample(std::span<const float> source, std::span<float> destination) {
    YZeroStuff(source, destination, factor_);
    RemoveHighs(up_, destination);
}

void YOversampler::DownSample(std::span<float> source, std::span<float> destination) {
    RemoveHighs(down_, source);
    for (size_t i = 0; i < destination.size(); i++)
        destination[i] = source[i * factor_];
}

void YOversampler::RemoveHighs(Way& way, std::span<float> samples) {
    if (convolver_)
        convolver_->Process(way.convolver, samples);
    else
        cascade_.Process(way.cascade, samples, samples);
}
