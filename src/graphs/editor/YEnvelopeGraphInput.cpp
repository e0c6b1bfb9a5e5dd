/*
 * Turns the mouse, wheel and key events of the graph editor into selections, drags, strokes and
 * edits of the envelope. A press records in drag_ what was taken hold of, moves act by the kind of
 * that drag, and the release empties drag_ and finishes what had to wait: the selection rectangle,
 * the double click or the menu. FindDrag looks up what lies under the mouse both for the cursor
 * and for the press. Double click and wheel check the number of points again within the edit, as
 * they use an index found before it.
 */
#include "graphs/editor/YEnvelopeGraph.h"
#include "graphs/editor/YEnvelopeGraphMenu.h"
#include "platform/window/Keys.h"

// What the user's hand means. The changes themselves are in YEnvelopeGraphEdit.cpp.

using Kind = YSystemEvent::Kind;
using Part = YEnvelopeView::Part;

namespace {

constexpr uint8_t kNeverDeleted = YEnvelope::Point::FixedX | YEnvelope::Point::FixedY | YEnvelope::Point::Locked;

}  // namespace

// While a drag runs, its own kind gives the cursor, so it stays the same when the mouse passes
// over other parts or leaves the plot. Otherwise the place is looked up anew.
std::optional<YStdCursor> YEnvelopeGraph::HitTest(const YGraphEditor& editor, YPoint point) const {
    const YModifiers keys = editor.GetKeyboardModifiers();
    if (keys.Alt() && !IsDragging())
        return {};  // the editor zooms
    Drag::Kind kind = drag_.kind;
    if (!IsDragging()) {
        if (!IsWithinReach(editor, point, keys))
            return {};
        const YEnvelopeView view = TakeView(editor);
        if (view.GetEnvelope().drawingMode)
            return YStdCursor::Pen;
        kind = FindDrag(view, point).kind;
    }
    switch (kind) {
        case Drag::Kind::Point:
        case Drag::Kind::Selection:
            return YStdCursor::Move;
        case Drag::Kind::Curvature:
            return YStdCursor::Link;
        case Drag::Kind::Segment:
            return YStdCursor::ArrowUD;
        case Drag::Kind::SmoothingLeft:
        case Drag::Kind::SmoothingRight:
            return YStdCursor::ArrowLR;
        case Drag::Kind::Drawing:
        case Drag::Kind::Deleting:
            return YStdCursor::Pen;
        default:
            return keys.Control() ? YStdCursor::Pen : YStdCursor::Arrow;
    }
}

// The axes belong to nobody, but what stands at the edge of the plot reaches over it.
bool YEnvelopeGraph::IsWithinReach(const YGraphEditor& editor, YPoint place, YModifiers keys) const {
    if (editor.GetPlot().Contains(place))
        return true;
    const YEnvelopeView view = TakeView(editor);
    // Beyond the plot a place counts if some part of the envelope is found there, such as the half
    // of a point that lies over the axis. With Control or in drawing mode a press would draw
    // instead of taking hold of it.
    return !keys.Control() && !view.GetEnvelope().drawingMode && view.Find(place, true).part != Part::Nothing;
}

bool YEnvelopeGraph::HandleMouse(YGraphEditor& editor, const YSystemEvent& event) {
    // The argument is worked out before the body runs, so Press and Move still find the previous
    // place in last_. A move from x 100 to x 130 hands DrawStroke both numbers, which lets the
    // stroke cover what lies between.
    const auto remember = [&](bool handled) {
        last_ = event.point;
        return handled;
    };
    switch (event.kind) {
        case Kind::LeftDown:
        case Kind::MiddleDown:
        case Kind::RightDown:
        case Kind::LeftDoubleClick:
            return remember(Press(editor, event));
        case Kind::MouseMove:
            return remember(Move(editor, event));
        case Kind::LeftUp:
        case Kind::MiddleUp:
        case Kind::RightUp:
            return Release(editor, event);
        case Kind::MouseWheel:
            return TurnWheel(editor, event);
        case Kind::KeyDown:
        case Kind::KeyUp:
            return PressKey(editor, event);
        default:
            return false;
    }
}

YEnvelopeGraph::Drag YEnvelopeGraph::FindDrag(const YEnvelopeView& view, YPoint place) const {
    const YEnvelopeView::Hit hit = view.Find(place, true);
    Drag drag{.index = hit.index};
    const auto isSelection = [&] {
        // Evaluated for a hit on a point alone, as another hit may carry no usable index. A single
        // selected point moves as an ordinary one; a Selection drag needs two or more.
        return view.GetEnvelope().points[hit.index].Has(Point::Selected) && view.GetEnvelope().CountSelected() > 1;
    };
    switch (hit.part) {
        case Part::Nothing:
            drag.kind = Drag::Kind::Rectangle;
            break;
        case Part::Point:
            drag.kind = isSelection() ? Drag::Kind::Selection : Drag::Kind::Point;
            break;
        case Part::Curvature:
            drag.kind = Drag::Kind::Curvature;
            break;
        case Part::SmoothingLeft:
            drag.kind = Drag::Kind::SmoothingLeft;
            break;
        case Part::SmoothingRight:
            drag.kind = Drag::Kind::SmoothingRight;
            break;
        case Part::Segment:
            drag.kind = Drag::Kind::Segment;
            break;
    }
    return drag;
}

bool YEnvelopeGraph::Press(YGraphEditor& editor, const YSystemEvent& event) {
    const native::Button button = event.GetButton();
    // A second button is swallowed while the first is down. If the editor says the first is up,
    // its release was lost and the new press takes over.
    if (IsHeld() && button != drag_.button && editor.IsPressed(drag_.button))
        return true;  // one thing at a time
    const YPoint place = event.point;
    const bool isLeft = button == native::Button::Left, hasControl = event.modifiers.Control();
    // Emptied ahead of the early returns: a plain right press leaves no drag behind, and Release
    // opens the menu on finding none.
    drag_ = {};
    if (isLeft ? !IsWithinReach(editor, place, event.modifiers) : !editor.GetPlot().Contains(place))
        return false;
    const YEnvelopeView view = TakeView(editor);
    // UndoDrag puts before_ back on Escape, so it is taken before the press changes anything, the
    // selection included.
    before_ = left_ = view.GetEnvelope().points;
    const bool draws = !isLeft || hasControl || view.GetEnvelope().drawingMode;
    if (button == native::Button::Right) {
        if (!hasControl)
            return false;  // its release opens the menu
        drag_ = {.kind = Drag::Kind::Deleting, .button = button};
        DeleteColumns(editor, place, place.x);
    } else if (event.IsDoubleClick()) {
        PressAgain(editor, view, place, draws);
    } else if (draws) {
        drag_ = {.kind = Drag::Kind::Drawing, .button = button};
        // The stroke starts and ends at the same x, since last_ still belongs to an earlier event.
        DrawStroke(editor, place, place.x);
    } else {
        drag_ = FindDrag(view, place);
        drag_.Begin(view.GetEnvelope().points, place);
        if (drag_.kind == Drag::Kind::Rectangle) {
            drag_.from = drag_.to = ToValues(editor, place, false);
            if (!event.modifiers.Shift())
                Select(editor, &YEnvelope::DeselectAll);
        }
    }
    return true;
}

// Takes hold of what is there, as this press may become a drag. Elsewhere it adds a point, and the same drag moves it.
void YEnvelopeGraph::PressAgain(YGraphEditor& editor, const YEnvelopeView& view, YPoint place, bool draws) {
    const Drag found = FindDrag(view, place);
    if (found.kind == Drag::Kind::Rectangle || found.kind == Drag::Kind::Segment)
        return AddPoint(editor, place);
    drag_ = found;
    drag_.Begin(view.GetEnvelope().points, place);
    // clicked keeps what was found even where kind becomes Drawing below. Move goes by kind once
    // the mouse is pulled, Release by clicked if it was not.
    drag_.clicked = found.kind;
    if (draws)
        drag_.kind = Drag::Kind::Drawing;
}

// Runs on the release of a double click that was not pulled. A point is deleted if it may be;
// otherwise its smoothing is reset or, if it has no smoothing bar, another point is added on the
// spot. Curvature and smoothing handles go back to zero.
void YEnvelopeGraph::DoubleClick(YGraphEditor& editor, const Drag& held) {
    const YEnvelopeView view = TakeView(editor);
    const size_t count = held.now.size();
    if (view.GetEnvelope().points.size() != count)
        return;
    const bool isPoint = held.clicked == Drag::Kind::Point || held.clicked == Drag::Kind::Selection;
    // The count must exceed the minimum before the deletion: with a minimum of 2, one of three
    // points can go, but none of two.
    const bool isDeleted = isPoint && !(view.GetEnvelope().points[held.index].flags & kNeverDeleted) &&
                           static_cast<int64_t>(count) > minimumPoints;
    if (isPoint && !isDeleted && !view.GetSmoothingBar(held.index)) {
        // A shape taken over from processors has a point that hides at its left end. One behind that would dent it.
        if (held.index == 0 && count > 1 && view.GetPoint(1).x < held.foundAt.x + 1)
            return;
        AddPoint(editor, held.foundAt);
        // The added point may have begun a drag of its own, but the button is already up.
        drag_ = {};
        return;
    }
    Edit(editor, [&](YEnvelope& envelope) {
        if (envelope.points.size() != count)
            return false;
        const auto point = envelope.points.begin() + held.index;
        // The last branch serves both the smoothing handles and a point that has to stay but has a
        // smoothing bar.
        if (isDeleted)
            envelope.points.erase(point);
        else if (held.clicked == Drag::Kind::Curvature)
            point->c = point->cx = 0;
        else
            point->smoothX1 = point->smoothX2 = 0;
        return true;
    });
}

void YEnvelopeGraph::AddPoint(YGraphEditor& editor, YPoint place) {
    if (!editor.GetPlot().Contains(place))
        return;
    Select(editor, &YEnvelope::DeselectAll);
    InsertPoint(editor, place);
}

bool YEnvelopeGraph::Move(YGraphEditor& editor, const YSystemEvent& event) {
    if (!editor.IsPressed(drag_.button))
        drag_ = {};  // the release was lost
    // Until the editor reports a pull, a double click changes nothing here, so a slight shake of
    // the hand does not become a drag.
    if (drag_.clicked != Drag::Kind::None && !editor.HasPulled())
        return true;
    switch (drag_.kind) {
        case Drag::Kind::None:
            return false;
        case Drag::Kind::Over:
            break;
        case Drag::Kind::Rectangle:
            drag_.to = ToValues(editor, event.point, false);
            editor.Invalidate();
            break;
        case Drag::Kind::Drawing:
            DrawStroke(editor, event.point, last_.x);
            break;
        case Drag::Kind::Deleting:
            DeleteColumns(editor, event.point, last_.x);
            break;
        default:
            DragTo(editor, event);
            break;
    }
    return true;
}

bool YEnvelopeGraph::Release(YGraphEditor& editor, const YSystemEvent& event) {
    if (IsHeld() && event.GetButton() != drag_.button)
        return false;
    const bool hadChanges = isChangePending_;
    // Emptied first, so that the finishing steps find no drag in progress and work from the copy.
    const Drag ended = std::exchange(drag_, {});
    const bool hasKeys = event.modifiers.Shift() || event.modifiers.Control();
    if (ended.kind == Drag::Kind::None && event.kind == Kind::RightUp && !hasKeys) {
        if (!editor.GetPlot().Contains(event.point))
            return false;
        ShowPointMenu(editor, event.point);
        return true;
    }
    if (ended.kind == Drag::Kind::Rectangle)
        SelectRectangle(editor, ended, event.modifiers.Shift());
    if (ended.clicked != Drag::Kind::None && !editor.HasPulled())
        DoubleClick(editor, ended);
    // Comes after the rectangle and the double click, so that their changes are reported with the
    // rest.
    NotifyChange();
    editor.Invalidate();  // the readout goes
    return ended.kind != Drag::Kind::None || hadChanges;
}

void YEnvelopeGraph::Select(YGraphEditor& editor, const std::function<void(YEnvelope&)>& select) {
    Change([&](YEnvelope& envelope) {
        select(envelope);
        return true;
    });
    editor.Invalidate();
}

void YEnvelopeGraph::SelectRectangle(YGraphEditor& editor, const Drag& drag, bool adds) {
    // The rectangle may be pulled in any direction: from (0.8, 0.2) to (0.3, 0.6) gives x 0.3 to
    // 0.8 and y 0.2 to 0.6. Points on an edge count as inside.
    const auto [left, right] = std::minmax(drag.from.x, drag.to.x);
    const auto [low, high] = std::minmax(drag.from.y, drag.to.y);
    const YEnvelopeView view = TakeView(editor);
    const auto isShown = [&](const Point& point) {
        return view.IsShown({GetMapping().ToPixelX(point.x), GetMapping().ToPixelY(point.y)});
    };
    Select(editor, [&](YEnvelope& envelope) {
        if (!adds)
            envelope.DeselectAll();
        for (Point& point : envelope.points)
            if (point.x >= left && point.x <= right && point.y >= low && point.y <= high && isShown(point))
                point.flags |= Point::Selected;
    });
}

bool YEnvelopeGraph::TurnWheel(YGraphEditor& editor, const YSystemEvent& event) {
    constexpr double kStep = 0.05;
    const YEnvelopeView view = TakeView(editor);
    const YEnvelopeView::Hit hit = view.FindSmoothing(event.point, false);
    if (view.GetEnvelope().drawingMode || hit.part == Part::Nothing)
        return false;
    Edit(editor, [&](YEnvelope& envelope) {
        if (envelope.points.size() != view.GetEnvelope().points.size())
            return false;
        // The wheel over a selected point turns the whole selection; over an unselected one it
        // turns that point alone, even if others are selected.
        const bool isSelection = envelope.points[hit.index].Has(Point::Selected);
        const auto turn = [&](double& smoothing) {
            smoothing = std::clamp(smoothing + kStep * event.GetWheelSteps(), 0.0, 1.0);
        };
        for (Point& point : envelope.points) {
            if (isSelection ? !point.Has(Point::Selected) : &point != &envelope.points[hit.index])
                continue;
            turn(point.smoothX1);
            turn(point.smoothX2);
            // Has to follow both turns, as the right smoothing may depend on the left one.
            point.smoothX2 = point.GetRightSmoothing();
        }
        return true;
    });
    return true;
}

bool YEnvelopeGraph::PressKey(YGraphEditor& editor, const YSystemEvent& event) {
    const bool isDown = event.kind == Kind::KeyDown;
    if (event.key == native::kEscape && IsHeld() && editor.IsPressed(drag_.button)) {
        if (isDown && IsDragging())
            UndoDrag(editor);
        return true;  // until the release, as the same key closes windows
    }
    if (!isDown)
        return false;
    if (event.key == 'A' && event.modifiers.Control()) {
        Select(editor, &YEnvelope::SelectAll);
        return true;
    }
    if (event.key != native::kDelete || CopyEnvelope().CountSelected() == 0)
        return false;
    Edit(editor, [](YEnvelope& envelope) {
        envelope.DeleteSelected();
        return true;
    });
    return true;
}

void YEnvelopeGraph::UndoDrag(YGraphEditor& editor) {
    EndDrag();
    const bool isChanged = Change([&](YEnvelope& envelope) {
        // Compared before the points are overwritten, as a drag that has changed nothing needs no
        // ShowChange.
        const bool differs = envelope.points != before_;
        envelope.points = before_;  // a copy: its owner has made room in them for the audio thread
        return differs;
    });
    if (isChanged)
        ShowChange(editor);
    NotifyChange();
    editor.Invalidate();  // the readout goes
}

void YEnvelopeGraph::ShowPointMenu(YGraphEditor& editor, YPoint place) {
    const YEnvelopeView view = TakeView(editor);
    const YEnvelope& envelope = view.GetEnvelope();
    const YEnvelopeView::Hit hit = envelope.drawingMode ? YEnvelopeView::Hit() : view.Find(place, false);
    const bool isSelection =
        hit.part == Part::Nothing || (hit.part == Part::Point && envelope.points[hit.index].Has(Point::Selected));
    std::vector<int> points;
    const int selected = envelope.CountSelected();
    // The indices come out ascending, which the menu relies on. With five points and none
    // selected, a click on empty ground lists 0 to 4, and one on segment 1 lists 1 and 2.
    for (int i = 0; i < view.GetCount(); i++)
        if (isSelection ? selected == 0 || envelope.points[i].Has(Point::Selected)
                        : i == hit.index || (hit.part == Part::Segment && i == hit.index + 1))
            points.push_back(i);
    menu_ = std::make_unique<YEnvelopeGraphMenu>(editor, *this, place, std::move(points), hit.part != Part::Point);
    menu_->Open();
}
