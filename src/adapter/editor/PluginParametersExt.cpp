#include "adapter/editor/PluginParametersExt.h"

#include "plugin/ParameterBase.h"

using Panel = YAudioEffectPluginToAudioPluginAdapter::PluginParametersExt;

Panel::PluginParametersExt(YControl* parent, YString name, YAudioEffectPluginToAudioPluginAdapter& plugin)
    : YPluginParameters(parent, std::move(name)), plugin_(plugin) {
    for (const auto& automation : plugin.GetAutomationAdapters())
        if (const auto* parameter = dynamic_cast<const ParameterBase*>(automation.get()))
            automations_[parameter->GetRecordIndex()] = parameter;
}

void Panel::ShowParameter(const AutomationAdapter& automation) {
    if (const auto* parameter = dynamic_cast<const ParameterBase*>(&automation))
        UpdateParameterControl(parameter->GetRecordIndex());
}

std::vector<int> Panel::GetHeldHostParameters() const {
    std::vector<int> held;
    for (const int record : GetHeldParameters())
        if (const auto found = automations_.find(record); found != automations_.end())
            held.push_back(found->second->GetFirstIndex());
    return held;
}

void Panel::OnParameterChanged(int record) {
    if (const auto found = automations_.find(record); found != automations_.end())
        found->second->SendAllAutomation();
}
