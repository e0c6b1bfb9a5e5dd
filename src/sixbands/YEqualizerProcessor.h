#pragma once

#include "sixbands/YEqualizerBase.h"

// Turns the bands of an equalizer into filter sections that follow one another.
class YEqualizerProcessor : public YEqualizerBase {
public:
    void SetRate(double sampleRate, double gainScale = 1);  // all gains are multiplied; at 0 no band is left
    void UpdateFilters() override;
    std::span<const YAudioFilters::Filter> GetSections() const { return {sections_.data(), count_}; }

private:
    void Add(YAudioFilters::FilterType type, double gain, double frequency, double q);
    void AddBand(const YBandPoint& band);
    void AddSolo(const YBandPoint& band);

    std::array<YAudioFilters::Filter, std::tuple_size_v<YIIRFilterBank104>> sections_;
    size_t count_ = 0;
    double gainScale_ = 1;
};
