/*
 * Paints a vertical line and lets the user drag it. A left press near the line starts the drag,
 * each move sets the value from the mouse's column and posts onChange, and the release ends it.
 * Painting and hit testing go through ValueToPosition, dragging through PositionToValue, so a
 * subclass has to override them as inverses of each other.
 */
#include "graphs/editor/YLineGraphVertical.h"

#include <cmath>

#include "graphics/YClipGuard.h"
#include "graphs/editor/YGraphEditor.h"

namespace {

const double kLowest = std::log10(20.0);
constexpr double kDecades = 3;

}  // namespace

void YLineGraphVertical::Paint(YGraphEditor& editor, YDrawer& drawer) {
    constexpr int kOpacity = 120, kSideOpacity = 128;
    if (!value.IsBound())
        return;
    const YRect& plot = editor.GetPlot();
    const YClipGuard clip(drawer, plot);
    const YColor color = GetColor(drawer).Faded(kOpacity);
    const int width = drawer.GetLineWidth();
    // Centres the line on its column: a width of 3 at column 100 covers 99 to 101.
    const int left = static_cast<int>(std::lround(GetColumn())) - (width - 1) / 2;
    const auto paintColumn = [&](int column, YColor columnColor) {
        drawer.FillRectangle({column, plot.top, column + width - 1, plot.bottom}, columnColor);
    };
    paintColumn(left, color);
    if (isEmphasised)
        for (const int column : {left - width, left + width})
            paintColumn(column, color.Faded(kSideOpacity));
    if (isDragging_)
        editor.ShowReadout(editor.xAxis.text(value.Get()));
}

bool YLineGraphVertical::IsNear(const YGraphEditor& editor, YPoint point) const {
    constexpr int kReach = 4;  // pixels before scaling
    return value.IsBound() && editor.GetPlot().Contains(point) &&
           std::abs(std::trunc(GetColumn()) - point.x) < kReach * editor.GetPixelScale();
}

std::optional<YStdCursor> YLineGraphVertical::HitTest(const YGraphEditor& editor, YPoint point) const {
    // While dragging, the cursor stays even when the mouse has left the line or the plot.
    if (isDragging_ || IsNear(editor, point))
        return YStdCursor::ArrowLR;
    return {};
}

bool YLineGraphVertical::HandleMouse(YGraphEditor& editor, const YSystemEvent& event) {
    using Kind = YSystemEvent::Kind;
    switch (event.kind) {
        case Kind::LeftDown:
            // A press elsewhere is reported as not handled.
            isDragging_ = IsNear(editor, event.point);
            return isDragging_;
        case Kind::LeftUp:
            if (isDragging_)
                editor.Invalidate();  // the readout goes
            return std::exchange(isDragging_, false);
        case Kind::MouseMove:
            if (!editor.IsPressed(native::Button::Left))
                EndDrag();  // the release was lost
            if (!isDragging_)
                return false;
            // The mouse may leave the plot during a drag; the value then stops at the end of the
            // axis.
            value.Set(PositionToValue(std::clamp(GetMapping().ToX(event.point.x), 0.0, 1.0)));
            editor.Invalidate();
            onChange.Post(YGlobalEventProcessor(), {.sender = this});
            return true;
        default:
            return false;
    }
}

// For 1000 Hz the value is 3, which stands at (3 - 1.301) / 3, about 0.566 of the axis.
double YLineGraphVerticalLogFrequency::ValueToPosition(double value) const {
    return std::clamp((value - kLowest) / kDecades, 0.0, 1.0);
}

// The middle, 0.5, gives 2.801, about 632 Hz.
double YLineGraphVerticalLogFrequency::PositionToValue(double position) const {
    return kLowest + kDecades * std::clamp(position, 0.0, 1.0);
}
