/*
 * Works out, from a graph's ranges and the editor's view and plot, the linear mapping between
 * values and pixels. It is a snapshot, so it has to be made anew when one of them changes.
 */
#include "graphs/editor/YGraphWithRanges.h"

#include "graphs/editor/YGraphEditor.h"

YGraphMapping::YGraphMapping(const YGraphRanges& ranges, const YGraphEditor& editor) {
    const YGraphView& view = editor.GetView();
    const YRect& plot = editor.GetPlot();
    const double width = ranges.maxX - ranges.minX, height = ranges.maxY - ranges.minY;
    plot_ = plot;
    firstX_ = ranges.minX + width * view.fromX;
    firstY_ = ranges.minY + height * view.fromY;
    // A range of 0 to 200 seen from 0.5 to 1 starts at 100, and 400 pixels then give 4 for each
    // unit.
    pixelsPerX_ = (plot.right - plot.left) / (width * (view.toX - view.fromX));
    pixelsPerY_ = (plot.top - plot.bottom) / (height * (view.toY - view.fromY));
}
