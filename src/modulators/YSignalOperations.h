#pragma once

#include <array>

#include "graphs/YEnvelopeComputer.h"
#include "modulators/YSignalCycle.h"

// What bends one cycle of a wave once its shape is there.
class YSignalOperations {
public:
    static constexpr int kHarmonics = 7;  // from the second to the eighth

    // Where the calculation keeps what it needs meanwhile.
    struct Workspace {
        YSignalCycle copy;
        std::vector<float> curve = std::vector<float>(YSignalCycle::kLength);
        YEnvelopeComputer computer;
    };

    YSignalOperations();

    void Apply(std::span<float> cycle, Workspace& work) const;
    void ApplyAmplitudeTransform(std::span<float> cycle,
                                 Workspace& work) const;  // the last step, on the normalised cycle
    void Serialize(YXMLArchive& archive);

    double phase = 0;  // these from -1 to 1
    double skew = 0;
    double fullSkew = 0;
    double halve = 0;
    std::array<double, kHarmonics> harmonicLevels{};
    std::array<double, kHarmonics> harmonicPhases{};  // in cycles
    bool transforms = false;                          // bends time
    bool transformsAmplitude = false;
    YEnvelope transform;
    YEnvelope amplitudeTransform;

private:
    void Skew(std::span<float> cycle, const YSignalCycle& source) const;
    void SkewFully(std::span<float> cycle, const YSignalCycle& source) const;
    void Halve(std::span<float> cycle, const YSignalCycle& source) const;
    void AddHarmonics(std::span<float> cycle, const YSignalCycle& source) const;
};
