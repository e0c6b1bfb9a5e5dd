#include "plugin/ParameterMainBase.h"

void ParameterMainBase::SetParameter(int, double position) {
    record_.SetValue(record_.GetValueAt(position));
    MarkChanged();
    OnChanged();
}

YString ParameterMainBase::GetParameterValueNameFrom01(int, double position) const {
    return record_.GetTextOf(record_.GetValueAt(position));
}

std::optional<double> ParameterMainBase::ParseParameterValueName(int, const YString& text) const {
    const std::optional<double> value = record_.ParseText(text);
    return value ? std::optional(record_.GetPositionOf(*value)) : std::nullopt;
}

YAudioPluginAutomation::Type ParameterMainBase::GetParameterType(int) const {
    switch (record_.kind) {
        case YParameterInfo::Kind::Integer:
            return Type::Integer;
        case YParameterInfo::Kind::Choice:
            return Type::Choice;
        case YParameterInfo::Kind::Switch:
        case YParameterInfo::Kind::Group:
            return Type::Switch;
        default:
            return Type::Real;
    }
}

void ParameterMainBase::SetRampPosition(int, double position) {
    record_.pendingValue = record_.GetValueAt(position);
    record_.isRamping = true;
}
