#include <algorithm>
#include <cmath>

#include "controls/YControlValue.h"
#include "platform/window/Keys.h"

// How hands move a value: drags, the wheel and keys.

using Kind = YSystemEvent::Kind;

bool YControlValue::ProcessSystemEvent(const YSystemEvent& event) {
    if (event.kind == Kind::MouseLeave || event.kind == Kind::Hidden)  // no release will come any more
        drag_.reset();
    return YControlContent::ProcessSystemEvent(event);
}

// One button drags at a time. When it comes down twice, its release was lost.
void YControlValue::StartDrag(Drag kind, const YSystemEvent& press, End end) {
    const YWindowWriter lock(*this);
    if (!value_ || (IsPressed() && drag_->button != press.GetButton()))
        return;
    drag_ = {.kind = kind,
             .button = press.GetButton(),
             .anchor = PointOf(press),
             .end = end,
             .lower = value_->GetNormalized(),
             .upper = maximum_ ? maximum_->GetNormalized() : 0};
}

bool YControlValue::IsPressed() const {
    const YWindowReader lock(*this);
    return drag_ && !drag_->isOver;
}

void YControlValue::EndDrag() {
    const YWindowWriter lock(*this);
    if (drag_)
        drag_->isOver = true;
}

YControlValue::End YControlValue::GetDraggedEnd(End asPressed) const {
    return (asPressed == End::Upper) != drag_->isCrossed ? End::Upper : End::Lower;
}

void YControlValue::TrackRelativeDrag(const YSystemEvent& move, int stepsOfPixel, End end) {
    const YPoint point = PointOf(move), anchor = drag_->anchor;
    if (point == anchor)
        return;
    drag_->pulled += anchor.y - point.y;
    if (std::abs(drag_->pulled) > 1)  // else a hand has trembled
        PreventDoubleClick();
    const int steps = (anchor.y - point.y) * stepsOfPixel;
    const bool isBack = SetPointerPosition(anchor);
    const YWindowWriter lock(*this);
    if (!IsPressed())  // another thread has just replaced the value
        return;
    if (isBack) {
        drag_->beyond = 0;
        StepFine(steps, GetDraggedEnd(end));
    } else {
        drag_->anchor = point;
        PullFreely(steps, GetDraggedEnd(end));
    }
}

// Counts how far the hand goes past an end of the range, so that the value comes back to its start with it.
void YControlValue::PullFreely(int steps, End end) {
    const YValue& value = *ValueOf(end);
    const double present = value.GetNormalized();
    const bool isPast = drag_->beyond != 0 && present == (drag_->beyond > 0 ? 1 : 0);  // unless somebody moved it
    // Sums aren't exact, and what is left of them beside silence would show.
    constexpr double kDigits = 1e12;
    const double sum = present + (isPast ? drag_->beyond : 0) + steps * value.GetFineShare();
    const double place = std::round(sum * kDigits) / kDigits;
    drag_->beyond = place - std::clamp(place, 0.0, 1.0);
    if (isPast)
        SetNormalized(place, end);
    else
        StepFine(steps, end);
}

bool YControlValue::ProcessPull(const YSystemEvent& move) {
    if (!IsDragging(Drag::Relative))
        return false;
    TrackRelativeDrag(move, move.modifiers.Control() || IsPressed(native::Button::Middle) ? 1 : 4);
    return true;
}

void YControlValue::TrackAbsoluteDrag(double position) {
    const YWindowWriter lock(*this);
    if (IsPressed())
        SetNormalized(position, GetDraggedEnd(drag_->end));
}

bool YControlValue::ProcessDragRelease(const YSystemEvent& release) {
    const YWindowWriter lock(*this);
    if (!drag_)
        return false;
    if (drag_->button == release.GetButton()) {
        drag_.reset();
        Actualise();  // what a pedal has moved meanwhile wasn't shown
    }
    return true;
}

void YControlValue::RestoreDragStart() {
    drag_->isCrossed = false;
    ChangeByUser([&] {
        const bool isChanged = value_->SetNormalized(drag_->lower);
        return (maximum_ && maximum_->SetNormalized(drag_->upper)) || isChanged;
    });
}

bool YControlValue::ProcessWheelAndKeys(const YSystemEvent& event, int stepsOfNotch, End end) {
    if (event.kind == Kind::MouseWheel)
        StepFine(event.GetWheelSteps() * stepsOfNotch, end);
    else if (event.kind != Kind::KeyDown && event.kind != Kind::KeyUp)
        return false;
    return event.kind == Kind::MouseWheel || ProcessKey(event, end);
}

// The releases of its keys belong to the control, too.
bool YControlValue::ProcessKey(const YSystemEvent& event, End end) {
    const bool isDown = event.kind == Kind::KeyDown;
    switch (event.key) {
        case native::kEscape:
        case native::kBackspace: {
            const YWindowWriter lock(*this);
            if (isDown && IsPressed()) {
                RestoreDragStart();
                EndDrag();
            }
            return drag_.has_value();  // until the release, as the same key closes windows
        }
        case native::kEnd:
        case native::kHome:
            if (LeavesKeysToHost())
                return false;
            if (isDown)
                SetNormalized(event.key == native::kEnd, end);
            return true;
        case native::kLeft:
        case native::kDown:
        case native::kRight:
        case native::kUp:
            if (isDown)
                StepFine(event.key == native::kLeft || event.key == native::kDown ? -1 : 1, end);
            return true;
        default:
            return false;
    }
}
