#include "plugin/ParameterModulator.h"

#include <algorithm>
#include <cmath>

#include "core/YStringFormatRef.h"
#include "plugin/YPlugin.h"

namespace {

// Where a value lies in the range of its setting, and back.
double ToPosition(const YModulatorSetting& setting, double value) {
    const double share = std::clamp((value - setting.minimum) / (setting.maximum - setting.minimum), 0.0, 1.0);
    return setting.isFine ? std::sqrt(std::sqrt(share)) : share;
}

double ToValue(const YModulatorSetting& setting, double position) {
    const double share = setting.isFine ? std::pow(position, 4) : position;
    return setting.minimum + share * (setting.maximum - setting.minimum);
}

}  // namespace

// Hosts repeat positions in every block; only a change is worth a new cycle.
void ParameterModulator::SetParameter(int place, double position) {
    if (GetParameter(place) == position)
        return;
    SetValue(place, ToValue(GetSetting(place), position));
    RequestUpdate();
}

void ParameterModulator::RequestUpdate() {
    effect_.RequestUpdate();
    MarkChanged();
}

double ParameterModulator::GetParameter(int place) const { return ToPosition(GetSetting(place), GetValue(place)); }

YString ParameterModulator::GetParameterName(int place) const {
    return YFormat(YString::FromConstant(GetSetting(place).name), GetNumber(place));
}

YString ParameterModulator::GetParameterValueNameFrom01(int place, double position) const {
    const YModulatorSetting& setting = GetSetting(place);
    return setting.unit->show(ToValue(setting, position));
}

std::optional<double> ParameterModulator::ParseParameterValueName(int place, const YString& text) const {
    const YModulatorSetting& setting = GetSetting(place);
    const std::optional<double> value = setting.unit->read(text);
    return value && std::isfinite(*value) ? std::optional(ToPosition(setting, *value)) : std::nullopt;
}
