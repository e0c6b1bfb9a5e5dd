/*
 * Draws how a level passes through the dynamics, with the square root of the level on both axes.
 * The constructor ties the graph to the effect's envelope and gives it MakeLine, which turns an
 * envelope into a function that computes the line for the columns asked for. What the user draws
 * is reported through the envelope's own change event. Changes from elsewhere are noticed by
 * Follow, which compares the effect with what was shown last and so has to be called again and
 * again.
 */
#include "effect/editor/ShapeEditor.h"

#include <cmath>

#include "effect/YTransferCurve.h"
#include "effect/editor/YGraphColors.h"
#include "io/YUnit.h"

QuellformAudioEffectPlugin::ShapeEditor::ShapeEditor(YControl* parent, QuellformAudioEffectPlugin& effect)
    : YGraphEditor(parent, u"shapeeditor"), effect_(effect), levels_(0) {
    for (YGraphAxis* axis : {&xAxis, &yAxis}) {
        axis->renderer = &levels_;
        // A position is a root, so it is squared before it becomes text: 0.5 is shown as the
        // decibels of 0.25.
        axis->text = [](double value) { return YFormatDecibels(value * value); };
    }
    pointText = [](YPointF point) {
        return YFormat(YTranslate(u"In : {0}\nOut : {1}"), YFormatDecibels(point.x * point.x),
                       YFormatDecibels(point.y * point.y));
    };
    showsPointerValue = true;

    shape_.SetEnvelope(&effect.customShape.envelope, &effect.GetLock());
    shape_.onChange.Forward(effect.customShape.onChange);
    effect.customShape.isHeld = [this] {
        return IsPressed(native::Button::Left) || IsPressed(native::Button::Middle) || IsPressed(native::Button::Right);
    };
    shape_.makeLine = [this](const YEnvelope& shape) { return MakeLine(shape); };
    shape_.ownColor = YGraphColors::kGain;
    shape_.lineWidth = 2;
    shape_.fillOpacity = 50;
    AddGraph(shape_);
    Follow();
}

// `isHeld` captures this editor, and the effect may live longer, so the function must be cleared
// here.
QuellformAudioEffectPlugin::ShapeEditor::~ShapeEditor() { effect_.customShape.isHeld = {}; }

YTransferMode QuellformAudioEffectPlugin::ShapeEditor::GetMode() const {
    return static_cast<YTransferMode>(static_cast<int>(effect_.GetParameter(QuellformParameter::ShapeMode).value));
}

// The way on which the sound goes: from point to point on the scale of the mode.
YEnvelopeLine QuellformAudioEffectPlugin::ShapeEditor::MakeLine(const YEnvelope& shape) const {
    YEnvelope curve;
    YEnvelopeComputer computer;
    YBuildDrawnTransferCurve(shape, GetMode(), computer, curve);
    YTransferGain transfer;
    transfer.Build(curve, GetMode());
    // The function owns its transfer and a buffer that it reuses between calls. The mode is fixed
    // when it is made; another mode needs a new line.
    return [transfer, levels = std::vector<float>()](std::span<float> values, double x, double step) mutable {
        constexpr float kQuietest = 1e-9f;  // a gain is a share of the level
        levels.resize(values.size());
        for (size_t i = 0; i < levels.size(); i++) {
            const double root = std::max(x + static_cast<double>(i) * step, 0.0);
            // The output is computed as gain times level. At level 0 that product could not show a
            // curve that starts above silence, so the level is kept slightly above it.
            levels[i] = std::max(static_cast<float>(root * root), kQuietest);
        }
        transfer.Compute(values, levels);
        // Back from a gain to a position: at 0.5 the level is 0.25, and with a gain of 0.5 the
        // output is 0.125, drawn at about 0.354.
        for (size_t i = 0; i < levels.size(); i++)
            values[i] = std::sqrt(double{values[i]} * levels[i]);
    };
}

void QuellformAudioEffectPlugin::ShapeEditor::Follow() {
    YEnvelope now = shape_.CopyEnvelope();
    const YWindowWriter lock(*this);
    const bool isEditable = effect_.customShapeOn;
    const YTransferMode mode = GetMode();
    if (now == shown_ && isEditable == shape_.isEditable && mode == shownMode_)
        return;
    shownMode_ = mode;
    shown_ = std::move(now);
    shape_.isEditable = isEditable;
    Invalidate();  // with the pencil in the caption bar
}

// Nothing of a gesture that has begun before goes into settings that were loaded meanwhile.
bool QuellformAudioEffectPlugin::ShapeEditor::ProcessSystemEvent(const YSystemEvent& event) {
    if (effect_.settingsLoads.HasChanged(loads_))
        shape_.EndDrag();
    return YGraphEditor::ProcessSystemEvent(event);
}
