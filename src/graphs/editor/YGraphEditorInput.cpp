#include "graphs/editor/YGraphEditor.h"

void YGraphEditor::ZoomInAt(YPoint) {}
void YGraphEditor::ZoomOutAt(YPoint) {}
bool YGraphEditor::ProcessSystemEvent(const YSystemEvent& event) {
    YSystemEvent inside = event;
    inside.point = event.point - GetWindowPosition();
    for (YGraph* graph : graphs_)
        if (graph->isVisible && graph->isEditable && graph->HandleMouse(*this, inside))
            return true;
    return YControl::ProcessSystemEvent(event);
}
YPointerShape YGraphEditor::GetCursorAt(YPoint point) const {
    for (const YGraph* graph : graphs_)
        if (graph->isVisible && graph->isEditable)
            if (const auto shape = graph->HitTest(*this, point))
                return {*shape};
    return YControl::GetCursorAt(point);
}
