#include "graphics/YColor.h"

#include "core/YStringFormatRef.h"

YString YColor::ToText() const { return YFormat(u"{0x;02}{1x;02}{2x;02}{3x;02}", red, green, blue, alpha); }

YColor YParseHexColor(const YString& text) {
    const int64_t value = text.ToInt64(16);
    const int64_t rgb = text.GetLength() == 8 ? value >> 8 : value;
    const int64_t alpha = text.GetLength() == 8 ? value & 255 : 255;
    return {int(rgb >> 16 & 255), int(rgb >> 8 & 255), int(rgb & 255), int(alpha)};
}
