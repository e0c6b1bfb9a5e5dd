#pragma once

#include "effect/editor/GraphType.h"
#include "effect/editor/YThresholdGraph.h"
#include "graphs/editor/YAxisRendererList.h"
#include "graphs/editor/YBarMeter.h"
#include "graphs/editor/YEnvelopeGraph.h"
#include "graphs/editor/YFunctionGraphT.h"

// The analyser: what comes in and goes out at each frequency, what the processing does to it, and the curves and
// thresholds that decide it, to be dragged right there. It follows the sound with the editor's timer.
class QuellformAudioEffectPlugin::CustomGraphEditor : public YGraphEditor {
public:
    CustomGraphEditor(YControl* parent, QuellformAudioEffectPlugin& effect, YPluginParameters* panel);

    void Follow();  // shows the sound as it is now; repaints only what has changed

    bool ProcessSystemEvent(const YSystemEvent& event) override;

private:
    using Spectrum = YFunctionGraphT<GraphType>;
    struct Meter {
        YBarMeter* bar = nullptr;
        Peak last;  // that the effect told
        Peak shown;
    };

    void AddCurve(YEnvelopeGraph& graph, Curve& curve, YColor color, int fillOpacity);
    bool IsCurveAt(YPoint place) const;
    void AddMeters();
    bool FollowCurves();
    void FollowLoads();
    void FollowPeaks();

    QuellformAudioEffectPlugin& effect_;
    const YAxisRendererFrequencyLog frequencies_;
    const YAxisRendererVolumedBValues levels_;
    const YAxisRendererVolumedB peaks_;
    std::array<Meter, 2> meters_;
    Display display_;
    uint32_t loads_ = 0;

    // The first graph is the uppermost.
    YThresholdGraph gate_;
    YThresholdGraph threshold1_;
    YThresholdGraph threshold2_;
    YEnvelopeGraph equalizer_;
    YEnvelopeGraph threshold_;
    Spectrum gain_;
    Spectrum input_;
    Spectrum output_;
};
