/*
 * Turns mouse, wheel and keys into calls to the graphs or into changes of the view. An event
 * passes through fixed stages until one handles it: the Alt gestures, the graphs from the
 * uppermost down, the wheel zoom, the zoom keys, and finally the base class. FollowPress runs
 * before all of them and decides when a press has become a drag, which the gestures and HasPulled
 * then read from pressedAt_. Every change of view is made in the zoomers and taken over by
 * TakeView.
 */
#include <cmath>

#include "graphs/editor/YGraphEditor.h"
#include "platform/window/Keys.h"

namespace {

using Kind = YSystemEvent::Kind;

constexpr double kKeyStep = 0.15;    // of the view
constexpr double kDigitStep = 0.75;  // from one digit's view to the next one's

}  // namespace

void YGraphEditor::ZoomInAt(YPoint point) {
    const YAxes zoomable = GetZoomable();
    if (zoomable.x)
        zoomerX_.ZoomInAt(PixelToViewX(point.x));
    // The vertical zoomer counts from the top, hence 1 minus the fraction.
    if (zoomable.y)
        zoomerY_.ZoomInAt(1 - PixelToViewY(point.y));
    TakeView();
}

void YGraphEditor::ZoomOutAt(YPoint point) {
    const YAxes zoomable = GetZoomable();
    if (zoomable.x)
        zoomerX_.ZoomOutAt(PixelToViewX(point.x));
    if (zoomable.y)
        zoomerY_.ZoomOutAt(1 - PixelToViewY(point.y));
    TakeView();
}

// Asks from the front of the list, the uppermost graph first, and stops at the first yes.
// `answers` may have effects, as HandleMouse does, so graphs below the one that accepts must not
// be asked.
YGraph* YGraphEditor::FindGraph(const std::function<bool(YGraph&)>& answers) const {
    if (plot_.IsEmpty())
        return nullptr;
    const auto found = std::ranges::find_if(
        graphs_, [&](YGraph* graph) { return graph->isVisible && graph->isEditable && answers(*graph); });
    return found == graphs_.end() ? nullptr : *found;
}

bool YGraphEditor::ProcessSystemEvent(const YSystemEvent& event) {
    // Graphs get a copy with the point relative to the editor; the base class gets the event as it
    // came.
    YSystemEvent inside = event;
    inside.point = event.point - GetWindowPosition();
    if (event.IsMouse())
        pointer_ = inside.point;
    // The value follows the pointer, and has to vanish when the pointer leaves.
    if (showsPointerValue && (event.kind == Kind::MouseMove || event.kind == Kind::MouseLeave))
        Invalidate();
    // Must come before the gestures and the graphs: the move that turns a press into a drag has to
    // find pressedAt_ empty already.
    FollowPress(event, inside.point);
    wheel_.Follow(event);
    if (ProcessGesture(event, inside.point))
        return true;
    const bool isByHand = event.IsMouse() || event.IsKey();
    // While a wheel movement that began as a zoom goes on, the graphs are passed over, so one that
    // comes to lie under the pointer doesn't take the wheel away.
    if (isByHand && !wheel_.GoesOn(event) && FindGraph([&](YGraph& graph) { return graph.HandleMouse(*this, inside); }))
        return true;
    if (event.kind == Kind::MouseWheel && GetZoomable().Any()) {
        event.GetWheelSteps() < 0 ? ZoomOutAt(pointer_) : ZoomInAt(pointer_);
        wheel_.Begin(event);
        return true;
    }
    return (event.IsKey() && ProcessZoomKey(event)) || YControl::ProcessSystemEvent(event);
}

// After a drag no press is the second of a double click, however soon it comes. Under an arrow or a cross nothing is
// pulled but a rectangle: there a hand may tremble more while it clicks. Two presses that both move something by a
// pixel are two corrections, no double click.
void YGraphEditor::FollowPress(const YSystemEvent& event, YPoint point) {
    constexpr int kTremor = 1, kTremorOnNothing = 4;  // pixels
    if (event.kind == Kind::LeftDown || event.kind == Kind::LeftDoubleClick)
        pressedAt_ = point;
    if (event.kind == Kind::LeftDown)
        tremor_ = kTremor;
    // A press that comes as a double click keeps this 0, so that one pixel of movement already
    // makes it a drag. A plain LeftDown sets the tolerance back to 1. After a drag pressedAt_ is
    // empty, which differs from any point, too.
    if (event.kind == Kind::LeftUp && pressedAt_ != point)
        tremor_ = 0;
    if (event.kind != Kind::MouseMove || !IsPressed(native::Button::Left) || !pressedAt_)
        return;
    const YPoint way = point - *pressedAt_;
    const int distance = std::max(std::abs(way.x), std::abs(way.y));
    const auto pullsNothing = [&] {
        const auto shape = GetCursorAt(point).shape;
        return shape == YStdCursor::Arrow || shape == YStdCursor::Cross;
    };
    // The cursor is looked up only for distances above tremor_ and up to 4, since that may ask
    // every graph. A way of 3 pixels is a drag over a handle with a cursor of its own, but not
    // under an arrow; 5 pixels are one everywhere.
    if (distance <= tremor_ || (distance <= kTremorOnNothing && pullsNothing()))
        return;
    pressedAt_.reset();
    PreventDoubleClick();
}

// With Alt held, while both axes zoom.
bool YGraphEditor::ProcessGesture(const YSystemEvent& event, YPoint point) {
    // Stands before the tests below, so a gesture is dropped even if the zoomers have been hidden
    // meanwhile.
    if (!IsPressed(native::Button::Left))
        gesture_ = Gesture::None;
    if (!GetZoomable().Both() || plot_.IsEmpty())
        return false;
    const YPointF place{PixelToViewX(point.x), PixelToViewY(point.y)};
    const bool begins = event.modifiers.Alt() && plot_.Contains(point);
    switch (event.kind) {
        case Kind::LeftDown:
            if (!begins)
                return false;
            gesture_ = event.modifiers.Control() ? Gesture::Scroll : Gesture::ZoomToRectangle;
            // Start and end are equal at first, so a click without movement leaves an empty
            // rectangle and zooms nothing.
            gestureStart_ = gestureEnd_ = place;
            Invalidate();
            return true;
        case Kind::MouseMove:
            if (gesture_ == Gesture::None)
                return false;
            if (gesture_ == Gesture::Scroll) {
                // Keeps the place that was grabbed under the pointer. If 0.5 was grabbed and the
                // pointer now reads 0.4, a view from 0.2 to 0.6 moves to 0.3 to 0.7, where the
                // same pixel reads 0.5.
                const double x = gestureStart_.x - place.x, y = gestureStart_.y - place.y;
                SetView({view_.fromX + x, view_.toX + x, view_.fromY + y, view_.toY + y});
                // Measured again in the new view: if the zoomers stop at an edge, the scroll goes
                // on from what now lies under the pointer.
                gestureStart_ = {PixelToViewX(point.x), PixelToViewY(point.y)};
            }
            gestureEnd_ = {std::clamp(place.x, view_.fromX, view_.toX), std::clamp(place.y, view_.fromY, view_.toY)};
            Invalidate();
            return true;
        case Kind::LeftUp: {
            const Gesture ended = std::exchange(gesture_, Gesture::None);
            if (ended == Gesture::None)
                return false;
            const auto [fromX, toX] = std::minmax(gestureStart_.x, gestureEnd_.x);
            const auto [fromY, toY] = std::minmax(gestureStart_.y, gestureEnd_.y);
            // An empty pressedAt_ shows that the hand really pulled. Both sides need a length, as
            // the view would have none otherwise.
            if (ended == Gesture::ZoomToRectangle && !pressedAt_ && fromX < toX && fromY < toY)
                SetView({fromX, toX, fromY, toY});
            Invalidate();
            return true;
        }
        case Kind::LeftDoubleClick:
        case Kind::RightDoubleClick:
            if (begins)
                event.kind == Kind::LeftDoubleClick ? ZoomOutAt(point) : ZoomInAt(point);
            return begins;
        case Kind::RightUp:
            return begins && !event.modifiers.Control();  // a menu would take the second click of two
        default:
            return false;
    }
}

bool YGraphEditor::ProcessZoomKey(const YSystemEvent& event) {
    const YAxes zoomable = GetZoomable();
    if (event.kind == Kind::Character) {
        if (!zoomable.Any() || event.character < u'0' || event.character > u'9')
            return false;
        // Digit 1 gives 1, the whole range, 2 gives 0.75, and so on; 0 follows 9 and gives 0.75 to
        // the power of 9, about 0.075.
        const double part = std::pow(kDigitStep, event.character == u'0' ? 9 : event.character - u'1');
        for (YZoomer* zoomer : {&zoomerX_, &zoomerY_})
            if (zoomer->IsVisible())
                zoomer->ShowFraction(part);
        TakeView();
        return true;
    }
    const bool isX = event.key == native::kLeft || event.key == native::kRight;
    const bool isY = event.key == native::kUp || event.key == native::kDown;
    // Arrow keys along an axis without a zoomer are left to the base class.
    if (!(isX && zoomable.x) && !(isY && zoomable.y))
        return false;
    if (event.kind == Kind::KeyDown) {
        YZoomer& zoomer = isX ? zoomerX_ : zoomerY_;
        const double step = kKeyStep * zoomer.GetPage();
        // Up counts as back because the vertical zoomer counts from the top. With a page of 0.4
        // one step is 0.06.
        const bool isBack = event.key == native::kLeft || event.key == native::kUp;
        zoomer.SetView(zoomer.GetStart() + (isBack ? -step : step), zoomer.GetPage());
        TakeView();
    }
    // Other events of these keys, such as the release, count as handled without moving anything.
    return true;
}

// A running gesture comes first, then the uppermost graph that names a shape, then the hint for
// Alt. FollowPress relies on the result: while a rectangle is pulled the cross gives it the larger
// tolerance.
YPointerShape YGraphEditor::GetCursorAt(YPoint point) const {
    const YWindowReader lock(*this);
    if (gesture_ != Gesture::None)
        return {gesture_ == Gesture::Scroll ? YStdCursor::Move : YStdCursor::Cross};
    std::optional<YStdCursor> shape;
    if (FindGraph([&](const YGraph& graph) { return (shape = graph.HitTest(*this, point)).has_value(); }))
        return {*shape};
    const YModifiers keys = GetKeyboardModifiers();
    if (keys.Alt() && GetZoomable().Any())
        return {keys.Control() ? YStdCursor::Move : YStdCursor::Cross};
    return YControl::GetCursorAt(point);
}
