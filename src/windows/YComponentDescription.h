#pragma once

#include "core/YMaker.h"

// What a part of the library that can be exchanged tells about itself.
struct YComponentDescription {
    YString name;
    YString description = {};
    YString author = YString(kMaker.name);
};
