/*
 * Turns rising host parameters, controller moves and notes into a signed count of preset steps. A
 * thread collects the count and has the presets loaded, on the GUI thread while events are pumped
 * there and otherwise by itself. Offline, requests don't wake that thread, and StepNow loads on
 * its caller's thread instead. AddParameters has to run first, because it starts the thread; Stop
 * ends it.
 */
#include "adapter/YPresetStepper.h"

#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"

namespace {

constexpr double kLow = 1 / 3.0;
constexpr double kHigh = 2 / 3.0;

}  // namespace

void YPresetStepper::AddParameters() {
    constexpr int kOrderKey = 73;
    previous_.record.SetFloat(u"Preset trigger - previous", {}, {}, 0, 1, 0, YUnit::Percent);
    next_.record.SetFloat(u"Preset trigger - next", {}, {}, 0, 1, 0, YUnit::Percent);
    for (Trigger* trigger : {&previous_, &next_}) {
        // A random value in the highest third would count as a press.
        trigger->record.randomisable = false;
        plugin_.AddParameter(trigger->record, {}, kOrderKey);
    }
    // The handler holds the shared struct and not this object, so an event that arrives after Stop
    // finds a null stepper. The lock stays held during the load, which makes Stop wait for it.
    onSteps_.AddHandler(&onSteps_, [loading = loading_](const YOnItemParams<int>& params) {
        const YLockGuard guard(loading->lock);
        if (loading->stepper)
            loading->stepper->LoadPreset(params.item);
    });
    // Last, when the handler for the thread's posts is in place.
    Start();
}

void YPresetStepper::Stop() {
    // The thread ends first, so that it posts nothing new while the pointer is cleared.
    YThread::Stop();
    const YLockGuard guard(loading_->lock);
    loading_->stepper = nullptr;
}

void YPresetStepper::Serialize(YXMLArchive& archive) {
    YXMLArchive item(archive.GetItem().GetOrAddSubItem(u"PreviousNextPresetController"),
                     archive.IsSaving() ? YXMLArchive::Mode::Save : YXMLArchive::Mode::Load);
    item.Value(u"Enabled", enabled, false);
    item.Value(u"Controller", source, 0);
    item.Value(u"Channel", channel, 0);
}

void YPresetStepper::ForgetTriggers() {
    // A parameter that is already high has to fall below 2/3 before it can trigger again.
    for (Trigger* trigger : {&previous_, &next_})
        trigger->wasOn = trigger->record.value >= kHigh;
}

void YPresetStepper::BeforeProcess() {
    const auto hasRisen = [](Trigger& trigger) {
        const bool wasOn = trigger.wasOn;
        trigger.wasOn = trigger.record.value >= kHigh;
        return trigger.wasOn && !wasOn;
    };
    if (hasRisen(previous_))
        RequestStep(-1);
    if (hasRisen(next_))
        RequestStep(1);
}

void YPresetStepper::ProcessController(int playedChannel, int playedSource, double value) {
    if (!Hears(playedChannel) || playedSource != source)
        return;
    const std::pair<int, int> controller(channel, source);
    // The value belongs to the set channel and source. When either has changed, the last value
    // counts as 0.
    const double last = std::exchange(lastController_, controller) == controller ? lastValue_ : 0;
    lastValue_ = value;
    if (isLearning)
        return;
    // From 0.5 to 0.2 steps back and from 0.5 to 0.9 steps on. A leap from 1 to 0 does nothing, as
    // it doesn't start in the middle third.
    if (last >= kLow && last < kHigh && value < kLow)
        RequestStep(-1);
    else if (last < kHigh && value >= kHigh)
        RequestStep(1);
}

void YPresetStepper::Learn(int playedChannel, int playedSource) {
    channel = playedChannel;
    source = playedSource;
}

void YPresetStepper::ProcessNote(const YMIDINoteEvent& event) {
    if (Hears(event.channel) && !isLearning &&
        (source == YMIDIControllers::kVelocity || (source == YMIDIControllers::kVelocityOn && event.isOn)))
        RequestStep(1);
}

// A bounce runs faster than any other thread would follow, and may keep the GUI thread busy.
void YPresetStepper::StepNow() {
    // The guard ends with this statement, before the load. Without it the triggers wait for the
    // next call, but steps already asked for still load.
    if (const YPlayGuard guard(plugin_.locks); guard)
        BeforeProcess();
    if (const int steps = steps_.exchange(0))
        LoadPreset(steps);
}

void YPresetStepper::RequestStep(int step) {
    steps_ += step;
    if (!plugin_.isOffline)
        Wake();
}

// Hosts want to hear of changed parameters on the GUI thread, so presets load there if anybody is at work.
int YPresetStepper::Run() {
    while (WaitForWake()) {
        // Takes all steps at once: two on and one back load one preset, and one each way cancel
        // out.
        const int steps = steps_.exchange(0);
        if (steps == 0)
            continue;
        YOnItemParams<int> params;
        params.item = steps;
        if (YGlobalEventProcessor().IsPumped())
            onSteps_.Post(YGlobalEventProcessor(), params);
        else
            LoadPreset(steps);
    }
    return 0;
}

void YPresetStepper::LoadPreset(int steps) {
    YGuard("YPresetStepper::LoadPreset", [&] { plugin_.presetManager.LoadPresetRelative(steps); });
}
