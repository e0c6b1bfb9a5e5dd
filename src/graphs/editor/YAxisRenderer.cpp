/*
 * Paints an axis by splitting its rectangle into a strip for the ticks and one for the texts.
 * PlaceLabels, which derived classes supply, chooses the labels within the text strip, and each of
 * them gets a tick at its pixel. The axis is painted from 0 to 1, and marks of the finer grid are
 * left to others.
 */
#include "graphs/editor/YAxisRenderer.h"

YColor YAxisRenderer::GetTextColor(const YDrawer& drawer) {
    return drawer.GetColor(YStdColor::Shape).Faded(kTextOpacity);
}

void YAxisRenderer::Paint(YDrawer& drawer, const YRect& rect, YAxis axis, const YAxisStyle& style) const {
    const YColor tickColor = drawer.GetColor(YStdColor::Shape).Faded(128);
    const YAxis other = YOther(axis);
    const YSpan across = YAlong(rect, other);
    const int length = axis == YAxis::X ? drawer.ScaleY(style.tickLength) : drawer.ScaleX(style.tickLength);
    // One pixel stays free between the strips: across 0 to 19 with a length of 2, ticks take 18 to
    // 19 and texts 0 to 16.
    const int taken = style.hasTicks ? length + 1 : 0;
    YSpan ticks{across.last - length + 1, across.last}, texts{across.first, across.last - taken};
    if (style.isOnOtherSide) {
        ticks = {across.first, across.first + length - 1};
        texts = {across.first + taken, across.last};
    }
    for (const auto& label : PlaceLabels(drawer, YWithSpan(rect, other, texts), axis, style).labels) {
        const int pixel = static_cast<int>(label.pixel);
        if (style.hasTicks)
            drawer.FillRectangle(YWithSpan(YWithSpan(rect, axis, {pixel, pixel}), other, ticks), tickColor);
        YContentDataRef content = label.label->content;
        content.Edit().ownTextColor = GetTextColor(drawer);
        // Texts to the left of the ticks end next to them.
        if (axis == YAxis::Y && !style.isOnOtherSide)
            content.Edit().alignment = {YAlign::End, YAlign::Centre};
        content->Paint(drawer, label.rect);
    }
}
