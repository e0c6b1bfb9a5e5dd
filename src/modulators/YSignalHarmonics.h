#pragma once

#include <array>
#include <memory>

#include "io/YAudioSample.h"
#include "io/YXMLArchive.h"

// Up to 256 harmonics of a wave, and the settings that make them up.
class YSignalHarmonics {
public:
    static constexpr int kMost = 256;

    // Draws levels and phases anew. The same seed and settings give the same ones. share: how much of the present
    // ones is replaced, 0 to 1.
    void Generate(double share);
    void Randomize(double amount);  // the settings: moves them a little, or from 1 on draws new ones
    void Serialize(YXMLArchive& archive);

    int count = 32;                          // of those that sound
    std::array<float, kMost> magnitudes{1};  // 0 to 1: square roots of the amplitudes
    std::array<float, kMost> phases{};       // in cycles, 0 to 1

    double harmonicity = 0.5;  // -1 to 1: prefers dissonant or consonant ones
    double slope = -0.5;       // -1 to 1: prefers low or high ones
    double fullness = 0.5;     // these from 0 to 1
    double fundamentalMinimum = 0.75;
    int64_t seed = 0;
    double sharpen = 0;  // -1 to 1
    double noise = 0;
    double clean = 0;
    double compress = 0;
    double harmonize = 0;

    double sampleRatio = 1;       // share of the analysed sound
    double samplePosition = 0.2;  // where it is analysed
    YString sampleFilePath;
    std::shared_ptr<const YAudioSample> sample;  // never changes, so copies share it
    std::shared_ptr<const YAudioSample> period;  // what the last analysis took from it, as one cycle
    YString message;                             // of the last analysis

private:
    void PostProcess(uint64_t state);
    void Harmonize();
};
