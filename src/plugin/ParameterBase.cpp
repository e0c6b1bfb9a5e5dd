#include "plugin/ParameterBase.h"

#include "plugin/YPlugin.h"

ParameterBase::ParameterBase(YAudioPlugin& plugin, YPlugin& effect, int index, const YString& group)
    : ParameterMainBase(plugin, effect.GetDescription().GetParameter(index), group,
                        effect.GetDescription().GetParameter(index).orderKey),
      effect_(effect),
      index_(index) {}

// The effect is set up anew afterwards, so it hears nothing of each single value.
void ParameterBase::Randomize(double amount) {
    GetRecord().Randomize(false, amount);
    MarkChanged();
}

void ParameterBase::OnChanged() {
    effect_.OnParameterChange(index_);
    if (GetRecord().needsUpdate)
        effect_.RequestUpdate();
}
