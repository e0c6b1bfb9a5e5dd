#pragma once

#include <string_view>

#include "controls/YAxis.h"
#include "graphics/YTextFlags.h"

class YFont;

// Sizes of plain texts in pixels. Without a font everything is 0.

constexpr int kNoLimit = INT32_MAX - 1;

// The widest line and all lines together, wrapped at the width.
YSize YTextSize(YFont* font, std::u16string_view text, int width = kNoLimit, YTextFlags flags = YTextFlags::LeftTop);
int YTextWidestWord(YFont* font, std::u16string_view text);
// The least width at which no word breaks; a single line can't be narrower than it is.
int YTextMinimalWidth(YFont* font, std::u16string_view text, YTextFlags flags);
// The least width at which the text is not higher than that.
int YTextWidthForHeight(YFont* font, std::u16string_view text, int height, YTextFlags flags);
