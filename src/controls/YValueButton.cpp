/*
 * Lets one field be pulled, stepped, typed into or opened as a menu, depending on its flags and
 * the modifiers. A press only starts a drag where no other action claims the click; the action
 * itself waits for the release. The cursor follows the same conditions.
 */
#include "controls/YValueButton.h"

using Kind = YSystemEvent::Kind;

namespace {

constexpr int kMostChoicesOfMenu = 19;

// Without a value, or with a step count of 0, this is false; 19 steps still count as few, 20
// don't.
bool HasFewChoices(const YValue* value) {
    return value && value->GetStepCount() > 0 && value->GetStepCount() <= kMostChoicesOfMenu;
}

}  // namespace

// The choice of a menu is made once, from the value given here; opensMenu is public and can be set
// afterwards.
YValueButton::YValueButton(YControl* parent, YString name, YHeldValue value)
    : YControlValue(parent, std::move(name), std::move(value)), opensMenu(HasFewChoices(GetValue())) {
    SetControlType(YControlType::Edit);
    options.showsHover = true;
    placing.ratio.height = 0;
    barOpacity_ = 90;
    ApplyStyleDefaultSize();
}

bool YValueButton::ProcessSystemEvent(const YSystemEvent& event) {
    const bool isStep = stepsByClick && !event.modifiers.Control();
    switch (event.kind) {
        case Kind::LeftDown:
            if (!opensMenu && !stepsByClick && !IsTypingClick(event.modifiers))
                StartDrag(Drag::Relative, event);
            return true;
        case Kind::MiddleDown:
            StartDrag(Drag::Relative, event);
            return true;
        case Kind::RightDown:
            // Control turns the step back into a reset, as it also keeps the left button from
            // stepping.
            isStep ? StepIndex(-1) : ResetToDefault();
            return true;
        case Kind::LeftUp:
            if (!ProcessDragRelease(event))
                Click(event.modifiers);
            return true;
        case Kind::MiddleUp:
            ProcessDragRelease(event);
            return true;
        case Kind::LeftDoubleClick:
            if (!allowsTyping || isStep)  // the second of two quick clicks
                return YControlValue::ProcessSystemEvent(event);
            StartDrag(Drag::Relative, event);
            EndDrag();  // so that its release is no click
            TypeIn();
            return true;
        case Kind::MouseMove:
            return ProcessPull(event) || YControlValue::ProcessSystemEvent(event);
        default:
            return ProcessWheelAndKeys(event, 1) || YControlValue::ProcessSystemEvent(event);
    }
}

// The order decides: stepping comes before the menu, and Control skips it. With opensMenu set and
// no choices, a click does nothing.
void YValueButton::Click(YModifiers modifiers) {
    if (stepsByClick && !modifiers.Control())
        StepIndex(1);
    else if (opensMenu && HasChoices())
        ShowChoiceMenu();
    else if (!opensMenu && IsTypingClick(modifiers))
        TypeIn();
}

YPointerShape YValueButton::GetCursorAt(YPoint) const {
    if (IsPressed())
        return {YStdCursor::Hollow};
    const bool isClicked = opensMenu || stepsByClick || IsTypingClick(GetKeyboardModifiers());
    return {isClicked ? YStdCursor::Link : YStdCursor::ArrowUD};
}
