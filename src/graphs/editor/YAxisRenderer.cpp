#include "graphs/editor/YAxisRenderer.h"

void YAxisRenderer::Paint(YDrawer& drawer, const YRect& rect, YAxis axis, const YAxisStyle& style) const {
    const YColor tickColor = drawer.GetColor(YStdColor::Shape).Faded(128);
    const YSpan across = YAlong(rect, YOther(axis));
    const int length = axis == YAxis::X ? drawer.ScaleY(style.tickLength) : drawer.ScaleX(style.tickLength);
    const YSpan tick = style.isOnOtherSide ? YSpan{across.first, across.first + length - 1}
                                           : YSpan{across.last - length + 1, across.last};
    for (const auto& label : PlaceLabels(drawer, rect, axis, style).labels) {
        const int pixel = static_cast<int>(label.pixel);
        if (style.hasTicks)
            drawer.FillRectangle(YWithSpan(YWithSpan(rect, axis, {pixel, pixel}), YOther(axis), tick), tickColor);
        YContentDataRef content = label.label->content;
        if (axis == YAxis::Y && !style.isOnOtherSide)
            content.Edit().alignment = {YAlign::End, YAlign::Centre};
        content->Paint(drawer, label.rect);
    }
}
