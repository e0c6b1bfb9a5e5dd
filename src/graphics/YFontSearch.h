#pragma once

#include <optional>
#include <string>

// A face in a font file.
struct YFontFace {
    std::string path;
    int index = 0;
};

// Asks the system for an installed font that has this letter. The answer is the closest match, so look whether the
// letter is in it. Nothing where the system keeps no list of fonts. GUI thread.
std::optional<YFontFace> YFindFontWith(char16_t character, bool bold);
