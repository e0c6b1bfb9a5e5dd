#include <bit>
#include <cmath>
#include <cstring>
#include <optional>

#include "graphics/YBitmap.h"
#include "graphics/YBlendRow.h"
#include "graphics/YRaster.h"

namespace {

// One direction of a rectangle.
struct Extent {
    int first;
    int last;
};
Extent Across(const YRect& rect) { return {rect.left, rect.right}; }
Extent Down(const YRect& rect) { return {rect.top, rect.bottom}; }

// One direction of a copy at its own size: the pixels of the target that change, and the first one of the source.
struct CopyAxis {
    int first;
    int last;
    int source;
};

// Cuts a stretch of the target at the clip rectangle and at the ends of the source.
std::optional<CopyAxis> CutCopy(Extent place, Extent clip, int source, int sourceSize) {
    int64_t start = place.first, from = source;
    const int64_t skipped = std::max({int64_t{clip.first} - start, -from, int64_t{0}});
    start += skipped;
    from += skipped;
    const int64_t end = std::min({int64_t{place.last}, int64_t{clip.last}, start + sourceSize - 1 - from});
    if (end < start)
        return {};
    return CopyAxis{int(start), int(end), int(from)};
}

// One direction of a blit that repeats the source.
struct RepeatedAxis {
    int first;  // pixels of the target that change
    int last;
    int anchor;  // pixel of the target that shows `source`
    int source;  // first pixel of the part that is repeated
    int period;

    int Source(int place) const { return source + int((int64_t{place} - anchor) % period); }
    double Position(int place) const { return Source(place); }
};

std::optional<RepeatedAxis> Repeat(Extent place, Extent clip, Extent part, int sourceSize) {
    part = {std::max(part.first, 0), std::min(part.last, sourceSize - 1)};
    const int start = std::max(place.first, clip.first), end = std::min(place.last, clip.last);
    if (part.last < part.first || end < start)
        return {};
    return RepeatedAxis{start, end, place.first, part.first, part.last - part.first + 1};
}

// One direction of a blit that stretches the source: the first pixel shows one edge of the part, the last pixel the
// other edge. Positions are rounded to single precision, as everything that depends on them.
struct ScaledAxis {
    int first;
    int last;
    float source;  // position of the first pixel
    float step;

    double Position(int place) const { return static_cast<float>(source + (double(place) - first) * step); }
};

std::optional<ScaledAxis> Scale(Extent place, Extent clip, Extent part, int sourceSize) {
    if (place.last < place.first || part.last < part.first)
        return {};
    auto from = static_cast<float>(part.first), to = static_cast<float>(part.last);
    double start = place.first, end = place.last;  // hold every whole number that comes up here
    const float step = end > start ? float((double(to) - from) / (end - start)) : 0;
    const float inverse = step != 0 ? float(1.0 / step) : 0;
    if (start < clip.first) {
        from = float(from + (clip.first - start) * step);
        start = clip.first;
    }
    if (from < 0) {
        start -= std::trunc(double(from) * inverse);
        from = 0;
    }
    if (end > clip.last) {
        to = float(to - (end - clip.last) * step);
        end = clip.last;
    }
    if (to >= float(sourceSize))
        end = std::min(end, start + std::trunc(double(inverse) * (sourceSize - 1 - double(from))));
    if (from > float(sourceSize - 1) || end < start)
        return {};
    return ScaledAxis{int(start), int(end), from, step};
}

// How pixels are mixed. Plain pictures divide by one more than their shares add up to, so that white loses a step at
// every mix. System pictures are drawn over and over and keep what they show.
struct PlainMix {
    static constexpr int kWhole = 255, kRounding = 0;
};
struct ExactMix {
    static constexpr int kWhole = 256, kRounding = 128;
};

// The rows between the rows of a picture, as wide as one piece of a target row.
template <class Mix>
class Sampler {
public:
    static constexpr int kMaxCount = 256;

    // Position(place) tells what the pixels of the piece show, from the first one on.
    template <class Columns>
    Sampler(const YSysBitmap& source, const Columns& columns, int first, int count) : source_(source), count_(count) {
        for (int i = 0; i < count; i++)
            places_[i] = Split(columns.Position(first + i), source.width);
    }

    const YColor* GetRow(double y) {
        const auto [row, share] = Split(y, source_.height);
        const YColor* upper = GetMixed(row, false);
        const YColor* lower = row + 1 < source_.height ? GetMixed(row + 1, true) : upper;
        const auto *a = reinterpret_cast<const uint8_t*>(upper), *b = reinterpret_cast<const uint8_t*>(lower);
        auto* mixed = reinterpret_cast<uint8_t*>(result_);
        const int byteCount = 4 * count_;  // out of the loop: for all the compiler knows, a byte written may change it
        for (int i = 0; i < byteCount; i++)
            mixed[i] = MixChannel(a[i], b[i], share);
        return result_;
    }

private:
    struct Place {
        int pixel;
        int shareOfNext;
    };
    static Place Split(double position, int size) {
        const int pixel = std::clamp(int(position), 0, std::max(size - 2, 0));
        return {pixel, std::clamp(int(float(position - pixel) * double(Mix::kWhole)), 0, Mix::kWhole)};
    }
    static uint8_t MixChannel(int a, int b, int shareOfB) {
        return uint8_t((a * (Mix::kWhole - shareOfB) + b * shareOfB + Mix::kRounding) >> 8);
    }
    static YColor MixPixel(YColor a, YColor b, uint32_t shareOfB) {
        // Two channels at a time are in one word, each with room for its product.
        constexpr uint32_t kEven = 0x00FF00FF, kRounding = Mix::kRounding * 0x00010001;
        const auto left = std::bit_cast<uint32_t>(a), right = std::bit_cast<uint32_t>(b);
        const uint32_t shareOfA = Mix::kWhole - shareOfB;
        const uint32_t even = (left & kEven) * shareOfA + (right & kEven) * shareOfB + kRounding;
        const uint32_t odd = (left >> 8 & kEven) * shareOfA + (right >> 8 & kEven) * shareOfB + kRounding;
        return std::bit_cast<YColor>((even >> 8 & kEven) | (odd & ~kEven));
    }

    // A row of the source, mixed from left to right. Neighbouring rows of the target mostly need the same two.
    const YColor* GetMixed(int row, bool isLower) {
        // A picture one pixel wide is only mixed where it is the lower row.
        const bool plain = source_.width == 1 && !isLower;
        MixedRow& mixed = mixed_[row % 2];
        if (mixed.row == row && mixed.plain == plain)
            return mixed.pixels;
        mixed.row = row;
        mixed.plain = plain;
        const YColor* pixels = source_.Row(row);
        const int hasNext = source_.width > 1;
        for (int i = 0; i < count_; i++) {
            const auto [column, share] = places_[i];
            mixed.pixels[i] = plain ? pixels[column] : MixPixel(pixels[column], pixels[column + hasNext], share);
        }
        return mixed.pixels;
    }

    struct MixedRow {
        int row = -1;
        bool plain = false;
        YColor pixels[kMaxCount];
    };
    const YSysBitmap& source_;
    int count_;
    Place places_[kMaxCount];
    MixedRow mixed_[2];
    YColor result_[kMaxCount];
};

// Calls draw(pixels of the source, how they are mixed, combine), where combine(below, pixels, count) does a piece of a
// row.
template <class Draw>
void CombineRows(const YRaster& target, const YBitmap& source, uint8_t opacity, YColorOp op, Draw draw) {
    if (target.isSystem && op == YColorOp::Alphablend) {
        draw(source.GetPremultiplied(), ExactMix(), [=](YColor* below, const YColor* pixels, int count) {
            YBlendPremultipliedRow(below, pixels, count, opacity);
        });
        return;
    }
    YWithColorOp(op, [&]<YColorOp kOp>() {
        draw(source.GetDrawable(), PlainMix(), [=](YColor* below, const YColor* pixels, int count) {
            if constexpr (kOp == YColorOp::Alphablend) {
                YAlphablendRow(below, pixels, count, opacity);
            } else {
                for (int i = 0; i < count; i++)
                    YSourcePixelOp<kOp>{opacity}.Apply(below[i], pixels[i]);
            }
        });
    });
}

template <class Mix, class Columns, class Rows, class Combine>
void StretchRows(const YRaster& target, const YSysBitmap& source, const Columns& columns, const Rows& rows,
                 Combine combine) {
    for (int x = columns.first; x <= columns.last; x += Sampler<Mix>::kMaxCount) {
        const int count = std::min(columns.last - x + 1, Sampler<Mix>::kMaxCount);
        Sampler<Mix> sampler(source, columns, x, count);
        for (int y = rows.first; y <= rows.last; y++)
            combine(target.Row(y) + x, sampler.GetRow(rows.Position(y)), count);
    }
}

template <class Columns, class Rows>
void Stretch(const YRaster& target, const YBitmap& source, const Columns& columns, const Rows& rows, uint8_t opacity,
             YColorOp op) {
    if (!columns || !rows)
        return;
    CombineRows(target, source, opacity, op, [&]<class Mix>(const YSysBitmap& pixels, Mix, auto combine) {
        StretchRows<Mix>(target, pixels, *columns, *rows, combine);
    });
}

void CopyRow(YColor* below, const YColor* pixels, int count) {
    std::memmove(below, pixels, size_t(count) * sizeof(YColor));
}

}  // namespace

void YBitmap::StretchBlt(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op) {
    const YRaster target = GetRaster();
    const auto columns = Scale(Across(rect), Across(target.clip), Across(part), source.width_);
    const auto rows = Scale(Down(rect), Down(target.clip), Down(part), source.height_);
    if (op == YColorOp::Copy && IsSystem() && source.IsSystem() && columns && rows)
        StretchRows<ExactMix>(target, source.GetDrawable(), *columns, *rows, CopyRow);
    else
        Stretch(target, source, columns, rows, opacity, op);
}

void YBitmap::StretchBltH(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op) {
    const YRaster target = GetRaster();
    Stretch(target, source, Scale(Across(rect), Across(target.clip), Across(part), source.width_),
            Repeat(Down(rect), Down(target.clip), Down(part), source.height_), opacity, op);
}

void YBitmap::StretchBltV(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op) {
    const YRaster target = GetRaster();
    Stretch(target, source, Repeat(Across(rect), Across(target.clip), Across(part), source.width_),
            Scale(Down(rect), Down(target.clip), Down(part), source.height_), opacity, op);
}

void YBitmap::BitBlt(const YRect& rect, const YBitmap& source, YPoint from, uint8_t opacity, YColorOp op) {
    const YRaster target = GetRaster();
    const auto columns = CutCopy(Across(rect), Across(target.clip), from.x, source.width_);
    const auto rows = CutCopy(Down(rect), Down(target.clip), from.y, source.height_);
    if (!columns || !rows)
        return;
    const int count = columns->last - columns->first + 1, rowCount = rows->last - rows->first + 1;
    const auto forEachRow = [&](const YSysBitmap& pixels, auto, auto combine) {
        YColor* below = target.Row(rows->first) + columns->first;
        const YColor* from = pixels.Row(rows->source) + columns->source;
        if (count == target.width && count == pixels.width)  // whole rows follow each other without gaps
            return combine(below, from, count * rowCount);
        for (int i = 0; i < rowCount; i++)
            combine(below + size_t(i) * target.width, from + size_t(i) * pixels.width, count);
    };
    if (op == YColorOp::Copy)
        forEachRow(source.GetDrawable(), PlainMix(), CopyRow);
    else
        CombineRows(target, source, opacity, op, forEachRow);
}

void YBitmap::PatBlt(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op) {
    const YRaster target = GetRaster();
    const auto columns = Repeat(Across(rect), Across(target.clip), Across(part), source.width_);
    const auto rows = Repeat(Down(rect), Down(target.clip), Down(part), source.height_);
    if (!columns || !rows)
        return;
    CombineRows(target, source, opacity, op, [&](const YSysBitmap& pixels, auto, auto combine) {
        const int tileEnd = columns->source + columns->period;
        for (int y = rows->first; y <= rows->last; y++) {
            const YColor* sourceRow = pixels.Row(rows->Source(y));
            for (int x = columns->first; x <= columns->last;) {
                const int column = columns->Source(x);
                const int count = std::min(tileEnd - column, columns->last - x + 1);
                combine(target.Row(y) + x, sourceRow + column, count);
                x += count;
            }
        }
    });
}

void YBitmap::AlphaMaskBlt(const YRect& rect, const YAlphaMask& mask, YPoint from, YColor color, YColorOp op) {
    const YRaster target = GetRaster();
    const auto columns = CutCopy(Across(rect), Across(target.clip), from.x, mask.GetWidth());
    const auto rows = CutCopy(Down(rect), Down(target.clip), from.y, mask.GetHeight());
    if (!columns || !rows)
        return;
    const int lastColumn = columns->source + columns->last - columns->first;
    const int lastRow = rows->source + rows->last - rows->first;
    YWithColorOp(op, [&]<YColorOp kOp>() {
        const YSolidPixelOp<kOp> pixelOp{color};
        const auto paint = [&](int row, int first, int last) {
            const uint8_t* coverages = mask.GetRow(row);
            YColor* below = target.Row(rows->first + row - rows->source) + columns->first;
            for (int x = first; x <= last; x++)
                pixelOp.Apply(below[x - columns->source], coverages[x]);
        };
        if (!mask.HasRuns()) {
            for (int row = rows->source; row <= lastRow; row++)
                paint(row, columns->source, lastColumn);
            return;
        }
        const auto runs = mask.GetRuns();
        auto run = std::ranges::lower_bound(runs, rows->source, {}, &YAlphaMask::Run::row);
        for (; run != runs.end() && run->row <= lastRow; ++run)
            paint(run->row, std::max(run->first, columns->source), std::min(run->last, lastColumn));
    });
}
