#pragma once

#include <span>
#include <vector>

#include "core/YEnum.h"
#include "core/YObject.h"

namespace YAudioFilters {

enum class FilterType {
    Peak,
    LowShelf,
    HighShelf,
    LowPass,
    HighPass,
    LowPass6,  // the types named 6 are of first order: 6 dB per octave
    HighPass6,
    BandPass,
    Notch,
    AllPass,
    AllPass6,
    Count
};

// One filter section of first or second order: settings in, coefficients out. It holds no sound; YIIRFilterState does.
class Filter {
public:
    // Gain in dB, for peaks and shelves. Frequencies in Hz; from half the sample rate on, everything passes unchanged.
    void Design(FilterType type, double gain, double frequency, double sampleRate, double q);

    // Gain at a frequency, as a linear amplitude.
    double GetMagnitude(double frequency, double sampleRate) const;

    FilterType GetType() const { return type_; }
    double GetGain() const { return gain_; }
    double GetFrequency() const { return frequency_; }
    double GetQ() const { return q_; }

    // H(z) = (b0 + b1 / z + b2 / z²) / (1 + a1 / z + a2 / z²)
    struct Coefficients {
        double b0 = 1, b1 = 0, b2 = 0, a1 = 0, a2 = 0;
    };
    const Coefficients& GetCoefficients() const { return coefficients_; }
    void ScaleOutput(double factor);
    void SubtractInput();  // leaves only what the filter adds

private:
    Coefficients coefficients_;
    FilterType type_ = FilterType::Peak;
    double gain_ = 0;
    double frequency_ = 1000;
    double q_ = 0.7071067811865476;
};

// Delays a stream by a whole number of samples. A new length stretches or squeezes what the line holds, so a moving
// delay does not click.
class Delay : public YObject {
public:
    void Reserve(int largestLength);  // SetLength up to here does not allocate
    bool SetLength(int length);       // at least 1; answers whether the length changed
    int GetLength() const { return static_cast<int>(ring_.size()); }
    void Clear();  // back to a new line, which does not delay

    void Process(std::span<float> block) { ProcessTo(block, block); }
    void ProcessTo(std::span<const float> source, std::span<float> destination);

private:
    std::vector<float> ring_;
    size_t position_ = 0;  // of the oldest sample, where the next one is written
};

}  // namespace YAudioFilters

// The names under which bands are stored; they have no all-passes.
template <>
struct YEnumTable<YAudioFilters::FilterType> {
    static constexpr std::u16string_view names[] = {u"Peak",     u"LowShelf",  u"HighShelf", u"LowPass", u"HighPass",
                                                    u"LowPass6", u"HighPass6", u"BandPass",  u"Notch"};
    static constexpr YAudioFilters::FilterType fallback = YAudioFilters::FilterType::Peak;
};

// "Low-pass", the separator and "(12 dB/oct)"; the slope is only told for types that have one.
YString YFilterTypeText(YAudioFilters::FilterType type, int order, std::u16string_view separator);
