/*
 * Links the parameter panel with the host in both directions. The constructor sorts the plug-in's
 * automation adapters into parameters, found by record index, and envelopes, kept in a list. A
 * change in the panel is looked up by its record and sent out as automation, while a change by the
 * host is turned back into a record to update its control.
 */
#include "adapter/editor/PluginParametersExt.h"

#include <algorithm>

#include "plugin/ParameterBase.h"
#include "plugin/ParameterEnvelope.h"

using Panel = YAudioEffectPluginToAudioPluginAdapter::PluginParametersExt;

Panel::PluginParametersExt(YControl* parent, YString name, YAudioEffectPluginToAudioPluginAdapter& plugin)
    : YPluginParameters(parent, std::move(name)) {
    for (const auto& automation : plugin.GetAutomationAdapters())
        if (const auto* parameter = dynamic_cast<const ParameterBase*>(automation.get()))
            automations_[parameter->GetRecordIndex()] = parameter;
        else if (auto* curve = dynamic_cast<ParameterEnvelope*>(automation.get()))
            curves_.push_back(curve);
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
    // Envelopes have no entry by record, so each one names its held parameters itself, already in
    // the host's count.
    for (ParameterEnvelope* curve : curves_)
        std::ranges::copy(curve->GetHeldParameters(), std::back_inserter(held));
    return held;
}

void Panel::OnParameterChanged(int record) {
    if (const auto found = automations_.find(record); found != automations_.end())
        found->second->SendAllAutomation();
}
