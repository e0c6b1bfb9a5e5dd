#include "graphics/YDrawerToYBitmap.h"

#include <utility>

#include "graphics/YTextSource.h"

void YDrawerToYBitmap::PatBlt(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity,
                              YColorOp op) {
    YGuard("YDrawerToYBitmap::PatBlt", [&] { bitmap_.PatBlt(rect, source, part, opacity, op); });
}
void YDrawerToYBitmap::BitBlt(const YRect& rect, const YBitmap& source, YPoint from, uint8_t opacity, YColorOp op) {
    YGuard("YDrawerToYBitmap::BitBlt", [&] { bitmap_.BitBlt(rect, source, from, opacity, op); });
}
void YDrawerToYBitmap::StretchBlt(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity,
                                  YColorOp op) {
    YGuard("YDrawerToYBitmap::StretchBlt", [&] { bitmap_.StretchBlt(rect, source, part, opacity, op); });
}
void YDrawerToYBitmap::StretchBltH(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity,
                                   YColorOp op) {
    YGuard("YDrawerToYBitmap::StretchBltH", [&] { bitmap_.StretchBltH(rect, source, part, opacity, op); });
}
void YDrawerToYBitmap::StretchBltV(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity,
                                   YColorOp op) {
    YGuard("YDrawerToYBitmap::StretchBltV", [&] { bitmap_.StretchBltV(rect, source, part, opacity, op); });
}
void YDrawerToYBitmap::FillPolygon(std::span<const YPoint> points, YColor color, YColorOp op) {
    YGuard("YDrawerToYBitmap::FillPolygon", [&] { bitmap_.FillPolygon(points, color, op); });
}

void YDrawerToYBitmap::AlignedTextOut(YFont* font, const YRect& rect, std::u16string_view text, YTextFlags flags,
                                      YColor color, YColorOp op) {
    if (!font)
        return;
    constexpr int kSmallLine = 10;  // a shadow would only smear lines up to this height
    const auto draw = [&](const YRect& place, YColor ink) {
        if (ink.alpha == 0)
            return;
        YTextSource source(*font, text);
        YTextLayout layout(place, source, flags);
        layout.ForEachUnit([&](const YTextSource::Unit& unit, const auto& at) {
            const auto& [letter, mask] = unit.glyph->PlaceAt(at.pen, at.baseline - unit.ascent);
            bitmap_.AlphaMaskBlt(letter, mask, {}, ink, op);
        });
    };
    YGuard("YDrawerToYBitmap::AlignedTextOut", [&] {
        if (font->GetLineHeight() > kSmallLine)
            draw(rect.MovedBy({1, 1}), color.Inverted().Faded(textShadow_));
        draw(rect, color);
    });
}

void YDrawerToYBitmap::FillRectangleGradient(const YRect& rect, YColor first, YColor second, YGradient direction,
                                             YColorOp op) {
    const auto mix = [=](int64_t place, int64_t length) {
        const int share = static_cast<int>(255 * place / std::max<int64_t>(length, 1));
        const auto blend = [=](int a, int b) { return (a * (255 - share) + b * share) >> 8; };
        return YColor(blend(first.red, second.red), blend(first.green, second.green), blend(first.blue, second.blue),
                      blend(first.alpha, second.alpha));
    };
    const YRect visible = rect.Intersect(GetClipRect());
    if (direction == YGradient::Horizontal) {
        for (int x = visible.left; x <= visible.right; x++)
            FillRectangle({x, visible.top, x, visible.bottom},
                          mix(int64_t{x} - rect.left, int64_t{rect.right} - rect.left), op);
    } else {
        for (int y = visible.top; y <= visible.bottom; y++)
            FillRectangle({visible.left, y, visible.right, y},
                          mix(int64_t{y} - rect.top, int64_t{rect.bottom} - rect.top), op);
    }
}

YColor YDrawerToYBitmap::GetPixel(YPoint point) const {
    if (bitmap_.IsIndexed() || !bitmap_.GetClipRect().Contains(point))
        return YColor::Grey(0);
    return std::as_const(bitmap_).GetRow(point.y)[point.x];
}

void YDrawerToYBitmap::SetPixel(YPoint point, YColor color) {
    if (!bitmap_.IsIndexed() && bitmap_.GetClipRect().Contains(point))
        bitmap_.GetRow(point.y)[point.x] = color;
}
