/*
 * Changes an adapter's parameters at random and tells the plug-in object where they stand; adding
 * firstIndex_ turns a place within the adapter into an index of the whole list.
 */
#include "plugin/YAudioPluginAutomation.h"

#include <algorithm>

#include "core/YRandom.h"
#include "plugin/YAudioPlugin.h"

void YAudioPluginAutomation::Randomize(double amount) {
    for (int place = 0; place < count_; place++) {
        const double random = YRandom::Draw01();
        // With amount 0.2, position 0.9 and a draw of 0.75 this gives 1.0. From amount 1 on, the
        // old position no longer counts.
        const double near = GetParameter(place) + (2 * random - 1) * amount;
        SetParameter(place, amount < 1 ? std::clamp(near, 0.0, 1.0) : random);
    }
}

void YAudioPluginAutomation::SendAutomation(int place) const { SendAutomationValue(place, GetParameter(place)); }

void YAudioPluginAutomation::SendAutomationValue(int place, double position) const {
    plugin_.SendAutomation(firstIndex_ + place, position);
}

void YAudioPluginAutomation::SendAutomationValueWithChange(int place, double position) const {
    constexpr double kNudge = 1e-10;
    // Two differing values in a row, the true one last. Near 0 the nudge goes upwards, so that it
    // stays within the range.
    SendAutomationValue(place, position > kNudge ? position - kNudge : position + kNudge);
    SendAutomationValue(place, position);
}

void YAudioPluginAutomation::SendAllAutomation() const {
    for (int place = 0; place < count_; place++)
        SendAutomation(place);
}

void YAudioPluginAutomation::MarkChanged() {
    // Before the counter, since whoever sees that move then looks for this flag.
    changed_ = true;
    plugin_.parameterChanges.Raise();
}
