#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Text inside is UTF-16, text from outside is UTF-8. Neither direction fails: what is damaged is repaired or left out.
// Zero characters are converted like any other.

// Half of a surrogate pair without its other half is left out; so is a character that follows a lone first half.
std::string YUtf8FromUtf16(std::u16string_view text);

// A broken sequence becomes U+0001 and takes the byte that broke it along; a byte order mark is dropped anywhere.
std::u16string YUtf16FromUtf8(std::string_view bytes);

// Decodes UTF-8 byte by byte, for readers whose data arrives in blocks.
class YUtf8Decoder {
public:
    // True between the bytes of one character.
    bool IsInside() const { return missing_ > 0; }

    // Writes the characters that this byte completes (up to two) and answers the place behind them.
    char16_t* Take(unsigned char byte, char16_t* out);

private:
    uint32_t value_ = 0;
    int missing_ = 0;
};

inline char16_t* YUtf8Decoder::Take(unsigned char byte, char16_t* out) {
    if (missing_ == 0) {
        if (byte < 0x80) {
            *out++ = byte;
        } else if (byte >= 0xC0 && byte < 0xF8) {
            missing_ = byte < 0xE0 ? 1 : byte < 0xF0 ? 2 : 3;
            value_ = byte & (0x3F >> missing_);
        }
        return out;
    }
    if ((byte & 0xC0) != 0x80) {
        missing_ = 0;
        *out++ = 0x0001;
        return out;
    }
    value_ = value_ << 6 | (byte & 0x3F);
    if (--missing_ > 0 || value_ == 0xFEFF)
        return out;
    if (value_ > 0xFFFF) {
        *out++ = static_cast<char16_t>(0xD800 + ((value_ - 0x10000) >> 10));
        *out++ = static_cast<char16_t>(0xDC00 + ((value_ - 0x10000) & 0x3FF));
    } else {
        *out++ = static_cast<char16_t>(value_);
    }
    return out;
}
