#pragma once

#include <functional>

#include "controls/YContentData.h"
#include "io/YXMLItem.h"

class YControl;

// How presets appear in lists and menus. Without any function that is their names.
struct YPresetLook {
    // The picture of one, for presets without names; all of a kind are equally large. The control will show it.
    std::function<YContentDataRef(const YXMLItem& preset, const YControl& shownBy)> makePicture;
    // Keeps out what doesn't suit the target at present.
    std::function<bool(const YXMLItem& preset)> isListed;

    bool HasNames() const { return !makePicture; }
    bool IsListed(const YXMLItem& preset) const;
    YContentDataRef GetContent(const YXMLItem& preset, const YControl& shownBy) const;
};
