#include "effect/YTransferCurve.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <memory_resource>

namespace {

constexpr double kFloor = -140;     // dB; the curve hangs from here
constexpr double kSilence = -1000;  // dB; becomes the level 0
constexpr double kSame = 1e-9;      // dB; where two things meet, the last digits of their numbers decide nothing

struct Breakpoint {  // levels in dB
    double x;
    double slopeBelow = 0;  // of the segment that ends here, when an expander acts below this point
    double ratioAbove = 1;  // the segment that starts here rises by 1 / ratio
    double knee = 0;
    double range = YTransferProcessor::kUnlimitedRange;
    double y = kFloor;
};
using Breakpoints = std::pmr::vector<Breakpoint>;  // on the stack: parameters change while the sound runs

double ToDecibels(double level) { return std::max(20 * std::log10(level), kSilence); }
double ToLevel(double dB) { return dB >= kFloor ? std::pow(10, dB / 20) : 0; }

// Hosts and documents round all numbers. The curve uses fewer digits than they keep, so it stays the same.
double Round(double number) {
    constexpr double kSteps = 1e4;
    return number < YTransferProcessor::kInfiniteRatio ? std::round(number * kSteps) / kSteps : number;
}

void Shift(Breakpoints& points, int end, double dB) {
    for (int i = 0; i < end; i++)
        points[i].y += dB;
}

// What takes over where the processor at this point ends: the one below goes on, unless its range is over as well.
double GetRatioBelow(const Breakpoints& points, int index) {
    const Breakpoint& before = points[index - 1];
    const bool isOver = before.x + before.range <= points[index].x + kSame;
    return isOver ? 1 : before.ratioAbove;
}

// Everything between the lowest point and this one goes; the expander reaches the floor in between.
int StartAtFloor(Breakpoints& points, int index) {
    const Breakpoint point = points[index];
    Breakpoint start = point;
    start.x = point.x - (point.y - kFloor) / point.slopeBelow;
    start.y = kFloor;
    points.erase(points.begin() + 1, points.begin() + index);
    points.insert(points.begin() + 1, start);
    return 2;  // where the point stands now
}

// Bends the curve down below this point; answers the index at which it stands afterwards.
int ApplyExpander(Breakpoints& points, int index) {
    const Breakpoint point = points[index];
    const Breakpoint before = points[index - 1];
    const bool unlimited = point.range == YTransferProcessor::kUnlimitedRange;
    const double reach = unlimited ? kFloor : point.x - point.range;
    const bool endsInSegment = reach > before.x + kSame || before.ratioAbove != 1;
    if (!endsInSegment) {
        const double startY = point.y - point.slopeBelow * (point.x - before.x);
        if (startY < kFloor - kSame)
            return StartAtFloor(points, index);
        Shift(points, index, startY - before.y);
        return index;
    }

    Breakpoint end = point;
    end.x = std::max(reach, (before.x + point.x) / 2);
    end.y = point.y - (point.x - end.x) * point.slopeBelow;
    end.range = YTransferProcessor::kUnlimitedRange;
    if (end.y <= kFloor + kSame)
        return StartAtFloor(points, index);
    const double present = before.y + (end.x - before.x) / before.ratioAbove;
    points[index].ratioAbove = GetRatioBelow(points, index);
    Shift(points, index, end.y - present);
    points.insert(points.begin() + index, end);
    return index + 1;
}

// Past its range a compressor lets go: the curve rises as it did below the threshold.
void EndRange(Breakpoints& points, int index) {
    const Breakpoint& point = points[index];
    const bool isLast = index + 1 == static_cast<int>(points.size());
    if (isLast || point.x + point.range >= points[index + 1].x - kSame)
        return;
    const Breakpoint end{.x = point.x + point.range, .ratioAbove = GetRatioBelow(points, index), .knee = point.knee};
    points.insert(points.begin() + index + 1, end);
}

void ComputeOutputs(Breakpoints& points) {
    for (int i = 1; i < static_cast<int>(points.size()); i++) {
        const Breakpoint& before = points[i - 1];
        points[i].y = before.y + (points[i].x - before.x) / before.ratioAbove;
        if (points[i].slopeBelow > 0)
            i = ApplyExpander(points, i);
        else
            EndRange(points, i);
    }
}

void CutAtFloor(Breakpoints& points) {
    const auto first = std::ranges::find_if(points, [](const Breakpoint& point) { return point.y >= kFloor; });
    if (first == points.begin() || first == points.end())
        return;
    Breakpoint& before = *(first - 1);
    // Never past the end, or the silence would stand behind it.
    before.x = std::lerp(before.x, first->x, (kFloor - before.y) / (first->y - before.y));
    for (auto point = points.begin(); point != first; ++point)
        point->y = kFloor;
}

void ApplyGate(Breakpoints& points, const YTransferGate& gate) {
    const double x = Round(ToDecibels(gate.threshold));
    const double bottom = Round(ToDecibels(gate.bottom));
    auto next =
        std::find_if(points.begin() + 1, points.end() - 1, [x](const Breakpoint& point) { return point.x >= x; });
    const Breakpoint& before = *(next - 1);
    const double width = next->x - before.x;
    const double y = width > 0 ? std::lerp(before.y, next->y, (x - before.x) / width) : before.y;
    points.erase(points.begin() + 1, next);
    const Breakpoint opened{.x = x, .knee = gate.knee, .y = y};
    const Breakpoint closed{.x = x - gate.size, .knee = gate.knee, .y = bottom};
    points.insert(points.begin() + 1, {closed, opened});
    points[0].y = std::min(points[0].y, bottom);
}

void ExtendLastSegment(Breakpoints& points) {
    constexpr double kFarAbove = 64;  // dB
    const Breakpoint& last = points.back();
    const Breakpoint& before = *(points.end() - 2);
    if (last.x <= before.x)
        return;
    const double y = std::lerp(before.y, last.y, (kFarAbove - before.x) / (last.x - before.x));
    points.push_back({.x = kFarAbove, .y = y});
}

}  // namespace

double YBuildTransferCurve(std::span<const YTransferProcessor> processors, const YTransferGate* gate, YEnvelope& curve,
                           double highest, bool goesOn) {
    double lowest = std::numeric_limits<double>::infinity();
    std::array<std::byte, 8192> memory;
    std::pmr::monotonic_buffer_resource resource(memory.data(), memory.size());
    Breakpoints points({{.x = kFloor}}, &resource);
    const auto insert = [&](const Breakpoint& point) {
        points.insert(std::ranges::upper_bound(points, point.x, {}, &Breakpoint::x), point);
    };
    for (const YTransferProcessor& processor : processors) {
        Breakpoint point{
            .x = Round(ToDecibels(processor.threshold)), .knee = processor.knee, .range = Round(processor.range)};
        (processor.expander ? point.slopeBelow : point.ratioAbove) = Round(processor.ratio);
        insert(point);
        lowest = std::min(lowest, processor.threshold);
    }
    insert({.x = highest});

    ComputeOutputs(points);
    CutAtFloor(points);
    if (gate)
        ApplyGate(points, *gate);
    if (goesOn)
        ExtendLastSegment(points);

    curve.points.assign(1, {});
    for (const Breakpoint& point : points)
        curve.points.push_back(
            {.x = ToLevel(point.x), .y = ToLevel(point.y), .smoothX1 = point.knee, .smoothX2 = point.knee});
    curve.SortPointsByX();
    curve.RemoveDuplicatePoints();
    curve.points.front().flags |= YEnvelope::Point::FixedX;
    curve.points.back().flags |= YEnvelope::Point::FixedX;
    return lowest;
}

void YTakeCurveAsShape(const YEnvelope& curve, YTransferMode mode, YEnvelope& shape) {
    const auto toScale = [mode](double level) { return YTransferGain::ToScale(level, mode); };
    shape.points.clear();
    for (YEnvelope::Point point : curve.points) {
        if (!shape.points.empty() && shape.points.back().y < 1 && point.y > 1) {  // crosses 0 dB on its way
            const YEnvelope::Point& before = shape.points.back();
            const double share = (toScale(1) - toScale(before.y)) / (toScale(point.y) - toScale(before.y));
            const double x = std::lerp(toScale(before.x), toScale(point.x), share);
            shape.points.push_back({.x = YTransferGain::FromScale(x, mode), .y = 1});
        }
        point.y = std::min(point.y, 1.0);
        shape.points.push_back(point);
    }
    for (YEnvelope::Point& point : shape.points) {
        point.x = std::sqrt(point.x);
        point.y = std::sqrt(point.y);
    }
}

constexpr double kStep = 5;  // dB

// Silence has no place on a scale of decibels. So where the left end is lifted above it, or bends smoothly to the next
// point, the way there is made of many short ones, or its line in decibels would raise all that is quiet.
static bool NeedsLeftEnd(const std::vector<YEnvelope::Point>& points) {
    if (points.size() < 2 || points[0].x != 0)
        return false;
    const bool isSmooth =
        points[0].type == YEnvelopePointType::SmoothBySegments || points[0].type == YEnvelopePointType::SmoothByPoints;
    return points[0].y > 0 || (isSmooth && 2 * ToDecibels(points[1].x) > kFloor + kStep);
}

static void AddLeftEnd(const YEnvelope& shape, YEnvelopeComputer& computer, YEnvelope& curve) {
    computer.Build(shape);
    const auto add = [&](double dB) {
        const double level = std::pow(10, dB / 20);
        const double root = std::clamp(computer.Evaluate(std::sqrt(level)), shape.minY, shape.maxY);
        curve.points.push_back({.x = level, .y = root * root});
    };
    const double end = 2 * ToDecibels(shape.points[1].x) - 1;  // so close, the slope is that of the next point
    for (double dB = kFloor; dB < end; dB += kStep)
        add(dB);
    if (end > kFloor)
        add(end);
}

double YBuildDrawnTransferCurve(const YEnvelope& shape, YTransferMode mode, YEnvelopeComputer& computer,
                                YEnvelope& curve) {
    const std::vector<YEnvelope::Point>& points = shape.points;
    const bool addsLeftEnd = mode == YTransferMode::Logarithmic && NeedsLeftEnd(points);
    curve.points.clear();
    if (addsLeftEnd)
        AddLeftEnd(shape, computer, curve);
    double place = 0;
    for (YEnvelope::Point point : std::span(points).subspan(addsLeftEnd ? 1 : 0)) {
        // On the scale of decibels the points of a jump could stand too far apart to be one.
        if (place == 0 || point.x - place > YEnvelopeComputer::kSamePlace)
            place = point.x;
        point.x = place * place;
        point.y *= point.y;
        curve.points.push_back(point);
    }
    // A shape taken over from processors begins with a point at -140 dB, which hosts round. That is still silence,
    // unless the shape rises from there straight to its end.
    constexpr double kSilence = 1e-10, kFaint = 3.3e-4;
    const auto next =
        std::ranges::find_if(points, [](const auto& point) { return point.x > kFaint && point.y > kSilence; });
    const double least = points.end() - next == 1 ? kSilence : kFaint;
    const auto heard = std::ranges::find_if(points, [least](const auto& point) { return point.y > least; });
    return heard == points.end() ? std::numeric_limits<double>::infinity() : heard->x * heard->x;
}
