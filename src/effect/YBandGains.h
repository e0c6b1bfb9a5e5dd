#pragma once

#include <array>

#include "effect/YDynamicsProcessorFollower.h"
#include "effect/YLogBandMap.h"
#include "signal/YSmoothingKernel.h"

// What Quellform does to a sound: it finds the level of each band in a spectrum and turns it into a gain.
//
//   spectrum > levels of 1024 bands > smoothed, tilted and weighed by the drawn curves > one follower for each band,
//   whose envelope a transfer curve turns into a gain > smoothed > a gain for each bin of the spectrum
//
// Its owner guards it with a lock. Everything may change while the sound runs: only a curve with more points than ever
// before allocates.
class YBandGains {
public:
    static constexpr int kBands = YLogBandMap::kBands;
    using Bands = std::array<float, kBands>;

    struct Settings {
        double smoothness = 0;     // how far the levels are smoothed, as a share of all bands
        double naturality = 0;     // the same for the gains
        double slope = 0;          // dB for each octave by which levels count more the higher they lie
        bool loudestOnly = false;  // the loudest band sets the gain of all
    };
    static Bands MakeAllPassing() {
        Bands gains;
        gains.fill(1);
        return gains;
    }
    // For pictures: the levels that the thresholds see, those that go out, and the gains between them without the input
    // and output gains.
    struct Display {
        Bands input{};
        Bands output{};                 // of the sound in the spectra, not of one that a side chain controls
        Bands gain = MakeAllPassing();  // until there is a sound, nothing is taken away
        bool operator==(const Display&) const = default;
    };

    YBandGains();

    void Reserve(size_t curvePoints) { curveComputer_.Reserve(curvePoints); }  // such curves don't allocate
    void Configure(int fftSize, double sampleRate, const Settings& settings);
    // Both curves are drawn in dB over log10 of the frequency. The equalizer acts before and after the followers; the
    // threshold moves that of each band away from `level`, which the transfer curve has.
    void SetCurves(const YEnvelope& equalizer, const YEnvelope& threshold, double level);
    void Reset();  // back to silence

    // The next gains. `scale` makes magnitudes of the spectrum, packed as YFFTEngine tells, amplitudes of the sound.
    void Update(std::span<const float> spectrum, float scale, Display* display);  // null while nobody looks
    void ApplyTo(std::span<float> spectrum) const;
    void MeasureLevels(std::span<const float> spectrum, float scale, Bands& levels);  // smoothed and tilted

    YDynamicsProcessorFollower follower{kBands};

private:
    void ComputeGainOfLoudest();
    void ComputeGainOfEach();
    void Show(Display& display) const;

    Settings settings_;
    YLogBandMap bandMap_;
    YSmoothingKernel smoothness_;
    YSmoothingKernel naturality_;
    YEnvelopeComputer curveComputer_;

    Bands levels_{};  // magnitudes of the last spectrum
    Bands powers_{};  // the same, weighed for the followers
    Bands gains_{};
    Bands tilt_{};
    Bands equalizerFactors_{};
    Bands thresholdFactors_{};         // raise a band's level where its threshold is lower
    Bands inverseThresholdFactors_{};  // lead back to the level that people see
    std::array<float, 8192> binGains_;
};
