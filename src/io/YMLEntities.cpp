/*
 * Replaces references such as "&lt;" by their characters and the reverse. Decode works within the
 * string itself, while Escape appends to another one and converts UTF-16 to UTF-8 on the way. Both
 * use the table kEntities.
 */
#include "io/YMLEntities.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "core/YUtf.h"

namespace {

struct Entity {
    char character;
    std::string_view name;
    std::string_view reference;
};

constexpr Entity kEntities[] = {
    {'&', "amp", "&amp;"},    {'<', "lt", "&lt;"},     {'>', "gt", "&gt;"},
    {'\'', "apos", "&apos;"}, {'"', "quot", "&quot;"}, {'\n', "#10", "&#10;"},
};

// Has room for ASCII only, so Escape must deal with characters from 128 on before it looks here.
constexpr auto kReferences = [] {  // by character; null for what stands for itself
    std::array<const std::string_view*, 128> references{};
    for (const Entity& entity : kEntities)
        references[static_cast<size_t>(entity.character)] = &entity.reference;
    return references;
}();

bool StartsWith(std::string_view text, std::string_view name) {
    // Only the text is put into lower case, so the names in kEntities must be lower-case already.
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
    return text.size() >= name.size() && std::ranges::equal(text.substr(0, name.size()), name, {}, lower);
}

std::string EncodeCharacter(uint32_t code) {  // empty for half of a surrogate pair
    if (code < 0x10000)
        return YUtf8FromUtf16(std::u16string{static_cast<char16_t>(code)});
    // Splits the code into a surrogate pair: 0x1F600 leaves 0xF600, whose upper bits 0x3D give
    // 0xD83D and whose lower ten bits 0x200 give 0xDE00.
    code -= 0x10000;
    return YUtf8FromUtf16(
        std::u16string{static_cast<char16_t>(0xD800 + (code >> 10)), static_cast<char16_t>(0xDC00 + (code & 0x3FF))});
}

struct Reference {
    std::string character;  // empty: the text is no reference
    size_t length = 0;
};

Reference ReadNumber(std::string_view text) {  // "#233" or "#xE9"
    const bool isHexadecimal = text.starts_with("#x");
    const char* const digits = text.data() + (isHexadecimal ? 2 : 1);
    uint32_t code = 0;
    const auto [end, failure] = std::from_chars(digits, text.data() + text.size(), code, isHexadecimal ? 16 : 10);
    // Refuses control characters other than tab, line feed and carriage return, and whatever lies
    // beyond Unicode's last code. A number too large for 32 bits already fails in from_chars.
    const bool isText = code >= ' ' ? code <= 0x10FFFF : code == '\t' || code == '\n' || code == '\r';
    if (failure != std::errc() || !isText)
        return {};
    return {EncodeCharacter(code), static_cast<size_t>(end - text.data())};
}

Reference ReadReference(std::string_view text) {
    if (text.starts_with('#'))
        return ReadNumber(text);
    // Only the beginning has to match, so "&amp" counts without a semicolon, too.
    const auto* entity =
        std::ranges::find_if(kEntities, [&](const Entity& each) { return StartsWith(text, each.name); });
    return entity == std::end(kEntities) ? Reference() : Reference{{entity->character}, entity->name.size()};
}

}  // namespace

void YMLEntities::Decode(std::string& utf8) {
    size_t kept = utf8.find('&');
    // Reading at "at" runs ahead of writing at "kept", so nothing unread is overwritten. Without
    // any "&", kept is npos, the loop doesn't run and the size stays as it is.
    for (size_t at = kept; at < utf8.size();) {
        const char character = utf8[at++];
        utf8[kept++] = character;
        if (character != '&')
            continue;
        const Reference reference = ReadReference(std::string_view(utf8).substr(at));
        if (reference.character.empty())
            continue;
        kept--;  // what a reference stands for is never longer
        kept += reference.character.copy(&utf8[kept], reference.character.size());
        // Goes on behind the reference, so a result is never decoded again: "&amp;lt;" becomes
        // "&lt;" and not "<".
        at += reference.length;
        if (at < utf8.size() && utf8[at] == ';')
            at++;
    }
    utf8.resize(std::min(kept, utf8.size()));
}

void YMLEntities::Escape(std::u16string_view text, std::string& utf8) {
    for (size_t at = 0; at < text.size();) {
        // Converts a whole run at once, because the halves of a surrogate pair must not be
        // separated.
        if (text[at] >= 128) {
            const size_t start = at;
            while (at < text.size() && text[at] >= 128)
                at++;
            utf8 += YUtf8FromUtf16(text.substr(start, at - start));
        } else if (const std::string_view* reference = kReferences[text[at]]) {
            utf8 += *reference;
            at++;
        } else {
            utf8 += static_cast<char>(text[at++]);
        }
    }
}
