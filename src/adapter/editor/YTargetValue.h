#pragma once

#include "io/YValueNumber.h"
#include "plugin/YAudioPlugin.h"

// A position within the range of a parameter, which is shown and typed as that parameter's own value.
class YTargetValue : public YValueNumber<double> {
public:
    // The target is a number in the host's list, and may change. So may the default.
    YTargetValue(const YAudioPlugin& plugin, std::function<int()> getTarget, YValueRef<double> position,
                 std::function<double()> getDefault)
        : YValueNumber(std::move(position), 0, 1, &YUnit::Percent),
          plugin_(plugin),
          getTarget_(std::move(getTarget)),
          getDefault_(std::move(getDefault)) {}

    YString ToText() const override { return GetTextForNormalized(Get()); }
    YString GetTextForNormalized(double position) const override {
        return plugin_.GetParameterValueNameFrom01(getTarget_(), position);
    }
    bool ParseText(const YString& text) override {
        const std::optional<double> position = plugin_.ParseParameterValueName(getTarget_(), text);
        return position && Set(*position);
    }
    const YCharFilter& GetCharFilter() const override { return YCharFilter::AllFilter; }
    bool ResetToDefault() override { return Set(getDefault_()); }

private:
    const YAudioPlugin& plugin_;
    std::function<int()> getTarget_;
    std::function<double()> getDefault_;
};
