/*
 * Turns the points of an envelope into a list of pieces, each a formula with its coefficients and
 * the x where it ends, and evaluates them singly or in runs. Build makes the pieces in spare_ and
 * swaps them in last, so an error leaves the old curve in place. Builder makes the plain segments
 * first, then the smooth ones, which may need their neighbours' slopes, then the joints that round
 * the points. Evaluate and Fill find the piece with MoveTo, which starts from index_, the piece
 * used last; so reading changes the object, and threads can't share one without a lock.
 */
#include "graphs/YEnvelopeComputer.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

namespace {

using Item = YEnvelopeComputer::Item;
using Kind = Item::Kind;
using Point = YEnvelope::Point;

// Just below the largest double. It ends the last piece, and is GetZeroFrom's answer for a curve
// that doesn't end in zero.
constexpr double kForever = 1.7e308;
constexpr double kFlat = 1e-20;
constexpr double kSlopeStep = 1e-10;
constexpr double kSlopeShare = 5e-13;  // of x; a smaller step would be lost in rounding

double Polynomial(const double* a, double u) { return a[0] + u * (a[1] + u * (a[2] + u * (a[3] + u * a[4]))); }

double PolynomialSlope(const double* a, double u) { return a[1] + u * (2 * a[2] + u * (3 * a[3] + u * 4 * a[4])); }

// Hands the item's formula to a function, so that a loop over many x chooses it only once.
template <class Use>
void WithFormula(const Item& item, Use use) {
    const double* a = item.a.data();
    const double x0 = item.startX;
    switch (item.kind) {
        case Kind::Polynomial:
            use([=](double x) { return Polynomial(a, x - x0); });
            break;
        case Kind::Double:
            use([=, split = item.split](double x) {
                const double u = x - x0;
                return u < split ? Polynomial(a, u) : Polynomial(a + 5, u - split);
            });
            break;
        case Kind::Bezier:
            use([=](double x) {
                const double u = x - x0;
                // Solves a[4]t² + 2a[3]t = u for t. This form of the root doesn't divide by a[4],
                // which is 0 when the control point is halfway in x. The tiny summand avoids 0 / 0
                // at the start when a[3] is 0, and max catches a radicand that rounding made
                // negative.
                const double t = u / (a[3] + std::sqrt(std::max(0.0, a[3] * a[3] + a[4] * u)) + 1e-300);
                return a[0] + t * (a[1] + t * a[2]);
            });
            break;
        case Kind::Power:  // start, height, 1 / width, power, 1 / power
            use([=](double x) {
                // Rounding, or an x before the start, could make either base negative, and a
                // fractional power of that is NaN.
                const double t = std::max(0.0, (x - x0) * a[2]);
                return a[0] + a[1] * (1 - std::pow(std::max(0.0, 1 - std::pow(t, a[3])), a[4]));
            });
            break;
        case Kind::Stairs:  // start, stair height, 1 / stair width
            // The last stair stays below the end height: from 0 to 1 in 4 stairs the levels are 0,
            // 0.25, 0.5 and 0.75, and the next point brings 1.
            use([=](double x) { return a[0] + std::trunc((x - x0) * a[2]) * a[1]; });
            break;
        case Kind::Pulses:  // first level, second level, 1 / half period
            use([=](double x) { return std::fmod(std::trunc((x - x0) * a[2]), 2) == 0 ? a[0] : a[1]; });
            break;
        case Kind::Saw:  // from, height, teeth for each unit of x
            use([=](double x) { return a[0] + a[1] * std::fmod((x - x0) * a[2], 1); });
            break;
        case Kind::Triangles:  // from, height, half periods for each unit of x
            use([=](double x) { return a[0] + a[1] * (1 - std::abs(std::fmod((x - x0) * a[2], 2) - 1)); });
            break;
        case Kind::Sines:  // middle, amplitude, angle for each unit of x
            use([=](double x) { return a[0] + a[1] * std::sin((x - x0) * a[2] - std::numbers::pi / 2); });
            break;
    }
}

Item MakeConstant(double startX, double endX, double value) { return {endX, startX, Kind::Polynomial, {value}}; }

// Rises from 0 to 1 with u from 0 to 1; bends late for c > 0, early for c < 0. Coefficients of u, u^2, u^3, u^4.
std::array<double, 4> QuarticShape(double c) {
    // The negative case is the positive one turned by half a turn: u = 0.5 gives 0.28125 for c =
    // 0.5 and 0.71875 for c = -0.5. At c = 1 or -1 the steep end has 4 times the slope of the
    // straight line.
    if (c > 0)
        return {1 - c, 0, 0, c};
    return {1 - 3 * c, 6 * c, -4 * c, c};
}

void SetQuartic(double* a, double startY, double width, double height, double c) {
    a[0] = startY;
    double power = 1;
    // Divided by the powers of the width, so that the formula can take x - startX as it is.
    for (int i = 0; i < 4; i++) {
        power *= width;
        a[i + 1] = height * QuarticShape(c)[i] / power;
    }
}

Item MakeBezier(double x0, double y0, double controlX, double controlY, double x1, double y1) {
    const double k = controlX - x0;
    const double g = x0 - 2 * controlX + x1;
    return {x1, x0, Kind::Bezier, {y0, 2 * (controlY - y0), y0 - 2 * controlY + y1, k, g}};
}

Item MakeHermite(double x0, double y0, double slope0, double x1, double y1, double slope1) {
    const double width = x1 - x0;
    const double height = y1 - y0;
    const double a2 = (3 * height - width * (2 * slope0 + slope1)) / (width * width);
    const double a3 = (height - width * width * a2 - width * slope0) / (width * width * width);
    return {x1, x0, Kind::Polynomial, {y0, slope0, a2, a3}};
}

Item MakeCurve(const Point& p, const Point& q) {
    const double width = q.x - p.x;
    const double height = q.y - p.y;
    const bool usesCx = p.type == YEnvelopePointType::Bezier;
    if (std::abs(height) < kFlat)
        return MakeConstant(p.x, q.x, p.y);
    if (std::abs(p.c) < kFlat && (!usesCx || std::abs(p.cx) < kFlat))
        return {q.x, p.x, Kind::Polynomial, {p.y, height / width}};

    Item item{q.x, p.x};
    switch (p.type) {
        case YEnvelopePointType::Quadratic: {
            // The start has the slope of the straight line times 1 - c, and the square term makes
            // up the rest: c = 1 starts level, c = -1 twice as steep.
            const double slope = height / width * (1 - p.c);
            item.a = {p.y, slope, (height - slope * width) / (width * width)};
            return item;
        }
        case YEnvelopePointType::Quartic:
            SetQuartic(item.a.data(), p.y, width, height, p.c);
            return item;
        case YEnvelopePointType::Power: {
            // c from -1 to 1 gives a power from about 0.05 to 20; towards 0 it nears 1, the
            // straight line.
            const double power = std::exp(3 * p.c);
            item.kind = Kind::Power;
            item.a = {p.y, height, 1 / width, power, 1 / power};
            return item;
        }
        case YEnvelopePointType::Bezier:
            // c and cx put the control point anywhere in the rectangle between both points: 0 and
            // 0 is its middle, cx = 1 the x of the next point. It never leaves that width, so x
            // grows with t and can be solved for it.
            return MakeBezier(p.x, p.y, p.x + width * (p.cx + 1) / 2, p.y + height * (p.c + 1) / 2, q.x, q.y);
        default:  // Double
            item.kind = Kind::Double;
            item.split = width / 2;
            SetQuartic(item.a.data(), p.y, width / 2, height / 2, p.c);
            // The opposite curvature makes this half the first one turned around the middle, so
            // the slopes agree where they meet.
            SetQuartic(item.a.data() + 5, p.y + height / 2, width / 2, height / 2, -p.c);
            return item;
    }
}

Item MakeRepeating(const Point& p, const Point& q) {
    const int count = YEnvelopeComputer::GetRepeatCount(p.c);
    const double width = q.x - p.x;
    // A negative c swaps the two heights, so saw, triangles and sines then start from the height
    // of the next point.
    const double low = p.c >= 0 ? p.y : q.y;
    const double height = p.c >= 0 ? q.y - p.y : p.y - q.y;
    Item item{q.x, p.x};
    switch (p.type) {
        case YEnvelopePointType::Stairs:
            if (count <= 1)
                return MakeConstant(p.x, q.x, p.y);
            item.kind = Kind::Stairs;
            item.a = {p.y, (q.y - p.y) / count, count / width};
            return item;
        case YEnvelopePointType::Pulses:
            item.kind = Kind::Pulses;
            item.a = {p.c > kFlat ? q.y : p.y, p.c > kFlat ? p.y : q.y, 2 * count / width};
            return item;
        case YEnvelopePointType::Saw:
            item.kind = Kind::Saw;
            item.a = {low, height, count / width};
            return item;
        case YEnvelopePointType::Triangles:
            item.kind = Kind::Triangles;
            // An odd number of half periods, so that the shape starts at one height and ends at
            // the other: a count of 3 takes 5 of them.
            item.a = {low, height, (2 * count - 1) / width};
            return item;
        default:  // Sines
            item.kind = Kind::Sines;
            item.a = {low + height / 2, height / 2, (2 * count - 1) * std::numbers::pi / width};
            return item;
    }
}

// The slope with which a cubic goes on from another segment; its own ends are joined by a line of slope `own`. Some
// kinds end much steeper than they look, and a cubic that took this over would leave the picture.
double SoftSlope(const Item& item, double x, double (Item::*getSlope)(double) const, double own) {
    constexpr double kSteepest = 3;  // times its own line a cubic stays between its ends
    const auto limit = [](double slope, double steepest) { return std::clamp(slope, -steepest, steepest); };
    if (item.kind == Kind::Power) {  // vertical at one end, but soon as steep as it looks
        constexpr double kEnd = 0.05;
        const double width = 1 / item.a[2];
        const double inside = std::clamp(x, item.startX + kEnd * width, item.startX + (1 - kEnd) * width);
        const double straight = std::abs(item.a[1] / width);
        return limit((item.*getSlope)(inside), std::max(straight, kSteepest * std::abs(own)));
    }
    const double slope = (item.*getSlope)(x);
    // The comparison relies on the order of Kind. The slope stays between 0 and 3 times own, so it
    // never runs against the line: with own = 2, a slope of 40 becomes 6 and -40 becomes 0.
    if (item.kind >= Kind::Saw)  // they go up and down many times
        return std::clamp(slope, std::min(0.0, kSteepest * own), std::max(0.0, kSteepest * own));
    if (item.kind != Kind::Bezier)
        return slope;
    constexpr double kSteepestBezier = 4;  // times its straight line, as a quartic can be
    return limit(slope, kSteepestBezier * std::abs((item.a[1] + item.a[2]) / (2 * item.a[3] + item.a[4])));
}

bool IsSmooth(YEnvelopePointType type) {
    return type == YEnvelopePointType::SmoothBySegments || type == YEnvelopePointType::SmoothByPoints;
}

bool IsJump(const Point& p, const Point& q) { return std::abs(q.x - p.x) <= YEnvelopeComputer::kSamePlace; }

// The slope of the curve through the middle one of three points; level beside a jump and where that one is the lowest.
double SlopeThrough(const Point& a, const Point& b, const Point& c) {
    // MakeSmooth passes the same point twice at either end of the curve; that counts as a jump, so
    // the curve starts or ends level there.
    if (IsJump(a, b) || IsJump(b, c) || b.y - kFlat <= std::min(a.y, c.y))
        return 0;
    return ((c.y - b.y) / (c.x - b.x) + (b.y - a.y) / (b.x - a.x)) / 2;
}

// Builds item i for the way to point i; items[0] leads to the first point, the last one goes on for ever.
class Builder {
public:
    Builder(const std::vector<Point>& points, std::vector<Item>& items, double mostSwing)
        : points_(points), count_(static_cast<int>(points.size())), items_(items), mostSwing_(mostSwing) {
        items_.clear();
    }

    void Build() {
        for (const Point& point : points_)
            if (static_cast<unsigned>(point.type) >= static_cast<unsigned>(YEnumCount<YEnvelopePointType>))
                YRaise(u"Invalid control point type.");
        // Has no width, but MoveTo also stays on it for an x before the first point, where the
        // curve keeps that point's height.
        items_.push_back(MakeConstant(points_[0].x, points_[0].x, points_[0].y));
        for (int i = 1; i < count_; i++)
            items_.push_back(MakeItem(points_[i - 1], points_[i]));
        items_.push_back(MakeConstant(points_.back().x, kForever, points_.back().y));
        // Needs the plain pieces first, and goes from left to right, so that the piece on the left
        // is finished when its slope is asked for.
        for (int i = 1; i < count_; i++)
            if (IsPending(i))
                MakeSmooth(i);
        RoundPoints();
    }

private:
    static Item MakeItem(const Point& p, const Point& q) {
        if (IsJump(p, q) || IsSmooth(p.type))
            return MakeConstant(p.x, q.x, p.y);
        return p.type >= YEnvelopePointType::Stairs ? MakeRepeating(p, q) : MakeCurve(p, q);
    }

    bool IsPending(int i) const {
        return i > 0 && i < count_ && IsSmooth(points_[i - 1].type) && !IsJump(points_[i - 1], points_[i]);
    }

    void MakeSmooth(int i) {
        const Point& p = points_[i - 1];
        const Point& q = points_[i];
        double slope0;
        double slope1;
        if (p.type == YEnvelopePointType::SmoothBySegments) {
            const double own = (q.y - p.y) / (q.x - p.x);
            slope0 = SoftSlope(items_[i - 1], p.x, &Item::GetSlopeLeft, own);
            // A smooth piece on the right is still a level placeholder at this time, so this one
            // ends level.
            slope1 = IsPending(i + 1) ? 0 : SoftSlope(items_[i + 1], q.x, &Item::GetSlopeRight, own);
        } else {
            slope0 = SlopeThrough(points_[std::max(i - 2, 0)], p, q);
            slope1 = SlopeThrough(p, q, points_[std::min(i + 1, count_ - 1)]);
        }
        items_[i] = MakeCubic(p.x, p.y, slope0, q.x, q.y, slope1);
    }

    Item MakeCubic(double x0, double y0, double slope0, double x1, double y1, double slope1) const {
        const double own = (y1 - y0) / (x1 - x0);
        // With mostSwing = 0.1, width 2 and a level line, room is 0.2; slopes of 0.2 and -0.2 then
        // lift the middle by 0.05 each, 0.1 together. Only bulges upwards are limited, and a slope
        // of 0 stays allowed.
        const double room = 4 * mostSwing_ / (x1 - x0);  // for each slope, as both may lift the middle
        return MakeHermite(x0, y0, std::min(slope0, std::max(own + room, 0.0)), x1, y1,
                           std::max(slope1, std::min(own - room, 0.0)));
    }

    // Puts a joint around every point that asks for one.
    void RoundPoints() {
        // Backwards, since a joint shifts the pieces behind it: for the points still to come,
        // items_[i] must lead to point i and items_[i + 1] away from it.
        for (int i = count_ - 1; i >= 0; i--) {
            const bool jumps =
                (i > 0 && IsJump(points_[i - 1], points_[i])) || (i + 1 < count_ && IsJump(points_[i], points_[i + 1]));
            if (jumps)
                continue;
            if (const std::optional<Item> joint = MakeJoint(i)) {
                // Only this endX is cut. The piece behind the joint keeps its startX, because its
                // formula counts from there and MoveTo looks at endX alone.
                items_[i].endX = joint->startX;
                items_.insert(items_.begin() + i + 1, *joint);
            }
        }
    }

    std::optional<Item> MakeJoint(int i) const {
        const Point& point = points_[i];
        if (std::abs(point.smoothX1) < 1e-5 && std::abs(point.smoothX2) < 1e-5)
            return {};
        const auto [left, right] = YEnvelope::GetSmoothingRange(points_, i);
        const Item& before = items_[i];
        const Item& after = items_[i + 1];
        const double leftY = before.GetValue(left);
        const double rightY = after.GetValue(right);
        if (left >= right || (leftY == rightY && leftY == point.y))
            return {};
        const double own = (rightY - leftY) / (right - left);
        const double softLeft = SoftSlope(before, left, &Item::GetSlopeLeft, own);
        const double softRight = SoftSlope(after, right, &Item::GetSlopeRight, own);
        // The Bezier gets the unlimited slopes, so that it joins both pieces without a corner;
        // only kinds from Saw on are limited here too.
        const double leftSlope = before.kind >= Kind::Saw ? softLeft : before.GetSlopeLeft(left);
        const double rightSlope = after.kind >= Kind::Saw ? softRight : after.GetSlopeRight(right);

        // The tangents of both ends meet this far from the left end.
        const double meet = (leftY - rightY - rightSlope * (left - right)) / (rightSlope - leftSlope);
        // Parallel tangents divide by zero, and the infinite or NaN result fails this test, which
        // leaves the cubic. Slopes of 1 and -1 at equal heights, 2 apart, meet at 1, in the
        // middle.
        const bool meetInside = meet >= 1e-10 && meet <= right - left - 1e-10;
        if (point.smoothingType == YEnvelopeSmoothingType::Bezier && meetInside)
            return MakeBezier(left, leftY, left + meet, leftY + leftSlope * meet, right, rightY);
        return MakeCubic(left, leftY, softLeft, right, rightY, softRight);
    }

    const std::vector<Point>& points_;
    const int count_;
    std::vector<Item>& items_;
    const double mostSwing_;
};

}  // namespace

double Item::GetValue(double x) const {
    double value = 0;
    WithFormula(*this, [&](auto formula) { value = formula(x); });
    return value;
}

static double GetSlopeStep(double x) { return std::max(kSlopeStep, kSlopeShare * std::abs(x)); }

double Item::GetSlopeLeft(double x) const { return GetSlope(x, x - GetSlopeStep(x)); }

double Item::GetSlopeRight(double x) const { return GetSlope(x, x + GetSlopeStep(x)); }

double Item::GetSlope(double x, double near) const {
    switch (kind) {
        case Kind::Polynomial:
            return PolynomialSlope(a.data(), x - startX);
        case Kind::Stairs:
        case Kind::Pulses:
            return 0;
        case Kind::Saw:
            return a[1] * a[2];  // also at the edge of a tooth
        default:
            return (GetValue(near) - GetValue(x)) / (near - x);
    }
}

int YEnvelopeComputer::GetRepeatCount(double curvature) {
    // A curvature of 1 gives 64, 0.25 gives 4 and 0 still 1. The sign is lost here; MakeRepeating
    // looks at it separately.
    return std::max(static_cast<int>(std::floor(64 * curvature * curvature + 0.5)), 1);
}

// One piece before each point and one behind the last; and each point may have a joint.
void YEnvelopeComputer::Reserve(size_t points) {
    items_.reserve(2 * points + 1);
    spare_.reserve(2 * points + 1);
}

void YEnvelopeComputer::Build(const YEnvelope& envelope, double mostSwing) {
    Reserve(envelope.points.size());
    if (envelope.points.size() > 1)
        Builder(envelope.points, spare_, mostSwing).Build();
    else
        spare_.assign(
            1, MakeConstant(0, kForever,
                            envelope.points.empty() ? (envelope.minY + envelope.maxY) / 2 : envelope.points[0].y));
    items_.swap(spare_);
    index_ = 0;
}

double YEnvelopeComputer::GetZeroFrom() const {
    const auto isZero = [](const Item& item) {
        const size_t heights = item.kind < Kind::Power ? item.a.size() : 2;  // widths follow
        return std::ranges::all_of(std::span(item.a).first(heights), [](double height) { return height == 0; });
    };
    double from = kForever;
    // With unrounded points of height 1, 0 and 0 at x = 0, 1 and 2, the pieces from x = 1 on are
    // zero and the result is 1.
    for (auto item = items_.rbegin(); item != items_.rend() && isZero(*item); item++)
        from = item + 1 != items_.rend() ? item[1].endX : item->startX;
    return from;
}

void YEnvelopeComputer::MoveTo(double x) {
    const int last = static_cast<int>(items_.size()) - 1;
    // A piece holds from the end of the one before it up to, but not including, its own endX. So
    // pieces without width are passed over, and exactly at a jump the later point counts.
    while (index_ > 0 && items_[index_ - 1].endX > x)
        index_--;
    while (index_ < last && items_[index_].endX <= x)
        index_++;
}

double YEnvelopeComputer::Evaluate(double x) {
    MoveTo(x);
    return items_[index_].GetValue(x);
}

template <class T>
void YEnvelopeComputer::Fill(std::span<T> out, double x, double step) {
    const int last = static_cast<int>(items_.size()) - 1;
    for (size_t done = 0; done < out.size();) {
        const double start = x + static_cast<double>(done) * step;
        MoveTo(start);
        const Item& item = items_[index_];
        const double left = static_cast<double>(out.size() - done);
        // The number of values before endX: from 0.75 to 1 in steps of 0.1 there are 3. It is at
        // least 1, so that the loop also gets on with a negative step; the last piece takes all
        // that is left.
        const double inItem = index_ == last ? left : std::max(std::ceil((item.endX - start) / step), 1.0);
        const std::span<T> run = out.subspan(done, static_cast<size_t>(std::min(inItem, left)));
        WithFormula(item, [&](auto formula) {
            for (size_t i = 0; i < run.size(); i++)
                run[i] = static_cast<T>(formula(start + static_cast<double>(i) * step));
        });
        done += run.size();
    }
}

// The template is defined in this file only, so another element type needs a line here too.
template void YEnvelopeComputer::Fill(std::span<float>, double, double);
template void YEnvelopeComputer::Fill(std::span<double>, double, double);
