/*
 * Checks how the points of a drawn curve appear to a host as parameters with positions from 0 to
 * 1. Values go in through SetParameter, as a host sends them, or straight into the envelope, as a
 * user draws them. After onChange.CallHandlers the overridden SendAutomation has recorded what the
 * host would hear. OnStateLoaded takes the present curve as the starting point, so what was set up
 * by hand before it isn't reported.
 */
#include "plugin/ParameterEnvelope.h"

#include <gmock/gmock.h>

#include <cmath>

#include "plugin/FakePlugin.h"
#include "plugin/YPlugin.h"

namespace {

class Plugin : public FakePlugin {
public:
    void SendAutomation(int index, double position) override { sent.emplace_back(index, position); }
    std::vector<std::pair<int, double>> sent;
};

// A curve with three points in a range that isn't 0 to 1.
class ParameterEnvelopeFixture : public testing::Test {
protected:
    // Each point takes four places in a row, so a place is the sum of a point and a quality:
    // Point3 + Y is 9.
    enum { X, Y, Curvature, Smoothness, Point2 = 4, Point3 = 8, Point4 = 12 };

    // Runs after all the members are built, so parameters meets an envelope whose points come
    // later. Position p stands for x = -10 + 20p and y = 4p.
    ParameterEnvelopeFixture() {
        envelope.minX = -10;
        envelope.maxX = 10;
        envelope.maxY = 4;
        envelope.SetLine(0, 4);
        YEnvelope::Point middle;
        middle.y = 1;
        envelope.points.insert(envelope.points.begin() + 1, middle);
    }

    // What parameters points to has to stand before it, as members are built in this order and
    // destroyed in reverse.
    YEnvelope envelope;
    YEvent<YOnNotifyParams> onChange;
    YRelaxed<bool> isDrawn = true;
    YPlugin effect;
    Plugin plugin;
    ParameterEnvelope parameters{plugin,
                                 effect,
                                 {.type = YSpecialParameterInfo::Type::Envelope,
                                  .name = u"Curve",
                                  .envelope = &envelope,
                                  .onChange = &onChange,
                                  .isDrawn = &isDrawn}};
};

}  // namespace

TEST_F(ParameterEnvelopeFixture, PositionsMoveThePoint) {
    const struct {
        int place;
        double position;
        const char* name;
        const char* text;
    } cases[] = {{Point2 + X, 0.75, "Point 2 X", "75.0%"},
                 {Point2 + Y, 0.5, "Point 2 Y", "50.0%"},
                 {Point2 + Curvature, 0.25, "Point 2 curvature", "-50.0%"},
                 {Point2 + Smoothness, 0.3, "Point 2 smoothness", "30.0%"}};
    for (const auto& [place, position, name, text] : cases) {
        parameters.SetParameter(place, position);
        EXPECT_NEAR(parameters.GetParameter(place), position, 1e-12) << name;
        EXPECT_EQ(parameters.GetParameterName(place), YString(name));
        EXPECT_EQ(parameters.GetParameterValueNameFrom01(place, position), YString(text));
        EXPECT_NEAR(parameters.ParseParameterValueName(place, YString(text)).value_or(-1), position, 1e-12) << text;
    }
    // 0.75 of the way from -10 to 10 is 5, half of 4 is 2, and curvature runs from -1 to 1, so
    // 0.25 becomes -0.5. One smoothness drives both sides of the point.
    const YEnvelope::Point& point = envelope.points[1];
    EXPECT_DOUBLE_EQ(point.x, 5);
    EXPECT_DOUBLE_EQ(point.y, 2);
    EXPECT_DOUBLE_EQ(point.c, -0.5);
    EXPECT_DOUBLE_EQ(point.smoothX1, 0.3);
    EXPECT_DOUBLE_EQ(point.smoothX2, 0.3);
}

TEST_F(ParameterEnvelopeFixture, PointsStayBetweenTheirNeighbours) {
    for (double position : {1.0, 0.0}) {
        parameters.SetParameter(Point2 + X, position);
        ASSERT_EQ(envelope.points.size(), 3u);
        EXPECT_LT(envelope.points[0].x, envelope.points[1].x);
        EXPECT_LT(envelope.points[1].x, envelope.points[2].x);
        // The gap to the neighbour has to be tiny: 1e-9 of the range is 2e-8 in x.
        EXPECT_NEAR(parameters.GetParameter(Point2 + X), position, 1e-9);
    }
}

// A host tells them one after the other, and in any order.
TEST_F(ParameterEnvelopeFixture, PointsThatAHostMovesAtOnceAllArrive) {
    const auto getX = [&](int point) { return parameters.GetParameter(point); };
    envelope.points.insert(envelope.points.end() - 1, YEnvelope::Point{.x = 5});
    envelope.points.insert(envelope.points.end() - 1, YEnvelope::Point{.x = 7.5});
    parameters.OnStateLoaded();
    const struct {
        std::vector<int> order;
        double x2, x3, x4;
    } cases[] = {{{Point2, Point3, Point4}, 0.85, 0.9, 0.95},
                 {{Point4, Point3, Point2}, 0.1, 0.2, 0.3},
                 {{Point3, Point2, Point4}, 0.4, 0.7, 0.8},
                 {{Point3, Point4, Point2}, 0.05, 0.1, 0.15}};
    // Each case starts where the last one ended, so the points block each other. In the first,
    // point 2 wants 0.85 while point 3 stands at 0.75, and point 3 wants 0.9 while point 4 stands
    // at 0.875. Both can arrive only once point 4 has gone to 0.95, so a stopped wish has to be
    // kept and tried again.
    for (const auto& [order, x2, x3, x4] : cases) {
        for (const int point : order)
            parameters.SetParameter(point + X, point == Point2 ? x2 : point == Point3 ? x3 : x4);
        EXPECT_NEAR(getX(Point2), x2, 1e-9);
        EXPECT_NEAR(getX(Point3), x3, 1e-9);
        EXPECT_NEAR(getX(Point4), x4, 1e-9);
    }
    onChange.CallHandlers();
    EXPECT_TRUE(plugin.sent.empty()) << "the host knows";
}

// The host's wish is an old one by then.
TEST_F(ParameterEnvelopeFixture, APointThatANeighbourStoppedStaysWhereTheUserLeavesIt) {
    envelope.points.insert(envelope.points.end() - 1, YEnvelope::Point{.x = 5});
    const struct {
        const char* name;
        std::function<void()> act;
    } cases[] = {{"draws elsewhere",
                  [&] {
                      envelope.points[1].y = 2;
                      onChange.CallHandlers();
                  }},
                 {"loads a preset", [&] { parameters.OnStateLoaded(); }},
                 {"resets it in the host",
                  [&] { parameters.SetParameter(Point2 + X, parameters.GetParameterDefaultValue(Point2 + X)); }}};
    // Point 2 wants 0.9 and is stopped by point 3 at 0.5. After act that wish must be gone, so
    // moving point 3 away to 0.95 mustn't pull point 2 along.
    for (const auto& [name, act] : cases) {
        parameters.SetParameter(Point3 + X, 0.5);
        parameters.SetParameter(Point2 + X, 0.9);
        EXPECT_NEAR(parameters.GetParameter(Point2 + X), 0.5, 1e-9) << name;
        act();
        parameters.SetParameter(Point3 + X, 0.95);
        EXPECT_NEAR(parameters.GetParameter(Point2 + X), 0.5, 1e-9) << "the user " << name;
        parameters.SetParameter(Point2 + X, 0.1);
    }
}

// Hosts reset a single parameter, those that were moved, or all.
TEST_F(ParameterEnvelopeFixture, AResetPutsPointsOntoTheStraightLine) {
    envelope.points[1].x = -5;
    envelope.points[1].y = 2;  // the middle, near the value that stands for a reset
    envelope.points[2].y = 0;
    parameters.OnStateLoaded();
    // The default passes through six digits and a float and must still be recognised. It must also
    // differ from 0.5 by more than 1e-7, or the reset of a point in the middle would be skipped
    // here.
    const auto reset = [&](int place) {  // as the plug-in object does what hosts send as floats and keep as texts
        char text[16];
        std::snprintf(text, sizeof text, "%g", parameters.GetParameterDefaultValue(place));
        const double position = std::strtof(text, nullptr);
        if (std::abs(parameters.GetParameter(place) - position) > 1e-7)
            parameters.SetParameter(place, position);
    };
    reset(Point2 + Y);
    // The line runs from 0 at x = -10 to 4 at x = 10, which gives 1 at -5. The last point stands
    // at 0 just now, so a line through the present points would give 0.
    EXPECT_DOUBLE_EQ(envelope.points[1].y, 1);
    onChange.CallHandlers();
    EXPECT_THAT(plugin.sent, testing::ElementsAre(std::pair(Point2 + Y, 0.25))) << "the host hears where it stands";
    for (int place = 0; place < parameters.GetCount(); place++)
        reset(place);
    for (const YEnvelope::Point& point : envelope.points)
        EXPECT_DOUBLE_EQ(point.y, (point.x + 10) / 5);
    // A reset of X leaves the point where it is; only the height follows the line.
    EXPECT_DOUBLE_EQ(envelope.points[1].x, -5);
}

// Some hosts take for defaults what they find in a new plug-in.
TEST_F(ParameterEnvelopeFixture, WhatIsNotDrawnStandsAtItsDefaults) {
    isDrawn = false;
    const YEnvelope computed = envelope;
    for (int place = 0; place < parameters.GetCount(); place++) {
        parameters.SetParameter(place, 0.3);
        EXPECT_EQ(parameters.GetParameter(place), parameters.GetParameterDefaultValue(place)) << place;
    }
    EXPECT_EQ(envelope, computed);
}

TEST_F(ParameterEnvelopeFixture, LockedAndMissingPointsIgnoreTheHost) {
    envelope.points[1].flags |= YEnvelope::Point::Locked;
    envelope.points[2].flags |= YEnvelope::Point::FixedX | YEnvelope::Point::FixedY;
    const YEnvelope before = envelope;
    // Point 2 is locked as a whole, point 3 only in X and Y, and point 4 doesn't exist, as the
    // curve has three points.
    for (int place : {Point2 + X, Point2 + Y, Point2 + Curvature, Point2 + Smoothness, Point3 + X, Point3 + Y,
                      Point4 + X, Point4 + Curvature})
        parameters.SetParameter(place, 0.4);
    EXPECT_EQ(envelope, before);
    EXPECT_EQ(parameters.GetParameter(Point4 + Curvature), parameters.GetParameterDefaultValue(Point4 + Curvature));
    EXPECT_TRUE(parameters.GetParameterValueNameFrom01(Point4, 0.5).IsEmpty());
}

TEST_F(ParameterEnvelopeFixture, WhatTheUserDrawsGoesToTheHost) {
    parameters.OnStateLoaded();
    parameters.SetParameter(Point2 + X, 0.25);  // by the host, which knows it
    envelope.points[1].y = 3;
    envelope.points[2].y -= 1e-12;  // the first stroke takes the digits away that no document keeps
    onChange.CallHandlers();
    // Height 3 of 4 is 0.75. Neither the X that the host set itself nor the change of 1e-12 may be
    // sent.
    EXPECT_THAT(plugin.sent, testing::ElementsAre(std::pair(Point2 + Y, 0.75)));
}

TEST_F(ParameterEnvelopeFixture, WhatAHostMovesIsTheSameWhenItIsOpenedAgain) {
    // Roots give positions with endless digits, such as 0.3162... at place 0, so the exact
    // comparison below holds only if SetParameter leaves nothing in a point that the document
    // would lose.
    for (int place = 0; place <= Point3 + Smoothness; place++)
        parameters.SetParameter(place, std::sqrt(0.1 + 0.01 * place));
    YXMLItem item(u"Curve");
    YXMLArchive saving(item, YXMLArchive::Mode::Save);
    const std::vector<YEnvelope::Point> moved = envelope.points;
    envelope.Serialize(saving);
    YXMLArchive loading(item);
    envelope.Serialize(loading);
    EXPECT_TRUE(envelope.points == moved);
}
