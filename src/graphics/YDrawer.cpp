/*
 * Passes drawing on to a parent drawer, moved by the origin of this one, and builds larger
 * drawings out of the basic calls. Drawers can be nested: the origins add up on the way. Questions
 * about looks and sizes go the same way and have plain answers where there is no parent. The
 * composed drawings below, such as AlignedBlt, DrawNinePatch and DrawPolyline, work in this
 * drawer's own coordinates and call its basic methods, so they must not add the origin themselves.
 */
#include "graphics/YDrawer.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "graphics/YStroke.h"

// A width of 0 means none of its own: the drawer then reaches to the parent's right edge. With a
// parent 800 wide and an origin at 50 that makes 750.
int YDrawer::GetWidth() const { return width_ != 0 ? width_ : parent_ ? parent_->GetWidth() - origin_.x : 0; }
int YDrawer::GetHeight() const { return height_ != 0 ? height_ : parent_ ? parent_->GetHeight() - origin_.y : 0; }

const YBitmap* YDrawer::GetIcon(YStdIcon icon) const { return parent_ ? parent_->GetIcon(icon) : nullptr; }
const YBitmap* YDrawer::GetBitmap(YStdBitmap bitmap) const { return parent_ ? parent_->GetBitmap(bitmap) : nullptr; }
YFont* YDrawer::GetFont(YStdFont font) const { return parent_ ? parent_->GetFont(font) : nullptr; }
YColor YDrawer::GetColor(YStdColor color) const { return parent_ ? parent_->GetColor(color) : YColor(); }
int YDrawer::GetMetric(YStdMetric metric) const { return parent_ ? parent_->GetMetric(metric) : 0; }
// Without a parent the answer is 255, not 0 as for the other metrics.
int YDrawer::GetStateMetric() const { return parent_ ? parent_->GetStateMetric() : 255; }
int YDrawer::ScaleX(int length) const { return parent_ ? parent_->ScaleX(length) : length; }
int YDrawer::ScaleY(int length) const { return parent_ ? parent_->ScaleY(length) : length; }
YDrawState YDrawer::GetState() const { return parent_ ? parent_->GetState() : YDrawState(); }
void YDrawer::SetState(YDrawState state) {
    if (parent_)
        parent_->SetState(state);
}

// From here on parent_ is used without a test, so a drawer that has none must not get into these
// versions. Reading the clip takes the origin off and setting it adds the origin: with the origin
// at 10, a left edge of 30 in the parent is 20 here.
YRect YDrawer::GetClipRect() const { return parent_->GetClipRect().MovedBy(YPoint() - origin_); }
void YDrawer::SetClipRect(const YRect& rect) { parent_->SetClipRect(rect.MovedBy(origin_)); }

// Only the place on the surface moves; part counts in the pixels of the source and stays as it is.
// The same holds for the calls that follow.
void YDrawer::PatBlt(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op) {
    parent_->PatBlt(rect.MovedBy(origin_), source, part, opacity, op);
}
void YDrawer::BitBlt(const YRect& rect, const YBitmap& source, YPoint from, uint8_t opacity, YColorOp op) {
    parent_->BitBlt(rect.MovedBy(origin_), source, from, opacity, op);
}
void YDrawer::StretchBlt(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op) {
    parent_->StretchBlt(rect.MovedBy(origin_), source, part, opacity, op);
}
void YDrawer::StretchBltH(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op) {
    parent_->StretchBltH(rect.MovedBy(origin_), source, part, opacity, op);
}
void YDrawer::StretchBltV(const YRect& rect, const YBitmap& source, const YRect& part, uint8_t opacity, YColorOp op) {
    parent_->StretchBltV(rect.MovedBy(origin_), source, part, opacity, op);
}
void YDrawer::AlphaMaskBlt(const YRect& rect, const YAlphaMask& mask, YPoint from, YColor color, YColorOp op) {
    parent_->AlphaMaskBlt(rect.MovedBy(origin_), mask, from, color, op);
}
void YDrawer::AlignedTextOut(YFont* font, const YRect& rect, std::u16string_view text, YTextFlags flags, YColor color,
                             YColorOp) {
    // Whatever op the caller names, text is passed on with Alphablend.
    parent_->AlignedTextOut(font, rect.MovedBy(origin_), text, flags, color, YColorOp::Alphablend);
}

// The pen is kept by the parent, not here. Drawers with the same parent therefore share it, and a
// MoveTo should come right before its LineTo calls.
void YDrawer::MoveTo(YPoint point) { parent_->MoveTo(point + origin_); }
void YDrawer::LineTo(YPoint point, YColor color, YColorOp op) { parent_->LineTo(point + origin_, color, op); }
void YDrawer::MoveToF(YPointF point) { parent_->MoveToF({point.x + origin_.x, point.y + origin_.y}); }
void YDrawer::LineToF(YPointF point, YColor color, YColorOp op) {
    parent_->LineToF({point.x + origin_.x, point.y + origin_.y}, color, op);
}

static std::vector<YPoint> Move(std::span<const YPoint> points, YPoint distance) {
    // The caller's points are read-only, so a moved copy is made. It lives until the end of the
    // parent's call that it is passed to.
    std::vector<YPoint> moved(points.begin(), points.end());
    for (YPoint& point : moved)
        point = point + distance;
    return moved;
}
void YDrawer::PolyLine(std::span<const YPoint> points, YColor color, YColorOp op) {
    parent_->PolyLine(Move(points, origin_), color, op);
}
void YDrawer::FillPolygon(std::span<const YPoint> points, YColor color, YColorOp op) {
    parent_->FillPolygon(Move(points, origin_), color, op);
}

void YDrawer::Rectangle(const YRect& rect, YColor color, YColorOp op) {
    parent_->Rectangle(rect.MovedBy(origin_), color, op);
}
void YDrawer::FillRectangle(const YRect& rect, YColor color, YColorOp op) {
    parent_->FillRectangle(rect.MovedBy(origin_), color, op);
}
void YDrawer::FillRectangleGradient(const YRect& rect, YColor first, YColor second, YGradient direction, YColorOp op) {
    parent_->FillRectangleGradient(rect.MovedBy(origin_), first, second, direction, op);
}
void YDrawer::RoundRectangle(const YRect& rect, int radius, YColor color, YColorOp op) {
    parent_->RoundRectangle(rect.MovedBy(origin_), radius, color, op);
}
void YDrawer::FillRoundRectangle(const YRect& rect, int radius, YColor color, YColorOp op) {
    parent_->FillRoundRectangle(rect.MovedBy(origin_), radius, color, op);
}
void YDrawer::Circle(YPoint centre, int radius, YColor color, YColorOp op) {
    parent_->Circle(centre + origin_, radius, color, op);
}
void YDrawer::FillCircle(YPoint centre, int radius, YColor color, YColorOp op) {
    parent_->FillCircle(centre + origin_, radius, color, op);
}
YColor YDrawer::GetPixel(YPoint point) const { return parent_->GetPixel(point + origin_); }
void YDrawer::SetPixel(YPoint point, YColor color) { parent_->SetPixel(point + origin_, color); }

// Puts a picture into a rectangle in its own size, or shrunk in proportion if it does not fit. It
// is enlarged only by the flags FullWidth and FullHeight, each of which sets its side without
// regard to the other.
void YDrawer::AlignedBlt(const YRect& rect, const YBitmap& source, const YRect& wantedPart, YPictureFlags flags,
                         uint8_t opacity, YColorOp op) {
    const YRect part = wantedPart.Intersect(source.GetBounds());
    // Distances between first and last pixels: one less than the sizes.
    const int64_t partWidth = int64_t{part.right} - part.left, partHeight = int64_t{part.bottom} - part.top;
    const int64_t roomX = int64_t{rect.right} - rect.left, roomY = int64_t{rect.bottom} - rect.top;
    // A part or a place that is just one pixel wide or high has the distance 0 and is not drawn.
    // This also keeps the divisors below from being zero.
    if (partWidth <= 0 || partHeight <= 0 || roomX <= 0 || roomY <= 0)
        return;
    int64_t width = partWidth, height = partHeight;
    if (roomX < partWidth || roomY < partHeight) {
        // Compares roomY / partHeight with roomX / partWidth without dividing; the smaller one
        // limits the size. For a part of 200 by 100 in a room of 100 by 80, 16000 is not below
        // 10000, so the width becomes 100 and the height 100 * 100 / 200 = 50.
        const bool tall = roomY * partWidth < roomX * partHeight;
        width = tall ? roomY * partWidth / partHeight : roomX;
        height = tall ? roomY : roomX * partHeight / partWidth;
    }
    if (flags & YPictureFlags::FullWidth)
        width = roomX;
    if (flags & YPictureFlags::FullHeight)
        height = roomY;
    // Left wins over Right when both are set, and with neither the picture is centred: a width of
    // 50 in a room of 100 starts 25 in. Top and Bottom work alike.
    const int64_t x = flags & (YPictureFlags::Left | YPictureFlags::FullWidth) ? rect.left
                      : flags & YPictureFlags::Right                           ? rect.right - width
                                                                               : rect.left + (roomX - width) / 2;
    const int64_t y = flags & (YPictureFlags::Top | YPictureFlags::FullHeight) ? rect.top
                      : flags & YPictureFlags::Bottom                          ? rect.bottom - height
                                                                               : rect.top + (roomY - height) / 2;
    const YRect place{int(x), int(y), int(x + width), int(y + height)};
    // In its own size the picture can be copied without scaling.
    if (width == partWidth && height == partHeight)
        BitBlt(place, source, part.TopLeft(), opacity, op);
    else
        StretchBlt(place, source, part, opacity, op);
}

void YDrawer::DrawBitmapPart(const YRect& rect, const YBitmap& source, const YRect& part, YBitmapFill fill,
                             uint8_t opacity, YColorOp op) {
    switch (fill) {
        case YBitmapFill::Stretch:
            return StretchBlt(rect, source, part, opacity, op);
        // The pattern names and the calls cross over: a picture that repeats in one direction is
        // stretched only in the other.
        case YBitmapFill::HPattern:
            return StretchBltV(rect, source, part, opacity, op);
        case YBitmapFill::VPattern:
            return StretchBltH(rect, source, part, opacity, op);
        case YBitmapFill::Pattern:
            return PatBlt(rect, source, part, opacity, op);
    }
    // Reached only by a value that none of the cases names, since each of them returns.
    YRaise(YErrorCode::Graphics, u"Invalid bitmap layout flags specified for processing.");
}

// Draws a picture as a frame of nine pieces: the corners keep their size, while the edges and the
// centre are fitted by the fill that the patch sets for them. Place and part are split by the same
// corner size, so their corners match.
void YDrawer::DrawNinePatch(const YRect& rect, const YBitmap& source, const YRect& part, const NinePatch& patch,
                            uint8_t opacity, YColorOp op) {
    if (rect.Width() == part.Width() && rect.Height() == part.Height())
        return BitBlt(rect, source, part.TopLeft(), opacity, op);

    // The three bands that a side falls into: corner, middle, corner.
    struct Band {
        int first;
        int last;
    };
    const auto split = [](int first, int last, int corner) -> std::array<Band, 3> {
        // A side from 0 to 99 with a corner of 10 falls into 0 to 9, 10 to 89 and 90 to 99. A side
        // from 0 to 15 gives a middle of 10 to 5, which is empty, and the corners overlap.
        const int64_t inner = int64_t{first} + corner, outer = int64_t{last} - corner;
        return {{{first, YClampCoordinate(inner - 1)},
                 {YClampCoordinate(inner), YClampCoordinate(outer)},
                 {YClampCoordinate(outer + 1), last}}};
    };
    const int cornerX = std::max(patch.corner.x, 0), cornerY = std::max(patch.corner.y, 0);
    const auto columns = split(rect.left, rect.right, cornerX), partColumns = split(part.left, part.right, cornerX);
    const auto rows = split(rect.top, rect.bottom, cornerY), partRows = split(part.top, part.bottom, cornerY);
    const auto draw = [&](int column, int row, YBitmapFill fill) {
        const YRect place{columns[column].first, rows[row].first, columns[column].last, rows[row].last};
        const YRect piece{partColumns[column].first, partRows[row].first, partColumns[column].last, partRows[row].last};
        // Corners are copied unscaled, so the fill passed for them has no effect. The other pieces
        // are left out when their place or their source is empty.
        if (column != 1 && row != 1)
            BitBlt(place, source, piece.TopLeft(), opacity, op);
        else if (!place.IsEmpty() && !piece.IsEmpty())
            DrawBitmapPart(place, source, piece, fill, opacity, op);
    };
    draw(1, 0, patch.topAndBottom);
    draw(1, 2, patch.topAndBottom);
    for (int column : {0, 2})
        for (int row : {0, 2})
            draw(column, row, {});
    draw(0, 1, patch.leftAndRight);
    draw(2, 1, patch.leftAndRight);
    draw(1, 1, patch.centre);
}

// The rows that a line of this width reaches, over the whole width. What is no number has no row.
static YRect GetStrokeRect(std::span<const YPointF> points, double width) {
    constexpr double kFarthest = 1e9;
    // Starting the wrong way round leaves the top below the bottom when no point counts, and so an
    // empty area. The comparison below also fails for NaN, which drops such points.
    double top = kFarthest, bottom = -kFarthest;
    for (const YPointF& point : points)
        if (std::abs(point.y) < kFarthest) {
            top = std::min(top, point.y);
            bottom = std::max(bottom, point.y);
        }
    // Half the width on either side and one more row for the smoothed edge: points from 10 to 20
    // with width 4 reach from 7 to 23.
    const double reach = width / 2 + 1;
    // The columns are left open and cut by the clip later. Halving the limits lets right - left
    // still fit an int.
    return {INT32_MIN / 2, static_cast<int>(std::floor(top - reach)), INT32_MAX / 2,
            static_cast<int>(std::ceil(bottom + reach))};
}

void YDrawer::DrawPolyline(std::span<const YPointF> points, YColor color, YColorOp op, double width) {
    constexpr int kFine = 100;
    // Scaling 100 rather than 1 keeps hundredths of a factor that comes back as a whole number: if
    // 100 becomes 150, a width of 1 becomes 1.5. The smaller of the two directions counts.
    width *= std::min(ScaleX(kFine), ScaleY(kFine)) / double{kFine};
    if (points.size() < 2)
        return;
    // Tested after scaling, so a line of width 1 takes this way only where the scale leaves it at
    // exactly 1.
    if (width == 1) {
        MoveToF(points.front());
        for (YPointF point : points.subspan(1))
            LineToF(point, color, op);
        return;
    }
    const YRect area = GetStrokeRect(points, width).Intersect(GetClipRect());  // a mask costs by its size
    // The mask is made for this very area, so it is laid down from its own first pixel on.
    AlphaMaskBlt(area, YStrokePolyline(points, width, area), {}, color, op);
}

void YDrawer::DrawFrame(const YRect& rect, int radius, YColor color, YColorOp op) {
    RepeatLine([&](int inset) {
        const YRect line{rect.left + inset, rect.top + inset, rect.right - inset, rect.bottom - inset};
        // The radius shrinks with the inset so that the nested curves keep the same centres.
        if (radius > 0)
            RoundRectangle(line, radius - inset, color, op);
        else
            Rectangle(line, color, op);
    });
}

void YDrawer::FillRectangleGradientMirrored(const YRect& rect, YColor first, YColor second, YGradient direction,
                                            YColorOp op) {
    // Rows 0 to 9 split into 0 to 4 and 5 to 9; of 0 to 10 the near half gets the middle row, 5.
    // The halves must not share a row, or it would be blended twice.
    YRect near = rect, far = rect;
    if (direction == YGradient::Vertical) {
        near.bottom = static_cast<int>((int64_t{rect.top} + rect.bottom) / 2);
        far.top = YClampCoordinate(int64_t{near.bottom} + 1);
    } else {
        near.right = static_cast<int>((int64_t{rect.left} + rect.right) / 2);
        far.left = YClampCoordinate(int64_t{near.right} + 1);
    }
    FillRectangleGradient(near, first, second, direction, op);
    // The colours are swapped, so the second one meets itself in the middle and the first lies at
    // both outer edges.
    FillRectangleGradient(far, second, first, direction, op);
}

void YDrawer::DrawSelectionRect(YPoint corner, YPoint oppositeCorner, YStdColor color) {
    constexpr int kFillOpacity = 50;
    // The corners may come in either order, as when a selection is dragged up or to the left.
    const auto [left, right] = std::minmax(corner.x, oppositeCorner.x);
    const auto [top, bottom] = std::minmax(corner.y, oppositeCorner.y);
    const YRect rect{left, top, right, bottom};
    const YColor line = GetColor(color);
    // An opaque colour fills with alpha 256 * 50 >> 8 = 50, a more transparent one with less. The
    // frame comes afterwards, at full alpha whatever the colour had, so that it lies on top of the
    // fill.
    FillRectangle(rect, line.Faded(kFillOpacity));
    DrawFrame(rect, 0, line.WithAlpha(255));
}
