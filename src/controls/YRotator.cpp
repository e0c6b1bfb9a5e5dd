/*
 * Turns mouse, wheel and key events into changes of a value. A left press starts a relative drag
 * unless it falls on a typing place, moves feed the drag, and the release either ends it or opens
 * typing. A right press resets the value to its default.
 */
#include "controls/YRotator.h"

using Kind = YSystemEvent::Kind;

YRotator::YRotator(YControl* parent, YString name, YHeldValue value)
    : YControlValue(parent, std::move(name), std::move(value)) {
    SetControlType(YControlType::Rotator);
    options.showsHover = true;
    placing.ratio = {0, 0};
    ApplyStyleDefaultSize();
}

bool YRotator::ProcessSystemEvent(const YSystemEvent& event) {
    switch (event.kind) {
        case Kind::LeftDown:
        case Kind::LeftDoubleClick:
            // No drag starts on a typing place, so that the release can open typing there.
            if (!IsTypingPlace(PointOf(event), event.modifiers))
                StartDrag(Drag::Relative, event);
            return true;
        case Kind::RightDown:
            ResetToDefault();
            return true;
        case Kind::LeftUp:
            // The drag is asked first, so a release that ends one never opens typing, even over a
            // typing place.
            if (!ProcessDragRelease(event) && IsTypingPlace(PointOf(event), event.modifiers))
                TypeIn();
            return true;
        case Kind::MouseMove:
            return ProcessPull(event) || YControlValue::ProcessSystemEvent(event);
        default:
            return ProcessWheelAndKeys(event, 1) || YControlValue::ProcessSystemEvent(event);
    }
}

YPointerShape YRotator::GetCursorAt(YPoint point) const {
    if (IsPressed())
        return {YStdCursor::Hollow};
    return {IsTypingPlace(point, GetKeyboardModifiers()) ? YStdCursor::Link : YStdCursor::ArrowUD};
}
