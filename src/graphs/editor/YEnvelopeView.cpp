/*
 * Turns a curve into places on the screen and finds which part of it lies under the pointer. The
 * constructor settles how values are computed, either by the owner's line or by YEnvelopeComputer,
 * and GetValueAt and GetRows both go through that one function. So the painted line, the handles
 * that lie on it and the search for a segment follow the same shape. Painting and searching also
 * share the tests for crowding and level segments: a handle or bar that isn't offered can't be hit
 * either. Find puts the searches in order of precedence.
 */
#include "graphs/editor/YEnvelopeView.h"

#include <cmath>

using Point = YEnvelope::Point;

namespace {

// Pixels before scaling, on each side.
constexpr double kPointReach = 5, kHandleReach = 4, kCurveReach = 2, kBarReach = 8;
// In pixels before scaling, like the reaches above.
constexpr double kLeastRoom = 6;  // between two points, for what belongs to them
constexpr double kLeastRise = 3;  // with less, nobody sees whether a segment is bent

}  // namespace

YEnvelopeBending YEnvelopeBending::Of(YEnvelopePointType type) {
    using Type = YEnvelopePointType;
    if (type == Type::SmoothBySegments || type == Type::SmoothByPoints)
        return {.isRelative = true};
    // Relies on the order of the enumerators: except for Bezier, types before Stairs have their
    // handle on the curve, while those from Stairs on place it by the curvatures. A new type must
    // go on the right side of Stairs.
    return {.usesX = type == Type::Bezier, .usesY = true, .isRelative = type != Type::Bezier && type < Type::Stairs};
}

// The mapping is kept by reference and must outlive the view.
YEnvelopeView::YEnvelopeView(YEnvelope envelope, const YGraphMapping& mapping, double scale, double lineWidth,
                             YEnvelopeLine line)
    : envelope_(std::move(envelope)), mapping_(mapping), scale_(scale), lineWidth_(lineWidth), line_(std::move(line)) {
    if (!line_)
        line_ = [computer = YEnvelopeComputer(envelope_)](std::span<float> values, double x, double step) mutable {
            computer.FillFloat(values, x, step);
        };
}

YPointF YEnvelopeView::GetPoint(int index) const {
    const Point& point = envelope_.points[index];
    return {mapping_.ToPixelX(point.x), mapping_.ToPixelY(point.y)};
}

bool YEnvelopeView::IsShown(YPointF place) const {
    // Lets a point on the border count in spite of rounding: with the plot's left at 10, a place
    // at 8.5 is shown and one at 8.4 isn't.
    constexpr double kBeyond = 1.5;
    const YRect& plot = mapping_.GetPlot();
    return place.x >= plot.left - kBeyond && place.x < plot.right + kBeyond && place.y >= plot.top - kBeyond &&
           place.y < plot.bottom + kBeyond;
}

std::optional<YPointF> YEnvelopeView::GetCurvatureHandle(int index) const {
    // The last point begins no segment. This test must come first, since IsLevel reads the next
    // point unchecked.
    if (index + 1 >= GetCount() || IsNextCloserThan(kLeastRoom, index))
        return {};
    const Point &from = envelope_.points[index], &to = envelope_.points[index + 1];
    const YEnvelopeBending bending = YEnvelopeBending::Of(from.type);
    if (IsLevel(index) || (!bending.usesX && !bending.usesY))
        return {};
    // Curvatures run from -1 at this point to 1 at the next, with 0 half way. From 0.2 to 0.6, a
    // curvature of 0.5 gives (1 + 0.5) / 2 = 0.75 of the way, so 0.5.
    YPointF place{std::lerp(from.x, to.x, (1 + from.cx) / 2), std::lerp(from.y, to.y, (1 + from.c) / 2)};
    if (bending.isRelative) {
        constexpr double kJump = 1e-5;
        place.x = (from.x + to.x) / 2;
        // Where the two points stand almost at the same x, the curve jumps, and the handle takes
        // the mean height instead of a value read from the jump.
        place.y = to.x - from.x < kJump ? (from.y + to.y) / 2 : GetValueAt(place.x);
    }
    return YPointF{mapping_.ToPixelX(place.x), mapping_.ToPixelY(place.y)};
}

// An index without a neighbour to the right, even -1, gives false. Callers rely on this when they
// ask about index - 1 or the last point.
bool YEnvelopeView::IsNextCloserThan(double pixels, int index) const {
    return index >= 0 && index + 1 < GetCount() && GetPoint(index + 1).x - GetPoint(index).x < pixels * scale_;
}

bool YEnvelopeView::IsLevel(int index) const {
    return std::abs(GetPoint(index + 1).y - GetPoint(index).y) < kLeastRise * scale_;
}

// Needs a run of six points, five gaps, each gap under 3 scaled pixels. Of six points 2 pixels
// apart at scale 1, the inner four are buried, while the first and last stay visible as ends of
// the crowd.
bool YEnvelopeView::IsPointBuried(int index) const {
    constexpr double kWidth = 3;
    constexpr int kMostSeen = 5;  // as in two narrow cuts side by side
    int first = index, last = index;
    while (last - first < kMostSeen && IsNextCloserThan(kWidth, first - 1))
        first--;
    while (last - first < kMostSeen && IsNextCloserThan(kWidth, last))
        last++;
    // The run alone isn't enough: the last point of a long crowd also finds five gaps, all to its
    // left. So both its own neighbours must be close.
    return last - first == kMostSeen && IsNextCloserThan(kWidth, index) && IsNextCloserThan(kWidth, index - 1);
}

std::optional<YEnvelopeView::Bar> YEnvelopeView::GetSmoothingBar(int index) const {
    if (GetCount() < 2 || IsNextCloserThan(kLeastRoom, index) || IsNextCloserThan(kLeastRoom, index - 1))
        return {};
    const YEnvelope::Range range = YEnvelope::GetSmoothingRange(envelope_.points, index);
    const double middle = GetPoint(index).x, least = kBarReach * scale_;
    // Reaches at least 8 scaled pixels to each side, so that a short range can still be grabbed.
    // At scale 1, a point at 100 with a range from 60 to 103 gets a bar from 60 to 108.
    return Bar{std::min(mapping_.ToPixelX(range.from), middle - least),
               std::max(mapping_.ToPixelX(range.to), middle + least)};
}

double YEnvelopeView::GetValueAt(double x) const {
    float value;
    line_({&value, 1}, x, 1);
    return value;
}

void YEnvelopeView::GetRows(std::span<float> rows, int left) const {
    const double start = mapping_.ToX(left);
    // The step is the distance between two neighbouring columns, which takes for granted that x
    // runs evenly over the plot. The values are then turned into pixel rows in place.
    line_(rows, start, mapping_.ToX(left + 1) - start);
    for (float& row : rows)
        row = static_cast<float>(mapping_.ToPixelY(row));
}

// Expects a row for each column of the plot. A peak between two columns would be lost in the rows,
// so such points are added as extra corners.
std::vector<YPointF> YEnvelopeView::GetLine(std::span<const float> rows) const {
    constexpr double kBeside = 1;  // pixels, from the way between two columns
    const YRect& plot = mapping_.GetPlot();
    std::vector<YPointF> line;
    for (int i = 0; i < plot.Width(); i++)
        line.push_back({plot.left + static_cast<double>(i), rows[i]});
    for (const Point& point : envelope_.points) {
        const double x = mapping_.ToPixelX(point.x);
        if (x <= plot.left - 1 || x >= plot.right + 1)
            continue;
        // A point just left of the plot would give column -1 and is compared with the first one
        // instead.
        const int column = std::max(static_cast<int>(x) - plot.left, 0);
        const auto [top, bottom] = std::minmax(rows[column], rows[std::min(column + 1, plot.Width() - 1)]);
        const double y = mapping_.ToPixelY(GetValueAt(point.x));  // a smoothed point stands beside its curve
        // With rows 50 and 52 beside it, a peak at 20 is added, while one at 49.5 is close enough
        // to be left out.
        if (y < top - kBeside || y > bottom + kBeside)
            line.push_back({x, y});
    }
    // Both parts are sorted by x, provided the envelope's points are. Without the merge the line
    // would run back to the left for the added points.
    std::ranges::inplace_merge(line, line.begin() + plot.Width(), {}, &YPointF::x);
    return line;
}

int YEnvelopeView::FindPoint(YPoint place, bool onlyFree) const {
    constexpr uint8_t kFixed = Point::FixedX | Point::FixedY;
    for (int i = 0; i < GetCount(); i++) {
        const YPointF point = GetPoint(i);
        const bool isThere =
            std::abs(point.x - place.x) <= kPointReach * scale_ && std::abs(point.y - place.y) <= kPointReach * scale_;
        // The first match wins, not the nearest. With onlyFree, a locked or fixed point is passed
        // over, so another one at the same place can still be found.
        if (isThere && IsShown(point) && !(onlyFree && (IsLocked(i) || envelope_.points[i].Has(kFixed))))
            return i;
    }
    return -1;
}

int YEnvelopeView::FindCurvature(YPoint place, bool onlyFree) const {
    for (int i = 0; i + 1 < GetCount(); i++) {
        const auto handle = GetCurvatureHandle(i);
        // The bend belongs to the point where the segment begins, so only that point's lock
        // counts.
        if (handle && IsShown(*handle) && std::abs(handle->x - place.x) <= kHandleReach * scale_ &&
            std::abs(handle->y - place.y) <= kHandleReach * scale_ && !(onlyFree && IsLocked(i)))
            return i;
    }
    return -1;
}

YEnvelopeView::Hit YEnvelopeView::FindSmoothing(YPoint place, bool onlyFree) const {
    const int reach = static_cast<int>(kPointReach * scale_);  // a bar may be longer than what is shown of it
    if (!mapping_.GetPlot().GrownBy(reach).Contains(place))
        return {};
    for (int i = 0; i < GetCount(); i++) {
        const YPointF point = GetPoint(i);
        const auto bar = GetSmoothingBar(i);
        if (bar && IsShown(point) && std::abs(point.y - place.y) <= kPointReach * scale_ && place.x >= bar->left &&
            place.x <= bar->right && !(onlyFree && IsLocked(i)))
            return {place.x < point.x ? Part::SmoothingLeft : Part::SmoothingRight, i};
    }
    return {};
}

// Where other segments have their handle. Bars for smoothing may cover the rest of it.
bool YEnvelopeView::IsMiddleOfLevel(int segment, int x) const {
    const double middle = (GetPoint(segment).x + GetPoint(segment + 1).x) / 2;
    return IsLevel(segment) && std::abs(middle - x) <= kHandleReach * scale_;
}

int YEnvelopeView::FindSegment(YPoint place, bool onlyFree) const {
    // A thicker line is hit from farther away: width 1 at scale 1 gives 2 pixels, width 3 at scale
    // 2 gives 8.
    const int reach = static_cast<int>(std::lround((kCurveReach + lineWidth_ - 1) * scale_));
    const YRect& plot = mapping_.GetPlot();
    if (envelope_.points.empty() ||
        !YRect{plot.left, plot.top - reach, plot.right, plot.bottom + reach}.Contains(place))
        return -1;
    const int segment = envelope_.FindSegment(mapping_.ToX(place.x));
    // There is no segment before the first point or after the last. A segment has two ends, so a
    // lock on either one keeps it from being free.
    if (segment < 0 || segment + 1 >= GetCount() || (onlyFree && (IsLocked(segment) || IsLocked(segment + 1))))
        return -1;
    std::vector<float> rows(2 * reach + 1);  // steep curves are hit from the side, too
    GetRows(rows, place.x - reach);
    const auto [top, bottom] = std::ranges::minmax(rows);
    // With a reach of 2 and rows from 40 to 90 in the five columns around the pointer, any place
    // from 38 to 92 hits.
    return place.y >= std::round(top) - reach && place.y <= std::round(bottom) + reach ? segment : -1;
}

YEnvelopeView::Hit YEnvelopeView::Find(YPoint place, bool onlyFree) const {
    if (const int point = FindPoint(place, onlyFree); point >= 0)
        return {Part::Point, point};
    if (const int segment = FindCurvature(place, onlyFree); segment >= 0)
        return {Part::Curvature, segment};
    const int segment = FindSegment(place, onlyFree);
    const Hit smoothing = FindSmoothing(place, onlyFree);
    // Bars win over the segment beneath them, except in the middle of a level one. No handle is
    // offered there, so that spot is kept for taking the segment itself.
    if (segment >= 0 && (smoothing.part == Part::Nothing || IsMiddleOfLevel(segment, place.x)))
        return {Part::Segment, segment};
    return smoothing;
}
