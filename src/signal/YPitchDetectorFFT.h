#pragma once

#include <array>

#include "signal/YAudioFFTReader.h"

// Finds the fundamental frequency of a single voice between 50 and 2000 Hz. Some 60 KB large: make it on the heap.
class YPitchDetectorFFT : public YAudioFFTReader {
public:
    YPitchDetectorFFT() : YAudioFFTReader({kFrame}) { SetUp(kFrame, 0.5); }

    // Begins anew. Hold time and glide speed take effect here. Then Feed() it.
    void SetSampleRate(double sampleRate);
    double GetPitch() const { return pitch_; }  // Hz; 0 as long as none was found

    double gate = -1;              // frames whose loudest bin is below this share of half a frame don't count
    double minimumFrequency = 50;  // Hz; what lies outside is no result
    double maximumFrequency = 2000;
    double holdTime = 0;    // seconds that a new pitch must last before it counts
    double glideSpeed = 1;  // 0 to 1; below 1 the pitch moves gradually

private:
    using YAudioFFTReader::SetUp;  // it works only with frames of its own size

    static constexpr int kFrame = 4096;
    static constexpr int kBins = kFrame / 2;

    void OnSpectrum(std::span<float> spectrum) override;
    void AnalysePhases(std::span<const float> spectrum);
    int FindFundamental();  // a bin; 0 or less when there is none
    void IsolatePeaks(float lowest);
    int FindLowestPeak(int peak);
    int FindOctaveBelow(int bin) const;
    int FindLargest(int from, int to) const;  // in work_; `from` when there is nothing between
    void Hold(double frequency);
    void Accept(double frequency);

    double sampleRate_ = 44100;
    double pitch_ = 0;
    double candidate_ = 0;  // the last result while a new pitch must still prove itself
    int holdFrames_ = 0;
    int framesToWait_ = 0;
    double glideStep_ = 0;  // in decades for each result; 0 without a limit

    int firstBin_ = 0;
    int endBin_ = 0;
    std::array<float, kBins> magnitudes_{};
    std::array<float, kBins> work_{};
    std::array<double, kBins> phases_{};
    std::array<double, kBins> frequencies_{};
};
