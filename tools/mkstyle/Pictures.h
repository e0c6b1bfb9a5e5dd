#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Canvas.h"

// One picture of the style, drawn anew for each scale that the package holds.
struct Picture {
    std::string id;
    double width;
    double height;
    std::function<void(Canvas&)> draw;
};

std::vector<Picture> GetIcons();     // 16 x 16, and the large ones of messages
std::vector<Picture> GetElements();  // what controls are made of, in greys: the definition tints them

struct Cursor {
    Picture picture;
    YPoint hotSpot;
};
std::vector<Cursor> GetCursors();
