/*
 * A control without background or input of its own that paints a graph, if it is visible, over its
 * siblings.
 */
#include "graphs/editor/YOverlayPainter.h"

YGraph::YOverlayPainter::YOverlayPainter(YControl* parent, YGraphEditor& editor, YGraph& graph)
    : YControl(parent), editor_(editor), graph_(graph) {
    SetControlType(YControlType::NoBackground);
    placing.isOverlay = true;
    options.tabStop = false;
    options.acceptsInput = false;  // the editor hears the mouse
}

void YGraph::YOverlayPainter::Paint(YDrawer& drawer) {
    // The graph paints in the editor's coordinates, so the control's own offset is taken back.
    YDrawer fromEditor(drawer, YPoint{} - GetOffset());
    if (graph_.isVisible)
        graph_.Paint(editor_, fromEditor);
}
