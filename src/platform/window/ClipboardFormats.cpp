/*
 * Turns clipboard content into the named types other programs ask for, and back. ToItems serves
 * what the library offers; TypesOf lists what to ask for, and FromOutside converts the item that
 * came back. Text passes through the two UTF converters at the end, while named formats go through
 * byte for byte. The map of names is the state behind named formats: Number must have met a name
 * before TypesOf or ToItems can find its number.
 */
#include "platform/window/ClipboardFormats.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace native {

namespace {

// Named formats count up from here, well above the fixed text formats 1 and 13.
constexpr int kFirstNamed = 0xC000;
constexpr char16_t kDamaged = 0xFFFD;

template <typename Text>
std::vector<std::byte> WithFinalZero(const Text& text) {
    // One unit more than the text has, which c_str() fills with its zero: UTF-16 "ab" gives 6
    // bytes.
    std::vector<std::byte> bytes((text.size() + 1) * sizeof(text[0]));
    std::memcpy(bytes.data(), text.c_str(), bytes.size());
    return bytes;
}

std::vector<std::byte> Bytes(std::string_view text) {
    const auto bytes = std::as_bytes(std::span(text));
    return {bytes.begin(), bytes.end()};
}

std::string ToLatin1(std::u16string_view text) {
    std::string bytes;
    for (char16_t unit : text)
        bytes += unit < 0x100 ? static_cast<char>(unit) : '?';
    return bytes;
}

// Nobody tells in which code the old types are written: it is Latin-1, unless it reads as UTF-8.
std::u16string FromText(const std::string& type, std::string_view text) {
    const std::u16string units = FromUtf8(text);
    const bool isOld = type == "STRING" || type == "TEXT" || type == "text/plain";
    if (!isOld || units.find(kDamaged) == units.npos)
        return units;
    // Unsigned, so that the byte E9 widens to U+00E9; a signed char would become U+FFE9.
    const auto* bytes = reinterpret_cast<const unsigned char*>(text.data());
    return {bytes, bytes + text.size()};
}

}  // namespace

int ClipboardFormats::Number(const std::string& name) {
    // The size is taken before the insertion: the first name gets 0xC000, the second 0xC001. Names
    // are never removed, so no number is given twice.
    return names_.try_emplace(name, kFirstNamed + static_cast<int>(names_.size())).first->second;
}

std::vector<ClipboardItem> ClipboardFormats::ToItems(int format, std::span<const std::byte> bytes) const {
    std::vector<ClipboardItem> items;
    if (format == kText16) {
        // Half a unit at the end is dropped: 5 bytes give 2 units.
        std::u16string text(bytes.size() / 2, 0);
        std::ranges::copy(bytes.first(text.size() * 2), std::as_writable_bytes(std::span(text)).begin());
        // Without a zero, find answers npos and the minimum keeps the whole text.
        text.resize(std::min(text.size(), text.find(u'\0')));
        for (const char* type : {"UTF8_STRING", "text/plain;charset=utf-8"})
            items.push_back({type, Bytes(ToUtf8(text))});
        items.push_back({"STRING", Bytes(ToLatin1(text))});  // old programs ask for nothing else
    } else if (format == kText8) {
        const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
        items.push_back({"STRING", Bytes(text.substr(0, text.find('\0')))});
    } else {
        for (const std::string& type : TypesOf(format))
            items.push_back({type, {bytes.begin(), bytes.end()}});
    }
    return items;
}

std::vector<std::string> ClipboardFormats::TypesOf(int format) const {
    if (format == kText16)
        return {"UTF8_STRING", "text/plain;charset=utf-8", "STRING", "TEXT", "text/plain"};
    if (format == kText8)
        return {"STRING", "TEXT", "text/plain"};
    for (const auto& [name, number] : names_)
        if (number == format)
            return {name};
    return {};
}

std::vector<std::byte> ClipboardFormats::FromOutside(int format, ClipboardItem item) const {
    const std::string_view text(reinterpret_cast<const char*>(item.bytes.data()), item.bytes.size());
    if (format == kText16)
        return WithFinalZero(FromText(item.type, text));
    if (format == kText8)
        return WithFinalZero(std::string(text));
    return std::move(item.bytes);
}

std::string ToUtf8(std::u16string_view text) {
    std::string bytes;
    const auto add = [&](char32_t part) { bytes += static_cast<char>(part); };
    for (std::size_t i = 0; i < text.size(); i++) {
        char32_t character = text[i];
        if (character >= 0xD800 && character < 0xE000) {
            const bool isPair =
                character < 0xDC00 && i + 1 < text.size() && text[i + 1] >= 0xDC00 && text[i + 1] < 0xE000;
            // D83D DE00 gives 0x10000 + 0xF400 + 0x200 = 0x1F600. The increment consumes the
            // second half; a half alone becomes U+FFFD.
            character = isPair ? 0x10000 + ((character - 0xD800) << 10) + (text[++i] - 0xDC00) : kDamaged;
        }
        // The lead byte takes the highest bits, each later byte six more: U+20AC becomes E2 82 AC.
        if (character < 0x80) {
            add(character);
        } else if (character < 0x800) {
            add(0xC0 | character >> 6);
            add(0x80 | (character & 0x3F));
        } else if (character < 0x10000) {
            add(0xE0 | character >> 12);
            add(0x80 | (character >> 6 & 0x3F));
            add(0x80 | (character & 0x3F));
        } else {
            add(0xF0 | character >> 18);
            add(0x80 | (character >> 12 & 0x3F));
            add(0x80 | (character >> 6 & 0x3F));
            add(0x80 | (character & 0x3F));
        }
    }
    return bytes;
}

std::u16string FromUtf8(std::string_view text) {
    std::u16string units;
    for (std::size_t i = 0; i < text.size();) {
        const auto first = static_cast<unsigned char>(text[i++]);
        // The number of bytes that must follow. Continuation bytes, C0, C1 and all from F5 on
        // can't begin a character and give -1.
        const int more = first < 0x80                    ? 0
                         : first >= 0xC2 && first < 0xE0 ? 1
                         : first >= 0xE0 && first < 0xF0 ? 2
                         : first >= 0xF0 && first < 0xF5 ? 3
                                                         : -1;
        // The mask leaves the payload of the lead byte: 0x1F, 0x0F or 0x07 for one, two or three
        // more bytes.
        char32_t character = more <= 0 ? first : first & (0x3F >> more);
        int found = 0;
        // Stops before a byte that doesn't continue the character, so that it is read anew: E2 82
        // 41 gives U+FFFD and then "A".
        for (; found < more && i < text.size() && (text[i] & 0xC0) == 0x80; found++)
            character = character << 6 | (text[i++] & 0x3F);
        static constexpr char32_t kSmallest[] = {0, 0x80, 0x800, 0x10000};
        // The test for -1 must come first, as `more` is an index behind it. Forms longer than
        // needed fail too: E0 80 80 yields 0, below 0x800.
        if (more < 0 || found < more || character < kSmallest[more] || character > 0x10FFFF ||
            (character >= 0xD800 && character < 0xE000))
            character = kDamaged;
        if (character >= 0x10000) {
            // U+1F600 leaves 0xF600, whose upper ten bits give D83D and whose lower ten give DE00.
            units += static_cast<char16_t>(0xD800 + ((character - 0x10000) >> 10));
            units += static_cast<char16_t>(0xDC00 + ((character - 0x10000) & 0x3FF));
        } else {
            units += static_cast<char16_t>(character);
        }
    }
    return units;
}

}  // namespace native
