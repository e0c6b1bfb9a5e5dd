/*
 * Sets the output gain from measured loudness, for the present sound or for each bank of a
 * multiparameter. YSetAutoGain first tries what the gain compensation has measured and listens
 * only if that can't be applied. YSetBankGains has BankGains play the banks in turn, store the
 * results and put the parameters back. Measuring returns an optional list: no value ends without a
 * message, an empty list is reported as silence.
 */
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
    // A gain of 2 adds about 6.02 dB, so -3 dB becomes 3.02 dB before the clamp to the parameter's
    // range. A gain of 0 gives minus infinity, which the clamp turns into the minimum.
    const double level = record.GetValueAt(position) + 20 * std::log10(gain);
    return static_cast<float>(record.GetPositionOf(std::clamp(level, record.minimum, record.maximum)));
}

// What a multiparameter moves, while its banks play one after the other.
class BankGains {
public:
    BankGains(Plugin& plugin, YMultiParameter& multiParameter, const ParameterMainBase& outputGain)
        : plugin_(plugin), multiParameter_(multiParameter), outputGain_(outputGain) {
        // The positions are noted before a bank plays, because Play moves these parameters. GoBack
        // compares with them and restores them.
        for (const YMultiParameterParameter& target : settings_.targets)
            if (target.moves)
                moved_.push_back({target.index, plugin.GetParameter(target.index)});
    }

    int CountBanks() const { return settings_.bankCount; }
    void Play(int bank) {
        plugin_.ForgetLoudness();
        // Spreads the banks evenly from 0 to 1: four of them lie at 0, 1/3, 2/3 and 1. The
        // division needs at least two banks.
        value_.SetParameter(0, bank / (settings_.bankCount - 1.0));
    }
    void Store(const std::vector<double>& gains) {
        multiParameter_.Edit([&](YMultiParameterSettings& now) {
            for (YMultiParameterParameter& target : now.targets)
                for (size_t i = 0; i < gains.size() && target.index == gain_; i++)
                    target.banks[i] = Amplify(outputGain_.GetRecord(), target.banks[i], gains[i]);
        });
    }
    // Everything but new gains. Answers whether no bank holds what plays, so that it needs a gain of its own.
    bool GoBack(bool hasNewGains) {
        constexpr double kSmallestChange = 1e-4;
        plugin_.ForgetLoudness();
        const YLockGuard guard(plugin_.locks.state);  // no block plays the banks once more
        value_.SetParameter(0, settings_.value);
        // With the value set back, the targets should stand where the banks put them. One noted at
        // 0.5 that now stands at 0.4 had been tuned by hand. The gain is skipped, since its banks
        // may just have changed.
        const bool isTuned = std::ranges::any_of(moved_, [this](const Moved& target) {
            return target.index != gain_ &&
                   std::abs(plugin_.GetParameter(target.index) - target.position) > kSmallestChange;
        });
        // The gain stays where its new bank puts it only if there are new gains and nothing else
        // was tuned. Otherwise it returns to its noted position like the rest.
        for (const auto& [index, position] : moved_)
            if (!hasNewGains || isTuned || index != gain_)
                plugin_.MoveParameter(index, position, value_.GetFirstIndex());
        return hasNewGains && isTuned && std::ranges::count(moved_, gain_, &Moved::index) > 0;
    }

private:
    struct Moved {
        int index;
        double position;  // to which the user may have tuned it, away from the banks
    };

    Plugin& plugin_;
    YMultiParameter& multiParameter_;
    const ParameterMainBase& outputGain_;
    // This and the next two members are initialised from members declared above them, and the
    // constructor's body already reads settings_, so the order of declaration matters.
    const int gain_ = outputGain_.GetFirstIndex();
    ParameterBaseCustom& value_ = multiParameter_.GetValueParameter();
    const YMultiParameterSettings settings_ = multiParameter_.GetSettings();
    std::vector<Moved> moved_;
};

}  // namespace

void YSetAutoGain(Plugin& plugin, YControl& owner) {
    YControl& window = owner.GetTopLevel();
    if (plugin.agc) {
        // The lock ends with this block and isn't held while listening below.
        const YLockGuard guard(plugin.locks.editor);  // a project that the host loads now has to wait
        if (plugin.ApplyOutputGain(plugin.MeasureOutputGain()))
            return;
    }
    std::optional<std::vector<double>> gains;
    {
        YGainMeasuring measuring(plugin, owner, {});
        measuring.onMeasured = [&](double gain) { plugin.ApplyOutputGain(gain); };
        gains = measuring.Run();
    }
    if (gains && gains->empty())
        Refuse(YGainMeasuring::ExplainSilence(), window);
}

void YSetBankGains(Plugin& plugin, YMultiParameter& multiParameter, YControl& owner) {
    YControl& window = owner.GetTopLevel();
    const ParameterMainBase* outputGain = FindOutputGain(plugin);
    const auto isGain = [&](const YMultiParameterParameter& target) {
        return outputGain && target.index == outputGain->GetFirstIndex();
    };
    // Without an output gain isGain is false for each target, so that case ends here, too, and the
    // pointer can be dereferenced below.
    if (std::ranges::none_of(multiParameter.GetSettings().targets, isGain))
        return Refuse(YTranslate(u"The multiparameter has to control the output gain."), window);

    BankGains banks(plugin, multiParameter, *outputGain);
    std::optional<std::vector<double>> gains;
    {
        YGainMeasuring measuring(plugin, owner, {.sounds = banks.CountBanks()});
        measuring.onSound = [&](int bank) { banks.Play(bank); };
        gains = measuring.Run();
        const YLockGuard guard(plugin.locks.editor);  // a project that the host loads now has to wait
        // Checked under the lock, before anything is written. When the measuring is outdated,
        // neither the gains nor the noted positions are applied.
        if (!measuring.IsOutdated()) {
            const bool areSet = gains && !gains->empty();
            if (areSet)
                banks.Store(*gains);
            // Runs after a cancelled or silent measuring as well, to undo the moves of the banks.
            // Store has to come first, because GoBack may leave the gain where the new bank value
            // puts it.
            if (banks.GoBack(areSet))
                plugin.ApplyOutputGain(plugin.MeasureOutputGain(false));
        }
    }
    if (gains && gains->empty())
        Refuse(YGainMeasuring::ExplainSilence(), window);
}
