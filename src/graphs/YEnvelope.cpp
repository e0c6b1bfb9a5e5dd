/*
 * Keeps the points of a drawn curve within its ranges and in order of x, stores and loads them,
 * and does the editing steps on them. Loading ends in NormalizePoints, which clamps the points,
 * moves free ones apart and sorts where needed; NormalizeForDocument rounds them first. Offset and
 * FitToRange change coordinates without this, so their caller has to call NormalizePoints
 * afterwards. FindSegment and the smoothing zones take the order of x for granted. Values of the
 * curve come from YEnvelopeComputer.
 */
#include "graphs/YEnvelope.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "graphs/YEnvelopeComputer.h"

namespace {

constexpr double kNudge = 1e-10;  // free points stay this far apart

using Point = YEnvelope::Point;

// Wholly fixed points come first among those with the same x.
bool ComesBefore(const Point& a, const Point& b) {
    constexpr uint8_t kFixed = Point::FixedX | Point::FixedY;
    return a.x != b.x ? a.x < b.x : a.Has(kFixed) && !b.Has(kFixed);
}

bool IsFree(const Point& point) { return !point.Has(Point::FixedX) && !point.Has(Point::Locked); }

}  // namespace

void Point::Serialize(YXMLArchive& archive) {
    archive.Value(u"x", x, 0);
    archive.Value(u"y", y, 0);
    archive.Value(u"c", c, 0);
    archive.Value(u"cx", cx, 0);
    c = std::clamp(c, -1.0, 1.0);
    cx = std::clamp(cx, -1.0, 1.0);

    int typeNumber = static_cast<int>(type);
    // The default depends on c, so c has to be read first: without a stored type, c = 0 gives
    // Quartic (1) and c = 0.5 gives Power (2).
    archive.Value(u"Type", typeNumber, c == 0 ? 1 : 2);
    // An unknown number becomes Quartic, because the computer raises an error for a type out of
    // range.
    const bool isKnown = typeNumber >= 0 && typeNumber < YEnumCount<YEnvelopePointType>;
    type = isKnown ? static_cast<YEnvelopePointType>(typeNumber) : YEnvelopePointType::Quartic;

    YXMLItem& item = archive.GetItem();
    if (archive.IsSaving())
        item.SetAttributeInt(u"Flags", flags);
    else if (item.HasAttribute(u"Flags"))
        flags = static_cast<uint8_t>(item.GetAttributeInt(u"Flags"));
    else  // older documents
        flags = static_cast<uint8_t>(item.GetAttributeInt(u"fixed")) | kDefaultFlags;

    int smoothing = static_cast<int>(smoothingType);
    archive.Value(u"SmoothingType", smoothing, 0);
    smoothingType = static_cast<YEnvelopeSmoothingType>(smoothing);
    // The flags must be known by now: with LockSides only SmoothX1 is stored, and the right side
    // is taken from it.
    archive.Value(u"SmoothX1", smoothX1, 0);
    if (Has(LockSides))
        smoothX2 = smoothX1;
    else
        archive.Value(u"SmoothX2", smoothX2, 0);
    smoothX1 = std::clamp(smoothX1, 0.0, 1.0);
    smoothX2 = std::clamp(smoothX2, 0.0, 1.0);
}

void YEnvelope::Serialize(YXMLArchive& archive) {
    archive.Value(u"DrawingMode", drawingMode, false);
    archive.Value(u"SnapToGridX", snapToGridX, false);
    archive.Value(u"SnapToGridY", snapToGridY, false);
    archive.Value(u"OverrideUnitsX", overrideUnitsX, 0);
    archive.Value(u"OverrideUnitsY", overrideUnitsY, 0);
    // Without stored ranges the owner must set them before loading, since NormalizePoints clamps
    // the loaded points to them.
    if (rangesStored) {
        archive.Value(u"MinX", minX, 0);
        archive.Value(u"MinY", minY, 0);
        archive.Value(u"MaxX", maxX, 1);
        archive.Value(u"MaxY", maxY, 1);
    }
    archive.Items(u"Point", points, [](YXMLArchive& item, Point& point) {
        Point copy = point;  // saving changes nothing, because the sound may be reading the curve
        copy.Serialize(item);
        if (!item.IsSaving())
            point = copy;
    });
    if (!archive.IsSaving())
        NormalizePoints();
}

// By arithmetic instead of text, as the sound waits while a long curve is drawn.
double YEnvelope::Round(double value) {
    constexpr int kDigits = 12;
    constexpr std::array kPowers{1e0,  1e1,  1e2,  1e3,  1e4,  1e5,  1e6,  1e7,  1e8,  1e9,  1e10, 1e11,
                                 1e12, 1e13, 1e14, 1e15, 1e16, 1e17, 1e18, 1e19, 1e20, 1e21, 1e22};  // all exact
    if (value == 0)
        return 0;
    // Leaves 12 significant digits: 1234.5678901234 starts in the thousands, so 11 - 3 = 8
    // decimals remain.
    const int decimals = kDigits - 1 - static_cast<int>(std::floor(std::log10(std::abs(value))));
    // From 1e11 on no decimals are left and the value becomes a whole number; below 1e-11 the
    // scale stays at 1e22, so smaller values keep fewer digits.
    const double scale = kPowers[std::clamp<int>(decimals, 0, kPowers.size() - 1)];
    return std::round(value * scale) / scale;
}

void YEnvelope::NormalizeForDocument() {
    for (int turn = 0; turn < 2; turn++) {  // points that the first turn moved apart have got new digits
        // Rounding can push points together or out of the ranges, so NormalizePoints has to come
        // after it.
        for (Point& point : points)
            for (double* number : {&point.x, &point.y, &point.c, &point.cx, &point.smoothX1, &point.smoothX2})
                *number = Round(*number);
        NormalizePoints();
    }
}

void YEnvelope::NormalizePoints() {
    const auto limit = [](double value, double min, double max) { return std::max(std::min(value, max), min); };
    for (Point& point : points) {
        point.x = limit(point.x, minX, maxX);
        if (maxX - point.x < kNudge / 2)  // documents round the end, and others could stand behind it
            point.x = maxX;
        point.y = limit(point.y, minY, maxY);
    }
    const auto isInOrder = [this] { return std::ranges::is_sorted(points, {}, &Point::x); };
    const bool wasInOrder = isInOrder();

    // A free point stops just before a neighbour that it reaches; where there is no room left, it is removed.
    for (size_t i = 0; i < points.size();) {
        Point& point = points[i];
        bool fits = true;
        if (IsFree(point)) {
            if (i > 0 && points[i - 1].x >= point.x) {
                point.x = points[i - 1].x + kNudge;
                fits = point.x <= maxX;
            }
            if (fits && i + 1 < points.size() && point.x >= points[i + 1].x) {
                // Take minX = 0, a fixed point at 0 and two free ones also at 0. The first free
                // one would get -1e-10, which is below its first of 1e-10, so it stays at 1e-10,
                // and the next turn moves the second to 2e-10. Before a fixed neighbour at 0 it
                // would keep -1e-10 and be removed.
                const double first = minX + static_cast<double>(i) * kNudge;  // with room for all before it
                point.x = points[i + 1].x - kNudge;
                if (point.x < first && IsFree(points[i + 1]))
                    point.x = first;  // and the next one makes room
                fits = point.x >= minX;
            }
        }
        if (fits)
            i++;
        else
            points.erase(points.begin() + i);
    }
    if (!wasInOrder || !isInOrder())  // a point may have stopped before one that moved on
        SortPointsByX();
}

// By insertion: the list is nearly in order, and this may run on the audio thread, where nothing is allocated.
void YEnvelope::SortPointsByX() {
    // All points before this one are sorted already. upper_bound puts it behind its equals, so
    // points that compare equal keep their order.
    for (auto point = points.begin(); point != points.end(); ++point)
        std::rotate(std::upper_bound(points.begin(), point, *point, ComesBefore), point, point + 1);
}

void YEnvelope::SetLine(double startY, double endY) {
    Point start;
    start.x = minX;
    start.y = startY;
    start.flags |= Point::FixedX;
    Point end = start;
    end.x = maxX;
    end.y = endY;
    points = {start, end};
}

double YEnvelope::GetValueAt(double x) const { return YEnvelopeComputer(*this).Evaluate(x); }

void YEnvelope::RemoveDuplicatePoints() {
    const auto samePlace = [](const Point& a, const Point& b) { return a.x == b.x && a.y == b.y; };
    points.erase(std::unique(points.begin(), points.end(), samePlace), points.end());
}

int YEnvelope::FindSegment(double x) const {
    const auto next = std::ranges::find_if(points, [x](const Point& point) { return x < point.x; });
    // With points at 0, 0.5 and 1, x = 0.5 gives 1 and x = -1 gives -1; from x = 1 on the result
    // is 3, not 2.
    return next == points.end() ? static_cast<int>(points.size()) : static_cast<int>(next - points.begin()) - 1;
}

YEnvelope::Range YEnvelope::GetSmoothingZone(std::span<const Point> points, int index) {
    const double x = points[index].x;
    const bool first = index == 0;
    const bool last = index + 1 == static_cast<int>(points.size());
    if (first && last)
        return {x, x};
    // Half the way to each neighbour, so that two rounded corners can meet but not overlap.
    // Neighbours at 0 and 1 and a point at 0.4 give 0.2 to 0.7, or 0.2 to 0.6 with Proportional.
    double left = first ? 0 : (x - points[index - 1].x) / 2;
    double right = last ? 0 : (points[index + 1].x - x) / 2;
    // An end point borrows the distance from its only neighbour, so its zone reaches beyond the
    // curve.
    if (first)
        left = right;
    if (last)
        right = left;
    if (points[index].Has(Point::Proportional))
        left = right = std::min(left, right);
    return {x - left, x + right};
}

YEnvelope::Range YEnvelope::GetSmoothingRange(std::span<const Point> points, int index) {
    const Point& point = points[index];
    const Range zone = GetSmoothingZone(points, index);
    return {std::lerp(point.x, zone.from, point.smoothX1), std::lerp(point.x, zone.to, point.GetRightSmoothing())};
}

void YEnvelope::Offset(double dx, double dy, bool moveRanges) {
    for (Point& point : points) {
        point.x += dx;
        point.y += dy;
    }
    if (!moveRanges)
        return;
    minX += dx;
    maxX += dx;
    minY += dy;
    maxY += dy;
}

void YEnvelope::FitToRange() {
    if (points.size() < 2)
        return;
    // These are copies, not references into points, so the loop can overwrite the points they came
    // from.
    const auto [lowest, highest] = std::ranges::minmax(points, {}, &Point::y);
    const double height = highest.y - lowest.y;
    if (height <= 0)
        return;
    // With heights from 0.2 to 0.7 and a range of 0 to 1, a height of 0.45 becomes 0.5.
    for (Point& point : std::span(points).subspan(1))
        point.y = minY + (point.y - lowest.y) * (maxY - minY) / height;
}

int YEnvelope::CountSelected() const {
    return static_cast<int>(
        std::ranges::count_if(points, [](const Point& point) { return point.Has(Point::Selected); }));
}

void YEnvelope::SelectAll() {
    for (Point& point : points)
        point.flags |= Point::Selected;
}

void YEnvelope::DeselectAll() {
    for (Point& point : points)
        point.flags &= ~Point::Selected;
}

void YEnvelope::DeleteSelected() {
    // Either flag keeps a point. It takes two calls, because Has wants all the given bits at once.
    std::erase_if(points, [](const Point& point) {
        return point.Has(Point::Selected) && !point.Has(Point::FixedX) && !point.Has(Point::FixedY);
    });
}
