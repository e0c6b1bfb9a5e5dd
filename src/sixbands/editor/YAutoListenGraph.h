#pragma once

#include "graphs/editor/YGraph.h"
#include "sixbands/editor/YSharedEqualizer.h"

// Lets the user hear the frequency under the pointer alone, as long as he holds the button: with Shift, or always while
// the equalizer is set to it. The higher the pointer, the more is heard around the frequency.
class YEqualizerBase::YAutoListenGraph : public YGraph {
public:
    explicit YAutoListenGraph(YSharedEqualizer& equalizer) : equalizer_(equalizer) {}
    ~YAutoListenGraph() override { EndDrag(); }

    void EndDrag();

    void Paint(YGraphEditor& editor, YDrawer& drawer) override;
    bool HandleMouse(YGraphEditor& editor, const YSystemEvent& event) override;

private:
    void ListenAt(YGraphEditor& editor, YPoint point);

    YSharedEqualizer& equalizer_;
    bool isListening_ = false;
};
