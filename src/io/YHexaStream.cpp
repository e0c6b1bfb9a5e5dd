/*
 * Converts between bytes and hexadecimal digits in pieces of up to 2048 bytes, so that a buffer on
 * the stack is enough for data of any length.
 */
#include "io/YHexaStream.h"

#include <algorithm>

namespace {

constexpr size_t kBytesAtOnce = 2048;

}  // namespace

void YHexaStream::Write(const void* data, size_t count) {
    static constexpr char kDigits[] = "0123456789ABCDEF";
    const auto* bytes = static_cast<const unsigned char*>(data);
    char digits[2 * kBytesAtOnce];
    while (count > 0) {
        const size_t step = std::min(count, kBytesAtOnce);
        for (size_t i = 0; i < step; i++) {
            // The high half comes first: 0xAF has the halves 10 and 15 and becomes "AF".
            digits[2 * i] = kDigits[bytes[i] >> 4];
            digits[2 * i + 1] = kDigits[bytes[i] & 15];
        }
        target_.Write(digits, 2 * step);
        bytes += step;
        count -= step;
    }
}

size_t YHexaStream::Read(void* buffer, size_t count) {
    auto* bytes = static_cast<unsigned char*>(buffer);
    char digits[2 * kBytesAtOnce];
    size_t total = 0;
    while (total < count) {
        const size_t wanted = std::min(count - total, kBytesAtOnce);
        // Halving drops an odd last digit: 5 digits give 2 bytes. Fewer bytes than wanted are
        // taken as the end of the target.
        const size_t found = target_.Read(digits, 2 * wanted) / 2;
        const auto value = [&](size_t at) { return YHexDigitValue(static_cast<unsigned char>(digits[at])); };
        for (size_t i = 0; i < found; i++)
            bytes[total + i] = static_cast<unsigned char>(value(2 * i) * 16 + value(2 * i + 1));
        total += found;
        if (found < wanted)
            break;
    }
    return total;
}
