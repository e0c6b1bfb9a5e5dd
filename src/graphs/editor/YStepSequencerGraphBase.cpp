/*
 * Gives locked access to steps that belong to someone else, and draws them. Readers get a copy and
 * writers pass a function that runs under the lock, so the lock is free again before any drawing
 * starts.
 */
#include "graphs/editor/YStepSequencerGraphBase.h"

#include <cmath>

#include "graphics/YClipGuard.h"
#include "graphs/editor/YFillCurve.h"
#include "graphs/editor/YGraphEditor.h"

YStepArray YStepSequencerGraphBase::CopySteps() const {
    const YLockGuard lock(dataLock_);
    return steps_;
}

// It can be const because steps_ is a reference: the data changed is the owner's.
void YStepSequencerGraphBase::Edit(const std::function<void(YStepArray&)>& change) const {
    const YLockGuard lock(dataLock_);
    change(steps_);
}

std::vector<float> YStepSequencerGraphBase::GetValues() const {
    const YStepArray steps = CopySteps();
    return {steps.levels.begin(), steps.levels.begin() + steps.count};
}

// Level and shape change under one lock, so nobody who shares it sees one without the other.
void YStepSequencerGraphBase::SetValue(int index, float value) {
    Edit([&](YStepArray& steps) {
        steps.levels[index] = value;
        if (hasShapes_ && shape >= 0)
            steps.shapes[index] = shape;
    });
}

void YStepSequencerGraphBase::Paint(YGraphEditor& editor, YDrawer& drawer) {
    if (!hasShapes_)
        return YBarGraph::Paint(editor, drawer);
    constexpr int kResolution = 8192, kFillOpacity = 100;
    std::vector<float> cycle(kResolution);
    CopySteps().Fill(cycle, 1);

    const YRect& plot = editor.GetPlot();
    std::vector<float> rows(plot.Width());
    std::vector<YPointF> line(rows.size());
    for (size_t i = 0; i < rows.size(); i++) {
        const double pixel = plot.left + static_cast<double>(i);
        // Picks the value of the cycle below this pixel: 0.5 gives place 4096, while 1.0 would
        // give 8192, one past the end, and becomes 8191.
        const int place = std::clamp(static_cast<int>(GetMapping().ToX(pixel) * kResolution), 0, kResolution - 1);
        rows[i] = static_cast<float>(GetMapping().ToPixelY(std::clamp(cycle[place], -1.0f, 1.0f)));
        line[i] = {pixel, rows[i]};
    }
    const YClipGuard clip(drawer, plot);
    const YColor color = GetColor(drawer);
    YFillCurve(drawer, rows, plot.left, static_cast<int>(std::lround(GetMapping().ToPixelY(GetBaseline()))),
               color.Faded(kFillOpacity));
    drawer.DrawPolyline(line, color);
}
