/*
 * Checks the curves that run through the points of an envelope. A point's type, c and cx shape the
 * segment from it to the next point, and its smoothing rounds the corner at the point itself.
 * YEnvelopeComputer is built from an envelope and then evaluated at single places or asked to fill
 * a row of values; GetValueAt asks the envelope directly. The expected values come from formulas,
 * from a straight or unscaled counterpart, or from limits that the curve must not leave.
 */
#include "graphs/YEnvelopeComputer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace {

using Type = YEnvelopePointType;

YEnvelope MakeEnvelope(std::vector<YEnvelope::Point> points) {
    YEnvelope envelope;
    envelope.points = std::move(points);
    return envelope;
}

// The segment runs from (0, 0) to (1, 1), so the value of the curve is the bare value of its
// shape. The type of the second point plays no part, as no segment follows it.
YEnvelope MakeSegment(Type type, double c, double cx = 0) {
    return MakeEnvelope({{.x = 0, .y = 0, .c = c, .cx = cx, .type = type}, {.x = 1, .y = 1}});
}

}  // namespace

TEST(EnvelopeComputer, FollowsTheFormulaOfEachType) {
    const double power = std::exp(1.5);
    // With c = 1 the quadratic shape is x * x, and -1 turns it round: 1 - 0.5 * 0.5 = 0.75. Double
    // bends each half by itself: at 0.25, halfway through the first half, it gives 0.5 * 0.5^4 =
    // 0.03125, and at 0.75 the mirrored 1 - 0.03125.
    struct {
        Type type;
        double c;
        double x;
        double y;
    } cases[] = {
        {Type::Quadratic, 0, 0.3, 0.3},      {Type::Quadratic, 1, 0.5, 0.25},
        {Type::Quadratic, -1, 0.5, 0.75},    {Type::Quartic, 1, 0.5, 0.0625},
        {Type::Quartic, -1, 0.5, 0.9375},    {Type::Power, 0.5, 0.5, 1 - std::pow(1 - std::pow(0.5, power), 1 / power)},
        {Type::Double, 1, 0.25, 0.03125},    {Type::Double, 1, 0.75, 0.96875},
        {Type::Stairs, 0.1, 0.9, 0},         {Type::Stairs, 0.25, 0.6, 0.5},
        {Type::Pulses, 0.25, 0.05, 1},       {Type::Pulses, 0.25, 0.2, 0},
        {Type::Saw, 0.25, 0.375, 0.5},       {Type::Saw, -0.25, 0.375, 0.5},
        {Type::Triangles, 0.25, 1.0 / 7, 1}, {Type::Sines, 0.25, 1.0 / 7, 1},
    };
    for (const auto& [type, c, x, y] : cases)
        EXPECT_NEAR(YEnvelopeComputer(MakeSegment(type, c)).Evaluate(x), y, 1e-12)
            << YEnumName(type) << " " << c << " " << x;
}

TEST(EnvelopeComputer, BendsInBothAxes) {
    // The parametric form of the same curve, halfway: control point (0.75, 0.25).
    const double x = 0.25 * 0 + 0.5 * 0.75 + 0.25 * 1;
    // The control point is (0.5 + cx / 2, 0.5 + c / 2), so x is 0.625 and y 0.375 here. With cx =
    // 0 the curve is halfway at x = 0.5, with the same y. With cx = -1 it starts vertically, and
    // solving for its parameter must still work at 0.
    const double y = 0.25 * 0 + 0.5 * 0.25 + 0.25 * 1;
    EXPECT_NEAR(YEnvelopeComputer(MakeSegment(Type::Bezier, -0.5, 0.5)).Evaluate(x), y, 1e-12);
    EXPECT_NEAR(YEnvelopeComputer(MakeSegment(Type::Bezier, -0.5, 0)).Evaluate(0.5), 0.375, 1e-12);
    EXPECT_EQ(YEnvelopeComputer(MakeSegment(Type::Bezier, -0.5, -1)).Evaluate(0), 0);
}

TEST(EnvelopeComputer, HasAValueForEveryX) {
    YEnvelope empty;
    empty.minY = -80;
    empty.maxY = 0;
    // Without points the value is the middle of the range: (-80 + 0) / 2.
    EXPECT_EQ(empty.GetValueAt(3), -40);
    EXPECT_EQ(MakeEnvelope({{.x = 0.5, .y = 0.7}}).GetValueAt(-9), 0.7);
    const YEnvelope step =
        MakeEnvelope({{.x = 0, .y = 0.2}, {.x = 0.5, .y = 0.2}, {.x = 0.5, .y = 0.9}, {.x = 1, .y = 0.9}});
    // Where two points share an x, the later one counts. Before the first and behind the last
    // point their values go on. The places are asked for in no order, so Evaluate must not rely on
    // a rising x.
    YEnvelopeComputer computer(step);
    EXPECT_EQ(computer.Evaluate(0.5), 0.9);
    EXPECT_EQ(computer.Evaluate(0.499), 0.2);
    EXPECT_EQ(computer.Evaluate(7), 0.9);
    EXPECT_EQ(computer.Evaluate(-7), 0.2);
}

// The knee of a compressor in decibels: ratio 3 above -40 dB, rounded from -45 to -35 dB.
TEST(EnvelopeComputer, RoundsAroundAPoint) {
    // The rounding reaches 0.25 times half the shorter neighbouring segment to each side: 0.25 *
    // 40 / 2 = 5 dB. Though only smoothX1 is given, both sides are rounded.
    YEnvelope curve =
        MakeEnvelope({{.x = -140, .y = -140}, {.x = -40, .y = -40, .smoothX1 = 0.25}, {.x = 0, .y = -40 + 40.0 / 3}});
    struct {
        double level;
        double gain;
    } cases[] = {{-45, 0}, {-40, -5.0 / 3 / 2}, {-35, -10.0 / 3}, {0, -80.0 / 3}, {-100, 0}};
    // Halfway through the knee the curve lies at -45 / 4 - 40 / 2 - 38.33 / 4 = -40.83, which is
    // the gain of -5/6 in the table. Both kinds of smoothing must meet the same values there and
    // at the ends.
    for (auto type : {YEnvelopeSmoothingType::Bezier, YEnvelopeSmoothingType::Cubic}) {
        curve.points[1].smoothingType = type;
        for (auto [level, gain] : cases)
            EXPECT_NEAR(curve.GetValueAt(level) - level, gain, 1e-9) << level << " dB, " << YEnumName(type);
    }
}

TEST(EnvelopeComputer, JoinsSmoothlyToItsNeighbours) {
    // The middle point is the lowest: the curve is level there.
    YEnvelope curve = MakeEnvelope({{.x = 0, .y = 1, .type = Type::SmoothByPoints},
                                    {.x = 0.5, .y = 0, .type = Type::SmoothByPoints},
                                    {.x = 1, .y = 1}});
    // A straight segment would already be at 0.002 here, so the narrow limit shows that the curve
    // leaves the point level.
    EXPECT_NEAR(curve.GetValueAt(0.501), 0, 1e-4);
    // Between segments of slope 1 and 2 a smooth one takes over both slopes, so it sags.
    curve = MakeEnvelope({{.x = 0, .y = 0},
                          {.x = 0.25, .y = 0.25, .type = Type::SmoothBySegments},
                          {.x = 0.75, .y = 0.5},
                          {.x = 1, .y = 1}});
    // The straight line would be at 0.375 in the middle. The slopes taken over from both sides
    // shift that by width * (first slope - second slope) / 8, here down by 0.0625.
    EXPECT_NEAR(curve.GetValueAt(0.5), 0.375 + 0.5 * (1 - 2) / 8, 1e-12);
}

// Two points at the same place, or almost, as the editor puts them.
TEST(EnvelopeComputer, IsLevelBesideAStep) {
    // With a distance of 1e-9 the slope between the two points is 3e8. If it entered the slope of
    // the neighbouring segments, they would shoot far away instead of staying level.
    for (const double distance : {0.0, 1e-10, 1e-9})
        for (const double height : {0.3, -0.3}) {
            const YEnvelope curve =
                MakeEnvelope({{.x = 0, .y = 0.5, .type = Type::SmoothByPoints},
                              {.x = 0.5, .y = 0.5, .type = Type::SmoothByPoints},
                              {.x = 0.5 + distance, .y = 0.5 + height, .type = Type::SmoothByPoints},
                              {.x = 1, .y = 0.5 + height}});
            for (const double x : {0.1, 0.25, 0.49, 0.51, 0.75, 0.9})
                EXPECT_NEAR(curve.GetValueAt(x), x < 0.5 ? 0.5 : 0.5 + height, 1e-9)
                    << distance << ", " << height << ": " << x;
        }
}

// These segments end almost vertically; what follows must not take that over.
TEST(EnvelopeComputer, StaysInThePictureBehindASteepSegment) {
    const struct {
        Type type;
        double c, cx;
    } cases[] = {{Type::Power, 0.02, 0}, {Type::Power, 0.3, 0}, {Type::Power, 1, 0},     {Type::Power, -0.3, 0},
                 {Type::Power, -1, 0},   {Type::Bezier, -1, 1}, {Type::Bezier, 0, 0.9},  {Type::Bezier, 1, -1},
                 {Type::Saw, 0.5, 0},    {Type::Saw, -1, 0},    {Type::Triangles, 1, 0}, {Type::Sines, -1, 0}};
    for (const auto& [type, c, cx] : cases) {
        const YEnvelope::Point steep{.x = 0.3, .y = 0.3, .c = c, .cx = cx, .type = type};
        // The steep segment lies between two smooth ones, so its slope is tested both at its
        // start, where the first one ends, and at its end, where the last one begins.
        const YEnvelope smooth = MakeEnvelope({{.type = Type::SmoothBySegments},
                                               steep,
                                               {.x = 0.6, .y = 0.6, .type = Type::SmoothBySegments},
                                               {.x = 0.9, .y = 0.9}});
        // Rounded only to one side.
        const YEnvelope rounded =
            MakeEnvelope({{}, steep, {.x = 0.6, .y = 0.6, .smoothX2 = 1, .flags = 0}, {.x = 0.9, .y = 0.9}});
        for (const YEnvelope& curve : {smooth, rounded})
            for (double x = 0; x <= 1; x += 0.001) {
                const double y = curve.GetValueAt(x);
                // The points lie between 0 and 0.9, so the curve may overshoot them by no more
                // than 0.05.
                ASSERT_TRUE(y > -0.05 && y < 0.95)
                    << YEnumName(type) << " " << c << " " << cx << ": " << x << ", " << y;
            }
    }
}

TEST(EnvelopeComputer, BendsNoHigherBehindASteepSegmentThanBehindAStraightOne) {
    // Returns the highest value of the smooth segment from 0.4 to 1. It takes over the slope of
    // the segment before it and so rises above its end points. With c = 0 that segment is
    // straight, and this top is the limit for all the others.
    const auto getTop = [](double c) {
        YEnvelopeComputer computer(MakeEnvelope({{.x = 0, .y = 0.1, .c = c, .type = Type::Power},
                                                 {.x = 0.4, .y = 0.7, .type = Type::SmoothBySegments},
                                                 {.x = 1, .y = 0.8}}));
        std::vector<double> values(1000);
        computer.FillDouble(values, 0.4, 0.0006);
        return *std::ranges::max_element(values);
    };
    for (const double c : {0.02, 0.3, 1.0, -0.3})
        EXPECT_LE(getTop(c), getTop(0) + 1e-6) << c;
}

TEST(EnvelopeComputer, FillsRampsAcrossItems) {
    // The segment from 0.1 to 0.11 gets about 14 values at the smallest step, while the larger
    // steps can jump over it and over whole points. Filling starts before the first point and,
    // with the larger steps, runs far beyond the last.
    const YEnvelope curve = MakeEnvelope({{.x = 0, .y = 0, .c = 0.5},
                                          {.x = 0.1, .y = 1, .c = 0.5, .type = Type::Saw},
                                          {.x = 0.11, .y = 0.4, .smoothX1 = 0.5},
                                          {.x = 0.8, .y = 0.2, .c = -1, .type = Type::Double},
                                          {.x = 1, .y = 1}});
    for (double step : {0.0007, 0.05, 0.3}) {
        float values[1500];
        YEnvelopeComputer(curve).FillFloat(values, -0.1, step);
        // A second computer gives the values to compare with, so nothing that filling may leave
        // behind can affect them.
        YEnvelopeComputer single(curve);
        for (int i = 0; i < 1500; i++)
            ASSERT_NEAR(values[i], single.Evaluate(-0.1 + i * step), 1e-6) << step << " " << i;
    }
}

// An envelope that is counted in samples reaches some millions.
TEST(EnvelopeComputer, HasTheSameShapeInEveryUnit) {
    for (int type = 0; type < YEnumCount<Type>; type++)
        for (const auto smoothing : {YEnvelopeSmoothingType::Bezier, YEnvelopeSmoothingType::Cubic}) {
            // Only x is scaled, so the curve must keep its values at the scaled places. Each type
            // stands once between a smooth segment and a rounded corner, where slopes, which
            // shrink as the unit grows, are passed on.
            const auto make = [=](double unit) {
                return MakeEnvelope({{.type = Type::SmoothBySegments},
                                     {.x = 2 * unit, .y = 0.4, .c = 0.3, .cx = 0.2, .type = static_cast<Type>(type)},
                                     {.x = 5 * unit, .y = 1, .smoothX1 = 0.3, .smoothingType = smoothing},
                                     {.x = 7 * unit, .y = 0.5, .type = Type::SmoothBySegments},
                                     {.x = 10 * unit}});
            };
            YEnvelopeComputer seconds(make(1));
            for (const double unit : {48000.0, 192000.0, 1e7, 1e10}) {
                YEnvelopeComputer samples(make(unit));
                // Starting at 0.003 keeps the places off the points themselves, where rounding in
                // the larger units could pick the other side.
                for (double x = 0.003; x < 10; x += 0.01)
                    ASSERT_NEAR(samples.Evaluate(x * unit), seconds.Evaluate(x), 2e-3)
                        << YEnumName(static_cast<Type>(type)) << " " << unit << ": " << x;
            }
        }
}

TEST(EnvelopeComputer, KnowsFromWhereOnItIsZero) {
    // Stands for a curve that does not stay at zero, also when it is zero for a while and rises
    // only at its last point.
    constexpr double never = 1.7e308;
    const struct {
        const char* name;
        std::vector<YEnvelope::Point> points;
        double from;
    } cases[] = {
        {"falls to zero", {{.y = 1}, {.x = 1}}, 1},
        {"jumps to zero", {{.y = 1}, {.x = 2, .y = 1}, {.x = 2}, {.x = 3}}, 2},
        {"stairs", {{.y = 1, .c = 0.5, .type = Type::Stairs}, {.x = 2}, {.x = 3}}, 2},
        {"swings between zeros", {{.y = 1}, {.x = 1, .type = Type::SmoothBySegments}, {.x = 2}, {.x = 3}}, 2},
        {"rounded", {{.y = 1}, {.x = 1, .smoothX1 = 0.5}, {.x = 3}}, 1.25},
        {"a flat shape", {{.y = 1}, {.x = 1, .c = 0.5, .type = Type::Sines}, {.x = 2}}, 1},
        {"ends above zero", {{}, {.x = 1}, {.x = 2, .y = 1}}, never},
        {"jumps up at its end", {{}, {.x = 1}, {.x = 1, .y = 1}}, never},
    };
    for (const auto& [name, points, from] : cases)
        EXPECT_DOUBLE_EQ(YEnvelopeComputer(MakeEnvelope(points)).GetZeroFrom(), from) << name;
}

TEST(EnvelopeComputer, KeepsItsCurveWhenANewOneIsBroken) {
    YEnvelopeComputer computer(MakeSegment(Type::Quadratic, 0));
    YEnvelope broken = MakeSegment(static_cast<Type>(12), 0);
    // Build has to refuse the unknown type before it gives up the old curve, which is a straight
    // line and still returns x itself.
    EXPECT_THROW(computer.Build(broken), YException);
    EXPECT_EQ(computer.Evaluate(0.25), 0.25);
}
