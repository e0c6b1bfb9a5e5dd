#include <cmath>
#include <cstring>
#include <optional>

#include "graphics/YBitmap.h"
#include "graphics/YBlendRow.h"
#include "graphics/YRaster.h"

namespace {

// One direction of a copy at its own size: the pixels of the target that change, and the first one of the source.
struct CopyAxis {
    int first;
    int last;
    int source;
};

// Cuts a stretch of the target at the clip rectangle and at the ends of the source.
std::optional<CopyAxis> CutCopy(int first, int last, int clipFirst, int clipLast, int source, int sourceSize) {
    int64_t start = first, from = source;
    const int64_t skipped = std::max({int64_t{clipFirst} - start, -from, int64_t{0}});
    start += skipped;
    from += skipped;
    const int64_t end = std::min({int64_t{last}, int64_t{clipLast}, start + sourceSize - 1 - from});
    if (end < start)
        return {};
    return CopyAxis{int(start), int(end), int(from)};
}

// One direction of a blit that repeats the source.
struct RepeatedAxis {
    int first;  // that changes
    int last;
    int anchor;  // shows the first pixel of the part
    int source;  // this one
    int period;

    int Source(int place) const { return source + int((int64_t{place} - anchor) % period); }
    double Position(int place) const { return Source(place); }
};

std::optional<RepeatedAxis> Repeat(int first, int last, int clipFirst, int clipLast, int partFirst, int partLast,
                                   int sourceSize) {
    partFirst = std::max(partFirst, 0);
    partLast = std::min(partLast, sourceSize - 1);
    const int start = std::max(first, clipFirst), end = std::min(last, clipLast);
    if (partLast < partFirst || end < start)
        return {};
    return RepeatedAxis{start, end, first, partFirst, partLast - partFirst + 1};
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

std::optional<ScaledAxis> Scale(int first, int last, int clipFirst, int clipLast, int partFirst, int partLast,
                                int sourceSize) {
    if (last < first || partLast < partFirst)
        return {};
    auto from = static_cast<float>(partFirst), to = static_cast<float>(partLast);
    const float step = last > first ? float((double(to) - from) / (double(last) - first)) : 0;
    const float inverse = step != 0 ? float(1.0 / step) : 0;
    double start = first, end = last;  // hold every whole number that comes up here
    if (start < clipFirst) {
        from = float(from + (clipFirst - start) * step);
        start = clipFirst;
    }
    if (from < 0) {
        start -= std::trunc(double(from) * inverse);
        from = 0;
    }
    if (end > clipLast) {
        to = float(to - (end - clipLast) * step);
        end = clipLast;
    }
    if (to >= float(sourceSize))
        end = std::min(end, start + std::trunc(double(inverse) * (sourceSize - 1 - double(from))));
    if (from > float(sourceSize - 1) || end < start)
        return {};
    return ScaledAxis{int(start), int(end), from, step};
}

// Mixes two pixels by 255ths. Two channels at a time are in one word, each with room for its product.
uint32_t Mix(uint32_t a, uint32_t b, uint32_t shareOfB) {
    constexpr uint32_t kEven = 0x00FF00FF;
    const uint32_t shareOfA = 255 - shareOfB;
    const uint32_t even = ((a & kEven) * shareOfA + (b & kEven) * shareOfB) >> 8;
    const uint32_t odd = ((a >> 8) & kEven) * shareOfA + ((b >> 8) & kEven) * shareOfB;
    return (even & kEven) | (odd & ~kEven);
}

// The pixel between pixels. A position on a pixel comes out a little darker than that pixel, as the mix divides by 256.
class BilinearSampler {
public:
    explicit BilinearSampler(const YSysBitmap& source) : source_(source) {}

    void SetRow(double y) {
        const auto [row, share] = Split(y, source_.height);
        upper_ = source_.Row(row);
        lower_ = source_.height > 1 ? source_.Row(row + 1) : upper_;
        shareOfLower_ = share;
    }
    YColor Get(double x) const {
        const auto [column, share] = Split(x, source_.width);
        const int next = std::min(column + 1, source_.width - 1);
        const auto pixel = [](YColor color) { return std::bit_cast<uint32_t>(color); };
        const uint32_t upper =
            source_.width > 1 ? Mix(pixel(upper_[column]), pixel(upper_[next]), share) : pixel(upper_[column]);
        const uint32_t lower = Mix(pixel(lower_[column]), pixel(lower_[next]), share);
        return std::bit_cast<YColor>(Mix(upper, lower, shareOfLower_));
    }

private:
    struct Place {
        int pixel;
        uint32_t shareOfNext;
    };
    static Place Split(double position, int size) {
        const int pixel = std::clamp(int(position), 0, std::max(size - 2, 0));
        return {pixel, uint32_t(std::clamp(int(float(position - pixel) * 255.0), 0, 255))};
    }

    const YSysBitmap& source_;
    const YColor* upper_ = nullptr;
    const YColor* lower_ = nullptr;
    uint32_t shareOfLower_ = 0;
};

// Premultiplied pixels for a system picture: positions on a pixel give exactly that pixel.
class ExactSampler {
public:
    explicit ExactSampler(const YSysBitmap& source) : source_(source) {}

    void SetRow(double y) {
        const int row = std::min(int(y), source_.height - 1);
        upper_ = source_.Row(row);
        lower_ = source_.Row(std::min(row + 1, source_.height - 1));
        shareOfLower_ = Share(y);
    }
    YColor Get(double x) const {
        const int column = std::min(int(x), source_.width - 1), next = std::min(column + 1, source_.width - 1);
        const int share = Share(x);
        const auto mix = [&](uint8_t YColor::*channel) {
            const int upper = upper_[column].*channel * (256 - share) + upper_[next].*channel * share;
            const int lower = lower_[column].*channel * (256 - share) + lower_[next].*channel * share;
            return (upper * (256 - shareOfLower_) + lower * shareOfLower_ + 0x8000) >> 16;
        };
        return {mix(&YColor::red), mix(&YColor::green), mix(&YColor::blue), mix(&YColor::alpha)};
    }

private:
    static int Share(double position) { return int((position - int(position)) * 256); }

    const YSysBitmap& source_;
    const YColor* upper_ = nullptr;
    const YColor* lower_ = nullptr;
    int shareOfLower_ = 0;
};

template <class Sampler, class Columns, class Rows, class Combine>
void Stretch(const YRaster& target, Sampler sampler, const Columns& columns, const Rows& rows, Combine combine) {
    for (int y = rows.first; y <= rows.last; y++) {
        sampler.SetRow(rows.Position(y));
        YColor* row = target.Row(y);
        for (int x = columns.first; x <= columns.last; x++)
            combine(row[x], sampler.Get(columns.Position(x)));
    }
}

template <class Columns, class Rows>
void StretchAlong(const YRaster& target, const YBitmap& source, const Columns& columns, const Rows& rows,
                  uint8_t opacity, YColorOp op) {
    if (!columns || !rows)
        return;
    if (target.isSystem && op == YColorOp::Alphablend) {
        Stretch(target, ExactSampler(source.GetPremultiplied()), *columns, *rows,
                [=](YColor& below, YColor pixel) { YBlendPremultiplied(below, pixel, opacity); });
        return;
    }
    YWithColorOp(op, [&]<YColorOp kOp>() {
        Stretch(target, BilinearSampler(source.GetDrawable()), *columns, *rows,
                [pixelOp = YSourcePixelOp<kOp>{opacity}](YColor& below, YColor pixel) { pixelOp.Apply(below, pixel); });
    });
}

// Calls copy(pixels of the source, combine); combine(below, pixels, count) does a piece of a row.
template <class Copy>
void CombineRows(const YRaster& target, const YBitmap& source, uint8_t opacity, YColorOp op, Copy copy) {
    if (target.isSystem && op == YColorOp::Alphablend) {
        copy(source.GetPremultiplied(), [=](YColor* below, const YColor* pixels, int count) {
            YBlendPremultipliedRow(below, pixels, count, opacity);
        });
        return;
    }
    YWithColorOp(op, [&]<YColorOp kOp>() {
        copy(source.GetDrawable(), [=](YColor* below, const YColor* pixels, int count) {
            if constexpr (kOp == YColorOp::Alphablend) {
                YAlphablendRow(below, pixels, count, opacity);
            } else {
                for (int i = 0; i < count; i++)
                    YSourcePixelOp<kOp>{opacity}.Apply(below[i], pixels[i]);
            }
        });
    });
}

}  // namespace

void YBitmap::StretchBlt(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op) {
    const YRaster target = GetRaster();
    const YRect& clip = target.clip;
    StretchAlong(
        target, source, Scale(rect.left, rect.right, clip.left, clip.right, part.left, part.right, source.width_),
        Scale(rect.top, rect.bottom, clip.top, clip.bottom, part.top, part.bottom, source.height_), opacity, op);
}

void YBitmap::StretchBltH(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op) {
    const YRaster target = GetRaster();
    const YRect& clip = target.clip;
    StretchAlong(
        target, source, Scale(rect.left, rect.right, clip.left, clip.right, part.left, part.right, source.width_),
        Repeat(rect.top, rect.bottom, clip.top, clip.bottom, part.top, part.bottom, source.height_), opacity, op);
}

void YBitmap::StretchBltV(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op) {
    const YRaster target = GetRaster();
    const YRect& clip = target.clip;
    StretchAlong(
        target, source, Repeat(rect.left, rect.right, clip.left, clip.right, part.left, part.right, source.width_),
        Scale(rect.top, rect.bottom, clip.top, clip.bottom, part.top, part.bottom, source.height_), opacity, op);
}

void YBitmap::BitBlt(const YRect& rect, const YBitmap& source, YPoint from, uint8_t opacity, YColorOp op) {
    const YRaster target = GetRaster();
    const YRect& clip = target.clip;
    const auto columns = CutCopy(rect.left, rect.right, clip.left, clip.right, from.x, source.width_);
    const auto rows = CutCopy(rect.top, rect.bottom, clip.top, clip.bottom, from.y, source.height_);
    if (!columns || !rows)
        return;
    const int count = columns->last - columns->first + 1, rowCount = rows->last - rows->first + 1;
    const auto forEachRow = [&](const YSysBitmap& pixels, auto combine) {
        YColor* below = target.Row(rows->first) + columns->first;
        const YColor* from = pixels.Row(rows->source) + columns->source;
        if (count == target.width && count == pixels.width)  // whole rows follow each other without gaps
            return combine(below, from, count * rowCount);
        for (int i = 0; i < rowCount; i++)
            combine(below + size_t(i) * target.width, from + size_t(i) * pixels.width, count);
    };
    if (op == YColorOp::Copy)
        forEachRow(source.GetDrawable(), [](YColor* below, const YColor* pixels, int count) {
            std::memmove(below, pixels, size_t(count) * sizeof(YColor));
        });
    else
        CombineRows(target, source, opacity, op, forEachRow);
}

void YBitmap::PatBlt(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op) {
    const YRaster target = GetRaster();
    const YRect& clip = target.clip;
    const auto columns = Repeat(rect.left, rect.right, clip.left, clip.right, part.left, part.right, source.width_);
    const auto rows = Repeat(rect.top, rect.bottom, clip.top, clip.bottom, part.top, part.bottom, source.height_);
    if (!columns || !rows)
        return;
    CombineRows(target, source, opacity, op, [&](const YSysBitmap& pixels, auto combine) {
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
    const YRect& clip = target.clip;
    const auto columns = CutCopy(rect.left, rect.right, clip.left, clip.right, from.x, mask.GetWidth());
    const auto rows = CutCopy(rect.top, rect.bottom, clip.top, clip.bottom, from.y, mask.GetHeight());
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
