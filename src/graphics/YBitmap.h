#pragma once

#include <array>
#include <memory>
#include <span>

#include "graphics/YAlphaMask.h"
#include "graphics/YColorOp.h"
#include "graphics/YSysBitmap.h"

class YStream;
struct YRaster;

// A picture: the target of every drawing and the source of every blit. Its pixels are YColor words, row after row from
// the top. Pictures read from files may be indexed instead (a byte for each pixel and 256 colours); they can be shown,
// but nothing draws into them.
//
// Every drawing operation stays inside the clip rectangle and combines by a YColorOp. Code that paints for the screen
// uses a YDrawer; these operations are for pictures that code makes for itself.
class YBitmap : public YBaseBitmap {
public:
    // System pictures are for what is painted over and over, as the layers of windows: Alphablend puts pictures onto
    // them so exactly that white stays white, and nearly opaque outlines come out opaque.
    enum class Kind { Plain, System };
    using Palette = std::array<YColor, 256>;

    YBitmap() = default;
    YBitmap(int width, int height, Kind kind = Kind::Plain) { Create(width, height, kind); }
    YBitmap(const YBitmap& other);  // a plain picture with the same pixels
    YBitmap(YBitmap&& other) noexcept;
    YBitmap& operator=(YBitmap other) noexcept;
    ~YBitmap() override;

    // Nothing happens when the size stays the same. Otherwise all pixels become transparent black, or the picture
    // empty when a side is 0 or less.
    void Create(int width, int height, Kind kind = Kind::Plain);
    void CreateIndexed(int width, int height, const Palette& palette);
    void Free();

    bool IsSystem() const { return kind_ == Kind::System; }
    bool IsIndexed() const { return indexed_ != nullptr; }

    // Pixels to read or to change. A place to write to is good until the picture is next drawn somewhere: ask again.
    std::span<YColor> GetPixels() { return Changing().block_.pixels; }  // none when indexed
    std::span<const YColor> GetPixels() const { return block_.pixels; }
    YColor* GetRow(int y) { return Changing().block_.Row(y); }
    const YColor* GetRow(int y) const { return block_.Row(y); }
    Palette& GetPalette() { return Changing().indexed_->palette; }  // this and the next three: indexed pictures only
    const Palette& GetPalette() const { return indexed_->palette; }
    uint8_t* GetIndexRow(int y) { return Changing().indexed_->indices.data() + size_t(y) * width_; }
    const uint8_t* GetIndexRow(int y) const { return indexed_->indices.data() + size_t(y) * width_; }

    const YRect& GetClipRect() const { return clip_; }
    void SetClipRect(const YRect& rect) { clip_ = rect.Intersect(GetBounds()); }
    void ResetClipRect() { clip_ = GetBounds(); }

    // The whole picture, whatever the clip rectangle; an indexed one changes in its palette.
    void Fill(YColor color);
    void SetAlpha(uint8_t alpha);
    void InvertColors();
    void FlipVertical();
    void Blur(float strength);   // 0..1
    void TintHue(YColor tint);   // the hue of the tint, by its alpha
    void Colorize(YColor tint);  // its hue and saturation, by its alpha
    void AdjustSaturation(int add, float factor);
    void Resize(int width, int height);
    void ExtractAlphaMask(YAlphaMask& mask) const;
    // Inside the clip rectangle; 255 keeps the contrast, 0 the brightness. Indexed pictures stay as they are.
    void AdjustContrastBrightness(int contrast, int brightness);

    // Shapes. Rounded and slanted ones are anti-aliased.
    void DrawRectangle(const YRect& rect, YColor color, YColorOp op = YColorOp::Alphablend);
    void FillRectangle(const YRect& rect, YColor color, YColorOp op = YColorOp::Alphablend);
    void DrawRoundRectangle(const YRect& rect, int radius, YColor color, YColorOp op = YColorOp::Alphablend);
    void FillRoundRectangle(const YRect& rect, int radius, YColor color, YColorOp op = YColorOp::Alphablend);
    void DrawCircle(YPoint centre, int radius, YColor color, YColorOp op = YColorOp::Alphablend);
    void FillCircle(YPoint centre, int radius, YColor color, YColorOp op = YColorOp::Alphablend);
    void FillPolygon(std::span<const YPoint> points, YColor color, YColorOp op = YColorOp::Alphablend);

    // Lines. The two pens, one for whole and one for fractional places, stay with the picture.
    void DrawLine(YPoint from, YPoint to, YColor color, YColorOp op = YColorOp::Alphablend);
    void DrawPatternLine(YPoint from, YPoint to, YColor evenPixels, YColor oddPixels);
    void MoveTo(YPoint point) { pen_ = point; }
    void LineTo(YPoint point, YColor color, YColorOp op = YColorOp::Alphablend);
    void PolyLine(std::span<const YPoint> points, YColor color, YColorOp op = YColorOp::Alphablend);
    void DrawLineF(YPointF from, YPointF to, YColor color, YColorOp op = YColorOp::Alphablend);
    void MoveToF(YPointF point) { penF_ = point; }
    void LineToF(YPointF point, YColor color, YColorOp op = YColorOp::Alphablend);

    // Pictures and masks onto this one. The source is cut at its edges; it may not be this picture itself.
    // The opacity plays no part in a BitBlt that copies, nor in a StretchBlt that copies between system pictures.
    void BitBlt(const YRect& rect, const YBitmap& source, YPoint from, uint8_t opacity, YColorOp op);
    void PatBlt(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op);
    void StretchBlt(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op);
    void StretchBltH(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op);
    void StretchBltV(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op);
    void AlphaMaskBlt(const YRect& rect, const YAlphaMask& mask, YPoint from, YColor color, YColorOp op);

    // Files. A failure raises and leaves the picture as it was.
    void LoadPNG(YStream& stream);
    void SavePNG(YStream& stream) const;
    void LoadPNGFile(const YString& fileName);
    void SavePNGFile(const YString& fileName) const;  // creates or replaces the file
    void LoadTGA(YStream& stream, Kind kind = Kind::Plain);

    // The premultiplied copy through which a drawer blends this picture onto system pictures. It is kept until the
    // pixels change.
    const YSysBitmap& GetPremultiplied() const;
    const YSysBitmap& GetDrawable() const;  // all pixels as colours, also those of an indexed picture

private:
    struct Indexed {
        Palette palette;
        std::vector<uint8_t> indices;
    };

    void Swap(YBitmap& other) noexcept;
    YBitmap& Changing() {  // drops the copies below
        premultiplied_.reset();
        expanded_.reset();
        return *this;
    }
    YRaster GetRaster();  // to draw into
    template <class Change>
    void ChangeColors(Change change);

    YSysBitmap block_;
    Kind kind_ = Kind::Plain;
    std::unique_ptr<Indexed> indexed_;
    mutable std::unique_ptr<YSysBitmap> premultiplied_;
    mutable std::unique_ptr<YSysBitmap> expanded_;  // an indexed picture as colours
    YRect clip_;
    YPoint pen_;
    YPointF penF_;
};
