#pragma once

#include "plugin/YAudioPluginAutomation.h"
#include "plugin/YParameterInfo.h"

// One parameter of the host's list over one parameter record, whatever kind the record has.
class ParameterMainBase : public YAudioPluginAutomation {
public:
    ParameterMainBase(YAudioPlugin& plugin, YParameterInfo& record, const YString& group, int orderKey)
        : YAudioPluginAutomation(plugin, YJoinWithDash(record.GetFullName(), group), 1, orderKey), record_(record) {}

    YParameterInfo& GetRecord() const { return record_; }

    void SetParameter(int place, double position) override;
    double GetParameter(int) const override { return record_.GetPosition(); }
    YString GetParameterName(int) const override { return record_.name; }
    YString GetParameterValueNameFrom01(int place, double position) const override;
    std::optional<double> ParseParameterValueName(int place, const YString& text) const override;
    Type GetParameterType(int) const override;
    double GetParameterDefaultValue(int) const override { return record_.GetPositionOf(record_.defaultValue); }
    bool IsInterpolated(int) const override { return record_.interpolated; }
    void SetRampPosition(int place, double position) override;
    void EndRamp(int) override { record_.isRamping = false; }

private:
    virtual void OnChanged() = 0;  // on the thread that changed the value

    YParameterInfo& record_;
};
