#pragma once

#include "graphs/editor/YAxisRendererList.h"
#include "graphs/editor/YEnvelopeGraph.h"
#include "presets/YPresetManagerT.h"

// A curve with percent axes, for other windows. Changes are told by onNotify.
class YEnvelopeEditorControl : public YControl {
public:
    // Without a curve it is disabled and empty.
    YEnvelopeEditorControl(YControl* parent, YString name, YEnvelope* envelope, YLock* dataLock = nullptr);

    YEnvelopeGraph& GetGraph() { return graph_; }
    void SetEnvelope(YEnvelope* envelope, YLock* dataLock = nullptr);
    // For the presets of curves, in the caption bar of this control or of one around it.
    void AddPresetButtons(YControl& captioned);

private:
    YEnvelopeGraph graph_;
    std::unique_ptr<YAxisRendererPercents> xAxis_;
    std::unique_ptr<YAxisRendererPercents> yAxis_;
    YGraphEditor& editor_;
    YPresetManagerT<YEnvelopeGraph> presetManager_{graph_, u"yenvelope"};
};
