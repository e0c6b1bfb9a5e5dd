/*
 * Reads typed values from the attributes of a rich text element. The getters look a name up
 * through Find and use the fallback when it is missing. Lengths stay in their written kind until
 * ToPixels turns them into pixels, since a share needs the available room and the others need the
 * drawer.
 */
#include "controls/YSTMLAttributes.h"

#include <cmath>

YSTMLSize YSTMLSize::Parse(const YString& text) {
    // An empty text gives zero pixels, which IsGiven reports as not given.
    if (text.IsEmpty())
        return {};
    // Whatever doesn't start with a digit is read as the name of a metric, also a number with a
    // sign.
    if (text[0] < u'0' || text[0] > u'9')
        return {Kind::Metric, 0, YEnumParse<YStdMetric>(text)};
    // The limit is applied before narrowing, so a huge number can't wrap around.
    const auto value = static_cast<int>(std::min<int64_t>(text.ToInt64(), INT16_MAX));
    return {text.FindChar(u'%') >= 0 ? Kind::Percent : Kind::Pixels, value};
}

int YSTMLSize::ToPixels(const YDrawer& drawer, YAxis axis, int available) const {
    switch (kind) {
        case Kind::Percent:
            // Multiplied in 64 bits to avoid an overflow; 50 percent of 300 gives 150.
            return YClampCoordinate(int64_t{available} * value / 100);
        case Kind::Metric:
            return drawer.GetMetric(metric);
        default:
            return axis == YAxis::X ? drawer.ScaleX(value) : drawer.ScaleY(value);
    }
}

const YString* YSTMLAttributes::Find(std::u16string_view name) const {
    const auto found = std::ranges::find_if(attributes_, [&](const auto& a) { return YSameName(a.name, name); });
    // The first match wins when a name occurs twice. The pointer leads into the caller's
    // attributes and lasts only as long as they do.
    return found == attributes_.end() ? nullptr : &found->value;
}

int64_t YSTMLAttributes::GetInt(std::u16string_view name, int64_t fallback) const {
    const YString* text = Find(name);
    return text ? text->ToInt64() : fallback;
}

int YSTMLAttributes::GetLength(std::u16string_view name, int fallback) const {
    // The fallback is clamped too, so -5 becomes 0 wherever it comes from.
    return static_cast<int>(std::clamp<int64_t>(GetInt(name, fallback), 0, INT16_MAX));
}

uint8_t YSTMLAttributes::GetByte(std::u16string_view name, uint8_t fallback, int radix) const {
    const YString* text = Find(name);
    return text ? static_cast<uint8_t>(text->ToInt64(radix)) : fallback;
}

double YSTMLAttributes::GetDouble(std::u16string_view name, double fallback) const {
    const YString* text = Find(name);
    const double value = text ? text->ToDouble() : fallback;
    return std::isfinite(value) ? value : fallback;
}

YColor YSTMLAttributes::GetColor(std::u16string_view name, YColor fallback) const {
    const YString* text = Find(name);
    return text ? YParseHexColor(*text) : fallback;
}

YSTMLSize YSTMLAttributes::GetSize(std::u16string_view name, YSTMLSize fallback) const {
    const YString* text = Find(name);
    return text ? YSTMLSize::Parse(*text) : fallback;
}
