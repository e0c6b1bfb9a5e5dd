#pragma once

#include "graphs/YEnvelopeComputer.h"
#include "graphs/editor/YGraphWithRanges.h"

// Fills in the values of a curve at x, x + step, …
using YEnvelopeLine = std::function<void(std::span<float> values, double x, double step)>;

// A curve as it stood in its editor at one moment: where its points, their smoothing bars and the curvature handles
// are, and what lies under the pointer. Lengths grow with the scale of the style.
class YEnvelopeView {
public:
    // `line` tells how the curve runs from point to point where its owner doesn't draw it as YEnvelopeComputer says.
    // The line's width is in pixels before scaling.
    YEnvelopeView(YEnvelope envelope, const YGraphMapping& mapping, double scale, double lineWidth = 1,
                  YEnvelopeLine line = {});

    const YEnvelope& GetEnvelope() const { return envelope_; }
    int GetCount() const { return static_cast<int>(envelope_.points.size()); }
    YPointF GetPoint(int index) const;
    bool IsShown(YPointF place) const;  // in the plot or on its edge; nothing else can be taken
    // Many points that stand closer than they are wide, as in a captured curve, would only hide it.
    bool IsPointBuried(int index) const;
    // Of the segment that begins at this point. None for types that can't be bent, where it is level, and where points
    // crowd.
    std::optional<YPointF> GetCurvatureHandle(int index) const;
    // Shows how far a point's smoothing reaches; it is wider than the point itself.
    struct Bar {
        double left;
        double right;
    };
    std::optional<Bar> GetSmoothingBar(int index) const;  // none where points crowd, until the user zooms in
    double GetValueAt(double x) const;
    void GetRows(std::span<float> rows, int left) const;  // of the curve, one for each column of pixels
    // Through these rows of the whole plot, and through points that stand between two columns.
    std::vector<YPointF> GetLine(std::span<const float> rows) const;

    enum class Part { Nothing, Point, Curvature, SmoothingLeft, SmoothingRight, Segment };
    struct Hit {
        Part part = Part::Nothing;
        int index = -1;  // of the point, or of the one where the segment begins
    };
    Hit Find(YPoint place, bool onlyFree) const;  // what is free can be changed: it isn't locked
    Hit FindSmoothing(YPoint place, bool onlyFree) const;

private:
    bool IsNextCloserThan(double pixels, int index) const;
    bool IsLevel(int index) const;
    bool IsMiddleOfLevel(int segment, int x) const;
    int FindPoint(YPoint place, bool onlyFree) const;
    int FindCurvature(YPoint place, bool onlyFree) const;
    int FindSegment(YPoint place, bool onlyFree) const;
    bool IsLocked(int index) const { return envelope_.points[index].Has(YEnvelope::Point::Locked); }

    YEnvelope envelope_;
    const YGraphMapping& mapping_;
    double scale_;
    double lineWidth_;
    YEnvelopeLine line_;
};

// What a point's type makes of its two curvatures.
struct YEnvelopeBending {
    bool usesX = false;
    bool usesY = false;
    bool isRelative = false;  // the handle lies on the curve; else the curvatures are its place between the two points

    static YEnvelopeBending Of(YEnvelopePointType type);
};
