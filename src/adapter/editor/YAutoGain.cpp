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
    constexpr double kSmallestChange = 1e-4;
    YControl& window = owner.GetTopLevel();
    const YMultiParameterSettings settings = multiParameter.GetSettings();
    const ParameterMainBase* outputGain = FindOutputGain(plugin);
    const int gain = outputGain ? outputGain->GetFirstIndex() : -1;
    if (std::ranges::find(settings.targets, gain, &YMultiParameterParameter::index) == settings.targets.end())
        return Refuse(YTranslate(u"The multiparameter has to control the output gain."), window);

    ParameterBaseCustom& value = multiParameter.GetValueParameter();
    struct Moved {
        int index;
        double position;
    };
    std::vector<Moved> moved;  // which the user may have tuned away from the banks
    for (const YMultiParameterParameter& target : settings.targets)
        if (target.moves)
            moved.push_back({target.index, plugin.GetParameter(target.index)});
    // Answers whether no bank holds what plays, so that the output gain needs one of its own.
    const auto goBack = [&](bool areSet) {
        plugin.ForgetLoudness();
        const YLockGuard guard(plugin.locks.state);  // no block plays the banks once more
        value.SetParameter(0, settings.value);
        const bool isTuned = std::ranges::any_of(moved, [&](const Moved& target) {
            return target.index != gain &&
                   std::abs(plugin.GetParameter(target.index) - target.position) > kSmallestChange;
        });
        for (const auto& [index, position] : moved)
            if (!areSet || isTuned || index != gain)
                plugin.MoveParameter(index, position, value.GetFirstIndex());
        return areSet && isTuned && std::ranges::count(moved, gain, &Moved::index) > 0;
    };
    std::optional<std::vector<double>> gains;
    const auto amplify = [&](YMultiParameterSettings& now) {
        for (YMultiParameterParameter& target : now.targets)
            for (size_t i = 0; i < gains->size() && target.index == gain; i++)
                target.banks[i] = Amplify(outputGain->GetRecord(), target.banks[i], (*gains)[i]);
    };
    {
        YGainMeasuring measuring(plugin, owner, {.sounds = settings.bankCount});
        measuring.onSound = [&](int bank) {
            plugin.ForgetLoudness();
            value.SetParameter(0, bank / (settings.bankCount - 1.0));
        };
        gains = measuring.Run();
        const YLockGuard guard(plugin.locks.editor);  // a project that the host loads now has to wait
        if (!measuring.IsOutdated()) {
            const bool areSet = gains && !gains->empty();
            if (areSet)
                multiParameter.Edit(amplify);
            if (goBack(areSet))
                plugin.ApplyOutputGain(plugin.MeasureOutputGain(Plugin::kSilence));
        }
    }
    if (gains && gains->empty())
        Refuse(YGainMeasuring::ExplainSilence(), window);
}
