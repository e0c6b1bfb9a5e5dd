#pragma once

#include "effect/QuellformAudioEffectPlugin.h"
#include "graphs/editor/YAxisRendererList.h"
#include "graphs/editor/YEnvelopeGraph.h"

// The processing shape, from the level that comes in to the one that goes out. It shows what the processors and the
// gate do, or what the user draws instead.
class QuellformAudioEffectPlugin::ShapeEditor : public YGraphEditor {
public:
    ShapeEditor(YControl* parent, QuellformAudioEffectPlugin& effect);
    ~ShapeEditor() override;

    void Follow();  // the effect; repaints only what has changed

    bool ProcessSystemEvent(const YSystemEvent& event) override;

private:
    YTransferMode GetMode() const;
    YEnvelopeLine MakeLine(const YEnvelope& shape) const;

    QuellformAudioEffectPlugin& effect_;
    const YAxisRendererVolumedB levels_;
    YEnvelopeGraph shape_;
    YEnvelope shown_;
    YTransferMode shownMode_ = YTransferMode::Logarithmic;
    uint32_t loads_ = 0;
};
