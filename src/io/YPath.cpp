#include "io/YPath.h"

#include <algorithm>

#include "core/YUtf.h"

namespace {

constexpr char16_t kByteEscape = 0xDC00;  // plus the byte, which is 0x80 or more

bool IsEscapedByte(char16_t character) { return character >= 0xDC80 && character <= 0xDCFF; }
bool IsHighSurrogate(char16_t character) { return (character & 0xFC00) == 0xD800; }

// How many bytes from the start form one UTF-8 character; 0 when they don't.
size_t CharacterLength(std::string_view bytes) {
    const auto lead = static_cast<unsigned char>(bytes[0]);
    const size_t length = lead < 0x80 ? 1 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
    const std::string_view character = bytes.substr(0, length);
    const bool valid = character == "\xEF\xBF\xBD" || YUtf16FromUtf8(character)[0] != u'\xFFFD';
    return valid ? length : 0;
}

}  // namespace

YString YPathFromBytes(std::string_view bytes) {
    const std::u16string text = YUtf16FromUtf8(bytes);
    if (text.find(u'\xFFFD') == std::u16string::npos)
        return YString(text);

    YString path;
    while (!bytes.empty()) {
        const size_t length = CharacterLength(bytes);
        if (length > 0)
            path.Append(YUtf16FromUtf8(bytes.substr(0, length)));
        else
            path.AppendChar(kByteEscape + static_cast<unsigned char>(bytes[0]));
        bytes.remove_prefix(std::max<size_t>(length, 1));
    }
    return path;
}

std::string YPathToBytes(std::u16string_view path) {
    std::string bytes;
    size_t done = 0;
    for (size_t i = 0; i < path.size(); i++) {
        if (!IsEscapedByte(path[i]) || (i > done && IsHighSurrogate(path[i - 1])))
            continue;
        bytes += YUtf8FromUtf16(path.substr(done, i - done));
        bytes += static_cast<char>(path[i] - kByteEscape);
        done = i + 1;
    }
    return bytes + YUtf8FromUtf16(path.substr(done));
}
