#pragma once

#include "core/YEnum.h"

// How a drawn colour combines with the pixels below it. Any other value draws nothing.
enum class YColorOp {
    None,
    Alphablend,
    Modulate,
    Copy,     // replaces the pixel, alpha included
    Overlay,  // like Alphablend, but makes transparent pixels opaque
    Color,    // gives the pixel the hue of the colour
    Invert,
    Add,
    Subtract,
    Lighten,
    Darken,
    Difference,
    IncContrast,
    DecContrast,
    LightenByContrast,
    DarkenByContrast,
    AddAndOverflow,  // adds modulo 256, whatever the alpha
};

template <>
struct YEnumTable<YColorOp> {
    static constexpr std::u16string_view names[] = {u"None",
                                                    u"Alphablend",
                                                    u"Modulate",
                                                    u"Copy",
                                                    u"Overlay",
                                                    u"Color",
                                                    u"Invert",
                                                    u"Add",
                                                    u"Subtract",
                                                    u"Lighten",
                                                    u"Darken",
                                                    u"Difference",
                                                    u"IncContrast",
                                                    u"DecContrast",
                                                    u"LightenByContrast",
                                                    u"DarkenByContrast",
                                                    u"AddAndOverflow"};
    static constexpr YColorOp fallback = YColorOp::Alphablend;
    static constexpr char16_t error[] = u"Invalid YColorOp identifier to parse ({0}).";
};
