#pragma once

#include "effect/QuellformAudioEffectPlugin.h"
#include "graphs/editor/YEnvelopeView.h"

class YPluginParameters;

// A line that the user drags: the threshold of the gate or of a processor. It shows while its group is on and the
// processing shape isn't drawn by hand. A threshold that is drawn over the frequencies moves the whole shape at each of
// them, and so every line.
class QuellformAudioEffectPlugin::YThresholdGraph : public YGraphWithRanges<YGraph> {
public:
    // Without a panel the host program shows the parameters, and hears of a change.
    YThresholdGraph(QuellformAudioEffectPlugin& effect, YPluginParameters* panel, QuellformParameter group,
                    QuellformParameter threshold);

    std::function<bool(YPoint)> isTaken;  // by a curve over it; there the line can't be pulled

    bool Follow();  // the effect; answers whether the line must be painted anew
    void EndDrag() { isDragging_ = false; }

    YGraphRanges GetRanges() const override;
    void Paint(YGraphEditor& editor, YDrawer& drawer) override;
    bool HandleMouse(YGraphEditor& editor, const YSystemEvent& event) override;
    std::optional<YStdCursor> HitTest(const YGraphEditor& editor, YPoint point) const override;

private:
    double GetThreshold() const;     // dB
    YEnvelopeView TakeView() const;  // of the drawn threshold, where the line stands
    bool IsNear(const YGraphEditor& editor, YPoint point) const;
    void DragTo(int row);

    QuellformAudioEffectPlugin& effect_;
    YPluginParameters* panel_;
    QuellformParameter group_;
    QuellformParameter threshold_;
    double shown_ = 0;
    bool isDragging_ = false;
    double distance_ = 0;  // dB, from the pointer to the threshold; a hand may have grabbed beside the line
};
