#include "io/YMLEntities.h"

#include <algorithm>
#include <array>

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

constexpr auto kReferences = [] {  // by character; null for what stands for itself
    std::array<const std::string_view*, 128> references{};
    for (const Entity& entity : kEntities)
        references[static_cast<size_t>(entity.character)] = &entity.reference;
    return references;
}();

bool StartsWith(std::string_view text, std::string_view name) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
    return text.size() >= name.size() && std::ranges::equal(text.substr(0, name.size()), name, {}, lower);
}

}  // namespace

void YMLEntities::Decode(std::string& utf8) {
    size_t kept = utf8.find('&');
    for (size_t at = kept; at < utf8.size();) {
        char character = utf8[at++];
        const std::string_view rest = std::string_view(utf8).substr(at);
        const auto* entity =
            character != '&' ? std::end(kEntities) : std::ranges::find_if(kEntities, [&](const Entity& candidate) {
                return StartsWith(rest, candidate.name);
            });
        if (entity != std::end(kEntities)) {
            character = entity->character;
            at += entity->name.size();
            if (at < utf8.size() && utf8[at] == ';')
                at++;
        }
        utf8[kept++] = character;
    }
    utf8.resize(std::min(kept, utf8.size()));
}

void YMLEntities::Escape(std::u16string_view text, std::string& utf8) {
    for (size_t at = 0; at < text.size();) {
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
