#pragma once

#include "graphics/YBitmap.h"
#include "graphs/editor/YGraph.h"

class YAudioSample;

// The waveform of a sound, behind the other graphs of an editor: its frames over the whole x axis, its samples from -1
// to 1 over the y axis. The picture is drawn when the plot changes, and only copied when the editor is painted.
class YAudioImageGraph : public YGraph {
public:
    YAudioImageGraph() { isEditable = false; }

    // The sound stays with its owner, who calls this again whenever its samples have changed; null shows none.
    void SetImage(const YAudioSample* sample);

    void Paint(YGraphEditor& editor, YDrawer& drawer) override;
    void UpdateMapping(YGraphEditor& editor) override;

private:
    void DrawImage(const YGraphEditor& editor, const YDrawer& drawer);

    const YAudioSample* sample_ = nullptr;
    YBitmap image_;  // empty until the next paint
};
