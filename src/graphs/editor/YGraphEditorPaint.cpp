/*
 * Paints the editor in layers, from the axes and grid through the graphs to the zoom rectangle and
 * the readout box. Units come first, since they decide which labels the axes lay out. The scales
 * are laid out anew from view_ and plot_ during painting, and graphs may leave a text for the
 * readout while they paint. Rectangle and pointer are kept independent of the layers and converted
 * to pixels or units only when drawn.
 */
#include <cmath>

#include "controls/YTextMeasure.h"
#include "graphics/YFont.h"
#include "graphs/editor/YAxisRendererList.h"
#include "graphs/editor/YGraphEditor.h"
#include "graphs/editor/YGraphWithRanges.h"

void YGraphEditor::Paint(YDrawer& drawer) {
    if (plot_.IsEmpty())
        return;
    TakeUnits();
    PaintAxes(drawer);
    // Emptied before the graphs paint, or a text from the last time would stay although no graph
    // asks for it now.
    readout_ = {};
    PaintGraphs(drawer, false);
    PaintGraphs(drawer, true);
    if (gesture_ == Gesture::ZoomToRectangle)
        drawer.DrawSelectionRect(ToPixel(gestureStart_), ToPixel(gestureEnd_), YStdColor::Blue);

    // A text from a graph takes precedence over the plain value at the pointer.
    if (!readout_.IsEmpty())
        PaintReadout(drawer, readout_, readoutColor_);
    else if (showsPointerValue && IsHovered() && plot_.Contains(pointer_))
        PaintReadout(drawer, GetPointText({xAxis.At(PixelToViewX(pointer_.x)), yAxis.At(PixelToViewY(pointer_.y))}),
                     {});
}

// The uppermost one that wants units of its own gets them.
void YGraphEditor::TakeUnits() {
    const auto take = [this](YGraphAxis& axis, YGraphScale& scale, std::unique_ptr<YAxisRendererIntegers>& labels,
                             int YGraphUnits::*wanted) {
        int count = 0;
        // Once a count other than 0 is found, the graphs behind are no longer asked.
        for (const YGraph* graph : graphs_)
            if (graph->isVisible && count == 0)
                count = graph->GetUnits().*wanted;
        // The number of labels stands for the count used last. While it stays the same, the
        // renderer and the layout are kept.
        if (count == (labels ? std::ssize(labels->GetLabels()) : 0))
            return;
        // The axis only borrows the renderer. This assignment deletes the old one, so the next
        // line has to follow at once; with a count of 0 it sets null and the axis is back to its
        // own labels.
        labels = count > 0 ? std::make_unique<YAxisRendererIntegers>(1, count, 1) : nullptr;
        axis.graphRenderer = labels.get();
        scale.Forget();
    };
    take(xAxis, xScale_, xUnits_, &YGraphUnits::x);
    take(yAxis, yScale_, yUnits_, &YGraphUnits::y);
}

void YGraphEditor::PaintAxes(YDrawer& drawer) {
    constexpr int kFrameOpacity = 130, kMainLineOpacity = 110, kFineLineOpacity = 40;
    const YColor labelColor = YAxisRenderer::GetTextColor(drawer);
    const YColor frameColor = drawer.GetColor(YStdColor::Shape).Faded(kFrameOpacity);
    const YColor gridColor = drawer.GetColor(YStdColor::Light);
    // Both directions share the smaller spacing.
    const int gridSpacing = std::min(ScaleX(xAxis.labelSpacing), ScaleY(yAxis.labelSpacing));
    const int distance = ScaleX(3);  // by which labels reach into the border, too
    const YRect& client = GetClientRect();
    {
        // Held for the layout only; the grid and the labels are painted after it is released.
        const YLockGuard lock(dataLock);
        // The right axis takes the second branch and so follows the same vertical view as the left
        // one.
        const auto layOut = [&](YGraphScale& scale, const YGraphAxis& axis, const YRect& labels) {
            if (&axis == &xAxis)
                scale.LayOut(drawer, axis, {YAxis::X, labels, plot_, view_.fromX, view_.toX, gridSpacing, labelColor});
            else
                scale.LayOut(drawer, axis, {YAxis::Y, labels, plot_, view_.fromY, view_.toY, gridSpacing, labelColor});
        };
        layOut(xScale_, xAxis, {plot_.left, plot_.bottom + 1, plot_.right, client.bottom});
        // The whole strip is shifted outwards, so it keeps its width; the one at the right is
        // shifted the other way.
        layOut(yScale_, yAxis, {client.left - distance, plot_.top, plot_.left - distance, plot_.bottom});
        if (rightAxis.hasLabels)
            layOut(rightScale_, rightAxis, {plot_.right + distance, plot_.top, client.right + distance, plot_.bottom});
    }
    // Both grids come before any label, so that no line crosses a text. The right axis adds no
    // grid of its own.
    xScale_.PaintGrid(drawer, gridColor.Faded(kMainLineOpacity), gridColor.Faded(kFineLineOpacity));
    yScale_.PaintGrid(drawer, gridColor.Faded(kMainLineOpacity), gridColor.Faded(kFineLineOpacity));
    xScale_.PaintLabels(drawer);
    yScale_.PaintLabels(drawer);
    if (rightAxis.hasLabels)
        rightScale_.PaintLabels(drawer);
    if (hasFrame && xAxis.hasLabels)
        drawer.FillRectangle({plot_.left, plot_.bottom, plot_.right, plot_.bottom}, frameColor);
    // Stops one pixel above the bottom, because the line below the plot covers the corner and the
    // translucent colour would show twice there.
    if (hasFrame && (yAxis.hasLabels || rightAxis.hasLabels))
        drawer.FillRectangle({plot_.left, plot_.top, plot_.left, plot_.bottom - 1}, frameColor);
}

void YGraphEditor::PaintGraphs(YDrawer& drawer, bool foreground) {
    // Runs from the back so that the first graph ends on top. Overlays are left out, as they have
    // painters of their own.
    for (size_t i = graphs_.size(); i-- > 0;)
        if (graphs_[i]->isVisible && !graphs_[i]->isOverlay && graphs_[i]->isForeground == foreground)
            graphs_[i]->Paint(*this, drawer);
}

YPoint YGraphEditor::ToPixel(YPointF fractions) const {
    // With the default ranges from 0 to 1, a fraction can be mapped as if it were a value.
    const YGraphMapping mapping({}, *this);
    return {static_cast<int>(std::lround(mapping.ToPixelX(fractions.x))),
            static_cast<int>(std::lround(mapping.ToPixelY(fractions.y)))};
}

void YGraphEditor::PaintReadout(YDrawer& drawer, const YString& text, YColor color) const {
    const YColor background(17, 19, 20, 225);
    constexpr int kBorder = 5;
    const int x = ScaleX(kBorder), y = ScaleY(kBorder);
    YFont* font = drawer.GetFont(GetFont());
    const YRect box = PlaceReadout(plot_, pointer_, YTextSize(font, text) + YSize{2 * x, 2 * y});
    drawer.FillRectangle(box, background);
    drawer.Rectangle(box, drawer.GetColor(YStdColor::Light));
    drawer.AlignedTextOut(font, {box.left + x, box.top + y, box.right - x, box.bottom - y}, text, YTextFlags::LeftTop,
                          color.alpha ? color : drawer.GetColor(YStdColor::Text));
}

// Prefers the right side of the pointer. In a plot from 0 to 200 and 0 to 100, a box of 60 by 20
// for the pointer at 150, 50 would start at 170 and pass the edge, so it goes to the left: right
// 130, left 69, top 40, bottom 59.
YRect YGraphEditor::PlaceReadout(const YRect& plot, YPoint pointer, YSize size) {
    constexpr int kDistance = 20;
    YRect box =
        YRect::At({std::max(pointer.x, plot.left) + kDistance, pointer.y - size.height / 2}, size.width, size.height);
    if (box.right >= plot.right) {
        box.right = std::min(pointer.x, plot.right) - kDistance;
        box.left = box.right - size.width - 1;
    }
    box.top = std::max(box.top, plot.top + 1);
    // Computed again, since the line above may have moved the top.
    box.bottom = box.top + size.height - 1;
    if (box.bottom >= plot.bottom) {
        box.bottom = plot.bottom - 1;
        // A box taller than the plot is cut: with height 120 in the plot above it runs from 1 to
        // 99.
        box.top = std::max(box.bottom - size.height - 1, plot.top + 1);
    }
    return box;
}
