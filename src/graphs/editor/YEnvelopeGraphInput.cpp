#include "graphs/editor/YEnvelopeGraph.h"
#include "graphs/editor/YEnvelopeGraphMenu.h"
#include "platform/window/Keys.h"

// What the user's hand means. The changes themselves are in YEnvelopeGraphEdit.cpp.

using Kind = YSystemEvent::Kind;
using Part = YEnvelopeView::Part;

namespace {

constexpr uint8_t kNeverDeleted = YEnvelope::Point::FixedX | YEnvelope::Point::FixedY | YEnvelope::Point::Locked;

}  // namespace

std::optional<YStdCursor> YEnvelopeGraph::HitTest(const YGraphEditor& editor, YPoint point) const {
    const YModifiers keys = editor.GetKeyboardModifiers();
    if (keys.Alt() && !IsDragging())
        return {};  // the editor zooms
    Drag::Kind kind = drag_.kind;
    if (!IsDragging()) {
        if (!isPressed_ && !IsWithinReach(editor, point, keys))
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
        default:
            return keys.Control() ? YStdCursor::Pen : YStdCursor::Arrow;
    }
}

// The axes belong to nobody, but what stands at the edge of the plot reaches over it.
bool YEnvelopeGraph::IsWithinReach(const YGraphEditor& editor, YPoint place, YModifiers keys) const {
    if (editor.GetPlot().Contains(place))
        return true;
    const YEnvelopeView view = TakeView(editor);
    return !keys.Control() && !view.GetEnvelope().drawingMode && view.Find(place, true).part != Part::Nothing;
}

bool YEnvelopeGraph::HandleMouse(YGraphEditor& editor, const YSystemEvent& event) {
    if (event.IsPress() || event.IsDoubleClick()) {
        const bool isLeft = event.GetButton() == native::Button::Left;
        if (!IsWithinReach(editor, event.point, event.modifiers) ||
            (!isLeft && !editor.GetPlot().Contains(event.point)))
            return false;
        isPressed_ = true;
    }
    const auto remember = [&](bool handled) {
        last_ = event.point;
        return handled;
    };
    switch (event.kind) {
        case Kind::LeftDown:
            Press(editor, event);
            return remember(true);
        case Kind::MiddleDown:
            DrawStroke(editor, event.point, event.point.x);
            return remember(true);
        case Kind::RightDown:
            if (event.modifiers.Control())
                DeleteColumns(editor, event.point, event.point.x);
            return remember(event.modifiers.Control());
        case Kind::LeftDoubleClick:
            DoubleClick(editor, event.point);
            return remember(true);
        case Kind::MouseMove:
            return remember(Move(editor, event));
        case Kind::LeftUp:
        case Kind::MiddleUp:
        case Kind::RightUp:
            return Release(editor, event);
        case Kind::MouseWheel:
            return TurnWheel(editor, event);
        case Kind::KeyDown:
            return PressKey(editor, event);
        default:
            return false;
    }
}

YEnvelopeGraph::Drag YEnvelopeGraph::FindDrag(const YEnvelopeView& view, YPoint place) const {
    const YEnvelopeView::Hit hit = view.Find(place, true);
    Drag drag{.index = hit.index, .pointCount = view.GetEnvelope().points.size()};
    const auto isSelection = [&] {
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

void YEnvelopeGraph::Press(YGraphEditor& editor, const YSystemEvent& event) {
    const YEnvelopeView view = TakeView(editor);
    if (event.modifiers.Control() || view.GetEnvelope().drawingMode) {
        DrawStroke(editor, event.point, event.point.x);
        return;
    }
    drag_ = FindDrag(view, event.point);
    if (drag_.kind == Drag::Kind::Rectangle) {
        drag_.from = drag_.to = ToValues(editor, event.point, false);
        if (!event.modifiers.Shift())
            Select(editor, &YEnvelope::DeselectAll);
    }
}

void YEnvelopeGraph::DoubleClick(YGraphEditor& editor, YPoint place) {
    const YEnvelopeView view = TakeView(editor);
    const size_t count = view.GetEnvelope().points.size();
    YEnvelopeView::Hit hit = view.Find(place, true);
    if (hit.part == Part::Point) {
        const bool canGo = !(view.GetEnvelope().points[hit.index].flags & kNeverDeleted) &&
                           static_cast<int64_t>(count) > minimumPoints;
        if (canGo) {
            Edit(editor, [&](YEnvelope& envelope) {
                if (envelope.points.size() != count)
                    return false;
                envelope.points.erase(envelope.points.begin() + hit.index);
                return true;
            });
            return;
        }
        hit = view.FindSmoothing(place, true);
    }
    if (hit.part == Part::Nothing || hit.part == Part::Segment) {
        if (!editor.GetPlot().Contains(place))
            return;
        Select(editor, &YEnvelope::DeselectAll);
        InsertPoint(editor, place);  // and the same drag moves it
        return;
    }
    Edit(editor, [&](YEnvelope& envelope) {
        if (envelope.points.size() != count)
            return false;
        Point& point = envelope.points[hit.index];
        (hit.part == Part::Curvature ? point.c : point.smoothX1) = 0;
        (hit.part == Part::Curvature ? point.cx : point.smoothX2) = 0;
        return true;
    });
}

bool YEnvelopeGraph::Move(YGraphEditor& editor, const YSystemEvent& event) {
    const bool isLeft = editor.IsPressed(native::Button::Left);
    if (!isLeft)
        drag_ = {};  // the release was lost
    if (drag_.kind == Drag::Kind::Rectangle) {
        drag_.to = ToValues(editor, event.point, false);
        editor.Invalidate();
    } else if (IsDragging()) {
        DragTo(editor, event);
    } else if (!isPressed_) {
        return false;
    } else if (editor.IsPressed(native::Button::Middle) ||
               (isLeft && (event.modifiers.Control() || CopyEnvelope().drawingMode))) {
        DrawStroke(editor, event.point, last_.x);
    } else if (event.modifiers.Control() && editor.IsPressed(native::Button::Right)) {
        DeleteColumns(editor, event.point, last_.x);
    } else {
        return false;
    }
    return true;
}

bool YEnvelopeGraph::Release(YGraphEditor& editor, const YSystemEvent& event) {
    isPressed_ = false;
    if (event.kind == Kind::RightUp && !event.modifiers.Shift() && !event.modifiers.Control()) {
        ShowPointMenu(editor, event.point);
        return true;
    }
    const bool hadChanges = isChangePending_;
    const Drag ended = event.kind == Kind::LeftUp ? std::exchange(drag_, {}) : Drag();
    if (ended.kind == Drag::Kind::Rectangle)
        SelectRectangle(editor, ended, event.modifiers.Shift());
    NotifyChange();
    editor.Invalidate();  // the readout goes
    return ended.kind != Drag::Kind::None || hadChanges;
}

void YEnvelopeGraph::Select(YGraphEditor& editor, const std::function<void(YEnvelope&)>& select) {
    {
        const YLockGuard lock(dataLock_);
        select(*envelope_);
    }
    editor.Invalidate();
}

void YEnvelopeGraph::SelectRectangle(YGraphEditor& editor, const Drag& drag, bool adds) {
    const auto [left, right] = std::minmax(drag.from.x, drag.to.x);
    const auto [low, high] = std::minmax(drag.from.y, drag.to.y);
    Select(editor, [&](YEnvelope& envelope) {
        if (!adds)
            envelope.DeselectAll();
        for (Point& point : envelope.points)
            if (point.x >= left && point.x <= right && point.y >= low && point.y <= high)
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
        const bool isSelection = envelope.points[hit.index].Has(Point::Selected);
        const auto turn = [&](double& smoothing) {
            smoothing = std::clamp(smoothing + kStep * event.GetWheelSteps(), 0.0, 1.0);
        };
        for (Point& point : envelope.points) {
            if (isSelection ? !point.Has(Point::Selected) : &point != &envelope.points[hit.index])
                continue;
            turn(point.smoothX1);
            turn(point.smoothX2);
            point.smoothX2 = point.GetRightSmoothing();
        }
        return true;
    });
    return true;
}

bool YEnvelopeGraph::PressKey(YGraphEditor& editor, const YSystemEvent& event) {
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

void YEnvelopeGraph::ShowPointMenu(YGraphEditor& editor, YPoint place) {
    const YEnvelopeView view = TakeView(editor);
    const YEnvelope& envelope = view.GetEnvelope();
    const YEnvelopeView::Hit hit = envelope.drawingMode ? YEnvelopeView::Hit() : view.Find(place, false);
    const bool isSelection =
        hit.part == Part::Nothing || (hit.part == Part::Point && envelope.points[hit.index].Has(Point::Selected));
    std::vector<int> points;
    const int selected = envelope.CountSelected();
    for (int i = 0; i < view.GetCount(); i++)
        if (isSelection ? selected == 0 || envelope.points[i].Has(Point::Selected)
                        : i == hit.index || (hit.part == Part::Segment && i == hit.index + 1))
            points.push_back(i);
    menu_ = std::make_unique<YEnvelopeGraphMenu>(editor, *this, place, std::move(points), hit.part != Part::Point);
    menu_->Open();
}
