/*
 * Turns each spectrum into a pitch: AnalysePhases refines the frequency of the bins,
 * FindFundamental picks one of them, and Hold and Accept decide when and how far the reported
 * pitch follows. The search keeps magnitudes_ as measured and reshapes the copy in work_. Until
 * SetSampleRate has been called, the range of bins is empty and no pitch is found.
 */
#include "signal/YPitchDetectorFFT.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace {

constexpr float kAudible = 0.01f;  // of the highest peak: a bin that may be the fundamental
constexpr float kOctave = 0.1f;    // of the peak: a bin one octave below that is the fundamental

}  // namespace

void YPitchDetectorFFT::SetSampleRate(double sampleRate) {
    Reset();
    sampleRate_ = sampleRate;
    pitch_ = candidate_ = 0;
    framesToWait_ = 0;
    const double framesPerSecond = sampleRate / GetHop();
    holdFrames_ = static_cast<int>(std::floor(framesPerSecond * holdTime + 0.5));
    // The limit is set in decades per second, 1.26 at a glide speed of 0.5. It is multiplied by
    // holdFrames_ because Hold passes a steady pitch on just once in that many frames.
    glideStep_ = 0;
    if (glideSpeed < 1)
        glideStep_ = (20 * std::pow(glideSpeed, 4) + 0.01) / framesPerSecond * std::max(holdFrames_, 1);

    const auto binAt = [&](double frequency) {
        // The cap keeps the conversion to int in range at tiny sample rates. At 44100 Hz, 50 Hz
        // falls in bin 4 and 2000 Hz in bin 185.
        return static_cast<int>(std::min(kFrame * frequency / sampleRate, 1e6));
    };
    firstBin_ = binAt(50);
    endBin_ = std::min(kBins - 1, binAt(2000));
    phases_.fill(0);
    frequencies_.fill(0);
}

void YPitchDetectorFFT::OnSpectrum(std::span<float> spectrum) {
    // Comes before the gate, so that phases_ is from the previous frame even if that one was too
    // quiet.
    AnalysePhases(spectrum);
    if (gate > 0 && kBins * gate > *std::ranges::max_element(magnitudes_))
        return;
    const int bin = FindFundamental();
    if (bin < 1)
        return;
    const double frequency = frequencies_[bin];
    if (frequency >= minimumFrequency && frequency <= maximumFrequency)
        Hold(frequency);
}

// The phase that a bin gains from one frame to the next tells how far the tone lies from the bin's middle.
void YPitchDetectorFFT::AnalysePhases(std::span<const float> spectrum) {
    constexpr double kPi = std::numbers::pi;
    YGetMagnitudes(magnitudes_, spectrum);
    const double framesPerHop = static_cast<double>(kFrame) / GetHop();
    for (int i = firstBin_; i < endBin_; i++) {
        const double phase = std::atan2(double{spectrum[2 * i + 1]}, spectrum[2 * i]);
        // A tone in the middle of bin i would advance by i * 2 pi / framesPerHop; the remainder,
        // between -pi and pi, is the deviation. With two hops to a frame, a gain of pi / 2 in bin
        // 10 means bin 10.5, or 113 Hz at 44100 Hz.
        const double gain = std::remainder(phase - phases_[i] - i * 2 * kPi / framesPerHop, 2 * kPi);
        phases_[i] = phase;
        frequencies_[i] = (i + gain * framesPerHop / (2 * kPi)) * sampleRate_ / kFrame;
    }
}

int YPitchDetectorFFT::FindLargest(int from, int to) const {
    if (to <= from)
        return from;
    return static_cast<int>(std::max_element(work_.begin() + from, work_.begin() + to) - work_.begin());
}

int YPitchDetectorFFT::FindFundamental() {
    const auto [lowest, highest] = std::ranges::minmax(magnitudes_);
    if (highest < 1 || firstBin_ >= endBin_)
        return 0;
    work_ = magnitudes_;
    IsolatePeaks(lowest);
    int peak = FindLargest(firstBin_, endBin_);
    // Compares with the strongest isolated peak below; a louder harmonic must not hide a quieter
    // fundamental.
    if (peak - 1 > firstBin_ && work_[FindLargest(firstBin_, peak - 1)] >= kAudible * work_[peak])
        peak = FindLowestPeak(peak);
    return FindOctaveBelow(FindLargest(peak, endBin_));
}

// The flanks of every peak sink to the lowest level.
void YPitchDetectorFFT::IsolatePeaks(float lowest) {
    // The old value of each flank bin is kept in passed, since the bin itself is overwritten while
    // the walk goes on. With lowest 1, the row 1 4 9 5 2 6 3 becomes 1 1 9 1 1 6 1.
    for (int i = 1; i < kBins - 1;) {
        if (!(work_[i] > work_[i - 1] && work_[i] > work_[i + 1])) {
            i++;
            continue;
        }
        float passed = work_[i];
        for (int left = i - 1; left >= 1 && work_[left] < passed; left--)
            passed = std::exchange(work_[left], lowest);
        passed = work_[i];
        for (i++; i < kBins && work_[i] < passed; i++)
            passed = std::exchange(work_[i], lowest);
    }
}

// Something sounds below the highest peak: the bins from there on are multiplied by their harmonics, which lifts the
// fundamental. Answers where they begin.
int YPitchDetectorFFT::FindLowestPeak(int peak) {
    const float audible = kAudible * work_[peak];
    // Starts again from the measured values, as IsolatePeaks has flattened the flanks.
    work_ = magnitudes_;
    int lowest = peak;
    for (int i = peak - 1; i >= firstBin_; i--) {
        if (magnitudes_[i] >= audible)
            lowest = i;
        else
            work_[i] = 0;
    }
    std::fill_n(work_.begin(), firstBin_, 0.0f);
    for (int harmonic = 2; harmonic <= 4; harmonic++)
        for (int i = lowest; i * harmonic < kBins; i++)
            work_[i] *= magnitudes_[i * harmonic];
    // From bin kBins / 4 on, the fourth harmonic lies outside the spectrum, so these products have
    // fewer factors and can't be compared with the others.
    std::fill(work_.begin() + std::max(lowest, kBins / 4), work_.end(), 0.0f);
    return lowest;
}

int YPitchDetectorFFT::FindOctaveBelow(int bin) const {
    if (bin < 2 * firstBin_ || bin < 2)
        return bin;
    const int half = bin / 2;
    // Halving rounds down and a peak may sit one bin off, so the neighbours count too: for bin 21
    // the order is 10, 11, 9.
    for (int i : {half, half + 1, half - 1})
        if (work_[i] >= kOctave * work_[bin])
            return i;
    return bin;
}

void YPitchDetectorFFT::Hold(double frequency) {
    if (holdFrames_ <= 0)
        return Accept(frequency);
    // Each result is compared with the one before it, so a slow drift still lasts. With
    // holdFrames_ 3, the first result becomes the candidate and the third close one after it is
    // accepted; then the count starts again.
    const bool lasts = frequency >= 0.8 * candidate_ && frequency <= 1.25 * candidate_;
    candidate_ = frequency;
    if (lasts && --framesToWait_ > 0)
        return;
    framesToWait_ = holdFrames_;
    if (lasts)
        Accept(frequency);
}

void YPitchDetectorFFT::Accept(double frequency) {
    // The first pitch is taken at once, as there is nothing to glide from. Later a step of 0.01
    // lets 100 Hz rise to 102.3 Hz at most.
    if (glideStep_ > 0 && pitch_ >= 1) {
        const double old = std::log10(pitch_);
        frequency = std::pow(10, std::clamp(std::log10(frequency), old - glideStep_, old + glideStep_));
    }
    pitch_ = frequency;
}
