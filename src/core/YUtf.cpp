/*
 * Converts whole strings between UTF-16 and UTF-8. Both directions reserve for the worst case,
 * write through a moving pointer and cut off what wasn't needed. Surrogate pairs are joined here
 * on the way out; on the way in YUtf8Decoder does the work.
 */
#include "core/YUtf.h"

namespace {

bool IsFirstHalf(char16_t character) { return (character & 0xFC00) == 0xD800; }
bool IsSecondHalf(char16_t character) { return (character & 0xFC00) == 0xDC00; }

// The first byte tells the length and holds the highest bits, each further one holds six: U+20AC
// becomes E2 82 AC.
char* PutCodePoint(char32_t code, char* out) {
    const auto continuation = [](char32_t bits) { return static_cast<char>(0x80 | (bits & 0x3F)); };
    if (code < 0x80) {
        *out++ = static_cast<char>(code);
    } else if (code < 0x800) {
        *out++ = static_cast<char>(0xC0 | code >> 6);
        *out++ = continuation(code);
    } else if (code < 0x10000) {
        *out++ = static_cast<char>(0xE0 | code >> 12);
        *out++ = continuation(code >> 6);
        *out++ = continuation(code);
    } else {
        *out++ = static_cast<char>(0xF0 | code >> 18);
        *out++ = continuation(code >> 12);
        *out++ = continuation(code >> 6);
        *out++ = continuation(code);
    }
    return out;
}

}  // namespace

std::string YUtf8FromUtf16(std::u16string_view text) {
    // One unit takes at most three bytes, and a pair takes four for its two units.
    std::string bytes(3 * text.size(), '\0');
    char* out = bytes.data();
    for (size_t i = 0; i < text.size(); i++) {
        const char16_t character = text[i];
        if (IsFirstHalf(character)) {
            i++;
            // D83D and DE00 give 0x10000 + 0xF400 + 0x200 = 0x1F600.
            if (i < text.size() && IsSecondHalf(text[i]))
                out = PutCodePoint(0x10000 + ((character - 0xD800) << 10) + (text[i] - 0xDC00), out);
        } else if (!IsSecondHalf(character)) {
            out = PutCodePoint(character, out);
        }
    }
    bytes.resize(out - bytes.data());
    return bytes;
}

std::u16string YUtf16FromUtf8(std::string_view bytes) {
    std::u16string text(bytes.size(), u'\0');  // no character takes fewer bytes than units
    char16_t* out = text.data();
    YUtf8Decoder decoder;
    for (char byte : bytes)
        out = decoder.Take(static_cast<unsigned char>(byte), out);
    // A character whose last bytes are missing at the end leaves nothing behind.
    text.resize(out - text.data());
    return text;
}
