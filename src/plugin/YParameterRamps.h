#pragma once

#include <memory>
#include <vector>

class YAudioPluginAutomation;

// Ramps parameters that changed between two blocks to their new positions: a long block runs in pieces, and each piece
// uses the next position on the way. Audio thread, but for SetParameters.
class YParameterRamps {
public:
    using Automations = std::vector<std::unique_ptr<YAudioPluginAutomation>>;
    void SetParameters(const Automations& automations, const Automations& temporary);
    void Reset() { isReset_ = true; }  // the next block starts from the present positions; under the state lock

    bool Start(int samples);  // true when something moves in this block
    void Advance(int samples);
    void Finish();

private:
    struct Ramp {
        YAudioPluginAutomation* automation;
        int place;
        double last = 0;  // where the previous block ended
        double target = 0;
        double current = 0;
        double step = 0;  // for each sample
        bool moves = false;
    };

    std::vector<Ramp> ramps_;
    bool isReset_ = true;
};
