#include "graphs/editor/YGraphEditor.h"

void YGraphEditor::Paint(YDrawer& drawer) {
    if (plot_.IsEmpty())
        return;
    for (const bool foreground : {false, true})
        for (size_t i = graphs_.size(); i-- > 0;)
            if (graphs_[i]->isVisible && !graphs_[i]->isOverlay && graphs_[i]->isForeground == foreground)
                graphs_[i]->Paint(*this, drawer);
}
