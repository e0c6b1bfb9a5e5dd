#include "adapter/editor/YGainMeasuring.h"

YGainMeasuring::YGainMeasuring(YAudioEffectPluginToAudioPluginAdapter& plugin, YControl& owner, const Request& request)
    : plugin_(plugin),
      ticksForEach_(kTicksPerSecond * request.secondsForEach),
      ticksForAll_(ticksForEach_ * request.sounds),
      window_(&owner, {.text = YContentDataRef::FromText(YTranslate(request.text)),
                       .maximum = static_cast<double>(ticksForAll_)}) {
    window_.onTick = [this] { Listen(); };
    window_.onCancel = [this] { Stop(); };
    Switch(true);
}

void YGainMeasuring::Switch(bool on) {
    plugin_.measuresGain = on;
    plugin_.InitProcessing();
}

std::optional<std::vector<double>> YGainMeasuring::Run() {
    NextSound();
    window_.ShowModal();
    if (isOutdated_ || ticks_ < ticksForAll_)
        return {};
    return std::move(gains_);
}

bool YGainMeasuring::IsOutdated() {
    isOutdated_ |= onSound && plugin_.stateLoads.HasChanged(stateLoads_);
    return isOutdated_;
}

YString YGainMeasuring::ExplainSilence() { return YTranslate(u"You have to start playback first."); }

void YGainMeasuring::NextSound() {
    if (onSound)
        onSound(ticks_ / ticksForEach_);
    stateLoads_ = plugin_.stateLoads.Get();  // by this sound
    window_.SetStatisticsText({});
}

// Answers nothing while it waits for music, a second each time. It doesn't wait forever: a very soft recording is no
// louder than a pause.
std::optional<double> YGainMeasuring::Measure() {
    constexpr int kLongestWait = 12, kStepInSilence = 3;  // where most likely nothing plays at all
    double gain = plugin_.MeasureOutputGain();
    const bool isPause = gain == 0;
    const bool wasPause = std::exchange(wasPause_, isPause);  // one syllable says little of the next ones
    if (!isPause && !wasPause) {
        waited_ = 0;
        return gain;
    }
    if (isPause)
        gain = plugin_.MeasureOutputGain(false);
    if (waited_ >= kLongestWait)
        return gain;
    waited_ += gain > 0 ? 1 : kStepInSilence;
    ticks_ -= kTicksPerSecond;
    return {};
}

void YGainMeasuring::Listen() {
    window_.SetProgress(++ticks_);
    const YLockGuard guard(plugin_.locks.editor);  // a project that the host loads now has to wait
    if (IsOutdated())
        return Stop();
    if (ticks_ % ticksForEach_ != 0)
        return;
    const std::optional<double> gain = Measure();
    if (!gain)
        return window_.SetStatisticsText(YTranslate(u"Waiting for louder music"));
    if (gain > 0)
        gains_.push_back(*gain);
    else
        gains_.clear();
    if (gain > 0 && onMeasured)
        onMeasured(*gain);
    if (gain > 0 && ticks_ < ticksForAll_)
        return NextSound();
    stateLoads_ = plugin_.stateLoads.Get();  // by the last gain
    ticks_ = ticksForAll_;
    window_.CloseWindow(1);
}
