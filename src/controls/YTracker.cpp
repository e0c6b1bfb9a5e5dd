/*
 * Turns mouse, wheel and keys into changes of one value or of the two ends of a range. A press
 * starts an absolute or a relative drag, moves feed it, and the release ends it. A release that
 * ended no drag may open typing instead. The style decides where the value button lies and which
 * value belongs to a pointer position.
 */
#include "controls/YTracker.h"

#include "style/YStyle.h"

using Kind = YSystemEvent::Kind;

YTracker::YTracker(YControl* parent, YString name, YHeldValue value, YHeldValue maximum)
    : YControlValue(parent, std::move(name), std::move(value), std::move(maximum)) {
    SetControlType(YControlType::Tracker);
    options.showsHover = true;
    placing.ratio.height = 0;
    ApplyStyleDefaultSize();
}

YControlLook YTracker::GetLook() const {
    YControlLook look = YControlValue::GetLook();
    look.hasValueButton = showsValueButton_ && !GetMaximum();  // two values are too long for it
    return look;
}

// Shift makes the whole control a typing place; without it only the style's value button is one.
bool YTracker::IsTypingPlace(YPoint point, YModifiers modifiers) const {
    return allowsTyping && (modifiers.Shift() || GetStyle().GetTrackerValueButtonRect(*this).Contains(point));
}

double YTracker::GetPositionAt(const YSystemEvent& event) const {
    return GetStyle().GetTrackerValueAt(*this, PointOf(event).x);
}

void YTracker::StartDragAt(const YSystemEvent& press, End end) {
    // StartDrag may leave no drag running, hence the check. When one runs, the value jumps to the
    // pointer at the press, before any move.
    StartDrag(Drag::Absolute, press, end);
    if (IsDragging(Drag::Absolute))
        TrackAbsoluteDrag(GetPositionAt(press));
}

bool YTracker::ProcessSystemEvent(const YSystemEvent& event) {
    // Alt picks the upper end for relative moves, wheel and keys; an absolute drag gets its end
    // from the button at the press.
    const End end = event.modifiers.Alt() ? End::Upper : End::Lower;
    const bool isTyping = IsTypingPlace(PointOf(event), event.modifiers);
    switch (event.kind) {
        case Kind::LeftDown:
        case Kind::LeftDoubleClick:
            if (event.modifiers.Control())
                StartDrag(Drag::Relative, event);
            else if (!isTyping)
                StartDragAt(event, End::Lower);
            return true;
        case Kind::RightDown:
            if (event.modifiers.Control())
                StartDrag(Drag::Relative, event);
            else if (!isTyping && GetMaximum())
                StartDragAt(event, End::Upper);
            else if (!isTyping)
                ResetToDefault();
            return true;
        case Kind::MiddleDown:
            StartDrag(Drag::Relative, event);
            return true;
        case Kind::LeftUp:
        case Kind::RightUp:
        case Kind::MiddleUp:
            // A plain press at a typing place started no drag, so its release gets here and opens
            // typing. The right button types the upper end, and only when there is a maximum.
            if (!ProcessDragRelease(event) && isTyping && event.kind != Kind::MiddleUp)
                if (event.kind == Kind::LeftUp || GetMaximum())
                    TypeIn(event.kind == Kind::LeftUp ? End::Lower : End::Upper);
            return true;
        case Kind::MouseMove:
            if (IsDragging(Drag::Relative))
                TrackRelativeDrag(event, 1, end);
            else if (IsDragging(Drag::Absolute))
                TrackAbsoluteDrag(GetPositionAt(event));
            return IsPressed() || YControlValue::ProcessSystemEvent(event);
        default:
            return ProcessWheelAndKeys(event, 4, end) || YControlValue::ProcessSystemEvent(event);
    }
}

YPointerShape YTracker::GetCursorAt(YPoint point) const {
    if (IsDragging(Drag::Relative))
        return {YStdCursor::Hollow};
    if (IsDragging(Drag::Absolute))
        return {YStdCursor::Arrow};
    return IsTypingPlace(point, GetKeyboardModifiers()) ? YPointerShape{YStdCursor::Link}
                                                        : YControlValue::GetCursorAt(point);
}
