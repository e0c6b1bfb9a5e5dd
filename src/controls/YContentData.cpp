#include "controls/YContentData.h"

#include "controls/YSTML.h"
#include "controls/YTextMeasure.h"
#include "graphics/YAlphaMask.h"
#include "graphics/YClipGuard.h"
#include "graphics/YFont.h"
#include "io/YMLEntities.h"
#include "io/YXMLItem.h"

namespace {

template <class... Cases>
struct Overloaded : Cases... {
    using Cases::operator()...;
};

bool IsStacked(YContentData::PictureSide side) {
    return side == YContentData::PictureSide::Below || side == YContentData::PictureSide::Above;
}

// The bitmap to show, or null when the picture is a mask or missing.
const YBitmap* GetBitmapOf(const YContentData::Picture& picture, const YDrawer& drawer) {
    return std::visit(Overloaded{[](std::monostate) -> const YBitmap* { return nullptr; },
                                 [](const std::shared_ptr<const YBitmap>& bitmap) { return bitmap.get(); },
                                 [](const std::shared_ptr<const YAlphaMask>&) -> const YBitmap* { return nullptr; },
                                 [&](YStdIcon icon) { return drawer.GetIcon(icon); },
                                 [&](YStdBitmap bitmap) { return drawer.GetBitmap(bitmap); },
                                 [](const std::function<const YBitmap*()>& provider) { return provider(); }},
                      picture);
}

const YAlphaMask* GetMaskOf(const YContentData::Picture& picture) {
    const auto* mask = std::get_if<std::shared_ptr<const YAlphaMask>>(&picture);
    return mask ? mask->get() : nullptr;
}

}  // namespace

// What all measures begin with.
struct YContentData::Measures {
    YFont* font;
    YString text;
    YSize border;
    YSize picture;
    int space;
    bool hasPicture;
    bool isStacked;

    Measures(const YContentData& content, const YDrawer& drawer)
        : font(drawer.GetFont(content.font.value_or(static_cast<YStdFont>(-1)))),
          text(content.hasText_ ? content.GetText() : YString()),
          border{content.borderX.value_or(drawer.GetMetric(YStdMetric::ContentXBorder)),
                 content.borderY.value_or(drawer.GetMetric(YStdMetric::ContentYBorder))},
          hasPicture(!std::holds_alternative<std::monostate>(content.picture)),
          isStacked(IsStacked(content.pictureSide)) {
        space = std::max(content.space,
                         drawer.GetMetric(isStacked ? YStdMetric::ContentYSpace : YStdMetric::ContentXSpace));
        const YBaseBitmap* shown = GetMaskOf(content.picture);
        if (!shown)
            shown = GetBitmapOf(content.picture, drawer);
        if (shown)
            picture = {shown->GetWidth(), shown->GetHeight()};
    }

    YSize WithPicture(YSize textSize) const {
        if (!hasPicture)
            return textSize;
        if (isStacked)
            return {std::max(picture.width, textSize.width), picture.height + space + textSize.height};
        return {picture.width + space + textSize.width, std::max(picture.height, textSize.height)};
    }
    YSize WithBorder(YSize size) const { return size + 2 * border; }
};

void YContentData::SetText(YString text) {
    text_ = std::move(text);
    provider_ = nullptr;
    hasText_ = true;
}

void YContentData::SetTextProvider(std::function<YString()> provider) {
    provider_ = std::move(provider);
    hasText_ = true;
}

void YContentData::SetDrawer(std::unique_ptr<YContentDrawer> drawer) {
    Reset();
    drawer_ = std::move(drawer);
}

void YContentData::Reset() {
    YContentData fresh;
    fresh.ownTextColor = ownTextColor;
    fresh.borderX = borderX;
    fresh.borderY = borderY;
    fresh.alignment = alignment;
    *this = std::move(fresh);
}

bool YContentData::IsEmpty() const {
    return !drawer_ && std::holds_alternative<std::monostate>(picture) && (!hasText_ || GetText().IsEmpty());
}

bool YContentData::IsMultiLine() const {
    return drawer_ ? drawer_->IsMultiLine() : hasText_ && !(textFlags & YTextFlags::SingleLine);
}

YSize YContentData::GetNaturalSize(YDrawer& drawer) const {
    const Measures measures(*this, drawer);
    YSize size = measures.picture;
    if (drawer_) {
        size = drawer_->GetNaturalSize(*this, drawer);
    } else if (hasText_) {
        YSize textSize = YTextSize(measures.font, measures.text);
        if (measures.text.IsEmpty() && measures.font)
            textSize.height = measures.font->GetLineHeight();
        size = measures.WithPicture(textSize);
    }
    return {size.width > 0 ? size.width + 2 * measures.border.width : 0, size.height + 2 * measures.border.height};
}

int YContentData::GetNaturalHeight(YDrawer& drawer) const {
    const Measures measures(*this, drawer);
    int height = measures.picture.height;
    if (drawer_)
        height = drawer_->GetNaturalHeight(*this, drawer);
    else if (!measures.text.IsEmpty())
        height = measures.WithPicture(YTextSize(measures.font, measures.text)).height;
    return height + 2 * measures.border.height;
}

int YContentData::GetMinimalWidth(YDrawer& drawer) const {
    const Measures measures(*this, drawer);
    int width = measures.picture.width;
    if (drawer_)
        width = drawer_->GetMinimalWidth(*this, drawer);
    else if (!measures.text.IsEmpty())
        width = measures.WithPicture({YTextMinimalWidth(measures.font, measures.text, textFlags), 0}).width;
    return width + 2 * measures.border.width;
}

int YContentData::GetWidthForHeight(YDrawer& drawer, int height) const {
    const Measures measures(*this, drawer);
    int inner = height - 2 * measures.border.height;
    int width = measures.picture.width;
    if (drawer_) {
        width = drawer_->GetWidthForHeight(*this, drawer, inner);
    } else if (!measures.text.IsEmpty()) {
        if (measures.hasPicture && measures.isStacked)
            inner -= measures.picture.height + measures.space;
        width = measures.WithPicture({YTextWidthForHeight(measures.font, measures.text, inner, textFlags), 0}).width;
    }
    return width + 2 * measures.border.width;
}

YSize YContentData::GetSizeForWidth(YDrawer& drawer, int width) const {
    const Measures measures(*this, drawer);
    int inner = width - 2 * measures.border.width;
    YSize size = measures.picture;
    if (drawer_) {
        size = drawer_->GetSizeForWidth(*this, drawer, inner);
    } else if (!measures.text.IsEmpty()) {
        if (measures.hasPicture && !measures.isStacked)
            inner -= measures.picture.width + measures.space;
        size = measures.WithPicture(YTextSize(measures.font, measures.text, inner, textFlags));
    }
    return measures.WithBorder(size);
}

void YContentData::Paint(YDrawer& drawer, const YRect& rect) const {
    const Measures measures(*this, drawer);
    YRect place = rect;
    int borderY = measures.border.height;
    if (alignment != YAlignment{YAlign::Start, YAlign::Start}) {
        const int height = GetSizeForWidth(drawer, rect.Width()).height;
        borderY = std::clamp(borderY - (height - rect.Height()) / 2, 0, borderY);  // gives way where it is tight
        const YSize size = YSize{GetWidthForHeight(drawer, height), height}.Limited(YSizeOf(rect));
        place = YAlignRect(alignment, rect, size);
    }
    place = {place.left + measures.border.width, place.top + borderY, place.right - measures.border.width,
             place.bottom - borderY};

    const YClipGuard clip(drawer, rect);
    if (drawer_)
        return drawer_->Paint(*this, drawer, place);
    YRect textPlace = place, picturePlace = place;
    if (hasText_ && measures.hasPicture) {
        const YSize picture = measures.picture;
        switch (pictureSide) {
            case PictureSide::Right:
                textPlace.right -= measures.space + picture.width;
                picturePlace.left = place.right - picture.width + 1;
                break;
            case PictureSide::Left:
                textPlace.left += measures.space + picture.width;
                picturePlace.right = place.left + picture.width - 1;
                break;
            case PictureSide::Below:
                textPlace.bottom -= measures.space + picture.height;
                picturePlace.top = place.bottom - picture.height + 1;
                break;
            case PictureSide::Above:
                textPlace.top += measures.space + picture.height;
                picturePlace.bottom = place.top + picture.height - 1;
                break;
        }
    }
    if (!measures.text.IsEmpty()) {
        const YColor color = ownTextColor ? *ownTextColor : drawer.GetColor(textColor);
        drawer.AlignedTextOut(measures.font, textPlace, measures.text, textFlags, color.Faded(textOpacity));
    }
    if (measures.hasPicture)
        PaintPicture(drawer, picturePlace);
}

void YContentData::PaintPicture(YDrawer& drawer, const YRect& place) const {
    const uint8_t opacity = pictureOpacity * (drawer.GetStateMetric() + 1) >> 8;
    if (const YAlphaMask* mask = GetMaskOf(picture)) {
        YBitmap tinted;
        mask->ToTintedBitmap(tinted, drawer.GetColor(maskColor).Faded(opacity));
        drawer.AlignedBlt(place, tinted, tinted.GetBounds(), pictureFlags);
    } else if (const YBitmap* bitmap = GetBitmapOf(picture, drawer)) {
        drawer.AlignedBlt(place, *bitmap, bitmap->GetBounds(), pictureFlags, opacity);
    }
}

void YContentData::LoadFromXml(const YXMLItem& item) {
    if (const YString* markup = item.FindAttribute(u"stml")) {
        SetDrawer(std::make_unique<YSTML>(*markup, textFlags & YTextFlags::SingleLine));
    } else {
        if (const YString* text = item.FindAttribute(u"text"))
            SetText(*text);
        if (const YString* icon = item.FindAttribute(u"icon"))
            picture = YEnumParse<YStdIcon>(*icon);
        else if (const YString* bitmap = item.FindAttribute(u"bitmap"))
            picture = YEnumParse<YStdBitmap>(*bitmap);
    }
    if (const YString* name = item.FindAttribute(u"font"))
        font = YEnumParse<YStdFont>(*name);
    if (const YString* name = item.FindAttribute(u"alignment"))
        alignment = YParseAlignment(*name);
    if (item.HasAttribute(u"borderx"))
        borderX = static_cast<int>(item.GetAttributeInt(u"borderx"));
    if (item.HasAttribute(u"bordery"))
        borderY = static_cast<int>(item.GetAttributeInt(u"bordery"));
    space = static_cast<int>(item.GetAttributeInt(u"spacebetweentextandbitmap", space));
}

YContentDataRef::YContentDataRef() : YContentDataRef(YContentData()) {}
YContentDataRef::YContentDataRef(YContentData content) : data_(std::make_shared<YContentData>(std::move(content))) {}

YContentDataRef YContentDataRef::FromText(YString text, YTextFlags flags) {
    YContentDataRef content;
    content.data_->SetText(std::move(text));
    content.data_->textFlags = flags;
    return content;
}

YContentDataRef YContentDataRef::FromPicture(YContentData::Picture picture, YPictureFlags flags) {
    YContentDataRef content;
    content.data_->picture = std::move(picture);
    content.data_->pictureFlags = flags;
    return content;
}

YContentDataRef YContentDataRef::FromTextAndPicture(YString text, YContentData::Picture picture,
                                                    YContentData::PictureSide side) {
    YContentDataRef content = FromPicture(std::move(picture));
    content.data_->SetText(std::move(text));
    content.data_->pictureSide = side;
    return content;
}

YContentDataRef YContentDataRef::FromDrawer(std::unique_ptr<YContentDrawer> drawer) {
    YContentDataRef content;
    content.data_->SetDrawer(std::move(drawer));
    return content;
}

YContentDataRef YContentDataRef::FromMarkup(const YString& markup) {
    return FromDrawer(std::make_unique<YSTML>(markup));
}

YString YEscapeMarkup(std::u16string_view text) {
    std::string escaped;
    YMLEntities::Escape(text, escaped);
    return YString(escaped);
}

YContentData& YContentDataRef::Edit() {
    if (data_.use_count() > 1)
        data_ = std::make_shared<YContentData>(*data_);
    return *data_;
}
