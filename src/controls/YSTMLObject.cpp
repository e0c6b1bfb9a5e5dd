/*
 * Sizes, aligns and draws the objects of a rich text: pictures, lines, rectangles and value bars.
 * Paint takes the natural size from GetSize, works out a length and a start on both axes and hands
 * the place, cut to the given one, to PaintObject of the derived class. Measuring goes through
 * GetOuterSize, which knows no room and so leaves percentages out. Reading passes the current
 * values as fallbacks, so defaults can be set beforehand.
 */
#include "controls/YSTMLObject.h"

#include "graphics/YBitmap.h"

namespace {

// How long an object is along an axis when it needs so much and has so much room.
int LengthOf(const YSTMLSize& wanted, const YDrawer& drawer, YAxis axis, int needed, int room) {
    if (!wanted.IsGiven())
        return needed;
    const int length = wanted.ToPixels(drawer, axis, room);
    // A fixed length is capped at the room, a percentage is not capped here, and neither goes
    // below what is needed. With 20 needed and a room of 100, 150 pixels give 100 and 10 pixels
    // give 20.
    return std::max(needed, wanted.kind == YSTMLSize::Kind::Percent ? length : std::min(room, length));
}

// Where it begins; place counts from 0 at the start to 2 at the end.
int StartOf(int place, YSpan span, int length) {
    if (length >= span.Length() || place == 0)
        return span.first;
    // Spans include their last pixel, hence the + 1: in 0 to 99 a length of 20 at the end begins
    // at 80.
    return place == 2 ? span.last - length + 1 : (span.first + span.last - length) / 2;
}

}  // namespace

void YSTMLObject::Read(const YSTMLAttributes& attributes) {
    width = attributes.GetSize(u"width", width);
    height = attributes.GetSize(u"height", height);
    horizontal = attributes.GetEnum(u"align", horizontal);
    vertical = attributes.GetEnum(u"valign", vertical);
}

YSize YSTMLObject::GetOuterSize(const YSTMLContext& context) const {
    const auto lengthOf = [&](const YSTMLSize& given, YAxis axis) {
        // A share of an unknown room counts as nothing, so the natural size remains. A line of 100
        // percent with default spaces thus asks for 13 pixels and grows when it is painted.
        return given.kind == YSTMLSize::Kind::Percent ? 0 : given.ToPixels(context.drawer, axis, 0);
    };
    return GetSize(context).Raised({lengthOf(width, YAxis::X), lengthOf(height, YAxis::Y)});
}

void YSTMLObject::Paint(const YSTMLContext& context, const YRect& rect, bool inverted) const {
    const YSize needed = GetSize(context);
    const int w = LengthOf(width, context.drawer, YAxis::X, needed.width, rect.Width());
    const int h = LengthOf(height, context.drawer, YAxis::Y, needed.height, rect.Height());
    const YPoint corner = {StartOf(static_cast<int>(horizontal), YAlong(rect, YAxis::X), w),
                           StartOf(static_cast<int>(vertical), YAlong(rect, YAxis::Y), h)};
    // The needed size can exceed the place; the cut keeps the object off its neighbours.
    PaintObject(context, YRect::At(corner, w, h).Intersect(rect), inverted);
}

void YSTMLImage::Read(const YSTMLAttributes& attributes) {
    YSTMLObject::Read(attributes);
    // The last one counts, and the parser sorts them by name.
    if (attributes.Find(u"bitmap"))
        image_ = attributes.GetEnum(u"bitmap", YStdBitmap::Yes);
    if (attributes.Find(u"icon"))
        image_ = attributes.GetEnum(u"icon", YStdIcon::Left);
    if (const YString* id = attributes.Find(u"id"))
        image_ = YSTMLImageTable::MakeId(*id);
    // Numbers and letters share one key space: number=65 finds the same picture as id=A.
    if (attributes.Find(u"number"))
        image_ = static_cast<uint32_t>(attributes.GetInt(u"number", 0));
}

// Looked up anew for measuring and for painting, so no pointer is kept between them. Without an
// image or a table entry the result is null; the size is then empty and nothing is drawn.
const YBitmap* YSTMLImage::GetBitmap(const YSTMLContext& context) const {
    if (const auto* icon = std::get_if<YStdIcon>(&image_))
        return context.drawer.GetIcon(*icon);
    if (const auto* bitmap = std::get_if<YStdBitmap>(&image_))
        return context.drawer.GetBitmap(*bitmap);
    const auto* id = std::get_if<uint32_t>(&image_);
    return id ? context.images.Find(*id, context.drawer) : nullptr;
}

YSize YSTMLImage::GetSize(const YSTMLContext& context) const {
    const YBitmap* bitmap = GetBitmap(context);
    return bitmap ? YSize{bitmap->GetWidth(), bitmap->GetHeight()} : YSize();
}

void YSTMLImage::PaintObject(const YSTMLContext& context, const YRect& rect, bool) const {
    // The whole bitmap is stretched to the place, so a given width or height scales it.
    if (const YBitmap* bitmap = GetBitmap(context))
        context.drawer.StretchBlt(rect, *bitmap, bitmap->GetBounds(),
                                  static_cast<uint8_t>(context.drawer.GetStateMetric()));
}

void YSTMLLine::Read(const YSTMLAttributes& attributes) {
    YSTMLObject::Read(attributes);
    thickness_ = attributes.GetLength(u"size", thickness_);
    color_ = attributes.GetEnum(u"color", color_);
    alpha_ = attributes.GetByte(u"alpha", alpha_);
    horizontalSpace_ = attributes.GetLength(u"hspace", horizontalSpace_);
    verticalSpace_ = attributes.GetLength(u"vspace", verticalSpace_);
}

YSize YSTMLLine::GetSize(const YSTMLContext&) const {
    return {2 * horizontalSpace_ + 1, thickness_ + 2 * verticalSpace_};
}

void YSTMLLine::PaintObject(const YSTMLContext& context, const YRect& rect, bool inverted) const {
    const YColor color = context.drawer.GetColor(color_).Faded(alpha_);
    const int top = (rect.top + rect.bottom - thickness_) / 2;
    const YRect line = {rect.left + horizontalSpace_, top, rect.right - horizontalSpace_, top + thickness_ - 1};
    context.drawer.FillRectangle(line, inverted ? color.Inverted() : color);
}

void YSTMLRectangle::Read(const YSTMLAttributes& attributes) {
    YSTMLObject::Read(attributes);
    color_ = attributes.GetColor(u"color", color_);
    borderColor_ = attributes.GetColor(u"bordercolor", borderColor_);
}

void YSTMLRectangle::PaintObject(const YSTMLContext& context, const YRect& rect, bool) const {
    YRect inside = rect;
    if (borderColor_.alpha > 0) {
        context.drawer.Rectangle(rect, borderColor_);
        // The filling stays inside the border, so a translucent one does not mix with it.
        inside = {rect.left + 1, rect.top + 1, rect.right - 1, rect.bottom - 1};
    }
    context.drawer.FillRectangle(inside, color_);
}

void YSTMLIndicator::Read(const YSTMLAttributes& attributes) {
    YSTMLObject::Read(attributes);
    color_ = attributes.GetColor(u"color", color_);
    borderColor_ = attributes.GetColor(u"bordercolor", borderColor_);
    value_ = attributes.GetDouble(u"value", value_);
    minimum_ = attributes.GetDouble(u"min", minimum_);
    maximum_ = attributes.GetDouble(u"max", maximum_);
    middle_ = attributes.GetDouble(u"middle", middle_);
}

void YSTMLIndicator::PaintObject(const YSTMLContext& context, const YRect& rect, bool) const {
    const auto placeOf = [&](double value) {
        // Values outside the range end up at its edges. An empty range puts everything at the left
        // edge instead of dividing by zero.
        const double share = maximum_ > minimum_ ? (value - minimum_) / (maximum_ - minimum_) : 0;
        return rect.left + static_cast<int>((rect.right - rect.left) * std::clamp(share, 0.0, 1.0));
    };
    // With a range of 0 to 100, a middle of 50 and a rectangle from 0 to 200, a value of 75 fills
    // 100 to 150, and one of 25 fills 50 to 100.
    const int middle = placeOf(middle_), end = placeOf(value_);
    if (color_.alpha > 0 && maximum_ > minimum_)
        YPaintSTMLGradient(context.drawer,
                           {std::min(middle, end), rect.top + 1, std::max(middle, end), rect.bottom - 1}, color_);
    if (borderColor_.alpha > 0) {
        context.drawer.Rectangle({rect.left + 1, rect.top + 1, rect.right - 1, rect.bottom - 1}, borderColor_);
        // Comes after the bar, which would otherwise cover this mark at the middle.
        context.drawer.FillRectangle({middle - 1, rect.top + 2, middle + 1, rect.bottom - 2}, borderColor_);
    }
}
