/*
 * Lists the ways to show parameters, with their texts and sliders as the fallback.
 */
#pragma once

#include "core/YEnum.h"

// How the editor shows parameters.
enum class YEditorMode { Sliders, Knobs, Buttons };
template <>
struct YEnumTable<YEditorMode> {
    static constexpr std::u16string_view names[] = {u"Sliders", u"Knobs", u"Buttons"};
    static constexpr YEditorMode fallback = YEditorMode::Sliders;
};
