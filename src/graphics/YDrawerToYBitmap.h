#pragma once

#include "graphics/YDrawer.h"

// Draws into a picture, which must outlive it. Whatever fails while it draws ends that one drawing only.
class YDrawerToYBitmap : public YDrawer {
public:
    explicit YDrawerToYBitmap(YBitmap& bitmap) : bitmap_(bitmap) {}

    // Opacity 0..255 of the shadow under texts in taller fonts: the inverted colour, one pixel to the lower right.
    void SetTextShadow(uint8_t opacity) { textShadow_ = opacity; }

    int GetWidth() const override { return bitmap_.GetWidth(); }
    int GetHeight() const override { return bitmap_.GetHeight(); }
    YRect GetClipRect() const override { return bitmap_.GetClipRect(); }
    void SetClipRect(const YRect& rect) override { bitmap_.SetClipRect(rect); }
    void PatBlt(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op) override;
    void BitBlt(const YRect& rect, const YBitmap& source, YPoint from, uint8_t opacity, YColorOp op) override;
    void StretchBlt(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op) override;
    void StretchBltH(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity,
                     YColorOp op) override;
    void StretchBltV(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity,
                     YColorOp op) override;
    void AlphaMaskBlt(const YRect& rect, const YAlphaMask& mask, YPoint from, YColor color, YColorOp op) override {
        bitmap_.AlphaMaskBlt(rect, mask, from, color, op);
    }
    void AlignedTextOut(YFont* font, const YRect& rect, std::u16string_view text, YTextFlags flags, YColor color,
                        YColorOp op) override;
    void MoveTo(YPoint point) override { bitmap_.MoveTo(point); }
    void LineTo(YPoint point, YColor color, YColorOp op) override { bitmap_.LineTo(point, color, op); }
    void MoveToF(YPointF point) override { bitmap_.MoveToF(point); }
    void LineToF(YPointF point, YColor color, YColorOp op) override { bitmap_.LineToF(point, color, op); }
    void PolyLine(std::span<const YPoint> points, YColor color, YColorOp op) override {
        bitmap_.PolyLine(points, color, op);
    }
    void Rectangle(const YRect& rect, YColor color, YColorOp op) override { bitmap_.DrawRectangle(rect, color, op); }
    void FillRectangle(const YRect& rect, YColor color, YColorOp op) override {
        bitmap_.FillRectangle(rect, color, op);
    }
    void FillRectangleGradient(const YRect& rect, YColor first, YColor second, YGradient direction,
                               YColorOp op) override;
    void RoundRectangle(const YRect& rect, int radius, YColor color, YColorOp op) override {
        bitmap_.DrawRoundRectangle(rect, radius, color, op);
    }
    void FillRoundRectangle(const YRect& rect, int radius, YColor color, YColorOp op) override {
        bitmap_.FillRoundRectangle(rect, radius, color, op);
    }
    void Circle(YPoint centre, int radius, YColor color, YColorOp op) override {
        bitmap_.DrawCircle(centre, radius, color, op);
    }
    void FillCircle(YPoint centre, int radius, YColor color, YColorOp op) override {
        bitmap_.FillCircle(centre, radius, color, op);
    }
    void FillPolygon(std::span<const YPoint> points, YColor color, YColorOp op) override;
    YColor GetPixel(YPoint point) const override;
    void SetPixel(YPoint point, YColor color) override;

private:
    YBitmap& bitmap_;
    uint8_t textShadow_ = 0;
};
