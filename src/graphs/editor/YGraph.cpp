/*
 * Unties a graph from its editor when it ends and picks its colour.
 */
#include "graphs/editor/YGraph.h"

#include "graphs/editor/YGraphEditor.h"

YGraph::~YGraph() {
    if (editor_)
        editor_->RemoveGraph(*this);
}

YColor YGraph::GetColor(const YDrawer& drawer) const {
    const YColor base = ownColor.alpha ? ownColor : drawer.GetColor(color);
    // Alpha 200 at opacity 0.5 gives 100; opacity 0 still gives 1.
    return base.WithAlpha(static_cast<int>(std::clamp(base.alpha * opacity, 1.0f, 255.0f)));
}
