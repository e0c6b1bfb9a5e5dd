/*
 * Moves changed parameters in equal steps across a block. When Start answers true, Advance follows
 * for the samples of each piece, and Finish ends the ramps. The list holds bare pointers into both
 * lists of automations, so SetParameters has to run again before one of these goes away.
 */
#include "plugin/YParameterRamps.h"

#include <cmath>

#include "plugin/YAudioPluginAutomation.h"

void YParameterRamps::SetParameters(const Automations& automations, const Automations& temporary) {
    ramps_.clear();
    for (const Automations* list : {&automations, &temporary})
        for (const auto& automation : *list)
            for (int place = 0; place < automation->GetCount(); place++)
                if (automation->IsInterpolated(place))
                    ramps_.push_back({automation.get(), place});
    isReset_ = true;
}

bool YParameterRamps::Start(int samples) {
    constexpr double kSmallestChange = 0.00001;
    bool anyMoves = false;
    for (Ramp& ramp : ramps_) {
        ramp.target = ramp.automation->GetParameter(ramp.place);
        // Without a difference to the target, nothing ramps in the first block after a reset.
        if (isReset_)
            ramp.last = ramp.target;
        ramp.moves = std::abs(ramp.target - ramp.last) > kSmallestChange;
        anyMoves |= ramp.moves;
    }
    isReset_ = false;
    // Leaves last untouched, so that small changes can add up to one that counts.
    if (!anyMoves || samples <= 1)
        return false;
    for (Ramp& ramp : ramps_) {
        if (!ramp.moves) {
            ramp.last = ramp.target;
            continue;
        }
        // From 0.2 to 0.6 in 400 samples the step is 0.001; after 100 samples current is 0.3.
        ramp.step = (ramp.target - ramp.last) / samples;
        ramp.current = ramp.last;
        ramp.automation->SetRampPosition(ramp.place, ramp.current);
    }
    return true;
}

void YParameterRamps::Advance(int samples) {
    for (Ramp& ramp : ramps_) {
        if (!ramp.moves)
            continue;
        ramp.current += samples * ramp.step;
        ramp.automation->SetRampPosition(ramp.place, ramp.current);
    }
}

void YParameterRamps::Finish() {
    for (Ramp& ramp : ramps_) {
        // Takes the exact target, not current, whose added steps gather rounding errors.
        ramp.last = ramp.target;
        if (ramp.moves)
            ramp.automation->EndRamp(ramp.place);
    }
}
