#include "effect/editor/CustomGraphEditor.h"

#include <cmath>

#include "controls/YLayoutClient.h"
#include "controls/YLayoutOccupyBorder.h"
#include "controls/YLayoutSide.h"
#include "controls/YPanel.h"
#include "controls/YStatic.h"
#include "effect/editor/QuellformEditorHelp.h"
#include "effect/editor/YGraphColors.h"
#include "graphs/editor/YStaticAxis.h"
#include "io/YUnit.h"
#include "style/YStyle.h"

namespace {

using P = QuellformParameter;

constexpr int kLevelStep = 10;  // dB

}  // namespace

QuellformAudioEffectPlugin::CustomGraphEditor::CustomGraphEditor(YControl* parent, QuellformAudioEffectPlugin& effect,
                                                                 YPluginParameters* panel)
    : YGraphEditor(parent, u"analyser"),
      effect_(effect),
      frequencies_(std::log10(YLogBandMap::kMinFrequency), std::log10(YLogBandMap::kMaxFrequency)),
      levels_(kLowestLevel, 0, kLevelStep),
      peaks_(0),
      gate_(effect, panel, P::GateGroup, P::GateThreshold),
      threshold1_(effect, panel, P::Processor1Group, P::Threshold1),
      threshold2_(effect, panel, P::Processor2Group, P::Threshold2) {
    xAxis.from = std::log10(YLogBandMap::kMinFrequency);
    xAxis.to = std::log10(YLogBandMap::kMaxFrequency);
    xAxis.text = YFormatFrequencyFromLog10;
    xAxis.renderer = &frequencies_;
    yAxis.from = kLowestLevel;
    yAxis.to = 0;
    yAxis.text = [](double dB) { return YFormatDecibels(std::pow(10, dB / 20)); };
    yAxis.renderer = &levels_;
    showsPointerValue = true;

    // The lines hear the mouse before the curves do, which take each press in the plot.
    for (YThresholdGraph* line : {&gate_, &threshold1_, &threshold2_}) {
        line->isTaken = [this](YPoint place) { return IsCurveAt(place); };
        AddGraph(*line);
    }
    // The line of processor 1 lies under the drawn threshold.
    threshold1_.isTaken = [this](YPoint place) { return threshold_.isVisible || IsCurveAt(place); };
    constexpr int kEqualizerOpacity = 40;  // the sound that exceeds a curve must be seen
    AddCurve(equalizer_, effect.equalizer, YGraphColors::kEqualizer, kEqualizerOpacity);
    AddCurve(threshold_, effect.threshold, YGraphColors::kThreshold, 0);
    threshold_.shownRanges = {xAxis.from, xAxis.to, kLowestLevel, 0};

    // What is loud is bright. Between input and output a tint is left: that is taken away.
    output_.ownColor = YGraphColors::kOutput;
    output_.look = {.areaOpacity = 35, .farOpacity = 230};
    input_.ownColor = YGraphColors::kInput;
    input_.look = {.areaOpacity = 70};
    gain_.ownColor = YGraphColors::kGain;
    gain_.look = {.lineWidth = 2, .areaOpacity = 75, .farOpacity = 10, .baseline = 1};  // hangs from 0 dB
    gain_.showsLowest = true;  // a cut may be narrower than a pixel
    gain_.isForeground = true;
    gain_.SetLevels(display_.gain);
    AddGraph(gain_);
    AddGraph(input_);
    AddGraph(output_);
    AddMeters();
    FollowCurves();
}

void QuellformAudioEffectPlugin::CustomGraphEditor::AddCurve(YEnvelopeGraph& graph, Curve& curve, YColor color,
                                                             int fillOpacity) {
    constexpr double kLineWidth = 2;
    graph.ownColor = color;
    graph.lineWidth = kLineWidth;
    graph.fillOpacity = fillOpacity;
    graph.SetEnvelope(&curve.envelope, &effect_.GetLock());
    graph.onChange.Forward(curve.onChange);
    graph.isForeground = true;
    AddGraph(graph);
}

// Whether a drawn curve is being changed, or would be by a press there.
bool QuellformAudioEffectPlugin::CustomGraphEditor::IsCurveAt(YPoint place) const {
    return std::ranges::any_of(std::array{&equalizer_, &threshold_}, [&](const YEnvelopeGraph* curve) {
        return curve->isVisible &&
               (curve->IsDragging() || curve->HitTest(*this, place).value_or(YStdCursor::Arrow) != YStdCursor::Arrow);
    });
}

// What goes out, under the plot and as wide.
void QuellformAudioEffectPlugin::CustomGraphEditor::AddMeters() {
    constexpr double kLoud = 0.9;  // red from here on
    constexpr int kGap = 2;        // between bars and scale
    auto& box = AddChild<YContainer>(u"meters");
    box.SetHelp(YTranslate(QuellformEditorHelp::kMeters));
    AddLayout<YLayoutBottom>().Add(box);
    YContentDataRef name = YContentDataRef::FromText(YTranslate(u"Output"), YTextFlags::SingleLine | YTextFlags::Right);
    name.Edit().textColor = YStdColor::Shape;
    name.Edit().textOpacity = YAxisRenderer::kTextOpacity;
    auto& label = box.AddChild<YStatic>(u"outputLabel", std::move(name));
    label.SetFont(YStdFont::Small);
    label.options.usesParentHelp = true;
    label.placing.minimalClientSize.width = kLabelWidth;
    const int space = GetStyle().GetMetric(YStdMetric::LayoutSpace);
    auto& left = box.AddLayout<YLayoutLeft>();
    left.extraSpace = -space;  // the bars begin where the plot does
    left.Add(label);
    box.AddLayout<YLayoutOccupyBorder>(0, 0, ScaleX(kMargin), 0);
    auto& column = box.AddLayout<YLayoutVertical>();
    column.extraSpace = ScaleY(kGap) - space;
    for (Meter& meter : meters_) {
        meter.bar = &box.AddChild<YBarMeter>(u"output");
        meter.bar->placing.ratio.height = 0;
        meter.bar->options.usesParentHelp = true;
        for (int i = 0; i < 2; i++)
            meter.bar->AddRange({.ownColor = YGraphColors::kOutput, .split = kLoud});
        column.Add(*meter.bar);
    }
    auto& axis = box.AddChild<YStaticAxis>(u"dBaxis", &peaks_);
    axis.options.usesParentHelp = true;
    axis.axisStyle.isOnOtherSide = true;  // the ticks touch the bars
    column.Add(axis);
}

// Buttons, the host and loaded states decide which curves are to be seen.
bool QuellformAudioEffectPlugin::CustomGraphEditor::FollowCurves() {
    bool changes = false;
    const auto show = [&](YGraph& graph, bool isVisible) {
        changes |= std::exchange(graph.isVisible, isVisible) != isVisible;
    };
    show(equalizer_, effect_.showEqualizer);
    show(threshold_, effect_.showThreshold);
    for (YThresholdGraph* line : {&gate_, &threshold1_, &threshold2_})
        changes |= line->Follow();
    return changes;
}

// Nothing of a gesture that has begun before goes into the new settings.
void QuellformAudioEffectPlugin::CustomGraphEditor::FollowLoads() {
    if (!effect_.settingsLoads.HasChanged(loads_))
        return;
    for (YEnvelopeGraph* curve : {&equalizer_, &threshold_})
        curve->EndDrag();
    for (YThresholdGraph* line : {&gate_, &threshold1_, &threshold2_})
        line->EndDrag();
    Invalidate();
}

// Without new sound, as from a host that stands still, the peaks fall by themselves.
void QuellformAudioEffectPlugin::CustomGraphEditor::FollowPeaks() {
    constexpr float kFastFall = 0.6f, kSlowFall = 0.98f;  // from one call to the next
    const auto placeOf = [](double power) {
        constexpr double kSilence = 0.001;
        const double amplitude = std::sqrt(power);
        return std::sqrt(std::max(0.0, (amplitude - kSilence) / (1 - kSilence)));
    };
    for (Meter& meter : meters_) {
        const Peak peak = effect_.GetPeak(static_cast<int>(&meter - meters_.data()));
        if (peak == meter.last) {
            meter.shown.fast *= kFastFall;
            meter.shown.slow *= kSlowFall;
        } else {
            meter.last = meter.shown = peak;
        }
        const double highest = placeOf(meter.shown.slow);
        meter.bar->SetRange(0, 0, placeOf(meter.shown.fast));
        meter.bar->SetRange(1, highest, highest);
    }
}

void QuellformAudioEffectPlugin::CustomGraphEditor::Follow() {
    if (!IsShowing())
        return;
    FollowLoads();
    FollowPeaks();
    Display display;
    effect_.CopyDisplay(display);
    const YWindowWriter lock(*this);
    const bool curvesChange = FollowCurves();
    if (display == display_ && !curvesChange)
        return;
    display_ = display;
    input_.SetLevels(display.input);
    output_.SetLevels(display.output);
    gain_.SetLevels(display.gain);
    if (curvesChange)
        Invalidate();  // with the buttons in the caption bar
    else
        InvalidateRect(GetPlot().GrownBy(ScaleY(1)));  // lines reach over its edge
}

bool QuellformAudioEffectPlugin::CustomGraphEditor::ProcessSystemEvent(const YSystemEvent& event) {
    FollowLoads();
    return YGraphEditor::ProcessSystemEvent(event);
}
