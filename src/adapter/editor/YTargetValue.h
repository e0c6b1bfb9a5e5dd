#pragma once

#include "io/YValueNumber.h"
#include "plugin/YAudioPlugin.h"

// A position within the range of a parameter, which is shown and typed as that parameter's own value.
class YTargetValue : public YValueNumber<double> {
public:
    // The target is a number in the host's list, and may change.
    YTargetValue(const YAudioPlugin& plugin, std::function<int()> getTarget, YValueRef<double> position)
        : YValueNumber(std::move(position), 0, 1, &YUnit::Percent), plugin_(plugin), getTarget_(std::move(getTarget)) {}

    YString ToText() const override { return GetTextForNormalized(Get()); }
    YString GetTextForNormalized(double position) const override {
        return plugin_.GetParameterValueNameFrom01(getTarget_(), position);
    }
    bool ParseText(const YString& text) override {
        const std::optional<double> position = plugin_.ParseParameterValueName(getTarget_(), text);
        return position && Set(*position);
    }
    const YCharFilter& GetCharFilter() const override { return YCharFilter::AllFilter; }

private:
    const YAudioPlugin& plugin_;
    std::function<int()> getTarget_;
};
