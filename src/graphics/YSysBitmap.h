#pragma once

#include <vector>

#include "graphics/YColor.h"
#include "graphics/YRect.h"

// A block of pixels, row after row from the top without gaps.
struct YSysBitmap {
    int width = 0;
    int height = 0;
    std::vector<YColor> pixels;

    YColor* Row(int y) { return pixels.data() + size_t(y) * width; }
    const YColor* Row(int y) const { return pixels.data() + size_t(y) * width; }
};
