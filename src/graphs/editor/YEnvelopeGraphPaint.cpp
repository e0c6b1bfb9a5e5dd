/*
 * Paints one curve of the graph editor: its fill and line first, then, where it can be edited, the
 * points with their smoothing bars, the curvature handles and the rectangle of a selection under
 * way. One view, taken at the start of Paint, serves the curve, the points and the handles, so
 * they agree about where things are. What the user drags is read from drag_, whose rectangle
 * corners are in units of the curve, not in pixels. It decides which points light up as caught by
 * the rectangle and what the readout says.
 */
#include <cmath>

#include "core/YStringFormatRef.h"
#include "graphics/YClipGuard.h"
#include "graphs/editor/YEnvelopeGraph.h"
#include "graphs/editor/YFillCurve.h"
#include "io/YUnit.h"

namespace {

YPoint Rounded(YPointF place) {
    return {static_cast<int>(std::lround(place.x)), static_cast<int>(std::lround(place.y))};
}

// Describes the bend of a segment in the form that suits the type of the point where it begins:
// two percentages for Bezier, a number of repeats for the repeating shapes, one percentage for the
// rest. The two smooth types have no bend to tell, so their text is empty.
YString BendingText(const YEnvelope::Point& point) {
    using Type = YEnvelopePointType;
    // Halves go up for both signs: 0.125 becomes 13 and -0.125 becomes -12, where lround would
    // give -13.
    const auto percent = [](double value) { return static_cast<int>(std::floor(100 * value + 0.5)); };
    const auto count = [&](const YString& one, const YString& many) {
        // The count comes from the curvature, which these types use for their number of repeats.
        const int repeats = YEnvelopeComputer::GetRepeatCount(point.c);
        return repeats < 2 ? YTranslate(one) : YFormat(YTranslate(many), repeats);
    };
    switch (point.type) {
        case Type::SmoothBySegments:
        case Type::SmoothByPoints:
            return {};
        case Type::Bezier:
            return YFormat(u"{0}% x {1}%", percent(point.cx), percent(point.c));
        case Type::Stairs:
            return count(u"1 stair", u"{0} stairs");
        case Type::Pulses:
            return count(u"1 pulse", u"{0} pulses");
        case Type::Saw:
            return count(u"1 tooth", u"{0} teeth");
        case Type::Triangles:
            return count(u"1 triangle", u"{0} triangles");
        case Type::Sines:
            return count(u"1 wave", u"{0} waves");
        default:
            return YFormat(u"{0}%", percent(point.c));
    }
}

}  // namespace

// Works from back to front, so points and handles stay on top of the line. A curve without points
// paints nothing.
void YEnvelopeGraph::Paint(YGraphEditor& editor, YDrawer& drawer) {
    const YEnvelopeView view = TakeView(editor);
    if (!view.GetCount())
        return;
    constexpr int kCurveOpacity = 200;
    const YColor color = GetColor(drawer).Faded(kCurveOpacity);
    PaintCurve(editor, drawer, view, color);
    if (view.GetEnvelope().drawingMode || !isEditable)  // nothing can be held
        return;
    PaintPoints(editor, drawer, view, color);
    PaintHandles(editor, drawer, view, color);
    if (drag_.kind == Drag::Kind::Rectangle)
        PaintSelection(editor, drawer);
    // A rectangle is recognized by its kind, so it gets its readout whatever the index is.
    if (drag_.index >= 0 || drag_.kind == Drag::Kind::Rectangle)
        editor.ShowReadout(GetDragText(editor, view.GetEnvelope()));
}

void YEnvelopeGraph::PaintCurve(const YGraphEditor& editor, YDrawer& drawer, const YEnvelopeView& view,
                                YColor color) const {
    const YRect& plot = editor.GetPlot();
    // Leaves room for the line where it runs along the edge of the plot. The fill gets the tighter
    // clip below, so it can't spill over that edge.
    const YClipGuard clip(drawer, plot.GrownBy(editor.ScaleY(1)));
    std::vector<float> rows(plot.Width());
    view.GetRows(rows, plot.left);
    if (fillOpacity > 0) {
        const YClipGuard inside(drawer, plot);
        // Filled before the line is drawn, so the line covers the border of the area. The base is
        // a value of the curve and becomes a row only through the mapping.
        YFillCurve(drawer, rows, plot.left, static_cast<int>(std::lround(GetMapping().ToPixelY(fillBase))),
                   GetColor(drawer).Faded(fillOpacity));
    }
    drawer.DrawPolyline(view.GetLine(rows), color, YColorOp::Alphablend, lineWidth);
}

void YEnvelopeGraph::PaintPoints(const YGraphEditor& editor, YDrawer& drawer, const YEnvelopeView& view,
                                 YColor color) const {
    constexpr int kRadius = 2, kTickReach = 5;
    const double scale = editor.GetPixelScale();
    const int radius = static_cast<int>(std::lround(kRadius * scale)), half = static_cast<int>(std::lround(scale));
    const int tick = static_cast<int>(std::lround(kTickReach * scale));
    YRect area = editor.GetPlot().GrownBy(tick);
    area.left = editor.GetPlot().left - radius;  // the scale stays readable
    const YClipGuard clip(drawer, area);
    // Sorted, because the rectangle can be dragged in any direction.
    const auto [left, right] = std::minmax(drag_.from.x, drag_.to.x);
    const auto [low, high] = std::minmax(drag_.from.y, drag_.to.y);
    for (int i = 0; i < view.GetCount(); i++) {
        const Point& point = view.GetEnvelope().points[i];
        const YPoint place = Rounded(view.GetPoint(i));
        // A point out of view takes its smoothing bar with it, even if the bar would reach into
        // the plot.
        if (!view.IsShown(view.GetPoint(i)))
            continue;
        // A flat strip at the height of the point with an upright tick at each end. It comes
        // before the circle, which thus stays on top.
        if (const auto bar = view.GetSmoothingBar(i)) {
            const int from = static_cast<int>(std::lround(bar->left)), to = static_cast<int>(std::lround(bar->right));
            drawer.FillRectangle({from, place.y - half, to, place.y + half}, color);
            for (int end : {from, to})
                drawer.FillRectangle({end - half, place.y - tick, end + half, place.y + tick}, color);
        }
        // Shows during the drag which points the rectangle covers, before they carry the Selected
        // flag. Points on its border count.
        const bool isInRectangle = drag_.kind == Drag::Kind::Rectangle && point.x >= left && point.x <= right &&
                                   point.y >= low && point.y <= high;
        // Green wins over red: a locked point that is selected looks selected.
        const YColor own = point.Has(Point::Selected) || isInRectangle ? drawer.GetColor(YStdColor::Green)
                           : point.Has(Point::Locked)                  ? drawer.GetColor(YStdColor::Red)
                                                                       : color;
        // In a crowd, points in the plain colour are left out, but selected and locked ones are
        // still drawn.
        if (own != color || !view.IsPointBuried(i))
            drawer.FillCircle(place, radius, own);
    }
}

void YEnvelopeGraph::PaintHandles(const YGraphEditor& editor, YDrawer& drawer, const YEnvelopeView& view,
                                  YColor color) const {
    constexpr int kRadius = 3;
    const int radius = static_cast<int>(std::lround(kRadius * editor.GetPixelScale()));
    const YClipGuard clip(drawer, editor.GetPlot().GrownBy(1));
    YColor inside = color;
    YHSV hsv = color.ToHSV();
    // Turns the brightness around, as from 200 to 55, so that the inside stands out from the ring
    // and the line.
    hsv.value = 255 - hsv.value;
    inside.FromHSV(hsv);
    for (int i = 0; i < view.GetCount(); i++)
        if (const auto handle = view.GetCurvatureHandle(i)) {
            drawer.FillCircle(Rounded(*handle), radius, inside);
            drawer.Circle(Rounded(*handle), radius, color);
        }
}

void YEnvelopeGraph::PaintSelection(const YGraphEditor& editor, YDrawer& drawer) const {
    const YClipGuard clip(drawer, editor.GetPlot().GrownBy(1));
    // The corners are converted at each painting, so the rectangle keeps to the curve's units if
    // the mapping changes during the drag.
    const auto toPixel = [&](YPointF corner) {
        return Rounded({GetMapping().ToPixelX(corner.x), GetMapping().ToPixelY(corner.y)});
    };
    drawer.DrawSelectionRect(toPixel(drag_.from), toPixel(drag_.to), YStdColor::Green);
}

// Expects a drag under way: except for a rectangle, drag_.index must name a point.
YString YEnvelopeGraph::GetDragText(const YGraphEditor& editor, const YEnvelope& envelope) const {
    if (drag_.kind == Drag::Kind::Rectangle)
        return YFormat(u"{0}, {1}\n{2}, {3}", editor.xAxis.text(drag_.from.x), editor.yAxis.text(drag_.from.y),
                       editor.xAxis.text(drag_.to.x), editor.yAxis.text(drag_.to.y));
    // With another number of points than the drag knows, the index may mean a different point or
    // lie past the end, so nothing is read.
    if (drag_.now.size() != envelope.points.size())
        return {};
    const Point& point = envelope.points[drag_.index];
    // The owner's own wording goes first; the editor's text for a place is used only where
    // pointText is empty.
    const auto textOf = [&](const Point& of) { return pointText ? pointText(of) : editor.GetPointText({of.x, of.y}); };
    switch (drag_.kind) {
        case Drag::Kind::Curvature:
            return BendingText(point);
        case Drag::Kind::Segment:
            // Needs a point after the held one, so a segment's index must not be that of the last
            // point.
            return YFormat(u"A = {0}\nB = {1}", textOf(point), textOf(envelope.points[drag_.index + 1]));
        case Drag::Kind::SmoothingLeft:
            return YFormatPercent(point.smoothX1);
        case Drag::Kind::SmoothingRight:
            return YFormatPercent(point.GetRightSmoothing());
        default:
            return textOf(point);
    }
}
