#include "adapter/editor/YGainMeasuring.h"

YGainMeasuring::YGainMeasuring(YAudioEffectPluginToAudioPluginAdapter& plugin, YControl& owner, int sounds)
    : plugin_(plugin),
      wasOn_(plugin.agc),
      sounds_(sounds),
      window_(&owner, {.text = YContentDataRef::FromText(YTranslate(u"Computing optimal output gain using AGC")),
                       .maximum = static_cast<double>(kTicks * sounds)}) {
    window_.onTick = [this] { Listen(); };
    window_.onCancel = [this] { window_.CloseWindow(0); };
    SwitchCompensation(true);
}

void YGainMeasuring::SwitchCompensation(bool on) {
    plugin_.agc = on || wasOn_;
    plugin_.InitProcessing();
}

std::optional<std::vector<double>> YGainMeasuring::Run() {
    NextSound();
    window_.ShowModal();
    if (ticks_ < kTicks * sounds_)
        return {};
    return std::move(gains_);
}

void YGainMeasuring::NextSound() {
    hasHeard_ = false;
    if (onSound)
        onSound(ticks_ / kTicks);
}

void YGainMeasuring::Listen() {
    // Silence measures exactly 1, and so may a sound that the effect doesn't change.
    hasHeard_ = hasHeard_ || plugin_.GetAGCGain() != 1;
    for (int channel = 0; channel < YLevelTap::kChannels; channel++)
        hasHeard_ = hasHeard_ || plugin_.inputLevels.Take(channel).peak > 0;
    window_.SetProgress(++ticks_);
    if (ticks_ % kTicks != 0)
        return;
    const double gain = hasHeard_ ? plugin_.GetAGCGain() : 0;
    if (gain > 0)
        gains_.push_back(gain);
    else
        gains_.clear();
    if (gain > 0 && ticks_ < kTicks * sounds_)
        return NextSound();
    ticks_ = kTicks * sounds_;
    window_.CloseWindow(1);
}
