/*
 * Checks how a curve puts its points in order, reads them from attributes, comes back from its
 * document and fits its heights into a range. NormalizedX and ReadPoint boil a list of points or a
 * few attributes down to something that one line can compare. Where a comparison is exact, a
 * change in the curve's rounding or clamping shows up at once.
 */
#include "graphs/YEnvelope.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using Point = YEnvelope::Point;

std::vector<double> NormalizedX(std::vector<Point> points) {
    YEnvelope envelope;
    envelope.points = std::move(points);
    envelope.NormalizePoints();
    std::vector<double> x;
    for (const Point& point : envelope.points)
        x.push_back(point.x);
    return x;
}

Point ReadPoint(std::initializer_list<std::pair<YString, YString>> attributes) {
    YXMLItem item(u"Point");
    for (const auto& [name, value] : attributes)
        item.SetAttribute(name, value);
    YXMLArchive archive(item, YXMLArchive::Mode::Load);
    Point point;
    point.Serialize(archive);
    return point;
}

}  // namespace

// The order in the list wins over the place. In 0.8, 0.2, 0.5 the first point is pushed down to
// 0.2 - 1e-10, just before its follower, and isn't sorted to the end. At the left edge there is no
// room, so of two points at 0 the second one moves, to 1e-10.
TEST(Envelope, KeepsFreePointsApartAndInOrder) {
    constexpr double kNudge = 1e-10;
    EXPECT_THAT(NormalizedX({{.x = 0.5}, {.x = 0.5}}), testing::ElementsAre(0.5 - kNudge, 0.5));
    EXPECT_THAT(NormalizedX({{.x = 0.8}, {.x = 0.2}, {.x = 0.5}}), testing::ElementsAre(0.2 - kNudge, 0.2, 0.5));
    EXPECT_THAT(NormalizedX({{.x = 1, .flags = Point::FixedX}, {.x = 7}}), testing::ElementsAre(1));
    // A fixed and a locked point aren't nudged, so these two may share a place.
    EXPECT_THAT(NormalizedX({{.x = 0.5, .flags = Point::FixedX}, {.x = 0.5, .flags = Point::Locked}}),
                testing::ElementsAre(0.5, 0.5));
    EXPECT_THAT(NormalizedX({{.x = 0}, {.x = 0}}), testing::ElementsAre(0, kNudge));
    EXPECT_TRUE(std::ranges::is_sorted(
        NormalizedX({{.x = 0.5, .flags = Point::Locked}, {.x = 0.5}, {.x = 0.5}, {.x = 0.5 + kNudge}})));
}

TEST(Envelope, ReadsPointsOfAllVersions) {
    EXPECT_EQ(ReadPoint({}), Point());
    EXPECT_EQ(ReadPoint({{u"c", u"0.5"}}).type, YEnvelopePointType::Power);
    EXPECT_EQ(ReadPoint({{u"c", u"3"}}).c, 1);
    EXPECT_EQ(ReadPoint({{u"Type", u"12"}}), Point());
    // Without Flags, a "fixed" of 1 turns into 0x0D, which is 8 + 4 + 1. Where Flags is there, its
    // 12 wins.
    EXPECT_EQ(ReadPoint({{u"fixed", u"1"}}).flags, 0x0D);
    EXPECT_EQ(ReadPoint({{u"fixed", u"1"}, {u"Flags", u"12"}}).flags, 0x0C);
    // Without Flags the second smoothing takes over the 0.5 of the first one. With Flags it keeps
    // its own value.
    EXPECT_EQ(ReadPoint({{u"SmoothX1", u"0.5"}, {u"SmoothX2", u"0.1"}}).smoothX2, 0.5);
    EXPECT_EQ(ReadPoint({{u"SmoothX2", u"0.1"}, {u"Flags", u"0"}}).smoothX2, 0.1);
    EXPECT_EQ(ReadPoint({{u"SmoothX1", u"1e308"}}).smoothX1, 1);
    EXPECT_EQ(ReadPoint({{u"SmoothX2", u"-3"}, {u"Flags", u"0"}}).smoothX2, 0);
    EXPECT_EQ(ReadPoint({{u"x", u"nan"}, {u"y", u"1e999"}}), Point());
}

TEST(Envelope, ComesBackFromItsDocument) {
    YEnvelope envelope;
    envelope.rangesStored = envelope.drawingMode = envelope.snapToGridX = envelope.snapToGridY = true;
    envelope.minX = -1;
    envelope.maxX = 4;
    envelope.minY = -2;
    envelope.maxY = 3;
    envelope.overrideUnitsX = 12;
    envelope.overrideUnitsY = 7;
    envelope.points = {
        {.x = 0.1, .y = 0.9, .c = 0.25, .cx = -0.5, .smoothX1 = 0.125, .smoothX2 = 0.5, .flags = 0x12},
        {.x = 3, .y = 0.2, .type = YEnvelopePointType::Sines, .smoothingType = YEnvelopeSmoothingType::Cubic}};
    YXMLItem item(u"Graph");
    for (int i = 0; i < 2; i++) {  // saving twice into one element adds nothing
        YXMLArchive archive(item, YXMLArchive::Mode::Save);
        envelope.Serialize(archive);
    }
    YEnvelope loaded;
    loaded.rangesStored = true;
    YXMLArchive archive(item, YXMLArchive::Mode::Load);
    loaded.Serialize(archive);
    EXPECT_EQ(loaded, envelope);
}

TEST(Envelope, StretchesItsCurveOverTheRange) {
    YEnvelope envelope;
    envelope.points = {{.x = 0, .y = 0.2}, {.x = 0.5, .y = 0.6}, {.x = 1, .y = 0.4}};
    envelope.minY = -80;
    envelope.maxY = 0;
    envelope.FitToRange();
    EXPECT_EQ(envelope.points[0].y, 0.2);
    EXPECT_NEAR(envelope.points[1].y, 0, 1e-9);
    // 0.4 lies half way between 0.2 and 0.6, so it lands half way between -80 and 0.
    EXPECT_NEAR(envelope.points[2].y, -40, 1e-9);
}
