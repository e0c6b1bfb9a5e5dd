#include "io/YURL.h"

#include "core/YCharFilter.h"
#include "core/YUtf.h"

YString YURLEncode(std::u16string_view text, std::u16string_view stays) {
    static constexpr char16_t kDigits[] = u"0123456789ABCDEF";
    YString encoded;
    for (const char byte : YUtf8FromUtf16(text)) {
        const auto code = static_cast<unsigned char>(byte);
        const bool isPlain = code < 0x80 && YCharFilter::AlphaStrictFilter.Accepts(code);
        if (isPlain || stays.find(code) != std::u16string_view::npos)
            encoded.AppendChar(code);
        else
            encoded.AppendChar(u'%').AppendChar(kDigits[code >> 4]).AppendChar(kDigits[code & 15]);
    }
    return encoded;
}
