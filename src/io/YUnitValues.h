/*
 * Ready-made number controls that differ in their unit, their range and how far a step goes. Most
 * only pass a YUnit to YValueNumber, which does the work; some also choose their steps through
 * YSetUsualSteps, which must run after the base has its range. The two classes at the end go
 * further and override how positions or values are computed.
 */
#pragma once

#include "io/YValueNumber.h"

// Numbers with the units and steps of plug-in controls.

// Steps in proportion to what people hear, but never more than a hundredth of the range.
inline void YSetUsualSteps(YValueNumber<double>& value, double fine, double coarse) {
    const double hundredth = (value.GetMaximum() - value.GetMinimum()) * 0.01;
    // A range of 0 to 0.5 with a fine step of 1 gets 0.005 and 0.05 instead. An empty range keeps
    // the given steps, as a step of 0 would not move anything.
    if (hundredth > 0 && hundredth < fine)
        value.SetSteps(hundredth, hundredth * 10);
    else
        value.SetSteps(fine, coarse);
}

// Bound to a fraction, so a maximum of 1 shows as 100 percent.
struct YValuePercents : YValueNumber<double> {
    YValuePercents(YValueRef<double> value, double minimum, double maximum)
        : YValueNumber(std::move(value), minimum, maximum, &YUnit::Percent) {}
};

struct YValuePercentsF : YValueNumber<float> {
    YValuePercentsF(YValueRef<float> value, float minimum, float maximum)
        : YValueNumber(std::move(value), minimum, maximum, &YUnit::Percent) {}
};

struct YValueTimeMS : YValueNumber<double> {  // seconds
    YValueTimeMS(YValueRef<double> value, double minimum, double maximum)
        : YValueNumber(std::move(value), minimum, maximum, &YUnit::TimeMs) {}
};

struct YValueVolume : YValueNumber<double> {  // linear amplitude
    YValueVolume(YValueRef<double> value, double minimum, double maximum)
        : YValueNumber(std::move(value), minimum, maximum, &YUnit::Decibels) {
        YSetUsualSteps(*this, 0.0004, 0.1);
    }
};

struct YValuePan : YValueNumber<double> {  // -1 left to 1 right
    YValuePan(YValueRef<double> value, double minimum, double maximum)
        : YValueNumber(std::move(value), minimum, maximum, &YUnit::Pan) {
        YSetUsualSteps(*this, 0.01, 0.1);
    }
};

struct YValuePitch : YValueNumber<double> {  // semitones
    YValuePitch(YValueRef<double> value, double minimum, double maximum)
        : YValueNumber(std::move(value), minimum, maximum) {
        // Semitones have no YUnit here; this template formats the number instead.
        SetTemplate(u"{0;+.02}");
        YSetUsualSteps(*this, 0.1, 1);
    }
};

// The variable holds turns while people see degrees: 0.25 shows as 90.
struct YValueDegreesFrom01 : YValueNumber<double> {  // turns
    YValueDegreesFrom01(YValueRef<double> value, double minimum, double maximum)
        : YValueNumber(std::move(value), minimum, maximum, &YUnit::Degrees) {}
};

// With the default range the names run from "C0" for 0 to "G10" for 127.
struct YValueMIDINote : YValueNumber<int> {
    explicit YValueMIDINote(YValueRef<int> value, int minimum = 0, int maximum = 127)
        : YValueNumber(std::move(value), minimum, maximum, &YUnit::Note) {}
};

// The default maximum is the index of the last entry in YSignalShapeNames; fractions between two
// indexes are mixes.
struct YValueSignalGeneratorShape : YValueNumber<double> {
    explicit YValueSignalGeneratorShape(YValueRef<double> value, double minimum = 0, double maximum = 15)
        : YValueNumber(std::move(value), minimum, maximum, &YUnit::Shape) {}
};

struct YValueFrequencyLinear : YValueNumber<double> {  // hertz, at even distances
    YValueFrequencyLinear(YValueRef<double> value, double minimum, double maximum)
        : YValueNumber(std::move(value), minimum, maximum, &YUnit::Hertz) {}
};

// The variable itself holds the logarithm, and so must both limits: 3 shows as "1000 Hz".
// YValueFrequency, in contrast, holds hertz and only spaces its positions this way.
struct YValueFrequencyLog : YValueNumber<double> {  // the logarithm of hertz to base 10
    YValueFrequencyLog(YValueRef<double> value, double minimum, double maximum)
        : YValueNumber(std::move(value), minimum, maximum, &YUnit::Log10Hertz) {}
};

// Hertz on a logarithmic scale: every octave takes the same way. The range lies above 0.
class YValueFrequency : public YValueNumber<double> {
public:
    YValueFrequency(YValueRef<double> value, double minimum, double maximum);

    double GetNormalized() const override;
    bool StepFine(int count) override;
    // A thousand notches cross the whole scale. From 20 to 20000 Hz each one multiplies the
    // frequency by about 1.007.
    double GetFineShare() const override { return 0.001; }

protected:
    double AtNormalized(double position) const override;
};

// Multiples of a step, counted from 0; only the ends of the range may lie between them.
class YValueStepDouble : public YValueNumber<double> {
public:
    // The other constructor would set steps of 0.01 and 0.1; these are ten times as large, yet
    // values still snap to 0.01.
    YValueStepDouble() : YValueStepDouble(0.0, 0.01, 0, 100) { SetSteps(0.1, 1); }
    YValueStepDouble(YValueRef<double> value, double step, double minimum, double maximum, const YUnit* unit = nullptr);

    void ReadSettingsXml(const YXMLItem& item) override;

protected:
    double Limit(double value) const override;

private:
    double step_;
};

// The step is a fraction like the value: 0.01 moves by one percent.
struct YValueStepPercents : YValueStepDouble {
    YValueStepPercents(YValueRef<double> value, double step, double minimum, double maximum)
        : YValueStepDouble(std::move(value), step, minimum, maximum, &YUnit::Percent) {}
};
