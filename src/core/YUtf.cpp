#include "core/YUtf.h"

#include <cstdint>

namespace {

constexpr char32_t kReplacement = 0xFFFD;

// Reads the sequence that starts at the position and moves behind it.
char32_t ReadSequence(std::string_view utf8, size_t& at) {
    const auto byte = [&](size_t index) { return static_cast<unsigned char>(utf8[index]); };
    const unsigned lead = byte(at++);
    if (lead < 0x80)
        return lead;
    const int more = lead >= 0xF0 && lead < 0xF5   ? 3
                     : lead >= 0xE0 && lead < 0xF0 ? 2
                     : lead >= 0xC2 && lead < 0xE0 ? 1
                                                   : 0;
    if (more == 0 || at + more > utf8.size())
        return kReplacement;
    char32_t code = lead & (0x3F >> more);
    for (int i = 0; i < more; i++) {
        if ((byte(at + i) & 0xC0) != 0x80)
            return kReplacement;
        code = code << 6 | (byte(at + i) & 0x3F);
    }
    constexpr char32_t kSmallest[] = {0, 0x80, 0x800, 0x10000};
    if (code < kSmallest[more] || code > 0x10FFFF || (code >= 0xD800 && code <= 0xDFFF))
        return kReplacement;
    at += more;
    return code;
}

void AppendUtf8(std::string& utf8, char32_t code) {
    if (code < 0x80) {
        utf8 += static_cast<char>(code);
        return;
    }
    const int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
    constexpr unsigned char kLead[] = {0, 0xC0, 0xE0, 0xF0};
    utf8 += static_cast<char>(kLead[more] | code >> (6 * more));
    for (int i = more - 1; i >= 0; i--)
        utf8 += static_cast<char>(0x80 | (code >> (6 * i) & 0x3F));
}

bool IsHighSurrogate(char16_t c) { return (c & 0xFC00) == 0xD800; }
bool IsLowSurrogate(char16_t c) { return (c & 0xFC00) == 0xDC00; }

}  // namespace

std::u16string YUtf16FromUtf8(std::string_view utf8) {
    std::u16string text;
    text.reserve(utf8.size());
    for (size_t at = 0; at < utf8.size();) {
        const char32_t code = ReadSequence(utf8, at);
        if (code < 0x10000) {
            text += static_cast<char16_t>(code);
        } else {
            text += static_cast<char16_t>(0xD7C0 + (code >> 10));
            text += static_cast<char16_t>(0xDC00 | (code & 0x3FF));
        }
    }
    return text;
}

std::string YUtf8FromUtf16(std::u16string_view text) {
    std::string utf8;
    utf8.reserve(text.size());
    for (size_t i = 0; i < text.size(); i++) {
        if (IsHighSurrogate(text[i]) && i + 1 < text.size() && IsLowSurrogate(text[i + 1])) {
            AppendUtf8(utf8, (static_cast<char32_t>(text[i]) << 10) + text[i + 1] - 0x35FDC00);
            i++;
        } else {
            AppendUtf8(utf8, IsHighSurrogate(text[i]) || IsLowSurrogate(text[i]) ? kReplacement : text[i]);
        }
    }
    return utf8;
}
