/*
 * Writes a colour as eight hex digits and reads such text back.
 */
#include "graphics/YColor.h"

#include "core/YStringFormatRef.h"

YString YColor::ToText() const { return YFormat(u"{0x;02}{1x;02}{2x;02}{3x;02}", red, green, blue, alpha); }

YColor YParseHexColor(const YString& text) {
    YString digits = text.TrimmedCopy();
    if (digits[0] == u'#')
        digits.Remove(0, 1);
    const int64_t value = digits.ToInt64(16);
    // With eight digits the last two are the alpha: 11223380 gives the colour 112233 and alpha
    // 128.
    const int64_t rgb = digits.GetLength() == 8 ? value >> 8 : value;
    const int64_t alpha = digits.GetLength() == 8 ? value & 255 : 255;
    return {int(rgb >> 16 & 255), int(rgb >> 8 & 255), int(rgb & 255), int(alpha)};
}
