#pragma once

#include "graphs/YStepArray.h"
#include "modulators/YSignalHarmonics.h"
#include "modulators/YSignalOperations.h"

enum class YSignalGeneratorMode { Normal, Harmonics };
template <>
struct YEnumTable<YSignalGeneratorMode> {
    static constexpr std::u16string_view names[] = {u"Normal", u"Harmonics"};
    static constexpr YSignalGeneratorMode fallback = YSignalGeneratorMode::Normal;
};

// What a signal generator makes its cycle from. Depths go from 0 to 1.
struct YSignalSettings {
    YSignalSettings();

    // Only the settings of the present mode are stored, and loading leaves the others alone.
    void Serialize(YXMLArchive& archive);

    YSignalGeneratorMode mode = YSignalGeneratorMode::Normal;

    double shape = 5;    // a position among YSignalShapeTable's, 0 to 15
    YEnvelope envelope;  // a drawn shape
    double envelopeDepth = 0;
    YStepArray steps;
    double stepDepth = 0;
    std::vector<float> customCycle;  // one cycle of a sound, or nothing
    double customDepth = 0;
    YSignalOperations operations;
    double smoothness = 0;  // 0 to 1

    YSignalHarmonics harmonics;

private:
    void SerializeShape(YXMLArchive& archive);
    void SerializeCustomCycle(YXMLArchive& archive);
};
