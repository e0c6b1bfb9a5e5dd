#pragma once

#include "controls/YWindow.h"
#include "effect/QuellformAudioEffectPlugin.h"
#include "graphs/editor/YAxisRendererList.h"
#include "graphs/editor/YEnvelopeGraph.h"

// How the envelopes of the bands approach a new level: one of the shapes that come along, or one drawn by the user.
class QuellformAudioEffectPlugin::YAdvancedSettingsWindow : public YWindow {
public:
    YAdvancedSettingsWindow(QuellformAudioEffectPlugin& effect, YControl& owner);

    void Actualise() override;  // as the effect is now

private:
    using Shape = YDynamicsProcessorFollower::Shape;

    void AddShape(YControl& panel, const YString& name, const YString& label, const YString& help,
                  YRelaxed<Shape>& shape);
    YGraphEditor& AddCurve(YLayout& row, const YString& name, const YString& caption, const YString& help,
                           YEnvelopeGraph& graph, YEnvelope& envelope);
    void UpdateProcessing();  // the host hears of it, too
    void OnShapeChanged();
    void EnableCustomEditors();

    QuellformAudioEffectPlugin& effect_;
    const YAxisRendererPercents distance_;
    const YAxisRendererPercents speed_;
    YEnvelopeGraph attack_;
    YEnvelopeGraph release_;
    std::vector<YControl*> shapes_;
    YGraphEditor* attackEditor_;
    YGraphEditor* releaseEditor_;
};
