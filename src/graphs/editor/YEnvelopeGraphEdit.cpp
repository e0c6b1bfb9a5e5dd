#include <cmath>

#include "graphs/editor/YEnvelopeGraph.h"

// Changes of the curve, by places in the editor.

namespace {

using Point = YEnvelope::Point;

constexpr int kReach = 3;            // pixels that a stroke covers beside the pointer
constexpr double kFine = 0.0001;     // of the range, for each pixel of a fine drag
constexpr double kBendStep = 0.005;  // of a curvature, for each pixel
constexpr double kGap = 1e-10;       // in x, between a dragged point and its neighbours
constexpr double kFlat = 1e-20;      // what is smaller can't be divided by

bool IsFree(const Point& point) { return !(point.flags & (Point::FixedX | Point::FixedY | Point::Locked)); }

}  // namespace

void YEnvelopeGraph::DragTo(YGraphEditor& editor, const YSystemEvent& event) {
    Edit(editor, [&](YEnvelope& envelope) {
        if (envelope.points.size() != drag_.pointCount)
            return false;
        switch (drag_.kind) {
            case Drag::Kind::Curvature:
                DragCurvature(envelope, event.point);
                break;
            case Drag::Kind::Segment:
                DragSegment(editor, envelope, event);
                break;
            case Drag::Kind::SmoothingLeft:
            case Drag::Kind::SmoothingRight:
                DragSmoothing(envelope, event.point);
                break;
            default:
                DragPoints(editor, envelope, event);
                break;
        }
        return true;
    });
    if (CopyEnvelope().points.size() != drag_.pointCount)
        EndDrag();
}

void YEnvelopeGraph::DragPoints(const YGraphEditor& editor, YEnvelope& envelope, const YSystemEvent& event) {
    const YGraphRanges ranges = GetRanges();
    const Point held = envelope.points[drag_.index];
    YPointF target = ToValues(editor, event.point, true);
    if (event.modifiers.Shift()) {
        const double x = (event.point.x - last_.x) * kFine * (ranges.maxX - ranges.minX);
        const double y = (last_.y - event.point.y) * kFine * (ranges.maxY - ranges.minY);
        target = {std::clamp(held.x + x, ranges.minX, ranges.maxX), std::clamp(held.y + y, ranges.minY, ranges.maxY)};
    }
    std::vector<Point>& points = envelope.points;
    if (drag_.kind == Drag::Kind::Point) {
        const double from = drag_.index > 0 ? points[drag_.index - 1].x + kGap : ranges.minX;
        const double to = drag_.index + 1 < std::ssize(points) ? points[drag_.index + 1].x - kGap : ranges.maxX;
        target.x = from <= to ? std::clamp(target.x, from, to) : held.x;
    }
    const auto move = [&](Point& point) {
        if (point.Has(Point::Locked))
            return;
        if (!held.Has(Point::FixedX) && !point.Has(Point::FixedX))
            point.x = std::clamp(point.x + target.x - held.x, envelope.minX, envelope.maxX);
        if (!held.Has(Point::FixedY) && !point.Has(Point::FixedY))
            point.y += target.y - held.y;
    };
    if (drag_.kind == Drag::Kind::Point)
        return move(points[drag_.index]);
    for (Point& point : points)
        if (point.Has(Point::Selected))
            move(point);

    // A selection passes the other points, which stay where they are.
    const Point moved = points[drag_.index];
    std::ranges::stable_sort(points, {}, &Point::x);
    drag_.index = static_cast<int>(std::ranges::find(points, moved) - points.begin());
}

void YEnvelopeGraph::DragCurvature(YEnvelope& envelope, YPoint place) const {
    Point& from = envelope.points[drag_.index];
    const Point& to = envelope.points[drag_.index + 1];
    const YEnvelopeBending bending = YEnvelopeBending::Of(from.type);
    if (bending.isRelative) {
        const int up = last_.y - place.y;
        from.c += kBendStep * (to.y > from.y ? -up : up);
    } else {
        const double width = to.x - from.x, height = to.y - from.y;
        if (bending.usesX && std::abs(width) > kFlat)
            from.cx = 2 * (GetMapping().ToX(place.x) - from.x) / width - 1;
        if (std::abs(height) > kFlat)
            from.c = 2 * (GetMapping().ToY(place.y) - from.y) / height - 1;
    }
    from.c = std::clamp(from.c, -1.0, 1.0);
    from.cx = std::clamp(from.cx, -1.0, 1.0);
}

void YEnvelopeGraph::DragSegment(const YGraphEditor& editor, YEnvelope& envelope, const YSystemEvent& event) const {
    const YGraphRanges ranges = GetRanges();
    const YPointF target = ToValues(editor, event.point, true);
    const bool isFine = event.modifiers.Shift() || event.modifiers.Control();
    const double up = isFine ? (last_.y - event.point.y) * kFine * (ranges.maxY - ranges.minY)
                             : target.y - TakeView(editor).GetValueAt(target.x);
    for (int i : {drag_.index, drag_.index + 1})
        if (Point& point = envelope.points[i]; !point.Has(Point::FixedY) && !point.Has(Point::Locked))
            point.y += up;
}

void YEnvelopeGraph::DragSmoothing(YEnvelope& envelope, YPoint place) const {
    Point& point = envelope.points[drag_.index];
    const bool isLeft = drag_.kind == Drag::Kind::SmoothingLeft;
    const YEnvelope::Range zone = YEnvelope::GetSmoothingZone(envelope.points, drag_.index);
    const double width = (isLeft ? zone.from : zone.to) - point.x;
    if (std::abs(width) <= kFlat)
        return;
    const double smoothing = std::clamp((GetMapping().ToX(place.x) - point.x) / width, 0.0, 1.0);
    if (isLeft || point.Has(Point::LockSides))
        point.smoothX1 = smoothing;
    if (!isLeft || point.Has(Point::LockSides))
        point.smoothX2 = smoothing;
}

void YEnvelopeGraph::InsertPoint(YGraphEditor& editor, YPoint place) {
    Drag drag{.kind = Drag::Kind::Point};
    Edit(editor, [&](YEnvelope& envelope) {
        drag.index = Insert(editor, envelope, place, 0);
        drag.pointCount = envelope.points.size();
        return drag.index >= 0;
    });
    // Where there is no room between two others, it is gone again.
    const bool isThere = drag.index >= 0 && CopyEnvelope().points.size() == drag.pointCount;
    drag_ = isThere && editor.IsPressed(native::Button::Left) ? drag : Drag();
}

int YEnvelopeGraph::Insert(const YGraphEditor& editor, YEnvelope& envelope, YPoint place, int direction) const {
    std::vector<Point>& points = envelope.points;
    if (static_cast<int64_t>(points.size()) >= maximumPoints)
        return -1;
    const YPointF values = ToValues(editor, place, true);
    int index = static_cast<int>(std::ranges::upper_bound(points, values.x, {}, &Point::x) - points.begin());
    Point point;
    if (!points.empty()) {  // it looks like the one before
        const Point& model = points[std::max(index - 1, 0)];
        point.type = model.type;
        point.smoothingType = model.smoothingType;
        point.flags = model.flags & Point::kDefaultFlags;
    }
    point.x = values.x;
    point.y = values.y;
    points.insert(points.begin() + index, point);

    // A stroke leaves no points behind that stand on a straight line.
    const int before = index + (direction < 0 ? -1 : 1), beyond = index + (direction < 0 ? -2 : 2);
    if (direction == 0 || beyond < 0 || beyond >= static_cast<int>(points.size()) || !IsFree(points[before]))
        return index;
    const auto pixel = [&](int i) {
        return YPointF{GetMapping().ToPixelX(points[i].x), GetMapping().ToPixelY(points[i].y)};
    };
    const YPointF from = pixel(beyond), middle = pixel(before), to = pixel(index);
    const double line = std::lerp(from.y, to.y, (middle.x - from.x) / (to.x - from.x));
    if (std::abs(line - middle.y) >= 0.5)
        return index;
    points.erase(points.begin() + before);
    return std::min(index, before);
}

void YEnvelopeGraph::DrawStroke(YGraphEditor& editor, YPoint place, int previousX) {
    const YGraphMapping& mapping = GetMapping();
    Edit(editor, [&](YEnvelope& envelope) {
        double first = previousX < place.x ? previousX + 1 : place.x - kReach;
        double last = previousX > place.x ? previousX - 1 : place.x + kReach;
        const auto snap = [&](double& pixel, int further) {
            const int column = static_cast<int>(pixel);
            pixel = mapping.ToPixelX(ToValues(editor, {column, place.y}, true).x) + further;
        };
        if (envelope.snapToGridX) {
            snap(first, -1);
            snap(last, 1);
        }
        const double y = ToValues(editor, place, true).y;
        bool isOccupied = false;
        std::erase_if(envelope.points, [&](Point& point) {
            const double pixel = std::trunc(mapping.ToPixelX(point.x));
            if (pixel < first || pixel > last)
                return false;
            if (IsFree(point) && !envelope.snapToGridX)
                return true;
            isOccupied = true;
            if (!point.Has(Point::FixedY) && !point.Has(Point::Locked))
                point.y = y;
            return false;
        });
        envelope.RemoveDuplicatePoints();
        if (!isOccupied)
            Insert(editor, envelope, place, previousX - place.x);
        return true;
    });
}

void YEnvelopeGraph::DeleteColumns(YGraphEditor& editor, YPoint place, int previousX) {
    const int first = previousX < place.x ? previousX + 1 : previousX > place.x ? place.x - kReach : place.x;
    const int last = previousX > place.x ? previousX - 1 : place.x + kReach;
    Edit(editor, [&](YEnvelope& envelope) {
        return std::erase_if(envelope.points, [&](const Point& point) {
                   const double pixel = std::trunc(GetMapping().ToPixelX(point.x));
                   return pixel >= first && pixel <= last && IsFree(point);
               }) > 0;
    });
}
