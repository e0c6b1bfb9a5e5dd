#pragma once

#include <optional>
#include <string>

// A face in a font file.
struct YFontFace {
    std::string path;
    int index = 0;
};

// Asks the system for an installed font that has this letter. It may not be the only one asked for, so look whether it
// really does. Nothing where the system keeps no such list. GUI thread.
std::optional<YFontFace> YFindFontWith(char16_t character, bool bold);
