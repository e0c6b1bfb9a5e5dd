/*
 * Implements the two controls whose scale is not plain: frequencies spaced by their logarithm, and
 * numbers that snap to multiples of a step.
 */
#include "io/YUnitValues.h"

#include <cmath>

namespace {

constexpr double kLowestFrequency = 0.00001;  // keeps the logarithm of a range that starts at 0 finite

double LogOf(double hertz) { return std::log10(std::max(hertz, kLowestFrequency)); }

}  // namespace

YValueFrequency::YValueFrequency(YValueRef<double> value, double minimum, double maximum)
    : YValueNumber(std::move(value), minimum, maximum, &YUnit::Hertz) {
    YSetUsualSteps(*this, 1, 100);
}

double YValueFrequency::GetNormalized() const {
    const double lowest = LogOf(GetMinimum());
    const double octaves = LogOf(GetMaximum()) - lowest;
    // A range without width has no scale to divide by, so it counts as position 1.
    return octaves > 0 ? std::clamp((LogOf(Get()) - lowest) / octaves, 0.0, 1.0) : 1;
}

double YValueFrequency::AtNormalized(double position) const {
    const double lowest = LogOf(GetMinimum());
    // From 20 to 20000 Hz the middle is 10 to the power of 1.301 + 3 * 0.5, about 632 Hz.
    return std::pow(10, lowest + (LogOf(GetMaximum()) - lowest) * position);
}

bool YValueFrequency::StepFine(int count) { return SetNormalized(GetNormalized() + count * GetFineShare()); }

YValueStepDouble::YValueStepDouble(YValueRef<double> value, double step, double minimum, double maximum,
                                   const YUnit* unit)
    : YValueNumber(std::move(value), minimum, maximum, unit), step_(step) {
    SetSteps(step, step * 10);
}

double YValueStepDouble::Limit(double value) const {
    // With a step of 0.25, 0.6 becomes 0.5. The range is applied last, so rounding cannot push the
    // value past an end.
    return YValueNumber::Limit(std::floor(value / step_ + 0.5) * step_);
}

void YValueStepDouble::ReadSettingsXml(const YXMLItem& item) {
    // Limit divides by the step, so zero or a negative one from the layout is ignored.
    const double step = item.GetAttributeDouble(u"step", step_);
    if (step > 0)
        step_ = step;
    YValueNumber::ReadSettingsXml(item);
    SetSteps(std::max(GetFineStep(), step_), std::max(GetCoarseStep(), step_));  // less would fall back at once
}
