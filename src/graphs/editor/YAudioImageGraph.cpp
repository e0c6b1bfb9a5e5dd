/*
 * Keeps a ready picture of a waveform and copies it when the editor paints. A new sound or a new
 * mapping frees the picture, and the next paint draws it again because its size differs from the
 * plot's. The sound is only borrowed, so it has to live until another one or null is set.
 */
#include "graphs/editor/YAudioImageGraph.h"

#include "graphics/YAudioImage.h"
#include "graphs/editor/YGraphEditor.h"
#include "io/YAudioSample.h"

void YAudioImageGraph::SetImage(const YAudioSample* sample) {
    sample_ = sample;
    image_.Free();
    if (GetEditor())
        GetEditor()->Invalidate();
}

// A zoom can leave the plot's size unchanged, which the comparison in Paint wouldn't notice.
void YAudioImageGraph::UpdateMapping(YGraphEditor&) { image_.Free(); }

void YAudioImageGraph::Paint(YGraphEditor& editor, YDrawer& drawer) {
    constexpr int kOpacity = 200;
    const YRect& plot = editor.GetPlot();
    if (!sample_ || plot.IsEmpty())
        return;
    if (image_.GetWidth() != plot.Width() || image_.GetHeight() != plot.Height())
        DrawImage(editor, drawer);
    drawer.BitBlt(plot, image_, {}, kOpacity);
}

void YAudioImageGraph::DrawImage(const YGraphEditor& editor, const YDrawer& drawer) {
    image_.Create(editor.GetPlot().Width(), editor.GetPlot().Height());
    image_.Fill(YColor::Grey(255, 0));
    const YGraphView& shown = editor.GetView();
    // The view holds shares of each axis: with 48000 frames, fromX = 0.25 starts at frame 12000,
    // and fromY = 0.5 becomes the sample value 0.
    const double frames = static_cast<double>(sample_->GetLength());
    YDrawAudioImage(image_, *sample_,
                    {.first = static_cast<int64_t>(frames * shown.fromX),
                     .last = static_cast<int64_t>(frames * shown.toX),
                     .minValue = static_cast<float>(2 * shown.fromY - 1),
                     .maxValue = static_cast<float>(2 * shown.toY - 1),
                     .lineWidth = drawer.GetLineWidth(),
                     .evenColor = drawer.GetColor(YStdColor::Blue).WithAlpha(255),
                     .oddColor = drawer.GetColor(YStdColor::Red).WithAlpha(255)});
}
