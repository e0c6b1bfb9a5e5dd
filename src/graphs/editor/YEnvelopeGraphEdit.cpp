#include <cmath>

#include "graphs/editor/YEnvelopeGraph.h"

// Changes of the curve, by places in the editor.

namespace {

using Point = YEnvelope::Point;

constexpr int kReach = 3;            // pixels that a stroke covers beside the pointer
constexpr double kBendStep = 0.005;  // of a curvature, for each pixel
constexpr double kGap = 1e-10;       // in x, between a point and its neighbours
constexpr double kSame = 1e-9;       // in x; points that are closer stand above one another
constexpr double kFlat = 1e-20;      // what is smaller can't be divided by

bool IsFree(const Point& point) { return !(point.flags & (Point::FixedX | Point::FixedY | Point::Locked)); }

// What a stroke covers on its way to this column of pixels. What isn't seen stays as it is.
YSpan GetColumns(const YRect& plot, int column, int previous) {
    const int first = previous < column ? previous + 1 : column - kReach;
    const int last = previous > column ? previous - 1 : column + kReach;
    return {std::max(first, plot.left), std::min(last, plot.right)};
}

}  // namespace

void YEnvelopeGraph::Drag::Begin(const std::vector<Point>& points, YPoint place) {
    found = now = points;
    foundIndex = index;
    foundAt = place;
    moved = {};
}

// Without Edit, which would put the points in order once more: those at an edge would move, as if others had done it.
void YEnvelopeGraph::DragTo(YGraphEditor& editor, const YSystemEvent& event) {
    const bool isChanged = Change([&](YEnvelope& envelope) {
        std::vector<Point>& points = envelope.points;
        if (points.size() != drag_.now.size()) {
            EndDrag();
            return false;
        }
        if (points != drag_.now)
            drag_.Begin(points, last_);
        points = drag_.found;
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
        envelope.NormalizeForDocument();
        if (points.size() != drag_.now.size())  // there was no room for all of them
            points = drag_.now;
        drag_.now = points;
        return true;
    });
    if (isChanged)
        ShowChange(editor);
}

YPointF YEnvelopeGraph::GetFineWay(const YGraphEditor& editor, YPoint place) const {
    constexpr double kFine = 0.0001;  // of what is shown, for each pixel
    const YGraphRanges ranges = GetRanges();
    const YGraphView& view = editor.GetView();
    return {(place.x - last_.x) * kFine * (ranges.maxX - ranges.minX) * (view.toX - view.fromX),
            (last_.y - place.y) * kFine * (ranges.maxY - ranges.minY) * (view.toY - view.fromY)};
}

void YEnvelopeGraph::DragPoints(const YGraphEditor& editor, YEnvelope& envelope, const YSystemEvent& event) {
    std::vector<Point>& points = envelope.points;
    const int index = drag_.foundIndex;
    const Point held = points[index];
    const bool isSelection = drag_.kind == Drag::Kind::Selection;
    if (event.modifiers.Shift()) {
        const YPointF way = GetFineWay(editor, event.point);
        drag_.moved = {drag_.moved.x + way.x, drag_.moved.y + way.y};
    } else if (isSelection && !envelope.snapToGridX && !envelope.snapToGridY) {
        // As far as the pointer, which needn't have met the middle of the held point.
        drag_.moved = {(event.point.x - drag_.foundAt.x) / GetMapping().GetPixelsPerX(),
                       (event.point.y - drag_.foundAt.y) / GetMapping().GetPixelsPerY()};
    } else {
        const YPointF target = ToValues(editor, event.point, true);
        drag_.moved = {target.x - held.x, target.y - held.y};
    }

    // A point stops at its neighbours. A selection passes them and stops at the edge, or it would be pressed together.
    const auto moves = [&](const Point& point, Point::Flag fixed) {
        return (isSelection ? point.Has(Point::Selected) : &point == &points[index]) &&
               !((point.flags | held.flags) & fixed) && !point.Has(Point::Locked);
    };
    const YGraphRanges ranges = GetRanges();
    double left = ranges.minX - held.x, right = ranges.maxX - held.x;
    if (isSelection) {
        for (const Point& point : points)
            if (moves(point, Point::FixedX)) {
                left = std::max(left, envelope.minX - point.x);
                right = std::min(right, envelope.maxX - point.x);
            }
    } else {
        if (index > 0)
            left = std::max(left, points[index - 1].x + kGap - held.x);
        if (index + 1 < std::ssize(points))
            right = std::min(right, points[index + 1].x - kGap - held.x);
    }
    const double x = left <= right ? std::clamp(drag_.moved.x, left, right) : 0;
    const double y = std::clamp(held.y + drag_.moved.y, ranges.minY, ranges.maxY) - held.y;
    for (Point& point : points) {
        if (moves(point, Point::FixedX))
            point.x += x;
        if (moves(point, Point::FixedY))
            point.y += y;
    }
    if (!isSelection)
        return;
    const Point moved = points[index];
    std::ranges::stable_sort(points, {}, &Point::x);
    drag_.index = static_cast<int>(std::ranges::find(points, moved) - points.begin());
}

void YEnvelopeGraph::DragCurvature(YEnvelope& envelope, YPoint place) const {
    Point& from = envelope.points[drag_.index];
    const Point& to = envelope.points[drag_.index + 1];
    const YEnvelopeBending bending = YEnvelopeBending::Of(from.type);
    if (bending.isRelative) {
        const int up = drag_.foundAt.y - place.y;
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

void YEnvelopeGraph::DragSegment(const YGraphEditor& editor, YEnvelope& envelope, const YSystemEvent& event) {
    if (event.modifiers.Shift() || event.modifiers.Control())
        drag_.moved.y += GetFineWay(editor, event.point).y;
    else
        drag_.moved.y = FindWayOfSegment(editor, envelope, event.point);
    MoveSegment(envelope, drag_.index, drag_.moved.y);
}

void YEnvelopeGraph::MoveSegment(YEnvelope& envelope, int index, double up) {
    for (int i : {index, index + 1})
        if (Point& point = envelope.points[i]; !point.Has(Point::FixedY) && !point.Has(Point::Locked))
            point.y = std::clamp(point.y + up, envelope.minY, envelope.maxY);
}

// How far the segment's ends must go for the drawn line to pass under the pointer. Smoothing and the scale of its owner
// may take the line much further than the ends, or less far, so this is found by trying. The shortest way counts: once
// the line is at an edge, the ends would else go on by leaps.
double YEnvelopeGraph::FindWayOfSegment(const YGraphEditor& editor, const YEnvelope& envelope, YPoint place) const {
    constexpr int kTries = 20;
    constexpr double kFurthest = 3;    // times the way of the pointer, where the line hardly follows
    constexpr double kInside = 0.001;  // of the segment; its ends may belong to a jump
    constexpr double kNear = 0.0001;   // of the range; on the scale of decibels no line arrives at the edge
    constexpr int kNeighbours = 4;     // on each side; others have no part in the line there, and the sound waits
    const YPointF target = ToValues(editor, place, true);
    const int first = std::max(drag_.index - kNeighbours, 0), index = drag_.index - first;
    YEnvelope part = envelope;
    part.points.erase(part.points.begin(), part.points.begin() + first);
    part.points.resize(std::min<size_t>(part.points.size(), index + 2 + kNeighbours));
    const double from = part.points[index].x, to = part.points[index + 1].x;
    const double x = std::clamp(target.x, std::lerp(from, to, kInside), std::lerp(from, to, 1 - kInside));
    const auto getMissing = [&](double up) {
        YEnvelope tried = part;
        MoveSegment(tried, index, up);
        return target.y - MakeView(editor, std::move(tried)).GetValueAt(x);
    };
    const double direction = getMissing(0) < 0 ? -1 : 1;
    const bool isAtEdge = target.y <= envelope.minY || target.y >= envelope.maxY;
    const double near = isAtEdge ? kNear * (envelope.maxY - envelope.minY) : 0;
    const double pixels = std::hypot(place.x - drag_.foundAt.x, place.y - drag_.foundAt.y);
    const double furthest = kFurthest * pixels / std::abs(GetMapping().GetPixelsPerY());
    double low = 0, high = furthest;
    for (int i = 0; i < kTries; i++) {
        const double middle = (low + high) / 2;
        (direction * getMissing(direction * middle) > near ? low : high) = middle;
    }
    return direction * std::min(high + near, furthest);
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
    size_t count = 0;
    Edit(editor, [&](YEnvelope& envelope) {
        drag.index = Insert(editor, envelope, place, 0);
        count = envelope.points.size();
        return drag.index >= 0;
    });
    drag.Begin(CopyEnvelope().points, place);
    // Where there was no room between two others, the new point is gone again.
    const bool isThere = drag.index >= 0 && drag.found.size() == count;
    drag_ = isThere && editor.IsPressed(native::Button::Left) ? drag : Drag();
}

int YEnvelopeGraph::Insert(const YGraphEditor& editor, YEnvelope& envelope, YPoint place, int direction) const {
    std::vector<Point>& points = envelope.points;
    if (static_cast<int64_t>(points.size()) >= maximumPoints)
        return -1;
    YPointF values = ToValues(editor, place, true);
    // The first column shows the first point, so a new one there is only seen behind all before the second column.
    if (values.x < envelope.minX + kSame) {
        const double second = envelope.minX + 1 / GetMapping().GetPixelsPerX();
        const auto behind = std::ranges::lower_bound(points, second - kSame, {}, &Point::x);
        if (behind != points.begin())
            values.x = std::max(values.x, std::prev(behind)->x);
    }
    // Behind those at the same place, but before one at the right edge, as there is no room behind it.
    const auto next = std::ranges::lower_bound(points, std::min(values.x + kSame, envelope.maxX), {}, &Point::x);
    int index = static_cast<int>(next - points.begin());
    Point point;
    if (!points.empty()) {  // the new point looks like the one before
        const Point& model = points[std::max(index - 1, 0)];
        point.type = model.type;
        point.smoothingType = model.smoothingType;
        point.flags = model.flags & Point::kDefaultFlags;
    }
    point.x = next == points.end() ? values.x : std::min(values.x, next->x - kGap);
    point.y = values.y;
    // The line is drawn through the middle of each column and would miss a point that is rounded up and has others just
    // before it. At the left edge it leaves them room.
    if (index > 0 && points[index - 1].x > point.x - kSame)
        point.x = std::max(point.x - kGap / 4, envelope.minX + index * kGap);
    points.insert(points.begin() + index, point);
    // The others make room, even locked ones, or their order would be lost.
    for (int i = index; i > 0 && points[i - 1].x > points[i].x - kGap; i--)
        points[i - 1].x = points[i].x - kGap;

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
    const YRect& plot = mapping.GetPlot();
    place.x = std::clamp(place.x, plot.left, plot.right);
    previousX = std::clamp(previousX, plot.left, plot.right);
    Edit(editor, [&](YEnvelope& envelope) {
        const YSpan columns = GetColumns(plot, place.x, previousX);
        double first = columns.first, last = columns.last;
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
            const double pixel = std::round(mapping.ToPixelX(point.x));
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
    YSpan columns = GetColumns(GetMapping().GetPlot(), place.x, previousX);
    if (previousX == place.x)
        columns.first = std::max(columns.first, place.x);
    Edit(editor, [&](YEnvelope& envelope) {
        return std::erase_if(envelope.points, [&](const Point& point) {
                   const double pixel = std::round(GetMapping().ToPixelX(point.x));
                   return pixel >= columns.first && pixel <= columns.last && IsFree(point);
               }) > 0;
    });
}
