#pragma once

#include <span>
#include <string_view>

#include "graphics/YBitmap.h"
#include "graphics/YTextFlags.h"

class YFont;
enum class YStdIcon;
enum class YStdBitmap;
enum class YStdFont;
enum class YStdColor;
enum class YStdMetric;

// What a control looks like at the moment: styles choose colours, fonts and pictures by it.
struct YDrawState {
    bool enabled : 1 = true;
    bool focused : 1 = false;
    bool highlighted : 1 = false;  // the pointer is over it
    bool clicked : 1 = false;
    bool operator==(const YDrawState&) const = default;
};

// Where a picture stands in its rectangle: in the middle without any flag.
enum class YPictureFlags : uint8_t {
    Middle = 0,
    Left = 1,
    Right = 2,
    FullWidth = 4,
    Top = 8,
    Bottom = 16,
    FullHeight = 32,
};
constexpr YPictureFlags operator|(YPictureFlags a, YPictureFlags b) { return YPictureFlags(int(a) | int(b)); }
constexpr bool operator&(YPictureFlags a, YPictureFlags b) { return (int(a) & int(b)) != 0; }

enum class YGradient { Horizontal = 1, Vertical = 2 };  // the way from the first colour to the second

// How a piece of a picture fills its place.
enum class YBitmapFill {
    Stretch,
    HPattern,  // repeated from left to right, stretched in height
    VPattern,  // repeated from top to bottom, stretched in width
    Pattern,
};

template <>
struct YEnumTable<YBitmapFill> {
    static constexpr std::u16string_view names[] = {u"Stretch", u"HPattern", u"VPattern", u"Pattern"};
    static constexpr YBitmapFill fallback = YBitmapFill::Stretch;
    static constexpr char16_t error[] = u"Invalid YBitmapFill identifier to parse ({0}).";
};

// What controls, graphs and meters paint with. YDrawerToYBitmap draws into a picture; a plain YDrawer is a view: it
// draws through another drawer, which must outlive it, with every coordinate moved by an origin.
//
// Nothing is drawn outside the clip rectangle. GUI thread only.
class YDrawer : public YObject {
public:
    // A width or height of 0 reaches to the end of the parent.
    YDrawer(YDrawer& parent, YPoint origin, int width = 0, int height = 0)
        : parent_(&parent), origin_(origin), width_(width), height_(height) {}

    virtual int GetWidth() const;
    virtual int GetHeight() const;

    // What the style gives the control that is painted; nothing for a drawer without a style.
    virtual const YBitmap* GetIcon(YStdIcon icon) const;
    virtual const YBitmap* GetBitmap(YStdBitmap bitmap) const;
    virtual YFont* GetFont(YStdFont font) const;  // -1: the font of the control
    virtual YColor GetColor(YStdColor color) const;
    virtual int GetMetric(YStdMetric metric) const;
    virtual int GetStateMetric() const;    // opacity 0..255 of pictures in this draw state
    virtual int ScaleX(int length) const;  // pixels at the size of the style
    virtual int ScaleY(int length) const;
    virtual YDrawState GetState() const;
    virtual void SetState(YDrawState state);

    virtual YRect GetClipRect() const;
    virtual void SetClipRect(const YRect& rect);

    // Pictures. The source part is repeated, copied once or stretched over the rectangle.
    virtual void PatBlt(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity = 255,
                        YColorOp op = YColorOp::Alphablend);
    virtual void BitBlt(const YRect& rect, const YBitmap& source, YPoint from = {}, uint8_t opacity = 255,
                        YColorOp op = YColorOp::Alphablend);
    virtual void StretchBlt(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity = 255,
                            YColorOp op = YColorOp::Alphablend);
    virtual void StretchBltH(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity = 255,
                             YColorOp op = YColorOp::Alphablend);  // stretched in width, repeated downwards
    virtual void StretchBltV(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity = 255,
                             YColorOp op = YColorOp::Alphablend);  // stretched in height, repeated to the right
    virtual void AlphaMaskBlt(const YRect& rect, const YAlphaMask& mask, YPoint from, YColor color,
                              YColorOp op = YColorOp::Alphablend);
    // At its own size, or smaller with the same proportions where it does not fit.
    void AlignedBlt(const YRect& rect, const YBitmap& source, const YRect& part, YPictureFlags flags,
                    uint8_t opacity = 255, YColorOp op = YColorOp::Alphablend);
    void DrawBitmapPart(const YRect& rect, const YBitmap& source, const YRect& part, YBitmapFill fill,
                        uint8_t opacity = 255, YColorOp op = YColorOp::Alphablend);
    // Corners keep their size; edges and centre fill the rest.
    struct NinePatch {
        YPoint corner;  // width and height of each corner
        YBitmapFill centre = YBitmapFill::Stretch;
        YBitmapFill topAndBottom = YBitmapFill::Stretch;
        YBitmapFill leftAndRight = YBitmapFill::Stretch;
    };
    void DrawNinePatch(const YRect& rect, const YBitmap& source, const YRect& part, const NinePatch& patch,
                       uint8_t opacity = 255, YColorOp op = YColorOp::Alphablend);

    virtual void AlignedTextOut(YFont* font, const YRect& rect, std::u16string_view text, YTextFlags flags,
                                YColor color, YColorOp op = YColorOp::Alphablend);

    // Lines start where the pen is and take it with them.
    virtual void MoveTo(YPoint point);
    virtual void LineTo(YPoint point, YColor color, YColorOp op = YColorOp::Alphablend);
    virtual void MoveToF(YPointF point);
    virtual void LineToF(YPointF point, YColor color, YColorOp op = YColorOp::Alphablend);
    virtual void PolyLine(std::span<const YPoint> points, YColor color, YColorOp op = YColorOp::Alphablend);
    // For curves. The width is scaled.
    void DrawPolyline(std::span<const YPointF> points, YColor color, YColorOp op = YColorOp::Alphablend,
                      double width = 1);

    // Lines of frames and signs are one pixel thick, and two from 175 % on: whoever draws one does it so often, each
    // time a pixel further inside.
    int GetLineWidth() const { return std::max(1, (std::min(ScaleX(100), ScaleY(100)) + 25) / 100); }
    template <class Draw>
    void RepeatLine(Draw&& draw) const {
        for (int inset = 0; inset < GetLineWidth(); inset++)
            draw(inset);
    }
    void DrawFrame(const YRect& rect, int radius, YColor color, YColorOp op = YColorOp::Alphablend);

    virtual void Rectangle(const YRect& rect, YColor color, YColorOp op = YColorOp::Alphablend);
    virtual void FillRectangle(const YRect& rect, YColor color, YColorOp op = YColorOp::Alphablend);
    virtual void FillRectangleGradient(const YRect& rect, YColor first, YColor second, YGradient direction,
                                       YColorOp op = YColorOp::Alphablend);
    // From the first colour to the second in the middle and back.
    void FillRectangleGradientMirrored(const YRect& rect, YColor first, YColor second, YGradient direction,
                                       YColorOp op = YColorOp::Alphablend);
    virtual void RoundRectangle(const YRect& rect, int radius, YColor color, YColorOp op = YColorOp::Alphablend);
    virtual void FillRoundRectangle(const YRect& rect, int radius, YColor color, YColorOp op = YColorOp::Alphablend);
    virtual void Circle(YPoint centre, int radius, YColor color, YColorOp op = YColorOp::Alphablend);
    virtual void FillCircle(YPoint centre, int radius, YColor color, YColorOp op = YColorOp::Alphablend);
    virtual void FillPolygon(std::span<const YPoint> points, YColor color, YColorOp op = YColorOp::Alphablend);
    void DrawSelectionRect(YPoint corner, YPoint oppositeCorner, YStdColor color);

    virtual YColor GetPixel(YPoint point) const;  // opaque black outside the clip rectangle
    virtual void SetPixel(YPoint point, YColor color);

protected:
    YDrawer() = default;

private:
    YDrawer* parent_ = nullptr;
    YPoint origin_;
    int width_ = 0;
    int height_ = 0;
};
