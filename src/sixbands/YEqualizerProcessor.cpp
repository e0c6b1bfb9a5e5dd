/*
 * Rebuilds a fixed array of filter sections from nothing each time the settings, the rate or the
 * gain scale change. UpdateFilters resets the count, then at most one source fills the array: the
 * listening band pass, the one band heard alone, or all bands in their order. AddBand and AddSolo
 * turn a band into calls of Add, which designs the next section at the current sample rate.
 * GetSections shows only the part that is filled.
 */
#include "sixbands/YEqualizerProcessor.h"

#include <cmath>

using YAudioFilters::FilterType;

void YEqualizerProcessor::SetRate(double sampleRate, double gainScale) {
    sampleRate_ = sampleRate;
    gainScale_ = gainScale;
    UpdateFilters();
}

void YEqualizerProcessor::UpdateFilters() {
    YEqualizerBase::UpdateFilters();
    count_ = 0;
    // Listening comes before the test of the gain scale, so it is heard even at a scale of 0.
    if (listening) {
        Add(FilterType::BandPass, 0, listenFrequency, YBandPoint::ToQ(listenWidth));
    } else if (gainScale_ <= 0) {
        return;
    } else if (IsSolo()) {
        AddSolo(GetHeardBand(std::min(focusBand, kBands - 1)));
    } else {
        for (int i = 0; i < kBands; i++)
            AddBand(GetHeardBand(i));
    }
}

void YEqualizerProcessor::Add(FilterType type, double gain, double frequency, double q) {
    // A section that finds the array full is dropped silently.
    if (count_ < sections_.size())
        sections_[count_++].Design(type, gain, frequency, sampleRate_, q);
}

void YEqualizerProcessor::AddBand(const YBandPoint& band) {
    if (!band.enabled)
        return;
    double frequency = band.GetFrequency();
    double q = YBandPoint::ToQ(band.width);
    if (!band.HasGain()) {
        // Order 0 gives one section and order 3 gives four, all with the same frequency and Q.
        for (int i = 0; i <= band.order; i++)
            Add(band.type, band.y, frequency, q);
        return;
    }

    double gain = band.y * gainScale_;
    Add(band.type, gain, frequency, q);
    const double ratio = std::exp2(band.harmonicSemitones / 12);
    for (int i = 0; i < std::min(band.harmonicCount, YBandPoint::kHarmonics); i++) {
        gain *= band.harmonicDepth;
        if (band.linearHarmonics) {
            // At 12 semitones the ratio is 2 and the exponent 1, so the harmonics of 100 Hz lie at
            // 200, 300 and 400. The other branch doubles each time: 200, 400, 800.
            frequency = band.GetFrequency() * std::pow(i + 2, ratio - 1);
            q += (20 - q) * 0.1;  // the harmonics lie closer and closer
        } else {
            frequency *= ratio;
        }
        if (std::abs(gain) < 0.001 || frequency >= sampleRate_ / 2)
            return;
        // A harmonic that is off still passes its gain, frequency and Q on to the next.
        if (band.harmonicsOn[i])
            Add(band.type, gain, frequency, q);
    }
}

// What the band lets through, or what it adds to the sound.
void YEqualizerProcessor::AddSolo(const YBandPoint& band) {
    if (!band.enabled)
        return;
    const double q = YBandPoint::ToQ(band.width);
    if (!band.HasGain() && band.type < FilterType::Notch) {
        for (int i = 0; i <= band.order; i++)
            Add(band.type, 0, band.GetFrequency(), q);
        return;
    }
    // A gain of 0 dB is a factor of 1, which becomes 2 here, about 6.02 dB. Once the input is
    // taken away, the factor of 1 is left.
    const double gain = 20 * std::log10(std::pow(10, band.y * gainScale_ / 20) + 1);
    Add(band.type, std::abs(gain), band.GetFrequency(), q);
    sections_[count_ - 1].SubtractInput();
}
