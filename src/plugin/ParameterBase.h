#pragma once

#include "plugin/ParameterMainBase.h"

class YPlugin;

// A parameter of the effect. A change reaches the effect at once; what it has to compute anew waits until the next
// block.
class ParameterBase : public ParameterMainBase {
public:
    // The index counts the effect's own records, also those without a place in the host's list.
    ParameterBase(YAudioPlugin& plugin, YPlugin& effect, int index, const YString& group);

    int GetRecordIndex() const { return index_; }
    void Randomize(double amount) override;

private:
    void OnChanged() override;

    YPlugin& effect_;
    int index_;
};
