/*
 * Turns the XML elements of a style definition into image sets that are ready to paint. Values go
 * down in three steps, from the element to its states and from a state to its pictures. Each step
 * works on its own copy, in which an element's attributes replace what was handed down. Pictures
 * come from the package in the drawn size that suits the user's factors, are resized, and then
 * take on the main colours. The reader holds references to the package and the settings, so both
 * must outlive it.
 */
#include "style/YStyleReader.h"

#include <cmath>

namespace {

constexpr int kLargestLength = 10000;  // of a definition, before scaling

// The length is clamped before it is multiplied, so that a huge number in a definition can't
// overflow the int. The cast cuts towards zero: 5 at a factor of 1.5 gives 7, and -5 gives -7.
int Scale(int64_t length, double factor) {
    return static_cast<int>(static_cast<double>(std::clamp<int64_t>(length, -kLargestLength, kLargestLength)) * factor);
}

// The plain id stands for 100 percent: "ok" stays "ok" at 100 and becomes "ok@150" at 150.
YString GetSizedId(std::u16string_view id, int percent) {
    return percent == 100 ? YString(id) : YFormat(u"{0}@{1}", id, percent);
}

// An empty attribute counts as a missing one, here and in ReadColor.
template <YNamedEnum E>
E ReadName(const YXMLItem& element, std::u16string_view name, E inherited) {
    const YString text = element.GetAttribute(name);
    return text.IsEmpty() ? inherited : YEnumParse<E>(text);
}

}  // namespace

int YStyleReader::ScaleX(int64_t length) const { return Scale(length, settings_.scaleX); }
int YStyleReader::ScaleY(int64_t length) const { return Scale(length, settings_.scaleY); }
// The smaller factor decides: at 1.5 by 2 a radius of 4 becomes 6, not 8.
int YStyleReader::ScaleBoth(int64_t length) const {
    return Scale(length, std::min(settings_.scaleX, settings_.scaleY));
}
// The fallback is returned as it is, so it must be scaled already. This lets ReadInherited pass a
// scaled value down again and again without it growing.
int YStyleReader::ReadX(const YXMLItem& element, std::u16string_view name, int fallback) const {
    return element.HasAttribute(name) ? ScaleX(element.GetAttributeInt(name)) : fallback;
}
int YStyleReader::ReadY(const YXMLItem& element, std::u16string_view name, int fallback) const {
    return element.HasAttribute(name) ? ScaleY(element.GetAttributeInt(name)) : fallback;
}

YColor YStyleReader::ReadColor(const YXMLItem& element, std::u16string_view name, YColor fallback) {
    const YString text = element.GetAttribute(name);
    return text.IsEmpty() ? fallback : YParseHexColor(text);
}

// Clamped before the cast to a byte, which would otherwise turn 300 into 44.
uint8_t YStyleReader::ReadOpacity(const YXMLItem& element, std::u16string_view name, int fallback) {
    return static_cast<uint8_t>(std::clamp<int64_t>(element.GetAttributeInt(name, fallback), 0, 255));
}

// A package may hold a picture in further sizes, drawn for them: "ok@150" is "ok" one and a half times as large. The
// one for the present size is taken, else the smallest that need not grow, else the largest. 0: there is none.
int YStyleReader::FindPercent(std::u16string_view id) const {
    // Must stay in ascending order for the binary search. A picture in a size that isn't listed
    // here is not found.
    static constexpr int kPercents[] = {80, 90, 100, 110, 120, 125, 130, 140, 150, 160, 170, 175, 180, 190, 200};
    // Rounded to a whole percent, so that a factor of 1.1 finds the entry 110 in spite of
    // floating-point error.
    const int wanted = static_cast<int>(std::lround(std::max(settings_.scaleX, settings_.scaleY) * 100));
    const auto exists = [&](int percent) { return package_.HasResource(GetSizedId(id, percent)); };
    // For 135 this points at 140, and the search goes up from there to 200. Above 200 it is the
    // end of the table, and the search below decides.
    const int* larger = std::ranges::lower_bound(kPercents, wanted);
    const int* found = std::find_if(larger, std::end(kPercents), exists);
    if (found != std::end(kPercents))
        return *found;
    // The reversed iterator starts at the entry before `larger`, so for 135 it tries 130, then
    // 125, down to 80, and no size is tried twice.
    const auto smaller = std::find_if(std::reverse_iterator(larger), std::rend(kPercents), exists);
    return smaller != std::rend(kPercents) ? *smaller : 0;
}

// A picture that the package lacks is transparent.
YBitmap YStyleReader::Load(std::u16string_view id, int found, double scaleX, double scaleY) const {
    YBitmap bitmap;
    // Returns before the division by `found` below, and one pixel still gives callers a bitmap
    // with a valid size.
    if (found == 0) {
        bitmap.Create(1, 1);
        return bitmap;
    }
    YMemoryStream file = package_.GetResource(GetSizedId(id, found)).GetMemoryStream();
    bitmap.LoadTGA(file);
    // The file is drawn for `found` percent, which is divided out again: 30 pixels of "ok@150" at
    // a factor of 2 become 30 * 2 * 100 / 150 = 40. At least one pixel remains at small factors.
    const auto resized = [&](int length, double scale) {
        constexpr double kSlack = 1e-6;  // so that 1.1 times 10 is 11
        return std::max(1, static_cast<int>(length * scale * 100 / found + kSlack));
    };
    bitmap.Resize(resized(bitmap.GetWidth(), scaleX), resized(bitmap.GetHeight(), scaleY));
    return bitmap;
}

YBitmap YStyleReader::LoadIcon(std::u16string_view id) const {
    constexpr double kGrowsFrom = 1.5;
    const auto [smaller, larger] = std::minmax(settings_.scaleX, settings_.scaleY);
    const int found = FindPercent(id);
    // With "ok" alone, 32 pixels wide, a factor of 1.25 in both directions leaves 32, and 1.5
    // gives 48. One direction below 1 or from 1.5 on is enough to scale both, each by its own
    // factor.
    const bool isScaled = found > 100 || smaller < 1 || larger >= kGrowsFrom;
    return Load(id, found, isScaled ? settings_.scaleX : 1, isScaled ? settings_.scaleY : 1);
}

std::shared_ptr<const YBitmap> YStyleReader::LoadPicture(std::u16string_view id) const {
    return std::make_shared<const YBitmap>(Load(id));
}

// What an element hands down to its states, and a state to its pictures.
struct YStyleReader::Inherited {
    YStyleImageLayer layer;
    YStyleImageState state;
    // Entry i belongs to the main colour i of the settings.
    std::array<int, 4> tints{};  // strengths of the main colours, 0..255
    bool tintsSaturation = true;
};

// The present value of each field is the fallback for its attribute, so a second call with a child
// element changes what the child names and keeps the rest. At a factor of 2 a minw of 10 is stored
// as 20, and a child without minw keeps 20.
void YStyleReader::ReadInherited(const YXMLItem& element, Inherited& values) const {
    YStyleImageLayer& layer = values.layer;
    layer.least = {ReadX(element, u"minw", layer.least.width), ReadY(element, u"minh", layer.least.height)};
    layer.patch.corner = {ReadX(element, u"hcorner", layer.patch.corner.x),
                          ReadY(element, u"vcorner", layer.patch.corner.y)};
    layer.patch.topAndBottom = ReadName(element, u"hfill", layer.patch.topAndBottom);
    layer.patch.leftAndRight = ReadName(element, u"vfill", layer.patch.leftAndRight);
    layer.patch.centre = ReadName(element, u"fill", layer.patch.centre);
    for (size_t i = 0; i < values.tints.size(); i++)
        values.tints[i] = ReadOpacity(element, YFormat(u"changecolortomain{0}", i), values.tints[i]);
    values.tintsSaturation = element.GetAttributeInt(u"colorizewithsaturation", values.tintsSaturation) != 0;

    YStyleImageState& state = values.state;
    state.size = {ReadX(element, u"width", state.size.width), ReadY(element, u"height", state.size.height)};
    state.minimalSizeByCorners = element.GetAttributeInt(u"minimalsizebycorners", state.minimalSizeByCorners) != 0;
    if (element.HasAttribute(u"cornersize"))
        state.cornerRadius = ScaleBoth(element.GetAttributeInt(u"cornersize"));
    state.op = ReadName(element, u"op", state.op);
    state.opacity = ReadOpacity(element, u"alpha", state.opacity);
    // Colours are handed down untinted. ReadState tints them once, when the strengths for the
    // state are known.
    state.fill = ReadColor(element, u"color", state.fill);
    state.outline = ReadColor(element, u"rectanglecolor", state.outline);
    state.inset = {ReadX(element, u"rectangleborderx", state.inset.width),
                   ReadY(element, u"rectanglebordery", state.inset.height)};
    constexpr int kUsualGradient = 16;  // of every element that doesn't say otherwise: it is not handed down
    state.gradient = ReadOpacity(element, u"Gradient", kUsualGradient);
}

YStyleImageSet YStyleReader::ReadImageSet(const YXMLItem& element) const {
    Inherited values;
    ReadInherited(element, values);
    // Called for its check alone: the plainest state must be there, as the others can do without a
    // picture of their own.
    element.GetRequiredSubItem(u"normal");

    YStyleImageSet set;
    // The entries refer to the members of `set`, so the loop fills it directly. Both clicked
    // states without highlight share one opacity attribute.
    const struct {
        std::u16string_view name, opacity;
        YStyleImageSet::State& state;
    } states[] = {{u"normal", u"normalalpha", set.normal},
                  {u"focused", u"Focusedalpha", set.focused},
                  {u"hl", u"HLalpha", set.highlighted},
                  {u"focusedhl", u"FocusedHLalpha", set.focusedHighlighted},
                  {u"clicked", u"Clickedalpha", set.clicked},
                  {u"clickedhl", u"ClickedHLalpha", set.clickedHighlighted},
                  {u"focusedclicked", u"Clickedalpha", set.focusedClicked},
                  {u"disabled", u"Disabledalpha", set.disabled}};
    for (const auto& [name, opacity, state] : states) {
        if (const YXMLItem* item = element.FindSubItem(name))
            state.image = ReadState(*item, values);
        // This opacity stands at the element itself and not at the state's item, so it is read
        // even when the state has no item.
        state.opacity = ReadOpacity(element, opacity);
    }
    set.border = {ReadX(element, u"borderx"), ReadY(element, u"bordery")};
    set.contentOffset = {ReadX(element, u"contentoffsetx"), ReadY(element, u"contentoffsety")};
    return set;
}

// `values` is a copy, so what one state sets doesn't reach the next. The pictures get the values
// as they are before the state's own colours are tinted.
YStyleImageState YStyleReader::ReadState(const YXMLItem& element, Inherited values) const {
    ReadInherited(element, values);
    YStyleImageState state = values.state;
    // The pictures stay in the order of the definition, which matters because the first one that
    // fits is painted.
    for (const auto& item : element.GetSubItems())
        if (YSameName(item->GetName(), u"image"))
            state.layers.push_back(ReadLayer(*item, values));
    // The first picture's size, already scaled by Load, replaces the width and height attributes,
    // which thus count for a state without pictures.
    if (!state.layers.empty())
        state.size = {state.layers.front().bitmap->GetWidth(), state.layers.front().bitmap->GetHeight()};
    state.fill = Tint(state.fill, values);
    state.outline = Tint(state.outline, values);
    return state;
}

YStyleImageLayer YStyleReader::ReadLayer(const YXMLItem& element, Inherited values) const {
    // From here on the layer and the tints are used. An attribute of the state, such as "color",
    // has no effect at a picture.
    ReadInherited(element, values);
    YStyleImageLayer layer = values.layer;
    const YPoint corner = layer.patch.corner;
    // Room for both corners and at least one pixel between them: a scaled corner of 6 needs 13.
    layer.least = layer.least.Raised({2 * corner.x + 1, 2 * corner.y + 1});

    YBitmap bitmap = Load(element.GetRequiredAttribute(u"id"));
    const double contrast = element.GetAttributeDouble(u"changecontrast", 1);
    const double brightness = element.GetAttributeDouble(u"changebrightness", 0);
    // A contrast of 1 becomes 255, and 0.5 becomes 127. The clamp keeps the result within 25500
    // either way.
    const auto toByteRange = [](double value) { return static_cast<int>(std::clamp(value, -100.0, 100.0) * 255); };
    if (contrast != 1 || brightness != 0)
        bitmap.AdjustContrastBrightness(toByteRange(contrast), toByteRange(brightness));
    const double saturation = std::clamp(element.GetAttributeDouble(u"changesaturation", 0), -255.0, 255.0);
    const double factor = std::clamp(element.GetAttributeDouble(u"multiplysaturation", 1), -255.0, 255.0);
    if (saturation != 0 || factor != 1)
        bitmap.AdjustSaturation(static_cast<int>(saturation), static_cast<float>(factor));
    // Comes last, so that the main colours act on the adjusted picture and aren't altered by the
    // adjustments.
    Tint(bitmap, values);
    layer.bitmap = std::make_shared<const YBitmap>(std::move(bitmap));
    return layer;
}

// The colours are applied one after the other, each to the result of the one before, so their
// order matters. A strength of 0 leaves a colour out.
void YStyleReader::Tint(YBitmap& bitmap, const Inherited& values) const {
    for (size_t i = 0; i < values.tints.size(); i++) {
        const YColor tint = settings_.mainColors[i].Faded(values.tints[i]);
        if (values.tints[i] > 0)
            values.tintsSaturation ? bitmap.Colorize(tint) : bitmap.TintHue(tint);
    }
}

// Sends the colour through the same steps as a picture, as a bitmap of one pixel, so that fills
// and outlines match the pictures beside them.
YColor YStyleReader::Tint(YColor color, const Inherited& values) const {
    YBitmap pixel(1, 1);
    pixel.Fill(color);
    Tint(pixel, values);
    return pixel.GetPixels().front();
}
