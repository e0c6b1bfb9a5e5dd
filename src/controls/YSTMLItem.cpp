/*
 * Looks up the pictures of a rich text, paints what lies behind its parts and stacks items below
 * one another. A container passes questions on to its items: heights add up, widths take the
 * largest. Painting walks down the stack and asks for the heights again, so it must hand out the
 * remaining room just as GetHeight does. A fill is painted before the content and answers whether
 * light and dark are swapped for it.
 */
#include "controls/YSTMLItem.h"

#include "graphics/YBitmap.h"

// The first letter fills the lowest byte: "ab" gives 0x61 | 0x62 << 8 = 0x6261. Letters after the
// fourth are ignored, and of a wider character the low byte alone counts.
uint32_t YSTMLImageTable::MakeId(std::u16string_view letters) {
    uint32_t id = 0;
    for (size_t i = 0; i < std::min<size_t>(letters.size(), 4); i++)
        id |= uint32_t{static_cast<uint8_t>(letters[i])} << (8 * i);
    return id;
}

const YBitmap* YSTMLImageTable::Find(uint32_t id, const YDrawer& drawer) const {
    const auto found = images_.find(id);
    if (found == images_.end())
        return nullptr;
    if (const auto* icon = std::get_if<YStdIcon>(&found->second))
        return drawer.GetIcon(*icon);
    if (const auto* bitmap = std::get_if<YStdBitmap>(&found->second))
        return drawer.GetBitmap(*bitmap);
    return std::get<std::shared_ptr<const YBitmap>>(found->second).get();
}

void YSTMLFill::Read(const YSTMLAttributes& attributes) {
    invert = attributes.GetFlag(u"invert", invert);
    alpha = attributes.GetByte(u"fillalpha", alpha, 16);
    color = attributes.GetColor(u"fill", color);
}

bool YSTMLFill::Paint(const YSTMLContext& context, YRect rect, bool inverted, int border, int borderAlpha) const {
    YColor text = context.drawer.GetColor(YStdColor::Text);
    if (inverted)
        text = text.Inverted();
    if (invert) {
        // The text colour becomes the ground, so the content has to swap once more. Border, alpha
        // and colour are not looked at in this case.
        YPaintSTMLGradient(context.drawer, rect, text);
        return !inverted;
    }
    // Draws frames one pixel wide and shrinks the rectangle, so the filling below covers just what
    // they leave.
    for (int i = 0; i < border && !rect.IsEmpty(); i++) {
        context.drawer.Rectangle(rect, text.Faded(borderAlpha));
        rect = {rect.left + 1, rect.top + 1, rect.right - 1, rect.bottom - 1};
    }
    if (alpha > 0) {
        YPaintSTMLGradient(context.drawer, rect, text.Faded(alpha));
        return inverted;
    }
    if (color.alpha == 0)
        return inverted;
    YColor fill = color;
    if (inverted) {
        YHSV hsv = fill.ToHSV();
        hsv.value = 255 - hsv.value;
        fill.FromHSV(hsv);
    }
    YPaintSTMLGradient(context.drawer, rect, fill);
    return false;
}

void YPaintSTMLGradient(YDrawer& drawer, const YRect& rect, YColor color) {
    const int largest = color.Largest();
    // Moves towards the far end of the range and so stays within 0 to 255: {200, 100, 0} has a
    // middle of 184 and becomes {184, 92, 0}. At 0 there is no ratio to keep and the division
    // would fail, so all components become 16.
    const int middle = largest >= 128 ? largest - 16 : largest + 16;
    const auto shade = [&](int component) { return largest > 0 ? component * middle / largest : middle; };
    drawer.FillRectangleGradientMirrored(
        rect, color, {shade(color.red), shade(color.green), shade(color.blue), color.alpha}, YGradient::Vertical);
}

int YSTMLContainer::GetHeight(const YSTMLContext& context, YSize room) const {
    int64_t used = 0;
    for (const auto& item : items_)
        if (used < room.height)
            used += item->GetHeight(context, {room.width, static_cast<int>(room.height - used)});
    return static_cast<int>(std::min<int64_t>(used, room.height));
}

YSize YSTMLContainer::Measure(const YSTMLContext& context, int width) const {
    YSize size;
    for (const auto& item : items_) {
        const YSize needed = item->Measure(context, width);
        // Added in 64 bits, as the sum may not fit an int before it is clamped.
        size = {std::max(size.width, needed.width), YClampCoordinate(int64_t{size.height} + needed.height)};
    }
    return size;
}

int YSTMLContainer::GetMinimalWidth(const YSTMLContext& context) const {
    int width = 0;
    for (const auto& item : items_)
        width = std::max(width, item->GetMinimalWidth(context));
    return width;
}

int YSTMLContainer::GetMinimalHeight(const YSTMLContext& context) const {
    int64_t height = 0;
    for (const auto& item : items_)
        height += item->GetMinimalHeight(context);
    return YClampCoordinate(height);
}

void YSTMLContainer::Paint(const YSTMLContext& context, const YRect& rect, bool inverted) const {
    const int end = std::min(rect.bottom, context.drawer.GetClipRect().bottom);
    YRect place = rect;
    for (const auto& item : items_) {
        if (place.top > end)
            return;
        // place.top is at most rect.bottom here, so the room is at least 1.
        const int height = item->GetHeight(context, {rect.Width(), rect.bottom - place.top + 1});
        place.bottom = place.top + height - 1;
        item->Paint(context, place, inverted);
        place.top += height;
    }
}

bool YSTMLContainer::IsMultiLine() const {
    return std::ranges::any_of(items_, [](const auto& item) { return item->IsMultiLine(); });
}
