/*
 * Converts integers, pointers and doubles to strings and back. Integers and pointers share one
 * digit loop that works on an unsigned magnitude, while doubles go through std::to_chars and
 * std::from_chars, so no locale has a say. Parsing takes as much as it understands and gives 0 for
 * the rest; only the conversion of a single hexadecimal digit raises.
 */
#include <algorithm>
#include <charconv>
#include <cmath>

#include "core/YException.h"

namespace {

int DigitValue(char16_t digit) {  // 16 for what is none
    if (digit >= u'0' && digit <= u'9')
        return digit - u'0';
    // Small letters are folded onto capitals by their distance of 32. The 16 for everything else
    // is at least as large as a radix up to 16, which is what ends the loop in ToInt64.
    const char16_t upper = digit >= u'a' ? digit - 32 : digit;
    return upper >= u'A' && upper <= u'F' ? upper - u'A' + 10 : 16;
}

// Fills the buffer from its end, because the lowest digit comes out first. The sign is put before
// the fill and doesn't count as a digit: -5 with three digits and fill 0 becomes "-005".
YString FromMagnitude(uint64_t value, bool negative, int radix, int digits, char16_t fill) {
    char16_t text[192];  // a sign, 64 binary digits, or as much fill as a template can ask for
    char16_t* const end = std::end(text);
    char16_t* start = end;
    // Tested at the end, so that 0 still gets its one digit.
    do {
        *--start = u"0123456789ABCDEF"[value % radix];
        value /= radix;
    } while (value);
    // The limit of 128 keeps the fill and a sign inside the buffer, whatever the caller asks for.
    while (end - start < std::min(digits, 128))
        *--start = fill;
    if (negative)
        *--start = u'-';
    return YString(std::u16string_view(start, end));
}

}  // namespace

YString YString::FromInteger(int64_t value, int radix, int digits, char16_t fill) {
    // Negated as unsigned, since the lowest int64_t has no positive counterpart.
    const uint64_t magnitude = value < 0 ? 0 - static_cast<uint64_t>(value) : static_cast<uint64_t>(value);
    return FromMagnitude(magnitude, value < 0, radix, digits, fill);
}

YString YString::FromUInt64(uint64_t value, int radix, int digits, char16_t fill) {
    return FromMagnitude(value, false, radix, digits, fill);
}

YString YString::FromPointer(const void* address) {
    return FromUInt64(reinterpret_cast<uintptr_t>(address), 16, 16, u'0');
}

YString YString::FromDouble(double value, int precision) {
    char text[512];  // the largest double has 309 digits before its point
    // Below 10 the precision counts decimals, from 10 on significant digits: 1234.5 gives
    // "1234.50" with 2 and "1234.5" with 15.
    const auto format = precision < 10 ? std::chars_format::fixed : std::chars_format::general;
    const char* end = std::to_chars(text, std::end(text), value, format, std::clamp(precision, 0, 99)).ptr;
    // -0.004 with two decimals would read "-0.00"; a sign with only zeros behind it is skipped.
    const bool isMinusZero =
        text[0] == '-' && std::string_view(text + 1, end).find_first_not_of("0.") == std::string_view::npos;
    const char* start = text + isMinusZero;
    YString result;
    char16_t* characters = result.Unshare(end - start);
    std::copy(start, end, characters);
    result.length_ = static_cast<uint32_t>(end - start);
    characters[result.length_] = 0;
    return result;
}

// "12 dB" gives 12 with two characters read; a minus is counted, too. Leading spaces aren't
// skipped, and too many digits wrap around modulo 2^64.
int64_t YString::ToInt64(int radix, int* charactersRead) const {
    const bool negative = length_ > 0 && text_[0] == u'-';
    int at = negative ? 1 : 0;
    uint64_t value = 0;
    for (int digit; (digit = DigitValue(text_[at])) < radix; at++)  // the terminator is no digit
        value = value * radix + digit;
    if (charactersRead)
        *charactersRead = at;
    return static_cast<int64_t>(negative ? 0 - value : value);
}

double YString::ToDouble() const {
    char text[400];  // more digits change nothing
    size_t start = 0;
    while (start < length_ && text_[start] <= u' ')
        start++;
    // std::from_chars refuses a plus, so it is skipped here. Before a minus it stays, and "+-5"
    // gives 0.
    if (start < length_ && text_[start] == u'+' && text_[start + 1] != u'-')
        start++;
    size_t length = 0;
    for (; length < sizeof(text) && start + length < length_; length++) {
        const char16_t c = text_[start + length];
        if (!(c >= u'0' && c <= u'9') && c != u'.' && c != u'-' && c != u'+' && c != u'e' && c != u'E')
            break;
        text[length] = static_cast<char>(c);
    }
    double value = 0;
    // On failure the value isn't touched, so text without a number, or one out of range like
    // "1e999", gives 0.
    std::from_chars(text, text + length, value);
    return value;
}

int YHexDigitValue(char16_t digit) {
    const int value = DigitValue(digit);
    if (value > 15)
        YRaise(u"Invalid character to be converted to a number.");
    return value;
}
