/*
 * Keeps the pixels of a picture, either as colour words in block_ or as indices with a palette,
 * and changes them as a whole. Two copies are made on demand and kept: the expanded colours of an
 * indexed picture and the premultiplied ones. Whatever alters pixels must go through Changing
 * first, or drawers would go on using stale copies. New contents arrive by Swap, which also sets
 * the clip rectangle back to the whole picture.
 */
#include "graphics/YBitmap.h"

#include <cmath>

#include "graphics/YRaster.h"

// The kept copies aren't taken along; they are built again when asked for. The clip rectangle
// starts at the full size, and the pens start anew.
YBitmap::YBitmap(const YBitmap& other)
    : YBaseBitmap(other),
      block_(other.block_),
      indexed_(other.indexed_ ? std::make_unique<Indexed>(*other.indexed_) : nullptr),
      clip_(GetBounds()) {}

// Swaps with a fresh, empty picture, so the source ends up as 0 x 0.
YBitmap::YBitmap(YBitmap&& other) noexcept { Swap(other); }

// The argument is copied or moved before the swap, so a copy that fails leaves this picture
// untouched, and assigning a picture to itself does no harm.
YBitmap& YBitmap::operator=(YBitmap other) noexcept {
    Swap(other);
    return *this;
}

YBitmap::~YBitmap() = default;

void YBitmap::Swap(YBitmap& other) noexcept {
    std::swap(width_, other.width_);
    std::swap(height_, other.height_);
    std::swap(block_, other.block_);
    std::swap(kind_, other.kind_);
    indexed_.swap(other.indexed_);
    premultiplied_.swap(other.premultiplied_);
    expanded_.swap(other.expanded_);
    ResetClipRect();
    other.ResetClipRect();
}

void YBitmap::Create(int width, int height, Kind kind) {
    if (width == width_ && height == height_ && !IsIndexed())
        return;
    // Counted before Free, so a size that is refused leaves the old picture standing.
    const size_t count = CountPixels(width, height);
    Free();
    if (count == 0)
        return;
    block_ = {width, height, std::vector<YColor>(count)};
    // Set only after the pixels exist: if the allocation fails, the picture is empty and not a
    // size without pixels.
    width_ = width;
    height_ = height;
    kind_ = kind;
    ResetClipRect();
}

void YBitmap::CreateIndexed(int width, int height, const Palette& palette) {
    const size_t count = CountPixels(width, height);
    Free();
    if (count == 0)
        return;
    // The indices start at 0, so the picture first shows the palette's first colour throughout.
    indexed_.reset(new Indexed{palette, std::vector<uint8_t>(count)});
    width_ = width;
    height_ = height;
    ResetClipRect();
}

void YBitmap::Free() { *this = YBitmap(); }

YRaster YBitmap::GetRaster() {
    Changing();
    // An indexed picture has no colour words to draw into, so it gets an empty rectangle in place
    // of its clip.
    return {block_.pixels.data(), width_, IsIndexed() ? YRect() : clip_, IsSystem()};
}

const YSysBitmap& YBitmap::GetDrawable() const {
    if (!IsIndexed())
        return block_;
    // The reference returned holds until the next change, which drops the expanded copy.
    if (!expanded_) {
        auto expanded = std::make_unique<YSysBitmap>(width_, height_, std::vector<YColor>(indexed_->indices.size()));
        for (size_t i = 0; i < expanded->pixels.size(); i++)
            expanded->pixels[i] = indexed_->palette[indexed_->indices[i]];
        expanded_ = std::move(expanded);
    }
    return *expanded_;
}

const YSysBitmap& YBitmap::GetPremultiplied() const {
    if (!premultiplied_) {
        auto copy = std::make_unique<YSysBitmap>(GetDrawable());
        for (YColor& pixel : copy->pixels) {
            // Adding 127 rounds to the nearest: 201 at alpha 128 becomes 25855 / 255 = 101. Alpha
            // 255 keeps a channel and alpha 0 clears it.
            const auto scale = [&](int channel) { return (channel * pixel.alpha + 127) / 255; };
            pixel = {scale(pixel.red), scale(pixel.green), scale(pixel.blue), pixel.alpha};
        }
        premultiplied_ = std::move(copy);
    }
    return *premultiplied_;
}

// An indexed picture changes by its 256 colours alone.
template <class Change>
void YBitmap::ChangeColors(Change change) {
    Changing();
    const std::span<YColor> colors = IsIndexed() ? std::span<YColor>(indexed_->palette) : std::span(block_.pixels);
    for (YColor& color : colors)
        change(color);
}

void YBitmap::Fill(YColor color) {
    ChangeColors([=](YColor& pixel) { pixel = color; });
}

void YBitmap::SetAlpha(uint8_t alpha) {
    ChangeColors([=](YColor& pixel) { pixel.alpha = alpha; });
}

void YBitmap::InvertColors() {
    ChangeColors([](YColor& pixel) { pixel = pixel.Inverted(); });
}

void YBitmap::FlipVertical() {
    Changing();
    // With an odd height the middle row stays: of 5 rows, 0 swaps with 4 and 1 with 3.
    for (int y = 0; y < height_ / 2; y++) {
        const int opposite = height_ - 1 - y;
        if (IsIndexed())
            std::swap_ranges(GetIndexRow(y), GetIndexRow(y) + width_, GetIndexRow(opposite));
        else
            std::swap_ranges(block_.Row(y), block_.Row(y) + width_, block_.Row(opposite));
    }
}

void YBitmap::Blur(float strength) {
    Changing();
    // NaN and infinity count as no blur, as a cast of NaN to int is undefined. 0.2 gives a share
    // of 51.
    const int share = std::isfinite(strength) ? static_cast<int>(std::clamp(strength, 0.0f, 1.0f) * 255) : 0;
    // The outermost pixels lack a neighbour and stay as they are. The work is done in place, so
    // the pixels above and to the left are already blurred, those below and to the right not yet.
    for (int y = 1; y < block_.height - 1; y++) {
        YColor* row = block_.Row(y);
        const YColor *above = row - width_, *under = row + width_;
        for (int x = 1; x < width_ - 1; x++) {
            const auto blur = [&](uint8_t YColor::*channel) {
                // Each neighbour is quartered before the sum, which thus ends at 4 * 63 = 252 and
                // fits a byte.
                const int around = (above[x].*channel >> 2) + (under[x].*channel >> 2) + (row[x - 1].*channel >> 2) +
                                   (row[x + 1].*channel >> 2);
                row[x].*channel = static_cast<uint8_t>(YBlend(around, row[x].*channel, share));
            };
            blur(&YColor::blue);
            blur(&YColor::green);
            blur(&YColor::red);
            blur(&YColor::alpha);
        }
    }
}

void YBitmap::TintHue(YColor tint) {
    const uint8_t hue = tint.ToHSV().hue;
    ChangeColors([=](YColor& pixel) {
        // Saturation and value stay the pixel's own, so greys, with saturation 0, take no colour
        // from the hue.
        const YHSV hsv = pixel.ToHSV();
        YColor tinted = tint;
        tinted.FromHSV({hue, hsv.saturation, hsv.value});
        YCombine<YColorOp::Alphablend>(pixel, tinted, tint.alpha);
    });
}

void YBitmap::Colorize(YColor tint) {
    const YHSV hsv = tint.ToHSV();
    ChangeColors([=](YColor& pixel) {
        YColor tinted = tint;
        // Only the brightness comes from the pixel, so greys are coloured too, unlike in TintHue.
        tinted.FromHSV({hsv.hue, hsv.saturation, static_cast<uint8_t>(pixel.Largest())});
        YCombine<YColorOp::Alphablend>(pixel, tinted, tint.alpha);
    });
}

void YBitmap::AdjustSaturation(int add, float factor) {
    ChangeColors([=](YColor& pixel) {
        YHSV hsv = pixel.ToHSV();
        // Scaled and cut to a whole number first, then shifted: 101 with factor 0.5 and add 10
        // gives 50 + 10 = 60.
        const float scaled = std::trunc(hsv.saturation * factor) + static_cast<float>(add);
        // Bounded before the cast to a byte; a NaN fails the comparison and gives 0.
        hsv.saturation = scaled > 0 ? static_cast<uint8_t>(std::min(scaled, 255.0f)) : 0;
        pixel.FromHSV(hsv);
    });
}

void YBitmap::AdjustContrastBrightness(int contrast, int brightness) {
    const YRaster target = GetRaster();
    const auto adjust = [=](int, int d) {
        // Contrast spreads the values around 127: 200 with contrast 128 and brightness 10 gives 73
        // * 128 / 255 = 36, then 36 + 10 + 127 = 173. 64 bits keep large arguments from
        // overflowing before the clamp.
        return static_cast<int>(std::clamp<int64_t>(int64_t{d - 127} * contrast / 255 + brightness + 127, 0, 255));
    };
    for (int y = target.clip.top; y <= target.clip.bottom; y++)
        for (int x = target.clip.left; x <= target.clip.right; x++)
            YChangeChannels(target.Row(y)[x], {}, adjust);
}

void YBitmap::Resize(int width, int height) {
    if (width == width_ && height == height_)
        return;
    // Stretched into a separate picture, as a blit may not read from its own target. An indexed
    // picture comes out with colour words.
    YBitmap resized(width, height);
    resized.StretchBlt(resized.GetBounds(), *this, GetBounds(), 255, YColorOp::Copy);
    resized.kind_ = Kind::System;
    *this = std::move(resized);
}

void YBitmap::ExtractAlphaMask(YAlphaMask& mask) const {
    // Create also drops the mask's runs; a caller who wants them builds them afterwards.
    mask.Create(width_, height_);
    const YSysBitmap& source = GetDrawable();
    for (int y = 0; y < height_; y++)
        std::transform(source.Row(y), source.Row(y) + width_, mask.GetRow(y), [](YColor pixel) { return pixel.alpha; });
}
