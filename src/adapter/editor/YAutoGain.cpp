#include "adapter/editor/YAutoGain.h"

#include <cmath>

#include "adapter/editor/YGainMeasuring.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

namespace {

using Plugin = YAudioEffectPluginToAudioPluginAdapter;

// Unless the window has ended while the user waited.
void Refuse(const YString& reason, YControl& window) {
    if (YWindows::Get()->IsRegisteredWindow(&window))
        YMessageBoxError(YContentDataRef::FromText(reason), &window);
}

const ParameterMainBase* FindOutputGain(const Plugin& plugin) {
    for (const auto& automation : plugin.GetAutomationAdapters())
        if (const auto* parameter = dynamic_cast<const ParameterMainBase*>(automation.get()))
            if (parameter->GetRecord().isOutputGain)
                return parameter;
    return nullptr;
}

// Positions of a parameter in decibels.
float Amplify(const YParameterInfo& record, float position, double gain) {
    const double level = record.GetValueAt(position) + 20 * std::log10(gain);
    return static_cast<float>(record.GetPositionOf(std::clamp(level, record.minimum, record.maximum)));
}

}  // namespace

void YSetAutoGain(Plugin& plugin, YControl& owner) {
    YControl& window = owner.GetTopLevel();
    bool isSet = false;
    if (plugin.agc) {
        const YLockGuard guard(plugin.locks.editor);  // a project that the host loads now has to wait
        isSet = plugin.ApplyOutputGain(plugin.MeasureOutputGain());
    }
    if (!isSet) {
        YGainMeasuring measuring(plugin, owner, {});
        measuring.onMeasured = [&](double gain) { plugin.ApplyOutputGain(gain); };
        const auto gains = measuring.Run();
        isSet = !gains || !gains->empty();
    }
    if (!isSet)
        Refuse(YGainMeasuring::ExplainSilence(), window);
}

void YSetBankGains(Plugin& plugin, YMultiParameter& multiParameter, YControl& owner) {
    YControl& window = owner.GetTopLevel();
    const YMultiParameterSettings settings = multiParameter.GetSettings();
    const ParameterMainBase* outputGain = FindOutputGain(plugin);
    const auto isGain = [&](const YMultiParameterParameter& target) {
        return outputGain && target.index == outputGain->GetFirstIndex();
    };
    if (std::ranges::none_of(settings.targets, isGain))
        return Refuse(YTranslate(u"The multiparameter has to control the output gain."), window);

    ParameterBaseCustom& value = multiParameter.GetValueParameter();
    std::vector<double> positions;  // of the targets, which the user may have moved away from the banks
    for (const YMultiParameterParameter& target : settings.targets)
        positions.push_back(plugin.GetParameter(target.index));
    std::optional<std::vector<double>> gains;
    {
        YGainMeasuring measuring(plugin, owner, {.sounds = settings.bankCount});
        measuring.onSound = [&](int bank) { value.SetParameter(0, bank / (settings.bankCount - 1.0)); };
        gains = measuring.Run();
        const bool areSet = gains && !gains->empty();
        if (areSet)
            multiParameter.Edit([&](YMultiParameterSettings& now) {
                for (YMultiParameterParameter& target : now.targets)
                    for (size_t i = 0; i < gains->size() && isGain(target); i++)
                        target.banks[i] = Amplify(outputGain->GetRecord(), target.banks[i], (*gains)[i]);
            });
        if (!measuring.IsOutdated()) {
            plugin.ForgetLoudness();
            const YLockGuard guard(plugin.locks.state);  // no block plays the banks once more
            value.SetParameter(0, settings.value);
            for (size_t i = 0; i < positions.size(); i++)
                if (const YMultiParameterParameter& target = settings.targets[i];
                    target.moves && !(areSet && isGain(target)))
                    plugin.MoveParameter(target.index, positions[i], value.GetFirstIndex());
        }
    }
    if (gains && gains->empty())
        Refuse(YGainMeasuring::ExplainSilence(), window);
}
