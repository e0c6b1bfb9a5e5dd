#pragma once

#include "graphs/editor/YGraph.h"
#include "windows/YControlInvalidator.h"

// Shows one graph over the other controls of its editor.
class YGraph::YOverlayPainter : public YControl {
public:
    YOverlayPainter(YControl* parent, YGraphEditor& editor, YGraph& graph);

    YControlInvalidator& GetInvalidator() { return invalidator_; }  // for any thread
    void Paint(YDrawer& drawer) override;

private:
    YGraphEditor& editor_;
    YGraph& graph_;
    YControlInvalidator invalidator_{this};
};
