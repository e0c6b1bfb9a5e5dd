#include "effect/editor/YThresholdGraph.h"

#include <cmath>

#include "effect/editor/YGraphColors.h"
#include "graphics/YClipGuard.h"
#include "graphs/editor/YFunctionGraphT.h"
#include "graphs/editor/YGraphEditor.h"
#include "plugin/editor/YPluginParameters.h"

using Kind = YSystemEvent::Kind;

QuellformAudioEffectPlugin::YThresholdGraph::YThresholdGraph(QuellformAudioEffectPlugin& effect,
                                                             YPluginParameters* panel, QuellformParameter group,
                                                             QuellformParameter threshold)
    : effect_(effect), panel_(panel), group_(group), threshold_(threshold) {
    ownColor = YGraphColors::kThreshold;
    isForeground = true;
    if (panel)
        panel->AddHolder(static_cast<int>(threshold), [this] { return isDragging_; });
    Follow();
}

// The parameter's square is the level.
double QuellformAudioEffectPlugin::YThresholdGraph::GetThreshold() const {
    return 40 * std::log10(effect_.GetParameter(threshold_).value);
}

bool QuellformAudioEffectPlugin::YThresholdGraph::Follow() {
    const bool isNeeded = isDragging_ || (effect_.GetParameter(group_).IsOn() && !effect_.customShapeOn);
    const double level = GetThreshold();
    const bool changes = isNeeded != isVisible || level != shown_;  // a drawn threshold moves along with it
    isVisible = isNeeded;
    shown_ = level;
    return changes;
}

YGraphRanges QuellformAudioEffectPlugin::YThresholdGraph::GetRanges() const {
    const YEnvelope& drawn = effect_.threshold.envelope;
    return {drawn.minX, drawn.maxX, kLowestLevel, 0};
}

void QuellformAudioEffectPlugin::YThresholdGraph::GetRows(std::span<float> rows, int left) const {
    const auto [drawn, level] = [this] {
        const YLockGuard guard(effect_.GetLock());
        return std::pair(effect_.threshold.envelope, effect_.lastThreshold_.Get());
    }();
    const YGraphMapping& mapping = GetMapping();
    const double start = mapping.ToX(left);
    YEnvelopeComputer(drawn).FillFloat(rows, start, mapping.ToX(left + 1) - start);
    for (float& row : rows) {
        const double moved = std::clamp<double>(row, drawn.minY, drawn.maxY) - level;
        row = static_cast<float>(mapping.ToPixelY(GetThreshold() + moved));
    }
}

double QuellformAudioEffectPlugin::YThresholdGraph::GetRowAt(int column) const {
    float row;
    GetRows({&row, 1}, column);
    return row;
}

void QuellformAudioEffectPlugin::YThresholdGraph::Paint(YGraphEditor& editor, YDrawer& drawer) {
    const YRect& plot = editor.GetPlot();
    const YClipGuard clip(drawer, plot);
    std::vector<float> rows(plot.Width());
    GetRows(rows, plot.left);
    const double level = GetMapping().ToPixelY(GetThreshold());
    for (float& row : rows)
        row += static_cast<float>(std::round(level) - level);  // so a level line is sharp
    YDrawFunction(drawer, rows, plot.left, 0, 0, GetColor(drawer), {});
    const YParameterInfo& threshold = effect_.GetParameter(threshold_);
    if (isDragging_)
        editor.ShowReadout(effect_.GetParameter(group_).name + u"\n" + threshold.GetTextOf(threshold.value));
}

bool QuellformAudioEffectPlugin::YThresholdGraph::IsNear(const YGraphEditor& editor, YPoint point) const {
    constexpr int kReach = 3;  // pixels before scaling
    return editor.GetPlot().Contains(point) &&
           std::abs(point.y - GetRowAt(point.x)) <= kReach * editor.GetPixelScale() && !(isTaken && isTaken(point));
}

std::optional<YStdCursor> QuellformAudioEffectPlugin::YThresholdGraph::HitTest(const YGraphEditor& editor,
                                                                               YPoint point) const {
    if (isDragging_ || IsNear(editor, point))
        return YStdCursor::ArrowUD;
    return {};
}

bool QuellformAudioEffectPlugin::YThresholdGraph::HandleMouse(YGraphEditor& editor, const YSystemEvent& event) {
    switch (event.kind) {
        case Kind::LeftDown:
        case Kind::LeftDoubleClick:  // else the curve below would get a point
            isDragging_ = IsNear(editor, event.point);
            distance_ = GetThreshold() - GetMapping().ToY(event.point.y);
            return isDragging_;
        case Kind::LeftUp:
            editor.Invalidate();  // the value beside the pointer goes
            return std::exchange(isDragging_, false);
        case Kind::MouseMove:
            if (!editor.IsPressed(native::Button::Left))
                EndDrag();  // the release was lost
            if (!isDragging_)
                return false;
            DragTo(event.point.y);
            editor.Invalidate();
            return true;
        default:
            return false;
    }
}

void QuellformAudioEffectPlugin::YThresholdGraph::DragTo(int row) {
    const double dB = std::clamp(GetMapping().ToY(row) + distance_, kLowestLevel, 0.0);
    effect_.GetParameter(threshold_).SetValue(std::pow(10, dB / 40));
    if (panel_)
        return panel_->ChangeByUser(static_cast<int>(threshold_));
    effect_.UpdateProcessing();
    effect_.NotifyHost(YPluginNotification::RefreshRows, -1);
}
