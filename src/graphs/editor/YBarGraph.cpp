/*
 * Draws a list of values as adjacent bars over x from 0 to 1 and lets the mouse set them.
 * Subclasses keep the data: painting reads it through GetValues, and a mouse change goes out
 * through SetValue, followed by a repaint and a posted onItemChange. Painting and input share
 * HasRoomFor, so bars too narrow to be drawn can't be changed either.
 */
#include "graphs/editor/YBarGraph.h"

#include <cmath>

#include "graphics/YClipGuard.h"
#include "graphs/editor/YGraphEditor.h"

bool YBarGraph::HasRoomFor(size_t count) const {
    constexpr double kNarrowest = 2;  // pixels
    // All bars share one unit of x: at 300 pixels per unit, 150 bars are 2 pixels wide and pass,
    // 151 don't. Zero bars must be ruled out first, as the division would give infinity and pass.
    return count > 0 && GetMapping().GetPixelsPerX() / count >= kNarrowest;
}

void YBarGraph::Paint(YGraphEditor& editor, YDrawer& drawer) {
    constexpr int kEvenOpacity = 100, kOddOpacity = 80;  // neighbours can be told apart
    const std::vector<float> values = GetValues();
    if (!HasRoomFor(values.size()))
        return;
    const auto columnOf = [&](size_t i) {
        return static_cast<int>(std::lround(GetMapping().ToPixelX(static_cast<double>(i) / values.size())));
    };
    const auto rowOf = [&](double value) { return static_cast<int>(std::lround(GetMapping().ToPixelY(value))); };
    const YClipGuard clip(drawer, editor.GetPlot());
    const YColor color = GetColor(drawer);
    const int base = rowOf(GetBaseline());
    for (size_t i = 0; i < values.size(); i++) {
        // The braces make std::minmax return values; with two plain arguments it would return
        // references, here to a temporary that is gone.
        const auto [top, bottom] = std::minmax({base, rowOf(values[i])});
        // Ends one pixel before the next bar's first column, so neighbours don't overlap.
        const YRect bar{columnOf(i), top, columnOf(i + 1) - 1, bottom};
        drawer.FillRectangle(bar, color.Faded(i % 2 == 0 ? kEvenOpacity : kOddOpacity));
        if (isEditable)
            drawer.Rectangle(bar, color);
    }
}

bool YBarGraph::HandleMouse(YGraphEditor& editor, const YSystemEvent& event) {
    using Kind = YSystemEvent::Kind;
    using native::Button;
    const bool isLeftPress = event.kind == Kind::LeftDown || event.kind == Kind::LeftDoubleClick;
    const bool isRightPress = event.kind == Kind::RightDown || event.kind == Kind::RightDoubleClick;
    const bool isLeftDrag = event.kind == Kind::MouseMove && editor.IsPressed(Button::Left);
    const bool isOtherDrag = event.kind == Kind::MouseMove && !isLeftDrag &&
                             (editor.IsPressed(Button::Right) || editor.IsPressed(Button::Middle));
    const int count = static_cast<int>(GetValues().size());
    if (!(isLeftPress || isRightPress || isLeftDrag || isOtherDrag) || !HasRoomFor(count))
        return false;
    // Floor, as a cast would turn -0.3 into bar 0; this way it becomes -1 and is rejected below.
    const double index = std::floor(GetMapping().ToX(event.point.x) * count);
    const YRect& plot = editor.GetPlot();  // zoomed in, the bars go on beside it
    if (index < 0 || index >= count || event.point.x < plot.left || event.point.x >= plot.right)
        return true;
    const YGraphRanges ranges = GetRanges();
    const double value = isLeftPress || isLeftDrag
                             ? std::clamp(GetMapping().ToY(event.point.y), ranges.minY, ranges.maxY)
                             : GetBaseline();
    SetValue(static_cast<int>(index), static_cast<float>(value));
    editor.Invalidate();
    onItemChange.Post(YGlobalEventProcessor(), {{.sender = this}, static_cast<int>(index)});
    return true;
}
