#pragma once

#include <optional>
#include <span>

#include "controls/YAxis.h"
#include "graphics/YColor.h"
#include "graphics/YDrawer.h"
#include "io/YMLParser.h"
#include "style/YStyleIds.h"

// A length in rich text: pixels at the size of the style, a share of the room that there is, or a length of the style.
struct YSTMLSize {
    enum class Kind { Pixels, Percent, Metric };
    Kind kind = Kind::Pixels;
    int value = 0;
    YStdMetric metric = YStdMetric::LayoutSpace;

    static YSTMLSize Parse(const YString& text);
    bool IsGiven() const { return value != 0 || kind == Kind::Metric; }
    int ToPixels(const YDrawer& drawer, YAxis axis, int available) const;
};

// The attributes of an element of rich text. What is missing or makes no sense gives the fallback.
class YSTMLAttributes {
public:
    explicit YSTMLAttributes(std::span<const YAttribute> attributes) : attributes_(attributes) {}

    const YString* Find(std::u16string_view name) const;
    int64_t GetInt(std::u16string_view name, int64_t fallback) const;
    int GetLength(std::u16string_view name, int fallback) const;  // pixels, at least 0
    uint8_t GetByte(std::u16string_view name, uint8_t fallback, int radix = 10) const;
    bool GetFlag(std::u16string_view name, bool fallback = false) const { return GetInt(name, fallback) != 0; }
    double GetDouble(std::u16string_view name, double fallback) const;  // finite
    YColor GetColor(std::u16string_view name, YColor fallback) const;
    YSTMLSize GetSize(std::u16string_view name, YSTMLSize fallback = {}) const;
    template <class E>
    E GetEnum(std::u16string_view name, E fallback) const {
        const YString* text = Find(name);
        return text ? YEnumParse<E>(*text) : fallback;
    }

private:
    std::span<const YAttribute> attributes_;
};
