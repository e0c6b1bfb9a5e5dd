#include "effect/editor/ShapeEditor.h"

#include "effect/editor/YGraphColors.h"
#include "io/YUnit.h"

QuellformAudioEffectPlugin::ShapeEditor::ShapeEditor(YControl* parent, QuellformAudioEffectPlugin& effect)
    : YGraphEditor(parent, u"shapeeditor"), effect_(effect), levels_(0) {
    for (YGraphAxis* axis : {&xAxis, &yAxis}) {
        axis->renderer = &levels_;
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
    shape_.ownColor = YGraphColors::kGain;
    shape_.lineWidth = 2;
    shape_.fillOpacity = 50;
    AddGraph(shape_);
    Follow();
}

QuellformAudioEffectPlugin::ShapeEditor::~ShapeEditor() { effect_.customShape.isHeld = {}; }

void QuellformAudioEffectPlugin::ShapeEditor::Follow() {
    YEnvelope now = shape_.CopyEnvelope();
    const YWindowWriter lock(*this);
    const bool isEditable = effect_.customShapeOn;
    if (now == shown_ && isEditable == shape_.isEditable)
        return;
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
