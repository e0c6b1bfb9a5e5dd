/*
 * Draws one cycle of a generator as a filled curve and turns mouse input into changes of its
 * phase. A press is remembered in drag_; moves go through DragTo, while wheel steps and double
 * clicks go straight to SetPhase, which limits, stores and announces the value. A press that moved
 * nothing starts a timer, and onClick is posted only if no second press stops it.
 */
#include "modulators/editor/YSignalGeneratorViewer.h"

#include <cmath>

#include "graphs/editor/YFillCurve.h"

using Kind = YSystemEvent::Kind;

// The generator is kept by reference, so it must outlive this control.
YSignalGeneratorViewer::YSignalGeneratorViewer(YControl* parent, YString name, const YSignalGenerator& generator)
    : YControl(parent, std::move(name)), generator_(generator) {
    options.tabStop = false;
}

YSize YSignalGeneratorViewer::MeasureContent() {
    constexpr int kHeight = 100;
    return {1, ScaleY(kHeight)};
}

void YSignalGeneratorViewer::Paint(YDrawer& drawer) {
    constexpr int kMargin = 5, kCurveOpacity = 200, kAreaOpacity = 100, kMiddleOpacity = 80;
    const int marginX = ScaleX(kMargin), marginY = ScaleY(kMargin);
    const YRect rect = GetContentRect();
    const YRect plot{rect.left + marginX, rect.top + marginY, rect.right - marginX, rect.bottom - marginY};
    // Two columns are the least, since the sampling below divides by their number less one.
    if (plot.Width() < 2 || plot.Height() < 2)
        return;
    std::vector<float> rows(plot.Width());
    {
        // The lock covers the sampling alone, so the generator isn't held up while the curve is
        // drawn.
        const YLockGuard lock(generator_.GetLock());
        for (size_t i = 0; i < rows.size(); i++)
            rows[i] = generator_.GetValue(static_cast<double>(i) / (rows.size() - 1));
    }
    const int middle = (plot.top + plot.bottom) / 2;
    std::vector<YPointF> curve(rows.size());
    for (size_t i = 0; i < rows.size(); i++) {
        // From here on rows holds heights in pixels: with top 5 and bottom 95, a value of 0
        // becomes 50 and 0.5 becomes 27.5.
        rows[i] = static_cast<float>(std::lerp(plot.bottom, plot.top, (std::clamp(rows[i], -1.0f, 1.0f) + 1.0) / 2));
        curve[i] = {plot.left + static_cast<double>(i), rows[i]};
    }
    const YColor color = drawer.GetColor(YStdColor::Shape);
    drawer.FillRectangle({plot.left, middle, plot.right, middle + drawer.GetLineWidth() - 1},
                         color.Faded(kMiddleOpacity));
    YFillCurve(drawer, rows, plot.left, middle, color.Faded(kAreaOpacity));
    drawer.DrawPolyline(curve, color.Faded(kCurveOpacity));
}

bool YSignalGeneratorViewer::ProcessSystemEvent(const YSystemEvent& event) {
    constexpr int kDoubleClickMs = 500;  // as the windows count it
    constexpr double kWheelStep = 0.01;
    const YPoint place = event.point - GetWindowPosition();
    switch (event.kind) {
        case Kind::LeftDown:
        case Kind::LeftDoubleClick:
            KillTimer();
            drag_ = Drag{.anchor = place, .isDoubleClick = event.IsDoubleClick()};
            return true;
        case Kind::LeftUp:
            // The drag is taken out first, so a release without a press changes nothing.
            if (const auto drag = std::exchange(drag_, std::nullopt); drag && drag->isDoubleClick)
                SetPhase(0);
            else if (drag && !drag->hasMoved)
                SetTimer(kDoubleClickMs);
            return true;
        case Kind::MouseMove:
            if (drag_)
                DragTo(place);
            return drag_.has_value();
        case Kind::MouseWheel:
            SetPhase(phase.Get() + kWheelStep * event.GetWheelSteps());
            return phase.IsBound();
        case Kind::MouseLeave:
        case Kind::Hidden:
            drag_.reset();
            break;
        default:
            break;
    }
    return YControl::ProcessSystemEvent(event);
}

// The pointer stays where it was pressed, so that no edge of the screen ends the drag.
void YSignalGeneratorViewer::DragTo(YPoint place) {
    // An event at the anchor must not set hasMoved, or a still press would no longer count as a
    // click.
    if (place == drag_->anchor)
        return;
    const double distance = place.x - drag_->anchor.x;
    drag_->hasMoved = true;
    // The sum is signed, so one pixel right and one back cancel out.
    drag_->way += distance;
    if (std::abs(drag_->way) > 1) {  // else a hand has trembled
        drag_->isDoubleClick = false;
        PreventDoubleClick();
    }
    // If the pointer can't be put back, the anchor follows it, so that no distance counts twice.
    if (!SetPointerPosition(drag_->anchor))
        drag_->anchor = place;
    // The full width is one cycle: 20 pixels of 200 add 0.1.
    SetPhase(phase.Get() + distance / GetContentRect().Width());
}

void YSignalGeneratorViewer::SetPhase(double value) {
    value = std::clamp(value, -1.0, 1.0);
    // An unchanged value, as at either limit, sends no notification.
    if (!phase.IsBound() || value == phase.Get())
        return;
    phase.Set(value);
    PostNotify();
}

void YSignalGeneratorViewer::OnTimer() {
    // Stopped first, so each click is posted once.
    KillTimer();
    onClick.Post(YGlobalEventProcessor(), {.sender = this});
}

YPointerShape YSignalGeneratorViewer::GetCursorAt(YPoint point) const {
    if (!phase.IsBound())
        return YControl::GetCursorAt(point);
    return {drag_ ? YStdCursor::Hollow : YStdCursor::ArrowLR};
}
