#pragma once

#include "lists/YMenu.h"

// Offers the predefined shapes of a generator with their pictures, whose identifiers are their numbers, and its
// presets.
class YSignalShapeMenu : public YMenu {
public:
    static constexpr int kPresets = 100, kRandomize = 101;

    YSignalShapeMenu(YControl& owner, int shape);  // the present one
};
