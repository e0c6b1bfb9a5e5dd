#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "io/YXMLArchive.h"

// How the curve runs from a point to the next one.
enum class YEnvelopePointType {
    Quadratic,         // bends evenly
    Quartic,           // bends more to one side
    Power,             // bends up to a right angle
    Bezier,            // bends in both axes
    Double,            // two quartics that meet in the middle
    SmoothBySegments,  // takes its slopes from the segments beside it
    SmoothByPoints,    // takes its slopes from the points around it
    Stairs,
    Pulses,
    Saw,
    Triangles,
    Sines,
};
template <>
struct YEnumTable<YEnvelopePointType> {
    static constexpr std::u16string_view names[] = {u"Mode 1",   u"Mode 2",   u"Mode 3",    u"Free 1",
                                                    u"Double 1", u"Smooth 1", u"Smooth 2",  u"Stairs",
                                                    u"Pulses",   u"Saw",      u"Triangles", u"Sines"};
    static constexpr YEnvelopePointType fallback = YEnvelopePointType::Quadratic;
};

// How the curve is rounded around a point.
enum class YEnvelopeSmoothingType {
    Bezier,  // slower, but usually gives less unnecessary curving
    Cubic,   // faster, but can give unnecessary curving
};
template <>
struct YEnumTable<YEnvelopeSmoothingType> {
    static constexpr std::u16string_view names[] = {u"Mode 1", u"Mode 2"};
    static constexpr YEnvelopeSmoothingType fallback = YEnvelopeSmoothingType::Bezier;
};

// A curve that somebody has drawn: points in a rectangle, in the order of their x. Whoever changes x or y ends with
// NormalizePoints. Its owner guards it with a lock of its own.
//
// Where a rounded corner meets the edge of a tooth, the last digits of a number decide how the curve runs. So a curve
// that is stored gets no more digits than its document keeps, or it would be another one when it is opened again.
class YEnvelope {
public:
    struct Point {
        enum Flag : uint8_t {
            FixedX = 0x01,  // can't be moved in x, nor deleted
            FixedY = 0x02,
            LockSides = 0x04,     // smoothX2 follows smoothX1
            Proportional = 0x08,  // is rounded equally far on both sides
            Selected = 0x10,
            Locked = 0x40,
        };
        static constexpr uint8_t kDefaultFlags = LockSides | Proportional;

        double x = 0;
        double y = 0;
        double c = 0;         // curvature of the segment that starts here, -1 to 1; or how often its shape repeats
        double cx = 0;        // horizontal curvature, -1 to 1
        double smoothX1 = 0;  // how much of the way to the left is rounded, 0 to 1
        double smoothX2 = 0;  // and to the right
        YEnvelopePointType type = YEnvelopePointType::Quartic;
        YEnvelopeSmoothingType smoothingType = YEnvelopeSmoothingType::Bezier;
        uint8_t flags = kDefaultFlags;

        bool Has(uint8_t bits) const { return (flags & bits) == bits; }
        double GetRightSmoothing() const { return Has(LockSides) ? smoothX1 : smoothX2; }
        void Serialize(YXMLArchive& archive);
        bool operator==(const Point&) const = default;
    };
    struct Range {
        double from;
        double to;
    };

    void Serialize(YXMLArchive& archive);
    static double Round(double value);  // to the digits of a document
    void NormalizePoints();             // into the rectangle, apart from each other and in order
    void NormalizeForDocument();        // the same, and rounded: loading changes nothing any more
    void SortPointsByX();
    void SetLine(double startY, double endY);  // in place of all points
    double GetValueAt(double x) const;         // one value; more come cheaper from a YEnvelopeComputer

    void RemoveDuplicatePoints();
    int FindSegment(double x) const;  // -1 before the first point, the count from the last one on
    static Range GetSmoothingZone(std::span<const Point> points, int index);   // how far the point can be rounded
    static Range GetSmoothingRange(std::span<const Point> points, int index);  // how far it is rounded
    void Offset(double dx, double dy, bool moveRanges);
    void FitToRange();  // stretches the curve over the whole range of y; the first point stays
    int CountSelected() const;
    void SelectAll();
    void DeselectAll();
    void DeleteSelected();  // all but the fixed ones
    bool operator==(const YEnvelope&) const = default;

    std::vector<Point> points;
    double minX = 0;
    double maxX = 1;
    double minY = 0;
    double maxY = 1;
    bool rangesStored = false;  // the four ranges belong to the stored form
    bool drawingMode = false;   // what follows belongs to the editor
    bool snapToGridX = false;
    bool snapToGridY = false;
    int overrideUnitsX = 0;  // from 3 to 100: the axis counts from 1 to this
    int overrideUnitsY = 0;
};
