#pragma once

#include "core/YLock.h"
#include "graphs/YStepArray.h"
#include "graphs/editor/YBarGraph.h"

// The steps of a sequence as bars, or with shapes as the curve that they make. Whoever shares the steps shares their
// lock, too.
class YStepSequencerGraphBase : public YBarGraph {
public:
    YStepSequencerGraphBase(YStepArray& steps, bool hasShapes, YLock* dataLock)
        : steps_(steps), hasShapes_(hasShapes), dataLock_(dataLock) {}

    YStepArray CopySteps() const;
    void Edit(const std::function<void(YStepArray&)>& change) const;  // under the lock; tells nobody
    bool HasShapes() const { return hasShapes_; }

    int shape = -1;  // for each step that the mouse sets; -1: the step keeps its own

    YGraphRanges GetRanges() const override { return {0, 1, -1, 1}; }
    void Paint(YGraphEditor& editor, YDrawer& drawer) override;

protected:
    std::vector<float> GetValues() const override;
    void SetValue(int index, float value) override;
    double GetBaseline() const override { return CopySteps().risesFromLowest ? -1 : 0; }

private:
    YStepArray& steps_;
    bool hasShapes_;
    YLock* dataLock_;
};
