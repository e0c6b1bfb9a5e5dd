/*
 * Shows one processor's threshold as a line over the frequencies and lets the user drag it up and
 * down. The line is the drawn threshold curve, moved by as much as the parameter differs from the
 * level stored with that curve. Painting and hit testing both start from TakeView, so the line can
 * be grabbed where it is seen. A drag changes only the parameter, never the curve, and reports it
 * through the panel if there is one. Follow decides whether the line is visible and whether a
 * repaint is due.
 */
#include "effect/editor/YThresholdGraph.h"

#include <cmath>

#include "effect/editor/YGraphColors.h"
#include "graphics/YClipGuard.h"
#include "graphs/editor/YGraphEditor.h"
#include "plugin/editor/YPluginParameters.h"

using Kind = YSystemEvent::Kind;

QuellformAudioEffectPlugin::YThresholdGraph::YThresholdGraph(QuellformAudioEffectPlugin& effect,
                                                             YPluginParameters* panel, QuellformParameter group,
                                                             QuellformParameter threshold)
    : effect_(effect), panel_(panel), group_(group), threshold_(threshold) {
    ownColor = YGraphColors::kThreshold;
    isForeground = true;
    // Tells the panel that the parameter is being held for as long as a drag lasts.
    if (panel)
        panel->AddHolder(static_cast<int>(threshold), [this] { return isDragging_; });
    Follow();
}

// The parameter's square is the level.
double QuellformAudioEffectPlugin::YThresholdGraph::GetThreshold() const {
    // 20 * log10 of the square is 40 * log10 of the value: 0.5 gives about -12dB, and 1 gives 0dB.
    // DragTo computes the inverse.
    return 40 * std::log10(effect_.GetParameter(threshold_).value);
}

bool QuellformAudioEffectPlugin::YThresholdGraph::Follow() {
    // A line that is being dragged stays visible even if its group is switched off or a custom
    // shape is switched on meanwhile.
    const bool isNeeded = isDragging_ || (effect_.GetParameter(group_).IsOn() && !effect_.customShapeOn);
    const double level = GetThreshold();
    // Must be computed before the two assignments below, which overwrite what it compares with.
    const bool changes = isNeeded != isVisible || level != shown_;  // a drawn threshold moves along with it
    isVisible = isNeeded;
    shown_ = level;
    return changes;
}

YGraphRanges QuellformAudioEffectPlugin::YThresholdGraph::GetRanges() const {
    const YEnvelope& drawn = effect_.threshold.envelope;
    return {drawn.minX, drawn.maxX, kLowestLevel, 0};
}

YEnvelopeView QuellformAudioEffectPlugin::YThresholdGraph::TakeView() const {
    // Curve and level are copied under one lock, so that they belong together. The computing
    // afterwards works on the copies and does not hold up others.
    auto [drawn, level] = [this] {
        const YLockGuard guard(effect_.GetLock());
        return std::pair(effect_.threshold.envelope, effect_.lastThreshold_.Get());
    }();
    YEnvelopeLine line = [computer = YEnvelopeComputer(drawn), min = drawn.minY, max = drawn.maxY,
                          move = GetThreshold() - level](std::span<float> values, double x, double step) mutable {
        computer.FillFloat(values, x, step);
        // The limits apply to the drawn value, before the move. If the curve was stored at -20dB
        // and the threshold is now -14dB, a point drawn at -30dB appears at -24dB.
        for (float& value : values)
            value = static_cast<float>(std::clamp<double>(value, min, max) + move);
    };
    return {std::move(drawn), GetMapping(), 1, 1, std::move(line)};
}

void QuellformAudioEffectPlugin::YThresholdGraph::Paint(YGraphEditor& editor, YDrawer& drawer) {
    const YRect& plot = editor.GetPlot();
    const YClipGuard clip(drawer, plot);
    const YEnvelopeView view = TakeView();
    std::vector<float> rows(plot.Width());
    view.GetRows(rows, plot.left);
    std::vector<YPointF> line = view.GetLine(rows);
    const double level = GetMapping().ToPixelY(GetThreshold());
    // Adds the same fraction to each point, so the shape is kept: a level at row 100.4 moves the
    // whole line by -0.4.
    for (YPointF& place : line)
        place.y += std::round(level) - level;  // so a level line is sharp
    drawer.DrawPolyline(line, GetColor(drawer));
    const YParameterInfo& threshold = effect_.GetParameter(threshold_);
    if (isDragging_)
        editor.ShowReadout(effect_.GetParameter(group_).name + u"\n" + threshold.GetTextOf(threshold.value));
}

bool QuellformAudioEffectPlugin::YThresholdGraph::IsNear(const YGraphEditor& editor, YPoint point) const {
    constexpr int kReach = 3;  // pixels before scaling
    if (!editor.GetPlot().Contains(point))
        return false;
    const double row = GetMapping().ToPixelY(TakeView().GetValueAt(GetMapping().ToX(point.x)));
    // The reach grows with the display: 3 pixels become 4.5 at a scale of 1.5. `isTaken`, if set,
    // can give the place to something else.
    return std::abs(point.y - row) <= kReach * editor.GetPixelScale() && !(isTaken && isTaken(point));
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
            // Keeps the offset between threshold and pointer, so the line does not jump when
            // grabbed. With the threshold at -20dB and the pointer at -26dB it is 6; a pointer
            // moved to -21dB then sets -15dB.
            distance_ = GetThreshold() - GetMapping().ToY(event.point.y);
            return isDragging_;
        case Kind::LeftUp:
            editor.Invalidate();  // the value beside the pointer goes
            // The release counts as handled only if this line was being dragged; otherwise it is
            // left to others.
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
    // Back from decibels to the parameter: -20dB becomes 10^(-0.5), about 0.316. The limits above
    // keep it between the lowest level and 1.
    effect_.GetParameter(threshold_).SetValue(std::pow(10, dB / 40));
    // With a panel, the change takes the same way as one made by the user there. Without one, the
    // processing and the host have to be told directly.
    if (panel_)
        return panel_->ChangeByUser(static_cast<int>(threshold_));
    effect_.UpdateProcessing();
    effect_.NotifyHost(YPluginNotification::RefreshRows, -1);
}
