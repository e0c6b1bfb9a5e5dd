#pragma once

#include <map>

#include "style/YStyleDefinition.h"

// Reads the parts of a style's definition: lengths in the user's size, pictures and surfaces in the user's colours.
class YStyleReader {
public:
    YStyleReader(YResourcePack& package, const YStyleSettings& settings) : package_(package), settings_(settings) {}

    int ScaleX(int64_t length) const;
    int ScaleY(int64_t length) const;
    int ScaleBoth(int64_t length) const;  // what is as long in both directions, such as a radius
    int ReadX(const YXMLItem& element, std::u16string_view name, int fallback = 0) const;
    int ReadY(const YXMLItem& element, std::u16string_view name, int fallback = 0) const;
    static YColor ReadColor(const YXMLItem& element, std::u16string_view name, YColor fallback);
    static uint8_t ReadOpacity(const YXMLItem& element, std::u16string_view name, int fallback = 255);

    // Icons and the pictures of messages that were only drawn once keep their size up to one and a half times it, so
    // that they stay sharp.
    YBitmap LoadIcon(std::u16string_view id) const;
    std::shared_ptr<const YBitmap> LoadPicture(std::u16string_view id) const;

    YStyleImageSet ReadImageSet(const YXMLItem& element) const;
    YStyleImageSet ReadImageSet(const YXMLItem& parent, std::u16string_view name) const {  // required
        return ReadImageSet(parent.GetRequiredSubItem(name));
    }

private:
    struct Inherited;
    void ReadInherited(const YXMLItem& element, Inherited& values) const;
    YStyleImageState ReadState(const YXMLItem& element, Inherited values) const;
    YStyleImageLayer ReadLayer(const YXMLItem& element, Inherited values) const;
    void Tint(YBitmap& bitmap, const Inherited& values) const;
    YColor Tint(YColor color, const Inherited& values) const;
    int FindPercent(std::u16string_view id) const;
    YBitmap Load(std::u16string_view id, int found, double scaleX, double scaleY) const;
    YBitmap Load(std::u16string_view id) const { return Load(id, FindPercent(id), settings_.scaleX, settings_.scaleY); }

    YResourcePack& package_;
    const YStyleSettings& settings_;
};
