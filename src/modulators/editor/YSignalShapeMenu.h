#pragma once

#include "lists/YMenu.h"

// Offers the predefined shapes of a generator with their pictures, and its presets. The identifier of a shape's item is
// the shape's number.
class YSignalShapeMenu : public YMenu {
public:
    static constexpr int kPresets = 100, kRandomize = 101;

    YSignalShapeMenu(YControl& owner, int shape);  // the present one
};
