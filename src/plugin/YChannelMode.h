#pragma once

#include "core/YEnum.h"

// Which part of the sound the effect works on. What it doesn't get passes by, as late as the rest.
enum class YChannelMode {
    LeftRight,
    Left,
    Right,
    Mid,
    Side,
    MidSide,
    LeftRightInverted,
    Surround,
};
template <>
struct YEnumTable<YChannelMode> {
    // As stored in projects.
    static constexpr std::u16string_view names[] = {
        u"Left + Right", u"Left", u"Right", u"Mono", u"Stereo", u"Mono + Stereo", u"Left + Right (neg)", u"Surround"};
    static constexpr YChannelMode fallback = YChannelMode::LeftRight;
};

// What a mode is called in menus, with a short form for a button.
struct YChannelModeInfo {
    std::u16string_view name;
    std::u16string_view label;
    std::u16string_view help;
};
const YChannelModeInfo& YGetChannelModeInfo(YChannelMode mode);

bool YUsesMidAndSide(YChannelMode mode);  // the effect's channels carry the middle or the side
