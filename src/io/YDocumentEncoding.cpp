/*
 * Converts documents between UTF-8 and the encoding in which they are stored. UTF-8 passes
 * through, UTF-16 is converted here, and other names raise. Reading goes by the first bytes of the
 * document, writing by the name of the encoding.
 */
#include "io/YDocumentEncoding.h"

#include <cstring>

#include "core/YException.h"
#include "core/YUtf.h"

namespace {

constexpr std::string_view kUtf16Mark = "\xFF\xFE";
constexpr std::string_view kUtf8Mark = "\xEF\xBB\xBF";

bool IsUtf8(std::u16string_view encoding) { return YSameName(encoding, u"utf-8") || YSameName(encoding, u"utf8"); }
bool IsUtf16(std::u16string_view encoding) { return YSameName(encoding, u"utf-16") || YSameName(encoding, u"utf16"); }

}  // namespace

bool YIsUnicode(std::u16string_view encoding) { return IsUtf8(encoding) || IsUtf16(encoding); }

std::string YDecodeDocumentStart(std::string bytes) {
    if (bytes.starts_with(kUtf8Mark))
        bytes.erase(0, kUtf8Mark.size());
    if (!bytes.starts_with(kUtf16Mark))
        return bytes;
    // An odd last byte is dropped, and the one taken off is the mark: 7 bytes give 7 / 2 - 1 = 2
    // characters.
    std::u16string text(bytes.size() / 2 - 1, u'\0');
    std::memcpy(text.data(), bytes.data() + 2, text.size() * 2);
    return YUtf8FromUtf16(text);
}

std::string YDecodeDocument(std::string_view, const YString& encoding) {
    YRaise(YErrorCode::Open, u"No codec found for encoding {0}.", encoding);
}

std::string YEncodeDocument(std::string utf8, const YString& encoding) {
    if (IsUtf8(encoding))
        return utf8;
    if (!IsUtf16(encoding))
        YRaise(YErrorCode::Open, u"No codec found for encoding {0}.", encoding);
    const std::u16string text = YUtf16FromUtf8(utf8);
    // YDecodeDocumentStart knows UTF-16 by this mark alone.
    std::string bytes(kUtf16Mark);
    return bytes.append(reinterpret_cast<const char*>(text.data()), text.size() * 2);
}
